#pragma once

#include <string>
#include <vector>

#include "framework/core/IDisposable.h"
#include "framework/realtime/transport/INetworkClient.h"

namespace Quarrow::Network {

/// A client whose messages are one text each. Unlike those of other transports its receivers add up, and each
/// hears until it is gone.
class IWebSocketClient : public INetworkClient, public virtual IDisposable {
 public:
  /// Empty where there is none.
  virtual std::string GetConnectedUrl() const = 0;
  virtual bool IsConnecting() const = 0;
  virtual bool IsInStandby() const = 0;
  virtual const std::vector<std::string>& GetUrls() const = 0;
  /// Replaces the socket with one that isn't connected. Nobody hears of the old one's end.
  virtual void SetUrls(std::vector<std::string> urls) = 0;
  virtual const std::string& GetProxy() const = 0;
  virtual void SetProxy(std::string proxy) = 0;
  virtual void Ping() = 0;
  virtual void OnWillGoBackground() = 0;
  virtual void OnWasOnBackground() = 0;
};

}  // namespace Quarrow::Network
