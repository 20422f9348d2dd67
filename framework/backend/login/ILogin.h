#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "framework/backend/login/ErrorType.h"
#include "framework/backend/login/ILink.h"
#include "framework/backend/login/ILoginData.h"
#include "framework/core/IDisposable.h"

namespace Quarrow::Attributes {
class IStreamReader;
}

namespace Quarrow::Login {

/// Reads the value that the reader stands on, up to its last token, and says whether it could.
using NewUserStreamDelegate = Engine::Callback<bool(Attributes::IStreamReader&)>;

/// An event with a result: that of its last listener.
class NewUserStreamListeners {
 public:
  void Add(NewUserStreamDelegate listener) { _listeners.push_back(std::move(listener)); }
  /// Takes the last equal one.
  void Remove(const NewUserStreamDelegate& listener);
  bool HasListeners() const;
  bool operator()(Attributes::IStreamReader& reader) const;

 private:
  std::vector<NewUserStreamDelegate> _listeners;
};

/// Logs the device in to the backend, and ties the player's accounts elsewhere to its user.
///
/// A login raises `HttpRequestEvent`; then, while it reads the answer, `NewGenericDataEvent` and
/// `NewUserStreamEvent`; then `NewUserEvent` and `NewUserChangeEvent`; and then it calls back. One that fails
/// raises `ErrorEvent` before it calls back. One that begins takes the place of one that is under way, and of
/// everything that the session before has asked: nobody hears of that any more.
class ILogin : public ILoginData, public virtual IDisposable {
 public:
  virtual void Login(Base::ErrorDelegate cbk = {}) = 0;
  /// Forgets the device's user id, so that the next login makes a new player. The security token stays.
  virtual void ClearStoredUser() = 0;
  /// Forgets the logged-in user and the session.
  virtual void ClearUser() = 0;
  /// Throws for a text that is neither empty nor an absolute address.
  virtual void SetBaseUrl(const std::string& url) = 0;
  /// The link outlives the login, or at least its `Dispose`.
  virtual void AddLink(ILink& link, LinkMode mode = LinkMode::Auto) = 0;
  virtual void LoginLink(ILink& link, Base::ErrorDelegate cbk = {}) = 0;

  /// The login's request, complete, just before it is sent.
  Engine::Event<Network::HttpRequest&> HttpRequestEvent;
  /// The "generic_data" of an answer, before it is read.
  Engine::Event<const std::shared_ptr<Attributes::Attr>&> NewGenericDataEvent;
  /// Hands over the "game_data" of the answer as a stream.
  NewUserStreamListeners NewUserStreamEvent;
  /// The "game_data" as a tree, null where it went out as a stream; and whether the backend named another
  /// user than the one asked for.
  Engine::Event<const std::shared_ptr<Attributes::Attr>&, bool> NewUserEvent;
  Engine::Event<bool> NewUserChangeEvent;
  /// The data is a dictionary with the error's "signature", and with the "http_code" where there was one.
  Engine::Event<ErrorType, const Base::Error&, const std::shared_ptr<Attributes::Attr>&> ErrorEvent;

  Engine::Event<ILink&> NewLinkBeforeFriendsEvent;
  Engine::Event<ILink&> NewLinkAfterFriendsEvent;
  /// A conflict with the backend's description of it. The listener answers once.
  Engine::Event<ILink&, LinkConfirmType, const std::shared_ptr<Attributes::Attr>&,
                const ConfirmBackLinkDelegate&>
      ConfirmLinkEvent;
  /// The device has become another user, and the game is about to restart.
  Engine::Event<> RestartEvent;

 protected:
  /// Tells the listeners of a login that had no backend to ask.
  void RaiseEmptyUser();
};

}  // namespace Quarrow::Login
