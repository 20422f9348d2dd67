#include "game/services/backend/BackendLoginProvider.h"

#include "framework/attributes/MakeDic.h"
#include "framework/backend/login/GenericData.h"
#include "framework/backend/login/LoginProtocol.h"
#include "framework/events/EventDispatcher.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/sync/ICommandQueue.h"
#include "game/events/AppEvents.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/BackendGameStateProvider.h"

namespace KT::Common::Services::Providers {

using Quarrow::Login::ErrorType;

BackendLoginProvider::BackendLoginProvider(const std::string& baseServerURI, Quarrow::Login::ILogin& login,
                                           Quarrow::ScriptEvents::EventDispatcher& eventDispatcher)
    : _login(login), _eventDispatcher(eventDispatcher) {
  if (baseServerURI.empty()) throw Engine::ArgumentError("baseServerURI is null or empty");
  Watched* guard = _subscription.get();
  login.ErrorEvent.Add({guard, [this](const auto&... error) { HandleErrorEvent(error...); }});
  login.NewUserEvent.Add({guard, [this](const auto&...) { HandleLoginUserEvent(); }});
  login.NewUserStreamEvent.Add({guard, [this](auto& reader) { return ParseGameData(reader); }});
  login.ConfirmLinkEvent.Add({guard, [this](auto&&... conflict) { ConfirmLink(conflict...); }});
  login.RestartEvent.Add({guard, [this] { HandleRestartEvent(); }});
  login.HttpRequestEvent.Add({guard, [this](auto& request) { CrossPromoHttpRequest(request); }});
  login.NewGenericDataEvent.Add({guard, [this](const auto& data) { NewGenericData(data); }});
}

void BackendLoginProvider::TryLogin() {
  _isInGame = false;
  _eventDispatcher.Raise(Events::TryLoginEvent());
  const auto goOn = [this](const Quarrow::Base::Error& delay) {
    if (!delay.HasError()) return _login.Login();
    const bool isClosed = delay.Code == Quarrow::Login::LoginProtocol::MaintenanceMode;
    HandleErrorEvent(isClosed ? ErrorType::MaintenanceMode : ErrorType::Connection, delay,
                     Quarrow::Attributes::MakeDic({{"http_code", delay.Code}}));
  };
  ServiceLocator::GetCommandQueue()->SendLeftovers({_subscription.get(), goOn});
}

void BackendLoginProvider::LoginLink(Quarrow::Login::ILink* link) {
  if (link) _login.LoginLink(*link);
}

void BackendLoginProvider::ClearUser() {
  _login.ClearUser();
  _login.ClearStoredUser();
}

void BackendLoginProvider::BasicSetupHttpRequest(Quarrow::Network::HttpRequest& req, std::string_view uri) {
  _login.SetupHttpRequest(req, uri);
}

Quarrow::Utils::TimeSpan BackendLoginProvider::GetServerDeltaTime() const {
  const auto data = _login.GetData();
  return data ? data->DeltaTime : Quarrow::Utils::TimeSpan();
}

void BackendLoginProvider::NoteLoggedUser() {
  const auto user = _login.GetUser();
  LoggedUserData& logged = _loggedUser.emplace(Engine::Require(user)->GetId(), user->GetSessionId());
  if (const auto data = _login.GetData()) {
    logged.UserImportance = data->UserImportance;
    logged.Cheat = data->Cheat;
    logged.CountryCode = data->CountryCode;
    logged.ItinerantCountryCode = data->ItinerantCountryCode;
  }
}

bool BackendLoginProvider::ParseGameData(Quarrow::Attributes::IStreamReader& reader) {
  NoteLoggedUser();
  return Engine::Require(_gameStateService)->LoadGameState(reader);
}

void BackendLoginProvider::HandleLoginUserEvent() {
  NoteLoggedUser();
  _isInGame = true;
  LoginNewUser(LoggedUserData(*_loggedUser));
}

void BackendLoginProvider::HandleErrorEvent(ErrorType type, const Quarrow::Base::Error& err,
                                            const AttrPointer& data) {
  // Without the player's state there is no game. What else fails in the game is a linked account or its list
  // of friends, and the session goes on.
  const bool failsLogin = type == ErrorType::Upgrade || type == ErrorType::UserParse;
  if (type == ErrorType::LinkLogin || (_isInGame && !failsLogin)) return;
  _loggedUser.reset();
  if (type == ErrorType::Upgrade) {
    const auto generic = _login.GetData();
    ForceUpgrade(generic ? generic->StoreUrl : std::string());
  } else {
    _login.ClearUser();
    LoginError(type, err, data);
  }
}

void BackendLoginProvider::HandleRestartEvent() {
  RestartGame();
  ServiceLocator::GetAppEvents()->TriggerGameWillRestart();
}

}  // namespace KT::Common::Services::Providers
