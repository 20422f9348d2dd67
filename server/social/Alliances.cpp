#include "server/social/Alliances.h"

#include "framework/core/text/StringUtils.h"
#include "game/model/alliances/AllianceGameData.h"
#include "server/social/Bills.h"
#include "server/social/Chat.h"
#include "server/social/Donations.h"
#include "server/social/Membership.h"

namespace Server::Alliances {
namespace {

using KT::Model::Game::AllianceData::AllianceGameData;
using KT::Model::Game::AllianceData::AllianceRole;
using Quarrow::Utils::StringUtils::ToUpper;

constexpr std::size_t kLongestName = 40;
constexpr std::size_t kLongestText = 500;
/// For so long an alliance is shown as new.
constexpr Seconds kYouth = 3 * kDay;

/// Takes over the properties that are there, and gives them as they were understood.
Dic Apply(const Realm& realm, const AttrDic& properties, Alliance& alliance) {
  const Dic applied = MakeDic();
  const auto takeText = [&](const char* key, std::string& text, std::size_t limit) {
    if (properties.ContainsKey(key)) applied->SetValue(key, text = GetText(properties, key, limit));
  };
  const auto takeNumber = [&](const char* key, int& number, int most) {
    if (!properties.ContainsKey(key)) return;
    applied->SetValue(key, number = properties.Get<int>(key));
    Demand(number >= 0 && number <= most, Refusal::kMalformed, "No alliance can have this setting.");
  };
  takeText("name", alliance.Name, kLongestName);
  takeText("description", alliance.Description, kLongestText);
  takeText("welcome_message", alliance.Welcome, kLongestText);
  takeText("location", alliance.Location, kLongestText);
  takeText("country_code", alliance.Country, kLongestName);
  takeNumber("type", alliance.Type, Access::kClosed);
  takeNumber("avatar", alliance.Avatar, realm.Tables.GetAllianceSetting(AllianceGameData::kMaxIconsAlliance));
  takeNumber("minimum_score", alliance.MinimumScore, std::numeric_limits<int>::max());
  Demand(!alliance.Name.empty(), Refusal::kMalformed, "An alliance needs a name.");
  return applied;
}

/// An alliance that the player could ask to join right now.
bool Suits(const Realm& realm, const Alliance& alliance, const Player& player) {
  return alliance.Type != Access::kClosed && alliance.MinimumScore <= player.Standing.Trophies &&
         !IsFull(realm, alliance);
}

bool Matches(const Realm& realm, const Alliance& alliance, const Player& caller, const AttrDic& search) {
  const auto members = std::ssize(alliance.Members);
  const auto country = search.Get<std::string>("country_code");
  const auto location = search.Get<std::string>("location");
  // The level that goes with a suggestion is a wish, which a world this small can't always grant.
  const bool isSuggestion = search.Get<bool>("suggested");
  const auto filter = search.Get<std::string>("filter_name");
  // Clients show an alliance's id behind "#".
  const bool isNamed = filter == "#" + std::to_string(alliance.Id) ||
                       (filter.size() <= 4 * kLongestName &&
                        ToUpper(alliance.Name).find(ToUpper(filter)) != std::u32string::npos);
  return isNamed &&
         // Older clients wrote a location in their own language.
         (country.empty() ? location.empty() || location == alliance.Location
                          : country == alliance.Country) &&
         (!search.ContainsKey("type") || search.Get<int>("type") == alliance.Type) &&
         (!search.ContainsKey("max_members") || members <= search.Get<int>("max_members")) &&
         members >= search.Get<int>("min_members") &&
         alliance.MinimumScore >= search.Get<int>("min_trophies") &&
         (isSuggestion ? Suits(realm, alliance, caller)
                       : GetTier(realm, alliance) >= search.Get<int>("min_level"));
}

// ---- procedures

Node GetId(Realm&, const Player& caller, const AttrDic&) {
  return MakeDic({{"alliance_id", std::to_string(caller.AllianceId)}, {"bills", MakeList(caller.Bills)}});
}

Node GetInfo(Realm& realm, const Player& caller, const AttrDic& arguments) {
  const Alliance& alliance = realm.Books.Alliances.Get(arguments.Get<Id>("alliance_id"));
  const auto describeMember = [&](const Member* member) {
    return DescribePlayer(realm, realm.GetPlayer(member->Player));
  };
  const bool isMember = caller.AllianceId == alliance.Id;
  const Dic info = Summarize(realm, alliance);
  SetAll(*info, {{"description", alliance.Description},
                 {"welcome_message", isMember ? alliance.Welcome : ""},
                 {"avatarId", alliance.Avatar},
                 {"allianceType", alliance.Type},
                 {"minLevel", alliance.MinimumScore},
                 {"contributions", alliance.ChestFlags},
                 {"members", MakeList(RankMembers(realm, alliance), describeMember)}});
  const List candidates = MakeList();
  for (const Candidate& candidate : alliance.Candidates) {
    // Others see their own application, for as long as it waits.
    if (!isMember && (candidate.Player != caller.Id || candidate.IsRejected)) continue;
    const Dic described = DescribePlayer(realm, realm.GetPlayer(candidate.Player));
    SetAll(*described, {{"requestedAt", candidate.AppliedAt},
                        {"message", candidate.Message},
                        {"rejected", candidate.IsRejected}});
    candidates->Add(described);
  }
  info->Set("candidates", candidates);
  if (isMember) info->Set("donations", Donations::DescribeRequests(realm, alliance));
  return MakeDic({{"alliance_info", info}});
}

Node GetMemberInfo(Realm& realm, const Player&, const AttrDic& arguments) {
  return DescribePlayer(realm, realm.GetPlayer(arguments.Get<Id>("player_id")));
}

Node Search(Realm& realm, const Player& caller, const AttrDic& arguments) {
  const List found = MakeList();
  for (const Alliance* alliance : Rank(realm)) {
    if (found->GetCount() < realm.Tables.Numbers.BoardLength && Matches(realm, *alliance, caller, arguments))
      found->Add(Summarize(realm, *alliance));
  }
  return MakeDic({{"search", found}});
}

Node Create(Realm& realm, const Player& caller, const AttrDic& arguments) {
  Alliance wish{.Country = caller.Country};
  Apply(realm, arguments, wish);
  Alliance& alliance = Found(realm, std::move(wish));
  Membership::Admit(realm, alliance, realm.Edit(caller), Role::kLeader);
  return MakeDic({{"id", std::to_string(alliance.Id)},
                  {"bill", Bills::Write(realm, caller, MakeDic({{"type", "alliance"}}))},
                  {"services", Chat::DescribeServices(caller, alliance)}});
}

Node Edit(Realm& realm, const Player& caller, const AttrDic& arguments) {
  Alliance& alliance = realm.Edit(GetOwn(realm, caller, &AllianceRole::EditAlliance));
  const Dic properties = Apply(realm, *GetDic(arguments, "properties"), alliance);
  Demand(realm.Take(realm.Paces.Edits, caller.Id), Refusal::kConflict, "These are too many changes at once.");
  realm.Tell(alliance, MakeDic({{"type", Notify::kAllianceEdited}, {"properties", properties}}));
  return MakeDic({{"properties", properties}});
}

}  // namespace

void AddRoutes(Routes& routes) {
  routes.Procedures.insert({{"alliance.id", GetId},
                            {"alliance.info", GetInfo},
                            {"alliance.member.info", GetMemberInfo},
                            {"alliance.search", Search},
                            {"alliance.create", Create},
                            {"alliance.edit", Edit}});
}

const Alliance& GetOwn(const Realm& realm, const Player& player) {
  const Alliance* alliance = realm.FindAlliance(player);
  Demand(alliance, Refusal::kForbidden, "HUD_ALLIANCE_NOT_HAS_ALLIANCE_KEY");
  return *alliance;
}

const Alliance& GetOwn(const Realm& realm, const Player& player, Permission permission) {
  const Alliance& alliance = GetOwn(realm, player);
  const auto& roles = realm.Tables.Game.GetAllianceGameData().Roles;
  Demand(Engine::At(roles, GetMember(alliance, player).Role).*permission, Refusal::kForbidden,
         "Your rank may not do this.");
  return alliance;
}

const Member& GetMember(const Alliance& alliance, const Player& player) {
  const Member* member = FindBy(alliance.Members, &Member::Player, player.Id);
  Demand(member, Refusal::kForbidden, "ALLIANCE_REFUSAL_MEMBER_KEY");
  return *member;
}

Member& GetMember(Alliance& alliance, const Player& player) {
  return const_cast<Member&>(GetMember(std::as_const(alliance), player));
}

int GetScore(const Realm& realm, const Alliance& alliance) {
  int trophies = 0;
  for (const Member& member : alliance.Members) trophies += realm.GetPlayer(member.Player).Standing.Trophies;
  return trophies * realm.Tables.Numbers.AllianceScorePercent / 100;
}

int GetTier(const Realm& realm, const Alliance& alliance) {
  const int score = GetScore(realm, alliance);
  int tier = 0;
  for (const auto& [level, needed] : realm.Tables.Game.GetAllianceGameData().LevelAlliances) {
    if (score >= needed) tier = std::max(tier, level);
  }
  return tier;
}

bool IsFull(const Realm& realm, const Alliance& alliance) {
  return std::ssize(alliance.Members) >= realm.Tables.Game.GetAllianceGameData().GetMaxMembers();
}

std::vector<const Alliance*> Rank(const Realm& realm) {
  std::multimap<int, const Alliance*, std::greater<>> byScore;
  for (const Alliance& alliance : realm.Books.Alliances.GetAll())
    byScore.emplace(GetScore(realm, alliance), &alliance);
  const auto ranked = std::views::values(byScore);
  return {ranked.begin(), ranked.end()};
}

std::vector<const Member*> RankMembers(const Realm& realm, const Alliance& alliance) {
  std::vector<const Member*> members;
  for (const Member& member : alliance.Members) members.push_back(&member);
  // The order of the client's list.
  std::ranges::sort(members, {}, [&](const Member* member) {
    const Player& player = realm.GetPlayer(member->Player);
    return std::tuple(-player.Standing.Trophies, -player.Profile.Level, std::to_string(player.Id));
  });
  return members;
}

Alliance& Found(Realm& realm, Alliance alliance) {
  alliance.Id = realm.Books.DrawSerial();
  alliance.FoundedAt = realm.GetNow();
  alliance.ChestEnd = realm.GetNow() + realm.Tables.GetAllianceSetting("alliance_chest_time");
  return realm.Books.Alliances.Add(std::move(alliance));
}

Dic Summarize(const Realm& realm, const Alliance& alliance) {
  const auto members = static_cast<int>(alliance.Members.size());
  const auto active =
      std::ranges::count_if(alliance.Members, [](const Member& member) { return member.DailyFlags > 0; });
  const auto waiting = std::ranges::count(alliance.Candidates, false, &Candidate::IsRejected);
  return MakeDic({{"id", std::to_string(alliance.Id)},
                  {"name", alliance.Name},
                  {"tag", std::to_string(alliance.Id)},
                  {"avatar", alliance.Avatar},
                  {"type", alliance.Type},
                  {"minPowerToJoin", alliance.MinimumScore},
                  {"member_count", members},
                  {"member_num_for_search", members},
                  {"requests", waiting},
                  {"score", GetScore(realm, alliance)},
                  {"level", GetTier(realm, alliance)},
                  {"location", alliance.Location},
                  {"country_code", alliance.Country},
                  {"activityIndicator", active},
                  {"newAlliance", realm.GetNow() < alliance.FoundedAt + kYouth}});
}

Dic DescribeMembership(const Realm& realm, const Player& player) {
  const Alliance* alliance = realm.FindAlliance(player);
  if (!alliance) return nullptr;
  const Member& member = GetMember(*alliance, player);
  return MakeDic({{"id", std::to_string(alliance->Id)},
                  {"name", alliance->Name},
                  {"avatar", alliance->Avatar},
                  {"icon", alliance->Avatar},
                  {"country_code", alliance->Country},
                  {"role", member.Role},
                  {"total_members", std::ssize(alliance->Members)},
                  {"join_ts", member.JoinedAt}});
}

Dic DescribePlayer(const Realm& realm, const Player& player) {
  Dic described = MakeDic({{"id", std::to_string(player.Id)},
                           {"name", player.Name},
                           {"level", player.Profile.Level},
                           {"power", player.Standing.Trophies},
                           {"league", player.Standing.League},
                           {"country_code", player.Country}});
  if (const Alliance* alliance = realm.FindAlliance(player)) {
    const Member& member = GetMember(*alliance, player);
    SetAll(*described, {{"allianceId", std::to_string(alliance->Id)},
                        {"allianceName", alliance->Name},
                        {"allianceAvatarId", alliance->Avatar},
                        {"memberType", member.Role},
                        {"daily_flags_contributions", member.DailyFlags},
                        {"weekly_flags_contributions", member.WeeklyFlags},
                        {"weekly_cards_donation", member.WeeklyCards}});
  }
  return described;
}

Dic MakeNotification(int type, const Player& player) {
  return MakeDic({{"type", type}, {"user_id", std::to_string(player.Id)}, {"user_name", player.Name}});
}

}  // namespace Server::Alliances
