#include "server/social/AllianceGoals.h"

#include "game/model/alliances/AllianceChestData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/model/season/SeasonModel.h"
#include "server/social/Alliances.h"
#include "server/social/Gifts.h"
#include "server/tables/Cards.h"

namespace Server::AllianceGoals {
namespace {

using KT::Model::Game::Resource;
using KT::Model::Game::AllianceData::AllianceChestInfo;
using KT::Model::Game::Season::MilestoneReward;

constexpr Seconds kWeek = 7 * kDay;
/// So many gifts that don't decay may lie in the inbox of a member who has won no trophies in this season.
constexpr std::ptrdiff_t kMostLastingGifts = 50;

/// The common cards are towers, since no other chest that costs nothing holds any.
Rewards RollChest(Realm& realm, const Player& player, int tier, int cards) {
  const Numbers& numbers = realm.Tables.Numbers;
  const Cards::Reach all{
      .League = realm.Tables.GetLeague(player.Standing.League).LeagueIndex, .Tier = tier, .Towers = true};
  const Cards::Reach towers{.Tier = tier, .Dragons = false, .Spells = false, .Towers = true};
  const int rare = cards * numbers.AllianceChestRarePercent / 100;
  const int epic = cards * numbers.AllianceChestEpicPercent / 100;
  Rewards rewards{.Gold = cards * numbers.AllianceChestGoldPerCard};
  const auto deal = [&](const Cards::Reach& reach, Cards::Rarity rarity, int amount) {
    Cards::Deal(realm.Dice, Cards::Find(realm.Tables, reach, rarity), amount, rewards);
  };
  deal(towers, Cards::Rarity::Common, cards - rare - epic);
  deal(all, Cards::Rarity::Rare, rare);
  deal(all, Cards::Rarity::Epic, epic);
  return rewards;
}

Dic Describe(const MilestoneReward& reward) {
  if (reward.ChestModelReward) return Gifts::DescribeReward(reward.ChestModelReward->NameId, 1);
  const Resource resource = reward.Resource.value_or(Resource());
  return Gifts::DescribeReward(resource.ResourceType == Resource::Type::GEMS ? "Gems" : "Gold",
                               resource.Amount);
}

std::chrono::weekday GetWeekday(Seconds time) {
  return std::chrono::weekday(std::chrono::sys_days(std::chrono::days(time / kDay)));
}

// ---- procedures

Node GetChest(Realm& realm, const Player& caller, const AttrDic&) {
  const Alliance& alliance = Alliances::GetOwn(realm, caller);
  Advance(realm, alliance);
  return MakeDic({{"id", std::to_string(alliance.Id) + "-" + std::to_string(alliance.ChestEnd)},
                  {"finish_time", alliance.ChestEnd},
                  {"weekend", GetWeekday(alliance.ChestEnd).iso_encoding() > 5}});
}

}  // namespace

void AddRoutes(Routes& routes) {
  routes.Procedures.insert({{"alliance_chest.info", GetChest}, {"alliance.chest.process", GetChest}});
}

void AddVictory(Realm& realm, Player& player, int flags, int trophies) {
  if (player.AllianceId == 0) return;
  Alliance& alliance = realm.Edit(Alliances::GetOwn(realm, player));
  Advance(realm, alliance);

  Member& member = Alliances::GetMember(alliance, player);
  flags = std::clamp(
      realm.Tables.GetAllianceSetting(AllianceChestInfo::kMaxContributions) - member.DailyFlags, 0, flags);
  for (int* count :
       {&member.DailyFlags, &member.WeeklyFlags, &alliance.ChestFlags, &player.Statistics.AllianceFlags})
    *count += flags;
  AddTrophies(realm, player, trophies);

  // The numbers come with the alliance when a mate looks at it.
  if (!realm.Take(realm.Paces.Victories, player.Id))
    return realm.NoteRefusal(player.Id, "news of a victory", "These are too many at once.");
  realm.Tell(alliance, MakeDic({{"type", Notify::kFlagsWon},
                                {"alliance_id", std::to_string(alliance.Id)},
                                {"user_id", std::to_string(player.Id)},
                                {"league", player.Standing.League},
                                {"level", player.Profile.Level},
                                {"score", player.Standing.Trophies},
                                {"flags", flags},
                                {"alliance_level", Alliances::GetTier(realm, alliance)},
                                {"alliance_score", Alliances::GetScore(realm, alliance)},
                                {"alliance_contributions", alliance.ChestFlags}}));
}

void AddTrophies(Realm& realm, const Player& player, int trophies) {
  const Alliance* own = realm.FindAlliance(player);
  if (!own || trophies == 0) return;
  Alliance& alliance = realm.Edit(*own);
  Alliances::GetMember(alliance, player).SeasonTrophies += trophies;
  const int before = std::exchange(alliance.SeasonTrophies, alliance.SeasonTrophies + trophies);
  for (const auto& milestone : realm.Tables.Game.GetSeasons().Milestones) {
    if (milestone.Trophies <= before || milestone.Trophies > alliance.SeasonTrophies) continue;
    for (const Member& member : alliance.Members) {
      const Player& earner = realm.GetPlayer(member.Player);
      // After a year away, hundreds would wait.
      if (member.SeasonTrophies == 0 &&
          std::ranges::count(earner.Gifts, false, &Gift::Decays) >= kMostLastingGifts)
        continue;
      Gifts::Award(realm, earner, Gifts::kMilestone,
                   MakeDic({{"level", milestone.Level}, {"rewards", MakeList(milestone.Rewards, Describe)}}));
    }
  }
}

void OpenChest(Realm& realm, Alliance& alliance) {
  const auto& settings = realm.Tables.Game.GetAllianceGameData();
  const auto level =
      static_cast<int>(std::ranges::count_if(settings.AllianceChestLevel, [&](const auto& row) {
        return row.Contributions <= alliance.ChestFlags;
      }));
  const int tier = Alliances::GetTier(realm, alliance);
  const auto* contents = realm.Tables.Game.GetChests().GetAllianceChestByTierAndLevel(tier, level);

  // As in the client's list, more trophies are ahead among equals. Handing out a chest changes the members.
  std::vector<Member> ranking;
  for (const Member* member : Alliances::RankMembers(realm, alliance)) ranking.push_back(*member);
  std::ranges::stable_sort(ranking, std::greater(), &Member::DailyFlags);
  int place = 0;
  for (const Member& member : ranking) {
    const auto* bonus = settings.GetChestLeaderBoardByRanking(++place);
    const Player& player = realm.GetPlayer(member.Player);
    const bool hasHelped =
        member.DailyFlags >= realm.Tables.GetAllianceSetting(AllianceChestInfo::kMinContributions);
    if (!contents || contents->Cards == 0 || !hasHelped) continue;
    ++realm.Edit(player).Statistics.AllianceChests;
    if (player.IsMadeUp()) continue;
    const float extra = bonus ? bonus->QuantityExtra : 0;
    const auto cards = static_cast<int>(std::lround(static_cast<float>(contents->Cards) * (1 + extra)));
    const Dic params = Cards::Describe(RollChest(realm, player, tier, cards));
    SetAll(*params, {{"level", level},
                     {"max_level", std::ssize(settings.AllianceChestLevel)},
                     {"position", place},
                     {"extra", extra}});
    Gifts::Award(realm, player, Gifts::kChest, params);
  }

  alliance.ChestFlags = 0;
  for (Member& member : alliance.Members) member.DailyFlags = 0;
}

void Advance(Realm& realm, const Alliance& alliance) {
  const Seconds now = realm.GetNow();
  if (now < alliance.ChestEnd) return;
  Alliance& edited = realm.Edit(alliance);
  OpenChest(realm, edited);

  const Seconds length = realm.Tables.GetAllianceSetting("alliance_chest_time");
  const Seconds ended = std::exchange(edited.ChestEnd, now + length - (now - alliance.ChestEnd) % length);
  if (ended / kWeek == edited.ChestEnd / kWeek) return;
  for (Member& member : edited.Members) member.WeeklyFlags = member.WeeklyCards = 0;
}

}  // namespace Server::AllianceGoals
