#pragma once

#include <string>
#include <vector>

#include "framework/core/Error.h"

namespace KT::Leaderboards {

/// The player's account with the phone's own game service, as the friends' ranking uses it. Whoever has one
/// holds a `Provided` of this; without it that account can't be connected.
struct IGamesAccount {
  virtual ~IGamesAccount() = default;
  virtual bool IsConnectedToSocial() const = 0;
  /// The player's id there; empty while it isn't connected.
  virtual std::string GetUserId() const = 0;
  virtual std::vector<std::string> GetFriendIds() const = 0;
  virtual bool LoginGooglePlay(Quarrow::Base::ErrorDelegate cbk) = 0;
  virtual void LogoutGooglePlay(Quarrow::Base::ErrorDelegate cbk) = 0;
};

}  // namespace KT::Leaderboards
