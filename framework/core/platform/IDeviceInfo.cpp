/*
 * Writes the facts about a device, its memory, storage, app and network as labelled lines of text.
 * The free functions do the formatting through the interfaces' getters, and the device's version
 * adds a section for each part that is present. The interfaces' own `ToString` methods pass
 * themselves on to these functions, so both ways give the same text.
 */
#include "framework/core/platform/IDeviceInfo.h"

#include "engine/core/Enums.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Hardware {
namespace InfoToStringExtension {

using Utils::Format;

std::string ToString(const IMemoryInfo& info) {
  // The numbers are printed as raw byte counts, without a unit.
  return Format("total memory: {0}\nfree memory: {1}\nused memory: {2}\nactive memory: {3}",
                info.GetTotalMemory(), info.GetFreeMemory(), info.GetUsedMemory(), info.GetActiveMemory());
}

std::string ToString(const IStorageInfo& info) {
  return Format("total storage: {0}\nfree storage: {1}\nused storage: {2}", info.GetTotalStorage(),
                info.GetFreeStorage(), info.GetUsedStorage());
}

std::string ToString(const IAppInfo& info) {
  return Format("seed id: {0}\nid: {1}\nversion: {2}\nshort version: {3}\nlanguage: {4}\ncountry: {5}",
                info.GetSeedId(), info.GetId(), info.GetVersion(), info.GetShortVersion(), info.GetLanguage(),
                info.GetCountry());
}

std::string ToString(const INetworkInfo& info) {
  // The connectivity appears by its name, such as "ReachableViaWiFi", not by its number.
  return Format("conectivity: {0}\nproxy: {1}\nip address: {2}", Engine::GetEnumName(info.GetConnectivity()),
                info.GetProxy(), info.GetIpAddress());
}

std::string ToString(const IDeviceInfo& info) {
  std::string text =
      Format("string: {0}\nuid: {1}\nidfa: {2} {3}\nplatform: {4} {5}\narchitecture: {6}", info.GetString(),
             info.GetUid(), info.GetAdvertisingId(), info.IsAdvertisingIdEnabled(), info.GetPlatform(),
             info.GetPlatformVersion(), info.GetArchitecture());
  // A null part is left out together with its heading. The type of the pointer picks the matching
  // `ToString`, so one lambda serves all four parts.
  const auto append = [&text](const char* heading, const auto* part) {
    // The line feed comes before the heading, because the text so far doesn't end with one; this
    // also leaves none at the end.
    if (part) text += Format("\n{0}:\n{1}", heading, ToString(*part));
  };
  append("app", info.GetAppInfo());
  append("memory", info.GetMemoryInfo());
  append("storage", info.GetStorageInfo());
  append("net", info.GetNetworkInfo());
  return text;
}

}  // namespace InfoToStringExtension

std::string IMemoryInfo::ToString() const {
  // The namespace has to be spelled out: inside the class, a bare `ToString` finds the member,
  // which takes no argument and hides the free functions.
  return InfoToStringExtension::ToString(*this);
}
std::string IStorageInfo::ToString() const {
  return InfoToStringExtension::ToString(*this);
}
std::string IAppInfo::ToString() const {
  return InfoToStringExtension::ToString(*this);
}
std::string INetworkInfo::ToString() const {
  return InfoToStringExtension::ToString(*this);
}
std::string IDeviceInfo::ToString() const {
  return InfoToStringExtension::ToString(*this);
}

}  // namespace Quarrow::Hardware
