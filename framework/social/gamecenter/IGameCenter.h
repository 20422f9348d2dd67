#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "framework/core/Error.h"
#include "framework/social/gamecenter/GameCenterRecords.h"

namespace Quarrow::Social {

namespace GameCenterErrors {
inline constexpr int LoginCancelled = 2;
}

using GameCenterScoreDelegate = Engine::Callback<void(const GameCenterScore&, const Base::Error&)>;
using GameCenterAchievementDelegate =
    Engine::Callback<void(const GameCenterAchievement&, const Base::Error&)>;
/// Takes the path of the photo's file.
using GameCenterPhotoDelegate = Engine::Callback<void(const std::string&, const Base::Error&)>;
using GameCenterValidationDelegate =
    Engine::Callback<void(const Base::Error&, const std::optional<GameCenterUserVerification>&)>;

/// The game service of iOS: the player, friends, scores and achievements. Nobody logs out of it.
class IGameCenter {
 public:
  virtual ~IGameCenter() = default;

  virtual void Login(Base::ErrorDelegate cbk = {}) = 0;
  virtual bool IsConnected() const = 0;
  virtual bool IsConnecting() const = 0;
  virtual const GameCenterUser& GetUser() const = 0;
  virtual const std::vector<GameCenterUser>& GetFriends() const = 0;
  /// Into a file, `size` pixels wide and high.
  virtual void LoadPhoto(const std::string& playerId, std::uint32_t size, GameCenterPhotoDelegate cbk) = 0;

  virtual std::vector<GameCenterAchievement> GetAchievements() const = 0;
  virtual void UpdateAchievement(const GameCenterAchievement& achievement,
                                 GameCenterAchievementDelegate cbk = {}) = 0;
  virtual bool IsAchievementUpdating(const std::string& achievementId) const = 0;
  virtual void ResetAchievements(Base::ErrorDelegate cbk = {}) = 0;
  virtual void ShowAchievementsUI() = 0;

  virtual void UpdateScore(const GameCenterScore& score, GameCenterScoreDelegate cbk = {}) = 0;
  virtual void ShowLeaderboardUI(const std::string& id = {}) = 0;

  /// A login has ended, well or not.
  Engine::Event<> StateChangeEvent;
};

}  // namespace Quarrow::Social
