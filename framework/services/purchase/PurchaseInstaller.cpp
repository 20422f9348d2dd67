#include "framework/services/purchase/PurchaseInstaller.h"

#include "framework/backend/http/IHttpClient.h"
#include "framework/backend/login/ILoginData.h"
#include "framework/core/platform/NativeCallsHandler.h"
#include "framework/services/purchase/QuarrowPurchaseStore.h"
#include "framework/sync/ICommandQueue.h"

namespace Quarrow::Purchase {

ENGINE_REGISTER([] { Engine::Register<PurchaseInstaller>("Quarrow.Purchase.PurchaseInstaller"); });

void PurchaseInstaller::InstallBindings() {
  Rebind<IGamePurchaseStore>(GetContainer())
      .ToMethod<QuarrowPurchaseStore>({this, &PurchaseInstaller::CreateStore},
                                      {this, &PurchaseInstaller::SetupStore});
}

Dependency::Provided<QuarrowPurchaseStore> PurchaseInstaller::CreateStore() {
  return Engine::Make<QuarrowPurchaseStore>(
      *Engine::Require(Resolve<Utils::NativeCallsHandler>(GetContainer())));
}

void PurchaseInstaller::SetupStore(QuarrowPurchaseStore& store) {
  auto& container = GetContainer();
  store.HttpClient = Resolve<Network::IHttpClient>(container);
  store.CommandQueue = Resolve<ServerSync::ICommandQueue>(container);
  store.SetLoginData(Resolve<Login::ILoginData>(container));
  if (auto* tracker = Resolve<ServerEvents::IEventTracker>(container))
    store.TrackEvent = {tracker, &ServerEvents::IEventTracker::TrackSystemEvent};
}

}  // namespace Quarrow::Purchase
