#include "server/Backend.h"

#include <charconv>
#include <random>

#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "server/http/Packets.h"
#include "server/http/WebApi.h"
#include "server/matches/Duels.h"
#include "server/matches/Matchmaker.h"
#include "server/matches/Replays.h"
#include "server/rules/Battles.h"
#include "server/rules/Chests.h"
#include "server/rules/Outdated.h"
#include "server/rules/Shop.h"
#include "server/rules/Waits.h"
#include "server/social/AllianceGoals.h"
#include "server/social/Alliances.h"
#include "server/social/Boards.h"
#include "server/social/Chat.h"
#include "server/social/Donations.h"
#include "server/social/Gifts.h"
#include "server/social/Inbox.h"
#include "server/social/Membership.h"
#include "server/tables/Ladder.h"
#include "server/wamp/Router.h"
#include "server/world/Company.h"
#include "server/world/MadeUp.h"
#include "server/world/Prepared.h"

namespace Server {
namespace {

using namespace std::chrono_literals;

/// The room service's socket can't wake the sleeper, so it is looked at often while it matters.
constexpr auto kNapDuringMatches = 2ms;
constexpr auto kNap = 50ms;

/// So many made-up players pass the day in a second, so that nobody waits for an answer meanwhile.
constexpr int kMadeUpInSecond = 2;
/// Nobody waits yet, and whoever logs in first finds their mates' news.
constexpr int kMadeUpAtStart = 200;

Quarrow::Utils::DateTime ReadSystemClock() {
  return std::chrono::floor<Quarrow::Utils::TimeSpan>(std::chrono::system_clock::now());
}

WebServer Listen(const std::string& address, std::chrono::milliseconds greetingTime,
                 const std::shared_ptr<Engine::PeerAccounts>& accounts) {
  const std::size_t colon = address.find(':');
  if (colon != address.rfind(':'))
    throw std::runtime_error("The backend can't listen on " + address + ": it speaks IPv4 only.");
  std::uint16_t port = 0;
  if (colon != std::string::npos) {
    const char* const end = address.data() + address.size();
    const auto [rest, error] = std::from_chars(address.data() + colon + 1, end, port);
    if (error != std::errc() || rest != end) {
      throw std::runtime_error("The backend can't listen on " + address +
                               ": behind the colon belongs a port, which is a number up to 65535.");
    }
  }
  try {
    return WebServer(address.substr(0, colon), port, greetingTime, accounts);
  } catch (const std::exception& error) {
    throw std::runtime_error("The backend can't listen on " + address + " (" + error.what() + ")");
  }
}

Routes CollectRoutes(Matchmaker& matchmaker) {
  Routes routes;
  for (const auto add :
       {Packets::AddRoutes, Battles::AddRoutes, Chests::AddRoutes, Shop::AddRoutes, Inbox::AddRoutes,
        Boards::AddRoutes, Replays::AddRoutes, Alliances::AddRoutes, Membership::AddRoutes,
        AllianceGoals::AddRoutes, Donations::AddRoutes, Gifts::AddRoutes, Chat::AddRoutes})
    add(routes);
  matchmaker.AddRoutes(routes);
  return routes;
}

/// Does what has become due by the clock alone.
void Advance(Realm& realm) {
  Boards::Advance(realm);
  MadeUp::PassDay(realm, kMadeUpInSecond);
  for (const Alliance& alliance : realm.Books.Alliances.GetAll()) {
    AllianceGoals::Advance(realm, alliance);
    MadeUp::Advance(realm, alliance);
    Membership::Advance(realm, alliance);
  }
}

}  // namespace

struct Backend::Parts {
  Parts(BackendOptions options, const std::filesystem::path& assets)
      : Realm(assets / "practice", options.DataFolder,
              options.Clock ? std::move(options.Clock) : ReadSystemClock,
              options.Seed != 0 ? options.Seed : std::random_device()()),
        Web(Listen(options.Listen, options.GreetingTime, Accounts)),
        Matchmaker(Realm, Web.GetAddress(), Web.GetPort(), Accounts),
        Routes(CollectRoutes(Matchmaker)),
        Api(Realm, Routes, Matchmaker, assets, Web.GetPort()),
        Router(Realm, Routes, Web),
        Url("http://" + Web.GetAddress() + ":" + std::to_string(Web.GetPort()) + "/") {
    Realm.Witness = std::move(options.Witness);
    Web.SetHandler([this](const WebRequest& request) { return Api.Answer(request); });
    Web.SetSocketListener(Router, Server::Router::kSubprotocol);
    Router.OnLeft = [this](Id player) { Matchmaker.StopSearch(player); };
    Matchmaker.CountConnected = [this] { return Router.CountConnected(); };
  }

  Server::Realm Realm;
  const std::shared_ptr<Engine::PeerAccounts> Accounts = std::make_shared<Engine::PeerAccounts>();
  WebServer Web;
  Server::Matchmaker Matchmaker;
  const Server::Routes Routes;
  WebApi Api;
  Server::Router Router;
  const std::string Url;
  Seconds AdvancedAt = 0;
};

Backend::Backend(BackendOptions options)
    : _parts(std::make_unique<Parts>(options, Engine::Folders::Get().Assets)) {
  Realm& realm = _parts->Realm;
  realm.Transact([&] {
    if (realm.Books.Players.GetAll().empty()) MadeUp::Populate(realm, options.Country);
    MadeUp::ReplaceLost(realm);
    MadeUp::AddNewcomers(realm);
    Outdated::Settle(realm);
    Waits::Settle(realm);
    Duels::BreakOff(realm);
    Advance(realm);
    MadeUp::PassDay(realm, kMadeUpAtStart);
  });
}

Backend::~Backend() = default;

const std::string& Backend::GetUrl() const {
  return _parts->Url;
}

int Backend::GetPort() const {
  return _parts->Web.GetPort();
}

int Backend::GetRoomPort() const {
  return _parts->Matchmaker.GetPort();
}

void Backend::Poll() {
  Realm& realm = _parts->Realm;
  const Seconds now = realm.GetNow();
  if (const Seconds before = std::exchange(_parts->AdvancedAt, now); before != now) {
    Engine::Guarded("Backend: keeping time", [&] {
      realm.Transact([&] {
        if (now < before) Waits::Settle(realm);
        Advance(realm);
      });
    });
  }
  _parts->Matchmaker.Poll();
  _parts->Web.Poll();
  _parts->Router.Deliver();
}

void Backend::Run(std::stop_token stop) {
  while (!stop.stop_requested()) {
    _parts->Web.Wait(_parts->Matchmaker.HasMatches() ? kNapDuringMatches : kNap);
    Poll();
  }
}

void Backend::SetIsReachable(bool isReachable) {
  _parts->Web.SetIsReachable(isReachable);
  _parts->Matchmaker.SetIsReachable(isReachable);
}

void Backend::SetIsUnderMaintenance(bool isUnderMaintenance) {
  _parts->Api.SetIsUnderMaintenance(isUnderMaintenance);
}

void Backend::AddCrowd(int players) {
  Realm& realm = _parts->Realm;
  realm.Transact([&] { MadeUp::AddCrowd(realm, players); });
}

void Backend::CloseAlliances() {
  Realm& realm = _parts->Realm;
  realm.Transact([&] {
    for (const Alliance& alliance : realm.Books.Alliances.GetAll())
      realm.Edit(alliance).Type = Access::kClosed;
  });
}

void Backend::EndSessions() {
  Realm& realm = _parts->Realm;
  realm.Transact([&] { realm.Books.EditCommons().Configuration += "x"; });
}

void Backend::SetOldestClient(const std::string& version) {
  _parts->Api.SetOldestClient(version);
}

void Backend::SetSetting(const std::string& key, const std::string& value) {
  _parts->Api.SetSetting(key, value);
}

void Backend::Prepare(const PreparedPlayer& player) {
  _parts->Realm.Transact([&] { AddPrepared(_parts->Realm, player); });
}

void Backend::SetSeed(std::uint32_t seed) {
  _parts->Realm.Dice = Dice(seed);
}

void Backend::SetTrophies(std::uint64_t userId, int trophies) {
  Realm& realm = _parts->Realm;
  realm.Transact([&] {
    Player& player = realm.Edit(realm.GetPlayer(static_cast<Id>(userId)));
    Ladder::Place(realm.Tables, player,
                  Ladder::Move(realm.Tables, player.Standing, trophies - player.Standing.Trophies));
  });
}

bool Backend::StrikeCastle(std::uint64_t userId, bool isOwn, int health) {
  return _parts->Matchmaker.StrikeCastle(static_cast<Id>(userId), isOwn, health);
}

void Backend::LetOthers(std::uint64_t userId, const std::string& deed) {
  Realm& realm = _parts->Realm;
  const Player* player = realm.Books.Players.Find(static_cast<Id>(userId));
  // Who hasn't logged in yet is alone.
  if (player) Company::Act(realm, _parts->Routes, *player, deed);
}

void Backend::SendMessages(std::uint64_t userId, const std::string& messages) {
  Realm& realm = _parts->Realm;
  realm.Transact([&] {
    for (const Node& message : ParseJson(messages)->AsList()->GetElements())
      Inbox::SendAsIs(realm, realm.GetPlayer(static_cast<Id>(userId)), *message->AsDic());
  });
}

}  // namespace Server
