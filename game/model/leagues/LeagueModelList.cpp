/*
 * Keeps the ladder of leagues and its reward steps, and answers which league or step fits an id,
 * an index, a number of trophies or the current player. The setters sort the rows, number the
 * leagues and join neighbours by raw pointers, which the later queries follow. Steps copy the
 * index of their league when they are set, so leagues and training league have to be in place by
 * then; replacing the leagues later doesn't update the steps.
 */
#include "game/model/leagues/LeagueModelList.h"

#include <algorithm>
#include <limits>

#include "engine/core/Text.h"
#include "framework/core/Log.h"
#include "game/model/CurrentPlayer.h"
#include "game/model/base/FindRow.h"

namespace KT::Model::Game::Leagues {

using Model::Base::FindRow;

// Stable, so rows with equal values keep the order in which they were supplied.
template <class T, class Value>
static void SortBy(std::vector<T>& list, Value T::*member) {
  std::stable_sort(list.begin(), list.end(),
                   [member](const T& a, const T& b) { return a.*member < b.*member; });
}

void LeagueModelList::SetTrainingLeagueModel(std::unique_ptr<TrainingLeagueModel> league) {
  _trainingLeague = std::move(league);
  LinkLeagues();
}

void LeagueModelList::SetLeaguesDataList(std::vector<LeagueModel> leagues) {
  _leagues = std::move(leagues);
  SortBy(_leagues, &LeagueModel::PromotionTrophies);
  LinkLeagues();
}

void LeagueModelList::LinkLeagues() {
  for (std::size_t i = 0; i < _leagues.size(); i++) {
    LeagueModel& league = _leagues[i];
    // The index comes from the sorted position and replaces what the row held. The neighbour
    // pointers lead into the vector itself, so it mustn't grow or be reordered without linking
    // again.
    league.LeagueIndex = static_cast<int>(i) + 1;
    league.PreviousLeague = i == 0 ? _trainingLeague.get() : &_leagues[i - 1];
    league.NextLeague = i + 1 == _leagues.size() ? nullptr : &_leagues[i + 1];
  }
  if (_trainingLeague) _trainingLeague->NextLeague = GetFirstLeague();
}

void LeagueModelList::SetLeaguesRankingDataList(std::vector<LeagueRankingModel> steps) {
  _steps = std::move(steps);
  SortBy(_steps, &LeagueRankingModel::Trophies);
  for (std::size_t i = 0; i < _steps.size(); i++) {
    LeagueRankingModel& step = _steps[i];
    const LeagueModel* league = FindByNameID(Engine::ToLower(step.LeagueID));
    // An id that matches no league takes the training league's index, since FindByNameID falls
    // back to it. Without a training league the step gets the largest int, which lies beyond the
    // numbered leagues.
    step.LeagueIndex = league ? league->LeagueIndex : std::numeric_limits<int>::max();
    step.PreviousLeagueRanking = i == 0 ? nullptr : &_steps[i - 1];
    step.NextLeagueRanking = i + 1 == _steps.size() ? nullptr : &_steps[i + 1];
  }
}

const MatchMakingCountdownLeagueModel* LeagueModelList::GetMatchMakingCoundown(int leagueId) const {
  return FindRow(MatchMakingCountDownLeague, &MatchMakingCountdownLeagueModel::LeagueId, leagueId);
}

const LeagueModel* LeagueModelList::FindByNameID(std::string_view leagueID) const {
  const LeagueModel* league =
      leagueID.empty() ? nullptr : FindRow(_leagues, &LeagueModel::LeagueID, leagueID);
  return league ? league : _trainingLeague.get();
}

const LeagueModel* LeagueModelList::FindByLeagueIndex(int leagueIndex) const {
  if (_trainingLeague && _trainingLeague->LeagueIndex == leagueIndex) return _trainingLeague.get();
  return FindRow(_leagues, &LeagueModel::LeagueIndex, leagueIndex);
}

const LeagueModel* LeagueModelList::GetLeagueForIndex(int leagueIndex, int trophies) const {
  // The training league isn't searched here, unlike in FindByLeagueIndex; an index that the ladder
  // lacks is settled by the trophies, with an error in the log.
  const LeagueModel* league = FindRow(_leagues, &LeagueModel::LeagueIndex, leagueIndex);
  return league ? league : GetLeagueForTrophies(trophies, true);
}

const LeagueModel* LeagueModelList::GetLeagueForName(std::string_view leagueName, int trophies) const {
  const LeagueModel* league = FindRow(_leagues, &LeagueModel::LeagueID, leagueName);
  return league ? league : GetLeagueForTrophies(trophies, true);
}

const LeagueModel* LeagueModelList::GetLeagueForTrophies(int trophies, bool showException) const {
  // Searches from the top down, so the first hit is the highest league. If a league has promotion
  // at 400 and demotion at 350, 360 trophies already count as that league unless a higher one
  // matches; whether the player was in it before isn't considered.
  const auto found = std::find_if(_leagues.rbegin(), _leagues.rend(), [trophies](const LeagueModel& league) {
    return trophies >= league.PromotionTrophies || trophies >= league.DemotionTrophies;
  });
  const LeagueModel* league = found == _leagues.rend() ? GetFirstLeague() : &*found;
  // Logged even when a league was found; the name is empty when the ladder has no leagues.
  if (showException) ShowLeagueTrophiesException(trophies, league ? league->LeagueID : std::string());
  return league;
}

bool LeagueModelList::WeAreOnTrainingLeague() const {
  const ICurrentPlayer* player = CurrentPlayer::Find();
  const LeagueModel* seen = player ? player->GetLastLeagueSeen() : nullptr;
  return seen && WeAreVisitingTrainingLeague(*seen);
}

bool LeagueModelList::WeAreVisitingTrainingLeague(const LeagueModel& currentLeague) const {
  // Compares indices, not addresses, so a copy of the training league's model counts too.
  return CurrentPlayer::Find() && _trainingLeague &&
         currentLeague.LeagueIndex == _trainingLeague->LeagueIndex;
}

bool LeagueModelList::WeAreVisitingLastLeague(const LeagueModel& currentLeague) const {
  return CurrentPlayer::Find() && currentLeague.IsLastLeague();
}

const LeagueModel* LeagueModelList::GetNextLeague() const {
  // Checked before the current league, so a player who last saw the training league gets the first
  // league whatever GetCurrentLeague returns.
  if (WeAreOnTrainingLeague()) return GetFirstLeague();
  const ICurrentPlayer* player = CurrentPlayer::Find();
  const LeagueModel* current = player ? player->GetCurrentLeague() : nullptr;
  return current ? current->NextLeague : nullptr;
}

const LeagueRankingModel* LeagueModelList::GetNextHighestRankingEver() const {
  const ICurrentPlayer* player = CurrentPlayer::Find();
  const LeagueRankingModel* current = player ? player->GetCurrentLeagueRanking() : nullptr;
  return current ? current->NextLeagueRanking : nullptr;
}

void LeagueModelList::ShowLeagueTrophiesException(int trophies, const std::string& leagueName) {
  LOG_E("Calculating league for trophies: " + std::to_string(trophies) +
        " results in league with name: " + leagueName);
}

const LeagueModel* LeagueModelList::GetPreviousLeague(const LeagueModel& current) const {
  // Without a training league both pointers are null for the first league, and the result is null
  // as well.
  return current.PreviousLeague == _trainingLeague.get() ? nullptr : current.PreviousLeague;
}

const LeagueRankingModel* LeagueModelList::GetLeagueRankingById(int leagueRankId) const {
  return FindRow(_steps, &LeagueRankingModel::Id, leagueRankId);
}

const LeagueRankingModel* LeagueModelList::GetFirstRankForLeague(const LeagueModel& league) const {
  const LeagueRankingModel* step = GetFirtsLeagueRankingForLeague(league.LeagueIndex);
  return step ? step : GetFirtsLeagueRanking();
}

const LeagueRankingModel* LeagueModelList::GetFirtsLeagueRankingForLeague(int leagueIndex) const {
  // The steps are sorted by trophies, so the first match is the league's lowest step.
  return FindRow(_steps, &LeagueRankingModel::LeagueIndex, leagueIndex);
}

}  // namespace KT::Model::Game::Leagues
