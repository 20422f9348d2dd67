#include "framework/backend/login/LoginInstaller.h"

#include "framework/attributes/storage/StorageInstaller.h"
#include "framework/backend/login/EmptyLogin.h"
#include "framework/backend/login/QuarrowLogin.h"
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/core/platform/BackendEnvironment.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/services/locale/ILocalizationManager.h"

namespace Quarrow::Login {

using namespace Dependency;
using Base::IBackendEnvironment;
using ServerEvents::IEventTracker;
using LoginConfig = QuarrowLogin::LoginConfig;

void LoginInstaller::InstallBindings() {
  auto& container = GetContainer();
  if (Settings.UseEmpty) {
    Rebind<ILogin>(container).ToSingle<EmptyLogin>();
  } else {
    const auto createConfig = [this] {
      const auto* environment = Resolve<IBackendEnvironment>(GetContainer());
      return std::make_shared<LoginConfig>(
          LoginConfig{.BaseUrl = Engine::Require(environment)->GetUrl(),
                      .SecurityTokenErrors = static_cast<int>(Settings.MaxSecurityTokenErrorRetries),
                      .ConnectivityErrors = static_cast<int>(Settings.MaxConnectivityErrorRetries),
                      .EnableOnLinkConfirm = Settings.EnableLinkConfirmRetries});
    };
    Rebind<LoginConfig>(container).ToMethod({this, createConfig});
    Rebind<ILogin>(container).ToMethod<QuarrowLogin>({this, &LoginInstaller::CreateLogin},
                                                     {this, &LoginInstaller::SetupLogin});
  }
  Rebind<ILoginData>(container).ToLookup<ILogin>();
  Bind<IDisposable>(container).ToLookup<ILogin>();
}

Provided<QuarrowLogin> LoginInstaller::CreateLogin() {
  auto& container = GetContainer();
  auto login = Engine::Make<QuarrowLogin>(*Engine::Require(Resolve<Network::IHttpClient>(container)),
                                          *Engine::Require(Resolve<LoginConfig>(container)));
  // Not left to the set-up: another service's set-up may come first and ask for the user's id, and a login
  // without its storage would then make a new one.
  login->SetStorage(
      Resolve<Attributes::IAttrStorage>(container, Attributes::StorageInstaller::PersistentTag));
  return login;
}

void LoginInstaller::SetupLogin(QuarrowLogin& login) {
  auto& container = GetContainer();
  login.SetDeviceInfo(Resolve<Hardware::IDeviceInfo>(container));
  login.SetAppEvents(Resolve<AppEvents::IAppEvents>(container));
  if (auto* tracker = Resolve<IEventTracker>(container))
    login.SetTrackEvent({tracker, &IEventTracker::TrackSystemEvent});
  login.SetLocalization(Resolve<Locale::ILocalizationManager>(container));

  login.SetTimeout(Settings.Timeout);
  login.SetActivityTimeout(Settings.ActivityTimeout);
  login.GetUsers().SetAutoUpdateFriends(Settings.AutoupdateFriends);
  login.GetUsers().SetAutoUpdateFriendsPhotosSize(Settings.AutoupdateFriendsPhotoSize);
  login.GetUsers().SetUserMappingsBlock(Settings.UserMappingsBlock);
  if (!Settings.PrivilegeToken.empty()) {
    login.SetPrivilegeToken(Settings.PrivilegeToken);
    login.SetImpersonatedUserId(Settings.ImpersonatedUserId);
  }

  if (const auto* backend = Resolve<IBackendEnvironment>(container)) {
    std::vector<std::string> urls;
    for (const Base::Environment& environment : backend->GetEnvironments()) urls.push_back(environment.Url);
    login.SetEnvironmentUrls(std::move(urls));
  }
  for (ILink* link : container.ResolveList<ILink>()) login.AddLink(*link, LinkMode::Auto);
}

}  // namespace Quarrow::Login
