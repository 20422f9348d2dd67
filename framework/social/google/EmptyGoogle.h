/*
 * Stands in for the game service with no platform behind it: calls that take a callback run it
 * before they return, with one fixed error, and the screens and event counts without a callback do
 * nothing. Login and Logout both go through Connect, which keeps the one flag that changes. The
 * user and the empty list of friends stay the same throughout.
 */
#pragma once

#include "framework/social/google/IGoogle.h"

namespace Quarrow::Social {

/// Answers everything at once with an error. Its login connects all the same, so an account link over it
/// would send a made-up player to the backend.
class EmptyGoogle : public IGoogle, public Engine::Watched {
 public:
  void Login(Base::ErrorDelegate cbk = {}, bool = false) override { Connect(true, cbk); }
  void Logout(Base::ErrorDelegate cbk = {}) override { Connect(false, cbk); }
  bool IsConnected() const override { return _isConnected; }
  bool IsConnecting() const override { return false; }
  bool HasCancelledLogin() const override { return false; }
  // Never null, even before a login or after a logout, so having a user here says nothing about
  // being connected.
  const GoogleUser* GetUser() const override { return &_user; }
  std::string GetAccessToken() const override { return {}; }
  const std::vector<GoogleUser>& GetFriends() const override { return _friends; }
  // Throws where the interface speaks of null, so a caller can't handle it as a missing photo.
  std::shared_ptr<Engine::Texture> GetUserPhoto(const std::string&) const override {
    throw Engine::NotImplementedError(GetError().Msg);
  }

  std::vector<GoogleAchievement> GetAchievements() const override { return {}; }
  void UpdateAchievement(const GoogleAchievement& achievement, GoogleAchievementDelegate cbk = {}) override {
    cbk(achievement, GetError());
  }
  void ResetAchievement(const GoogleAchievement& achievement, GoogleAchievementDelegate cbk = {}) override {
    cbk(achievement, GetError());
  }
  void ShowAchievementsUI() override {}

  void LoadLeaderboard(const GoogleLeaderboard& leaderboard, std::uint32_t,
                       GoogleLeaderboardDelegate cbk) override {
    cbk(leaderboard, GetError());
  }
  void UpdateLeaderboard(const GoogleLeaderboard& leaderboard, GoogleLeaderboardDelegate cbk = {}) override {
    cbk(leaderboard, GetError());
  }
  void ShowLeaderboardsUI(const std::string& = {}) override {}

  void IncrementEvent(const std::string&, std::uint32_t = 1) override {}
  void ShowViewQuestsUI(GoogleQuestEventDelegate cbk = {}) override {
    cbk(GoogleQuestEvent::Empty, GetError());
  }

 private:
  static Base::Error GetError() { return Base::Error("Empty Google implementation"); }

  // Sets the flag first, so that the callback and then the listeners read the new state. The event
  // fires even if the flag keeps its value, as on a second login.
  void Connect(bool isConnected, const Base::ErrorDelegate& cbk) {
    _isConnected = isConnected;
    cbk(GetError());
    StateChangeEvent();
  }

  bool _isConnected = false;
  GoogleUser _user{"DebugGoogleUserID", "DebugGoogleUserName"};
  std::vector<GoogleUser> _friends;
};

}  // namespace Quarrow::Social
