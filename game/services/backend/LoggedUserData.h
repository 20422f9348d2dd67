#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace Quarrow::Attributes {
class AttrDic;
}
namespace Quarrow::Login {
class LocalUser;
}

namespace KT::Common::Services {

/// Who has logged in.
struct LoggedUserData {
  using Document = std::shared_ptr<Quarrow::Attributes::AttrDic>;

  LoggedUserData(std::uint64_t userId, std::string sessionId, Document gameData = {}, Document userData = {});
  /// With the "config" and the "user" of a login's answer.
  LoggedUserData(const Quarrow::Login::LocalUser& localUser,
                 const Quarrow::Attributes::AttrDic& rawResponseData);
  /// For a document that is at hand as JSON.
  static Document Parse(std::string json);

  void DisposeLoginAttrData();
  /// Without the session, which is a secret.
  std::string ToString() const { return "UserId=" + std::to_string(UserId); }

  std::uint64_t UserId;
  std::string SessionId;
  /// Null after a login, which reads both as a stream.
  Document GameData;
  Document UserData;
  /// How much the player has paid, as a category.
  std::string UserImportance;
  bool Cheat = false;
  std::string CountryCode;
  std::string ItinerantCountryCode;
};

}  // namespace KT::Common::Services
