#pragma once

#include "engine/resources/Resource.h"
#include "framework/core/dependency/DependencyContainer.h"

namespace Quarrow::Dependency {

/// An installer that is configured in a settings file. The class lists its settings and registers its name.
class Installer : public Engine::Resource, public InstallerBase {
 public:
  explicit Installer(ModuleType type = ModuleType::Game) : InstallerBase(type) {}
  bool IsGlobal() const override { return _isGlobal; }
  /// Whether its file is named as its class.
  bool IsDefault() const { return GetName() == Engine::GetTypeName(*this); }

 protected:
  bool _isGlobal = false;
  BOOST_DESCRIBE_CLASS(Installer, (), (), (_isGlobal), ())
};

/// Base of the framework's module installers.
class ServiceInstaller : public Installer {
 public:
  ServiceInstaller() : Installer(ModuleType::Service) {}
  BOOST_DESCRIBE_CLASS(ServiceInstaller, (Installer), (), (), ())
};

/// An installer that another one makes, configures and installs.
class SubInstaller : public InstallerBase, public Engine::Watched {
 public:
  explicit SubInstaller(ModuleType type = ModuleType::Game) : InstallerBase(type) {}
  bool IsGlobal() const override { return true; }
};

using InstallerList = std::vector<std::shared_ptr<Installer>>;

/// The installers that every start of the client installs, before those of any scene.
class GlobalDependencyConfigurer final : public Installer {
 public:
  static constexpr const char* ResourcePath = "Installers/GlobalDependencyConfigurer";

  GlobalDependencyConfigurer() : Installer(ModuleType::Configurer) { _isGlobal = true; }
  /// Null when the file is missing.
  static std::shared_ptr<GlobalDependencyConfigurer> Load();
  /// Installs, in their order, those that are marked as global.
  void InstallBindings() override;

 private:
  InstallerList _installers;
  BOOST_DESCRIBE_CLASS(GlobalDependencyConfigurer, (Installer), (), (), (_installers))
};

}  // namespace Quarrow::Dependency
