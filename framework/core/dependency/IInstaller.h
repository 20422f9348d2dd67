#pragma once

#include "engine/core/Errors.h"

namespace Quarrow::Dependency {

class DependencyContainer;

enum class ModuleType : int { Configurer = 0, Service = 1, Game = 2 };

/// Registers the services of one module in a container.
class IInstaller {
 public:
  virtual ~IInstaller() = default;
  /// Whether the global list installs it.
  virtual bool IsGlobal() const = 0;
  virtual ModuleType GetType() const = 0;
  /// Comes just before `InstallBindings`.
  virtual void SetContainer(DependencyContainer* container) = 0;
  virtual void InstallBindings() = 0;
};

/// What every installer keeps.
class InstallerBase : public IInstaller {
 public:
  explicit InstallerBase(ModuleType type) : _type(type) {}
  ModuleType GetType() const override { return _type; }
  void SetContainer(DependencyContainer* container) override { _container = container; }

 protected:
  DependencyContainer& GetContainer() const { return *Engine::Require(_container); }

 private:
  ModuleType _type;
  DependencyContainer* _container = nullptr;
};

/// A service with work to do at start-up: called once for each binding of it.
struct IInitializable {
  virtual ~IInitializable() = default;
  virtual void Initialize() = 0;
};

}  // namespace Quarrow::Dependency
