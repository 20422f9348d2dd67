#pragma once

#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "framework/backend/http/HttpRequest.h"
#include "framework/backend/http/HttpResponse.h"
#include "framework/core/IDisposable.h"

namespace Quarrow::Network {

/// A request under way. The client keeps it until its transfer ends, whether or not the caller does.
class IHttpConnection {
 public:
  virtual ~IHttpConnection() = default;
  /// Ends the transfer; the callback hears of it inside this call. Does nothing after the end.
  virtual void Cancel() = 0;
  /// Lets the transfer go on, but nobody hears of its end.
  virtual void Release() = 0;
};

/// Ends a request that may still be under way, and nobody hears of it.
inline void GiveUp(const std::weak_ptr<IHttpConnection>& request) {
  const auto connection = request.lock();
  if (!connection) return;
  connection->Release();
  connection->Cancel();
}

/// Sends requests, and calls back once for each, on the main thread.
class IHttpClient : public virtual IDisposable {
 public:
  /// The callback may run before this returns: for a request that can't be sent. Null for a request without
  /// an address, which is answered with 400.
  virtual std::shared_ptr<IHttpConnection> Send(HttpRequest request, HttpResponseDelegate del = {}) = 0;
  /// For requests that name none.
  virtual void SetDefaultProxy(const std::string& proxy) = 0;
  /// Selects a configuration of the transport by its name.
  virtual void SetConfig(const std::string& name) = 0;

  /// Raised for each request before it is sent.
  Engine::Event<HttpRequest&> RequestSetup;
};

}  // namespace Quarrow::Network
