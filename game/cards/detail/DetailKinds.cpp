/*
 * Holds what differs between dragons, towers and spells in the detail view: how the unit gets onto
 * the stage, where the camera aims and which child types the card has. Each kind hands fixed
 * settings to the base constructor and overrides its hooks; `Create` picks the kind, as the three
 * classes can't be named outside. Dragons take the longest path: `LoadUnit` starts several loads,
 * their callbacks count down `_awaited`, and the group appears at zero. Towers and spells leave
 * loading to `LoadUnitModel`.
 */
#include "game/cards/detail/VuzazozuzarDragonDetailViewController.h"
#include "game/map/buildings/MaterialSwap.h"
#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/player/cards/DragonInstance.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/models/DragonUIUtils.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Controllers {
namespace {

using Model::User::DragonModel;
using Model::User::Dragons::DragonInstance;
using Types = std::optional<std::vector<std::string>>;

const Vector3 kDaisPosition{-1.2f, 1.2f, 0};

const Model::Game::ZIZCombat::ZIZBehaviorSetModel* FindDragonBehavior(
    const Model::User::UnitBaseModel& model) {
  return ServiceLocator::GetGameData()->GetZIZCombat().ZIZBehaviorSet.FindByBehaviorSet(model.BehaviorSet);
}

/// All dragons that the card puts on the board.
class VuzazozuzarDragonDetailViewController_DRAGON final : public VuzazozuzarDragonDetailViewController {
 public:
  VuzazozuzarDragonDetailViewController_DRAGON()
      : VuzazozuzarDragonDetailViewController({.Type = TypeCard::DragonCard,
                                               .Name = "Dragon",
                                               .TemplateSuffix = "_DRAGON",
                                               .CameraName = "CAMERA_FEED",
                                               .ParticleEvolveName = "PFX_DragonLevelUp_02",
                                               .WorldPosition = {},
                                               .WorldYaw = kYaw,
                                               .FeedPosition = {0, -159, 0}}) {}

  // Random animations stop first and resume at the end, so that they don't cut into the level-up.
  // `LevelUpAnimation` runs once, for the first dragon, and only if there is one, as `front()` of
  // an empty vector is undefined.
  void EvolveUnit() override {
    _stage->StopRandomAnimations();
    _cameraOrbit->SetAverageDistance();
    RaiseSound("EvolveResult");
    CenterCamera();
    const auto& dragons = _stage->GetUnitObjects();
    if (!dragons.empty()) _stage->LevelUpAnimation(dragons.front()->GetObject());
    for (const auto& dragon : dragons) dragon->Play(CreatureController::Animation::LevelUp);
    _viewPresenter->DoLevelUp();
    _stage->PlayRandomAnimations();
  }

 private:
  static constexpr float kYaw = 125;
  /// Of a dragon that is only shown.
  static constexpr int kDisplayId = -2;
  /// Smaller than on the map, so that horns and wings stay within the stage.
  static constexpr float kStageScale = 0.86f;

  Types GetChildTypes() const override {
    const auto* behavior = FindDragonBehavior(GetModel());
    return behavior ? Types(behavior->FxLoadDragons) : std::nullopt;
  }

  void AimCamera() override {
    _cameraOrbit->ResetCameraPosition(_world3dParent.Get(), false);
    CenterCamera();
  }

  // Only X goes to zero: an offset of (0.4, 1.1, 3) moves to (0, 1.1, 3).
  void CenterCamera() {
    const Vector3 offset = _cameraOrbit->GetTargetOffset();
    _cameraOrbit->AnimateTargetOffset({0, offset.Y, offset.Z}, 0.5f);
  }

  void LoadUnit() override {
    // The models go back to a pool, and mustn't take these along.
    for (const auto& effect : std::exchange(_chargeEffects, {})) Engine::Destroy(effect);
    _stage->HideDragon();
    const auto& model = dynamic_cast<const DragonModel&>(GetModel());
    const int count = model.GetNumberOfDragonsToInstantiate();
    // Of 5 dragons, a `Group` of 3 waits for 3 arrivals, 0 for 1 and 8 for 5. Set before the loop,
    // because the callbacks count it down. `std::clamp` needs `count` to be at least 1.
    _awaited = std::clamp(model.GetBehaviorSetModel().Group, 1, count);

    Planet3DPresenter::Dragons dragons;
    int groupIndex = 0;
    int countDragons = 1;
    for (int i = 0; i < count; i++) {
      // Without a party, each copy is the card's own dragon; a null from the party lookup falls
      // back to it too.
      const DragonModel* member =
          model.GetPartyGroup().empty()
              ? nullptr
              : model.GetDragonModelFromParty(model.GetPartyBehaviors(), model.GetPartyGroup(), groupIndex,
                                              countDragons);
      // Party members get the ids 0, 2, 4 and so on, the others share `kDisplayId`. The scale
      // comes from the card's model for all: a `HabitatScale` of 1.5 gives 0.86 * 1.5 = 1.29.
      dragons.emplace_back(&LoadDragon(member ? *member : model, member ? 2 * i : kDisplayId,
                                       kStageScale * model.HabitatScale));
    }
    // The stage gets the controllers before their models are awaited, since
    // `ShowDragonAfterLoading` reads the group back from it.
    _stage->SetDragon(std::move(dragons));
    _stage->ChangeSpeed(0);
  }

  // The callback ignores which dragon has arrived, as only the number of arrivals counts.
  CreatureController& LoadDragon(const DragonModel& model, int id, float scale) {
    CreatureController& dragon = *CreatureController::LoadCreatureController(
        Make<DragonInstance>(&model, id), CreatureAnimatorType::UI, "", scale,
        {this, [this](CreatureController*) { ShowDragonAfterLoading(); }}, true);
    dragon.GetObject()->SetParent(_world3dParent.Get(), false);
    dragon.GetTransform().SetLocalEuler({0, 20, 0});
    return dragon;
  }

  void ShowDragonAfterLoading() {
    // Only the arrival that brings the count to exactly zero goes on. With 3 awaited of 5, the
    // third shows the group; the last two make it -1 and -2 and return.
    if (--_awaited != 0 || !_stage) return;
    for (const auto& dragon : _stage->GetUnitObjects()) {
      if (GetCurrentUnitElementData()->State == ElementState::Locked) dragon->SetDarkMode(true);
      dragon->Play(CreatureController::Animation::LevelUp);
      ShowChargeFX(dragon);
    }
    _stage->SetDragon(_stage->GetUnitObjects());
    _stage->ShowDragon(true);
    _stage->PlayRandomAnimations();
    _cameraOrbit->TargetHips = nullptr;
    _cameraOrbit->ConfigZovideVovedurir();
  }

  /// What the dragon carries when it walks in a battle.
  void ShowChargeFX(const Ref<CreatureController>& dragon) {
    // Goes by this dragon's own model, which in a party can differ from the card's.
    const auto* behavior = FindDragonBehavior(*dragon->GetDragon()->BaseModelRef);
    if (!behavior || behavior->FXCharge.empty()) return;
    // May run after this call has ended, so it holds its own copies of the reference and the name.
    // The dragon can be gone by then, hence the check.
    const auto attach = [this, dragon, name = behavior->FXCharge](const std::string&) {
      if (!dragon) return;
      SceneObject* bone = dragon->SearchBone("SpecialFXDummy");
      // Without that bone, the effect hangs on the dragon's object itself. It is noted down for
      // the next `LoadUnit` to destroy.
      _chargeEffects.emplace_back(ParticleUtils::LoadParticleBundle(
          name, bone ? *bone : *dragon->GetObject(), Vector3::One(), {}, Planet3DPresenter::GetFeedLayer()));
    };
    ParticleUtils::DownloadParticle(behavior->FXCharge, {this, attach});
  }

  /// How many more have to arrive before they appear.
  int _awaited = 0;
  std::vector<Ref<SceneObject>> _chargeEffects;
};

// A tower on its ground. The ground can be there before the tower, so greying is done when loading
// starts and again when the asset has arrived.
class VuzazozuzarDragonDetailViewController_DEFENSE final : public VuzazozuzarDragonDetailViewController {
 public:
  VuzazozuzarDragonDetailViewController_DEFENSE()
      : VuzazozuzarDragonDetailViewController({.Type = TypeCard::TowerDefenseCard,
                                               .Name = "Defense",
                                               .TemplateSuffix = "_DEFENSE",
                                               .CameraName = "CAMERA_FEED_DEFENSES",
                                               .ParticleEvolveName = "PFX_DefenseLevelUp_01",
                                               .WorldPosition = kDaisPosition}) {}

 private:
  // Unlike the other two kinds, this gives a list of one entry even where no behavior set is
  // found.
  Types GetChildTypes() const override {
    const auto* behavior = ServiceLocator::GetGameData()->GetBattleTowers().ZIZBehaviorSet.FindByBehaviorSet(
        GetModel().BehaviorSet);
    return std::vector{behavior ? behavior->DragonSpawned : ""};
  }

  void AimCamera() override {
    _cameraOrbit->Target = _stage ? _stage->GetDummyPosition() : nullptr;
    _cameraOrbit->RotateCamera(kTowerYaw);
  }

  void LoadUnit() override {
    GreyIfMissing();
    LoadUnitModel(true, {this, &VuzazozuzarDragonDetailViewController_DEFENSE::OnAssetLoaded});
  }

  void OnAssetLoaded() {
    if (SceneObject* dummy = _stage->GetDummyPosition()) _cameraOrbit->Target = dummy;
    GreyIfMissing();
  }

  /// The ground, and the tower once it stands there. The ground is the same for the next tower.
  void GreyIfMissing() {
    // Comes before the checks, so that an owned tower shown after a missing one gets its colors
    // back, and the second pass doesn't build on the first.
    _colors.Restore();
    const SceneObject* dummy = _stage->GetDummyPosition();
    if (!dummy || GetCurrentUnitElementData()->UnitInstance) return;
    _colors.Apply(*dummy, [](const Engine::Renderer&, const auto& material) { return material; });
    DragonUIUtils::ChangeGrayMode(*dummy);
  }

  TileMap::MaterialSwap _colors;
};

class VuzazozuzarDragonDetailViewController_SPELL final : public VuzazozuzarDragonDetailViewController {
 public:
  VuzazozuzarDragonDetailViewController_SPELL()
      : VuzazozuzarDragonDetailViewController({.Type = TypeCard::SpellCard,
                                               .Name = "Spell",
                                               .TemplateSuffix = "_SPELL",
                                               .CameraName = "CAMERA_FEED_SPELLS",
                                               .ParticleEvolveName = "PFX_SpellLevelUp_01",
                                               .WorldPosition = kDaisPosition,
                                               .Rotates = false}) {}

 private:
  Types GetChildTypes() const override {
    const auto* behavior =
        ServiceLocator::GetGameData()->GetSpells().SpellBehaviorSet.FindByBehaviorSet(GetModel().BehaviorSet);
    return behavior ? Types(std::vector{behavior->DragonSpawned}) : std::nullopt;
  }

  void AimCamera() override { _cameraOrbit->Target = _world3dParent.Get(); }
  void LoadUnit() override { LoadUnitModel(false, {}); }
};

}  // namespace

// The first card decides the kind for the whole list; what is neither dragon nor spell counts as a
// tower. An empty list makes `at` throw `std::out_of_range`, so `[0]` is reached only with an
// element there.
std::shared_ptr<VuzazozuzarDragonDetailViewController> VuzazozuzarDragonDetailViewController::Create(
    SharedCards allUnits, BaseViewController* baseController, OpenedDetailViewFrom openSummonFrom) {
  std::shared_ptr<VuzazozuzarDragonDetailViewController> detail;
  if (allUnits.at(0)->IsDragonCard()) {
    detail = Make<VuzazozuzarDragonDetailViewController_DRAGON>();
  } else if (allUnits[0]->IsSpellCard()) {
    detail = Make<VuzazozuzarDragonDetailViewController_SPELL>();
  } else {
    detail = Make<VuzazozuzarDragonDetailViewController_DEFENSE>();
  }
  // Moved only now, as the checks above still read the list.
  detail->_filteredUnitList = std::move(allUnits);
  detail->_baseController = baseController;
  detail->_openSummonFrom = openSummonFrom;
  return detail;
}

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Controllers
