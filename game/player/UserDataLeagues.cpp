// The player's place on the ladder, and the training battles that come before it.

#include "framework/events/EventDispatcher.h"
#include "game/events/ProgressEvents.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/PlayerServices.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/utils/LocalizationUtils.h"

namespace KT::Model::User {

namespace Events = Common::Events;

namespace {

std::string GetLocalizedName(const LeagueModel* league) {
  return league ? Quarrow::Locale::LocalizationUtils::GetLocalizedString(league->NameLeagueKey)
                : std::string();
}

/// Null where the step gives no chest that the configuration knows.
std::shared_ptr<Chests::ChestInstance> MakeChest(const GameData& gameData, const LeagueRankingModel* step) {
  const ChestModel* chest = step ? gameData.GetChests().FindByNameId(step->RewardName) : nullptr;
  return chest ? Engine::Make<Chests::ChestInstance>(chest, step->LeagueID) : nullptr;
}

}  // namespace

// ---- Where the player stands

bool UserData::IsTrainingLeague(int index) const {
  const LeagueModel* training = _gameData.GetLeagues().GetTrainingLeagueModel();
  return training && training->LeagueIndex == index;
}

const LeagueModel* UserData::FindLeague(int index) const {
  const auto& ladder = _gameData.GetLeagues();
  return IsTrainingLeague(index) ? ladder.GetTrainingLeagueModel()
                                 : ladder.GetLeagueForIndex(index, _trophies);
}

const LeagueModel* UserData::GetLastLeagueSeen() const {
  if (IsTrainingLeague(_currentLeagueId)) return GetCurrentLeague();
  const auto& ladder = _gameData.GetLeagues();
  // Whoever has left the training may not have been shown the first league yet.
  return IsTrainingLeague(LastLeagueSeenId) ? ladder.GetLeagueForTrophies(_trophies, false)
                                            : ladder.GetLeagueForIndex(LastLeagueSeenId, _trophies);
}

const LeagueRankingModel* UserData::GetCurrentLeagueRanking() const {
  const auto& ladder = _gameData.GetLeagues();
  if (const LeagueRankingModel* step = ladder.GetLeagueRankingById(_currentLeagueRankingId)) return step;
  const LeagueModel* league = GetCurrentLeague();
  return league ? ladder.GetFirstRankForLeague(*league) : ladder.GetFirtsLeagueRanking();
}

std::string UserData::GetCurrentLeagueName() const {
  return GetLocalizedName(GetCurrentLeague());
}

std::string UserData::GetLastLeagueSeenName() const {
  return GetLocalizedName(GetLastLeagueSeen());
}

int UserData::GetAllianceTier() const {
  return GetLoadedAllianceLevel().value_or(AllianceTierShop);
}

// ---- Moving up and down

void UserData::PromoteToFirstLeague() {
  const auto& ladder = _gameData.GetLeagues();
  const LeagueModel* first = ladder.GetFirstLeague();
  if (!first) return;

  _highestLeagueId = _currentLeagueId = LastLeagueSeenId = LastHighestLeagueSeenId = first->LeagueIndex;
  UpdateChestModel();
  if (const LeagueRankingModel* step = ladder.GetFirtsLeagueRanking()) {
    _currentLeagueRankingId = LastLeagueRankingSeenId = LastHighestLeagueRankingSeenId = step->Id;
  }
  LeagueAnimationToPerform = LeagueAnimation::UnlockLeague;
  AnnounceNewHighestLeague();
}

void UserData::PromoteOrDemoteRanks(bool hadWin) {
  LeagueAnimationToPerform = LeagueAnimation::None;
  if (hadWin) {
    LastLeagueRankingSeenId = LastHighestLeagueRankingSeenId = _currentLeagueRankingId;
    if (ExpectedRankWin != Amounts::kMax) _currentLeagueRankingId = ExpectedRankWin;
  }
  const int previous = _currentLeagueId;
  LastLeagueSeenId = previous;
  _currentLeagueId = hadWin ? ExpectedLeagueWin : ExpectedLeagueLose;
  UpdateChestModel();

  if (_currentLeagueId > _highestLeagueId) {
    LeagueAnimationToPerform = LeagueAnimation::UnlockLeague;
    _highestLeagueId = LastHighestLeagueSeenId = _currentLeagueId;
    PredownloadArenas(GetCurrentLeague(), true);
    AnnounceNewHighestLeague();
  } else if (_currentLeagueId > previous) {
    LeagueAnimationToPerform = LeagueAnimation::Promote;
    PredownloadArenas(GetCurrentLeague(), true);
    AnnounceLeagueChange(true);
  } else if (_currentLeagueId < previous) {
    LeagueAnimationToPerform = LeagueAnimation::Demote;
    AnnounceLeagueChange(false);
  } else if (_currentLeagueRankingId > LastLeagueRankingSeenId) {
    LeagueAnimationToPerform = LeagueAnimation::GetReward;
    GiveLeagueRankingReward();
  }
}

void UserData::AnnounceNewHighestLeague() {
  Events::ReachLeagueEvent event;
  event.League = _currentLeagueId;
  _dispatcher.Raise(event);
  AnnounceLeagueChange(true);
  AddLeagueReached(_currentLeagueId);
}

void UserData::AnnounceLeagueChange(bool isPromoted) {
  Events::LeagueHasChanged event;
  event.IsPromoted = isPromoted;
  _dispatcher.Raise(event);
  _dispatcher.Raise(Events::LeagueInfoChangedEvent());
}

void UserData::GiveLeagueRankingReward() {
  DiscoveredUnitsInLeagueChestReward = 0;
  const LeagueRankingModel* step = GetCurrentLeagueRanking();
  if (!step || !step->IsChestReward() || ExpectedLeagueRankWinRewards.empty()) return;
  const Service<IChestOpenings> openings;
  if (const auto chest = MakeChest(_gameData, step); chest && openings) {
    // Saved with the contents, so that the next login doesn't ask for them.
    ChangeAtOnce([&] {
      openings->SaveRewards(ExpectedLeagueRankWinRewards, chest, false);
      LastHighestLeagueRankingSeenId = _currentLeagueRankingId;
      SaveState();
    });
  }
}

void UserData::AddLeagueReached(int leagueIndex) {
  if (std::ranges::count(LeaguesReached, leagueIndex) == 0) LeaguesReached.push_back(leagueIndex);
}

void UserData::PredownloadArenas(const LeagueModel* league, bool predownloadArenas) const {
  const Service<IArenaPreloader> preloader;
  if (predownloadArenas && league && preloader && IsMainTutorialCompleted())
    preloader->PreloadArenas(*league);
}

// ---- Catching up at login

void UserData::CheckLeaguesInLogin() {
  if (!IsMainTutorialCompleted()) return;
  const int lastSeen = LastHighestLeagueRankingSeenId;
  const bool isAsking = CheckToPromoteOrDemoteRanksInLogin();
  UpdateRanksToCurrent();
  // The answer marks the step as seen. After a restart without it, the next login asks again.
  if (isAsking) LastHighestLeagueRankingSeenId = lastSeen;
}

/// Tells whether it has asked for the chest of a step.
bool UserData::CheckToPromoteOrDemoteRanksInLogin() {
  ForceGiveLeagueAchievements(false);
  if (LastHighestLeagueSeenId < _highestLeagueId) {
    _currentLeagueId = _highestLeagueId;
    AnnounceLeagueChange(true);
  } else if (_currentLeagueId < LastLeagueSeenId) {
    AnnounceLeagueChange(false);
  } else if (LastHighestLeagueRankingSeenId < _currentLeagueRankingId) {
    const Service<IChestOpenings> openings;
    if (const auto chest = MakeChest(_gameData, GetCurrentLeagueRanking()); chest && openings) {
      openings->OpenLeagueRankChestFromLogin(chest);
      return true;
    }
  }
  return false;
}

void UserData::ForceGiveLeagueAchievements(bool predownloadArenas) {
  // A player from before this list was kept has had the achievements already.
  const bool isFirstList = LeaguesReached.empty();
  for (const LeagueModel& league : _gameData.GetLeagues().GetLeaguesDataList()) {
    if (league.LeagueIndex > _highestLeagueId) break;
    if (std::ranges::count(LeaguesReached, league.LeagueIndex) > 0) continue;
    LeaguesReached.push_back(league.LeagueIndex);
    if (isFirstList) continue;

    Events::ForceReachLeagueEvent event;
    event.League = league.LeagueIndex;
    _dispatcher.Raise(event);
    PredownloadArenas(&league, predownloadArenas);
  }
}

void UserData::UpdateRanksToCurrent() {
  LastLeagueRankingSeenId = LastHighestLeagueRankingSeenId = _currentLeagueRankingId;
  LastHighestLeagueSeenId = _highestLeagueId;
  LastLeagueSeenId = _currentLeagueId;
}

// ---- Training

int UserData::GetTotalTrainingBattles() const {
  const auto* training = _gameData.GetLeagues().GetTrainingLeagueModel();
  return training ? training->GetTrainingBattlesAmount() : 0;
}

void UserData::SetTrainingBattlesPlayed(int battles) {
  _trainingBattlesPlayed = std::clamp(battles, 0, GetTotalTrainingBattles());
  if (!IsBattleTrainingFinished()) return;
  SetDragonPoints(0);
  PendingDragonPoints = 0;
}

void UserData::SetTrainingBattle() {
  const auto& training = *Engine::Require(_gameData.GetLeagues().GetTrainingLeagueModel());
  const auto& battle = *Engine::Require(training.GetBattleModelForId(_trainingBattlesPlayed + 1));
  CurrentPlayerMultiplier = battle.PlayerManaMultiplier;
  ExpectedWinTrophies = ExpectedLoseTrophies = 0;
  TrainingHQLife = static_cast<float>(battle.HQLife);
  StartManaPlayer = battle.PlayerManaStarter;
  Opponent = {};
  Opponent.Name = battle.GetOpponentName();
  Opponent.Level = 1;
  BattleSceneBundle = training.BattleSceneBundle;
}

}  // namespace KT::Model::User
