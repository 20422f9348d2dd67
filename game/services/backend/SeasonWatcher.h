#pragma once

#include <cstdint>

#include "game/player/Forward.h"

namespace Game::Model::Tournaments {

/// A season may end while the game runs or is in the background. This takes away the trophies above the
/// season's limit then, as the backend has done.
class SeasonWatcher final : public Engine::Watched {
 public:
  /// From the "season" of the login's answer. The watcher that is provided so far stops watching. The player
  /// outlives the watcher.
  SeasonWatcher(const Quarrow::Attributes::AttrDic& season, KT::Model::User::UserData& userData);

  int GetSeasonTrophiesMax() const { return _seasonTrophiesMax; }

  void Register();
  void Unregister();
  void CheckSeasonEnd();

 private:
  KT::Model::User::UserData& _userData;
  // Unix seconds. 0 and less means that no season is running.
  std::int64_t _currentSeasonEndsTimestamp;
  std::int64_t _nextSeasonEndsTimestamp;
  int _seasonTrophiesMax;
};

}  // namespace Game::Model::Tournaments
