/*
 * Binds one video manager, a component of the engine, under its own class, as IVideoAdsManager and
 * as IDisposable. CreateVideoAdManager fills in what that component needs before it is handed out;
 * enabling it is left to whoever uses it.
 */
#include "framework/services/videoads/VideoAdsInstaller.h"

#include "engine/platform/Platform.h"
#include "framework/backend/login/ILoginData.h"
#include "framework/core/dependency/EngineComponentBinding.h"
#include "framework/services/videoads/QuarrowVideoAdsManager.h"

namespace Quarrow::VideoAds {

ENGINE_REGISTER([] { Engine::Register<VideoAdsInstaller>("Quarrow.VideoAds.VideoAdsInstaller"); });

void VideoAdsInstaller::InstallBindings() {
  auto& container = GetContainer();
  BindEngineComponent<QuarrowVideoAdsManager>(container);
  Bind<IVideoAdsManager>(container).ToMethod({this, &VideoAdsInstaller::CreateVideoAdManager});
  // Looks up the manager bound above, so disposing of it disables the ads.
  Bind<IDisposable>(container).ToLookup<IVideoAdsManager>();
}

Dependency::Provided<IVideoAdsManager> VideoAdsInstaller::CreateVideoAdManager() {
  auto* manager = Resolve<QuarrowVideoAdsManager>(GetContainer());
  // Any platform but iOS takes the Android settings.
  const SettingsData& settings =
      Engine::GetPlatform() == Engine::Platform::Ios ? iOSSettings : AndroidSettings;
  manager->LoginData = Resolve<Login::ILoginData>(GetContainer());
  manager->AppId = settings.AppID;
  manager->SecurityToken = settings.SecurityToken;
  return manager;
}

}  // namespace Quarrow::VideoAds
