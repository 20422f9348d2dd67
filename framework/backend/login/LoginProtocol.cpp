#include "framework/backend/login/LoginProtocol.h"

#include "framework/attributes/AttrList.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/attributes/LitJsonAttrParser.h"
#include "framework/attributes/MakeDic.h"
#include "framework/backend/http/HttpResponse.h"
#include "framework/backend/login/LoginIdentity.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Login::LoginProtocol {

using namespace Attributes;
using Utils::ToText;

namespace {

/// A list of records, or a dictionary from provider to id.
std::vector<UserMapping> LoadUserLinks(const std::shared_ptr<Attr>& data) {
  std::vector<UserMapping> links;
  if (data && data->IsList()) {
    for (const auto& element : data->AsList()->GetElements()) {
      const auto account = element ? element->AsDic() : Attr::InvalidDic();
      links.push_back({account->Get<std::string>("external_id"), account->Get<std::string>(kProviderType)});
    }
  } else if (data && data->IsDic()) {
    for (const auto& [provider, id] : data->AsDic()->ToDictionary<std::string>()) {
      if (data->AsDic()->Has(provider)) links.push_back({id, provider});
    }
  }
  return links;
}

}  // namespace

std::shared_ptr<AttrDic> DescribeDevice(const Hardware::IDeviceInfo& device, const std::string& language,
                                        const std::string& privilegeToken) {
  const Hardware::IAppInfo* app = device.GetAppInfo();
  const auto params = MakeDic({{"device_model", device.GetString()},
                               {"client_version", app ? app->GetShortVersion() : ""},
                               {"platform", device.GetPlatform()},
                               {"client_language", language},
                               {"device_language", app ? app->GetLanguage() : ""},
                               {"client_build", app ? app->GetVersion() : ""},
                               {"client_appid", app ? app->GetId() : ""},
                               {"device_os", device.GetPlatformVersion()},
                               {"device_adid", device.GetAdvertisingId()},
                               {"device_adid_enabled", device.IsAdvertisingIdEnabled() ? "1" : "0"}});
  if (!privilegeToken.empty()) params->SetValue("privileged_session_token", privilegeToken);
  if (const Hardware::IMemoryInfo* memory = device.GetMemoryInfo()) {
    SetAll(*params, {{"device_total_memory", ToText(memory->GetTotalMemory())},
                     {"device_used_memory", ToText(memory->GetUsedMemory())}});
  }
  if (const Hardware::IStorageInfo* storage = device.GetStorageInfo()) {
    SetAll(*params, {{"device_total_storage", ToText(storage->GetTotalStorage())},
                     {"device_used_storage", ToText(storage->GetUsedStorage())}});
  }
  SetAll(*params, {{"device_max_texture_size", device.GetMaxTextureSize()},
                   {"device_screen_width", ToText(device.GetScreenSize().X)},
                   {"device_screen_height", ToText(device.GetScreenSize().Y)},
                   {"device_screen_dpi", ToText(device.GetScreenDpi())},
                   {"device_cpu_cores", device.GetCpuCores()},
                   {"device_cpu_freq", device.GetCpuFreq()},
                   {"device_cpu_model", device.GetCpuModel()},
                   {"device_opengl_vendor", device.GetOpenglVendor()},
                   {"device_opengl_renderer", device.GetOpenglRenderer()},
                   {"device_opengl_shading", device.GetOpenglShadingVersion()},
                   {"device_opengl_version", device.GetOpenglVersion()},
                   {"device_opengl_memory", device.GetOpenglMemorySize()}});
  return params;
}

std::shared_ptr<AttrDic> GroupByProvider(const std::vector<UserMapping>& accounts) {
  const auto groups = MakeDic();
  for (const UserMapping& account : accounts) {
    const std::string provider = account.Provider.empty() ? kBackendProvider : account.Provider;
    if (!groups->ContainsKey(provider)) groups->Set(provider, Make<AttrList>());
    groups->Get(provider)->AsList()->AddValue(account.Id);
  }
  return groups;
}

std::shared_ptr<Attr> ReadBody(const Network::HttpResponse& response) {
  if (JsonAttrParser::IsEmptyString(response.GetBody())) return nullptr;
  // Only the strict parser refuses a text that is cut off.
  return LitJsonAttrParser().Parse(response.GetBodyBytes());
}

std::shared_ptr<Attr> TryReadBody(const Network::HttpResponse& response) {
  try {
    return ReadBody(response);
  } catch (const Engine::FormatError&) {
    return nullptr;
  }
}

std::shared_ptr<User> LoadUser(const Attr& data) {
  if (!data.IsDic()) return nullptr;
  const std::uint64_t id = ParseUserId(data.AsDic()->Get<std::string>("user_id")).value_or(0);
  return id == 0 ? nullptr : std::make_shared<User>(id, LoadUserLinks(data.AsDic()->Get("linked_accounts")));
}

std::shared_ptr<LocalUser> LoadLocalUser(const Attr& data) {
  const auto user = LoadUser(data);
  if (!user) return nullptr;
  return std::make_shared<LocalUser>(user->GetId(), data.AsDic()->Get<std::string>(kSessionId),
                                     user->GetLinks());
}

}  // namespace Quarrow::Login::LoginProtocol
