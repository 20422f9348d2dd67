#include "framework/backend/http/RetryHttpClient.h"

namespace Quarrow::Network {

std::shared_ptr<IHttpConnection> RetryHttpClient::Send(HttpRequest request, HttpResponseDelegate del) {
  RequestSetup(request);
  return Attempt(request, del, 0);
}

std::shared_ptr<IHttpConnection> RetryHttpClient::Attempt(const HttpRequest& request,
                                                          const HttpResponseDelegate& del, int repeats) {
  const auto onResponse = [this, request, del, repeats](const HttpResponse& response) {
    if (repeats > MaxRetries && response.HasRecoverableError()) {
      const auto failed = RetryFailed;
      del(response);
      failed(request, response);
    } else if (ShouldRetry ? ShouldRetry(response) : response.HasRecoverableError()) {
      Attempt(request, del, repeats + 1);
    } else {
      del(response);
    }
  };
  return _client.Send(request, {this, onResponse});
}

}  // namespace Quarrow::Network
