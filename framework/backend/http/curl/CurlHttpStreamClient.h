#pragma once

#include <vector>

#include "framework/backend/http/IHttpStreamClient.h"
#include "framework/backend/http/curl/BackgroundPause.h"
#include "framework/backend/http/curl/Curl.h"
#include "framework/core/scheduling/ICoroutineRunner.h"

namespace Quarrow::Network {

class CurlHttpStream final : public IHttpStream {
 public:
  /// Sends the request. Throws for a connection that is streamed already.
  CurlHttpStream(std::unique_ptr<Curl::Connection> connection, const HttpRequest& request,
                 HttpStreamClosedDelegate del);

  bool IsActive() const override { return _connection != nullptr; }
  void SendData(std::string data) override;
  void Cancel() override { Finalise(true); }
  void Release() override { _callback = {}; }
  /// Delivers what has arrived, and says whether the stream has ended.
  bool Update();

 private:
  void Finalise(bool isCancelled);

  std::unique_ptr<Curl::Connection> _connection;
  HttpStreamClosedDelegate _callback;
};

/// Keeps streams open, on a transport of its own. It sets no time-out and no proxy by itself.
class CurlHttpStreamClient final : public IHttpStreamClient, public Engine::Watched {
 public:
  CurlHttpStreamClient(Utils::ICoroutineRunner& runner, AppEvents::IAppEvents* appEvents);
  ~CurlHttpStreamClient() override;

  std::shared_ptr<IHttpStream> Connect(HttpRequest request, HttpStreamClosedDelegate del = {}) override;
  void SetConfig(const std::string& name) override { _curl.SetConfig(name); }
  void SetVerbose(bool isVerbose) { _curl.SetVerbose(isVerbose); }
  std::string GetInfo() const { return _curl.GetVersionInfo(); }
  /// Makes the transport pause with the app, which it otherwise doesn't.
  void ConnectAppEvents() { _backgroundPause.Follow(_appEvents.Get()); }
  void DisconnectAppEvents() { _backgroundPause.Follow(nullptr); }
  /// Every open stream closes as cancelled.
  void Dispose() override;

 private:
  static Engine::Routine Update(Engine::Ref<CurlHttpStreamClient> client);
  void OnWillGoBackground() { _curl.SetPause(true); }
  void WasOnBackground() { _curl.SetPause(false); }

  std::vector<std::shared_ptr<CurlHttpStream>> _running;
  Engine::Ref<Utils::ICoroutineRunner> _runner;
  Engine::Ref<AppEvents::IAppEvents> _appEvents;
  Curl _curl;
  BackgroundPause _backgroundPause;
  std::shared_ptr<Engine::RunningRoutine> _updateCoroutine;
};

}  // namespace Quarrow::Network
