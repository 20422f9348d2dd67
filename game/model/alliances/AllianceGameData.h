#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/model/GlobalsModel.h"
#include "game/model/alliances/AllianceDonationData.h"
#include "game/model/alliances/AllianceGifts.h"
#include "game/model/base/OrderedMap.h"

namespace KT::Model::Game::AllianceData {

/// A country that an alliance can belong to.
struct CountryData : Base::BaseModel {
  static constexpr char kCountryDefault[] = "INT";
  static constexpr char kFlagDefault[] = "flag-INT";

  /// Localisation key of the name.
  std::string IdCountryName;
  std::string CountryCode;
  std::string FlagThumb;
};

/// A rank of an alliance and what it may do.
struct AllianceRole {
  std::string Name;
  bool EditAlliance = false;
  bool SendMessage = false;
  bool PromoteDemote = false;
  bool KickOut = false;
  bool AcceptRequests = false;
  bool Invite = false;
};

struct AllianceGiftNotificationData {
  int GiftId = 0;
  std::string GiftType;
};

/// What the configuration says of alliances and their chat. Look-ups give the first match in the tables'
/// order; null means that there is none.
class AllianceGameData {
 public:
  using GlobalsModel = Common::Services::GlobalsModel;
  using AllianceChestLevelModel = AllianceGifts::AllianceChestLevelModel;
  using AllianceGiftModel = AllianceGifts::AllianceGiftModel;

  // Keys of `Globals`.
  static constexpr char kMaxMemberAlliance[] = "maxMemberPerAlliance";
  static constexpr char kMaxMembersTutorial[] = "maxMembersTutorial";
  static constexpr char kMaxMessagesChat[] = "ChatMaxMessages";
  static constexpr char kMaxCharacterChat[] = "ChatMaxCharacter";
  static constexpr char kGoldToCreateAlliance[] = "goldToCreateAlliance";
  static constexpr char kMaxIconsAlliance[] = "icons";
  static constexpr char kMaxColeaderPerAlliance[] = "ColeaderNum";
  static constexpr char kGiftDecayTime[] = "GiftDecayTime";
  static constexpr char kMinLevelToUnlockAlliances[] = "levelToUnlockAlliance";
  static constexpr char kExpirationTimeToSendJoinRequest[] = "ExpirationTimeToSendJoinRequest";
  static constexpr char kMaxChractersLastMessageKey[] = "MaxCharactersLastMessage";
  static constexpr char kTimeAllianceChestOpen[] = "TimeAllianceChestOpen";
  static constexpr char kGiftnotificationThreshold[] = "GiftNotificationTheshold";
  // Keys of `GlobalsChat`.
  static constexpr char kMaxTimeDonationsCards[] = "max_donation_reset";
  static constexpr char kMaxSecondsRefreshingTime[] = "refresh_bubbles_notification";
  /// A key of the game's main settings: the country that stands in for unknown ones.
  static constexpr char kFallbackCountryCode[] = "FallbackCountryCode";

  static constexpr int kMinAllianceTier = 0;
  static constexpr int kMaxAllianceLevel = -1;
  static constexpr int kMaxLevelToBePromoted = 0;
  static constexpr int kRankAdmin = 0;

  /// `gameGlobals` are the game's main settings, which live as long as this object.
  explicit AllianceGameData(const GlobalsModel& gameGlobals) : _gameGlobals(gameGlobals) {}

  std::vector<CountryData> Countries;
  GlobalsModel Globals;
  GlobalsModel GlobalsChat;
  Model::Base::OrderedMap<DragonTypes::Rarity, DonationWeight> DonationWeights;
  /// By league id.
  Model::Base::OrderedMap<std::string, AllianceData::AllianceDonationData> AllianceDonationData;
  std::vector<AllianceGiftModel> AllianceGifts;
  /// By rising contributions.
  std::vector<AllianceChestLevelModel> AllianceChestLevel;
  std::vector<AllianceGifts::AllianceChestLeaderBoardModel> AllianceChestLeaderBoard;
  /// A member's rank is an index into this list; 0 is the leader's.
  std::vector<AllianceRole> Roles;
  /// Localisation keys of the types' names.
  Model::Base::OrderedMap<int, std::string> TypeAlliancesKeys;
  /// The score that each level of an alliance needs.
  Model::Base::OrderedMap<int, int> LevelAlliances;

  /// How many players an alliance has room for.
  int GetMaxMembers() const { return Globals.GetInt(kMaxMemberAlliance, 10); }

  const AllianceGiftModel* FindByGiftType(AllianceGifts::EInboxAllianceGiftElementType giftType) const;

  // The alliance's chest. `level` counts from 0, `realLevel` from 1.
  const AllianceChestLevelModel* GetAllianceChestLevelByRealLevel(int realLevel) const;
  const AllianceChestLevelModel* GetAllianceChestLevelByLevel(int level) const;
  const AllianceChestLevelModel* GetNextChestLevel(int level) const {
    return GetAllianceChestLevelByLevel(level + 1);
  }
  const AllianceChestLevelModel* GetMaxChestLevel() const;
  bool IsMaxChestLevelReached(int contributions) const;
  /// 0 where there are no levels.
  int GetFirstChestLevel() const;
  bool IsFirstLevel(const AllianceChestLevelModel& level) const;
  /// The level that the contributions are filling; the last one once it is full.
  const AllianceChestLevelModel* GetAllianceChestLevelByContributions(int contributions) const;
  /// The contributions within the level that they are filling, …
  int GetLocalContributions(int contributions) const;
  /// … and how many that level takes.
  int GetLocalMaxContributions(int contributions) const;
  const AllianceGifts::AllianceChestLeaderBoardModel* GetChestLeaderBoardByRanking(int ranking) const;

  /// An unknown code gives the fallback country, the last one with that code.
  const CountryData* GetCountryByCode(std::string_view countryCode) const;
  std::string GetCountryNameByCode(std::string_view countryCode) const;
  std::string GetCountryFlagByCode(std::string_view countryCode) const;

  const AllianceData::AllianceDonationData* FindByLeagueId(std::string_view leagueId) const {
    return AllianceDonationData.Find(leagueId);
  }
  /// 1 where the configuration says nothing.
  int FindWeightByRarity(DragonTypes::Rarity rarity) const;

  /// The lowest rank for an unknown name.
  int GetLevelRoleMember(std::string_view role) const;
  /// The lowest rank's name for one below it.
  std::string GetRoleNameById(int levelRoleMember) const;
  int MinRankToBeDemoted() const { return static_cast<int>(Roles.size()) - 1; }
  int MaxRankToBePromoted() const { return kMaxLevelToBePromoted; }
  // A rank outside the list may do nothing.
  bool CanMakePromoteOrDemote(int rank) const { return IsAllowed(rank, &AllianceRole::PromoteDemote); }
  bool CanAcceptRequest(int rank) const { return IsAllowed(rank, &AllianceRole::AcceptRequests); }
  bool CanMakeKickOut(int rank) const { return IsAllowed(rank, &AllianceRole::KickOut); }
  bool CanInvite(int rank) const { return IsAllowed(rank, &AllianceRole::Invite); }
  bool HasEditAlliancePermission(int rank) const { return IsAllowed(rank, &AllianceRole::EditAlliance); }
  bool HaveAdminPermission(int rank) const { return rank == kRankAdmin; }

  /// Empty for an unknown type.
  std::string GetKeyAllianceType(int idTypeAlliance) const;
  /// -1 for an unknown level.
  int GetScoreforLevel(int level) const;
  /// The last level of the table; 0 where it is empty.
  int GetMaxTier() const;

 private:
  bool IsAllowed(int rank, bool AllianceRole::*permission) const;
  /// What the levels before this one took.
  int GetContributionsBefore(const AllianceChestLevelModel& level) const;

  const GlobalsModel& _gameGlobals;
};

}  // namespace KT::Model::Game::AllianceData
