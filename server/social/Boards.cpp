#include "server/social/Boards.h"

#include "server/social/Alliances.h"
#include "server/social/Inbox.h"
#include "server/tables/Cards.h"
#include "server/tables/Ladder.h"

namespace Server::Boards {
namespace {

constexpr std::array kSeasonNames = {"SEASON_NAME_KEY", "SEASON_2_NAME_KEY", "SEASON_3_NAME_KEY",
                                     "SEASON_4_NAME_KEY"};
constexpr char kLastSeasonName[] = "SEASON_LAST_NAME_KEY";
/// So many of the last season's best are shown.
constexpr std::size_t kPodium = 3;
/// So many of those who have fought in the last season hear how it ended. In a large world, writing to
/// everybody would keep all others waiting.
constexpr int kMostNews = 200;

using Rows = std::vector<Dic>;
using PlayerRanking = std::vector<const Player*>;
using AllianceRanking = std::vector<const Alliance*>;

std::string GetSeasonId(const Realm& realm) {
  return std::to_string(realm.Books.GetCommons().SeasonEnd);
}

const char* GetSeasonName(const Realm& realm) {
  const auto season =
      static_cast<std::size_t>(realm.Books.GetCommons().SeasonEnd / realm.Tables.Numbers.SeasonLength);
  return Engine::At(kSeasonNames, season % kSeasonNames.size());
}

int GetPrize(const Realm& realm, int place) {
  for (const PrizeRow& prize : realm.Tables.SeasonPrizes) {
    if (place <= prize.Place) return prize.Gems;
  }
  return 0;
}

int GetShareOfPrize(const Alliance& alliance, const Member& member, int prize) {
  std::int64_t total = 0;
  for (const Member& other : alliance.Members) total += other.SeasonTrophies;
  return total == 0 ? 0 : static_cast<int>(std::int64_t{prize} * member.SeasonTrophies / total);
}

/// Best first, and the older one among equals. Those in training are on no board.
template <class Filter>
PlayerRanking RankPlayers(const Realm& realm, Filter counts) {
  // In a large world it takes long to look a number up for each comparison.
  std::vector<std::pair<int, const Player*>> byTrophies;
  for (const Player& player : realm.Books.Players.GetAll()) {
    if (player.Standing.Step > 0 && counts(player))
      byTrophies.emplace_back(player.Standing.Trophies, &player);
  }
  std::ranges::stable_sort(byTrophies, std::greater(), &std::pair<int, const Player*>::first);
  const auto players = std::views::values(byTrophies);
  return {players.begin(), players.end()};
}

/// Of one country, or of all where it is empty.
PlayerRanking RankPlayersOf(const Realm& realm, const std::string& country) {
  return RankPlayers(realm,
                     [&](const Player& player) { return country.empty() || player.Country == country; });
}

AllianceRanking ChooseOf(AllianceRanking alliances, const std::string& country) {
  if (!country.empty())
    std::erase_if(alliances, [&](const Alliance* other) { return other->Country != country; });
  return alliances;
}

/// Behind the last for one that isn't ranked.
template <class Record>
int GetPlaceIn(const std::vector<const Record*>& ranking, const Record& record) {
  return static_cast<int>(std::ranges::find(ranking, &record) - ranking.begin()) + 1;
}

Dic DescribeRow(const Realm&, const Player& player, int place) {
  return MakeDic({{"id", std::to_string(player.Id)},
                  {"name", player.Name},
                  {"level", player.Profile.Level},
                  {"score", player.Standing.Trophies},
                  {"herd", player.Profile.CardsFound},
                  {"position", place},
                  {"country_code", player.Country}});
}

/// The prize goes by the place among all, also on a country's board.
Dic DescribeRow(const Realm& realm, const Alliance& alliance, int place, const AllianceRanking& all) {
  Dic row = Alliances::Summarize(realm, alliance);
  const int prize = GetPrize(realm, GetPlaceIn(all, alliance));
  SetAll(*row, {{"position", place}, {"reward", MakeDic({{"gems", prize}})}});
  return row;
}

/// Alliances take the ranking of all as well.
template <class Record, class... All>
Rows DescribeTop(const Realm& realm, const std::vector<const Record*>& ranking, std::size_t length,
                 const All&... all) {
  Rows rows;
  for (const Record* record : ranking | std::views::take(length))
    rows.push_back(DescribeRow(realm, *record, static_cast<int>(rows.size()) + 1, all...));
  return rows;
}

template <class Record, class... All>
Dic DescribeBoard(const Realm& realm, const std::vector<const Record*>& ranking, const Rows& lastSeason,
                  const All&... all) {
  const auto length = static_cast<std::size_t>(realm.Tables.Numbers.BoardLength);
  return MakeDic({{"current_season_id", GetSeasonId(realm)},
                  {"name", GetSeasonName(realm)},
                  {"end", realm.Books.GetCommons().SeasonEnd},
                  {"top", MakeList(DescribeTop(realm, ranking, length, all...))},
                  {"prev", MakeDic({{"name", kLastSeasonName}, {"top", MakeList(lastSeason)}})}});
}

void RememberPodium(Realm& realm, const PlayerRanking& players, const AllianceRanking& alliances) {
  Commons& commons = realm.Books.EditCommons();
  commons.LastPlayers = DescribeTop(realm, players, kPodium);
  commons.LastAlliances = DescribeTop(realm, alliances, kPodium, alliances);
}

void AwardPrizes(Realm& realm, const AllianceRanking& ranking) {
  int place = 0;
  for (const Alliance* ranked : ranking) {
    const int prize = GetPrize(realm, ++place);
    for (const Member& member : ranked->Members) {
      if (const int gems = GetShareOfPrize(*ranked, member, prize); gems > 0)
        Inbox::SendPrize(realm, realm.GetPlayer(member.Player), place, gems);
    }
    Alliance& alliance = realm.Edit(*ranked);
    alliance.SeasonTrophies = 0;
    for (Member& member : alliance.Members) member.SeasonTrophies = 0;
  }
}

void SendNews(Realm& realm, const PlayerRanking& ranking) {
  const Seconds firstDay = (realm.Books.GetCommons().SeasonEnd - realm.Tables.Numbers.SeasonLength) / kDay;
  int place = 0, sent = 0;
  for (const Player* player : ranking) {
    ++place;
    if (player->IsMadeUp() || player->Statistics.LastDayWithWin < firstDay) continue;
    Inbox::SendNewSeason(realm, *player, place);
    if (++sent == kMostNews) return;
  }
}

void LimitTrophies(Realm& realm) {
  for (const Player& player : realm.Books.Players.GetAll()) {
    const int excess = player.Standing.Trophies - realm.Tables.Numbers.SeasonTrophiesLimit;
    if (excess <= 0) continue;
    realm.Edit(player).Standing = Ladder::Move(realm.Tables, player.Standing, -excess);
    const Dic resources = MakeDic({{"score", player.Standing.Trophies}, {"league", player.Standing.League}});
    realm.Tell(player.Id, MakeDic({{"type", Notify::kSeasonEnd}, {"resources", resources}}));
  }
}

// ---- queries

Node GetPlayers(Realm& realm, const Player& caller, const AttrDic& arguments) {
  const auto ranking = RankPlayersOf(realm, arguments.Get<std::string>("country_code"));
  Dic board = DescribeBoard(realm, ranking, realm.Books.GetCommons().LastPlayers);
  board->Set("user", DescribeRow(realm, caller, GetPlaceIn(ranking, caller)));
  return board;
}

Node GetAlliances(Realm& realm, const Player& caller, const AttrDic& arguments) {
  const AllianceRanking all = Alliances::Rank(realm);
  const AllianceRanking ranking = ChooseOf(all, arguments.Get<std::string>("country_code"));
  Dic board = DescribeBoard(realm, ranking, realm.Books.GetCommons().LastAlliances, all);
  const Alliance* own = realm.FindAlliance(caller);
  const bool isListed = own && std::ranges::count(ranking, own) > 0;
  board->Set("own", isListed ? DescribeRow(realm, *own, GetPlaceIn(ranking, *own), all) : MakeDic());
  return board;
}

Node GetFriends(Realm& realm, const Player& caller, const AttrDic& arguments) {
  const Dic friends = GetDic(arguments, "friends");
  const auto isFriend = [&](const Link& link) {
    return GetList(*friends, link.Provider)->Contains(Quarrow::Attributes::MakeValue(link.ExternalId));
  };
  const auto ranking = RankPlayers(realm, [&](const Player& player) {
    return &player == &caller || std::ranges::any_of(player.Account.Links, isFriend);
  });
  return MakeList(DescribeTop(realm, ranking, ranking.size()));
}

Node GetProfile(Realm& realm, const Player&, const AttrDic& arguments) {
  const Player& player = realm.GetPlayer(arguments.Get<Id>("id"));
  const Statistics& statistics = player.Statistics;
  Dic profile = MakeDic({{"name", player.Name},
                         {"country_code", player.Country},
                         {"level", player.Profile.Level},
                         {"league", player.Standing.League},
                         {"league_step", player.Standing.Step},
                         {"score", player.Standing.Trophies},
                         {"contributions", MakeDic({{"cards_donated", statistics.CardsDonated},
                                                    {"mana_donated", statistics.ManaDonated},
                                                    {"alliance_flags", statistics.AllianceFlags},
                                                    {"alliance_chests", statistics.AllianceChests}})},
                         {"player_stats", MakeDic({{"wins", statistics.Wins},
                                                   {"three_flags_wins", statistics.ThreeFlagWins},
                                                   {"max_score", statistics.MostTrophies},
                                                   {"favorite_dragon", player.Profile.FavoriteCard},
                                                   {"cards_found", player.Profile.CardsFound},
                                                   {"defenses_unlocked", player.Profile.DefensesUnlocked}})},
                         {"defenses", Cards::DescribeTowers(player.Profile)},
                         {"deck", Cards::DescribeDeck(player.Profile)}});
  if (const Dic membership = Alliances::DescribeMembership(realm, player))
    profile->Set("alliance", membership);
  return profile;
}

Node GetTournament(Realm& realm, const Player& caller, const AttrDic&) {
  const Dic season = MakeDic({{"id", GetSeasonId(realm)},
                              {"name", GetSeasonName(realm)},
                              {"end", realm.Books.GetCommons().SeasonEnd}});
  const Alliance* alliance = realm.FindAlliance(caller);
  if (!alliance) return MakeDic({{"season", season}});

  const int place = GetPlaceIn(Alliances::Rank(realm), *alliance);
  const int prize = GetPrize(realm, place);
  SetAll(*season, {{"position", place},
                   {"score", Alliances::GetScore(realm, *alliance)},
                   {"rewards", MakeDic({{"gems", prize}})}});
  const List members = MakeList(Alliances::RankMembers(realm, *alliance), [&](const Member* member) {
    return MakeDic({{"id", std::to_string(member->Player)},
                    {"contributions", member->SeasonTrophies},
                    {"rewards", MakeDic({{"gems", GetShareOfPrize(*alliance, *member, prize)}})}});
  });
  return MakeDic({{"season", season},
                  {"leaderboard", members},
                  {"milestones", MakeDic({{"max_trophies_won", alliance->SeasonTrophies}})}});
}

// ---- procedures

Node RankAllPlayers(Realm& realm, const Player& caller, const AttrDic&) {
  const auto ranking = RankPlayersOf(realm, "");
  const Dic best = MakeDic();
  for (const Player* player : ranking | std::views::take(realm.Tables.Numbers.BoardLength))
    best->Set(std::to_string(best->GetCount() + 1), Alliances::DescribePlayer(realm, *player));
  return MakeDic({{"ranking", best},
                  {"me", Alliances::DescribePlayer(realm, caller)},
                  {"my_rank", GetPlaceIn(ranking, caller)}});
}

Node RankAllAlliances(Realm& realm, const Player& caller, const AttrDic&) {
  const auto ranking = Alliances::Rank(realm);
  const Dic best = MakeDic();
  for (const Alliance* alliance : ranking | std::views::take(realm.Tables.Numbers.BoardLength))
    best->Set(std::to_string(best->GetCount() + 1), Alliances::Summarize(realm, *alliance));
  Dic answer = MakeDic({{"ranking", best}});
  if (const Alliance* own = realm.FindAlliance(caller)) {
    const Dic summary = Alliances::Summarize(realm, *own);
    summary->SetValue("rank", GetPlaceIn(ranking, *own));
    answer->Set("me", summary);
  }
  return answer;
}

}  // namespace

void AddRoutes(Routes& routes) {
  routes.Queries.insert({{"leaderboard", GetPlayers},
                         {"leaderboard.local", GetPlayers},
                         {"alliance.leaderboard", GetAlliances},
                         {"alliance.leaderboard.local", GetAlliances},
                         {"social_leaderboard", GetFriends},
                         {"profile.info", GetProfile},
                         {"alliance.tournament", GetTournament}});
  routes.Procedures.insert({{"players.ranking", RankAllPlayers}, {"alliance.ranking", RankAllAlliances}});
  // A client can only remind the backend of the time.
  routes.Commands["force_season_end"] = [](Realm& realm, const Player&, const AttrDic&) {
    Advance(realm);
    return nullptr;
  };
}

Dic DescribeSeason(const Realm& realm) {
  const Numbers& numbers = realm.Tables.Numbers;
  const Seconds end = realm.Books.GetCommons().SeasonEnd;
  return MakeDic({{"end", end},
                  {"next_end", end + numbers.SeasonLength},
                  {"trophies_limit", numbers.SeasonTrophiesLimit}});
}

int GetPlace(const Realm& realm, const Player& player) {
  return GetPlaceIn(RankPlayersOf(realm, ""), player);
}

void Advance(Realm& realm) {
  const Seconds now = realm.GetNow();
  const Seconds end = realm.Books.GetCommons().SeasonEnd;
  if (now < end) return;
  const PlayerRanking players = RankPlayersOf(realm, "");
  const AllianceRanking alliances = Alliances::Rank(realm);
  RememberPodium(realm, players, alliances);
  if (end != 0) {
    AwardPrizes(realm, alliances);
    SendNews(realm, players);
    LimitTrophies(realm);
  }
  const Seconds length = realm.Tables.Numbers.SeasonLength;
  realm.Books.EditCommons().SeasonEnd = now + length - (end == 0 ? 0 : (now - end) % length);
}

}  // namespace Server::Boards
