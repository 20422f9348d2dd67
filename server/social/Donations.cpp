#include "server/social/Donations.h"

#include "game/model/alliances/AllianceGameData.h"
#include "game/model/cards/UnitBaseModel.h"
#include "server/social/Alliances.h"
#include "server/social/Bills.h"
#include "server/social/Chat.h"

namespace Server::Donations {
namespace {

using KT::Model::Game::AllianceData::AllianceDonationData;
using KT::Model::Game::AllianceData::AllianceGameData;
using Rarity = AllianceDonationData::Rarity;

constexpr std::size_t kLongestName = 40;

enum class Good : int { Cards, Mana };

Good GetGood(int card) {
  return card == 0 ? Good::Mana : Good::Cards;
}

const AllianceGameData& GetSettings(const Realm& realm) {
  return realm.Tables.Game.GetAllianceGameData();
}

const AllianceDonationData& GetLimits(const Realm& realm, const Player& player) {
  return *Engine::Require(GetSettings(realm).FindByLeagueId(player.Standing.League));
}

Rarity GetRarity(const Realm& realm, int card) {
  const CardModel* model = realm.Tables.Game.FindUnitById(card);
  Demand(model && model->IsInCollection(false), Refusal::kUnknown, "There is no such card.");
  return model->Rarity;
}

bool HasExpired(const Realm& realm, const Request& request, Seconds time) {
  return request.MadeAt + GetCoolDown(realm, realm.GetPlayer(request.Player), request.Card) <= time;
}

bool IsOpen(const Realm& realm, const Request& request, Seconds time) {
  if (HasExpired(realm, request, time)) return false;
  int received = 0;
  for (const Share& share : request.Received) received += share.Amount;
  int size = request.Size;
  // A client that loads the alliance anew goes by the member's present league, if the request is still
  // listed.
  if (!HasExpired(realm, request, realm.GetNow()))
    size = std::max(size, GetRequestSize(realm, realm.GetPlayer(request.Player), request.Card));
  return received < size;
}

int GetWeight(const Realm& realm, int card) {
  return GetSettings(realm).FindWeightByRarity(GetRarity(realm, card));
}

int GetWeightGiven(const Realm& realm, const Player& player) {
  return player.Giving.WeightResetsAt > realm.GetNow() ? player.Giving.Weight : 0;
}

Request& GetRequest(Realm& realm, const Player& caller, Id requester, Good good) {
  for (Request& request : realm.Edit(Alliances::GetOwn(realm, caller)).Requests) {
    if (request.Player == requester && GetGood(request.Card) == good) return request;
  }
  throw Refusal(Refusal::kUnknown, "There is no such request.");
}

/// Puts one unit into the request and the requester's inbox, and tells all members.
void Deliver(Realm& realm, Request& request, Id donor, const std::string& donorName, Seconds time) {
  if (!FindBy(request.Received, &Share::Donor, donor)) request.Received.push_back({donor});
  const int number = ++FindBy(request.Received, &Share::Donor, donor)->Amount;
  request.AnsweredAt = time;

  const Player& requester = realm.GetPlayer(request.Player);
  if (!requester.IsMadeUp())
    realm.Edit(requester).Giving.Inbox.push_back(
        {donor, donorName, time, request.Card, request.RequestId, number});
  realm.Tell(Alliances::GetOwn(realm, requester),
             MakeDic({{"type", request.Card == 0 ? Notify::kManaDonated : Notify::kCardDonated},
                      {"user_id", std::to_string(donor)},
                      {"user_name", donorName},
                      {"requester_user_id", std::to_string(requester.Id)},
                      {"request_id", request.RequestId},
                      {"number", number}}));
}

Dic DescribeInboxes(const Realm& realm, const Player& player, const std::vector<Donation>& donations) {
  const auto describe = [&](Good good, Seconds nextRequest) {
    const List inbox = MakeList();
    for (const Donation& donation : donations) {
      if (GetGood(donation.Card) != good) continue;
      inbox->Add(MakeDic({{"user_id", std::to_string(donation.Donor)},
                          {"user_name", donation.DonorName},
                          {"time", donation.Time},
                          {"card_id", donation.Card},
                          {"request_id", donation.RequestId},
                          {"number", donation.Number}}));
    }
    return MakeDic({{"inbox", inbox}, {"request_reset_ts", nextRequest > realm.GetNow() ? nextRequest : 0}});
  };
  const Giving& giving = player.Giving;
  const Dic cards = describe(Good::Cards, giving.NextCardRequest);
  const int weight = GetWeightGiven(realm, player);
  SetAll(*cards, {{"current_donation_weight", weight},
                  {"max_donation_reset_ts", weight > 0 ? giving.WeightResetsAt : 0}});
  return MakeDic({{"cards", cards}, {"mana", describe(Good::Mana, giving.NextManaRequest)}});
}

// ---- procedures

Node GetInbox(Realm& realm, const Player& caller, const AttrDic&) {
  return MakeDic({{"donations", DescribeInboxes(realm, caller, caller.Giving.Inbox)}});
}

template <Good good>
Node MakeRequest(Realm& realm, const Player& caller, const AttrDic& arguments) {
  const int card = good == Good::Cards ? arguments.Get<int>("card_id") : 0;
  if (good == Good::Cards) GetRarity(realm, card);
  Ask(realm, caller, card);
  return nullptr;
}

template <Good good>
Node Donate(Realm& realm, const Player& caller, const AttrDic& arguments) {
  Request& request = GetRequest(realm, caller, arguments.Get<Id>("requester_user_id"), good);
  Give(realm, request, caller, realm.GetNow());
  const int price = good == Good::Mana ? GetLimits(realm, realm.GetPlayer(request.Player)).ManaGoldSpend : 0;
  const Dic bill = MakeDic(
      {{"type", "donation"}, {"card_id", request.Card}, {"request_id", request.RequestId}, {"gold", price}});
  return MakeDic({{"request_id", request.RequestId}, {"bill", Bills::Write(realm, caller, bill)}});
}

/// The tutorial answers a player's first requests, in the name of somebody who needn't exist.
template <Good good>
Node DonateForTutorial(Realm& realm, const Player& caller, const AttrDic& arguments) {
  const auto answered =
      GetSettings(realm).Globals.GetIntList(good == Good::Cards ? "cardDonationsFill" : "manaDonationsFill");
  Demand(
      (good == Good::Cards ? caller.Giving.CardRequests : caller.Giving.ManaRequests) <= std::ssize(answered),
      Refusal::kForbidden, "The tutorial is over.");
  Request& request = GetRequest(realm, caller, caller.Id, good);
  // A member may have filled the request before the tutorial does.
  const Seconds now = realm.GetNow();
  if (IsOpen(realm, request, now))
    Deliver(realm, request, 0, GetText(arguments, "user_name", kLongestName), now);
  return nullptr;
}

/// Takes out what the client has credited. An older client doesn't say what, and has credited all.
template <Good good>
Node EmptyInbox(Realm& realm, const Player& caller, const AttrDic& arguments) {
  std::set<std::tuple<Id, std::string, int>> named;
  for (const Node& element : GetList(arguments, "credited")->GetElements()) {
    Demand(element && element->IsDic(), Refusal::kMalformed, "This is no donation.");
    const Dic donation = element->AsDic();
    named.emplace(donation->Get<Id>("user_id"), donation->Get<std::string>("request_id"),
                  donation->Get<int>("number"));
  }
  Giving& giving = realm.Edit(caller).Giving;
  const auto credited = std::erase_if(giving.Inbox, [&](const Donation& donation) {
    return GetGood(donation.Card) == good &&
           (!arguments.ContainsKey("credited") ||
            named.contains({donation.Donor, donation.RequestId, donation.Number}));
  });
  if (good == Good::Mana) giving.ExtraMana += static_cast<int>(credited);
  return nullptr;
}

}  // namespace

void AddRoutes(Routes& routes) {
  routes.Procedures.insert({{"donation.inbox", GetInbox},
                            {"donation.card.request", MakeRequest<Good::Cards>},
                            {"donation.mana.request", MakeRequest<Good::Mana>},
                            {"donation.card.donate", Donate<Good::Cards>},
                            {"donation.mana.donate", Donate<Good::Mana>},
                            {"donation.card.auto_donate", DonateForTutorial<Good::Cards>},
                            {"donation.mana.auto_donate", DonateForTutorial<Good::Mana>},
                            {"donation.card.inbox.reset", EmptyInbox<Good::Cards>},
                            {"donation.mana.inbox.reset", EmptyInbox<Good::Mana>}});
}

Seconds GetCoolDown(const Realm& realm, const Player& player, int card) {
  const AllianceDonationData& limits = GetLimits(realm, player);
  return card == 0 ? limits.ManaRequestCooldown : limits.CardRequestCooldown;
}

Seconds GetWeightTime(const Realm& realm) {
  return GetSettings(realm).GlobalsChat.GetInt(AllianceGameData::kMaxTimeDonationsCards, kDay);
}

int GetRequestSize(const Realm& realm, const Player& player, int card) {
  const AllianceDonationData& limits = GetLimits(realm, player);
  return card == 0 ? limits.ManaRequest : limits.GetRequestByRarity(GetRarity(realm, card));
}

bool MayAsk(const Realm& realm, const Player& player, int card) {
  return (card == 0 ? player.Giving.NextManaRequest : player.Giving.NextCardRequest) <=
         realm.GetNow() + kClockSlack;
}

void Ask(Realm& realm, const Player& player, int card) {
  Alliance& alliance = realm.Edit(Alliances::GetOwn(realm, player));
  Demand(MayAsk(realm, player, card), Refusal::kConflict, "It is too early for another request.");
  const Seconds now = realm.GetNow();
  Giving& giving = realm.Edit(player).Giving;
  (card == 0 ? giving.NextManaRequest : giving.NextCardRequest) = now + GetCoolDown(realm, player, card);
  ++(card == 0 ? giving.ManaRequests : giving.CardRequests);
  // As in the client, a new request for mana starts from nothing.
  if (card == 0) giving.ExtraMana = 0;

  std::erase_if(alliance.Requests, [&](const Request& old) {
    return old.Player == player.Id && GetGood(old.Card) == GetGood(card);
  });
  alliance.Requests.push_back(
      {realm.DrawName("request"), player.Id, card, now, now, {}, GetRequestSize(realm, player, card)});
  const Dic notification =
      Alliances::MakeNotification(card == 0 ? Notify::kManaRequested : Notify::kCardRequested, player);
  SetAll(*notification, {{"card_id", card}, {"time", now}});
  // Members who are away find it among what they have missed, in place of the player's last one.
  std::erase_if(alliance.History, [&](const Dic& line) {
    return line->Get<int>("type") == notification->Get<int>("type") &&
           line->Get<std::string>("user_id") == notification->Get<std::string>("user_id");
  });
  Chat::Announce(realm, alliance, notification);
}

const char* FindObstacle(const Realm& realm, const Request& request, const Player& donor, Seconds time) {
  if (request.Player == donor.Id) return "Nobody gives to their own request.";
  if (!IsOpen(realm, request, time)) return "This request is over.";

  const AllianceDonationData& limits = GetLimits(realm, donor);
  const Share* share = FindBy(request.Received, &Share::Donor, donor.Id);
  const int most =
      request.Card == 0 ? limits.ManaDonation : limits.GetDonationByRarity(GetRarity(realm, request.Card));
  if (share && most > 0 && share->Amount >= most) return "You have given enough to this request.";
  const bool isOverWeight =
      request.Card != 0 && limits.MaxCardsDonation > 0 &&
      GetWeightGiven(realm, donor) + GetWeight(realm, request.Card) > limits.MaxCardsDonation;
  return isOverWeight ? "You have given enough today." : nullptr;
}

void Give(Realm& realm, Request& request, const Player& donor, Seconds time) {
  if (const char* obstacle = FindObstacle(realm, request, donor, time))
    throw Refusal(Refusal::kConflict, obstacle);
  Deliver(realm, request, donor.Id, donor.Name, time);

  Player& player = realm.Edit(donor);
  ++(request.Card == 0 ? player.Statistics.ManaDonated : player.Statistics.CardsDonated);
  if (request.Card == 0) return;
  ++Alliances::GetMember(realm.Edit(Alliances::GetOwn(realm, donor)), donor).WeeklyCards;
  const int given = GetWeightGiven(realm, donor);
  if (given == 0) player.Giving.WeightResetsAt = realm.GetNow() + GetWeightTime(realm);
  player.Giving.Weight = given + GetWeight(realm, request.Card);
}

Dic DescribeLimits(const Realm& realm, const Player& player) {
  return DescribeInboxes(realm, player, {});
}

Dic DescribeRequests(const Realm& realm, const Alliance& alliance) {
  const List cards = MakeList();
  const List mana = MakeList();
  for (const Request& request : alliance.Requests) {
    if (HasExpired(realm, request, realm.GetNow())) continue;
    const Dic received = MakeDic();
    for (const Share& share : request.Received) received->SetValue(std::to_string(share.Donor), share.Amount);
    (request.Card == 0 ? mana : cards)
        ->Add(MakeDic({{"user_id", std::to_string(request.Player)},
                       {"user_name", realm.GetPlayer(request.Player).Name},
                       {"card_id", request.Card},
                       {"time", request.MadeAt},
                       {"received", received}}));
  }
  return MakeDic({{"cards", cards}, {"mana", mana}});
}

}  // namespace Server::Donations
