#include "game/battle/driver/CardDeployment.h"

#include "engine/ui/Pointer.h"
#include "game/battle/driver/BattleTeamController.h"
#include "game/battle/driver/BoardGeometry.h"
#include "game/battle/driver/DefenseActivation.h"
#include "game/battle/driver/DropTracking.h"
#include "game/battle/driver/LaneController.h"
#include "game/battle/net/BattleNetworkEvents.h"
#include "game/battle/sim/BattleLaneController.h"
#include "game/battle/sim/BattleUtils.h"
#include "game/battle/view/BattleViewsHelper.h"
#include "game/battle/view/bars/BattleLevelIndicator.h"
#include "game/creatures/CreatureController.h"
#include "game/events/Dispatch.h"
#include "game/model/GlobalsModel.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/follow/UIFollowTarget.h"
#include "game/utils/texts/Localize.h"

namespace KT {
namespace {

namespace BattleUtils = ::Game::DeterministicBattle::DeterministicBattleUtils;

void Tell(const char* key) {
  Service<IBattleHUD>()->ShowGenericMessageDown(Localize(key));
}

/// Says why a touch of the board did nothing, unless it was meant for something else.
void ShowNotificationErrors() {
  if (Engine::Pointer::Get().GetSelected()) return;
  const Service<IBattleHUD> hud;
  if (hud->IsEmotesPanelActive()) return hud->ShowEmotesPanel(false);
  Tell(Keys::HUD_COMBAT_NO_DRAGON_SELECTED);
}

/// Above the card's name, which stays until the card has arrived. In the last lane it rises below the name,
/// since the castles' bars would cover it.
void ShowCost(SceneObject* above, int cost) {
  static constexpr float kNameHeight = 40, kBelowName = -60;
  if (!above) return;
  const bool isInLastLane = above->GetTransform().GetPosition().Z > BoardGeometry::kCellSizeY;
  const SceneObject* amount =
      BattleViews::BattleViewsHelper::CreateEffectCollector(above, static_cast<float>(-cost), "ic-mana");
  if (amount)
    Engine::Require(amount->Get<UIFollowTarget>())
        ->SetOffset2D({0, isInLastLane ? kBelowName : kNameHeight, 0});
}

void UpdatePlayerMirrorDeck(const UnitBaseModel& played) {
  IBattleHand& hand = *Engine::Require(BattleController::GetPlayerHand());
  if (IHandCard* card = hand.GetDragonCardDeployedFromList(played.Id)) hand.UpdateMirrorCard(*card);
}

}  // namespace

void CardDeployment::DropUnitAfterFingerReleased(LaneController* lane, const Vector3& position) {
  const IBattleHand* hand = BattleController::GetPlayerHand();
  if (!_battle.CanDeploy() || !hand) return CancelUnitDeployment();
  const IHandCard* card = hand->GetCurrentCardActive();
  if (card && card->IsMirrorCard() && !CardPreviews::GetPlayedModel(card))
    return Tell(Keys::HUD_COMBAT_NO_MIRROR_FIRST_CARD);

  CardPreviews& previews = _battle.GetPreviews();
  CardPreviews::Slot* slot = previews.FindSlot(card);
  if (!slot || !slot->Unit) {
    CancelUnitDeployment();
    return ShowNotificationErrors();
  }
  if (IsWaitingForMana(slot->Unit->BaseModelRef)) return;
  if (lane && !previews.IsThereControllers(slot)) previews.PrepareUnit(*lane, position);
  previews.UpdateUnitIntoLane(lane, position);
  const bool isShown = BattleCards::AsDragon(slot->Unit->BaseModelRef) ? lane && !slot->Ghosts.empty()
                                                                       : previews.IsThereControllers(slot);
  if (!isShown) return CancelUnitDeployment();

  Release release = Describe(*slot, lane);
  const float missing = static_cast<float>(release.Cost + GetManaCostUnitWaitingToBeDeployed()) -
                        _battle.GetPlayerTeam().GetEnergy();
  const float worthWaiting =
      static_cast<float>(BattleCards::GetCombatGlobals().GetInt("ManaGhostingCost", 0)) / 1000;
  if (missing > 0 && (missing > worthWaiting || _waiting)) return Refuse(release);

  _battle.GetPlayerTeam().PendingManaSpent += release.Cost;
  if (missing > 0) return Wait(std::move(release));
  RaiseSound("BattleDeployCard");
  if (slot->Indicator) slot->Indicator->StopUpdate();
  Send(release);
  UpdatePlayerMirrorDeck(*release.Unit->BaseModelRef);
  DropTracking::CountDeploy(release.Unit->BaseModelRef->Id);
}

CardDeployment::Release CardDeployment::Describe(CardPreviews::Slot& slot, const LaneController* lane) const {
  const IHandCard* card = BattleController::GetPlayerHand()->GetCurrentCardActive();
  return {.Unit = slot.Unit,
          .Mirror = card->IsMirrorCard() ? card->GetUnitInstance() : nullptr,
          .Cost = BattleCards::GetCost(slot.Unit),
          .Slot = &slot,
          .LaneId = lane ? lane->GetId() : 0,
          .Castle = _battle.GetPreviews().GetSelectedCastle()};
}

void CardDeployment::Refuse(const Release& release) {
  Tell(Keys::HUD_COMBAT_NO_MANA_KEY);
  _battle.GetPreviews().RemoveSelectedUnit(release.Slot);
  EndDrag();
}

void CardDeployment::EndDrag() {
  if (std::exchange(IsDraggingCard, false)) BattleController::GetPlayerHand()->OnForceDraggingOut();
}

// ---- waiting for mana ----

void CardDeployment::Wait(Release release) {
  _waiting = std::move(release);
  EndDrag();
  if (IHandCard* card = BattleController::GetPlayerHand()->GetCurrentCardToDeploy()) card->WaitForDeploy();
  UpdatePlayerMirrorDeck(*_waiting->Unit->BaseModelRef);
}

void CardDeployment::UpdateWaitingCard() {
  if (!_waiting || _battle.GetPlayerTeam().GetEnergy() < static_cast<float>(_waiting->Cost)) return;
  const Release release = *std::exchange(_waiting, std::nullopt);
  Send(release);
  DropTracking::CountDeploy(release.Unit->BaseModelRef->Id);
}

void CardDeployment::HideWaitingCard() const {
  const IBattleHand* hand = BattleController::GetPlayerHand();
  if (!_waiting || !hand) return;
  const int id = _waiting->Unit->BaseModelRef->Id;
  if (IHandCard* card = hand->GetDragonCardFromList(id, _waiting->Mirror != nullptr)) card->WaitForDeploy();
}

// ---- sending ----

void CardDeployment::Send(const Release& release) {
  const auto& unit = *release.Unit;
  const int id = unit.BaseModelRef->Id;
  IBattleHand& hand = *Engine::Require(BattleController::GetPlayerHand());
  IHandCard* card = hand.GetDragonCardFromList(id, release.Mirror != nullptr);
  if (_battle.IsBattleEnded() || !card) return;

  _battle.GetPlayerTeam().CurrentDeploymentCost += release.Cost;
  // While a card waited, the player may have picked up the next one.
  if (const IHandCard* active = BattleController::GetActiveDragonCard(); !active || active == card) {
    hand.UnselectUnit(false);
    EndDrag();
  }
  card->WaitForDeploy();

  const int level =
      _battle.GetTournamentCardLevel(id, unit.GetUnitLevel(), unit.GetStartLevel(), release.Mirror);
  const int mirrorId = release.Mirror ? release.Mirror->BaseModelRef->Id : -1;
  if (BattleCards::AsDragon(unit.BaseModelRef)) {
    SendDragon(release, level, mirrorId);
  } else {
    SendSpell(release, level, mirrorId);
  }
  release.Slot->Unit = nullptr;
}

void CardDeployment::SendDragon(const Release& release, int level, int mirrorId) const {
  constexpr int kLastColumn = BoardGeometry::kColumns - 1;
  CardPreviews::Slot& slot = *release.Slot;
  ShowCost(Engine::At(slot.Ghosts, 0)->GetObject(), release.Cost);
  float front = -BoardGeometry::kCastleDistance;
  for (const CardPreviews::Ghost& ghost : std::exchange(slot.Ghosts, {})) {
    front = std::max(front, ghost->GetTransform().GetPosition().X);
    slot.Deploying.push_back(ghost);
  }
  const int column = BattleUtils::PosToColumn(BoardGeometry::ToGame({front, 0, 0}));
  Raise(::Game::Network::Events::SendDroppedCardEvent(
      {.UnitModelID = release.Unit->BaseModelRef->Id,
       .LaneID = release.LaneId - 1,
       .Column = _battle.IsLeftsidePlayer() ? column : kLastColumn - column,
       .TeamIdx = _battle.GetPlayerTeamIdx(),
       .UnitLevel = level,
       .MirrorModelID = mirrorId}));
}

void CardDeployment::SendSpell(const Release& release, int level, int mirrorId) const {
  ::Game::Network::Events::DroppedSpellCard spell{.UnitModelID = release.Unit->BaseModelRef->Id,
                                                  .TeamIdx = _battle.GetPlayerTeamIdx(),
                                                  .UnitLevel = level,
                                                  .MirrorModelID = mirrorId};
  if (release.Castle) {
    const bool isLeft = (release.Castle->GetTeamType() == ETeamType::PLAYER) == _battle.IsLeftsidePlayer();
    spell.PosX = spell.PosY = isLeft ? BattleUtils::kLeftCastleIdx : BattleUtils::kRightCastleIdx;
    spell.TargetingCastle = true;
  } else {
    constexpr int kLength = ::Game::DeterministicBattle::Controller::BattleLaneController::kLength;
    const Fix64Vector target = BoardGeometry::ToGame(release.Slot->SpellTarget->GetTransform().GetPosition());
    spell.PosX = _battle.IsLeftsidePlayer() ? int(target.x) : kLength - int(target.x);
    spell.PosY = int(target.y);
  }
  ShowCost(release.Castle ? release.Castle->GetObject() : release.Slot->SpellTarget.Get(), release.Cost);
  Raise(::Game::Network::Events::SendDroppedSpellCardEvent(spell));
}

// ---- cancelling ----

void CardDeployment::CancelUnitDeployment() {
  _battle.GetPreviews().RemoveSelectedUnit(_battle.GetPreviews().FindActiveSlot());
  if (!BattleController::GetPlayerHand()) return;
  EndDrag();
  Raise(Events::MatckmakerStateChangedEvent(Events::MatchmakerSteps::NoDeployLag));
}

void CardDeployment::ClearBoard() {
  _waiting.reset();
  IsDraggingCard = false;
  CardPreviews& previews = _battle.GetPreviews();
  for (int position = 0; position < CardPreviews::kSlots; position++) {
    CardPreviews::Destroy(previews.FindSlot(position)->Deploying);
    previews.RemoveSelectedUnit(previews.FindSlot(position));
  }
}

void CardDeployment::CancelUnitsDeployment() {
  if (!_battle.IsRunningBattle()) return;
  // The card that waits counts as pending, but wasn't sent.
  BattleTeamController& player = _battle.GetPlayerTeam();
  player.ReleaseMana(player.PendingManaSpent - GetManaCostUnitWaitingToBeDeployed(), player.PendingManaSpent);
  ClearBoard();
  if (IBattleHand* hand = BattleController::GetPlayerHand()) {
    hand->UnselectUnit(true);
    hand->RestoreCards();
  }
  _battle.GetDefenses().CancelPlayerDefense();
}

}  // namespace KT
