#include "framework/core/platform/KeychainItem.h"

#include "engine/core/Errors.h"

namespace Quarrow::IosKeychain {
namespace {

[[noreturn]] void Refuse() {
  throw Engine::NotImplementedError("Keychain is only supported on Ios");
}

}  // namespace

// The prefix that an iPhone puts before groups and services isn't known anywhere else.
KeychainItem::KeychainItem(std::string id, std::string accessGroup, std::string service)
    : Id(std::move(id)),
      AccessGroup(std::move(accessGroup)),
      Service(service.empty() ? AccessGroup : std::move(service)) {}

std::optional<std::string> KeychainItem::GetValue() const {
  Refuse();
}
void KeychainItem::SetValue(const std::string&) {
  Refuse();
}
void KeychainItem::Clear() {
  Refuse();
}

}  // namespace Quarrow::IosKeychain
