#pragma once

#include "framework/backend/login/ILogin.h"
#include "framework/core/DateTime.h"
#include "game/services/Forward.h"
#include "game/services/backend/LoggedUserData.h"

namespace KT::Common::Services {

/// The login as the game sees it.
class ILoginService {
 public:
  using AttrPointer = std::shared_ptr<Quarrow::Attributes::Attr>;

  virtual ~ILoginService() = default;

  /// The configuration and the player have been read.
  Engine::Event<const LoggedUserData&> LoginNewUser;
  Engine::Event<Quarrow::Login::ErrorType, const Quarrow::Base::Error&, const AttrPointer&> LoginError;
  /// In place of `LoginError`, with the address of the store.
  Engine::Event<const std::string&> ForceUpgrade;
  Engine::Event<Quarrow::Login::ILink&, Quarrow::Login::LinkConfirmType, const AttrPointer&,
                const Quarrow::Login::ConfirmBackLinkDelegate&>
      ConfirmLink;
  Engine::Event<> RestartGame;
  /// The login's request, just before it is sent.
  Engine::Event<Quarrow::Network::HttpRequest&> CrossPromoHttpRequest;
  Engine::Event<const AttrPointer&> NewGenericData;

  virtual void TryLogin() = 0;
  /// Null before a login, and after one that failed.
  virtual const LoggedUserData* GetLoggedUser() const = 0;
  bool IsLoggedIn() const { return GetLoggedUser() != nullptr; }
  /// The device's id, logged in or not.
  virtual std::uint64_t ForceLoadUserId() = 0;
  /// The next login makes a new player.
  virtual void ClearUser() = 0;

  /// Makes the request one for a path of the backend, with the session.
  virtual void BasicSetupHttpRequest(Quarrow::Network::HttpRequest& req, std::string_view uri) = 0;
  /// The server's time minus the device's.
  virtual Quarrow::Utils::TimeSpan GetServerDeltaTime() const = 0;

  virtual Quarrow::Login::ILogin& GetQuarrowLogin() const = 0;
  virtual Providers::BackendGameStateProvider* GetGameStateService() const = 0;
  virtual void SetGameStateService(Providers::BackendGameStateProvider* provider) = 0;
};

}  // namespace KT::Common::Services
