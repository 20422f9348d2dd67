/*
 * Checks the device descriptions for Android, iOS and the plain engine against a simulated phone.
 * Tests set fields of the engine's device or replace platform classes by name, then read the
 * values through the info objects. Some values are read from the phone at each call while others
 * are kept after the first reading, so several tests change the phone between two reads to tell
 * them apart.
 */
#include "framework/core/platform/IosPlugin.h"
#include "framework/services/hardware/AndroidDeviceInfo.h"
#include "framework/services/hardware/HardwareInstaller.h"
#include "framework/services/hardware/IosDeviceInfo.h"
#include "tests/framework/services/PhoneFixture.h"

namespace Quarrow::Hardware {
namespace {

using Engine::StandIn;

class DeviceInfoTest : public PhoneFixture {
 protected:
  // The engine has one device object, and the infos under test read from it. It is not the
  // fixture's own Device, whose AppInfo the installer fills in below.
  Engine::Device& Phone = Engine::Device::Get();
};

TEST_F(DeviceInfoTest, DescribesAnAndroidPhone) {
  Phone.Id = "abc";
  Phone.AppBuild = 1234;
  // The 64-bit type is needed because 5 << 30 is 5368709120, too large for a 32-bit int. Used
  // memory is total minus free: 5368709120 - 1073741824 = 4294967296.
  Phone.TotalMemory = Phone.TotalStorage = std::int64_t{5} << 30;
  Phone.FreeMemory = Phone.FreeStorage = std::int64_t{1} << 30;
  Phone.Proxy = "10.0.0.1:8080";
  Phone.AdvertisingId = "ad-1";
  // The description prints the opposite of this flag: false here appears as True behind the
  // advertising id.
  Phone.LimitsAdvertising = false;
  Dependency::Install<HardwareInstaller>(Container);
  const IDeviceInfo& device = *Resolve<IDeviceInfo>(Container);
  EXPECT_EQ(device.ToString(),
            "string: Desk Phone\nuid: abc\nidfa: ad-1 True\nplatform: android 13\narchitecture: arm64-v8a\n"
            "app:\nseed id: es.quarrow.vantor\nid: es.quarrow.vantor\nversion: 1234\nshort version: " +
                Phone.AppVersion +
                "\nlanguage: en\ncountry: US\n"
                "memory:\ntotal memory: 5368709120\nfree memory: 1073741824\nused memory: 4294967296\nactive "
                "memory: 4294967296\n"
                "storage:\ntotal storage: 5368709120\nfree storage: 1073741824\nused storage: 4294967296\n"
                "net:\nconectivity: ReachableViaWiFi\nproxy: http://10.0.0.1:8080/\nip address: 127.0.0.1");
  // Compares identity: the container must hand out the same network info that the device holds.
  EXPECT_EQ(Resolve<INetworkInfo>(Container), device.GetNetworkInfo());

  // Connectivity follows the phone at once, whereas the version stays at 1234 although the build
  // number has moved on to 1235.
  Phone.Network = Engine::Reachability::None;
  Phone.AppBuild++;
  EXPECT_EQ(device.GetNetworkInfo()->GetConnectivity(), INetworkInfoStatus::NotReachable);
  EXPECT_EQ(device.GetAppInfo()->GetVersion(), "1234");
}

TEST_F(DeviceInfoTest, NamesTheMakerOnce) {
  // The maker goes in front unless the model already carries it, and case counts: acme is not
  // found in Acme X1, so both are printed.
  for (const auto& [maker, model, name] : {std::array{"Acme", "Acme X1", "Acme X1"},
                                           {"Acme", "X1", "Acme X1"},
                                           {"acme", "Acme X1", "acme Acme X1"}}) {
    Phone.Manufacturer = maker;
    Phone.Model = model;
    EXPECT_EQ(AndroidDeviceInfo().GetString(), name);
  }
}

TEST_F(DeviceInfoTest, GivesNeutralValuesWhereThePhoneFails) {
  // A null replacement makes the platform class unavailable, and this has to be in place before
  // the device info is created.
  const ReplacedClass missing[] = {{"android.os.StatFs", nullptr},
                                   {"android.app.ActivityManager$MemoryInfo", nullptr},
                                   {"android.os.Build", nullptr},
                                   {"com.google.android.gms.common.GoogleApiAvailability", nullptr},
                                   {"com.google.android.gms.common.GooglePlayServicesUtil", nullptr}};
  const AndroidDeviceInfo device;
  // The second round shows that failures are not logged again: two rounds leave one line for the
  // architecture and one for Google Play Services.
  for (int i = 0; i < 2; i++) {
    EXPECT_EQ(device.GetMemoryInfo()->GetUsedMemory() + device.GetStorageInfo()->GetTotalStorage(), 0u);
    EXPECT_EQ(device.GetArchitecture(), "");
    EXPECT_EQ(device.GetIDFA(), "");
    // The name has no neutral value, so the missing class surfaces as an exception.
    EXPECT_THROW(device.GetString(), Engine::PlatformError);
  }
  EXPECT_THAT(Logged, ElementsAre("Error retrieving DeviceInfo Architecture",
                                  "Error retrieving Google Play Services data"));
}

TEST_F(DeviceInfoTest, SearchesForAProxyUntilASearchSucceeds) {
  const ReplacedClass global("android.provider.Settings$Global", nullptr);
  const ReplacedClass system(
      "java.lang.System", StandIn::Make({{"getProperty", [](const auto& arguments) {
                                            return Engine::Take<std::string>(arguments, 0) == "http.proxyHost"
                                                       ? Engine::PlatformValue(std::string("gate"))
                                                       : Engine::PlatformValue();
                                          }}}));
  const AndroidNetworkInfo network;
  // The malformed port makes the first search fail and log. That failure is not kept, so the next
  // call searches again and finds gate. A found proxy is kept, and other:1 no longer changes it.
  Phone.Proxy = "gate:no port";
  EXPECT_EQ(network.GetProxy(), "");
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("Device proxy could not be retrieved. ")));
  Phone.Proxy = "";
  EXPECT_EQ(network.GetProxy(), "http://gate/");
  Phone.Proxy = "other:1";
  EXPECT_EQ(network.GetProxy(), "http://gate/");
}

TEST_F(DeviceInfoTest, KnowsOtherPlatforms) {
  Engine::SetPlatform(Engine::Platform::Other);
  EXPECT_THROW(AndroidDeviceInfo(), Engine::NotSupportedError);
  Phone.LanguageName = "Lithuanian";
  const EngineDeviceInfo generic;
  EXPECT_EQ(generic.GetPlatform(), "engine");
  EXPECT_EQ(generic.GetAppInfo()->GetLanguage(), "lt");
  EXPECT_EQ(generic.GetAppInfo()->GetVersion(), "2311142213");

  HardwareInstaller installer;
  installer.Settings.AppShortVersion = "2.0";
  // The installer overrides the short version from its settings and leaves the version that was
  // already there.
  Device.AppInfo->Version = "7";
  installer.SetupDeviceInfo(Device);
  EXPECT_EQ(Device.AppInfo->ShortVersion + ' ' + Device.AppInfo->Version, "2.0 7");

  const IosDeviceInfo iphone;
  EXPECT_EQ(iphone.GetCpuFreq(), -1);
  // The model is looked up at each call, so the same object goes from -1, its answer for a model
  // without a known frequency, to 1850.
  Phone.Model = "iPhone8,2";
  EXPECT_EQ(iphone.GetCpuFreq(), 1850);
  EXPECT_THROW(iphone.GetString(), Engine::NotImplementedError);
  EXPECT_EQ(iphone.GetNetworkInfo()->GetProxy(), "");
  // Replacing the plugin after iphone was created still takes effect, because the native function
  // is looked up when the storage is read.
  const ReplacedClass plugin(
      Base::IosPlugin::ClassName,
      StandIn::Make({{"QWEngineHardwareGetFreeStorage", [](const auto&) { return std::int64_t{9}; }}}));
  EXPECT_EQ(iphone.GetStorageInfo()->GetFreeStorage(), 9u);
}

}  // namespace
}  // namespace Quarrow::Hardware
