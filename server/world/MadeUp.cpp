#include "server/world/MadeUp.h"

#include <cmath>

#include "engine/core/Console.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/dragons/DragonModel.h"
#include "server/social/AllianceGoals.h"
#include "server/social/Alliances.h"
#include "server/social/Chat.h"
#include "server/social/Donations.h"
#include "server/social/Gifts.h"
#include "server/social/Inbox.h"
#include "server/social/Membership.h"
#include "server/tables/Cards.h"
#include "server/tables/Ladder.h"

namespace Server::MadeUp {
namespace {

using KT::Model::Game::AllianceData::CountryData;

/// Far below the ids that devices invent, and above those that tests do.
constexpr Id kFirstId = 1'000'000'000;

/// In a large world, only so many players have good and bad days, and only so many of the newest ones can be
/// invited: looking at everybody would keep all others waiting.
constexpr int kMostLookedAt = 1000;
/// In a week. The others' turn comes later.
constexpr int kMostInvited = 5;

bool IsDue(const Realm& realm, Seconds since) {
  return since + realm.Tables.Numbers.MadeUpAnswerTime <= realm.GetNow();
}

/// The member of the highest rank, since damaged books may have lost the leader.
const Player& GetLeader(const Realm& realm, const Alliance& alliance) {
  return realm.GetPlayer(std::ranges::min_element(alliance.Members, {}, &Member::Role)->Player);
}

void AnswerApplications(Realm& realm, const Alliance& alliance) {
  const Player& leader = GetLeader(realm, alliance);
  if (!leader.IsMadeUp()) return;
  for (const Candidate& candidate : std::vector(alliance.Candidates)) {
    if (!candidate.IsRejected && IsDue(realm, candidate.AppliedAt) && !Alliances::IsFull(realm, alliance))
      Membership::Accept(realm, alliance, leader, realm.GetPlayer(candidate.Player));
  }
}

/// One after the other, and to real players only: their own requests wait for those. What became due while
/// the backend didn't run is given as well.
void AnswerRequests(Realm& realm, const Alliance& alliance, const std::vector<const Player*>& mates) {
  for (std::size_t i = 0; i < alliance.Requests.size(); ++i) {
    const Request& request = alliance.Requests[i];
    if (realm.GetPlayer(request.Player).IsMadeUp()) continue;
    while (IsDue(realm, request.AnsweredAt)) {
      const Seconds time = request.AnsweredAt + realm.Tables.Numbers.MadeUpAnswerTime;
      const auto donor = std::ranges::find_if(
          mates, [&](const Player* mate) { return !Donations::FindObstacle(realm, request, *mate, time); });
      if (donor == mates.end()) break;
      Donations::Give(realm, realm.Edit(alliance).Requests[i], **donor, time);
    }
  }
}

/// One of them asks for mana, and one for a card that everybody has.
void MakeRequests(Realm& realm, const std::vector<const Player*>& mates) {
  const int card = realm.Tables.Game.FindUnitByNameId("fire_01")->Id;
  if (Donations::MayAsk(realm, *mates.front(), card)) Donations::Ask(realm, *mates.front(), card);
  if (Donations::MayAsk(realm, *mates.back(), 0)) Donations::Ask(realm, *mates.back(), 0);
}

void WinFlags(Realm& realm, const Alliance& alliance, const Player& mate) {
  const int most = realm.Tables.Numbers.MadeUpDailyFlags;
  if (most == 0 || Alliances::GetMember(alliance, mate).DailyFlags > 0) return;
  AllianceGoals::AddVictory(realm, realm.Edit(mate), realm.Dice.Between((most + 1) / 2, most), 0);
}

/// The trophies that the player has above the usual ones on that day. Besides, only a season's end changes
/// them, so that nobody drifts away over the years.
int GetForm(const Player& player, Seconds day) {
  const auto phase = static_cast<double>(player.Id), time = static_cast<double>(day);
  return static_cast<int>(std::lround(50 * std::sin(time / 9 + phase) + 12 * std::sin(time * 2 + phase)));
}

/// The card that is farthest from its last level: rarer ones have fewer.
void EvolveCard(Realm& realm, Player& mate) {
  const auto countLevelsLeft = [&](const CardLevel& card) {
    const CardModel* model = realm.Tables.Game.FindUnitById(card.Card);
    return model ? model->GetMaxLevel() - card.Level : 0;
  };
  CardLevel& card = *std::ranges::max_element(mate.Profile.Deck, {}, countLevelsLeft);
  if (countLevelsLeft(card) <= 0) return;
  ++card.Level;
  const std::string& type = realm.Tables.Game.FindUnitById(card.Card)->Type;
  const bool isDragon = realm.Tables.Game.GetDragons().FindById(card.Card) != nullptr;
  Gifts::Share(realm, mate, isDragon ? "dragon_evolve" : "spell_upgrade",
               MakeDic({{isDragon ? "dragon_name" : "spell_name", type}, {"level", card.Level}}));
}

/// Every third day, so that a gift stays something special.
void ShareProgress(Realm& realm, Player& mate, Seconds day) {
  if (mate.AllianceId == 0) return;
  switch ((day + mate.Id) % 12) {
    case 0:
      return Gifts::Share(realm, mate, "first_win_of_day");
    case 6:
      return Gifts::Share(realm, mate, "win_dragon_chest");
    case 3:
    case 9:
      return EvolveCard(realm, mate);
    default:
      return;
  }
}

void PassDay(Realm& realm, Player& player, Seconds today) {
  const Seconds before = std::exchange(player.Statistics.LastDayWithWin, today);
  // In older books, where nobody's trophies ever changed.
  if (before == 0) return;
  const int trophies = GetForm(player, today) - GetForm(player, before);
  Ladder::Place(realm.Tables, player, Ladder::Move(realm.Tables, player.Standing, trophies));
  AllianceGoals::AddTrophies(realm, player, std::max(trophies, 0));
  ShareProgress(realm, player, today);
}

/// Asks players without an alliance into the best one that takes such players, and no more than have room
/// there. Whoever has declined an invitation is left in peace.
void InviteLonely(Realm& realm) {
  const int level = realm.Tables.GetAllianceSetting("levelToUnlockAlliance");
  const int mostMembers = realm.Tables.Game.GetAllianceGameData().GetMaxMembers();
  std::vector<std::pair<const Alliance*, std::ptrdiff_t>> rooms;
  for (const Alliance& alliance : realm.Books.Alliances.GetAll()) {
    if (GetLeader(realm, alliance).IsMadeUp())
      rooms.emplace_back(&alliance, mostMembers - std::ssize(alliance.Members));
  }
  std::ranges::stable_sort(rooms, std::greater(),
                           [&](const auto& room) { return Alliances::GetScore(realm, *room.first); });

  int left = kMostInvited;
  // Whoever came last has the highest id.
  const auto players = realm.Books.Players.GetAll();
  const auto firstNew = std::ranges::prev(players.end(), kMostLookedAt, players.begin());
  for (const Player& player : std::ranges::subrange(firstNew, players.end())) {
    if (player.IsMadeUp() || player.AllianceId != 0 || player.Profile.Level < level ||
        player.HasDeclinedInvitation || FindBy(player.Letters, &Letter::Type, Inbox::kInvitation))
      continue;
    const auto best = std::ranges::find_if(rooms, [&](const auto& room) {
      return room.second > 0 && player.Standing.Trophies >= room.first->MinimumScore;
    });
    if (best == rooms.end()) continue;
    Inbox::SendInvitation(realm, player, GetLeader(realm, *best->first), *best->first);
    --best->second;
    if (--left == 0) return;
  }
}

/// Of a row in the tables.
const std::string& GetCountry(const Realm& realm, const std::string& named) {
  return named.empty() ? realm.GetCountry() : named;
}

Player& AddPlayer(Realm& realm, Id id, const std::string& name, int trophies, const std::string& country) {
  Player& player = realm.Books.Players.Add({.Id = id, .Name = name, .Country = GetCountry(realm, country)});
  player.Statistics.LastDayWithWin = realm.GetNow() / kDay;
  Ladder::Place(realm.Tables, player, Ladder::Move(realm.Tables, {}, trophies));
  // The others' luck doesn't depend on how many there are.
  Dice dice(static_cast<std::uint64_t>(id) * 31);
  player.Profile = Cards::MakeUpProfile(realm.Tables, dice, realm.Tables.GetLeague(player.Standing.League));
  // About what it takes to get there.
  player.Statistics.Wins = trophies / dice.Between(8, 15);
  player.Statistics.ThreeFlagWins = player.Statistics.Wins / dice.Between(3, 6);
  return player;
}

}  // namespace

void Populate(Realm& realm, const std::string& country) {
  const auto& countries = realm.Tables.Game.GetAllianceGameData().Countries;
  if (FindBy(countries, &CountryData::CountryCode, country)) realm.Books.EditCommons().Country = country;
  std::map<std::string, Alliance*> alliances;
  for (const AllianceRow& row : realm.Tables.Alliances) {
    alliances[row.Name] = &Alliances::Found(realm, {.Name = row.Name,
                                                    .Description = row.Description,
                                                    .Welcome = row.Welcome,
                                                    .Country = GetCountry(realm, row.Country),
                                                    .Type = row.Type,
                                                    .Avatar = row.Avatar,
                                                    .MinimumScore = row.MinimumScore});
  }
  for (const PlayerRow& row : realm.Tables.Players) {
    Player& player = AddPlayer(realm, row.Name, row.Trophies, row.Country);
    if (row.Alliance.empty()) continue;
    Membership::Admit(realm, *alliances.at(row.Alliance), player, row.Role);
    if (row.Role != Role::kLeader) continue;
    const Dic line =
        MakeDic({{"msg", FindBy(realm.Tables.Alliances, &AllianceRow::Name, row.Alliance)->FirstWords}});
    Chat::Say(realm, player, GetAllianceTopic(player.AllianceId),
              *MakeDic({{"type", Notify::kChatLine}, {"message_info", line}}));
  }
}

Player& AddPlayer(Realm& realm, const std::string& name, int trophies, const std::string& country) {
  return AddPlayer(realm, kFirstId + realm.Books.DrawSerial(), name, trophies, country);
}

void AddNewcomers(Realm& realm) {
  std::set<std::string> names;
  for (const Player& player : realm.Books.Players.GetAll()) {
    if (player.IsMadeUp()) names.insert(player.Name);
  }
  for (const PlayerRow& row : realm.Tables.Players) {
    if (row.Alliance.empty() && !names.contains(row.Name))
      AddPlayer(realm, row.Name, row.Trophies, row.Country);
  }
}

void ReplaceLost(Realm& realm) {
  for (const Id id : realm.Books.GetLost()) {
    const auto isMissing = [&](const PlayerRow& row) {
      const auto players = realm.Books.Players.GetAll();
      return std::ranges::find(players, row.Name, &Player::Name) == players.end();
    };
    const auto missing = std::ranges::find_if(realm.Tables.Players, isMissing);
    const PlayerRow& row =
        missing == realm.Tables.Players.end() ? realm.Dice.Pick(realm.Tables.Players) : *missing;
    Player& player = AddPlayer(realm, id, row.Name, row.Trophies, row.Country);
    for (const Alliance& alliance : realm.Books.Alliances.GetAll()) {
      if (FindBy(alliance.Members, &Member::Player, id)) player.AllianceId = alliance.Id;
    }
    Engine::Console::Write(Engine::LogKind::Warning,
                           "Backend: a made-up player was damaged, and " + row.Name + " takes the place");
  }
}

void AddCrowd(Realm& realm, int count) {
  constexpr int kMostTrophies = 4000;
  for (int number = 1; number <= count; ++number) {
    const PlayerRow& row = realm.Dice.Pick(realm.Tables.Players);
    AddPlayer(realm, row.Name + " " + std::to_string(number), realm.Dice.Between(1, kMostTrophies),
              row.Country);
  }
}

void PassDay(Realm& realm, int most) {
  const Seconds today = realm.GetNow() / kDay;
  if (realm.Books.GetCommons().Day == today) return;
  // The made-up players come first: their ids are far below those that devices invent.
  for (const Player& player : realm.Books.Players.GetAll() | std::views::take(kMostLookedAt)) {
    if (!player.IsMadeUp() || player.Statistics.LastDayWithWin == today) continue;
    if (most-- == 0) return;
    PassDay(realm, realm.Edit(player), today);
  }
  const Seconds before = std::exchange(realm.Books.EditCommons().Day, today);
  if (before != 0 && today / 7 != before / 7) InviteLonely(realm);
}

void Advance(Realm& realm, const Alliance& alliance) {
  std::vector<const Player*> mates;
  for (const Member& member : alliance.Members) {
    if (const Player& player = realm.GetPlayer(member.Player); player.IsMadeUp()) mates.push_back(&player);
  }
  if (mates.empty()) return;

  AnswerApplications(realm, alliance);
  for (const Player* mate : mates) WinFlags(realm, alliance, *mate);
  if (mates.size() == alliance.Members.size()) return;
  MakeRequests(realm, mates);
  AnswerRequests(realm, alliance, mates);
}

}  // namespace Server::MadeUp
