#include "game/battle/view/spells/BattleSpellView.h"

#include "engine/scene/World.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/view/ZIZCooldownDragonCardPresenter.h"
#include "game/battle/view/bars/Overlay.h"
#include "game/battle/view/effects/Fetching.h"
#include "game/model/GameData.h"
#include "game/model/spells/SpellModel.h"
#include "game/player/cards/SpellInstance.h"

namespace Game::DeterministicBattle::View {
namespace {

using KT::Model::Game::Spells::SpellModel;

constexpr char kCooldownBarPath[] = "BuildMap/GUI/ZIZ/ZIZCooldownDragonCard";
constexpr float kMarkerHeight = 0.16f;
constexpr float kEnemyHeight = 0.1f;

/// The clock over a spell's target, for the whole seconds of its deploy time. It outlives the spell's view.
Routine ShowCooldownCard(const SpellModel* card, int level, Vector3 position) {
  using Presenter = KT::BuildMap::UI::ZIZ::ZIZCooldownDragonCardPresenter;
  static constexpr float kFadeTime = 0.5f;
  const Ref<SceneObject> anchor = Engine::Create("SpellCard");
  anchor->GetTransform().SetPosition(position);
  Ref<Presenter> presenter;
  if (const SceneObject* overlay = ShowOver(*anchor, kCooldownBarPath)) {
    const auto spell = Engine::Make<KT::Model::User::Spells::SpellInstance>(card);
    spell->Level = level;
    presenter = overlay->Get<Presenter>();
    presenter->InitDragonCardViewPresenter(spell, true, 1);
  }
  const int wholeSeconds = card->GetDeployTime() / 1000;
  co_yield Seconds{static_cast<double>(wholeSeconds)};
  if (presenter) presenter->DestroyBar();
  if (anchor) Engine::Destroy(anchor.Get(), kFadeTime);
}

}  // namespace

SpellPlace::SpellPlace(const BattleSpellController& spell, std::string_view behaviorSet, float height) {
  const BattleSpellModel& model = *spell.GetModel();
  const bool isPlayer = IsLocal(*model.GetTeam());
  if (model.IsTargetingCastle()) {
    using Aim = BattleSpellModel::CastleTargetingType;
    const Aim aim = model.GetCastleTargetingTypes();
    if (aim != Aim::None) Rotation = Yaw(GetFacing((aim == Aim::Player) == isPlayer));
    return;
  }
  Position = ToScene(model.GetTargetPosition());
  Position.Y = isPlayer ? height : kEnemyHeight;
  if (behaviorSet != "Tornado") return;
  const int lane = Engine::Require(spell.GetLane())->GetID();
  const bool isLast = lane == MapController::kNumLanes - 1;
  Variant = lane == 0 || isLast ? 1 : 0;
  if (isLast) Rotation = Yaw(180);
}

void BattleSpellView::Init(BattleSpellController* controller) {
  const BattleSpellModel& model = *controller->GetModel();
  const auto& gameData = controller->GetMap().GetGameData();
  _controller = controller;
  _dataModel = Engine::Require(gameData.GetSpells().FindById(model.GetUnitCardID()));
  _isPlayer = IsLocal(*model.GetTeam());
  controller->SetView(this);
  GetTransform().SetPosition(kOffTheBoard);
  FetchBundlesOf(gameData, *_dataModel);

  if (_isPlayer && controller->GetState() == BattleSpellController::SpellState::Deploying) {
    ShowMarker(false);
    if (_dataModel->GetDeployTime() > 0) {
      Engine::World::Get().GetRoutines().Start(
          ShowCooldownCard(_dataModel, model.GetLevel(), ToScene(model.GetTargetPosition())));
    }
  }
  RaiseAttackSound(_dataModel->AttackSound);
}

void BattleSpellView::OnFrame() {
  if (!_controller) return;
  GetTransform().SetPosition(ToScene(_controller->GetPosition()));
  if (!_controller->IsAlive()) {
    RemoveMarkers();
    RaiseAttackSound(_dataModel->AttackImpactSound);
    Engine::Destroy(GetObject());
  } else if (_controller->GetState() == BattleSpellController::SpellState::Attacking &&
             !std::exchange(_hasActed, true)) {
    RemoveMarkers();
    ShowMarker(true);
  }
}

void BattleSpellView::ShowMarker(bool isActing) {
  const BattleSpellModel& model = *_controller->GetModel();
  if (!_isPlayer && !model.ShowFxOnEnemy()) return;
  const SpellPlace place(*_controller, _dataModel->BehaviorSet, kMarkerHeight);
  std::string name = GetEntry(isActing ? model.GetFXSpellArea() : model.GetFXDeployArea(), place.Variant);
  if (model.IsTargetingCastle()) name = isActing ? "PRP_SpellArea_castle_01" : "PRP_DeployArea_castle_01";
  _marker = ShowParticleFX(name.empty() ? "PRP_SpellArea_1x1_01" : name, place.Position, place.Rotation);
  if (!isActing) return;

  _marker.Tint(_isPlayer ? Color{0, 1, 1, 1} : Color{1, 0, 0, 1});
  _groundFx = model.IsTargetingCastle()
                  ? ShowParticleFX(model.GetFXGroundCastle(), place.Position, place.Rotation)
                  : ShowParticleFX(model.GetFXGround(), place.Position);
}

void BattleSpellView::RemoveMarkers() {
  _marker.Recycle();
  _groundFx.Recycle();
}

}  // namespace Game::DeterministicBattle::View
