#include "framework/core/dependency/BaseInstaller.h"

#include "framework/core/dependency/EngineComponentBinding.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"

namespace Quarrow::Base {

ENGINE_REGISTER([] { Engine::Register<BaseInstaller>("Quarrow.Base.BaseInstaller"); });

void BaseInstaller::InstallBindings() {
  auto& container = GetContainer();
  Bind<Dependency::IInitializable>(container).ToInstance(this);
  RebindEngineComponent<Utils::EngineUpdateRunner>(container);
  Rebind<Utils::ICoroutineRunner>(container).ToLookup<Utils::EngineUpdateRunner>();
  Rebind<Utils::IUpdateScheduler>(container).ToLookup<Utils::EngineUpdateRunner>();
  Bind<Utils::NativeCallsHandler>(container).ToMethod({this, &BaseInstaller::CreateNativeCallsHandler});
}

Dependency::Provided<Utils::NativeCallsHandler> BaseInstaller::CreateNativeCallsHandler() {
  // Under the services object, it survives scene loads with it.
  auto* services = Resolve<Engine::SceneObject>(GetContainer());
  return Engine::Create(Utils::NativeCallsHandler::ObjectName, services)->Add<Utils::NativeCallsHandler>();
}

void BaseInstaller::Initialize() {
  auto* scheduler = Resolve<Utils::IUpdateScheduler>(GetContainer());
  Utils::UpdateSchedulerExtension::Add(*Engine::Require(scheduler),
                                       GetContainer().ResolveList<Utils::IUpdateable>());
}

}  // namespace Quarrow::Base
