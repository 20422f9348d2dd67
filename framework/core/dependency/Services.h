#pragma once

#include "engine/scene/Scenes.h"
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/core/dependency/Installer.h"
#include "framework/core/scene/SceneBehaviourSingleton.h"

namespace Quarrow::Dependency {

/// Calls `Initialize` once for each binding of an `IInitializable`, however often it runs.
class InitializableManager {
 public:
  explicit InitializableManager(DependencyContainer& container) : _container(container) {}
  void Initialize();
  /// Ends a pass that is under way: its services have been disposed.
  void Stop() { _isStopped = true; }

 private:
  DependencyContainer& _container;
  std::unordered_map<IInitializable*, int> _initialized;
  bool _isStopped = false;
};

/// The object on which the services of the client live, from the first scene to the end.
///
/// When it first appears it installs the global installers; each scene's `DependencyConfigurer` adds its own.
/// New services are initialized on the first frame and after each scene load.
class Services final : public Utils::SceneBehaviourSingleton<Services> {
 public:
  template <class T>
  T* Resolve(const std::optional<std::string>& tag = {}, T* def = nullptr) {
    return DependencyContainerExtensions::Resolve<T>(GetContainer(), tag, def);
  }
  template <class T>
  std::vector<T*> ResolveList(const std::optional<std::string>& tag = {}) {
    return GetContainer().ResolveList<T>(tag);
  }
  DependencyContainer& GetContainer() const { return *Engine::Require(_container); }

  void Install(std::shared_ptr<IInstaller> installer);
  void Install(const InstallerList& installers);
  void Initialize();

  /// Makes the next `Install` or `Initialize` start over with a new container.
  void Clear() { _requiresGlobalInstall = true; }
  void CheckInitialization();
  /// Disposes the services and removes everything else from the services object. The program does so at its
  /// end; used again, the services start over.
  void Dispose();

 private:
  void SingletonAwakened() override { CheckInitialization(); }
  void SingletonStarted() override;
  void OnSceneLoaded(Engine::Scene& scene, Engine::SceneMode mode);
  void InstallGlobalDependencies();

  std::unique_ptr<DependencyContainer> _container;
  std::unique_ptr<InitializableManager> _initializables;
  bool _requiresGlobalInstall = true;

  BOOST_DESCRIBE_CLASS(Services, (SingletonBehaviour), (), (), ())
};

/// Installs what a scene needs, as the scene begins.
class DependencyConfigurer final : public Engine::Component {
 private:
  void OnWake() override;
  void OnStart() override;

  InstallerList _installers;
  BOOST_DESCRIBE_CLASS(DependencyConfigurer, (), (), (), (_installers))
};

}  // namespace Quarrow::Dependency
