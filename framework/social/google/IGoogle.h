#pragma once

#include <optional>

#include "engine/core/Event.h"
#include "framework/core/Error.h"
#include "framework/social/google/GoogleRecords.h"
#include "framework/tracking/IEventTracker.h"

namespace Quarrow::Social {

using GoogleStateChangeDelegate = Engine::Callback<void()>;
using GoogleAchievementDelegate = Engine::Callback<void(const GoogleAchievement&, const Base::Error&)>;
/// A failure may come without a leaderboard.
using GoogleLeaderboardDelegate =
    Engine::Callback<void(const std::optional<GoogleLeaderboard>&, const Base::Error&)>;
using GoogleQuestEventDelegate = Engine::Callback<void(const GoogleQuestEvent&, const Base::Error&)>;

/// Android's game service: the player, friends, achievements, leaderboards and quests.
class IGoogle {
 public:
  virtual ~IGoogle() = default;

  /// `silent` forbids the service's own screens.
  virtual void Login(Base::ErrorDelegate cbk = {}, bool silent = false) = 0;
  virtual void Logout(Base::ErrorDelegate cbk = {}) = 0;
  virtual bool IsConnected() const = 0;
  virtual bool IsConnecting() const = 0;
  virtual bool HasCancelledLogin() const = 0;
  /// May be null.
  virtual const GoogleUser* GetUser() const = 0;
  virtual std::string GetAccessToken() const = 0;
  virtual const std::vector<GoogleUser>& GetFriends() const = 0;
  /// Null for a friend whose photo is unknown.
  virtual std::shared_ptr<Engine::Texture> GetUserPhoto(const std::string& userId) const = 0;

  virtual std::vector<GoogleAchievement> GetAchievements() const = 0;
  /// Brings it up to its `CurrentSteps`, or unlocks one that has no steps.
  virtual void UpdateAchievement(const GoogleAchievement& achievement,
                                 GoogleAchievementDelegate cbk = {}) = 0;
  virtual void ResetAchievement(const GoogleAchievement& achievement, GoogleAchievementDelegate cbk = {}) = 0;
  virtual void ShowAchievementsUI() = 0;

  virtual void LoadLeaderboard(const GoogleLeaderboard& leaderboard, std::uint32_t rowCount,
                               GoogleLeaderboardDelegate cbk) = 0;
  /// Posts its `UserScore`.
  virtual void UpdateLeaderboard(const GoogleLeaderboard& leaderboard,
                                 GoogleLeaderboardDelegate cbk = {}) = 0;
  virtual void ShowLeaderboardsUI(const std::string& id = {}) = 0;

  virtual void IncrementEvent(const std::string& id, std::uint32_t quantity = 1) = 0;
  virtual void ShowViewQuestsUI(GoogleQuestEventDelegate cbk = {}) = 0;

  /// Where the service's analytics events go.
  ServerEvents::TrackEventDelegate TrackEvent;
  /// A login or a logout has ended.
  Engine::Event<> StateChangeEvent;
};

namespace GoogleExtensions {

inline std::string GetAccessToken(const IGoogle& google) {
  return google.GetAccessToken();
}

}  // namespace GoogleExtensions
}  // namespace Quarrow::Social
