#include "server/matches/Replays.h"

#include "engine/core/Base64.h"
#include "game/model/leagues/LeagueModel.h"
#include "server/matches/Sparring.h"
#include "server/rules/Battles.h"
#include "server/social/Boards.h"

namespace Server::Replays {
namespace {

/// Oldest first.
std::vector<const Replay*> FindOf(const Realm& realm, const std::string& league) {
  std::vector<const Replay*> replays;
  for (const Replay& replay : realm.Books.Replays.GetAll()) {
    if (replay.League == league) replays.push_back(&replay);
  }
  std::ranges::stable_sort(replays, {}, &Replay::Time);
  return replays;
}

Dic DescribeSide(const Realm& realm, const AttrDic& fighter, int flags) {
  const Player& player = realm.GetPlayer(fighter.Get<Id>("id"));
  Dic side = fighter.Clone();
  SetAll(*side, {{"flags_won", flags}, {"rank", Boards::GetPlace(realm, player)}});
  if (player.AllianceId != 0) side->SetValue("alliance_id", std::to_string(player.AllianceId));
  return side;
}

void FillUp(Realm& realm, const std::string& league) {
  std::vector<const Player*> players;
  for (const Player& player : realm.Books.Players.GetAll()) {
    if (player.IsMadeUp() && player.Standing.League == league) players.push_back(&player);
  }
  if (players.size() < 2) return;
  // Each fights the next one, so that no battle seems to be listed twice.
  players = realm.Dice.Draw(players, static_cast<int>(players.size()));

  const auto isRecent = [&](const Replay* replay) { return replay->Time + kDay > realm.GetNow(); };
  const auto recent = static_cast<int>(std::ranges::count_if(FindOf(realm, league), isRecent));
  const int wanted = realm.Tables.Numbers.MadeUpReplaysPerLeague;
  for (int missing = wanted - recent; missing > 0; --missing) {
    std::vector<const Player*> pair(players.begin(), players.begin() + 2);
    std::ranges::rotate(players, players.begin() + 1);
    std::ranges::sort(pair, std::greater(), &Player::Id);
    const ByTeam<Dic> fighters{Battles::DescribeFighter(realm, *pair[0]),
                               Battles::DescribeFighter(realm, *pair[1])};
    const std::string matchId = realm.DrawName("sparring");
    Referee referee(realm.Tables.Game, matchId, fighters);
    const std::string turns = Spar(referee, realm.Dice);
    // Spread over the last day, the latest battle last.
    const int share = kDay / wanted;
    const Seconds time = realm.GetNow() - realm.Dice.Between((missing - 1) * share, missing * share - 1);
    Keep(realm, matchId, time, fighters, referee.GetFlags(), turns, referee.DescribeCourse());
  }
}

Dic Describe(const Replay& replay) {
  return MakeDic({{"match_id", replay.MatchId},
                  {"left_player", replay.Left},
                  {"right_player", replay.Right},
                  {"time", replay.Time},
                  {"views", replay.Views}});
}

/// Newest first.
List DescribeChannel(Realm& realm, const AttrDic& arguments,
                     const std::function<Dic(const Replay&)>& describe) {
  const std::string& league = realm.Tables.GetLeague(arguments.Get<std::string>("channel")).LeagueID;
  FillUp(realm, league);
  const std::vector<const Replay*> replays = FindOf(realm, league);
  return MakeList(std::views::reverse(replays), [&](const Replay* replay) { return describe(*replay); });
}

Node ListChannel(Realm& realm, const Player&, const AttrDic& arguments) {
  return MakeDic({{"has_min_version", true}, {"list", DescribeChannel(realm, arguments, Describe)}});
}

Node View(Realm& realm, const Player&, const AttrDic& arguments) {
  auto replays = realm.Books.Replays.GetAll();
  const Replay* replay = FindBy(replays, &Replay::MatchId, arguments.Get<std::string>("match_id"));
  // It has made room for a later one since the list was read. A refusal would end the client's session.
  if (!replay) return nullptr;
  ++realm.Books.Replays.Edit(*replay).Views;
  return MakeDic({{"blob", replay->Turns}});
}

}  // namespace

void AddRoutes(Routes& routes) {
  routes.Queries["match_replays.tv.list"] = ListChannel;
  routes.Commands["match_replays.tv.view_replay"] = View;
}

Dic DescribeInFull(Realm& realm, const AttrDic& arguments) {
  const List battles = DescribeChannel(realm, arguments, [](const Replay& replay) -> Dic {
    if (!replay.Course) return nullptr;
    Dic described = Describe(replay);
    SetAll(*described, {{"turns_data", replay.Turns}, {"modified", false}});
    for (const std::string& key : replay.Course->GetKeys()) described->Set(key, replay.Course->Get(key));
    return described;
  });
  const List list = MakeList();
  for (const Node& battle : battles->GetElements()) {
    if (battle) list->Add(battle);
  }
  return MakeDic({{"list", list}});
}

void Keep(Realm& realm, const std::string& matchId, Seconds time, const ByTeam<Dic>& fighters,
          const ByTeam<int>& flags, std::string_view turns, const Dic& course) {
  if (turns.empty()) return;
  const Dic& better =
      std::ranges::max(fighters, {}, [](const Dic& fighter) { return fighter->Get<int>("trophies"); });
  const auto league = better->Get<std::string>("league");
  realm.Books.Replays.Add({.Id = realm.Books.DrawSerial(),
                           .MatchId = matchId,
                           .League = league,
                           .Time = time,
                           .Left = DescribeSide(realm, *fighters[0], flags[0]),
                           .Right = DescribeSide(realm, *fighters[1], flags[1]),
                           .Turns = Engine::ToBase64(turns),
                           .Course = course});
  const std::vector<const Replay*> replays = FindOf(realm, league);
  // More than one where the limit has been lowered.
  const std::ptrdiff_t surplus = std::ssize(replays) - realm.Tables.Numbers.ReplaysPerLeague;
  for (std::ptrdiff_t i = 0; i < surplus; ++i) realm.Books.Replays.Remove(replays[i]->Id);
}

}  // namespace Server::Replays
