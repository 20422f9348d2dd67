#pragma once

#include <map>

#include "engine/platform/Services.h"
#include "framework/social/google/IGoogle.h"

namespace Quarrow::Network {
class IHttpClient;
}

namespace Quarrow::Social {

/// Android's game service through the engine's. A login goes on to the player, a code with which the backend
/// may ask for that player, the friends and the achievements, and ends at the first of them that fails.
class EngineGoogle final : public IGoogle, public Engine::Watched {
 public:
  static constexpr const char* GooglePlayLoginCancelledKey = "google_play_login_cancelled";
  static constexpr const char* PlayerStatsEventName = "user.google_player_stats";

  /// The service's address for managing achievements, and who reaches it; both may be missing.
  EngineGoogle(Network::IHttpClient* http, std::string managementUrl);

  /// A login that is asked for while another is under way takes over its end.
  void Login(Base::ErrorDelegate cbk = {}, bool silent = false) override;
  void Logout(Base::ErrorDelegate cbk = {}) override;
  bool IsConnected() const override { return !_connecting && _platform.IsLoggedIn(); }
  bool IsConnecting() const override { return _connecting; }
  /// Whether a login has ever failed on this device.
  bool HasCancelledLogin() const override;
  const GoogleUser* GetUser() const override { return _user ? &*_user : nullptr; }
  // These two outlast a logout.
  std::string GetAccessToken() const override { return _accessToken; }
  const std::vector<GoogleUser>& GetFriends() const override { return _friends; }
  std::shared_ptr<Engine::Texture> GetUserPhoto(const std::string& userId) const override;

  std::vector<GoogleAchievement> GetAchievements() const override;
  /// Says nothing where the service has come as far already.
  void UpdateAchievement(const GoogleAchievement& achievement, GoogleAchievementDelegate cbk = {}) override;
  void ResetAchievement(const GoogleAchievement& achievement, GoogleAchievementDelegate cbk = {}) override;
  void ShowAchievementsUI() override;

  void LoadLeaderboard(const GoogleLeaderboard& leaderboard, std::uint32_t rowCount,
                       GoogleLeaderboardDelegate cbk) override;
  void UpdateLeaderboard(const GoogleLeaderboard& leaderboard, GoogleLeaderboardDelegate cbk = {}) override;
  void ShowLeaderboardsUI(const std::string& id = {}) override;

  void IncrementEvent(const std::string& id, std::uint32_t quantity = 1) override;
  void ShowViewQuestsUI(GoogleQuestEventDelegate cbk = {}) override;

 private:
  void LoadPlayerData();
  void LoadFriends();
  void TrackStatistics(const Engine::GameServices::Statistics& statistics) const;
  void DownloadAchievements(const Base::ErrorDelegate& cbk);
  void OnLoginEnd(const Base::Error& error);
  void SendProgress(const GoogleAchievement& achievement, const GoogleAchievementDelegate& cbk);
  void NameScorers(GoogleLeaderboard leaderboard, const std::vector<std::string>& ids,
                   const GoogleLeaderboardDelegate& cbk) const;

  Engine::GameServices& _platform;
  Network::IHttpClient* _http;
  std::string _managementUrl;
  std::optional<GoogleUser> _user;
  /// By their ids; none before the download.
  std::optional<std::map<std::string, GoogleAchievement>> _achievements;
  Base::ErrorDelegate _loginCallback;
  std::vector<GoogleUser> _friends;
  bool _connecting = false;
  std::string _accessToken;
};

}  // namespace Quarrow::Social
