#pragma once

#include "framework/backend/http/BaseYieldHttpClient.h"
#include "framework/backend/http/curl/Curl.h"

namespace Quarrow::Network {

/// Sends one request after the other, by the rules of `WebRequestUtils`. A time-out is answered with 408, a
/// body that couldn't be delivered with 475, and any other failure with 600.
class WebRequestHttpClient final : public BaseYieldHttpClient {
 public:
  using BaseYieldHttpClient::BaseYieldHttpClient;
  ~WebRequestHttpClient() override { Abandon(); }

  void SetConfig(const std::string&) override {}

 private:
  Connection CreateConnection(const HttpRequest& request, HttpResponseDelegate del) override;

  Curl _curl{false};
};

/// Blocks for the whole exchange and calls back inside `Send`: for tools, never for a frame. It sets no
/// time-out and encodes no body, and answers every failure of the network with 500.
class ImmediateWebRequestHttpClient final : public IHttpClient, public Engine::Watched {
 public:
  std::shared_ptr<IHttpConnection> Send(HttpRequest request, HttpResponseDelegate del = {}) override;
  void SetDefaultProxy(const std::string&) override {}
  void SetConfig(const std::string&) override {}
  void Dispose() override {}

 private:
  Curl _curl{false, Engine::HttpTransport::Timing::System};
};

}  // namespace Quarrow::Network
