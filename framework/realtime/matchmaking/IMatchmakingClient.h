#pragma once

#include <memory>
#include <string>

#include "framework/core/Error.h"

namespace Quarrow::Attributes {
class Attr;
class AttrDic;
}  // namespace Quarrow::Attributes

namespace Quarrow::Matchmaking {

namespace MatchmakingClientErrorCode {
/// No opponent was found in time.
inline constexpr int Timeout = 301;
}  // namespace MatchmakingClientErrorCode

/// What a player needs to enter a battle that matchmaking has arranged.
struct Match {
  /// Also the name of the room.
  std::string Id;
  /// This player's token in the match: a secret.
  std::string PlayerId;
  /// The server has made it already.
  bool Running = false;
  /// The opponent.
  std::shared_ptr<Attributes::Attr> GameInfo;
  /// Where the room is: "region", "addr" and "app_id".
  std::shared_ptr<Attributes::Attr> ServerInfo;

  /// A match that is read counts as running.
  void ParseAttrDic(const Attributes::AttrDic& dic);
  std::shared_ptr<Attributes::AttrDic> ToAttrDic() const;
  /// Holds the token: not for a log.
  std::string ToString() const;
};

/// Hears how a search goes. Implementers are `Engine::Watched`.
class IMatchmakingClientDelegate {
 public:
  virtual ~IMatchmakingClientDelegate() = default;
  /// With the seconds that the server expects the search to take.
  virtual void OnWaiting(int waitTime) = 0;
  virtual void OnMatched(const Match& match) = 0;
  virtual void OnStopped(bool successful) = 0;
  virtual void OnError(const Base::Error& error) = 0;
};

/// Finds the opponent of a battle.
class IMatchmakingClient {
 public:
  virtual ~IMatchmakingClient() = default;
  /// Only those who name the same room are matched; usually empty.
  virtual const std::string& GetRoom() const = 0;
  virtual void SetRoom(std::string value) = 0;
  virtual void AddDelegate(IMatchmakingClientDelegate* delegate) = 0;
  virtual void RemoveDelegate(IMatchmakingClientDelegate* delegate) = 0;
  virtual void Start() = 0;
  virtual void Stop() = 0;
  /// Forgets a match that was kept.
  virtual void Clear() = 0;
};

}  // namespace Quarrow::Matchmaking
