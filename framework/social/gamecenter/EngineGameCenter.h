#pragma once

#include <set>

#include "framework/social/gamecenter/IGameCenter.h"

namespace Engine {
class GameServices;
}
namespace Quarrow::Utils {
class NativeCallsHandler;
}

namespace Quarrow::Social {

/// The platform's word for who the player is. It arrives once in a run, as the native message "Notify".
class QuarrowGameCenterVerification final : public Engine::Watched {
 public:
  explicit QuarrowGameCenterVerification(Utils::NativeCallsHandler& handler);

  /// Calls back once it has arrived, however long that takes.
  void LoadData(GameCenterValidationDelegate cbk);
  /// Takes the message's JSON. One that can't be read counts as a failed verification.
  void Notify(const std::string& verification);

 private:
  std::vector<GameCenterValidationDelegate> _waiting;
  bool _loaded = false;
  std::optional<GameCenterUserVerification> _verification;
  Base::Error _error;
};

/// Game Center through the engine's game services. A login goes on to the player's verification, the friends
/// and the achievements, and ends at the first of them that fails.
class EngineGameCenter final : public IGameCenter, public Engine::Watched {
 public:
  static constexpr const char* PhotosCacheFolder = "GameCenter";

  /// `showAchievements` lets the platform show its banner for each one that is completed.
  EngineGameCenter(Utils::NativeCallsHandler& handler, bool showAchievements);

  void Login(Base::ErrorDelegate cbk = {}) override;
  bool IsConnected() const override;
  bool IsConnecting() const override { return _connecting; }
  const GameCenterUser& GetUser() const override { return _user; }
  const std::vector<GameCenterUser>& GetFriends() const override { return _friends; }
  void LoadPhoto(const std::string& playerId, std::uint32_t size, GameCenterPhotoDelegate cbk) override;

  std::vector<GameCenterAchievement> GetAchievements() const override;
  void UpdateAchievement(const GameCenterAchievement& achievement,
                         GameCenterAchievementDelegate cbk = {}) override;
  bool IsAchievementUpdating(const std::string& achievementId) const override {
    return _achievementsUpdating.contains(achievementId);
  }
  void ResetAchievements(Base::ErrorDelegate cbk = {}) override;
  void ShowAchievementsUI() override;

  void UpdateScore(const GameCenterScore& score, GameCenterScoreDelegate cbk = {}) override;
  void ShowLeaderboardUI(const std::string& id = {}) override;

  void NotifyStateChanged() const { StateChangeEvent(); }

 private:
  void LoadPlayerData(const Base::ErrorDelegate& cbk);
  void DownloadFriends(const Base::ErrorDelegate& cbk);
  void DownloadAchievements(const Base::ErrorDelegate& cbk);
  void OnLoginEnd(const Base::Error& error, const Base::ErrorDelegate& cbk);

  Engine::GameServices& _platform;
  GameCenterUser _user;
  std::vector<GameCenterUser> _friends;
  /// Downloaded once; its entries then stay where they are.
  std::optional<std::vector<GameCenterAchievement>> _achievements;
  std::set<std::string> _achievementsUpdating;
  bool _connecting = false;
  QuarrowGameCenterVerification _verification;
};

}  // namespace Quarrow::Social
