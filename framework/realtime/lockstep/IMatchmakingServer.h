#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/Error.h"

namespace Quarrow::Attributes {
class AttrDic;
}

namespace Quarrow::Matchmaking {

using Attributes::AttrDic;

/// Hears the backend's answers. Implementers are `Engine::Watched`.
class IMatchmakingServerDelegate {
 public:
  virtual ~IMatchmakingServerDelegate() = default;
  /// The document as it came.
  virtual void OnMatchInfoReceived(const std::vector<std::uint8_t>& matchInfo) = 0;
  virtual void OnResultsReceived(const std::shared_ptr<AttrDic>& results) = 0;
  virtual void OnError(const Base::Error& error) = 0;
};

/// Where the host of a match learns who plays, and reports how it ended.
class IMatchmakingServer {
 public:
  virtual ~IMatchmakingServer() = default;
  virtual bool IsEnabled() const = 0;
  virtual std::string GetVersion() const = 0;
  virtual void SetVersion(const std::string& value) = 0;
  /// The version of each player's client, by token. Goes along with `LoadInfo`.
  virtual void SetClientsVersions(const std::shared_ptr<AttrDic>& value) = 0;
  virtual void AddDelegate(IMatchmakingServerDelegate* delegate) = 0;
  virtual void RemoveDelegate(IMatchmakingServerDelegate* delegate) = 0;
  virtual void LoadInfo(const std::string& matchId) = 0;
  /// `results` holds each player's result by token.
  virtual void NotifyResults(const std::string& matchId, const std::shared_ptr<AttrDic>& results,
                             const std::shared_ptr<AttrDic>& customData) = 0;
};

}  // namespace Quarrow::Matchmaking
