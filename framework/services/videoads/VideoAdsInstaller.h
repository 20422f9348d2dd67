/*
 * Holds the video SDK's app id and token once per platform and declares the binding of the manager
 * that receives them.
 */
#pragma once

#include "framework/core/dependency/Installer.h"

namespace Quarrow::VideoAds {

class IVideoAdsManager;

class VideoAdsInstaller final : public Dependency::ServiceInstaller {
 public:
  struct SettingsData {
    std::string AppID;
    std::string SecurityToken;
  };
  SettingsData iOSSettings;
  SettingsData AndroidSettings;

  void InstallBindings() override;

 private:
  // Gives back the resolved component with its fields set, not a new object.
  Dependency::Provided<IVideoAdsManager> CreateVideoAdManager();

  BOOST_DESCRIBE_CLASS(VideoAdsInstaller, (ServiceInstaller), (iOSSettings, AndroidSettings), (), ())
};
BOOST_DESCRIBE_STRUCT(VideoAdsInstaller::SettingsData, (), (AppID, SecurityToken))

}  // namespace Quarrow::VideoAds
