#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/model/alliances/AllianceChestData.h"

namespace KT::Model::User::Inbox {
class InboxItem;
}

namespace KT::Model::Game::AllianceData {

using Quarrow::Attributes::AttrDic;

/// A member as a plain record. The rank is kept as the role's name and as its place among the roles, which
/// the leader begins.
struct MemberAlliance {
  // The steps of the filters for trophies and members.
  static constexpr int kIncrementTrophies = 100;
  static constexpr int kIncrementMember = 1;

  explicit MemberAlliance(const AttrDic& data);

  // The leader stays the leader, and the last role the last.
  void PromoteMember() { SetLevelRoleMember(LevelRoleMember - 1); }
  void DemoteMember() { SetLevelRoleMember(LevelRoleMember + 1); }
  std::string ToString() const;

  std::string MemberId;
  std::string RoleName;
  std::string Name;
  int Trophies = 0;
  int Level = 0;
  int Donations = 0;
  int LeagueStep = 0;
  int LevelRoleMember = 0;
  int DailyChestContributions = 0;
  int WeeklyChestContributions = 0;
  int WeeklyCardsDonations = 0;

 private:
  void SetLevelRoleMember(int level);
};

/// An alliance as a plain record, with the numbers that its screens begin with.
struct AllianceDatas {
  enum class TypeAlliance : int { OPEN, REQUEST, CLOSED, SIZE };
  /// The positions of the search's filter: one more than the type that is looked for.
  enum class TypeFilterAlliance : int { NONE, OPEN, REQUEST, CLOSED, SIZE };

  /// A filter that isn't used, and a rank that isn't known.
  static constexpr int kAllianceIdInvalid = -1;
  /// Where the filters for members and trophies begin.
  static constexpr int kAllianceEmptyValue = 0;
  /// The step of the filter for levels.
  static constexpr int kIncrementLevelAlliance = 1;

  explicit AllianceDatas(const AttrDic& data);

  void EditAlliance(std::string name, std::string location, std::string description, TypeAlliance type,
                    const std::string& iconId, int minimumTrophies);
  void KickMember(const std::string& memberId);
  bool MemberIsInMyAlliance(const std::string& memberId) const { return GetMember(memberId) != nullptr; }
  /// Null where there is none.
  const MemberAlliance* GetMember(const std::string& memberId) const;
  int GetColeadersInAlliance() const;
  /// Takes the settings of the configuration for the alliance's chest.
  void AddDailyChestInfo();
  std::string ToString() const;

  std::string AllianceId;
  std::string AllianceName;
  std::string AllianceTag;
  std::string AllianceLocation;
  std::string AllianceDescription;
  /// Counts from 0, while the backend counts from 1.
  std::string IconId;
  int ScoreNumber = 0;
  int MinimumTrophiesNumber = 0;
  TypeAlliance AllianceType = TypeAlliance::OPEN;
  int AllianceMemberNumForSearchs = 0;
  int AllianceLevel = 0;
  std::vector<MemberAlliance> AllianceMembers;
  std::vector<std::shared_ptr<Model::User::Inbox::InboxItem>> GiftTabItems;
  std::unique_ptr<AllianceData::AllianceChestInfo> AllianceChestInfo;
};

}  // namespace KT::Model::Game::AllianceData

namespace KT {
using Model::Game::AllianceData::AllianceDatas;
using Model::Game::AllianceData::MemberAlliance;
}  // namespace KT
