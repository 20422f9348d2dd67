#include "server/rules/Chests.h"

#include "game/model/alliances/AllianceGameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/leagues/LeagueModelList.h"
#include "server/social/Alliances.h"
#include "server/social/Gifts.h"
#include "server/tables/Cards.h"

namespace Server::Chests {
namespace {

using KT::Model::Chests::ChestModel;
using KT::Model::Chests::TypeProgression;
using ChestType = ChestModel::ChestModelType;
using Kind = ChestModel::ChestRewardType;

constexpr int kSlots = 4;
/// Of those whose contents the client hasn't confirmed: more than it ever opens at once.
constexpr std::size_t kMostOpened = 20;

const ChestModel& GetModel(const Realm& realm, std::string_view nameId) {
  const ChestModel* model = realm.Tables.Game.GetChests().FindByNameId(nameId);
  Demand(model, Refusal::kUnknown, "There is no such chest.");
  return *model;
}

const ChestModel& GetModel(const Realm& realm, ChestType type) {
  return *Engine::Require(FindBy(realm.Tables.Game.GetChests(), &ChestModel::ChestType, type));
}

Dic Describe(const ChestModel& model, const Player& player, const FreeChest& chest) {
  return MakeDic({{"name_id", model.NameId},
                  {"obtained_league", player.Standing.League},
                  {"ready_ts", chest.ReadyAt},
                  {"last_open_time", chest.OpenedAt},
                  {"open_time", chest.OpenTime}});
}

/// As the client renews it: up to two chests gather while the player is away.
FreeChest Renew(const FreeChest& old, Seconds coolDown, Seconds now) {
  if (old.OpenedAt <= 0) return {now + coolDown, now, coolDown};
  if (now < old.ReadyAt) return {old.ReadyAt, old.OpenedAt, 0};
  const Seconds since = now - old.OpenedAt;
  if (old.OpenedAt < old.ReadyAt)
    return since >= 2 * coolDown ? FreeChest{old.ReadyAt, now, 0}
                                 : FreeChest{old.ReadyAt + coolDown, now, now - old.ReadyAt};
  return since >= coolDown ? FreeChest{old.ReadyAt, now, 0}
                           : FreeChest{now + coolDown - since, now, coolDown - since};
}

void Remember(const Realm& realm, Player& player, OpenedChest opened) {
  auto& all = player.Treasury.Opened;
  if (all.size() >= kMostOpened)
    realm.NoteRefusal(player.Id, "an opened chest", "Too many aren't confirmed.");
  Append(all, std::move(opened), kMostOpened);
}

Dic DescribeOpened(const std::string& chestId, const Rewards& rewards) {
  return MakeDic({{"chest_id", chestId}, {"rewards", Cards::Describe(rewards)}});
}

Dic OpenNew(Realm& realm, const Player& player, const ChestModel& model) {
  return DescribeOpened(realm.DrawName("chest"), Roll(realm, player, model.NameId, player.Standing.League));
}

Dic OpenFree(Realm& realm, Player& player, FreeChest& chest, ChestType type) {
  const ChestModel& model = GetModel(realm, type);
  Demand(chest.ReadyAt <= realm.GetNow() + kClockSlack, Refusal::kConflict, "This chest isn't ready.");
  const Dic answer = OpenNew(realm, player, model);
  Remember(realm, player, {{answer->Get<std::string>("chest_id"), model.NameId}, chest});
  chest = Renew(chest, model.CoolDown, std::max(realm.GetNow(), chest.ReadyAt));
  return answer;
}

/// The wanted one where it is free; 0 where none is.
int FindFreeSlot(const Treasury& treasury, int wanted = 1) {
  for (int i = 0; i < kSlots; ++i) {
    const int slot = (wanted - 1 + i) % kSlots + 1;
    if (!FindBy(treasury.Slots, &SlotChest::Slot, slot)) return slot;
  }
  return 0;
}

/// By which the shop names what chests hold. The alliance may have risen since the last saved game.
int GetTier(const Realm& realm, const Player& player) {
  const Alliance* alliance = realm.FindAlliance(player);
  const int own = alliance ? Alliances::GetTier(realm, *alliance) : 0;
  return std::max(own, std::min(player.AllianceTier, realm.Tables.Game.GetAllianceGameData().GetMaxTier()));
}

SlotChest& GetInSlot(Player& player, const AttrDic& arguments) {
  SlotChest* chest = FindBy(player.Treasury.Slots, &SlotChest::Slot, arguments.Get<int>("slot"));
  Demand(chest, Refusal::kUnknown, "This slot is empty.");
  return *chest;
}

// ---- commands

Node Unlock(Realm& realm, const Player& caller, const AttrDic& arguments) {
  SlotChest& chest = GetInSlot(realm.Edit(caller), arguments);
  if (chest.ReadyAt == SlotChest::kLocked) {
    const auto isUnlocking = [&](const SlotChest& other) {
      return other.ReadyAt > realm.GetNow() + kClockSlack;
    };
    Demand(std::ranges::none_of(caller.Treasury.Slots, isUnlocking), Refusal::kConflict,
           "Another chest is being unlocked.");
    // The client has counted since then, and its command may have waited for a connection.
    const Seconds now = realm.GetNow(), doneAt = arguments.Get<Seconds>(Routes::kDoneAt);
    chest.ReadyAt = chest.OpenTime + (doneAt > 0 ? std::clamp(doneAt, now - chest.OpenTime, now) : now);
  }
  return MakeDic({{"ready_ts", chest.ReadyAt}, {"open_time", chest.OpenTime}});
}

Node OpenTreasure(Realm& realm, const Player& caller, const AttrDic& arguments) {
  Player& player = realm.Edit(caller);
  const SlotChest chest = GetInSlot(player, arguments);
  const bool isReady = chest.ReadyAt != SlotChest::kLocked && chest.ReadyAt <= realm.GetNow() + kClockSlack;
  Demand(isReady || arguments.Get<bool>("speed_up"), Refusal::kConflict, "This chest isn't ready.");
  EraseBy(player.Treasury.Slots, &SlotChest::Slot, chest.Slot);
  Remember(realm, player, {chest});
  return DescribeOpened(chest.ChestId, Roll(realm, player, chest.NameId, chest.League));
}

/// The purse is the client's, and so is the knowledge of what has been paid or earned.
Node OpenBought(Realm& realm, const Player& caller, const AttrDic& arguments) {
  const ChestModel& model = GetModel(realm, arguments.Get<std::string>("chest_type"));
  Demand(model.ChestType == ChestType::Treasure, Refusal::kForbidden, "This chest can't be had that way.");
  return OpenNew(realm, caller, model);
}

Node Open(Realm& realm, const Player& caller, const AttrDic& arguments) {
  Player& player = realm.Edit(caller);
  Treasury& treasury = player.Treasury;
  const auto type = arguments.Get<std::string>("chest_type");
  if (type == "mystery_chest") return OpenFree(realm, player, treasury.Mystery, ChestType::Mystery);
  if (type != "dragon_chest") return OpenBought(realm, caller, arguments);

  Demand(treasury.DragonPoints >= realm.Tables.Numbers.DragonChestPoints, Refusal::kConflict,
         "The dragon chest isn't full.");
  treasury.DragonPoints = 0;
  Gifts::Share(realm, caller, "win_dragon_chest");
  return OpenFree(realm, player, treasury.Dragon, ChestType::Dragon);
}

/// Empty where nothing is owed.
Node OpenForStep(Realm& realm, const Player& caller, const AttrDic&) {
  Player& player = realm.Edit(caller);
  const std::string chestId = realm.DrawName("chest");
  const Rewards rewards = std::exchange(player.Treasury.WonForStep, {});
  if (!rewards.IsEmpty()) Remember(realm, player, {.Chest = {chestId}, .ForStep = rewards});
  return DescribeOpened(chestId, rewards);
}

// The client knows the contents of training chests, which have their battle's number for an id.

Node UnlockTraining(Realm& realm, const Player& caller, const AttrDic& arguments) {
  auto& slots = realm.Edit(caller).Treasury.Slots;
  SlotChest* chest = FindBy(slots, &SlotChest::ChestId, std::to_string(arguments.Get<int>("battle_id")));
  if (chest && chest->ReadyAt == SlotChest::kLocked) chest->ReadyAt = realm.GetNow() + chest->OpenTime;
  return nullptr;
}

Node OpenTraining(Realm& realm, const Player& caller, const AttrDic& arguments) {
  EraseBy(realm.Edit(caller).Treasury.Slots, &SlotChest::ChestId,
          std::to_string(arguments.Get<int>("battle_id")));
  return nullptr;
}

// ---- queries

Node GetPositions(Realm&, const Player& caller, const AttrDic&) {
  Dic positions = MakeDic();
  for (const SlotChest& chest : caller.Treasury.Slots) positions->SetValue(chest.ChestId, chest.Slot);
  return positions;
}

Node GetDragonPointsNeeded(Realm& realm, const Player&, const AttrDic&) {
  return MakeDic({{"amount", realm.Tables.Numbers.DragonChestPoints}});
}

}  // namespace

void AddRoutes(Routes& routes) {
  routes.Commands.insert({{"unlock_treasure_chest", Unlock},
                          {"open_treasure_chest", OpenTreasure},
                          {"open_shop_chest", OpenBought},
                          {"open_chest", Open},
                          {"open_league_ranking_chest", OpenForStep},
                          {"tutorial.unlock_chest", UnlockTraining},
                          {"tutorial.open_chest", OpenTraining}});
  routes.Queries.insert(
      {{"treasure_chests_position", GetPositions}, {"chest.get_flag_chest_amount", GetDragonPointsNeeded}});
}

Dic DescribeAll(const Realm& realm, const Player& player) {
  const Treasury& treasury = player.Treasury;
  const Dic dragon = Describe(GetModel(realm, ChestType::Dragon), player, treasury.Dragon);
  SetAll(*dragon,
         {{"amount", treasury.DragonPoints}, {"required_amount", realm.Tables.Numbers.DragonChestPoints}});
  return MakeDic(
      {{"treasure", MakeList(treasury.Slots, [](const SlotChest& chest) { return Chests::Describe(chest); })},
       {"mystery", Describe(GetModel(realm, ChestType::Mystery), player, treasury.Mystery)},
       {"dragon", dragon}});
}

Dic Describe(const SlotChest& chest) {
  return MakeDic({{"chest_id", chest.ChestId},
                  {"name_id", chest.NameId},
                  {"slot", chest.Slot},
                  {"obtained_league", chest.League},
                  {"open_time", chest.OpenTime},
                  {"ready_ts", chest.ReadyAt}});
}

void Confirm(Realm& realm, const Player& player, const AttrList& commandIds) {
  if (player.Treasury.Opened.empty()) return;
  for (const std::string& id : commandIds.ToList<std::string>()) {
    auto answer = realm.Books.FindAnswer(player.Id, id);
    if (!answer) continue;
    const auto chestId = ParseJson(std::move(*answer))->AsDic()->Get<std::string>("chest_id");
    std::erase_if(realm.Edit(player).Treasury.Opened,
                  [&](const OpenedChest& opened) { return opened.Chest.ChestId == chestId; });
  }
}

void PutBackUnconfirmed(Realm& realm, const Player& player) {
  if (player.Treasury.Opened.empty()) return;
  Treasury& treasury = realm.Edit(player).Treasury;
  for (OpenedChest& opened : std::exchange(treasury.Opened, {})) {
    if (opened.Chest.NameId.empty()) {
      treasury.WonForStep = std::move(opened.ForStep);
    } else if (opened.Chest.Slot == 0) {
      const bool isDragon = GetModel(realm, opened.Chest.NameId).ChestType == ChestType::Dragon;
      (isDragon ? treasury.Dragon : treasury.Mystery) = opened.Free;
      if (isDragon) treasury.DragonPoints = realm.Tables.Numbers.DragonChestPoints;
    } else if (const int slot = FindFreeSlot(treasury, opened.Chest.Slot)) {
      opened.Chest.Slot = slot;
      treasury.Slots.push_back(std::move(opened.Chest));
    }
  }
}

void NoteTier(Realm& realm, const Player& player, const AttrDic& game) {
  const int tier = game.Get<int>("AllianceTierShop");
  // A purchase is saved before its chest is opened, and the game may die in between.
  const bool isChestOwed = GetList(game, "PendingShopChests")->GetCount() > 0;
  if (isChestOwed ? tier > player.AllianceTier : tier != player.AllianceTier)
    realm.Edit(player).AllianceTier = tier;
}

Rewards Roll(Realm& realm, const Player& player, std::string_view nameId, std::string_view league) {
  const ChestModel& model = GetModel(realm, nameId);
  const Cards::Reach reach{realm.Tables.GetLeague(league).LeagueIndex, GetTier(realm, player),
                           model.Holds(Kind::Dragons), model.Holds(Kind::Spells),
                           model.Holds(Kind::Defenses)};
  const std::string step = model.TypeProgression == TypeProgression::ALLIANCE_TIER
                               ? std::to_string(reach.Tier)
                               : std::string(league);
  const auto* contents = model.ProgressionInfo.Find(step);
  Demand(contents, Refusal::kUnknown, "This chest has no contents here.");

  Rewards rewards{.Gold = realm.Dice.Between(contents->minGold, contents->maxGold),
                  .Gems = realm.Dice.Between(contents->minGems, contents->maxGems)};
  using enum Cards::Rarity;
  for (const auto rarity : {Common, Rare, Epic, Legendary})
    Cards::Deal(realm.Dice, Cards::Find(realm.Tables, reach, rarity), model.CardsAmount(rarity, step),
                rewards);
  return rewards;
}

const SlotChest* Win(Realm& realm, Player& player) {
  Treasury& treasury = player.Treasury;
  const int slot = FindFreeSlot(treasury);
  if (slot == 0) return nullptr;
  const auto& cycle = realm.Tables.WonChests;
  const ChestModel& model =
      GetModel(realm, cycle[static_cast<std::size_t>(treasury.ChestsWon++) % cycle.size()].Chest);
  treasury.Slots.push_back(
      {realm.DrawName("chest"), model.NameId, player.Standing.League, slot, model.OpenTime});
  return &treasury.Slots.back();
}

void WinLastTrainingChest(const Realm& realm, Player& player) {
  const auto& training = *realm.Tables.Game.GetLeagues().GetTrainingLeagueModel();
  const auto& battle = training.Battles.back();
  if (FindBy(player.Treasury.Slots, &SlotChest::Slot, 1)) return;
  player.Treasury.Slots.push_back(
      {std::to_string(battle.Id), battle.ChestType, training.LeagueID, 1, battle.ChestOpeningTime});
}

void AddDragonPoints(const Realm& realm, Player& player, int points) {
  Treasury& treasury = player.Treasury;
  if (treasury.Dragon.ReadyAt > realm.GetNow() + kClockSlack) return;
  treasury.DragonPoints = std::min(treasury.DragonPoints + points, realm.Tables.Numbers.DragonChestPoints);
}

}  // namespace Server::Chests
