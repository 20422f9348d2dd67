#pragma once

#include <optional>

#include "game/services/backend/ILoginService.h"
#include "game/utils/EngineNames.h"

namespace KT::Common::Services::Providers {

/// Turns what the framework's login reports into the game's own events, and leads the document of its answer
/// to the provider of the game's state.
class BackendLoginProvider final : public ILoginService, public Quarrow::IDisposable, public Watched {
 public:
  /// Throws without an address. The login and the dispatcher outlive it.
  BackendLoginProvider(const std::string& baseServerURI, Quarrow::Login::ILogin& login,
                       Quarrow::ScriptEvents::EventDispatcher& eventDispatcher);
  /// It hears nothing more of the login.
  void Dispose() override { _subscription = nullptr; }

  void TryLogin() override;
  void LoginLink(Quarrow::Login::ILink* link);
  const LoggedUserData* GetLoggedUser() const override { return _loggedUser ? &*_loggedUser : nullptr; }
  std::uint64_t ForceLoadUserId() override { return _login.GetUserId(); }
  void ClearUser() override;
  void BasicSetupHttpRequest(Quarrow::Network::HttpRequest& req, std::string_view uri) override;
  Quarrow::Utils::TimeSpan GetServerDeltaTime() const override;

  Quarrow::Login::ILogin& GetQuarrowLogin() const override { return _login; }
  BackendGameStateProvider* GetGameStateService() const override { return _gameStateService; }
  void SetGameStateService(BackendGameStateProvider* provider) override { _gameStateService = provider; }

 private:
  void NoteLoggedUser();
  bool ParseGameData(Quarrow::Attributes::IStreamReader& reader);
  void HandleLoginUserEvent();
  void HandleErrorEvent(Quarrow::Login::ErrorType type, const Quarrow::Base::Error& err,
                        const AttrPointer& data);
  void HandleRestartEvent();

  Quarrow::Login::ILogin& _login;
  Quarrow::ScriptEvents::EventDispatcher& _eventDispatcher;
  BackendGameStateProvider* _gameStateService = nullptr;
  std::optional<LoggedUserData> _loggedUser;
  /// From the end of a login to the start of the next one.
  bool _isInGame = false;
  /// Guards the listeners to the login.
  std::unique_ptr<Watched> _subscription = std::make_unique<Watched>();
};

}  // namespace KT::Common::Services::Providers
