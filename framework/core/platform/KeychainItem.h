#pragma once

#include <optional>
#include <string>

namespace Quarrow::IosKeychain {

/// A text in the keychain of an iPhone. Other devices have none: there, reading and writing throw.
class KeychainItem final {
 public:
  /// Without an access group it is the app's own; the service is then named as the group.
  KeychainItem(std::string id, std::string accessGroup, std::string service);

  const std::string Id;
  const std::string AccessGroup;
  const std::string Service;

  std::optional<std::string> GetValue() const;
  void SetValue(const std::string& value);
  void Clear();
};

}  // namespace Quarrow::IosKeychain
