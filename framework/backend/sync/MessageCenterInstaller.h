#pragma once

#include "framework/core/dependency/Installer.h"

namespace Quarrow::ServerMessaging {

class IMessageCenter;

class MessageCenterInstaller final : public Dependency::SubInstaller {
 public:
  struct SettingsData {
    /// An inbox that stays empty.
    bool UseEmpty = false;
    BOOST_DESCRIBE_CLASS(SettingsData, (), (UseEmpty), (), ())
  };
  SettingsData Settings;

  void InstallBindings() override;

 private:
  Dependency::Provided<IMessageCenter> CreateMessageCenter();
};

}  // namespace Quarrow::ServerMessaging
