// Whether and how a creature is drawn.

#include "engine/particles/ParticleSystem.h"
#include "engine/render/Texture.h"
#include "engine/scene/Layers.h"
#include "engine/scene/World.h"
#include "engine/tween/Tween.h"
#include "game/creatures/CreatureController.h"
#include "game/creatures/CreatureShadow.h"
#include "game/model/dragons/DragonModel.h"

namespace KT::Battle::Creatures {
namespace {

using Engine::Material;

constexpr char kDefaultShader[] = "Unlit/Texture";
constexpr char kDarkShader[] = "quarrowCG/qCG_Fx_diffuseOnlyGrayscale_SOLID";
constexpr char kBlueShader[] = "quarrowCG/qCG_Fx_diffuseOnlyGrayscaleTintable_SOLID";
constexpr char kOverbrightLow[] = "_OverbrightLow";
constexpr float kBlueOverbright = 2;
constexpr float kWhiteOverbright = 200;
constexpr float kFreezeTime = 0.5f;
constexpr float kHitFlashTime = 0.1f;

float GetDelta() {
  return Engine::World::Get().GetTime().GetDelta();
}

Routine Flash(std::shared_ptr<Material> material) {
  static const auto white = Make<Engine::Texture>(2, 2);
  const auto own = material->GetTexture();
  // The flash that runs already will bring the picture back.
  if (own == white) co_return;
  material->SetTexture(Material::kMainTexture, white);
  co_yield Seconds{kHitFlashTime};
  material->SetTexture(Material::kMainTexture, own);
}

}  // namespace

// ---- showing and hiding ----

void CreatureController::ShowRenderer(bool active) {
  _activeRenderer = active;
  for (auto* renderer : GetObject()->FindAllBelow<Engine::Renderer>(Engine::Search::Everything)) {
    // NOLINTNEXTLINE(clang-analyzer-core.CallAndMessage): none of those found is null.
    if (!dynamic_cast<Engine::ParticleSystem*>(renderer)) renderer->SetIsEnabled(active);
  }
  if (_creatureShadow) _creatureShadow->SetIsEnabled(active);
}

void CreatureController::EnableCreature(const Vector3& scale) {
  _isDisabled = false;
  if (_dragonGameObject) _dragonGameObject->GetTransform().SetLocalScale(scale);
  ShowShadow();
}

void CreatureController::DisableCreature() {
  _isDisabled = true;
  if (_dragonGameObject) _dragonGameObject->GetTransform().SetLocalScale({});
  HideShadow();
}

void CreatureController::ForceLOD(int index) {
  if (_lodGroup) _lodGroup->Force(index);
}

void CreatureController::RestoreLOD() {
  if (!_lodGroup) return;
  _lodGroup->SetLevels(_lods);
  _lodGroup->Force(-1);
}

void CreatureController::ShowShadow() {
  if (IsZIZCombat() && AreShadowsShown()) return;
  _creatureShadow = GetObject()->GetOrAdd<CreatureShadow>();
  _creatureShadow->Show();
  if (_dragon) {
    const auto& model = GetDragonModel();
    _creatureShadow->Size(CreatureShadow::GetSize(model.ShadowSize, IsZIZCombat() ? 1 : model.HabitatScale));
  }
  _shouldHideShadow = false;
}

void CreatureController::HideShadow() {
  if (_creatureShadow) _creatureShadow->Hide();
  _shouldHideShadow = true;
}

void CreatureController::ShowPVZSShadow(bool /*isFlyingDragon*/, bool isPlayer) {
  if (AreShadowsShown()) return GetObject()->SetLayerBelow(Engine::Layers::Find("Characters"));
  ShowShadow();
  _creatureShadow->SetIsZIZCombat(isPlayer);
}

// ---- looks ----

bool CreatureController::SetDarkMode(bool active) {
  _isDark = active;
  _skin.SetShader(active ? kDarkShader : kDefaultShader);
  return GetSkinMesh() != nullptr;
}

bool CreatureController::SetBlueMode() {
  _blueMode = true;
  _skin.SetShader(kBlueShader);
  for (const char* property : {kOverbrightLow, "_OverbrightMid", "_OverbrightHigh"})
    _skin.SetFloat(property, kBlueOverbright);
  return GetSkinMesh() != nullptr;
}

void CreatureController::ChangeBlueShaderOverBrightToWhite(float time) {
  for (const auto& material : _skin.GetMaterials()) {
    if (material->Has(kOverbrightLow))
      Run(ChangeShaderFloatProperty(material, kOverbrightLow, time, kWhiteOverbright));
  }
}

Routine CreatureController::ChangeBlueShaderOverBrightToWhiteAnimated(float time) {
  const auto materials = _skin.GetMaterials();
  for (const auto& material : materials) {
    if (!material->Has(kOverbrightLow)) continue;
    material->SetFloat(kOverbrightLow, kBlueOverbright);
    auto brighten = ChangeShaderFloatProperty(material, kOverbrightLow, time, kWhiteOverbright);
    co_yield brighten;
  }
}

Routine CreatureController::ChangeShaderFloatProperty(std::shared_ptr<Material> mat,
                                                      Engine::MaterialProperty property, float time,
                                                      float finalValue) {
  const float start = mat->GetFloat(property);
  for (float elapsed = 0; elapsed < time; elapsed += GetDelta()) {
    mat->SetFloat(property, Engine::Lerp(start, finalValue, elapsed / time));
    co_yield NextFrame{};
  }
}

void CreatureController::SetDeployMode() {
  _skin.SetShader(AreShadowsShown() ? "Custom/UnlitShadowsTransparency" : "Custom/UnlitTransparency");
  _skin.SetColor("_Color", Color::White().WithAlpha(0.5f));
}

bool CreatureController::SetFrozenMode(bool active, bool isCocktail) {
  if (!GetSkinMesh()) return false;
  Engine::TweenTiming timing{.Seconds = kFreezeTime, .Ease = Engine::Ease::Linear, .Name = "animScene"};
  Tween::StopAll(*this, timing.Name);
  if (active) {
    _skin.Uncover();
    _skin.Cover(isCocktail ? "PFX_IcecubeFreeze_01_Mat" : "PFX_DeployMode_01_Mat");
  } else {
    timing.Completed = {this, [this] { _skin.Uncover(); }};
  }
  Tween::Value(*this, active ? 0 : 1, active ? 1 : 0,
               {this, [this](float share) { _skin.SetFrozenAmount(share); }}, std::move(timing));
  return true;
}

void CreatureController::OnDamageEffect() {
  for (const auto& material : _skin.GetMaterials()) RunApart(Flash(material));
}

void CreatureController::SetAsTargetShader(const std::string& shader) {
  _skin.SetShader(shader.empty() ? kDefaultShader : shader);
}

Routine CreatureController::AddHelmet() {
  static constexpr char kHelmet[] = "PFX_MSH_EarthHelmet_04";
  co_yield EndOfFrame{};
  _helmetObj = GetFX(kHelmet);
  if (!_helmetObj) co_return;
  SceneObject* head = SearchBone("BHead");
  _helmetObj->SetName(kHelmet);
  _helmetObj->SetParent(head ? head : GetObject(), false);
  _helmetObj->GetTransform().SetLocalPosition({});
  _helmetObj->GetTransform().SetLocalScale(Vector3::One());
  _helmetObj->GetTransform().SetLocalEuler({-90, 90, 0});
  _helmetObj->SetLayerBelow(GetObject()->GetLayer());
  _skin.Add(*_helmetObj);
  if (_blueMode) SetBlueMode();
}

}  // namespace KT::Battle::Creatures
