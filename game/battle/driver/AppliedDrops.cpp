#include "game/battle/driver/AppliedDrops.h"

#include "game/battle/ai/AIBattleTeamController.h"
#include "game/battle/driver/BoardGeometry.h"
#include "game/battle/driver/DropTracking.h"
#include "game/battle/driver/IBattleHUD.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/battle/sim/BattleLaneController.h"
#include "game/battle/view/ZIZCooldownDragonCardPresenter.h"
#include "game/battle/view/bars/Overlay.h"
#include "game/creatures/CreatureController.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/events/Dispatch.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"

namespace KT {
namespace {

using namespace ::Game::Network::Events;

constexpr char kCooldownBarPath[] = "BuildMap/GUI/ZIZ/ZIZCooldownUnit";

/// The dragon's own figure comes with the next frame, and takes the ghost's model from the pool.
Routine DestroyOnceDrawn(CardPreviews::Ghost ghost) {
  co_yield EndOfFrame{};
  ghost->ForceDestroyCreature();
}

/// Destroys the ghosts of one card, and gives the point in their middle.
Vector3 ReplaceGhosts(std::vector<CardPreviews::Ghost>& deploying, int cardId) {
  Vector3 sum;
  const auto count = std::erase_if(deploying, [&](const CardPreviews::Ghost& ghost) {
    if (ghost->GetCardId() != cardId) return false;
    sum += ghost->GetTransform().GetPosition();
    ghost->Run(DestroyOnceDrawn(ghost));
    return true;
  });
  return count == 0 ? sum : sum / static_cast<float>(count);
}

/// Shows a clock at the point for as long as the dragon needs to get ready.
Routine CooldownCreatureControllerCoroutine(const UnitBaseModel* model, Vector3 point, bool isPlayer) {
  const Ref<SceneObject> icon = Engine::Create("DeployIcon");
  icon->GetTransform().SetPosition(point);
  const SceneObject* view = BattleViews::ShowOver(*icon, kCooldownBarPath);
  const Ref<ZIZCooldownDragonCardPresenter> bar =
      view ? view->Get<ZIZCooldownDragonCardPresenter>() : nullptr;
  if (bar) bar->InitDragonCardViewPresenter(BattleCards::Make(model, 1), isPlayer);
  co_yield Seconds{static_cast<float>(int(model->GetEngineDeployTime()))};
  if (bar) bar->DestroyBar();
  Engine::Destroy(icon.Get());
}

}  // namespace

AppliedDrops::AppliedDrops(BattleController& battle) : _battle(battle) {
  Listen<DroppedCardReceivedEvent>({this, &AppliedDrops::InstantiateNetworkDragon});
  Listen<DroppedSpellCardReceivedEvent>({this, &AppliedDrops::InstantiateNetworkSpell});
}

void AppliedDrops::InstantiateNetworkDragon(const DroppedCardReceivedEvent& e) {
  const DroppedCard& card = e.droppedCard;
  const Drop drop{BattleCards::AsDragon(BattleCards::FindModel(card.UnitModelID)), card.TeamIdx,
                  card.UnitLevel, card.MirrorModelID != -1};
  if (!IsOfInterest(drop)) return;

  Vector3 point;
  if (!IsLocal(drop)) {
    // The edge of the column on which the other side's dragons stand.
    constexpr int kTile = ::Game::DeterministicBattle::Controller::BattleLaneController::kTileSize;
    const bool isLeft = _battle.IsLeftsidePlayer();
    point = BoardGeometry::ToScene(
        {kTile * (card.Column + (isLeft ? 1 : 0)), kTile * card.LaneID + kTile / 2, 0}, isLeft);
  } else if (CardPreviews::Slot* slot = FindSlot(drop)) {
    point = ReplaceGhosts(slot->Deploying, card.UnitModelID);
    // Where the connection was lost meanwhile, the player may hold the card over the board again.
    CardPreviews::Clear(*slot);
  }
  Book(drop);
  // What a returning player catches up with has been deployed long ago.
  if (!BattleController::IsReplayMatch() &&
      !BattleViews::DeterministicBattleViewsManager::IsViewCreationDisabled())
    _battle.Run(CooldownCreatureControllerCoroutine(drop.Model, point, IsLocal(drop)));
}

void AppliedDrops::InstantiateNetworkSpell(const DroppedSpellCardReceivedEvent& e) {
  const DroppedSpellCard& card = e.droppedCard;
  const Drop drop{BattleCards::AsSpell(BattleCards::FindModel(card.UnitModelID)), card.TeamIdx,
                  card.UnitLevel, card.MirrorModelID != -1};
  if (!IsOfInterest(drop)) return;
  if (IsLocal(drop)) _battle.GetPreviews().ResetCastleSelection();
  if (CardPreviews::Slot* slot = FindSlot(drop)) CardPreviews::Clear(*slot);
  Book(drop);
}

bool AppliedDrops::IsOfInterest(const Drop& drop) const {
  return !_battle.IsBattleEnded() && drop.Model &&
         (IsLocal(drop) || drop.TeamIdx == _battle.GetEnemyTeamIdx());
}

CardPreviews::Slot* AppliedDrops::FindSlot(const Drop& drop) const {
  const IBattleHand* hand = IsLocal(drop) ? _battle.GetPlayerPresenter(ETeamType::PLAYER) : nullptr;
  return _battle.GetPreviews().FindSlot(hand ? hand->GetDragonCardFromList(drop.Model->Id, drop.IsMirror)
                                             : nullptr);
}

void AppliedDrops::Book(const Drop& drop) const {
  const bool isReplay = BattleController::IsReplayMatch();
  // The other player's device keeps the books of that side.
  const bool isPlayedHere = IsLocal(drop) || _battle.IsSinglePlayerMode();
  if (isPlayedHere || isReplay) UpdatePlayerDeck(drop);
  if (!isPlayedHere) return;

  if (IsLocal(drop)) {
    // What somebody else played in a replay is not the player's favourite.
    if (!isReplay) ServiceLocator::GetUserData()->AddFavoriteCard(drop.Model->Id);
  } else {
    std::vector<int>& sent = _battle.GetAITeam().DeployingCards;
    if (const auto found = std::ranges::find(sent, drop.Model->Id); found != sent.end()) sent.erase(found);
  }
  const int cost = BattleCards::GetCost(*drop.Model, drop.IsMirror);
  const bool wasReserved =
      _battle.IsSinglePlayerMode() ||
      (!BattleViews::DeterministicBattleViewsManager::IsViewCreationDisabled() && !isReplay) ||
      ServiceLocator::GetNetworkConnectionsController()->IsReconnectingFromLogin();
  (IsLocal(drop) ? _battle.GetPlayerTeam() : _battle.GetEnemyTeam())
      .ReleaseMana(wasReserved ? cost : 0, cost);
  DropTracking::TrackCard(_battle, *drop.Model, drop.Level, cost, !IsLocal(drop));
}

void AppliedDrops::UpdatePlayerDeck(const Drop& drop) const {
  BattleTeamController& side = IsLocal(drop) ? _battle.GetPlayerTeam() : _battle.GetEnemyTeam();
  side.RefreshHand();
  if (!drop.IsMirror) side.LastPlayed = BattleCards::Make(drop.Model, drop.Level);
  const IBattleHUD* hud = BattleController::GetHUD();
  IBattleHand* hand = hud ? hud->GetHand(IsLocal(drop) ? 0 : 1) : nullptr;
  if (!hand) return;
  IHandCard* card = drop.IsMirror ? hand->GetDragonCardFromList(drop.Model->Id, true)
                                  : hand->GetDragonCardDeployedFromList(drop.Model->Id);
  if (card) hand->UpdateDeckNextDragon(*card);
}

}  // namespace KT
