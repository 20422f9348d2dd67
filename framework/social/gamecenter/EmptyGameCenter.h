/*
 * Stands in for a game service without contacting one. Login only sets a flag, and the other
 * requests answer through their callback before they return, so callers must be ready for that.
 * Nothing reported is stored: achievements and friends stay empty whatever is sent.
 */
#pragma once

#include "framework/social/gamecenter/IGameCenter.h"

namespace Quarrow::Social {

/// Has no friends and no achievements, and everything succeeds at once.
class EmptyGameCenter : public IGameCenter, public Engine::Watched {
 public:
  // The name becomes the UserId, the first field of the user; Alias and DisplayName stay empty.
  explicit EmptyGameCenter(std::string userName) : _user{std::move(userName)} {}

  // The flag is set first, so both the callback and the listeners of the event already see
  // IsConnected as true.
  void Login(Base::ErrorDelegate cbk = {}) override {
    _isConnected = true;
    cbk({});
    StateChangeEvent();
  }
  bool IsConnected() const override { return _isConnected; }
  bool IsConnecting() const override { return false; }
  const GameCenterUser& GetUser() const override { return _user; }
  const std::vector<GameCenterUser>& GetFriends() const override { return _friends; }
  void LoadPhoto(const std::string&, std::uint32_t, GameCenterPhotoDelegate cbk) override { cbk({}, {}); }

  std::vector<GameCenterAchievement> GetAchievements() const override { return {}; }
  void UpdateAchievement(const GameCenterAchievement& achievement,
                         GameCenterAchievementDelegate cbk = {}) override {
    cbk(achievement, {});
  }
  bool IsAchievementUpdating(const std::string&) const override { return false; }
  void ResetAchievements(Base::ErrorDelegate cbk = {}) override { cbk({}); }
  void ShowAchievementsUI() override {}

  void UpdateScore(const GameCenterScore& score, GameCenterScoreDelegate cbk = {}) override {
    cbk(score, {});
  }
  void ShowLeaderboardUI(const std::string& = {}) override {}

 private:
  bool _isConnected = false;
  GameCenterUser _user;
  std::vector<GameCenterUser> _friends;
};

}  // namespace Quarrow::Social
