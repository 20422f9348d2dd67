#include "game/boot/FrameworkServices.h"

#include "framework/attributes/storage/AttrStorages.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/backend/quality/QuarrowQualityStats.h"
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/core/dependency/Installer.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/core/platform/NativeCallsHandler.h"
#include "framework/core/platform/PathsManager.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "framework/purchase/IGamePurchaseStore.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/services/crash/IBreadcrumbManager.h"
#include "framework/services/crash/ICrashReporter.h"
#include "framework/services/marketing/MarketingAttributionManager.h"
#include "framework/services/support/IHelpshift.h"
#include "framework/social/alliances/AlliancesManager.h"
#include "framework/social/facebook/IFacebook.h"
#include "framework/sync/CommandReceiver.h"
#include "framework/sync/ICommandQueue.h"
#include "framework/sync/IMessageCenter.h"
#include "framework/tracking/IEventTracker.h"
#include "game/utils/Service.h"

namespace KT::Common::Services {
namespace {

/// Hands the container to the registry, when the first scene wakes.
class GameInstaller final : public Quarrow::Dependency::Installer {
 public:
  void InstallBindings() override { _container.Reset(&GetContainer()); }

 private:
  Provided<Quarrow::Dependency::DependencyContainer> _container;

  BOOST_DESCRIBE_CLASS(GameInstaller, (Installer), (), (), ())
};

ENGINE_REGISTER([] { Engine::Register<GameInstaller>("GameInstaller"); });

}  // namespace

template <class T>
void FrameworkServices::Provide(T* service) {
  _provided.push_back(std::make_shared<Provided<T>>(service));
}

FrameworkServices::FrameworkServices(Quarrow::Dependency::DependencyContainer& container) {
  using namespace Quarrow;
  using Dependency::Resolve;
  Quarrow::Utils::PathsManager::Init();
  Provide(Resolve<Quarrow::Utils::EngineUpdateRunner>(container));
  Provide(Resolve<Hardware::IDeviceInfo>(container));
  Provide(Resolve<Attributes::IAttrStorage>(container, "persistent"));
  Provide(Resolve<AppEvents::IAppEvents>(container));
  Provide(Resolve<Network::IHttpClient>(container));
  Provide(Resolve<ServerSync::ICommandQueue>(container));
  Provide(Resolve<ServerSync::CommandReceiver>(container));
  Provide(Resolve<ServerEvents::IEventTracker>(container));
  Provide(Resolve<ServerMessaging::IMessageCenter>(container));
  Provide(Resolve<Crash::IBreadcrumbManager>(container));
  Provide(Resolve<Crash::ICrashReporter>(container));
  Provide(Resolve<Purchase::IGamePurchaseStore>(container));
  Provide(Resolve<Quarrow::Utils::NativeCallsHandler>(container));
  Provide(Resolve<Connection::ConnectionManager>(container));
  Provide(Resolve<Marketing::IMarketingAttributionManager>(container));
  Provide(Resolve<QualityStats::QuarrowQualityStats>(container));
  Provide(Resolve<Quarrow::Social::AlliancesManager>(container));
  Provide(Resolve<Quarrow::Social::IFacebook>(container));
  Provide(Resolve<Helpshift::IHelpshift>(container));
}

}  // namespace KT::Common::Services
