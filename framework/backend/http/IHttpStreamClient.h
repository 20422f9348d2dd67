#pragma once

#include <memory>
#include <string>

#include "framework/backend/http/IHttpClient.h"

namespace Quarrow::Network {

using HttpStreamRequestDelegate = HttpRequestDelegate;
using HttpStreamClosedDelegate = HttpResponseDelegate;

/// A lasting exchange on which both sides send messages.
class IHttpStream : public IHttpConnection {
 public:
  /// Until it is cancelled or has ended.
  virtual bool IsActive() const = 0;
  virtual void SendData(std::string data) = 0;

  /// At most once a frame, with all that has arrived. Without a listener it waits for one.
  Engine::Event<const std::string&> DataReceived;
};

class IHttpStreamClient : public virtual IDisposable {
 public:
  /// `del` hears how the stream ended. Null for a request without an address, which is answered with 400.
  virtual std::shared_ptr<IHttpStream> Connect(HttpRequest request, HttpStreamClosedDelegate del = {}) = 0;
  virtual void SetConfig(const std::string& name) = 0;

  /// Raised for each request before it is sent.
  Engine::Event<HttpRequest&> RequestSetup;
};

}  // namespace Quarrow::Network
