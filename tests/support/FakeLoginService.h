#pragma once

#include <optional>

#include "game/services/backend/ILoginService.h"

namespace KT {

/// Never asks a backend. Nobody is logged in until the test says who.
class FakeLoginService final : public Common::Services::ILoginService {
 public:
  using Provider = Common::Services::Providers::BackendGameStateProvider;

  std::optional<Common::Services::LoggedUserData> User;

  void TryLogin() override {}
  const Common::Services::LoggedUserData* GetLoggedUser() const override { return User ? &*User : nullptr; }
  std::uint64_t ForceLoadUserId() override { return User ? User->UserId : 0; }
  void ClearUser() override {}
  void BasicSetupHttpRequest(Quarrow::Network::HttpRequest&, std::string_view) override {}
  Quarrow::Utils::TimeSpan GetServerDeltaTime() const override { return {}; }
  Quarrow::Login::ILogin& GetQuarrowLogin() const override { throw Engine::NotSupportedError("login"); }
  Provider* GetGameStateService() const override { return nullptr; }
  void SetGameStateService(Provider*) override {}
};

}  // namespace KT
