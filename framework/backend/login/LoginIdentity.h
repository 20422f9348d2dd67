#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace Quarrow::Attributes {
class Attr;
class IAttrStorage;
}  // namespace Quarrow::Attributes

namespace Quarrow::Login {

/// Nothing for a text that is no unsigned decimal of 64 bits.
std::optional<std::uint64_t> ParseUserId(std::string_view text);

/// The id and the token by which the backend knows this device. Whoever loses them loses the account. The
/// device makes both when they are first asked for, and keeps them in its storage; without one they last for
/// the run.
class LoginIdentity {
 public:
  static constexpr const char* SecurityTokenStorageKey = "QuarrowLoginClientToken";
  static constexpr const char* UserIdStorageKey = "QuarrowLoginUserId";
  static constexpr const char* UserHasRegisteredStorageKey = "QuarrowLoginHasRegistered";

  Attributes::IAttrStorage* GetStorage() const { return _storage; }
  void SetStorage(Attributes::IAttrStorage* storage) { _storage = storage; }

  std::uint64_t GetUserId();
  /// Any id but 0 counts as registered.
  void SetUserId(std::uint64_t userId);
  /// Whether the backend has ever accepted the id.
  bool HasRegistered();
  void SetHasRegistered(bool hasRegistered);
  const std::string& GetSecurityToken();
  /// An empty one removes the stored token.
  void SetSecurityToken(std::string token);
  /// Forgets the id; the token stays.
  void ClearUser();

 private:
  /// Empty for a key that is missing or damaged, or that holds no plain value.
  std::string LoadText(const char* key) const;
  void Save(const char* key, const Attributes::Attr& value) const;
  void StoreUserId(std::uint64_t userId, bool hasRegistered);

  Attributes::IAttrStorage* _storage = nullptr;
  /// 0 until it is loaded.
  std::uint64_t _userId = 0;
  std::optional<bool> _hasRegistered;
  std::string _securityToken;
};

}  // namespace Quarrow::Login
