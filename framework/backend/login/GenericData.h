#pragma once

#include <boost/describe.hpp>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/core/DateTime.h"

namespace Quarrow::Attributes {
class Attr;
class AttrDic;
class IStreamReader;
}  // namespace Quarrow::Attributes

namespace Quarrow::Login {

enum class UpgradeType : int { Suggested = 0, Forced = 1, None = 2 };
BOOST_DESCRIBE_ENUM(UpgradeType, Suggested, Forced, None)

// What is no object leaves each of these three records empty.

struct UpgradeData {
  explicit UpgradeData(UpgradeType type = UpgradeType::None) : Type(type) {}
  UpgradeData(UpgradeType type, const Attributes::Attr& data);
  std::string ToString() const;

  UpgradeType Type;
  /// For the player.
  std::string Message;
  std::string Version;
};

/// The texts of the popup.
struct MaintenanceData {
  MaintenanceData() = default;
  explicit MaintenanceData(const Attributes::Attr& data);
  std::string ToString() const;

  std::string Title;
  std::string Message;
  std::string Button;
};

struct SocialFrameworkData {
  SocialFrameworkData() = default;
  explicit SocialFrameworkData(const Attributes::Attr& data);
  std::string ToString() const;

  std::vector<std::string> WebSocketUrls;
};

/// What the backend says about itself and about this client, with a login or its refusal.
struct GenericData {
  // Members that are missing leave their fields as they are. Of two upgrades, the tree gives the forced one
  // and the stream the later one.
  void Load(const Attributes::Attr& data);
  /// Leaves the reader on the last token of the value that it stands on.
  void Load(Attributes::IStreamReader& reader);

  bool IsForcedUpgradeRequired() const { return Upgrade.Type == UpgradeType::Forced; }
  std::string ToString() const;

  /// The server's time minus the device's.
  Utils::TimeSpan DeltaTime{};
  std::string StoreUrl;
  UpgradeData Upgrade;
  std::string UserImportance;
  /// Where the player began, and where the device is now.
  std::string CountryCode;
  std::string ItinerantCountryCode;
  bool Cheat = false;
  std::optional<MaintenanceData> Maintenance;
  std::optional<SocialFrameworkData> Social;
  /// The battle that the player left unfinished, or null.
  std::shared_ptr<Attributes::AttrDic> MatchData;
};

}  // namespace Quarrow::Login
