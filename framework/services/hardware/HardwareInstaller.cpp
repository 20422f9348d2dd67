#include "framework/services/hardware/HardwareInstaller.h"

#include "framework/services/hardware/AndroidDeviceInfo.h"

namespace Quarrow::Hardware {

ENGINE_REGISTER([] { Engine::Register<HardwareInstaller>("Quarrow.Hardware.HardwareInstaller"); });

template <class Part>
void HardwareInstaller::BindPart(const Part* (IDeviceInfo::*get)() const) {
  // The container holds no constant objects; a part's interface only reads.
  Dependency::Rebind<Part>(GetContainer()).template ToGetter<IDeviceInfo>([get](IDeviceInfo& device) {
    return const_cast<Part*>((device.*get)());
  });
}

void HardwareInstaller::InstallBindings() {
  Rebind<IDeviceInfo>(GetContainer())
      .ToMethod<IDeviceInfo>({this, &HardwareInstaller::CreateDeviceInfo},
                             {this, &HardwareInstaller::SetupDeviceInfo});
  BindPart(&IDeviceInfo::GetMemoryInfo);
  BindPart(&IDeviceInfo::GetStorageInfo);
  BindPart(&IDeviceInfo::GetAppInfo);
  BindPart(&IDeviceInfo::GetNetworkInfo);
}

Dependency::Provided<IDeviceInfo> HardwareInstaller::CreateDeviceInfo() {
  return Engine::Make<QuarrowDeviceInfo>();
}

void HardwareInstaller::SetupDeviceInfo(IDeviceInfo& info) {
  const auto fill = [](std::string& fact, const std::string& setting) {
    if (!setting.empty()) fact = setting;
  };
  auto* app = const_cast<IAppInfo*>(info.GetAppInfo());
  if (auto* empty = dynamic_cast<EmptyAppInfo*>(app)) {
    fill(empty->SeedId, Settings.AppSeedId);
    fill(empty->Id, Settings.AppId);
    fill(empty->Version, Settings.AppVersion);
    fill(empty->ShortVersion, Settings.AppShortVersion);
    fill(empty->Language, Settings.AppLanguage);
    fill(empty->Country, Settings.AppCountry);
  } else if (auto* generic = dynamic_cast<EngineAppInfo*>(app)) {
    fill(generic->ShortVersion, Settings.AppShortVersion);
  }
}

}  // namespace Quarrow::Hardware
