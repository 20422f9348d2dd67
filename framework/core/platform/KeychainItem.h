#pragma once

#include <optional>
#include <stdexcept>
#include <string>

namespace Quarrow::IosKeychain {

class KeychainItemException : public std::runtime_error {
 public:
  explicit KeychainItemException(int status)
      : std::runtime_error("Keychain returned error " + std::to_string(status)) {}
};

/// A text in the keychain of an iPhone. Other devices have none: there, everything here throws.
class KeychainItem final {
 public:
  /// Without an access group it is the app's own; without a service, that is named as the group.
  KeychainItem(std::string id, const std::string& accessGroup, const std::string& service);

  static std::string GetDefaultAccessGroup();
  /// What stands before the first "." of the default access group.
  static const std::string& GetSeedId();

  const std::string Id;
  const std::string AccessGroup;
  const std::string Service;

  /// No value where the keychain has no such entry.
  std::optional<std::string> GetValue() const;
  void SetValue(const std::string& value);
  void Clear();
};

}  // namespace Quarrow::IosKeychain
