#include "server/matches/Duels.h"

#include "server/tables/SavedGames.h"

namespace Server::Duels {
namespace {

/// More than anybody loses between two saved games.
constexpr std::size_t kMost = 5;

}  // namespace

void Begin(Realm& realm, Id player, const std::string& matchId) {
  Append(realm.Books.Players.Edit(player).Duels, {.MatchId = matchId}, kMost);
}

void End(Player& player, const std::string& matchId, const Dic& result) {
  EraseBy(player.Duels, &Duel::MatchId, matchId);
  Append(player.Duels, {matchId, true, result}, kMost);
}

void BreakOff(Realm& realm) {
  for (const Player& player : realm.Books.Players.GetAll()) {
    if (!FindBy(player.Duels, &Duel::IsOver, false)) continue;
    for (Duel& duel : realm.Edit(player).Duels) duel.IsOver = true;
  }
}

void Confirm(Realm& realm, const Player& player, AttrDic& game) {
  const auto isSeen = SavedGames::TakeList(game, "SeenDuels");
  const auto isSettled = [&](const Duel& duel) { return duel.IsOver && isSeen(duel.MatchId); };
  if (std::ranges::any_of(player.Duels, isSettled)) std::erase_if(realm.Edit(player).Duels, isSettled);
}

void AddPushes(const Realm& realm, const Player& player, AttrDic& pushes) {
  for (const Duel& duel : player.Duels) {
    if (!duel.IsOver) continue;
    const Dic arguments = MakeDic({{"match_id", duel.MatchId}});
    if (duel.Result) arguments->Set("result", duel.Result);
    pushes.Set(
        duel.MatchId,
        MakeDic({{"cid", duel.MatchId}, {"cmd", "duel.ended"}, {"ts", realm.GetNow()}, {"args", arguments}}));
  }
}

}  // namespace Server::Duels
