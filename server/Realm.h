#pragma once

#include <functional>
#include <map>
#include <vector>

#include "framework/core/DateTime.h"
#include "server/base/Dice.h"
#include "server/base/Pace.h"
#include "server/books/Books.h"
#include "server/tables/Tables.h"

namespace Server {

/// The "type" of a notification.
namespace Notify {
inline constexpr int kAccepted = 1;
inline constexpr int kKicked = 2;
inline constexpr int kPromoted = 3;
inline constexpr int kJoinRequest = 4;
inline constexpr int kChatLine = 100;
inline constexpr int kMemberAccepted = 101;
inline constexpr int kMemberJoined = 102;
inline constexpr int kMemberKicked = 103;
inline constexpr int kMemberLeft = 104;
inline constexpr int kAllianceEdited = 105;
inline constexpr int kMemberPromoted = 106;
inline constexpr int kCandidateDeclined = 107;
inline constexpr int kAutoPromoted = 109;
inline constexpr int kAutoDemoted = 110;
inline constexpr int kMemberRankChanged = 111;
inline constexpr int kChatBan = 307;
inline constexpr int kMembersOnline = 308;
inline constexpr int kAllianceChest = 402;
inline constexpr int kGift = 403;
inline constexpr int kCardRequested = 404;
inline constexpr int kCardDonated = 405;
inline constexpr int kManaRequested = 406;
inline constexpr int kManaDonated = 407;
inline constexpr int kWelcome = 420;
inline constexpr int kFlagsWon = 421;
inline constexpr int kSeasonEnd = 500;
inline constexpr int kMatchFound = 502;
inline constexpr int kNobodyFound = 503;
}  // namespace Notify

inline constexpr char kPersonalTopic[] = "notification";
inline constexpr char kPublicTopic[] = "chat.public";
inline std::string GetAllianceTopic(Id alliance) {
  return "chat.alliance." + std::to_string(alliance);
}

/// A notification on its way to those who are online. The others never get it.
struct Notice {
  std::string Topic;
  Dic Payload;
  /// Narrow down the topic's subscribers, unless they are 0.
  Id Only = 0;
  Id Except = 0;
};

/// What no honest player does faster.
struct Paces {
  /// Written to a chat. Nobody types faster for long, and what was written while the line was down comes at
  /// once.
  Pace Lines{30, 2};
  /// Written to the public chat by all together. Beyond what anybody can read, each still has a say.
  Pace PublicLines{100, 1};
  Pace LinesInACrowd{1, 60};
  /// What an alliance hears of one player. Whoever joins and leaves again brings three lines.
  Pace News{10, 60};
  /// Edits of an alliance, of which all members hear.
  Pace Edits{20, 10};
  /// Victories of which the mates hear. Against the computer nobody proves them.
  Pace Victories{10, 20};
  /// To other players: thanks to all mates, and some more.
  Pace Letters{100, 6};
  /// Friends reached by app requests: as many as one may name, and after them a few now and then.
  Pace AppRequests{300, 3};
  /// Got for the others' progress.
  Pace Gifts{50, 12};
  /// Registered from one address: at once as many as can play together, and after them a few now and then.
  Pace Newcomers{900, 30};
};

/// What every rule of the backend works on.
class Realm {
 public:
  using Clock = std::function<Quarrow::Utils::DateTime()>;

  Realm(const std::filesystem::path& tablesFolder, const std::filesystem::path& booksFolder, Clock clock,
        std::uint64_t seed)
      : Tables(tablesFolder), Books(booksFolder), Dice(seed), _clock(std::move(clock)) {}

  const Server::Tables Tables;
  Server::Books Books;
  Server::Dice Dice;
  Server::Paces Paces;
  /// The made-up players among so many. They are few, and one packet may need them thousands of times.
  std::pair<std::size_t, std::vector<Id>> MadeUp;

  Seconds GetNow() const { return GetMilliseconds() / 1000; }
  std::int64_t GetMilliseconds() const {
    return std::chrono::floor<std::chrono::milliseconds>(_clock().time_since_epoch()).count();
  }

  /// The code of the country that players are from.
  const std::string& GetCountry() const {
    const std::string& country = Books.GetCommons().Country;
    return country.empty() ? Tables.Numbers.Country : country;
  }
  const Player& GetPlayer(Id id) const { return Books.Players.Get(id); }
  Player& Edit(const Player& player) { return Books.Players.Edit(player); }
  Alliance& Edit(const Alliance& alliance) { return Books.Alliances.Edit(alliance); }
  /// Null for a player without one.
  const Alliance* FindAlliance(const Player& player) const { return Books.Alliances.Find(player.AllianceId); }
  /// A text that names a chest, a gift or the like among all that the books ever held.
  std::string DrawName(std::string_view kind) {
    return std::string(kind) + "-" + std::to_string(Books.DrawSerial());
  }

  /// A transaction of the books. Where it fails, its notices are taken back as well, and what it counted.
  void Transact(const std::function<void()>& work) {
    const std::size_t posted = _notices.size(), counted = _counted.size();
    try {
      Books.Transact(work);
    } catch (...) {
      _notices.resize(posted);
      for (; _counted.size() > counted; _counted.pop_back()) _counted.back()();
      throw;
    }
  }

  /// Counts one more if there may be one.
  bool Take(Pace& pace, Id player, Id where = 0) {
    const bool isAllowed = pace.Allows(GetNow(), player, where);
    if (isAllowed) Count(pace, player, where);
    return isAllowed;
  }
  void Count(Pace& pace, Id player, Id where = 0) { _counted.push_back(pace.Count(GetNow(), player, where)); }

  void Post(Notice notice) { _notices.push_back(std::move(notice)); }
  void Tell(Id player, Dic payload) { Post({kPersonalTopic, std::move(payload), player}); }
  void Tell(const Alliance& alliance, Dic payload) {
    Post({GetAllianceTopic(alliance.Id), std::move(payload)});
  }
  /// Between transactions.
  std::vector<Notice> TakeNotices() {
    _counted.clear();
    return std::exchange(_notices, {});
  }

  /// May be empty.
  std::function<void(std::uint64_t userId, const std::string& name, const AttrDic& content)> Witness;
  /// What a player has asked for, or was told.
  void Note(Id player, const std::string& name, const AttrDic& content) const {
    if (Witness) Witness(static_cast<std::uint64_t>(player), name, content);
  }
  /// Every refusal passes here, so that walks hear of those that no honest player gives a reason for.
  void NoteRefusal(Id player, std::string_view what, std::string_view why) const {
    if (Witness) Note(player, "refused", *MakeDic({{"what", what}, {"why", why}}));
  }

 private:
  Clock _clock;
  std::vector<Notice> _notices;
  /// By the transactions since the last notices were taken: each takes back what it was.
  std::vector<std::function<void()>> _counted;
};

/// What a player who has logged in can ask for, by name. A handler runs inside a transaction, throws a
/// `Refusal` where it won't do what is asked, and may answer null for "done". Who calls is never read from
/// the arguments.
struct Routes {
  using Handler = std::function<Node(Realm& realm, const Player& caller, const AttrDic& arguments)>;
  using Table = std::map<std::string, Handler, std::less<>>;
  /// Among the arguments of a command: when the client carried it out, by its clock.
  static constexpr const char* kDoneAt = "done_at";

  /// Of sync packets.
  Table Commands;
  /// Of HTTP, below "query/".
  Table Queries;
  /// Of WAMP.
  Table Procedures;
};

}  // namespace Server
