#pragma once

#include <functional>
#include <optional>

#include "engine/core/Ref.h"
#include "framework/backend/http/HttpRequest.h"
#include "framework/core/Error.h"

namespace Quarrow::Attributes {
class IAttrStorage;
}
namespace Quarrow::Network {
class HttpResponse;
class IHttpClient;
class IHttpConnection;
}  // namespace Quarrow::Network

namespace Quarrow::ServerSync {

/// The packet with which a session ended, until the backend has answered it. It outlasts restarts, and the
/// program as well, since it is kept on the device.
///
/// A login ends the session to which the packet belongs. So whoever wants to log in sends the packet first.
class Farewell final : public Engine::Watched {
 public:
  /// Addresses the body of a packet to the player's backend, without a session.
  using Address = std::function<Network::HttpRequest(std::string body)>;

  explicit Farewell(Network::IHttpClient& httpClient);

  /// Without one, nothing outlasts the program.
  void SetStorage(Attributes::IAttrStorage* storage) { _storage = storage; }

  /// Keeps a packet on the device, in case the game ends before the backend has answered it.
  void Keep(const Network::HttpRequest& packet) const;
  void DropKept() const;

  void Take(Network::HttpRequest packet);
  /// Unless one waits already: the packet that the last run has kept, if it is this player's.
  void TakeKept(const Address& address);
  /// When a login has been made all the same.
  void Drop();

  /// Sends it, if there is one. `then` hears an error, with the HTTP status as its code, where the backend
  /// may still answer it.
  void Send(Base::ErrorDelegate then);

 private:
  void Try(int failures);
  void AskWhetherBackendAnswers(int failures);
  void End(const Base::Error& delay);

  Engine::Ref<Network::IHttpClient> _httpClient;
  Attributes::IAttrStorage* _storage = nullptr;
  std::optional<Network::HttpRequest> _packet;
  /// When it was packed, or a login last went ahead of it.
  std::int64_t _time = 0;
  std::weak_ptr<Network::IHttpConnection> _connection;
  std::vector<Base::ErrorDelegate> _listeners;
};

}  // namespace Quarrow::ServerSync
