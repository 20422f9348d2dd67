#pragma once

#include "game/battle/net/BattleDataModel.h"

namespace Quarrow::Network {
class HttpResponse;
class IHttpClient;
}  // namespace Quarrow::Network

namespace Game::DeterministicBattle {

namespace Utils {
class BattleLogger;
}

/// Downloads battles that were really played, plays each again, and compares how it ends with what the
/// backend has recorded. A difference means that a rule or the configuration has changed since.
class ReplayTestUtils final : public Engine::Watched {
 public:
  /// The client stays the caller's. The address is that of the backend which has the battles.
  ReplayTestUtils(Quarrow::Network::IHttpClient& httpClient, std::string baseUrl)
      : _httpClient(httpClient), _baseUrl(std::move(baseUrl)) {}

  /// Starts a session with one league's battles, or below 0 with those of all but the first.
  void Init(int league, bool enableView);
  /// Goes on with the next battle. Without views it plays all the rest.
  void PlayAutomatedBattles();
  int GetErrorsAmount() const { return _errorsAmount; }

 private:
  /// How a battle ends. Everything comes in pairs, the left player's first.
  struct Outcome {
    std::array<int, 2> Flags{};
    /// With ten digits after the point.
    std::array<std::string, 2> CastlesHealth;
    /// In seconds, as is the time of each banner; 0 for one that wasn't won.
    int Duration = 0;
    std::array<std::array<int, 3>, 2> BannerTimes{};
    bool operator==(const Outcome&) const = default;
  };
  struct RecordedBattle {
    Model::BattleDataModel Data{Model::BattleDataModel::BattleType::Replay};
    Outcome Expected;
    /// Counts the leagues that had battles.
    int League = 0;
  };

  void RequestNextLeagueBattles();
  void OnResponse(const Quarrow::Network::HttpResponse& response);
  void AddBattle(const Quarrow::Attributes::AttrDic& battle);
  void PrepareToPlayBattles();
  void PlayBattle();
  void OnBattleEnded(int player1Flags, int player2Flags);
  std::string DescribeDifference() const;
  void EndSession();

  Quarrow::Network::IHttpClient& _httpClient;
  std::string _baseUrl;
  std::shared_ptr<Utils::BattleLogger> _battleLogger;
  bool _playAllLeagues = false;
  bool _enableView = false;
  /// The next league to ask for.
  int _leaguesCount = 0;
  int _leagueIndex = -1;
  std::vector<RecordedBattle> _battlesList;
  std::size_t _currentBattle = 0;
  Outcome _simulated;
  int _errorsAmount = 0;
};

}  // namespace Game::DeterministicBattle
