#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Quarrow::Network {
class HttpRequest;
}

namespace Quarrow::Login {

struct GenericData;
class LocalUser;
class User;

/// Who the player is at the backend, for everybody who talks to it.
class ILoginData {
 public:
  virtual ~ILoginData() = default;

  /// Has the id 0 before the first login, and is null after an answer that named no user.
  virtual std::shared_ptr<LocalUser> GetUser() const = 0;
  /// Those who play.
  virtual const std::vector<std::shared_ptr<User>>& GetFriends() const = 0;
  /// The device makes its id and its token when they are first asked for, and keeps them.
  virtual std::uint64_t GetUserId() const = 0;
  virtual std::string GetSecurityToken() const = 0;
  /// Empty before a login.
  virtual std::string GetSessionId() const = 0;
  /// Of a support session; otherwise empty.
  virtual std::string GetPrivilegeToken() const = 0;
  /// From the last answer to a login; null where it had none.
  virtual std::shared_ptr<const GenericData> GetData() const = 0;
  /// The unfinished battle that the login told of is over.
  virtual void ClearMatchData() = 0;
  /// Ends with a slash; empty for a game without a backend.
  virtual std::string GetBaseUrl() const = 0;

  /// Makes the request a POST to a path of the backend, with the session and the usual time-outs.
  virtual void SetupHttpRequest(Network::HttpRequest& request, std::string_view path) const = 0;
};

}  // namespace Quarrow::Login
