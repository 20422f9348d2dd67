#pragma once

#include <memory>
#include <string>

#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/core/collections/PriorityQueue.h"
#include "framework/core/scheduling/ICoroutineRunner.h"

namespace Quarrow::Network {

/// A connection that is polled once a frame until it has delivered its response.
class BaseYieldHttpConnection : public IHttpConnection {
 public:
  explicit BaseYieldHttpConnection(HttpResponseDelegate callback) : _callback(std::move(callback)) {}

  void Release() override { _callback = {}; }
  /// Ends when the response has been delivered; at once where that has happened before.
  virtual Engine::Routine Update() = 0;

 protected:
  /// Calls back, the first time only. What the callback throws is logged.
  void OnResponse(const HttpResponse& response);

 private:
  HttpResponseDelegate _callback;
};

/// A client whose connections are heard one at a time. A priority decides only among those that wait: the
/// current one keeps its turn until it ends, and the next is then polled in the same frame.
class BaseYieldHttpClient : public IHttpClient, public Engine::Watched {
 public:
  /// In seconds, for a request that sets none.
  static constexpr float DefaultTimeout = 60;

  explicit BaseYieldHttpClient(Utils::ICoroutineRunner& runner) : _runner(&runner) {}
  ~BaseYieldHttpClient() override { Abandon(); }

  std::shared_ptr<IHttpConnection> Send(HttpRequest request, HttpResponseDelegate del = {}) override;
  void SetDefaultProxy(const std::string& proxy) override { _defaultProxy = proxy; }
  /// Waiting connections call back as cancelled; the current one ends without a word.
  void Dispose() override;

 protected:
  using Connection = std::shared_ptr<BaseYieldHttpConnection>;

  virtual Connection CreateConnection(const HttpRequest& request, HttpResponseDelegate del) = 0;
  virtual void SetupHttpRequest(HttpRequest& request);
  /// Null while nothing is under way.
  const Connection& GetCurrent() const { return _current; }
  /// Ends all connections without calling back. A subclass does so before its transport goes.
  void Abandon();

 private:
  static Engine::Routine Update(Engine::Ref<BaseYieldHttpClient> client);

  Connection _current;
  Utils::PriorityQueue<HttpRequestPriority, Connection> _pending;
  Engine::Ref<Utils::ICoroutineRunner> _runner;
  std::shared_ptr<Engine::RunningRoutine> _updateCoroutine;
  std::string _defaultProxy;
};

}  // namespace Quarrow::Network
