#pragma once

#include <memory>
#include <string>

#include "framework/backend/login/User.h"

namespace Quarrow::Attributes {
class Attr;
class AttrDic;
}  // namespace Quarrow::Attributes
namespace Quarrow::Hardware {
struct IDeviceInfo;
}
namespace Quarrow::Network {
class HttpResponse;
}

/// The words in which the login and the backend talk.
namespace Quarrow::Login::LoginProtocol {

/// The backend's own statuses. Those below 300 are no errors to an HTTP client.
enum Status : int {
  LooseToLinked = 264,
  LinkedToLoose = 265,
  AlreadyLinked = 266,
  LinkedToLinked = 267,
  ForcedUpgrade = 285,
  InvalidSecurityToken = 480,
  InvalidSession = 482,
  InvalidLinkData = 483,
  InvalidProviderToken = 484,
  InvalidPrivilegeToken = 486,
  MaintenanceMode = 503,
};

inline constexpr const char* kSecurityToken = "security_token";
inline constexpr const char* kSessionId = "session_id";
inline constexpr const char* kProviderType = "provider_type";
/// The provider under which the backend's own ids are written.
inline constexpr const char* kBackendProvider = "qw";

inline constexpr const char* kNotSupported = "Not supported";
inline constexpr const char* kUpgradeNeeded = "The game needs to be upgraded.";

/// What a login tells of the device. `language` is that of the game's texts; an empty `privilegeToken` is
/// left out.
std::shared_ptr<Attributes::AttrDic> DescribeDevice(const Hardware::IDeviceInfo& device,
                                                    const std::string& language,
                                                    const std::string& privilegeToken);
/// For each provider the list of its ids. An account without a provider is a user of the backend.
std::shared_ptr<Attributes::AttrDic> GroupByProvider(const std::vector<UserMapping>& accounts);

/// Null for an empty body. Throws for one that is no JSON.
std::shared_ptr<Attributes::Attr> ReadBody(const Network::HttpResponse& response);
/// Null for an unreadable body too.
std::shared_ptr<Attributes::Attr> TryReadBody(const Network::HttpResponse& response);

// These read "login_data", and give null where it names no user.
std::shared_ptr<User> LoadUser(const Attributes::Attr& data);
std::shared_ptr<LocalUser> LoadLocalUser(const Attributes::Attr& data);

}  // namespace Quarrow::Login::LoginProtocol
