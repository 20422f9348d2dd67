/*
 * Offers switches that change how the running scene is drawn, along with a check that compares two
 * skeletons. Most switches search the scene at the moment of the call and leave objects that
 * appear later untouched. Only hiding the interface keeps a record, in hiddenRoots, from which
 * ShowGUI brings it back.
 */
#include "game/ui/development/TechnicalCheckingTools.h"

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/resources/Preferences.h"
#include "engine/scene/World.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/text/Label.h"
#include "game/creatures/IShownModel.h"

namespace KT {
namespace {

/// Stands on a slider, which calls `OnSwitchScaleDragons`, and enlarges the dragons that were there at its
/// start.
class ScaleDragons final : public Component {
  void OnStart() override {
    Engine::Require(Get<Engine::Slider>())->SetValue(0);
    Engine::Require(GetObject()->FindBelow<Label>())->SetText("0 %");
    // The search happens once, so dragons that appear later keep their size.
    for (const IShownModel* model : Engine::FindAll<IShownModel>()) {
      if (model->GetShownKind() == IShownModel::Kind::Dragon) _dragons.emplace_back(model->GetShownObject());
    }
  }

  void OnSwitchScaleDragons() {
    // The slider adds to the base: at 0.5 the scale is 1.5 and the label reads 150 %.
    const float scale = _baseScale + Engine::Require(Engine::ProgressBar::GetCurrent())->GetValue();
    Engine::Require(GetObject()->FindBelow<Label>())->SetText(std::to_string(std::lrint(scale * 100)) + " %");
    for (const Ref<SceneObject>& dragon : _dragons) {
      // The scale is replaced and not multiplied, so a size the dragon had of its own is lost.
      // Dragons that have gone since the start are skipped.
      if (dragon) dragon->GetTransform().SetLocalScale(Vector3::One() * scale);
    }
  }

  float _baseScale = 1;
  std::vector<Ref<SceneObject>> _dragons;

  BOOST_DESCRIBE_CLASS(ScaleDragons, (), (), (), (OnSwitchScaleDragons, _baseScale))
};

ENGINE_REGISTER([] {
  Engine::Register<ScaleDragons>("KT.ScaleDragons");
  Engine::Register<AdminPanelButton>("KT.AdminPanelButton");
});

// Needed because searches find active objects only, and a hidden root is no longer one.
std::vector<Ref<SceneObject>> hiddenRoots;

void EnableSkinnedMeshes(bool isEnabled) {
  for (auto* figure : Engine::FindAll<Engine::ModelRenderer>()) {
    // A single joint doesn't make a model skinned here.
    if (figure->GetJoints().size() > 1) figure->SetIsEnabled(isEnabled);
  }
}

}  // namespace

namespace TechnicalCheckingTools {

bool IsFlagEnabled(std::string_view flagName, bool defaultValue) {
  const Engine::Preferences& preferences = Engine::Preferences::Get();
  // A stored number other than 1 means off. The default counts only while nothing is stored, so a
  // stored 0 beats a default of true.
  return preferences.Has(flagName) ? preferences.GetInt(flagName) == 1 : defaultValue;
}

void SetFlagValue(std::string_view flagName, bool value) {
  Engine::Preferences::Get().SetInt(flagName, value ? 1 : 0);
}

void ReplaceMaterials(const std::shared_ptr<Engine::Material>& newMaterial) {
  // Each renderer keeps its number of material slots: one with three gets the new material three
  // times.
  for (auto* renderer : Engine::FindAll<Engine::Renderer>())
    renderer->SetMaterials(std::vector(renderer->GetSharedMaterials().size(), newMaterial));
}

void ReplaceShaders(const std::string& shader) {
  for (const auto* renderer : Engine::FindAll<Engine::Renderer>()) {
    for (const auto& material : renderer->GetSharedMaterials()) {
      // Changes the shared material itself, and with it everything else that uses it.
      if (material) material->SetShader(shader);
    }
  }
}

void HideSkinnedMeshes() {
  EnableSkinnedMeshes(false);
}

void ShowSkinnedMeshes() {
  EnableSkinnedMeshes(true);
}

void HideGUI() {
  for (const auto* root : Engine::FindAll<Engine::UIRoot>())
    hiddenRoots.emplace_back(root->GetObject())->SetIsActive(false);
}

void ShowGUI() {
  // The list is emptied first, so a second call does nothing until something is hidden again.
  for (const Ref<SceneObject>& root : std::exchange(hiddenRoots, {})) {
    if (root) root->SetIsActive(true);
  }
}

}  // namespace TechnicalCheckingTools

std::string SkeletonChecker::Check(const SceneObject& skeletonReference, const SceneObject& skeletonToCheck) {
  std::string report;
  // Goes down both trees by name. A missing bone gives one line, and the bones below it are not
  // looked at. Bones that only the checked skeleton has go unreported, and the names of the two
  // roots are not compared.
  for (const SceneObject* bone : skeletonReference.GetChildren()) {
    const SceneObject* partner = skeletonToCheck.FindChild(bone->GetName());
    report += partner ? Check(*bone, *partner)
                      : "ERROR: The bone " + bone->GetName() + " was not found in the skeleton.\n";
  }
  return report;
}

}  // namespace KT
