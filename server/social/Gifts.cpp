#include "server/social/Gifts.h"

#include "game/model/alliances/AllianceGameData.h"
#include "server/social/Alliances.h"
#include "server/tables/SavedGames.h"

namespace Server::Gifts {
namespace {

using KT::Model::Game::AllianceData::AllianceGameData;

/// Of those that decay.
constexpr std::ptrdiff_t kMostGifts = 50;
constexpr std::size_t kLongestName = 64;

Seconds GetLifetime(const Realm& realm) {
  return realm.Tables.GetAllianceSetting(AllianceGameData::kGiftDecayTime);
}

bool HasExpired(const Realm& realm, const Gift& gift) {
  return gift.Decays && gift.CreatedAt + GetLifetime(realm) + kClockSlack < realm.GetNow();
}

void Label(const Realm& realm, std::string_view type, AttrDic& params) {
  params.SetValue("gift_type", type);
  for (const auto& model : realm.Tables.Game.GetAllianceGameData().AllianceGifts) {
    if (model.GetGiftTypeName() != type) continue;
    SetAll(params, {{"title", model.TitleKey},
                    {"subject", model.SubjectKey},
                    {"icons", MakeList(std::vector{model.IconName})}});
  }
}

/// The oldest one that decays gives way where there are too many. False where that one was still to be had.
bool Add(std::vector<Gift>& gifts, Gift gift) {
  gifts.push_back(std::move(gift));
  if (std::ranges::count(gifts, true, &Gift::Decays) <= kMostGifts) return true;
  const auto oldest = std::ranges::find(gifts, true, &Gift::Decays);
  const bool wasClaimed = oldest->IsClaimed;
  gifts.erase(oldest);
  return wasClaimed;
}

void Hand(Realm& realm, const Player& player, const Gift& gift, Id sender) {
  if (player.IsMadeUp()) return;
  auto& gifts = realm.Edit(player).Gifts;
  // A new gift is listed below the expired ones, of which there would be dozens after a few weeks.
  const Seconds longAgo = realm.GetNow() - 2 * GetLifetime(realm);
  std::erase_if(gifts, [&](const Gift& old) { return old.Decays && old.CreatedAt < longAgo; });
  if (!Add(gifts, gift)) realm.NoteRefusal(player.Id, "a gift", "Too many wait.");

  const auto tell = [&](int type) {
    realm.Post({.Topic = GetAllianceTopic(player.AllianceId),
                .Payload = MakeDic({{"type", type},
                                    {"gift_id", gift.GiftId},
                                    {"gift_params", gift.Params},
                                    {"trigger_user_id", std::to_string(sender)},
                                    {"ttl", GetLifetime(realm)},
                                    {"creation_time", gift.CreatedAt}}),
                .Only = player.Id});
  };
  // Only the first puts a gift into the client's inbox; the second announces a chest in the chat.
  tell(Notify::kGift);
  if (gift.Params->Get<std::string>("gift_type") == kChest) tell(Notify::kAllianceChest);
}

/// The command that reports progress of a kind; `nameKey` is the argument that says of what.
Routes::Handler ShareFor(const char* type, const char* nameKey) {
  return [type, nameKey](Realm& realm, const Player& caller, const AttrDic& arguments) {
    const Dic details = MakeDic({{"level", arguments.Get<int>("level")}});
    if (nameKey) details->SetValue(nameKey, GetText(arguments, nameKey, kLongestName));
    Share(realm, caller, type, details);
    return nullptr;
  };
}

// ---- procedures

Node GetInbox(Realm& realm, const Player& caller, const AttrDic&) {
  return MakeDic({{"gifts", MakeList(caller.Gifts, [&](const Gift& gift) {
                     return MakeDic({{"id", gift.GiftId},
                                     {"creation_time", gift.CreatedAt},
                                     {"ttl", GetLifetime(realm)},
                                     {"claimed", gift.IsClaimed},
                                     {"params", gift.Params}});
                   })}});
}

Node Claim(Realm& realm, const Player& caller, const AttrDic& arguments) {
  Gift* gift = FindBy(realm.Edit(caller).Gifts, &Gift::GiftId, arguments.Get<std::string>("gift_id"));
  Demand(gift, Refusal::kUnknown, "There is no such gift.");
  Demand(!HasExpired(realm, *gift), Refusal::kConflict, "This gift has expired.");
  Demand(!gift->IsClaimed, Refusal::kConflict, "This gift has been claimed.");
  Add(realm.Edit(caller).TakenGifts, *gift);
  gift->IsClaimed = true;
  return nullptr;
}

Node Remove(Realm& realm, const Player& caller, const AttrDic& arguments) {
  const auto id = arguments.Get<std::string>("gift_id");
  Player& player = realm.Edit(caller);
  const Gift* gift = FindBy(player.Gifts, &Gift::GiftId, id);
  if (gift && !gift->IsClaimed && !HasExpired(realm, *gift)) Add(player.TakenGifts, *gift);
  EraseBy(player.Gifts, &Gift::GiftId, id);
  return nullptr;
}

Node RemoveSpent(Realm& realm, const Player& caller, const AttrDic&) {
  std::erase_if(realm.Edit(caller).Gifts,
                [&](const Gift& gift) { return gift.IsClaimed || HasExpired(realm, gift); });
  return nullptr;
}

/// Announces a gift in the chat of whoever tries that out, and to nobody else.
Node FakeNotification(Realm& realm, const Player& caller, const AttrDic& arguments) {
  const int type = arguments.Get<int>("type");
  Demand(type == Notify::kGift || type == Notify::kAllianceChest, Refusal::kForbidden,
         "Only gifts can be made up.");
  const Dic notification = GetDic(arguments, "arguments")->Clone()->AsDic();
  // The router subscribes a player to what is named there.
  notification->Remove("services");
  SetAll(*notification, {{"type", type}, {"gift_id", GetText(arguments, "gift_id", kLongestName)}});
  realm.Post({.Topic = GetAllianceTopic(Alliances::GetOwn(realm, caller).Id),
              .Payload = notification,
              .Only = caller.Id});
  return nullptr;
}

}  // namespace

void AddRoutes(Routes& routes) {
  routes.Commands.insert({{"habitat.upgrade", ShareFor("habitat_upgrade", "habitat_name")},
                          {"dragon.evolve", ShareFor("dragon_evolve", "dragon_name")},
                          {"defense.upgrade", ShareFor("defense_upgrade", "defense_name")},
                          {"spell.upgrade", ShareFor("spell_upgrade", "spell_name")},
                          {"castle.upgrade", ShareFor("castle_upgrade", nullptr)}});
  routes.Procedures.insert({{"gift.get_inbox", GetInbox},
                            {"gift.claim", Claim},
                            {"gift.remove", Remove},
                            {"gift.remove_all", RemoveSpent},
                            {"alliance.fake_notification", FakeNotification}});
}

void Share(Realm& realm, const Player& player, std::string_view type, const Dic& details) {
  const Alliance* alliance = realm.FindAlliance(player);
  const GiftRow* row = FindBy(realm.Tables.Gifts, &GiftRow::GiftType, type);
  if (!alliance || !row) return;
  std::vector<const Player*> earners;
  for (const Member& member : alliance->Members) {
    if (member.Player == player.Id) continue;
    if (realm.Take(realm.Paces.Gifts, member.Player)) {
      earners.push_back(&realm.GetPlayer(member.Player));
    } else {
      realm.NoteRefusal(player.Id, type, "A member gets too many gifts at once.");
    }
  }
  if (earners.empty()) return;

  Label(realm, type, *details);
  SetAll(*details, {{"from", player.Name},
                    {"rewards", MakeList(std::vector{DescribeReward(row->Resource, row->Amount)})}});
  const Gift gift{.GiftId = realm.DrawName("gift"), .CreatedAt = realm.GetNow(), .Params = details};
  for (const Player* earner : earners) Hand(realm, *earner, gift, player.Id);
}

void Award(Realm& realm, const Player& player, std::string_view type, const Dic& params) {
  Label(realm, type, *params);
  Hand(realm, player,
       {.GiftId = realm.DrawName("gift"), .CreatedAt = realm.GetNow(), .Decays = false, .Params = params}, 0);
}

void Confirm(Realm& realm, const Player& player, AttrDic& game) {
  const auto holds = SavedGames::TakeList(game, "ReceivedGifts");
  const auto isReceived = [&](const Gift& gift) { return holds(gift.GiftId); };
  if (std::ranges::any_of(player.TakenGifts, isReceived))
    std::erase_if(realm.Edit(player).TakenGifts, isReceived);
}

void PutBackUnconfirmed(Realm& realm, const Player& player) {
  if (player.TakenGifts.empty()) return;
  Player& taker = realm.Edit(player);
  for (Gift& taken : std::exchange(taker.TakenGifts, {})) {
    EraseBy(taker.Gifts, &Gift::GiftId, taken.GiftId);
    // The player claimed it in time. It may have expired since then, so its time begins anew.
    taken.CreatedAt = realm.GetNow();
    Add(taker.Gifts, std::move(taken));
  }
}

Dic DescribeReward(std::string_view resource, int amount) {
  return MakeDic({{"resource", resource}, {"amount", amount}});
}

}  // namespace Server::Gifts
