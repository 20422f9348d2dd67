#pragma once

#include "framework/core/dependency/Installer.h"
#include "framework/realtime/lockstep/LockstepNetworkClient.h"
#include "framework/realtime/lockstep/LockstepNetworkServer.h"
#include "framework/realtime/lockstep/LockstepReplay.h"

/// Puts a lockstep client, its connection, its recorder and the host of a match into the container, all on
/// the same lengths. Each is made when it is first asked for.
class LockstepInstaller final : public Quarrow::Dependency::ServiceInstaller {
 public:
  using LockstepConfig = Quarrow::Lockstep::LockstepConfig;
  using LockstepClientConfig = Quarrow::Lockstep::LockstepClientConfig;
  using LockstepServerConfig = Quarrow::Lockstep::LockstepServerConfig;

  /// What is left out has its defaults.
  struct SettingsData {
    std::shared_ptr<LockstepConfig> Config;
    std::shared_ptr<LockstepServerConfig> ServerConfig;
    std::shared_ptr<LockstepClientConfig> ClientConfig;
    /// The host plays along with the container's lockstep client.
    bool RunLocalServerClient = true;
    BOOST_DESCRIBE_CLASS(SettingsData, (), (Config, ServerConfig, ClientConfig, RunLocalServerClient), (), ())
  };
  SettingsData Settings;

  void InstallBindings() override;

 private:
  template <class T>
  using Provided = Quarrow::Dependency::Provided<T>;

  Provided<LockstepConfig> CreateConfig();
  Provided<LockstepServerConfig> CreateServerConfig();
  Provided<LockstepClientConfig> CreateClientConfig();
  Provided<Quarrow::Lockstep::LockstepClient> CreateClientController();
  Provided<Quarrow::Lockstep::LockstepCommandFactory> CreateCommandFactory();
  Provided<Quarrow::Lockstep::LockstepReplay> CreateReplay();
  Provided<Quarrow::Lockstep::LockstepNetworkClient> CreateClientNetworkController();
  Provided<Quarrow::Lockstep::LockstepNetworkServer> CreateServerNetworkController();

  /// Throws where there is none.
  template <class T>
  T& Get() {
    return *Engine::Require(Quarrow::Dependency::Resolve<T>(GetContainer()));
  }
  BOOST_DESCRIBE_CLASS(LockstepInstaller, (ServiceInstaller), (Settings), (), ())
};
