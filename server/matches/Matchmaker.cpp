#include "server/matches/Matchmaker.h"

#include "engine/core/Console.h"
#include "engine/net/rooms/Room.h"
#include "engine/net/rooms/RoomService.h"
#include "server/base/Secrets.h"
#include "server/matches/Duels.h"
#include "server/matches/HostedMatch.h"
#include "server/matches/Replays.h"
#include "server/rules/Battles.h"
#include "server/rules/Chests.h"
#include "server/tables/Cards.h"

namespace Server {

struct EndedDuel {
  std::string MatchId;
  ByTeam<HostedMatch::Seat> Seats;
  HostedMatch::Report Report;
};

namespace {

using State = HostedMatch::State;

constexpr char kAppId[] = "practice";
constexpr std::size_t kLongestName = 64;

// The seconds for which players are paired with nobody after a match that never began.
/// Whoever waited in vain is sure of a battle with the next press on the button.
constexpr int kPauseAfterWaiting = 60;
/// Whoever stayed away. It doubles each time, so that a player whom no match reaches keeps others waiting
/// less and less, while a game that was closed once costs a battle against the computer or two.
constexpr int kPauseAfterAbsence = 90;
constexpr int kMostDoublings = 4;

std::unique_ptr<Engine::RoomService> Listen(const Engine::Clock& clock, const std::string& address, int port,
                                            const std::shared_ptr<Engine::PeerAccounts>& accounts) {
  try {
    return std::make_unique<Engine::RoomService>(clock, address, port, accounts);
  } catch (const std::exception&) {
    return std::make_unique<Engine::RoomService>(clock, address, 0, accounts);
  }
}

/// Nobody can guess it, and it has no digits: the client tells errors apart by the numbers in their texts.
std::string MakeMatchId() {
  std::string id = Secrets::Make();
  for (char& letter : id) letter = std::isdigit(letter) ? static_cast<char>(letter - '0' + 'g') : letter;
  return id;
}

bool CanFight(const Player& player) {
  return !player.Profile.Deck.empty() && player.Profile.Towers.size() == Cards::kTowerCount;
}

Dic BookSide(Realm& realm, const EndedDuel& duel, std::size_t team) {
  const HostedMatch::Report& report = duel.Report;
  const HostedMatch::Seat& seat = duel.Seats[team];
  Player& player = realm.Books.Players.Edit(seat.Player);
  const Battles::Booking booking = Battles::Book(
      realm, player, {report.Flags[team], report.Flags[1 - team], seat.Fighter->Get<int>("extra_mana") > 0});
  // The player's connection may be dead without anybody knowing yet. A client that has booked them doesn't
  // ask.
  if (!booking.StepRewards.IsEmpty()) player.Treasury.WonForStep = booking.StepRewards;

  const Dic own = MakeDic({{"flags", report.Flags[team]},
                           {"trophies", booking.Trophies},
                           {"league", player.Standing.League},
                           {"rank", player.Standing.Step},
                           {"rank_reward", Cards::Describe(booking.StepRewards)}});
  if (booking.Chest) own->Set("chest", Chests::Describe(*booking.Chest));
  const HostedMatch::Seat& opponent = duel.Seats[1 - team];
  const Dic result =
      MakeDic({{std::to_string(player.Id), own},
               {std::to_string(opponent.Player), MakeDic({{"flags", report.Flags[1 - team]}})}});
  Duels::End(player, duel.MatchId,
             MakeDic({{"flags_won", report.Flags[team]},
                      {"flags_lost", report.Flags[1 - team]},
                      {"trophies", booking.Trophies},
                      {"chest", booking.Chest ? booking.Chest->NameId : ""},
                      {"player", seat.Fighter},
                      {"opponent", opponent.Fighter}}));
  return result;
}

ByTeam<Dic> Book(Realm& realm, const EndedDuel& duel) {
  ByTeam<Dic> results;
  realm.Transact([&] {
    Replays::Keep(realm, duel.MatchId, realm.GetNow(), {duel.Seats[0].Fighter, duel.Seats[1].Fighter},
                  duel.Report.Flags, duel.Report.Turns, duel.Report.Course);
    results = {BookSide(realm, duel, 0), BookSide(realm, duel, 1)};
  });
  return results;
}

/// A duel for which the disk has no room is kept until there is some. Its players hear of the result then.
ByTeam<Dic> BookOrKeep(Realm& realm, std::vector<EndedDuel>& unbooked, EndedDuel duel) {
  try {
    return Book(realm, duel);
  } catch (const Database::Failure&) {
    unbooked.push_back(std::move(duel));
    throw;
  }
}

}  // namespace

Matchmaker::Matchmaker(Realm& realm, const std::string& address, int port,
                       const std::shared_ptr<Engine::PeerAccounts>& accounts)
    : _realm(realm), _polledAt(realm.GetMilliseconds()), _rooms(Listen(*this, address, port, accounts)) {
  _rooms->SetAppId(kAppId);
  _rooms->OnRoomCreated = [](Engine::Room&) { return false; };
}

Matchmaker::~Matchmaker() = default;

void Matchmaker::AddRoutes(Routes& routes) {
  routes.Procedures["matchmaking.match.find_active_match"] = [this](Realm&, const Player& caller,
                                                                    const AttrDic&) {
    return MakeDic({{"found", Remind(caller)}});
  };
  routes.Procedures["matchmaking.match.start"] = [this](Realm&, const Player& caller,
                                                        const AttrDic& arguments) {
    return StartSearch(caller, arguments);
  };
  routes.Procedures["matchmaking.match.stop"] = [this](Realm&, const Player& caller, const AttrDic&) {
    StopSearch(caller.Id);
    return MakeDic({{"success", !DescribeActiveMatch(caller)}});
  };
}

int Matchmaker::GetPort() const {
  return _rooms->GetPort();
}

bool Matchmaker::StopSearch(Id player) {
  return EraseBy(_searches, &Search::Player, player);
}

Dic Matchmaker::DescribeActiveMatch(const Player& player) const {
  for (const auto& match : _matches) {
    const auto& seats = match->GetSeats();
    const HostedMatch::Seat* own = FindBy(seats, &HostedMatch::Seat::Player, player.Id);
    // Whoever comes back before it is booked is led to it: the login would still bring the old trophies.
    if (!own || match->GetState() > State::Ending) continue;
    const std::string address = player.Account.Host + ":" + std::to_string(_rooms->GetPort());
    // Mates may give the player more while the match goes on, and it counts only in the next one.
    const Dic opponent = seats[own == &seats[0] ? 1 : 0].Fighter->Clone();
    opponent->SetValue("your_extra_mana", own->Fighter->Get<int>("extra_mana"));
    return MakeDic({{"match_id", match->GetId()},
                    {"token", own->Token},
                    {"connect_id", own->ConnectId},
                    {"game_info", opponent},
                    {"server", MakeDic({{"region", "eu"}, {"addr", address}, {"app_id", kAppId}})}});
  }
  return nullptr;
}

bool Matchmaker::Remind(const Player& player) {
  const Dic match = DescribeActiveMatch(player);
  if (!match) return false;
  match->SetValue("type", Notify::kMatchFound);
  _realm.Tell(player.Id, match);
  return true;
}

Dic Matchmaker::StartSearch(const Player& player, const AttrDic& arguments) {
  const bool isPausing = IsPausing(player.Id);
  const Numbers& numbers = _realm.Tables.Numbers;
  const Seconds searchTime = CountConnected() > 1 ? numbers.SearchTime : numbers.SearchTimeAlone;
  const Seconds patience = isPausing ? 0 : searchTime;
  const Search search{player.Id, GetText(arguments, "room", kLongestName),
                      GetText(arguments, "connect_id", kLongestName), _realm.GetNow() + patience};
  StopSearch(player.Id);
  if (!Remind(player)) {
    if (isPausing) _realm.NoteRefusal(player.Id, "an opponent", "the last match never began");
    const auto other = std::ranges::find_if(_searches, [&](const Search& waiting) {
      return waiting.Room == search.Room && !isPausing && !IsPausing(waiting.Player) && CanFight(player) &&
             CanFight(_realm.GetPlayer(waiting.Player));
    });
    if (other == _searches.end()) {
      _searches.push_back(search);
    } else {
      Open(*other, search);
      _searches.erase(other);
    }
  }
  return MakeDic({{"status", "waiting"}, {"estimated_time", patience}});
}

void Matchmaker::Open(const Search& first, const Search& second) {
  const auto seat = [this](const Search& search) {
    return HostedMatch::Seat{search.Player, Secrets::Make(), search.ConnectId,
                             Battles::DescribeFighter(_realm, _realm.GetPlayer(search.Player))};
  };
  ByTeam<HostedMatch::Seat> seats{seat(first), seat(second)};
  std::ranges::sort(seats, std::greater(), &HostedMatch::Seat::Player);

  // The match goes on while both players are away, and closes the room itself. It knows by their tokens who
  // plays: with two places in the room, one player could take both.
  Engine::Room& room =
      _rooms->OpenRoom(MakeMatchId(), {.IsVisible = false, .EmptyRoomTtl = std::numeric_limits<int>::max()});
  const auto judge = [this](const HostedMatch& match, const HostedMatch::Report& report) {
    return BookOrKeep(_realm, _unbooked, {match.GetId(), match.GetSeats(), report});
  };
  _matches.push_back(std::make_unique<HostedMatch>(_realm.Tables.Game, room, std::move(seats), judge));
  _matches.back()->OnRefused = [this](Id player, const char* why) {
    _realm.NoteRefusal(player, "a duel", why);
  };
  Remind(_realm.GetPlayer(first.Player));
  Remind(_realm.GetPlayer(second.Player));
}

void Matchmaker::Begin(const HostedMatch& match) {
  for (const HostedMatch::Seat& seat : match.GetSeats()) _pauses.erase(seat.Player);
  _realm.Transact([&] {
    for (const HostedMatch::Seat& seat : match.GetSeats()) Duels::Begin(_realm, seat.Player, match.GetId());
  });
}

bool Matchmaker::IsNoted(const HostedMatch& match) const {
  const Player& player = _realm.GetPlayer(match.GetSeats()[0].Player);
  return FindBy(player.Duels, &Duel::MatchId, match.GetId()) != nullptr;
}

bool Matchmaker::IsPausing(Id player) const {
  const auto pause = _pauses.find(player);
  return pause != _pauses.end() && GetSeconds() < pause->second.End;
}

void Matchmaker::GiveUp(const HostedMatch& match) {
  for (const std::size_t team : {0u, 1u}) {
    Pause& pause = _pauses[match.GetSeats()[team].Player];
    const int seconds = match.IsMissing(team)
                            ? kPauseAfterAbsence << std::min(pause.Absences++, kMostDoublings)
                            : kPauseAfterWaiting;
    pause.End = GetSeconds() + seconds;
  }
}

void Matchmaker::Poll() {
  const std::int64_t now = _realm.GetMilliseconds();
  const bool isNewSecond = now / 1000 != _polledAt / 1000;
  const std::int64_t elapsed = std::max<std::int64_t>(now - std::exchange(_polledAt, now), 0);
  _milliseconds += elapsed;

  for (const auto& match : _matches) {
    const State before = match->GetState();
    Engine::Guarded("Backend: hosting a match", [&] { match->Update(elapsed); });
    const State state = match->GetState();
    if (before == State::Gathering && state == State::Gone) GiveUp(*match);
    // Where the disk is full, the duel goes on, and is noted as soon as there is room.
    if (state == State::Playing && (before != state || isNewSecond) && !IsNoted(*match))
      Engine::Guarded("Backend: noting a duel", [&] { Begin(*match); });
  }
  if (isNewSecond) {
    for (EndedDuel& duel : std::exchange(_unbooked, {}))
      Engine::Guarded("Backend: booking a duel", [&] { BookOrKeep(_realm, _unbooked, std::move(duel)); });
  }
  std::erase_if(_matches, [](const auto& match) { return match->GetState() == State::Gone; });
  _rooms->Poll();

  std::erase_if(_searches, [&](const Search& search) {
    // What lies too far ahead is from before the clock was put right.
    const Seconds left = search.Deadline - now / 1000;
    if (left > 0 && left <= _realm.Tables.Numbers.SearchTime) return false;
    _realm.Tell(search.Player, MakeDic({{"type", Notify::kNobodyFound}, {"ai_fallback", true}}));
    return true;
  });
}

void Matchmaker::SetIsReachable(bool isReachable) {
  _rooms->SetIsReachable(isReachable);
}

bool Matchmaker::StrikeCastle(Id player, bool isOwn, int health) {
  for (const auto& match : _matches) {
    const HostedMatch::Seat* seat = FindBy(match->GetSeats(), &HostedMatch::Seat::Player, player);
    if (!seat || match->GetState() != State::Playing) continue;
    const bool isFirst = seat == &match->GetSeats()[0];
    match->GetReferee()->StrikeCastle(isFirst == isOwn ? 0 : 1, health);
    return true;
  }
  return false;
}

}  // namespace Server
