/*
 * Builds alliance and member records from the backend's dictionaries and lets the client edit them
 * afterwards. An alliance reads its own fields first, then makes one member from each entry of the
 * "members" list, and each member looks up the number of its role in the rules. Promoting and
 * demoting both end in SetLevelRoleMember, which keeps that number and the role's name in step.
 * The chest's settings are no part of construction: AllianceChestInfo stays null until
 * AddDailyChestInfo is called.
 */
#include "game/social/model/AllianceDatas.h"

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "framework/core/text/Format.h"
#include "framework/core/text/NumberText.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"

namespace KT::Model::Game::AllianceData {
namespace {

using AllianceUtils::GetRules;

/// From the backend's number to the client's. What is no number gives the first badge.
std::string ToIconId(const std::string& text) {
  // "7" becomes "6" and "1" becomes "0". Text that doesn't parse counts as 1 and so gives "0" too,
  // and the lower bound turns a backend "0" into "0" instead of "-1".
  const auto number = Quarrow::Utils::NumberText::ParseInteger<std::int32_t>(text);
  return std::to_string(std::max(number.value_or(1) - 1, 0));
}

}  // namespace

// LevelRoleMember is worked out from the RoleName member, so RoleName has to stay declared before
// it in the struct. Donations isn't read from the data and begins at 0.
MemberAlliance::MemberAlliance(const AttrDic& data)
    : MemberId(data.Get<std::string>("id")),
      RoleName(data.Get<std::string>("role")),
      Name(data.Get<std::string>("name")),
      Trophies(data.Get<int>("trophies")),
      Level(data.Get<int>("level")),
      LeagueStep(data.Get<int>("league_step")),
      LevelRoleMember(GetRules().GetLevelRoleMember(RoleName)),
      DailyChestContributions(data.Get<int>("daily_flags_contributions")),
      WeeklyChestContributions(data.Get<int>("weekly_flags_contributions")),
      WeeklyCardsDonations(data.Get<int>("weekly_cards_donation")) {}

void MemberAlliance::SetLevelRoleMember(int level) {
  const AllianceGameData& settings = GetRules();
  // A smaller number is a higher rank, so the bound for promotion is the lower one. With bounds of
  // 0 and 3, a level of 4 becomes 3 and -1 becomes 0.
  LevelRoleMember = std::max(std::min(level, settings.MinRankToBeDemoted()), settings.MaxRankToBePromoted());
  // The name is fetched for the clamped number, not for the one asked for, so the two can't drift
  // apart at the ends.
  RoleName = settings.GetRoleNameById(LevelRoleMember);
}

std::string MemberAlliance::ToString() const {
  return Quarrow::Utils::Format("[member: id:{0}, role:{1}, trophie: {2}]", MemberId, RoleName, Trophies);
}

AllianceDatas::AllianceDatas(const AttrDic& data)
    : AllianceId(data.Get<std::string>("id")),
      AllianceName(data.Get<std::string>("name")),
      AllianceTag(data.Get<std::string>("tag")),
      AllianceLocation(data.Get<std::string>("location")),
      AllianceDescription(data.Get<std::string>("description")),
      IconId(ToIconId(data.Get<std::string>("icon"))),
      ScoreNumber(data.Get<int>("score")),
      MinimumTrophiesNumber(data.Get<int>("minimum_trophies")),
      AllianceType(static_cast<TypeAlliance>(data.Get<int>("type"))),
      AllianceMemberNumForSearchs(data.Get<int>("members")),
      AllianceLevel(data.Get<int>("level")) {
  for (const auto& element : data.Get("members")->AsList()->GetElements())
    AllianceMembers.emplace_back(*element->AsDic());
}

// The icon is expected in the backend's count, as in the constructor: "5" is stored as "4".
// Passing a stored IconId back in would shift the badge by one.
void AllianceDatas::EditAlliance(std::string name, std::string location, std::string description,
                                 TypeAlliance type, const std::string& iconId, int minimumTrophies) {
  AllianceName = std::move(name);
  AllianceLocation = std::move(location);
  AllianceDescription = std::move(description);
  AllianceType = type;
  IconId = ToIconId(iconId);
  MinimumTrophiesNumber = minimumTrophies;
}

// An unknown id changes nothing. Erasing moves the later members forward, so pointers from
// GetMember must not be kept across this call.
void AllianceDatas::KickMember(const std::string& memberId) {
  const auto member = std::ranges::find(AllianceMembers, memberId, &MemberAlliance::MemberId);
  if (member != AllianceMembers.end()) AllianceMembers.erase(member);
}

const MemberAlliance* AllianceDatas::GetMember(const std::string& memberId) const {
  const auto member = std::ranges::find(AllianceMembers, memberId, &MemberAlliance::MemberId);
  // The pointer leads into the vector itself and holds only until members are added or removed.
  return member == AllianceMembers.end() ? nullptr : &*member;
}

int AllianceDatas::GetColeadersInAlliance() const {
  return static_cast<int>(std::ranges::count(AllianceMembers, "coleader", &MemberAlliance::RoleName));
}

void AllianceDatas::AddDailyChestInfo() {
  // The type needs its namespace here because the field of the same name hides it within the
  // class. A second call replaces the earlier object and destroys it.
  AllianceChestInfo = std::make_unique<AllianceData::AllianceChestInfo>(
      GetRules(), ServiceLocator::GetGameData()->GetChests());
}

std::string AllianceDatas::ToString() const {
  return Quarrow::Utils::Format(
      "[alliance: id:{0}, name:{1}, tag: {2},location{3},description:{4},typeName{5},iconId{6},"
      "TrophiesNumber{7},MinimumTrophies{8}]",
      AllianceId, AllianceName, AllianceTag, AllianceLocation, AllianceDescription,
      static_cast<int>(AllianceType), IconId, ScoreNumber, MinimumTrophiesNumber);
}

}  // namespace KT::Model::Game::AllianceData
