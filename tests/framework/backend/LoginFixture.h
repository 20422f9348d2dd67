#pragma once

#include <gtest/gtest.h>

#include "engine/scene/World.h"
#include "framework/backend/login/QuarrowLogin.h"
#include "framework/core/TimeUtils.h"
#include "framework/services/appevents/BaseAppEvents.h"
#include "framework/services/hardware/EmptyDeviceInfo.h"
#include "tests/framework/backend/tracking/RecordingEventTracker.h"
#include "tests/support/FakeHttpClient.h"
#include "tests/support/MemoryStorage.h"

namespace Quarrow::Login {

struct OpenedAppEvents final : AppEvents::BaseAppEvents {
  void Open(std::string_view link) { SetSource(AppEvents::AppSource(link)); }
};

/// A login at a backend that the test plays.
class LoginFixture : public testing::Test, public Engine::Watched {
 protected:
  static constexpr const char* kWelcome = R"({"login_data": {"user_id": 255, "session_id": "SESSION"}})";

  LoginFixture() {
    device.Uid = "ABCDEFGHIJ";
    Start({.SecurityTokenErrors = 5});
  }
  ~LoginFixture() override { Utils::TimeUtils::SetOffset({}); }

  /// As a new run of the game would, with the same storage.
  void Start(QuarrowLogin::LoginConfig config) {
    config.BaseUrl = "http://backend/api";
    login = Engine::Make<QuarrowLogin>(http, config);
    login->SetDeviceInfo(&device);
    login->SetStorage(&storage);
    login->SetAppEvents(&appEvents);
    login->SetTrackEvent({&tracker, &ServerEvents::IEventTracker::TrackSystemEvent});
    for (auto* event : {&login->ErrorEvent, &login->LinkErrorEvent})
      event->Add({this, &LoginFixture::OnError});
  }
  Base::ErrorDelegate Record() {
    result.reset();
    return {this, [this](const Base::Error& error) {
              EXPECT_FALSE(result) << "called back twice";
              result = error;
            }};
  }
  /// How the login ends with this answer.
  Base::Error LogIn(int status = 200, std::string body = kWelcome) {
    errors.clear();
    login->Login(Record());
    http.Answer(status, std::move(body));
    return result.value();
  }

  std::string GetParam(std::string_view name) {
    return http.Requests.back().GetParams()->Get<std::string>(name);
  }
  std::string GetUrl() { return http.Requests.back().GetUrl()->ToString(); }
  std::string GetStoredId() {
    const auto id = storage.Load("QuarrowLoginUserId");
    return id ? id->ToString() : "";
  }

  Engine::ManualClock clock;
  Engine::World world{clock};
  OpenedAppEvents& appEvents = *Engine::Create("events")->Add<OpenedAppEvents>();
  Hardware::EmptyDeviceInfo device;
  Testing::MemoryStorage storage;
  ServerEvents::RecordingEventTracker tracker;
  Testing::FakeHttpClient http;
  std::shared_ptr<QuarrowLogin> login;

  std::optional<Base::Error> result;
  std::vector<ErrorType> errors;
  std::string signature;

 private:
  void OnError(ErrorType type, const Base::Error&, const std::shared_ptr<Attributes::Attr>& data) {
    errors.push_back(type);
    signature = data->AsDic()->Get<std::string>("signature");
  }
};

}  // namespace Quarrow::Login
