#include "server/social/Chat.h"

#include "game/model/alliances/AllianceGameData.h"
#include "server/social/Alliances.h"

namespace Server::Chat {
namespace {

using KT::Model::Game::AllianceData::AllianceGameData;

constexpr std::size_t kMostReports = 50;
constexpr std::size_t kLongestId = 64;

std::size_t GetLimit(const Realm& realm, const char* setting) {
  return static_cast<std::size_t>(realm.Tables.GetAllianceSetting(setting));
}

void Remember(const Realm& realm, std::vector<Dic>& history, const Dic& line) {
  Append(history, line, GetLimit(realm, AllianceGameData::kMaxMessagesChat));
}

Dic DescribeTopic(const char* type, const std::string& id, const std::string& name,
                  const std::vector<Dic>& history) {
  return MakeDic({{"type", type}, {"id", id}, {"name", name}, {"history", MakeList(history)}});
}

Dic DescribeTopic(const Alliance& alliance) {
  return DescribeTopic("alliance", GetAllianceTopic(alliance.Id), alliance.Name, alliance.History);
}

Dic DescribeChat(const Player& player, const std::vector<Dic>& topics) {
  return MakeDic({{"topics", MakeList(topics)}, {"banEndTimestamp", player.BannedUntil}});
}

/// What was said, as it stands in a chat that this player can read; null where it doesn't. Clients know the
/// ids of their own lines only, and quote the others' texts.
Dic FindLine(const Realm& realm, const Player& reader, Id author, const AttrDic& quote) {
  const auto lineId = quote.Get<std::string>("id");
  const bool hasId = !lineId.empty();
  const std::string wanted = hasId ? lineId : quote.Get<std::string>("text");
  std::vector histories{&realm.Books.GetCommons().History};
  if (const Alliance* alliance = realm.FindAlliance(reader)) histories.push_back(&alliance->History);
  for (const std::vector<Dic>* history : histories) {
    for (const Dic& line : *history) {
      Dic info = GetDic(*line, "message_info");
      if (info->Get<Id>("uid") == author && info->Get<std::string>(hasId ? "id" : "msg") == wanted)
        return info;
    }
  }
  return nullptr;
}

bool MayWrite(Realm& realm, const Player& player, bool isToAlliance) {
  Paces& paces = realm.Paces;
  return realm.Take(paces.Lines, player.Id) &&
         (isToAlliance || realm.Take(paces.PublicLines, 0) || realm.Take(paces.LinesInACrowd, player.Id));
}

// ---- procedures

Node Report(Realm& realm, const Player& caller, const AttrDic& arguments) {
  Player& reported = realm.Edit(realm.GetPlayer(arguments.Get<Id>("reported_id")));
  Demand(&reported != &caller, Refusal::kForbidden, "Nobody reports themselves.");
  const Dic line = GetDic(arguments, "message");
  const Dic quote =
      MakeDic({{"id", GetText(*line, "id", kLongestId)},
               {"text", GetText(*line, "text", GetLimit(realm, AllianceGameData::kMaxCharacterChat))}});
  Append(realm.Edit(caller).Reports,
         MakeDic({{"reported_id", std::to_string(reported.Id)}, {"ts", realm.GetNow()}, {"message", quote}}),
         kMostReports);

  const Dic said = FindLine(realm, caller, reported.Id, *quote);
  // Whoever was banned has paid for all that was said before.
  const Seconds banBegan = reported.BannedUntil - realm.Tables.Numbers.BanTime;
  if (!said || said->Get<Seconds>("ts") <= banBegan || std::ranges::count(reported.ReportedBy, caller.Id) > 0)
    return nullptr;
  reported.ReportedBy.push_back(caller.Id);
  if (std::ssize(reported.ReportedBy) < realm.Tables.Numbers.ReportsForBan) return nullptr;
  reported.ReportedBy.clear();
  reported.BannedUntil = realm.GetNow() + realm.Tables.Numbers.BanTime;
  realm.Tell(reported.Id, MakeDic({{"type", Notify::kChatBan}, {"ban_end_time", reported.BannedUntil}}));
  return nullptr;
}

Node ConfirmNotification(Realm& realm, const Player& caller, const AttrDic& arguments) {
  std::erase_if(realm.Edit(caller).Pending, [&](const Dic& pending) {
    return pending->Get<std::string>("notification_id") == arguments.Get<std::string>("notification_id");
  });
  return nullptr;
}

}  // namespace

void AddRoutes(Routes& routes) {
  routes.Procedures.insert({{"chat.report.user", Report}, {"notification.received", ConfirmNotification}});
}

Dic DescribeServices(const Realm& realm, const Player& player) {
  const Dic pending = MakeDic();
  for (const Dic& notification : player.Pending) {
    pending->Set(notification->Get<std::string>("notification_id"),
                 MakeDic({{"type", notification->Get<int>("type")}, {"payload", notification}}));
  }
  const List personal = MakeList(std::vector{MakeDic({{"id", kPersonalTopic}})});

  std::vector topics{DescribeTopic("public", kPublicTopic, "public", realm.Books.GetCommons().History)};
  if (const Alliance* alliance = realm.FindAlliance(player)) topics.push_back(DescribeTopic(*alliance));
  const Dic chat = DescribeChat(player, topics);
  chat->Set("reports", MakeList(player.Reports));
  return MakeDic({{"notification", MakeDic({{"topics", personal}, {"pending", pending}})}, {"chat", chat}});
}

Dic DescribeServices(const Player& player, const Alliance& alliance) {
  return MakeDic({{"chat", DescribeChat(player, {DescribeTopic(alliance)})}});
}

void Say(Realm& realm, const Player& player, const std::string& topic, const AttrDic& publication) {
  const Alliance* alliance = realm.FindAlliance(player);
  const int role = alliance ? Alliances::GetMember(*alliance, player).Role : 0;
  const bool isToAlliance = alliance && topic == GetAllianceTopic(alliance->Id);
  Demand(isToAlliance || topic == kPublicTopic, Refusal::kForbidden, "This is no chat of yours.");
  Demand(publication.Get<int>("type") == Notify::kChatLine, Refusal::kForbidden,
         "Only chat lines are published.");
  Demand(player.BannedUntil <= realm.GetNow(), Refusal::kForbidden, "CHAT_REFUSAL_BAN_KEY");
  Demand(!isToAlliance || Engine::At(realm.Tables.Game.GetAllianceGameData().Roles, role).SendMessage,
         Refusal::kForbidden, "CHAT_REFUSAL_RANK_KEY");

  const Dic claimed = GetDic(publication, "message_info");
  const std::string lineId = GetText(*claimed, "id", kLongestId);
  // A client whose connection has died doesn't know what has arrived, and says it again.
  if (!lineId.empty() && FindLine(realm, player, player.Id, *claimed)) return;

  const Dic info =
      MakeDic({{"id", lineId},
               {"uid", std::to_string(player.Id)},
               {"uname", player.Name},
               {"ts", realm.GetNow()},
               {"msg", GetText(*claimed, "msg", GetLimit(realm, AllianceGameData::kMaxCharacterChat))},
               {"lvl", player.Profile.Level},
               {"ally_name", alliance ? alliance->Name : ""},
               {"ally_id", alliance ? std::to_string(alliance->Id) : ""},
               {"ally_avatar", alliance ? alliance->Avatar : 0},
               {"ally_role", role}});
  Demand(MayWrite(realm, player, isToAlliance), Refusal::kConflict, "CHAT_REFUSAL_PACE_KEY");

  const Dic line = MakeDic({{"type", Notify::kChatLine}, {"message_info", info}});
  Remember(realm, isToAlliance ? realm.Edit(*alliance).History : realm.Books.EditCommons().History, line);
  realm.Post({.Topic = topic, .Payload = line, .Except = player.Id});
}

void Announce(Realm& realm, const Alliance& alliance, const Dic& notification) {
  notification->SetValue("ts", realm.GetNow());
  realm.Count(realm.Paces.News, notification->Get<Id>("user_id"), alliance.Id);
  Remember(realm, realm.Edit(alliance).History, notification);
  realm.Tell(alliance, notification);
}

void DemandPace(const Realm& realm, const Alliance& alliance, const Player& player) {
  Demand(realm.Paces.News.Allows(realm.GetNow(), player.Id, alliance.Id), Refusal::kConflict,
         "ALLIANCE_REFUSAL_PACE_KEY");
}

}  // namespace Server::Chat
