#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Engine {

enum class Reachability : int { None, Carrier, LocalNetwork };

/// What the client runs on. Without a phone these are the facts of this machine, under the name of a phone;
/// tests set what they need. The stand-ins for the phone's classes answer from here too.
struct Device {
  static Device& Get();
  /// Those of this machine.
  Device();

  std::string Manufacturer = "Desk";
  std::string Model = "Desk Phone";
  /// The same at every start of this installation.
  std::string Id;
  std::string SystemVersion = "13";
  std::vector<std::string> Architectures{"arm64-v8a"};
  /// "English", and the codes "en" and "US".
  std::string LanguageName = "English";
  std::string Language = "en";
  std::string Country = "US";
  /// Takes these three from the name of a locale, "pt_BR.UTF-8", unless that is none of a language.
  void SetLocale(std::string_view locale);

  int ProcessorCount;
  int ProcessorMegahertz = 2000;
  std::string ProcessorName = "ARM64";
  std::string GraphicsVendor = "None";
  std::string GraphicsName = "None";
  std::string GraphicsVersion = "OpenGL ES 3.0";
  int GraphicsMegabytes = 1024;
  int ShaderLevel = 45;
  int MaxTextureSize = 8192;

  // In bytes.
  std::int64_t TotalMemory;
  std::int64_t FreeMemory;
  std::int64_t TotalStorage;
  std::int64_t FreeStorage;

  Reachability Network = Reachability::LocalNetwork;
  /// "host:port", or nothing.
  std::string Proxy;
  /// What the device's own name resolves to.
  std::vector<std::string> Addresses{"127.0.0.1"};
  /// Nothing where the phone gives none.
  std::string AdvertisingId;
  bool LimitsAdvertising = true;

  std::string AppId = "es.quarrow.vantor";
  int AppBuild = 1;
  std::string AppVersion = "1.0.0";
  /// Other apps that can be opened.
  std::vector<std::string> InstalledApps;
  /// The link or notification by which the client was opened last, if any.
  std::string LaunchLink;

  /// Battery charge from 0 to 1.
  float Charge = 1;
  /// After how many idle seconds the screen goes dark: -1 for never, -2 as the phone is set.
  int SleepSeconds = -2;
  void KeepAwake(bool isAwake) { SleepSeconds = isAwake ? -1 : -2; }

  void Vibrate() { Vibrations++; }
  int Vibrations = 0;
};

/// Of a language by its English name; empty for one that the engine doesn't know.
std::string FindLanguageCode(std::string_view name);

/// The client as the phone's system sees it, for whoever plays that system. The phone's listeners hear of a
/// change before the engine does.
namespace Activity {

/// Something covers the client, or, when it is stopped too, takes its place.
void Pause(bool isStopped = true);
void Resume();
void WarnOfMemory();

}  // namespace Activity

/// A message from the phone's side. It is delivered when the next frame begins, never inside the call that
/// caused it.
void SendNativeMessage(const std::string& name, const std::string& argument = {});

}  // namespace Engine
