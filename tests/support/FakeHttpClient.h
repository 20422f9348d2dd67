#pragma once

#include <deque>

#include "framework/backend/http/IHttpClient.h"

namespace Testing {

/// Sends nothing: it keeps each request, with its body not yet encoded, until the test answers it.
class FakeHttpClient final : public Quarrow::Network::IHttpClient, public Engine::Watched {
 public:
  using HttpRequest = Quarrow::Network::HttpRequest;
  using HttpResponse = Quarrow::Network::HttpResponse;

  /// With the error that the real client gives an answer of this status.
  static HttpResponse MakeResponse(int status, std::string body = {}) {
    HttpResponse response(status);
    if (response.HasError()) response.SetError({status, "HTTP Server responded with error code."});
    response.SetOriginalBody(std::move(body));
    return response;
  }

  std::shared_ptr<Quarrow::Network::IHttpConnection> Send(
      HttpRequest request, Quarrow::Network::HttpResponseDelegate del = {}) override {
    RequestSetup(request);
    Requests.push_back(std::move(request));
    return _waiting.emplace_back(std::make_shared<Connection>(std::move(del)));
  }
  void SetDefaultProxy(const std::string&) override {}
  void SetConfig(const std::string&) override {}
  void Dispose() override {}

  /// Answers a request that the test hasn't answered, the oldest unless told otherwise; throws when there is
  /// none.
  void Answer(const HttpResponse& response, int index = 0) {
    const std::shared_ptr<Connection> connection = _waiting.at(static_cast<std::size_t>(index));
    _waiting.erase(_waiting.begin() + index);
    connection->Deliver(response);
  }
  void Answer(int status, std::string body = {}, int index = 0) {
    Answer(MakeResponse(status, std::move(body)), index);
  }
  int CountWaiting() const { return static_cast<int>(_waiting.size()); }

  /// All that were sent, answered or not.
  std::deque<HttpRequest> Requests;

 private:
  class Connection final : public Quarrow::Network::IHttpConnection {
   public:
    explicit Connection(Quarrow::Network::HttpResponseDelegate callback) : _callback(std::move(callback)) {}
    void Deliver(const HttpResponse& response) { std::exchange(_callback, {})(response); }
    void Cancel() override { Deliver(MakeResponse(409)); }
    void Release() override { _callback = {}; }

   private:
    Quarrow::Network::HttpResponseDelegate _callback;
  };

  std::deque<std::shared_ptr<Connection>> _waiting;
};

}  // namespace Testing
