#include "game/battle/driver/MatchResult.h"

#include <charconv>

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrValue.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/chests/ChestUtils.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/PlayerServices.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"

namespace KT {
namespace {

using Model::User::UserData;
using Quarrow::Attributes::AttrDic;

std::optional<std::uint64_t> ReadUserId(std::string_view text) {
  std::uint64_t id = 0;
  const auto [end, error] = std::from_chars(text.begin(), text.end(), id);
  return error == std::errc() && end == text.end() ? std::optional(id) : std::nullopt;
}

void AddChest(const AttrDic& won, UserData& player) {
  const auto* model = player.GetGameDataRef().GetChests().FindByNameId(won.GetValue("name_id")->ToString());
  if (!model) return;
  // The victory may have led to a new league, and then the chest is one of that league's.
  const auto* league =
      player.GetGameDataRef().GetLeagues().GetLeagueForIndex(player.ExpectedLeagueWin, player.GetTrophies());
  const auto chest = Engine::Make<Model::User::Chests::ChestInstance>(model, won.GetValue("slot")->ToInt(),
                                                                      Engine::Require(league)->LeagueID);
  chest->SetOpenTime(won.GetValue("open_time")->ToInt());
  player.GetChests().push_back(chest);
  player.PendingBattleChestToSee = chest->SlotId;
  if (const Service<Model::User::IChestOpenings> openings; openings) openings->CheckChestStatus();
}

void ExpectLadder(const AttrDic& entry, UserData& player) {
  const int trophies = entry.GetValue("trophies")->ToInt();
  player.ExpectedWinTrophies = std::max(trophies, 0);
  player.ExpectedLoseTrophies = std::min(trophies, 0);
  const auto& leagues = player.GetGameDataRef().GetLeagues();
  const std::string name = entry.GetValue("league")->ToString();
  const int total = player.GetTrophies() + trophies;
  const auto* league =
      name.empty() ? leagues.GetLeagueForTrophies(total, false) : leagues.GetLeagueForName(name, total);
  player.ExpectedLeagueWin = player.ExpectedLeagueLose =
      league ? league->LeagueIndex : player.GetCurrentLeagueId();

  // The largest number says that the rank stays.
  const int rank = entry.Has("rank") ? entry.GetValue("rank")->ToInt() : std::numeric_limits<int>::max();
  if (rank >= 1) player.ExpectedRankWin = rank;
  if (entry.Has("rank_reward")) {
    player.ExpectedLeagueRankWinRewards =
        Model::Chests::ChestUtils::ParseRewards(player.GetGameDataRef(), *entry.Get("rank_reward")->AsDic());
  }
}

}  // namespace

MatchResult MatchResult::Book(const AttrDic& result, std::uint64_t userId, UserData& player) {
  MatchResult flags;
  auto own = Engine::Make<AttrDic>();
  for (const auto& [key, value] : result.GetEntries()) {
    const std::optional<std::uint64_t> id = ReadUserId(key);
    if (!id) continue;
    if (*id == userId) own = value->AsDic();
    (*id == userId ? flags.PlayerFlags : flags.OpponentFlags) = value->AsDic()->GetValue("flags")->ToInt();
  }
  player.CurrentAllianceChestContributions += flags.PlayerFlags;
  ExpectLadder(*own, player);
  if (own->Has("chest")) AddChest(*own->Get("chest")->AsDic(), player);
  return flags;
}

}  // namespace KT
