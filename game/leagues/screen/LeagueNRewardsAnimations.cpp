// What the leagues screen plays when it opens: the prizes of the last battle, then the change of league.

#include "game/events/ProgressEvents.h"
#include "game/leagues/ladder/LeagueCards.h"
#include "game/leagues/screen/LeagueLadder.h"
#include "game/leagues/screen/LeagueNRewardsViewController.h"
#include "game/leagues/screen/LeagueNRewardsViewPresenter.h"
#include "game/leagues/screen/PopupRewardChestController.h"
#include "game/map/HomeMap.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/HammerModel.h"
#include "game/rewards/bar/BattleChestViewController.h"
#include "game/rewards/opening/ChestOpening.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"

namespace KT::BuildMap::UI::Leagues {

using LeagueAnimation = Model::User::UserData::LeagueAnimation;

bool LeagueNRewardsViewController::IsLeagueAnimationPending() {
  return ServiceLocator::GetUserData()->LeagueAnimationToPerform != LeagueAnimation::None;
}

void LeagueNRewardsViewController::PerformAnimations() {
  if (ServiceLocator::GetUserData()->LeagueAnimationToPerform == LeagueAnimation::UnlockLeague)
    HomeMap::AnnounceLeague(true);
  if (IsLeagueAnimationPending()) Raise(Events::LockBackButton());
  Raise(Events::OnLeagueViewShown());
  auto& player = *ServiceLocator::GetUserData();
  // A step's chest is marked with its contents, which may still be on their way since the login.
  const int chestSeen = player.LastHighestLeagueRankingSeenId;
  player.UpdateRanksToCurrent();
  player.LastHighestLeagueRankingSeenId = chestSeen;
  // The map's HUD still names the league that the player was in before the battle.
  Raise(Events::LeagueInfoChangedEvent());
  _viewPresenter->SetIsTouchable(!IsLeagueAnimationPending());
  _viewPresenter->Run(ShowAnimationsIfNeeded());
}

Routine LeagueNRewardsViewController::ShowAnimationsIfNeeded() {
  const LeagueViewPresenter* cell = _viewPresenter->GetLadder().GetFocusCell();
  if (SceneObject* origin = cell ? cell->GetLeagueIconTrans() : _viewPresenter->GetObject()) {
    auto prizes = ShowPrizes(origin);
    co_yield prizes;
  }
  if (IsLeagueAnimationPending()) {
    co_yield Seconds{_viewPresenter->GetTimings().TimeLeagueWaitForChanging};
    ChangeLeague();
  }
  FinishAnimation();
}

Routine LeagueNRewardsViewController::ShowPrizes(Ref<SceneObject> origin) {
  const PrizeTimings timings = _viewPresenter->GetTimings();
  const auto& player = *ServiceLocator::GetUserData();
  co_yield Seconds{timings.TimeInitialAnimationDelay};
  // A cell's milestones are made anew when it is used for another league.
  if (!origin) origin = _viewPresenter->GetObject();
  const Vector3 start = origin->GetTransform().GetPosition();

  const ChestArrival arrival{start, timings.TimeChestAppearTime, timings.TimeChestMovement,
                             timings.CurveMovementChest};
  if (_chestBar->BringInNewChest(arrival)) co_yield Seconds{arrival.TimeAppear + arrival.TimeMovement};

  if (const int points = player.PendingDragonPoints; points > 0) {
    const FlagFlight flight{start,
                            timings.RadiusSpawnFlags,
                            timings.TimeFlagSpawnWaitBetweenAnimations,
                            timings.TimeFlagMovement,
                            timings.CurveMovementFlags,
                            timings.CurveScaleFlags,
                            timings.FinalFlagScale};
    _chestBar->PlayAnimationDragonChest(flight);
    const float each = flight.TimeSpawnWait - 1 + timings.TimeFlagIn + flight.TimeMovement;
    co_yield Seconds{static_cast<float>(points) * each};
  }

  if (const int hammers = player.GetHammers().GetHammersObtainedForAnimation(); hammers > 0) {
    RaiseSound("CollectScrolls");
    _viewPresenter->ShowHammersAnimation(hammers, start);
    co_yield Seconds{timings.TimeHammersAnimate};
  }
}

void LeagueNRewardsViewController::FinishAnimation() {
  auto& player = *ServiceLocator::GetUserData();
  player.PendingDragonPoints = 0;
  // Whoever leaves before the chest has arrived finds it in its slot.
  player.PendingBattleChestToSee = 0;
  player.GetHammers().ResetHammerForAnimation();
  if (_viewPresenter) _viewPresenter->ShowChestRoom();
  if (std::exchange(player.PendingBattleWon, false)) Raise(Events::NotificationsBattleWonEvent());
}

// ---- changes of league ----

void LeagueNRewardsViewController::ChangeLeague() {
  auto& player = *ServiceLocator::GetUserData();
  const LeagueAnimation change = std::exchange(player.LeagueAnimationToPerform, LeagueAnimation::None);
  if (change == LeagueAnimation::GetReward) {
    Make<PopupRewardChestController>(Callback<void()>(this, &LeagueNRewardsViewController::GetRewardIfNeeded),
                                     *Engine::Require(player.GetCurrentLeagueRanking()))
        ->ShowView();
    _viewPresenter->SetIsTouchable(true);
  } else if (change == LeagueAnimation::Demote) {
    _viewPresenter->GetLadder().DemoteLeague();
  } else {
    _viewPresenter->GetLadder().PromoteNextLeague(change == LeagueAnimation::UnlockLeague);
    _viewPresenter->ShowBattleGroupAnimated();
  }
}

void LeagueNRewardsViewController::OnNextLeagueButtonEvent() {
  auto& player = *ServiceLocator::GetUserData();
  Raise(Events::LockBackButton());
  player.PromoteToFirstLeague();
  if (player.LeagueAnimationToPerform != LeagueAnimation::UnlockLeague) return;
  player.LeagueAnimationToPerform = LeagueAnimation::None;
  _viewPresenter->SetIsTouchable(false);
  // All leagues pass by, which takes long enough to try the buttons.
  _viewPresenter->ShadeButtons();
  _viewPresenter->GetLadder().DoFirstPromoteAnimation();
  _viewPresenter->ShowBattleGroupAnimated();
}

void LeagueNRewardsViewController::OnLadderSettled() {
  // It may settle without a new league.
  HomeMap::AnnounceLeague(false);
  _viewPresenter->SetIsTouchable(true);
  Raise(Events::UnlockBackButton());
}

void LeagueNRewardsViewController::OnLeagueUnlocked() {
  KT::Leagues::LeagueCards::CardList cards;
  ServiceLocator::GetUserData()->GetCardsByLeague(cards, false);
  KT::Leagues::LeagueCards::SortCards(cards);
  Raise(Events::PressPlaceEvent());
  Raise(Events::UnlockBackButton());
  HomeMap::PutUnitsInMap(cards);
  HideView();
}

// ---- the chest of a step of the ladder ----

void LeagueNRewardsViewController::GetRewardIfNeeded() {
  const auto& step = *Engine::Require(ServiceLocator::GetUserData()->GetCurrentLeagueRanking());
  if (!step.IsChestReward()) return;
  const auto& model = ServiceLocator::GetGameData()->GetChests().GetByNameId(step.RewardName);
  ChestUtils::OpenLeagueRankChest(Make<Model::User::Chests::ChestInstance>(&model, step.LeagueID),
                                  ChestUtils::OpenedFrom::LEAGUE_SCREEN, {});
  SetIsInSight(false);
}

}  // namespace KT::BuildMap::UI::Leagues
