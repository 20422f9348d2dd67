#pragma once

#include "framework/backend/http/BaseYieldHttpClient.h"
#include "framework/backend/http/curl/BackgroundPause.h"
#include "framework/backend/http/curl/Curl.h"

namespace Quarrow::Network {

/// The client behind every request of the game. A transfer starts inside `Send`, so all of them run side by
/// side; only their answers are heard in turn.
class CurlHttpClient final : public BaseYieldHttpClient {
 public:
  explicit CurlHttpClient(Utils::ICoroutineRunner& runner, bool supportHttp2 = false);
  ~CurlHttpClient() override { Abandon(); }

  void SetAppEvents(AppEvents::IAppEvents* appEvents) { _backgroundPause.Follow(appEvents); }
  void SetConfig(const std::string& name) override { _curl.SetConfig(name); }
  void Dispose() override;

 private:
  Connection CreateConnection(const HttpRequest& request, HttpResponseDelegate del) override;
  void OnWillGoBackground();
  void WasOnBackground() { _curl.SetPause(false); }

  Curl _curl;
  BackgroundPause _backgroundPause;
};

}  // namespace Quarrow::Network
