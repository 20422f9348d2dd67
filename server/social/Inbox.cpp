#include "server/social/Inbox.h"

#include "server/social/Alliances.h"

namespace Server::Inbox {
namespace {

constexpr char kPlayerMessage[] = "message";
constexpr char kReward[] = "reward";
constexpr std::size_t kLongestText = 500;

Dic Describe(const Letter& letter) {
  return MakeDic(
      {{"id", letter.LetterId}, {"type", letter.Type}, {"origin", letter.Origin}, {"params", letter.Params}});
}

/// A key of the text tables with what stands in its places.
Dic DescribeText(const char* key, const std::vector<std::string>& params = {}) {
  return MakeDic({{"Key", key}, {"Params", MakeList(params)}});
}

/// Each kind has its own room, so that none pushes out another. Rewards wait for ever.
std::ptrdiff_t GetRoom(std::string_view type) {
  return type == kReward          ? std::numeric_limits<std::ptrdiff_t>::max()
         : type == kPlayerMessage ? 50
         : type == kInvitation    ? 20
                                  : 30;
}

/// Letters of other kinds stay.
void MakeRoom(Realm& realm, const Player& player, std::string_view type) {
  if (std::ranges::count(player.Letters, type, &Letter::Type) < GetRoom(type)) return;
  auto& letters = realm.Edit(player).Letters;
  auto ofType = letters | std::views::filter([&](const Letter& letter) { return letter.Type == type; });
  const auto getSender = [](const Letter& letter) { return letter.Origin->Get<Id>("id"); };
  letters.erase(FindSurplus(ofType, getSender).base());
  realm.NoteRefusal(player.Id, type, "Too many wait.");
}

void DemandPace(Realm& realm, const Player& sender) {
  Demand(realm.Take(realm.Paces.Letters, sender.Id), Refusal::kConflict,
         "These are too many messages at once.");
}

/// Without a sender it comes from the game.
void Send(Realm& realm, const Player& player, const Player* sender, std::string type, const Dic& params) {
  if (player.IsMadeUp()) return;
  MakeRoom(realm, player, type);
  params->SetValue("Ts", realm.GetNow());
  const Dic origin =
      sender ? MakeDic({{"type", "user"}, {"id", std::to_string(sender->Id)}, {"name", sender->Name}})
             : MakeDic({{"type", "system"}});
  realm.Edit(player).Letters.push_back({realm.DrawName("message"), std::move(type), origin, params});
}

bool IsInvitationTo(const Letter& letter, const Alliance& alliance) {
  return letter.Type == kInvitation && letter.Params->Get<Id>("AllianceId") == alliance.Id;
}

void SendNews(Realm& realm, const Player& player, const char* subject, const Dic& body,
              const char* icon = "") {
  Send(realm, player, nullptr, "news",
       MakeDic({{"CategoryId", "NEWS"},
                {"Type", "post"},
                {"Subject_Key", DescribeText(subject)},
                {"Body_Key", body},
                {"Icon", icon}}));
}

// ---- commands

Node GetAll(Realm&, const Player& caller, const AttrDic&) {
  return MakeDic({{"msgs", MakeList(caller.Letters, Describe)}});
}

Node ConfirmReceipt(Realm& realm, const Player& caller, const AttrDic& arguments) {
  MarkDelivered(realm, caller, *GetList(arguments, "ids"));
  return nullptr;
}

Node Delete(Realm& realm, const Player& caller, const AttrDic& arguments) {
  for (const std::string& id : GetList(arguments, "ids")->ToList<std::string>())
    EraseBy(realm.Edit(caller).Letters, &Letter::LetterId, id);
  return nullptr;
}

/// Players send each other words. Rewards, links and invitations come from the backend alone.
Node Forward(Realm& realm, const Player& caller, const AttrDic& arguments) {
  const Dic params = GetDic(arguments, "params");
  const Player& recipient = realm.GetPlayer(arguments.Get<Id>("destination"));
  DemandPace(realm, caller);
  Send(realm, recipient, &caller, kPlayerMessage,
       MakeDic({{"CategoryId", "PERSONAL"},
                {"Type", kPlayerMessage},
                {"Subject", GetText(*params, "Subject", kLongestText)},
                {"Body", GetText(*params, "Body", kLongestText)}}));
  return nullptr;
}

}  // namespace

void AddRoutes(Routes& routes) {
  // Which messages have been read is part of what the client saves.
  routes.Commands.insert({{"messages.get", GetAll},
                          {"messages.received", ConfirmReceipt},
                          {"messages.read", ConfirmReceipt},
                          {"messages.delete", Delete},
                          {"messages.send", Forward}});
}

void SendWelcome(Realm& realm, const Player& player) {
  SendNews(realm, player, "INBOX_WELCOME_SUBJECT_KEY", DescribeText("INBOX_WELCOME_BODY_KEY"));
}

void SendLostBattle(Realm& realm, const Player& player) {
  SendNews(realm, player, "INBOX_LOST_BATTLE_SUBJECT_KEY", DescribeText("INBOX_LOST_BATTLE_BODY_KEY"));
}

void SendNewSeason(Realm& realm, const Player& player, int place) {
  SendNews(realm, player, "INBOX_NEW_SEASON_SUBJECT_KEY",
           DescribeText("INBOX_NEW_SEASON_BODY_KEY", {std::to_string(place)}), "gr-solo-tournament");
}

void SendPrize(Realm& realm, const Player& player, int place, int gems) {
  const Dic reward = MakeDic({{"RewardType", "Resource"}, {"Resource", MakeDic({{"gems", gems}})}});
  Send(realm, player, nullptr, kReward,
       MakeDic({{"CategoryId", "REWARDS"},
                {"Subject_Key", DescribeText("INBOX_SEASON_PRIZE_SUBJECT_KEY")},
                {"Body_Key", DescribeText("INBOX_SEASON_PRIZE_BODY_KEY", {std::to_string(place)})},
                {"Rewards", MakeList(std::vector{reward})}}));
}

void SendInvitation(Realm& realm, const Player& player, const Player& sender, const Alliance& alliance) {
  // The client may already show an earlier invitation to this alliance, and can't be told to remove it.
  if (std::ranges::any_of(player.Letters,
                          [&](const Letter& letter) { return IsInvitationTo(letter, alliance); }))
    return;
  if (!sender.IsMadeUp()) DemandPace(realm, sender);
  Send(realm, player, &sender, kInvitation,
       MakeDic({{"CategoryId", "PERSONAL"},
                {"Subject_Key", DescribeText("INBOX_INVITATION_SUBJECT_KEY", {alliance.Name})},
                {"Body_Key", DescribeText("INBOX_INVITATION_BODY_KEY", {sender.Name, alliance.Name})},
                {"AllianceId", std::to_string(alliance.Id)},
                {"AllianceIcon", alliance.Avatar},
                {"AllianceLevel", std::to_string(Alliances::GetTier(realm, alliance))},
                {"AllianceCountry", alliance.Country}}));
}

void WithdrawInvitations(Realm& realm, const Alliance& alliance) {
  const auto isWithdrawn = [&](const Letter& letter) { return IsInvitationTo(letter, alliance); };
  for (const Player& player : realm.Books.Players.GetAll()) {
    if (std::ranges::any_of(player.Letters, isWithdrawn))
      std::erase_if(realm.Edit(player).Letters, isWithdrawn);
  }
}

void SendAsIs(Realm& realm, const Player& player, const AttrDic& message) {
  Send(realm, player, nullptr, message.Get<std::string>("type"), GetDic(message, "params"));
}

Dic DescribePushes(const Realm& realm, const Player& player) {
  Dic pushes = MakeDic();
  for (const Letter& letter : player.Letters) {
    if (letter.IsDelivered) continue;
    pushes->Set(letter.LetterId,
                MakeDic({{"cid", letter.LetterId},
                         {"cmd", "messages.new"},
                         {"ts", realm.GetNow()},
                         {"args", MakeDic({{"msgs", MakeList(std::vector{Describe(letter)})}})}}));
  }
  return pushes;
}

void MarkDelivered(Realm& realm, const Player& player, const AttrList& ids) {
  for (const std::string& id : ids.ToList<std::string>()) {
    if (FindBy(player.Letters, &Letter::LetterId, id))
      FindBy(realm.Edit(player).Letters, &Letter::LetterId, id)->IsDelivered = true;
  }
}

}  // namespace Server::Inbox
