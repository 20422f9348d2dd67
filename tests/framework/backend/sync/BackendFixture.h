#pragma once

#include <gmock/gmock.h>

#include "engine/core/Console.h"
#include "engine/scene/World.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/attributes/MakeDic.h"
#include "framework/backend/login/EmptyLogin.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/scheduling/UpdateScheduler.h"
#include "framework/services/appevents/BaseAppEvents.h"
#include "tests/support/FakeHttpClient.h"

namespace Testing {

inline std::shared_ptr<Quarrow::Attributes::Attr> FromJson(std::string json) {
  return Quarrow::Attributes::JsonAttrParser().ParseString(std::move(json));
}
inline std::string ToJson(const std::shared_ptr<Quarrow::Attributes::Attr>& node) {
  return Quarrow::Attributes::JsonAttrSerializer().SerializeString(node);
}

struct SessionLogin final : Quarrow::Login::EmptyLogin {
  std::string GetSessionId() const override { return Session; }
  void SetupHttpRequest(Quarrow::Network::HttpRequest& request, std::string_view path) const override {
    request.SetUrl(Engine::Uri(Address + std::string(path)));
    request.SetMethod(Quarrow::Network::HttpRequest::MethodType::POST);
    if (!Session.empty()) request.AddQueryParam("session_id", Session);
  }
  std::string Address = "http://backend.test/";
  std::string Session = "first";
};

/// What the services that talk to the backend stand on, with a clock that the test moves.
class BackendFixture : public testing::Test, public Engine::Watched {
 protected:
  BackendFixture() {
    now = 1000;
    Quarrow::Utils::TimeUtils::SetDeviceClock(
        [] { return Quarrow::Utils::DateTime(std::chrono::seconds(now)); });
    Engine::Console::SetIsPrinting(false);
  }
  ~BackendFixture() override {
    Quarrow::Utils::TimeUtils::SetDeviceClock(nullptr);
    Engine::Console::SetIsPrinting(true);
  }

  void Pass(int seconds) {
    now += seconds;
    scheduler.Update(static_cast<float>(seconds), static_cast<float>(seconds));
  }
  std::shared_ptr<Quarrow::Attributes::AttrDic> LastBody() const {
    return FromJson(http.Requests.back().GetBody())->AsDic();
  }
  /// What was noted since the last call.
  std::vector<std::string> TakeJournal() { return std::exchange(journal, {}); }

  static inline std::int64_t now;
  Engine::ManualClock clock;
  Engine::World world{clock};
  Quarrow::AppEvents::IAppEvents& app = *Engine::Create("events")->Add<Quarrow::AppEvents::EmptyAppEvents>();
  Quarrow::Utils::UpdateScheduler scheduler;
  FakeHttpClient http;
  SessionLogin login;
  std::vector<std::string> journal;
};

}  // namespace Testing
