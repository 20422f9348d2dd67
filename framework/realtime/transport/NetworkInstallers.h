#pragma once

#include "framework/core/dependency/Installer.h"
#include "framework/realtime/transport/NetworkStats.h"

namespace Quarrow::Network {

class LocalNetworkClient;
class LocalNetworkServer;

/// Where transports stand that others may wrap.
inline constexpr char kInternalTag[] = "internal";

/// A binding that takes the place of those that were there.
template <class T>
Dependency::Binding<T>& ReplaceBinding(Dependency::DependencyContainer& container,
                                       const std::optional<std::string>& tag = {}) {
  container.Remove<T>(tag);
  return Dependency::Bind<T>(container, tag);
}

/// Gives a transport every delegate that is bound for its side.
void AddBoundDelegates(Dependency::DependencyContainer& container, INetworkServer& server);
void AddBoundDelegates(Dependency::DependencyContainer& container, INetworkClient& client);

/// Binds no transport.
class NetworkInstaller final : public Dependency::SubInstaller {
 public:
  void InstallBindings() override {}
};

/// Binds the transport within one process as the internal client and server, in place of any other.
class LocalNetworkInstaller final : public Dependency::SubInstaller {
 public:
  void InstallBindings() override;

 private:
  Dependency::Provided<LocalNetworkServer> CreateServer();
  void SetupServer(LocalNetworkServer& server);
  Dependency::Provided<LocalNetworkClient> CreateClient();
  void SetupClient(LocalNetworkClient& client);
};

/// Binds client and server for everybody: the internal ones, measured or as they are.
class NetworkStatsInstaller final : public Dependency::ServiceInstaller {
 public:
  void InstallBindings() override;

  bool Rebind = true;

 private:
  Dependency::Provided<INetworkServer> CreateServer();
  Dependency::Provided<INetworkClient> CreateClient();
  BOOST_DESCRIBE_CLASS(NetworkStatsInstaller, (ServiceInstaller), (Rebind), (), ())
};

}  // namespace Quarrow::Network
