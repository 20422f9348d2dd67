#include "framework/backend/BackendServicesInstaller.h"

namespace Quarrow::Service {

ENGINE_REGISTER([] {
  Engine::Register<BackendServicesInstaller>("Quarrow.Service.BackendServicesInstaller");
});

namespace {

template <class T>
void InstallOnce(Dependency::DependencyContainer& container, const typename T::SettingsData& settings) {
  if (container.HasInstalled<T>()) return;
  const auto installer = Engine::Make<T>();
  installer->Settings = settings;
  container.Install(installer);
}

}  // namespace

void BackendServicesInstaller::InstallBindings() {
  auto& container = GetContainer();
  InstallOnce<ServerSync::ServerSyncInstaller>(container, Settings.Sync);
  InstallOnce<Login::LoginInstaller>(container, Settings.Login);
  InstallOnce<ServerEvents::ServerEventsInstaller>(container, Settings.Events);
  InstallOnce<Notifications::NotificationInstaller>(container, Settings.Notifications);
  InstallOnce<Crash::CrashInstaller>(container, Settings.Crashes);
  InstallOnce<QualityStats::QualityStatsInstaller>(container, Settings.QualityStats);
  InstallOnce<ServerMessaging::MessageCenterInstaller>(container, Settings.MessageCenter);
  InstallOnce<CrossPromotion::CrossPromotionInstaller>(container, Settings.CrossPromotion);
}

}  // namespace Quarrow::Service
