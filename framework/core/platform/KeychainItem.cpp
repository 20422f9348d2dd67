/*
 * Stores, reads and clears one text in the keychain through the iOS plugin. The constructor
 * settles the full names of group and service, and each later call sends them along with the id.
 * Status codes from the plugin become exceptions, except where an entry is merely absent.
 */
#include "framework/core/platform/KeychainItem.h"

#include "framework/core/platform/IosPlugin.h"

namespace Quarrow::IosKeychain {
namespace {

constexpr char kSeparator = '.';
constexpr int kItemNotFound = -25300;

Engine::PlatformValue CallKeychain(std::string_view function, const Engine::PlatformArguments& arguments) {
  return Base::IosPlugin::Call(function, arguments, "Keychain is only supported on Ios");
}

/// The record by which the plugin knows an item.
std::vector<std::string> GetBridgeItem(const KeychainItem& item) {
  return {item.Id, item.Service, item.AccessGroup};
}

}  // namespace

// Members are initialised in the order of their declaration, so `AccessGroup` is ready when
// `Service` falls back on it. With the seed id "AB12", the group "shared" becomes "AB12.shared".
KeychainItem::KeychainItem(std::string id, const std::string& accessGroup, const std::string& service)
    : Id(std::move(id)),
      AccessGroup(accessGroup.empty() ? GetDefaultAccessGroup() : GetSeedId() + kSeparator + accessGroup),
      Service(service.empty() ? AccessGroup : GetSeedId() + kSeparator + service) {}

std::string KeychainItem::GetDefaultAccessGroup() {
  return Engine::As<std::string>(CallKeychain("QWEngineKeychainGetDefaultAccessGroup", {}));
}

const std::string& KeychainItem::GetSeedId() {
  // The plugin is asked once and the answer kept. If that call throws, nothing is kept and the
  // next call tries again.
  static const std::string seedId = [] {
    const std::string group = GetDefaultAccessGroup();
    // "AB12.game" gives "AB12"; a group without a "." is taken whole.
    return group.substr(0, group.find(kSeparator));
  }();
  return seedId;
}

std::optional<std::string> KeychainItem::GetValue() const {
  const Engine::PlatformValue value = CallKeychain("QWEngineKeychainGet", {GetBridgeItem(*this)});
  // Any answer other than a string counts as no entry.
  if (const auto* text = std::get_if<std::string>(&value)) return *text;
  return std::nullopt;
}

void KeychainItem::SetValue(const std::string& value) {
  const int status = Engine::As<int>(CallKeychain("QWEngineKeychainSet", {GetBridgeItem(*this), value}));
  if (status != 0) throw KeychainItemException(status);
}

void KeychainItem::Clear() {
  const int status = Engine::As<int>(CallKeychain("QWEngineKeychainClear", {GetBridgeItem(*this)}));
  // Clearing an entry that isn't there succeeds, so callers needn't check first.
  if (status != 0 && status != kItemNotFound) throw KeychainItemException(status);
}

}  // namespace Quarrow::IosKeychain
