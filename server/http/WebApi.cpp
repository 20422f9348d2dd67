#include "server/http/WebApi.h"

#include <charconv>

#include "framework/attributes/UrlQueryAttrParser.h"
#include "server/http/Accounts.h"
#include "server/http/Packets.h"
#include "server/http/Statics.h"
#include "server/matches/Matchmaker.h"
#include "server/matches/Replays.h"
#include "server/rules/Battles.h"
#include "server/rules/Chests.h"
#include "server/rules/Shop.h"
#include "server/social/Alliances.h"
#include "server/social/Boards.h"
#include "server/social/Donations.h"
#include "server/social/Gifts.h"
#include "server/tables/SavedGames.h"

namespace Server {
namespace {

constexpr int kUpgrade = 285;
/// From here on a status says that the player gets nothing.
constexpr int kFirstError = 400;
constexpr int kWrongMethod = 405;
constexpr int kMaintenance = 503;
constexpr std::size_t kLargestUnpackedBody = 4 << 20;
constexpr std::size_t kLargestForm = 64 << 10;
constexpr std::size_t kSmallestPackedBody = 1 << 10;
constexpr std::string_view kQueries = "query/";

WebResponse Reply(const Node& body, int status = 200) {
  return {status, body ? ToJson(*body) : "{}"};
}

std::string Unpack(const WebRequest& request, std::size_t limit) {
  if (request.ContentEncoding.empty()) {
    Demand(request.Body.size() <= limit, Refusal::kMalformed, "The body is too large.");
    return request.Body;
  }
  const auto format =
      request.ContentEncoding == "gzip" ? Engine::Compression::Gzip : Engine::Compression::Deflate;
  try {
    return Engine::Decompress(request.Body, format, limit);
  } catch (const Engine::FormatError&) {
    throw Refusal(Refusal::kMalformed, "The body can't be unpacked.");
  }
}

Dic ParseForm(std::string text) {
  try {
    return Quarrow::Attributes::UrlQueryAttrParser().ParseString(std::move(text))->AsDic();
  } catch (const std::exception&) {
    throw Refusal(Refusal::kMalformed, "The parameters can't be read.");
  }
}

Dic ReadForm(const WebRequest& request) {
  return ParseForm(Unpack(request, kLargestForm));
}

Dic ReadJson(const WebRequest& request) {
  return ParseRecord(Unpack(request, kLargestUnpackedBody));
}

bool AcceptsGzip(const WebRequest& request) {
  return request.AcceptEncoding.find("gzip") != std::string::npos;
}

/// A row of the game's main settings.
std::string WriteSetting(const std::string& key, const std::string& value) {
  return ToJson(*MakeDic({{"Key", key}, {"Value", value}})) + ",";
}

/// The object with one more member, whose value is JSON already. Its closing brace is left to the caller.
std::string WithMember(std::string object, std::string_view name, std::string_view json) {
  object.pop_back();
  return object.append(",\"").append(name).append("\":").append(json);
}

}  // namespace

WebResponse WebApi::Answer(const WebRequest& request) {
  WebResponse response;
  try {
    _realm.Transact([&] { response = Route(request); });
  } catch (const Refusal& refusal) {
    _realm.NoteRefusal(0, request.Path, refusal.what());
    return Reply(MakeDic({{"error", refusal.ToDic()}}), refusal.GetCode());
  } catch (const std::exception& failure) {
    _realm.NoteRefusal(0, request.Path, failure.what());
    throw;
  }
  if (response.Status >= kFirstError)
    _realm.NoteRefusal(0, request.Path, std::to_string(response.Status) + " " + response.Body);
  return Pack(std::move(response), request);
}

WebResponse WebApi::Pack(WebResponse response, const WebRequest& request) {
  if (response.ContentType != WebResponse().ContentType || response.Body.size() < kSmallestPackedBody ||
      !response.ContentEncoding.empty() || !AcceptsGzip(request))
    return response;
  std::string packed;
  std::string& kept = response.Etag.empty() ? packed : _packedTexts[response.Etag];
  if (kept.empty()) kept = Engine::Compress(response.Body, Engine::Compression::Gzip);
  response.Body = kept;
  response.ContentEncoding = "gzip";
  return response;
}

WebResponse WebApi::Route(const WebRequest& request) {
  if (auto file = Statics::Answer(_assets, request)) return std::move(*file);
  const std::string& path = request.Path;
  // The reports of developers' tools have nobody to read them either.
  if (path.starts_with("/rtmp/")) return Reply(nullptr);
  if (path == "/query/match_replays.tv.list.full")
    return Reply(Replays::DescribeInFull(_realm, *ParseForm(request.Query)));

  const std::size_t afterId = path.find('/', 1);
  const std::size_t afterDevice = afterId == std::string::npos ? afterId : path.find('/', afterId + 1);
  std::uint64_t number = 0;
  Demand(afterDevice != std::string::npos &&
             std::from_chars(&path[1], &path[afterId], number).ptr == &path[afterId],
         Refusal::kUnknown, "There is no such path.");
  // A number that is too large for an id becomes negative, and no player has such an id.
  const auto id = static_cast<Id>(number);
  const std::string what = path.substr(afterDevice + 1);

  if (_isUnderMaintenance) {
    const Dic texts =
        MakeDic({{"title", "Maintenance"}, {"message", "The islands are being swept."}, {"button", "OK"}});
    return Reply(MakeDic({{"generic_data", MakeDic({{"ts", _realm.GetNow()}, {"maintenance_data", texts}})}}),
                 kMaintenance);
  }
  if (what == "user/login") return LogIn(id, request);
  // Nobody reads what clients report before they have logged in.
  if (what == "unauthorized/track") return Reply(nullptr);
  const Dic query = ParseForm(request.Query);
  const auto sessionId = query->Get<std::string>("session_id");
  const Player* caller = Accounts::FindBySession(_realm, id, sessionId);
  const Refusal sessionLost(Accounts::kSessionLost, "Session is invalid.");
  if (!caller) throw sessionLost;
  if (Accounts::IsOutdated(_realm, sessionId)) {
    // What was played with the old tables counts, such as a battle's end. The client hears no answers, and
    // takes them up with its next login.
    if (what == "packet") Packets::Answer(_realm, _routes, *caller, *ReadJson(request));
    return Reply(MakeDic({{"error", sessionLost.ToDic()}}), sessionLost.GetCode());
  }
  WebResponse response = Serve(*caller, what, *query, request);
  response.IsForPlayer = true;
  return response;
}

WebResponse WebApi::Serve(const Player& caller, const std::string& what, const AttrDic& query,
                          const WebRequest& request) {
  _realm.Note(caller.Id, what, query);
  if (what.starts_with(kQueries)) {
    const auto route = _routes.Queries.find(what.substr(kQueries.size()));
    Demand(route != _routes.Queries.end(), Refusal::kUnknown, "There is no such query.");
    return Reply(route->second(_realm, caller, query));
  }
  if (what == "requests") return ServeAppRequests(caller, query, request);

  Demand(request.Method == "POST", kWrongMethod, "This takes a POST.");
  if (what == "packet") return {200, Packets::Answer(_realm, _routes, caller, *ReadJson(request))};
  if (what == "track") {
    Battles::HearEvents(_realm, caller, *GetList(*ReadJson(request), "events"));
    return Reply(nullptr);
  }
  if (what == "crash" || what == "exceptions") return Reply(nullptr);
  if (what == "purchase/google_play")
    return Reply(nullptr,
                 Shop::CheckOrder(_realm, caller, ReadForm(request)->Get<std::string>("order_data_base64")));
  if (what == "user/link") return Accounts::AddLink(_realm, caller, *ReadForm(request));
  if (what == "user/link/confirm") return Accounts::SettleLink(_realm, caller, *ReadForm(request), request);
  if (what == "user/link/mapping")
    return Reply(Accounts::Map(_realm, *ParseRecord(ReadForm(request)->Get<std::string>("ids"))));
  throw Refusal(Refusal::kUnknown, "There is no such path.");
}

WebResponse WebApi::ServeAppRequests(const Player& caller, const AttrDic& query, const WebRequest& request) {
  if (request.Method == "POST") Accounts::SendAppRequest(_realm, caller, *ReadJson(request));
  if (request.Method == "DELETE")
    Accounts::DeleteAppRequests(_realm, caller, query.Get<std::string>("request_ids"));
  return Reply(MakeList(caller.Account.AppRequests));
}

WebResponse WebApi::LogIn(Id id, const WebRequest& request) {
  Demand(request.Method == "POST", kWrongMethod, "This takes a POST.");
  const Dic parameters = ReadForm(request);
  if (Quarrow::Utils::AppVersion(parameters->Get<std::string>("client_version")) < _oldestClient) {
    const Dic upgrade =
        MakeDic({{"message", "The game needs to be upgraded."}, {"version", _oldestClient.ToString()}});
    return Reply(MakeDic({{"generic_data", MakeDic({{"ts", _realm.GetNow()}, {"forced_upgrade", upgrade}})}}),
                 kUpgrade);
  }

  const std::string sessionId = Accounts::LogIn(_realm, id, *parameters, request);
  const Player& player = _realm.GetPlayer(id);
  _realm.Note(id, "user/login", *MakeDic());
  Packets::ForgetOldAnswers(_realm, player);
  Chests::PutBackUnconfirmed(_realm, player);
  Gifts::PutBackUnconfirmed(_realm, player);
  Battles::NoteReturn(_realm, player);
  const Dic login = Accounts::Describe(player);
  login->SetValue("session_id", sessionId);
  const Dic answer = MakeDic({{"login_data", login}, {"generic_data", DescribeGenericData(player)}});

  // The client reads the game's data last, and in them the configuration first: what follows names its chests
  // and leagues. The main settings are its first table, and of several rows for one key the first counts.
  const std::string_view game = _realm.Tables.GameJson;
  const std::size_t settings = game.find('[') + 1;
  std::string start = WithMember(ToJson(*answer), "game_data", "{\"config\":").append(game, 0, settings);
  // Clients of other versions download from here the pictures that differ from their own. A gateway's port
  // may want TLS; this one has to be open anyway, for the WebSocket.
  for (const char* key : {"StaticsUrlAndroid", "StaticsUrlDebug"})
    start += WriteSetting(key, "http://" + GetAddress(player) + "/");
  start += _settings;
  const std::string end = "," + WriteGameData(player).substr(1) + "}";

  if (!AcceptsGzip(request)) return {.Body = start.append(game, settings) + end, .IsForPlayer = true};
  if (!_packedGame) _packedGame.emplace(game.substr(settings));
  const Engine::CompressedPart packedStart(start), packedEnd(end);
  return {.Body = Engine::JoinAsGzip({&packedStart, &*_packedGame, &packedEnd}),
          .ContentEncoding = "gzip",
          .IsForPlayer = true};
}

void WebApi::SetSetting(const std::string& key, const std::string& value) {
  _settings = WriteSetting(key, value) + _settings;
}

std::string WebApi::GetAddress(const Player& player) const {
  return player.Account.Host + ":" + std::to_string(_port);
}

Dic WebApi::DescribeGenericData(const Player& player) const {
  const std::string router = "ws://" + GetAddress(player) + "/wamp";
  Dic data = MakeDic({{"ts", _realm.GetNow()},
                      {"social", MakeDic({{"websocket_endpoints", MakeList(std::vector{router})}})},
                      {"user_importance", player.Orders.empty() ? "none" : "payer"},
                      {"initial_country_code", player.Country},
                      {"country_code", player.Country},
                      {"performance_settings", _realm.Tables.PerformanceSettings}});
  if (const Dic match = _matchmaker.DescribeActiveMatch(player)) data->Set("active_match", match);
  return data;
}

std::string WebApi::WriteGameData(const Player& player) {
  const Dic data = MakeDic({{"trophies", player.Standing.Trophies},
                            {"league", player.Standing.League},
                            {"max_league_reached", player.Statistics.HighestLeague},
                            {"league_step", player.Standing.Step},
                            {"extra_mana", player.Giving.ExtraMana},
                            {"chests", Chests::DescribeAll(_realm, player)},
                            {"season", Boards::DescribeSeason(_realm)},
                            {"offers", Shop::DescribeOffers(_realm, player)},
                            {"donations", Donations::DescribeLimits(_realm, player)}});
  if (const Dic membership = Alliances::DescribeMembership(_realm, player))
    SetAll(*data, {{"alliance", membership}, {"alliance_id", std::to_string(player.AllianceId)}});
  return WithMember(ToJson(*data), "user", _realm.Books.FindSaved(player.Id, SavedGames::kKey).value()) + "}";
}

}  // namespace Server
