#include "tests/months/QuickBattle.h"

#include "game/battle/ai/AIBattleTeamController.h"
#include "game/battle/ai/DragonReceivedDamageEvent.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/BoardGeometry.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/battle/sim/BattleUtils.h"
#include "game/battle/sim/MapController.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/events/Dispatch.h"
#include "game/model/ZIZCombatConsts.h"
#include "game/services/ServiceLocator.h"

namespace Months {
namespace {

using namespace KT;
namespace BattleUtils = ::Game::DeterministicBattle::DeterministicBattleUtils;
namespace ViewsManager = BattleViews::DeterministicBattleViewsManager;

constexpr int kStepMillis = 33;
constexpr int kStepsPerTurn = 6;
constexpr int kTurnsPerFrame = 2;
/// A finger takes so long to think, and to drag a card.
constexpr int kFramesPerMove = 2;

}  // namespace

QuickBattle::QuickBattle(BattleController& battle, Testing::Tactics tactics)
    : _battle(battle),
      _map(*battle.GetMap()),
      _side(battle.GetPlayerTeam().GetTeamController()),
      _tactics(tactics),
      _columns(battle.GetPlayerTeam().GetColumnType() + 1) {}

void QuickBattle::Fight(const std::function<void(double seconds)>& runFrame,
                        const std::function<void()>& look) {
  // The frames leave the board alone.
  _battle.PauseGame();
  for (int frame = 1; _battle.IsRunningBattle(); frame++) {
    ViewsManager::SetDisableViewCreation(true);
    PlayTurns(kTurnsPerFrame, look);
    if (frame % kFramesPerMove == 0 && _battle.IsRunningBattle()) Move();
    ViewsManager::SetDisableViewCreation(false);
    runFrame(kStepMillis * kStepsPerTurn * kTurnsPerFrame / 1000.0);
  }
  _battle.ResumeGame();
}

void QuickBattle::PlayTurns(int count, const std::function<void()>& look) {
  const auto commands = ServiceLocator::GetNetworkConnectionsController()->GetLockstepClient();
  for (int step = 0; step < kStepsPerTurn * count && _battle.IsRunningBattle(); step++) {
    if (step % kStepsPerTurn == 0 && commands) commands->Update(kStepMillis * kStepsPerTurn);
    _map.Update(kStepMillis);
    ShowHits();
    look();
  }
}

void QuickBattle::ShowHits() {
  using namespace ::Game::DeterministicBattle::Controller;
  using Common::Events::ETeamType;
  for (BattleLaneController* lane : _map.GetLanes()) {
    for (BattleDragonController* dragon : lane->GetDragons()) {
      if (!_dragons.insert(dragon).second) continue;
      const bool isPlayers = dragon->GetTeamModel()->GetIdx() == _battle.GetPlayerTeamIdx();
      const ETeamType team = isPlayers ? ETeamType::PLAYER : ETeamType::ENEMY;
      dragon->OnReceiveDamage.Add(
          {this, [dragon, team](const ::Game::DeterministicBattle::Model::HitInfo& hit) {
             Raise(::Game::ZIZ::AI::DragonReceivedDamageEvent{dragon->GetLane()->GetID(), hit.Damage, team});
           }});
    }
  }
}

void QuickBattle::Move() {
  if (!BuildTower()) PlayCard();
}

bool QuickBattle::BuildTower() {
  if (!_side.IsDefenseAvailable()) return false;
  const float mana = _battle.GetPlayerTeam().GetEnergy();
  std::vector<int> offers;
  for (int slot = 0; slot < std::ssize(_side.GetRegisteredDefenses()); slot++) {
    const BattleTowerModel* tower =
        BattleCards::FindTower(Engine::At(_side.GetRegisteredDefenses(), slot).ID);
    if (!Engine::At(_side.GetDefenses(), slot) && tower && static_cast<float>(tower->ManaCost) <= mana)
      offers.push_back(slot);
  }
  if (offers.empty() || !_tactics.WantsTower(mana)) return false;
  _map.ActivateDefense(_battle.GetPlayerTeamIdx(), Engine::At(offers, _tactics.Pick(std::ssize(offers))));
  return true;
}

bool QuickBattle::CanPlay(const Card& card) const {
  const UnitBaseModel* model = BattleCards::FindModel(card.ID);
  const SpellModel* spell = BattleCards::AsSpell(model);
  // What a mirror shows is the hand's to know.
  if (spell && (_tactics.KeepsSpells() || spell->BehaviorSet == ZIZCombatConsts::SpellMirror)) return false;
  return model && model->ManaCost <= _side.GetModel()->GetMana();
}

void QuickBattle::PlayCard() {
  std::vector<Card> cards;
  std::ranges::copy_if(_side.GetHand(), std::back_inserter(cards),
                       [this](const Card& card) { return CanPlay(card); });
  if (cards.empty()) return;
  const Card card = Engine::At(cards, _tactics.Pick(std::ssize(cards)));
  const DragonModel* dragon = BattleCards::AsDragon(BattleCards::FindModel(card.ID));
  const int lastColumn = dragon ? _columns + _side.GetObtainedBanners() : BoardGeometry::kColumns;
  const Fix64Vector place = BoardGeometry::ToGame(_tactics.ChoosePlace(lastColumn));
  const int side = _battle.GetPlayerTeamIdx();
  if (!dragon)
    return _map.DeploySpellCard({.UnitModelID = card.ID,
                                 .PosX = int(place.x),
                                 .PosY = int(place.y),
                                 .TeamIdx = side,
                                 .UnitLevel = card.Level});
  // A dragon may be pushed to the very edge of the board.
  const int lane = std::clamp(BattleUtils::PosToLane(place), 0, BoardGeometry::kLanes - 1) + 1;
  const auto lanes =
      BoardGeometry::GetLanesOfVerticalGroup(dragon->GetBehaviorSetModel().VerticalGroup, lane);
  _map.DeployCard({.UnitModelID = card.ID,
                   .LaneID = Engine::At(lanes, 0) - 1,
                   .Column = BattleUtils::PosToColumn(place),
                   .TeamIdx = side,
                   .UnitLevel = card.Level});
}

}  // namespace Months
