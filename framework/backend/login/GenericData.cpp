#include "framework/backend/login/GenericData.h"

#include "engine/core/Enums.h"
#include "framework/attributes/StreamReaderExtensions.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Login {

using namespace Attributes;
using Utils::Format;

namespace {

constexpr std::string_view kForcedUpgrade = "forced_upgrade";
constexpr std::string_view kSuggestedUpgrade = "suggested_upgrade";

std::string GetText(const Attr& data, std::string_view key) {
  return data.IsDic() ? data.AsDic()->Get<std::string>(key) : std::string();
}

Utils::TimeSpan GetDeltaTime(std::int64_t serverTimestamp) {
  using namespace Utils::TimeUtils;
  return GetDateTime(serverTimestamp) - GetDeviceNow();
}

/// Passes over nulls and members that it doesn't know.
void LoadMember(GenericData& data, std::string_view name, const Attr& value) {
  if (Attr::IsNullOrEmpty(&value)) return;
  if (name == "ts") {
    data.DeltaTime = GetDeltaTime(value.AsValue()->ToLong());
  } else if (name == "store") {
    data.StoreUrl = value.AsValue()->ToString();
  } else if (name == "user_importance") {
    data.UserImportance = value.AsValue()->ToString();
  } else if (name == "cheat") {
    data.Cheat = value.AsValue()->ToBool();
  } else if (name == kForcedUpgrade) {
    data.Upgrade = UpgradeData(UpgradeType::Forced, value);
  } else if (name == kSuggestedUpgrade) {
    data.Upgrade = UpgradeData(UpgradeType::Suggested, value);
  } else if (name == "initial_country_code") {
    data.CountryCode = value.AsValue()->ToString();
  } else if (name == "country_code") {
    data.ItinerantCountryCode = value.AsValue()->ToString();
  } else if (name == "maintenance_data") {
    data.Maintenance = MaintenanceData(value);
  } else if (name == "social") {
    data.Social = SocialFrameworkData(value);
  } else if (name == "active_match") {
    // Backends also write an empty record where there is no battle.
    const auto match = value.AsDic();
    data.MatchData = match->GetCount() > 0 ? match : nullptr;
  }
}

}  // namespace

UpgradeData::UpgradeData(UpgradeType type, const Attr& data)
    : Type(type), Message(GetText(data, "message")), Version(GetText(data, "version")) {}

std::string UpgradeData::ToString() const {
  return Format("[UpgradeData: Type={0}, Message={1}, Version={2}]", Engine::GetEnumName(Type), Message,
                Version);
}

MaintenanceData::MaintenanceData(const Attr& data)
    : Title(GetText(data, "title")), Message(GetText(data, "message")), Button(GetText(data, "button")) {}

std::string MaintenanceData::ToString() const {
  return Format("[MaintentanceData: Title={0}, Message={1} Button={2}]", Title, Message, Button);
}

SocialFrameworkData::SocialFrameworkData(const Attr& data) {
  if (!data.IsDic()) return;
  if (const auto endpoints = data.AsDic()->Get("websocket_endpoints"))
    WebSocketUrls = endpoints->AsList()->ToList<std::string>();
}

std::string SocialFrameworkData::ToString() const {
  return Format("[SocialFrameworkData: Urls={0}]", WebSocketUrls.size());
}

void GenericData::Load(const Attr& data) {
  const auto members = data.AsDic();
  Upgrade = UpgradeData();
  for (const auto& [name, value] : members->GetEntries()) {
    const bool isOverruled = name == kSuggestedUpgrade && members->Has(kForcedUpgrade);
    if (value && !isOverruled) LoadMember(*this, name, *value);
  }
}

void GenericData::Load(IStreamReader& reader) {
  if (reader.GetToken() != StreamToken::ObjectStart) return SkipElement(reader);
  Upgrade = UpgradeData();
  while (reader.Read() && reader.GetToken() != StreamToken::ObjectEnd) {
    const std::string name = GetStringValue(reader);
    reader.Read();
    if (const auto value = ParseElement(reader)) LoadMember(*this, name, *value);
  }
}

std::string GenericData::ToString() const {
  return Format(
      "[GenericData: DeltaTime={0}, StoreUrl={1}, UserImportance={2} Upgrade={3}, Maintenance={4}, "
      "Cheat={5}]",
      std::chrono::duration<double>(DeltaTime).count(), StoreUrl, UserImportance, Upgrade,
      Maintenance ? Maintenance->ToString() : "", Cheat);
}

}  // namespace Quarrow::Login
