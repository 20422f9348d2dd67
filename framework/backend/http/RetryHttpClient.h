#pragma once

#include "framework/backend/http/IHttpClient.h"

namespace Quarrow::Network {

/// Sends a request again, at once, when it has failed in a way that may pass.
class RetryHttpClient final : public IHttpClient, public Engine::Watched {
 public:
  explicit RetryHttpClient(IHttpClient& client) : _client(client) {}

  /// The connection is that of the first attempt.
  std::shared_ptr<IHttpConnection> Send(HttpRequest request, HttpResponseDelegate del = {}) override;
  void SetDefaultProxy(const std::string& proxy) override { _client.SetDefaultProxy(proxy); }
  void SetConfig(const std::string& name) override { _client.SetConfig(name); }
  void Dispose() override { _client.Dispose(); }

  /// It gives up when the repeats exceed this number: 2 means four sends.
  int MaxRetries = 2;
  /// Decides in place of `HasRecoverableError`. Only recoverable failures are limited in number.
  Engine::Callback<bool(const HttpResponse&)> ShouldRetry;
  /// Called after the request's own callback, when it has given up.
  Engine::Callback<void(const HttpRequest&, const HttpResponse&)> RetryFailed;

 private:
  std::shared_ptr<IHttpConnection> Attempt(const HttpRequest& request, const HttpResponseDelegate& del,
                                           int repeats);

  IHttpClient& _client;
};

}  // namespace Quarrow::Network
