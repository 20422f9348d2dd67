#pragma once

#include <memory>
#include <optional>
#include <string_view>

#include "game/hud/HudServices.h"

namespace KT::Common::Events {
struct AchievementClaimEvent;
}

namespace KT::BuildMap::Services {

/// Advances the player's achievements with what happens in the game, pays out the tiers that are claimed, and
/// counts those that still can be. It tells the platform's game service of all progress.
///
/// Without achievements in the configuration it does nothing.
class AchievementsManager final : public Watched, public HUD::IHudAchievements {
 public:
  explicit AchievementsManager(Quarrow::ScriptEvents::EventDispatcher& eventDispatcher)
      : _dispatcher(eventDispatcher) {}

  /// Both outlive this.
  void Init(const Model::Game::GameData& gameData, Model::User::UserData& userData);
  void Uninitialize() { _listening = nullptr; }

  bool AreAchievementsDisabled() const override;
  /// As it was last announced with an `UpdatePendentClaimsBadgeEvent`.
  int GetTotalPendentClaims() const override { return _totalPendentClaims; }
  /// For a platform that has just been connected.
  void UpdateAllSocialAchievements() const;
  /// How far the player has got by now. -1 for an achievement whose progress only events tell.
  std::int64_t GetAchievementCurrentValue(std::string_view name) const;

 private:
  using AchievementStateModel = Model::User::Achievements::AchievementStateModel;

  template <class Event, class Listener>
  void Listen(Listener listener);
  void RegisterEvents();
  /// To the current value, unless the event tells it. Does nothing for an achievement that isn't configured.
  void Advance(std::string_view name, std::optional<std::int64_t> value = {}, bool notifyClaim = true);
  void Claim(const KT::Common::Events::AchievementClaimEvent& claim);
  void UpdateClaimsBadge();
  void NotifySocialAchievement(const AchievementStateModel& achievement) const;

  Quarrow::ScriptEvents::EventDispatcher& _dispatcher;
  const Model::Game::GameData* _gameData = nullptr;
  Model::User::UserData* _userData = nullptr;
  int _totalPendentClaims = 0;
  /// Guards the listeners, which fall silent when it goes.
  std::unique_ptr<Watched> _listening;
  Provided<HUD::IHudAchievements> _forTheHud{this};
};

}  // namespace KT::BuildMap::Services

namespace KT {
using BuildMap::Services::AchievementsManager;
}
