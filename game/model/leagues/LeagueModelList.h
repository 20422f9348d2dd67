#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/math/Fix64Vector.h"
#include "game/model/leagues/TrainingLeagueModel.h"

namespace KT::Model::Game::Leagues {

/// What a step of the ladder gives.
enum class RewardType : int { None, Chest };

/// A step of the ladder: a number of trophies that earns a reward. Steps run through all leagues.
struct LeagueRankingModel : Base::BaseModel {
  /// The league that the step belongs to.
  std::string LeagueID;
  int LeagueIndex = 0;
  int Trophies = 0;
  /// A chest's name id.
  std::string RewardName;
  Leagues::RewardType TypeReward = Leagues::RewardType::None;
  const LeagueRankingModel* PreviousLeagueRanking = nullptr;
  const LeagueRankingModel* NextLeagueRanking = nullptr;

  bool IsChestReward() const { return TypeReward == Leagues::RewardType::Chest; }
  bool IsLastRank() const { return !NextLeagueRanking; }
};

/// A cloud of the home map, which hides the area of a league that the player hasn't reached.
struct LeagueCloudModel {
  int LeagueId = 0;
  std::string LeagueNameId;
  std::string AssetName;
  std::string NameCloud;
  Fix64Vector PositionCloud;
  Fix64Vector SizeCollider;
};

/// How the estimated time moves that is shown while an opponent is searched for. All times are in seconds.
struct MatchMakingCountdownLeagueModel {
  int LeagueId = 0;
  std::string LeagueNameId;
  /// Below this estimate, the real one is shown.
  float MinRealCountdown = 0;
  /// Where the shown estimate starts.
  float MaxSecondsCountdown = 0;
  int Cycles = 0;
  float MinSecondsDecrease = 0;
  float MaxSecondsDecrease = 0;
  float TimeToAddSecondsMin = 0;
  float TimeToAddSecondsMax = 0;
  float TimeAddedMin = 0;
  float TimeAddedMax = 0;
  float StopTimerSecondsMin = 0;
  float StopTimerSecondsMax = 0;
  float TimeStoppedSecondsMin = 0;
  float TimeStoppedSecondsMax = 0;
};

/// The ladder: the training league, the leagues in the order of their trophies, and the steps through them.
/// Setting a list sorts it and links its neighbours; the steps are set last, since they look their leagues
/// up. Null means that there is none.
class LeagueModelList {
 public:
  /// The thumbnail of the last league's badge.
  static constexpr char kTextureLegendary[] = "Rank_Legendary";

  TrainingLeagueModel* GetTrainingLeagueModel() { return _trainingLeague.get(); }
  const TrainingLeagueModel* GetTrainingLeagueModel() const { return _trainingLeague.get(); }
  void SetTrainingLeagueModel(std::unique_ptr<TrainingLeagueModel> league);

  const std::vector<LeagueModel>& GetLeaguesDataList() const { return _leagues; }
  void SetLeaguesDataList(std::vector<LeagueModel> leagues);
  const std::vector<LeagueRankingModel>& GetLeaguesRankingDataList() const { return _steps; }
  void SetLeaguesRankingDataList(std::vector<LeagueRankingModel> steps);

  std::vector<LeagueCloudModel> LeagueCloudsDataList;
  std::vector<MatchMakingCountdownLeagueModel> MatchMakingCountDownLeague;

  /// The first row for the league with that number.
  const MatchMakingCountdownLeagueModel* GetMatchMakingCoundown(int leagueId) const;

  /// An empty or unknown id gives the training league.
  const LeagueModel* FindByNameID(std::string_view leagueID) const;
  const LeagueModel* GetByNameID(std::string_view leagueID) const { return FindByNameID(leagueID); }
  /// Finds the training league as well.
  const LeagueModel* FindByLeagueIndex(int leagueIndex) const;
  // Where no league of the ladder has the index or name, the trophies decide.
  const LeagueModel* GetLeagueForIndex(int leagueIndex, int trophies) const;
  const LeagueModel* GetLeagueForName(std::string_view leagueName, int trophies) const;
  /// The highest league whose promotion or demotion threshold the trophies reach, else the lowest one.
  /// `showException` logs an error: the league should have been known otherwise.
  const LeagueModel* GetLeagueForTrophies(int trophies, bool showException) const;

  const LeagueModel* GetFirstLeague() const { return _leagues.empty() ? nullptr : &_leagues.front(); }
  const LeagueModel* GetLastLeague() const { return _leagues.empty() ? nullptr : &_leagues.back(); }
  /// Never the training league.
  const LeagueModel* GetPreviousLeague(const LeagueModel& current) const;
  const LeagueModel* GetNextLeague(const LeagueModel& current) const { return current.NextLeague; }

  const LeagueRankingModel* GetLeagueRankingById(int leagueRankId) const;
  /// The first step of all where the league has none.
  const LeagueRankingModel* GetFirstRankForLeague(const LeagueModel& league) const;
  const LeagueRankingModel* GetFirtsLeagueRanking() const {
    return _steps.empty() ? nullptr : &_steps.front();
  }
  const LeagueRankingModel* GetFirtsLeagueRankingForLeague(int leagueIndex) const;
  const LeagueRankingModel* GetLastRank() const { return _steps.empty() ? nullptr : &_steps.back(); }

  // These are about the current player, and false or null where there is none.
  /// Goes by the league that the player has last seen.
  bool WeAreOnTrainingLeague() const;
  bool WeAreVisitingTrainingLeague(const LeagueModel& currentLeague) const;
  bool WeAreVisitingLastLeague(const LeagueModel& currentLeague) const;
  const LeagueModel* GetNextLeague() const;
  const LeagueRankingModel* GetNextHighestRankingEver() const;

  static void ShowLeagueTrophiesException(int trophies, const std::string& leagueName);

 private:
  void LinkLeagues();

  std::unique_ptr<TrainingLeagueModel> _trainingLeague;
  std::vector<LeagueModel> _leagues;
  std::vector<LeagueRankingModel> _steps;
};

}  // namespace KT::Model::Game::Leagues
