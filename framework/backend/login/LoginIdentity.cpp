#include "framework/backend/login/LoginIdentity.h"

#include <charconv>

#include "framework/attributes/AttrValue.h"
#include "framework/attributes/storage/AttrStorages.h"
#include "framework/core/math/RandomUtils.h"
#include "framework/core/text/NumberText.h"

namespace Quarrow::Login {

using namespace Attributes;

std::optional<std::uint64_t> ParseUserId(std::string_view text) {
  text = Utils::NumberText::Trim(text);
  std::uint64_t userId = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), userId);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return userId;
}

std::uint64_t LoginIdentity::GetUserId() {
  if (_userId == 0) _userId = ParseUserId(LoadText(UserIdStorageKey)).value_or(0);
  if (_userId == 0) StoreUserId(Utils::RandomUtils::GenerateUserId(), false);
  return _userId;
}

void LoginIdentity::SetUserId(std::uint64_t userId) {
  StoreUserId(userId, userId != 0);
}

void LoginIdentity::StoreUserId(std::uint64_t userId, bool hasRegistered) {
  _userId = userId;
  SetHasRegistered(hasRegistered);
  Save(UserIdStorageKey, *MakeValue(std::to_string(userId)));
}

bool LoginIdentity::HasRegistered() {
  if (_hasRegistered || !_storage) return _hasRegistered.value_or(false);
  try {
    const auto stored = _storage->Load(UserHasRegisteredStorageKey);
    _hasRegistered = stored && stored->AsValue()->ToBool();
  } catch (const std::exception&) {
    // When in doubt, an id is an account: one that isn't registered may be thrown away.
    SetHasRegistered(_storage->Has(UserIdStorageKey));
  }
  return *_hasRegistered;
}

void LoginIdentity::SetHasRegistered(bool hasRegistered) {
  _hasRegistered = hasRegistered;
  Save(UserHasRegisteredStorageKey, *MakeValue(hasRegistered));
}

const std::string& LoginIdentity::GetSecurityToken() {
  if (_securityToken.empty()) _securityToken = LoadText(SecurityTokenStorageKey);
  if (_securityToken.empty()) SetSecurityToken(Utils::RandomUtils::GenerateSecurityToken());
  return _securityToken;
}

void LoginIdentity::SetSecurityToken(std::string token) {
  _securityToken = std::move(token);
  if (!_securityToken.empty()) {
    Save(SecurityTokenStorageKey, *MakeValue(_securityToken));
  } else if (_storage) {
    _storage->Remove(SecurityTokenStorageKey);
  }
}

void LoginIdentity::ClearUser() {
  _userId = 0;
  _hasRegistered = false;
  if (!_storage) return;
  _storage->Remove(UserIdStorageKey);
  _storage->Remove(UserHasRegisteredStorageKey);
}

std::string LoginIdentity::LoadText(const char* key) const {
  try {
    const auto stored = _storage ? _storage->Load(key) : nullptr;
    return Attr::IsNullOrEmpty(stored) || !stored->IsValue() ? "" : stored->ToString();
  } catch (const std::exception&) {
    return {};
  }
}

void LoginIdentity::Save(const char* key, const Attr& value) const {
  if (_storage) _storage->Save(key, value);
}

}  // namespace Quarrow::Login
