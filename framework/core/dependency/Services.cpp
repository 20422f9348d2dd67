#include "framework/core/dependency/Services.h"

#include "engine/scene/World.h"
#include "framework/core/Log.h"

namespace Quarrow::Dependency {

ENGINE_REGISTER([] {
  Engine::Register<Services>("Quarrow.Dependency.Services");
  Engine::Register<DependencyConfigurer>("Quarrow.Dependency.DependencyConfigurer");
});

namespace {

/// Tells the container where it is in the start-up, for the time of a call.
class Phase {
 public:
  Phase(DependencyContainer& container, DependencyContainer::InstallationPhase phase)
      : _container(container) {
    _container.OnPhaseStart(phase);
  }
  ~Phase() { _container.OnPhaseEnd(); }

 private:
  DependencyContainer& _container;
};
using InstallationPhase = DependencyContainer::InstallationPhase;

/// Keeps a disposed container to the end of the frame: one of its own services may have asked for its end.
class DisposedContainer : public Engine::Component {
 public:
  std::unique_ptr<DependencyContainer> Container;
  std::unique_ptr<InitializableManager> Initializables;
};

}  // namespace

void InitializableManager::Initialize() {
  std::vector<std::pair<IInitializable*, int>> counts;
  for (IInitializable* each : _container.ResolveList<IInitializable>()) {
    if (!each) continue;
    const auto known =
        std::find_if(counts.begin(), counts.end(), [each](const auto& c) { return c.first == each; });
    if (known == counts.end()) {
      counts.emplace_back(each, 1);
    } else {
      known->second++;
    }
  }
  for (const auto& [each, count] : counts) {
    for (int done = _initialized[each]; done < count && !_isStopped; done++) each->Initialize();
    _initialized[each] = count;
  }
}

void Services::Install(std::shared_ptr<IInstaller> installer) {
  CheckInitialization();
  const Phase phase(*_container, InstallationPhase::Install);
  _container->Install(std::move(installer));
}

void Services::Install(const InstallerList& installers) {
  CheckInitialization();
  const Phase phase(*_container, InstallationPhase::Install);
  for (const auto& installer : installers) _container->Install(installer);
}

void Services::Initialize() {
  CheckInitialization();
  const Phase phase(*_container, InstallationPhase::Initialization);
  _initializables->Initialize();
}

void Services::CheckInitialization() {
  if (!_requiresGlobalInstall) return;
  Dispose();
  InstallGlobalDependencies();
}

void Services::InstallGlobalDependencies() {
  _container = std::make_unique<DependencyContainer>();
  _initializables = std::make_unique<InitializableManager>(*_container);
  const Phase phase(*_container, InstallationPhase::Global);
  Bind<Engine::SceneObject>(*_container).ToInstance(GetObject());
  Bind<Engine::Transform>(*_container).ToGetter<Engine::SceneObject>([](Engine::SceneObject& object) {
    return &object.GetTransform();
  });
  if (const auto configurer = GlobalDependencyConfigurer::Load()) {
    _container->Install(configurer);
  } else {
    LOG_E("GlobalDependencyConfigurer asset not found");
  }
  _requiresGlobalInstall = false;
}

void Services::Dispose() {
  _requiresGlobalInstall = true;
  if (!_container) return;
  _container->Dispose();
  _initializables->Stop();
  // Destroyed first, the services are freed before the components that they use.
  Engine::SceneObject* remains = Engine::Create("Disposed", GetObject());
  auto* disposed = remains->Add<DisposedContainer>();
  disposed->Container = std::move(_container);
  disposed->Initializables = std::move(_initializables);
  Engine::Destroy(remains);
  for (Engine::Component* component : GetObject()->GetComponents()) {
    if (component != this) Engine::Destroy(component);
  }
  for (Engine::SceneObject* child : GetObject()->GetChildren()) Engine::Destroy(child);
}

void Services::SingletonStarted() {
  Engine::World::Get().GetScenes().OnLoaded.Add({this, &Services::OnSceneLoaded});
  Initialize();
}

void Services::OnSceneLoaded(Engine::Scene&, Engine::SceneMode) {
  if (!_requiresGlobalInstall) Initialize();
}

void DependencyConfigurer::OnWake() {
  if (Services* services = Services::GetInstance()) services->Install(_installers);
}

void DependencyConfigurer::OnStart() {
  if (Services* services = Services::GetInstance()) services->Initialize();
}

}  // namespace Quarrow::Dependency
