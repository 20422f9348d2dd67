#pragma once

#include "framework/core/dependency/Installer.h"

namespace Quarrow::Social {

class AlliancesManager;
class IChatRoom;

/// Binds the managers of players, alliances and chat, with the framework's ranks, access types and factories,
/// which a game may replace.
class SocialFrameworkInstaller final : public Dependency::ServiceInstaller {
 public:
  void InstallBindings() override;

 private:
  template <class T>
  T& Get();
  template <class T>
  std::shared_ptr<T> Share();
  void SetupChatRoom(IChatRoom* room);
  void SetupAlliancesManager(AlliancesManager& manager);

  BOOST_DESCRIBE_CLASS(SocialFrameworkInstaller, (ServiceInstaller), (), (), ())
};

}  // namespace Quarrow::Social
