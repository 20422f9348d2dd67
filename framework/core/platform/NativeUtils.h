#pragma once

#include <string>
#include <vector>

namespace Quarrow::Utils {

/// What the device knows of other apps. An `appId` is a package name, or the number of the app's store page.
struct INativeUtils {
  virtual ~INativeUtils() = default;
  virtual bool IsInstalled(const std::string& appId) = 0;
  virtual void OpenApp(const std::string& appId) = 0;
  virtual void OpenStore(const std::string& appId) = 0;
  virtual void OpenUrl(const std::string& url) = 0;
  virtual bool UserAllowNotification() = 0;
};

/// Failures of the device count as "not installed", and open nothing.
class AndroidNativeUtils final : public INativeUtils {
 public:
  bool IsInstalled(const std::string& appId) override;
  void OpenApp(const std::string& appId) override;
  void OpenStore(const std::string& appId) override;
  void OpenUrl(const std::string& url) override;
  bool UserAllowNotification() override { return true; }
};

class IosNativeUtils final : public INativeUtils {
 public:
  /// An entry of the menu that the app's icon opens.
  struct ForceTouchShortcutItem {
    std::string Type;
    std::string Title;
    std::string Subtitle;
    std::string IconPath;
  };
  /// Ignored where the device's plugin is missing, as everywhere here.
  void SetForceTouchShortcutItems(const std::vector<ForceTouchShortcutItem>&) {}

  /// Throws, since the device's plugin is missing.
  bool IsInstalled(const std::string& appId) override;
  void OpenApp(const std::string& appId) override { IsInstalled(appId); }
  void OpenStore(const std::string& appId) override;
  void OpenUrl(const std::string& url) override;
  bool UserAllowNotification() override { return true; }
};

class EmptyNativeUtils final : public INativeUtils {
 public:
  bool IsInstalled(const std::string&) override { return false; }
  void OpenApp(const std::string&) override {}
  void OpenStore(const std::string&) override {}
  void OpenUrl(const std::string&) override {}
  bool UserAllowNotification() override { return false; }
};

/// The one for the platform that the client runs on.
namespace NativeUtils {

INativeUtils& Utils();
inline bool IsInstalled(const std::string& appId) {
  return Utils().IsInstalled(appId);
}
inline void OpenApp(const std::string& appId) {
  Utils().OpenApp(appId);
}
inline void OpenStore(const std::string& appId) {
  Utils().OpenStore(appId);
}
inline void OpenUrl(const std::string& url) {
  Utils().OpenUrl(url);
}
inline bool UserAllowNotification() {
  return Utils().UserAllowNotification();
}

}  // namespace NativeUtils

}  // namespace Quarrow::Utils
