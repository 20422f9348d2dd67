/*
 * Cuts the player's trophies down to the season's limit once the season's end has passed. The
 * check hangs on the app's background signal and not on a timer, and it unhooks itself when no end
 * is left.
 */
#include "game/services/backend/SeasonWatcher.h"

#include "framework/attributes/AttrDic.h"
#include "framework/core/TimeUtils.h"
#include "framework/events/EventDispatcher.h"
#include "framework/services/appevents/IAppEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"

namespace Game::Model::Tournaments {

using KT::ServiceLocator;
using KT::Model::User::Action;

SeasonWatcher::SeasonWatcher(const Quarrow::Attributes::AttrDic& season, KT::Model::User::UserData& userData)
    : _userData(userData),
      _currentSeasonEndsTimestamp(season.Get<std::int64_t>("end")),
      _nextSeasonEndsTimestamp(season.Get<std::int64_t>("next_end")),
      _seasonTrophiesMax(season.Get<int>("trophies_limit")) {
  // Unhooked first, so that two watchers don't both act on the same season end.
  if (const auto previous = ServiceLocator::GetSeasonWatcher()) previous->Unregister();
  Register();
}

void SeasonWatcher::Register() {
  // Removing first keeps a repeated call from hooking the check twice.
  Unregister();
  ServiceLocator::GetAppEvents()->GetWasOnBackground().Add(0, {this, &SeasonWatcher::CheckSeasonEnd});
}

void SeasonWatcher::Unregister() {
  ServiceLocator::GetAppEvents()->GetWasOnBackground().Remove(Action(this, &SeasonWatcher::CheckSeasonEnd));
}

// Each call moves on by one season at most. With ends 1000 and 2000, a call at 1500 caps the
// trophies and leaves 2000 and 0; one at 2500 caps again and leaves 0, and the next one unhooks.
void SeasonWatcher::CheckSeasonEnd() {
  if (_currentSeasonEndsTimestamp <= 0) {
    Unregister();
  } else if (Quarrow::Utils::TimeUtils::GetTimestamp() > _currentSeasonEndsTimestamp) {
    _userData.SetTrophies(std::min(_userData.GetTrophies(), _seasonTrophiesMax));
    // The end after that one isn't known.
    _currentSeasonEndsTimestamp = std::exchange(_nextSeasonEndsTimestamp, 0);
    _userData.GetGameEventsDispatcher().Raise(KT::Common::Events::LeagueInfoChangedEvent());
  }
}

}  // namespace Game::Model::Tournaments
