#include "engine/animation/Animator.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "engine/ui/widgets/Sprite.h"
#include "framework/core/scene/TransformExtension.h"
#include "game/assets/DownloadManager.h"
#include "game/model/dragons/DragonModel.h"
#include "game/player/cards/DragonInstance.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/helpers/Extensions.h"
#include "game/ui/models/DragonUIUtils.h"
#include "game/ui/models/Egg3DView.h"
#include "game/ui/models/UnitController.h"
#include "game/ui/views/Views.h"
#include "game/utils/texts/Localize.h"

namespace KT {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<Egg3DView>("KT.Egg3DView");
  Engine::Register<UnitController>("KT.Buildmap.Unit.UnitController");
});

/// At the parent's place, in its size and on its layer.
void Settle(SceneObject& object, SceneObject& parent) {
  object.SetParent(&parent, false);
  Quarrow::Base::ResetLocalTransform(object.GetTransform());
  object.GetTransform().SetLocalScale(Vector3::One());
  object.SetLayerBelow(parent.GetLayer());
}

SceneObject* AddModel(SceneObject& parent, const SceneObject& original) {
  SceneObject* model = Engine::Copy(original, &parent);
  Settle(*model, parent);
  return model;
}

Routine LoadChest(std::string name, Ref<SceneObject> holder, bool hasAnim, bool removeCollider) {
  co_yield DownloadManager::GetInstance().WaitDownload(name);
  const SceneObject* original = holder ? ParticleUtils::LoadBundle(name) : nullptr;
  if (!original) co_return;
  SceneObject* chest = AddModel(*holder, *original);
  if (const SceneObject* body = hasAnim ? chest->FindChild("PRP_Chest_01") : nullptr) {
    if (auto* animator = body->Get<Engine::Animator>()) animator->Play("Anim_PRP_Chest_Idle");
  }
  for (SceneObject* effect : FindChildsByPrefix(*chest, "PFX")) effect->SetIsActive(false);
  if (!removeCollider) co_return;
  for (auto* collider : chest->FindAllBelow<Engine::Collider>(Engine::Search::Everything))
    Engine::Destroy(collider);
}

Routine SettleEgg(Ref<Egg3DView> egg, Ref<SceneObject> dummy) {
  co_yield Seconds{0.2};
  if (!egg) co_return;
  if (!dummy) co_return Engine::Destroy(egg->GetObject());
  Settle(*egg->GetObject(), *dummy);
  co_yield Seconds{0.2};
  if (egg) egg->SetState(Egg3DView::EggState::ready);
}

}  // namespace

// ---- eggs ----

Egg3DView* Egg3DView::CreateFromEggInstance(Egg eggInstance, bool showFx, EggState state,
                                            Callback<void()> assetCallback) {
  const std::string dragon = Engine::Require(Engine::Require(eggInstance)->DragonInstanceRef)->Name;
  auto* view = Engine::Create(dragon + "_egg")->Add<Egg3DView>();
  // Before the download, which may have ended already.
  view->_arrived = std::move(assetCallback);
  view->Init(std::move(eggInstance), "egg_" + dragon, showFx, state);
  return view;
}

void Egg3DView::Init(Egg eggInstance, std::string name, bool showFx, EggState state) {
  _eggInstance = std::move(eggInstance);
  _name = std::move(name);
  LoadEggAsset();
  SetState(state);
  if (showFx) _fxWip = AddModel(*GetObject(), Views::LoadTemplate("Prefabs/Fxs/fx_eggwip_01"));
}

void Egg3DView::LoadEggAsset() {
  _isLoading = true;
  ShowModel(Views::LoadTemplate("Prefabs/Placeholders/egg_placeholder"));
  Run(Download());
}

Routine Egg3DView::Download() {
  const std::string bundle = _eggInstance->DragonInstanceRef->GetModelRef()->GetEggPrefabName();
  co_yield DownloadManager::GetInstance().WaitDownload(bundle);
  const SceneObject* original = ParticleUtils::LoadBundle(bundle);
  if (!original) co_return;
  ShowModel(*original);
  AddModel(*_eggGameObject, Views::LoadTemplate("Prefabs/Fxs/PFX_Shadow_01"))
      ->GetTransform()
      .SetLocalScale(Vector3::One() * 3);
  _isLoading = false;
  std::exchange(_arrived, {})();
}

void Egg3DView::ShowModel(const SceneObject& original) {
  Engine::Destroy(_eggGameObject);
  _eggGameObject = AddModel(*GetObject(), original);
  if (Engine::Animator* animator = GetAnimator()) animator->Play(Engine::GetEnumName(_state));
}

Engine::Animator* Egg3DView::GetAnimator() const {
  return GetObject()->FindBelow<Engine::Animator>();
}

void Egg3DView::SetState(EggState state) {
  _state = state;
  Engine::Animator* animator = GetAnimator();
  if (animator) animator->Play(Engine::GetEnumName(state));
  if (state == EggState::idle || state == EggState::ready) SetActiveIfThere(_fxWip, state == EggState::idle);
  if (state != EggState::fade_out) return;
  animator ? Engine::Destroy(GetObject(), animator->GetState().Length) : Engine::Destroy(GetObject());
}

void Egg3DView::RepositionEggInHatcheryBuilding(SceneObject& parent, SceneObject* eggRelative,
                                                SceneObject* doorRelative) {
  GetObject()->SetParent(&parent);
  _eggRelative = eggRelative;
  _doorRelative = doorRelative;
  SetEggPosition(true);
}

void Egg3DView::SetEggPosition(bool isInNest) {
  const Engine::Transform& place = (isInNest ? _eggRelative : _doorRelative)->GetTransform();
  GetTransform().SetPosition(place.GetPosition());
  GetTransform().SetRotation(place.GetRotation());
}

// ---- the units on buildings ----

void UnitController::LoadUnitAsset(const Model::User::UnitBaseModel& unitBaseModel) {
  _unitBaseModel = &unitBaseModel;
  ShowModel(&Views::LoadTemplate("Prefabs/Placeholders/bui_placeholder"), unitBaseModel.ScaleBuildmapAsset);
  // It goes on while the building is switched off, and ends with this component.
  Engine::World::Get().GetRoutines().Start(WaitUntilDragonReadyAndLoad(
      &unitBaseModel, unitBaseModel.AssetBuildmapName, unitBaseModel.ScaleBuildmapAsset));
}

Routine UnitController::WaitUntilDragonReadyAndLoad(const Model::User::UnitBaseModel* unit,
                                                    std::string bundle, float scale) {
  co_yield DownloadManager::GetInstance().WaitDownload(bundle);
  // Another unit may have taken its place meanwhile.
  if (unit != _unitBaseModel) co_return;
  if (DownloadManager::GetInstance().GetWWW(bundle)) ShowModel(ParticleUtils::LoadBundle(bundle), scale);
}

void UnitController::ShowModel(const SceneObject* original, float scale) {
  Engine::Destroy(_unitGameObject);
  if (!original) return;
  _unitGameObject = AddModel(*GetObject(), *original);
  _unitGameObject->GetTransform().SetLocalScale(Vector3::One() * scale);
}

// ---- in screens ----

namespace Utils::DragonUIUtils {

void ApplyRarity(int rarity, const std::vector<Ref<Sprite>>& sprites) {
  for (const Ref<Sprite>& sprite : sprites) sprite->SetIsEnabled(rarity-- > 0);
}

std::string GetDragonRarityName(int rarity) {
  return Localize("RARITY_" + (rarity >= 1 && rarity <= 5 ? std::to_string(rarity) : "5PLUS") + "_KEY");
}

SceneObject* GetChestPrefab(Component& behav, const std::string& chestName, bool hasAnim,
                            SceneObject& chestDummy, bool removeCollider) {
  const std::string name = GetChestPrefabName(chestName, hasAnim);
  if (name.empty()) return nullptr;
  SceneObject* holder = Engine::Create("CHEST", &chestDummy);
  behav.Run(LoadChest(name, holder, hasAnim, removeCollider));
  return holder;
}

SceneObject* GetEggPrefab(Component& behav,
                          std::shared_ptr<Model::User::Dragons::DragonInstance> dragonInstance,
                          SceneObject& eggDummy) {
  const auto egg = Make<Model::User::Dragons::EggInstance>();
  egg->DragonInstanceRef = std::move(dragonInstance);
  Egg3DView* view = Egg3DView::CreateFromEggInstance(egg, false);
  view->SetState(Egg3DView::EggState::ready);
  view->GetTransform().SetPosition(eggDummy.GetTransform().GetPosition());
  behav.Run(SettleEgg(view, &eggDummy));
  return view->GetObject();
}

void ChangeGrayMode(const SceneObject& g) {
  for (Engine::Renderer* renderer : g.FindAllBelow<Engine::Renderer>(Engine::Search::Everything)) {
    if (dynamic_cast<Engine::ParticleSystem*>(renderer)) continue;
    // NOLINTNEXTLINE(clang-analyzer-core.CallAndMessage): none of those found is null.
    Engine::Material& material = renderer->GetMaterial();
    material.SetShader(kDarkColorShaderName);
    if (!material.Has("_DF")) continue;
    if (const auto diffuse = material.GetTexture("_DF"))
      material.SetTexture(Engine::Material::kMainTexture, diffuse);
    material.SetFloat("_Overbright", 1.5f);
  }
}

}  // namespace Utils::DragonUIUtils
}  // namespace KT
