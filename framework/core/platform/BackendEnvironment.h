#pragma once

#include <boost/describe.hpp>
#include <optional>
#include <string>
#include <vector>

#include "framework/core/collections/OrderedMap.h"
#include "framework/core/dependency/Installer.h"

namespace Quarrow::Base {

enum class EnvironmentType : int { Production = 0, PreProduction = 1, QA = 2, Development = 3 };
BOOST_DESCRIBE_ENUM(EnvironmentType, Production, PreProduction, QA, Development)

/// A backend that the client can talk to.
struct Environment {
  std::string Name;
  /// The base of every request.
  std::string Url;
  EnvironmentType Type = EnvironmentType::Production;
  friend bool operator==(const Environment&, const Environment&) = default;
};
BOOST_DESCRIBE_STRUCT(Environment, (), (Name, Url, Type))

/// Says which environment counts.
struct IBackendEnvironmentStorage {
  virtual ~IBackendEnvironmentStorage() = default;
  virtual std::string GetDefault() const = 0;
  /// What a developer chose; empty without a choice.
  virtual std::string GetSelected() const = 0;
  virtual void SetSelected(const std::string& name) = 0;
};

struct IBackendEnvironment {
  virtual ~IBackendEnvironment() = default;
  virtual const std::vector<Environment>& GetEnvironments() const = 0;
  virtual IBackendEnvironmentStorage& GetStorage() const = 0;
  /// Of the present environment. An unknown name gives an empty address.
  virtual std::string GetUrl() const = 0;
  virtual std::string GetUrl(const std::string& name) const = 0;
  /// The address that the settings force; else the selected one of the list, else the default one, else none.
  virtual Environment GetEnvironment() const = 0;
  virtual std::optional<Environment> GetEnvironment(const std::string& name) const = 0;
};

class BackendEnvironment final : public IBackendEnvironment {
 public:
  /// Names are unique. The storage must outlive this.
  BackendEnvironment(std::vector<Environment> environments, IBackendEnvironmentStorage& storage);

  const std::vector<Environment>& GetEnvironments() const override { return _environments; }
  IBackendEnvironmentStorage& GetStorage() const override { return _storage; }
  std::string GetUrl() const override { return GetEnvironment().Url; }
  std::string GetUrl(const std::string& name) const override;
  Environment GetEnvironment() const override;
  std::optional<Environment> GetEnvironment(const std::string& name) const override;

 private:
  std::vector<Environment> _environments;
  IBackendEnvironmentStorage& _storage;
};

/// Debug builds use the default environment, others that of production. Nothing can be selected.
class DefaultBackendEnvironmentStorage : public IBackendEnvironmentStorage {
 public:
  DefaultBackendEnvironmentStorage(std::string productionEnvironment, std::string defaultEnvironment)
      : _default(std::move(defaultEnvironment)), _production(std::move(productionEnvironment)) {}
  std::string GetDefault() const override;
  std::string GetSelected() const override { return {}; }
  void SetSelected(const std::string&) override {}

 private:
  std::string _default;
  std::string _production;
};

/// Remembers in debug builds what a developer selected.
class PersistentBackendEnvironmentStorage final : public DefaultBackendEnvironmentStorage {
 public:
  static constexpr const char* SelectedBackendEnvPrefsKey = "vantor_selected_backend_environment";
  using DefaultBackendEnvironmentStorage::DefaultBackendEnvironmentStorage;
  std::string GetSelected() const override;
  void SetSelected(const std::string& name) override;
};

/// The shipped file "Environment" may force one address over everything else.
class EnvironmentSettings final : public Engine::Resource {
 public:
  static constexpr const char* FileName = "Environment";
  static EnvironmentSettings& GetInstance();

  const std::string& GetEnvironmentUrl() const { return _environmentUrl; }
  void SetEnvironmentUrl(std::string url) { _environmentUrl = std::move(url); }

 private:
  std::string _environmentUrl;
  BOOST_DESCRIBE_CLASS(EnvironmentSettings, (), (), (), (_environmentUrl))
};

class BackendEnvironmentsInstaller final : public Dependency::ServiceInstaller {
 public:
  static constexpr const char* DefaultDevelopmentName = "Development";
  static constexpr const char* DefaultProductionName = "Production";

  struct SettingsData {
    /// Lets a developer's selection outlast the run.
    bool PersistsSelection = false;
    /// Where the default environments are; a list of one's own names its addresses itself.
    std::string Host = "localhost";
    std::vector<Environment> Environments;
  };
  struct DefaultEnvironmentsData {
    std::string IosProductionEnvironment = DefaultProductionName;
    std::string AndroidProductionEnvironment = DefaultProductionName;
    std::string CommonProductionEnvironment = DefaultDevelopmentName;
    std::string DefaultEnvironment = DefaultDevelopmentName;
    const std::string& GetCurrentProductionEnvironment() const;
  };

  void InstallBindings() override;

  SettingsData Settings;
  DefaultEnvironmentsData Defaults;

 private:
  template <class Storage>
  Dependency::Provided<IBackendEnvironmentStorage> CreateStorage();
  Dependency::Provided<BackendEnvironment> CreateEnvironments();

  BOOST_DESCRIBE_CLASS(BackendEnvironmentsInstaller, (ServiceInstaller), (Settings, Defaults), (), ())
};
BOOST_DESCRIBE_STRUCT(BackendEnvironmentsInstaller::SettingsData, (), (PersistsSelection, Host, Environments))
BOOST_DESCRIBE_STRUCT(BackendEnvironmentsInstaller::DefaultEnvironmentsData, (),
                      (IosProductionEnvironment, AndroidProductionEnvironment, CommonProductionEnvironment,
                       DefaultEnvironment))

}  // namespace Quarrow::Base
