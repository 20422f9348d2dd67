#include "tests/months/Household.h"

#include "framework/social/alliances/Alliance.h"
#include "game/hud/HudServices.h"
#include "game/map/buildings/BuildingController.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/levels/XPModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/BattleTowerInstance.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/cards/SpellInstance.h"
#include "game/player/cards/UnitCardData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/BuildingInstance.h"
#include "game/player/city/City.h"
#include "game/rewards/bar/ChestButtons.h"
#include "game/rewards/opening/ChestOpener.h"
#include "game/services/ServiceLocator.h"
#include "game/shop/ShopSupport.h"
#include "game/social/gifts/AllianceMessage.h"
#include "game/social/gifts/AlliancesMessageCenter.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/service/SocialService.h"
#include "game/social/tabs/gifts/GiftChest.h"

namespace Months {
namespace {

using namespace KT;
using KT::Model::Chests::ChestOpener;
using KT::Model::Game::Buildings::BuildingType;
using KT::Model::User::UnitBaseInstance;
using KT::Model::User::UserData;
using KT::Model::User::Chests::ChestInstance;

constexpr char kOrigin[] = "months";

bool IsInDeck(const UnitBaseInstance& card) {
  const std::string& type = card.BaseModelRef->Type;
  const UserData& player = GetPlayer();
  return std::ranges::count(player.Deck, type) + std::ranges::count(player.TowerDefensesDeck, type) > 0;
}

/// How far it has come: at their last level, cards of all rarities are equal.
float GetStrength(const UnitBaseInstance& card) {
  return static_cast<float>(card.Level - 1) / static_cast<float>(card.BaseModelRef->GetMaxLevel() - 1);
}

}  // namespace

UserData& GetPlayer() {
  return *ServiceLocator::GetUserData();
}

std::vector<UnitBaseInstance*> ListCards() {
  std::vector<UnitBaseInstance*> cards;
  const auto add = [&cards](auto& collection) {
    for (UnitBaseInstance& card : collection) cards.push_back(&card);
  };
  add(GetPlayer().GetDragonDictionary());
  add(GetPlayer().GetSpellDictionary());
  add(GetPlayer().GetTowerDefensesDictionary());
  return cards;
}

// ---- homes ----

std::vector<BuildingController*> ListHomes() {
  auto homes = ServiceLocator::GetBuildingManager()->GetBuildingControllersByType(BuildingType::Habitat);
  std::erase_if(homes, [](const BuildingController* home) { return home->HasNoDragons(); });
  return homes;
}

void Household::TendHomes() {
  // An upgrade gives a home another controller.
  for (BuildingController* home : ListHomes()) {
    const auto& instance = home->GetBuildingInstance();
    if (instance.IsUpgrading() && instance.IsUpgradeTimeFinished()) home->FinishConstructOrUpgrade();
  }
  auto homes = ListHomes();
  for (BuildingController* home : homes) home->Collect();

  const auto& city = GetPlayer().GetCity();
  const auto canUpgrade = [&city](const BuildingController* home) {
    return !home->GetBuildingInstance().IsUpgrading() &&
           city.IsBuildingAllowedToUpgrade(home->GetBuildingInstance());
  };
  std::erase_if(homes, [&](const auto* home) { return !canUpgrade(home); });
  std::ranges::sort(homes, {},
                    [](const auto* home) { return home->GetModel().UpgradesTo->GetHammersPrice(); });
  for (BuildingController* home : homes) {
    if (city.GetHammer() < home->GetModel().UpgradesTo->GetHammersPrice() || !city.HasFreeWorkers()) break;
    home->OnConfirmUpgradeButtonPressed(kOrigin);
  }
}

// ---- the alliance ----

void Household::JoinAlliance() {
  SocialService& social = *ServiceLocator::GetSocialService();
  if (social.HaveAlliance() || !HUD::AreAlliancesUnlocked()) return;
  const Engine::Watched waiting;
  std::shared_ptr<Quarrow::Social::AllianceBasicData> found;
  KTAlliancesSearch search;
  search.AccesType = KTAlliance::kOpenAccessType;
  search.Suggested = true;
  search.MaxMembers =
      GetPlayer().GetGameDataRef().GetAllianceGameData().Globals.GetInt("maxMemberPerAlliance", 0);
  social.SearchAlliances(search, {&waiting, [&](const auto& /*error*/, const auto& result) {
                                    if (result && !result->Alliances.empty())
                                      found = result->Alliances.front();
                                  }});
  _await([&] { return found != nullptr; });
  social.SendJoinRequest(found->Id, found->AccessType, {}, {}, {});
  _await([&] { return social.HaveAllianceLoaded() && social.HaveAllianceChestLoaded(); });
}

void Household::TakeGifts() {
  using Kind = AllianceMessage::MessageGift;
  if (!ServiceLocator::GetSocialService()->HaveAlliance()) return;
  for (const GiftPtr& gift :
       std::vector(ServiceLocator::GetSocialService()->GetAllianceMessageCenter().GetGifts())) {
    if (gift->CanBeClaimed() && gift->GetMessageGift() != Kind::Gift) TakePrize(gift);
  }
}

void Household::TakePrize(const GiftPtr& gift) {
  auto& inbox = ServiceLocator::GetSocialService()->GetAllianceMessageCenter();
  const bool isMilestone = gift->GetMessageGift() == AllianceMessage::MessageGift::MilestoneReward;
  const Engine::Watched waiting;
  bool isTaken = false;
  inbox.DeleteAllianceMessages.Add({&waiting, [&](const DeleteAllianceMessageOK& answer) {
                                      isTaken = isTaken || std::ranges::count(answer.messages, gift) > 0;
                                    }});
  isMilestone ? inbox.ReadAndDeleteMessages(gift) : inbox.DeleteMessages({gift});
  _await([&] { return isTaken; });

  UserData& player = GetPlayer();
  for (const auto& reward : gift->MilestonesRewards) {
    if (reward.Resource) player.AddResource(*reward.Resource, {gift->GetType(), std::to_string(gift->Level)});
  }
  const auto* model = player.GetGameDataRef().GetChests().FindByNameId(GetChestName(*gift));
  if (!model) return player.SaveState();
  const auto chest = Engine::Make<ChestInstance>(model);
  chest->Id = gift->GetId();
  chest->Level = gift->Level;
  if (isMilestone) return Open(chest, true);
  ChestUtils::BookAllianceChest(player, chest, *gift->GetParams());
  ChestsOpened++;
}

// ---- chests ----

void Household::TendChests(bool isNight) {
  UserData& player = GetPlayer();
  auto& chests = player.GetChests();
  for (const Chest& chest : chests.GetTreasureChests()) {
    // The last minute of a countdown is free.
    const std::int64_t seconds = chest->GetSecondsUntilUnlockChest();
    if (seconds < 0 || !BuildMap::UI::Leagues::IsFreeToOpen(seconds)) continue;
    std::erase(chests, chest);
    Open(chest, false);
  }
  if (const Chest chest = chests.GetMysteryChest(); chest && chest->GetSecondsUntilUnlockChest() <= 0) {
    ChestUtils::OpenMysteryChest(chest, player);
    Open(chest, false);
  }
  if (const Chest chest = chests.GetDragonChest();
      chest && chest->GetSecondsUntilUnlockChest() <= 0 && chest->GetRemainingDragonPoints() <= 0) {
    ChestUtils::OpenDragonChest(chest, player);
    Open(chest, false);
  }

  auto locked = chests.GetTreasureChests();
  std::erase_if(locked, [](const Chest& chest) { return !chest->IsLocked(); });
  if (locked.empty() || chests.AnyInProgress()) return;
  const auto [fastest, slowest] = std::ranges::minmax_element(locked, {}, &ChestInstance::GetOpenTime);
  const Chest next = isNight ? *slowest : *fastest;
  const Engine::Watched waiting;
  bool isAgreed = false;
  next->UnlockChest({&waiting, [&](const Chest&) { isAgreed = true; }});
  _await([&] { return isAgreed; });
}

void Household::Open(const Chest& chest, bool isMilestone) {
  using Source = ChestOpener::Source;
  std::weak_ptr<ChestOpener> opening;
  {
    const auto opener = Engine::Make<ChestOpener>(
        chest, ChestOpener::Order{
                   .Source = isMilestone ? Source::Milestone : Source::Own,
                   .Price = {chest->IsInProgress() ? 1 : 0, KT::Model::Shop::EShopResourceType::Gems}});
    opener->StartUnseen();
    opening = opener;
  }
  // The request keeps it until the answer has been booked.
  _await([&] { return opening.expired(); });
  GetPlayer().ConsumeChest(chest, "BuyChest");
  ChestsOpened++;
}

// ---- cards ----

void Household::LevelUp() {
  UserData& player = GetPlayer();
  while (true) {
    auto cards = ListCards();
    std::erase_if(cards, [&](const Card* card) {
      return !card->CanUpgrade() || card->GetCostLevelUp() > player.GetCity().GetGold();
    });
    if (cards.empty()) break;
    Card& card = **std::ranges::min_element(cards, {}, [](const Card* candidate) {
      return std::pair(!IsInDeck(*candidate), candidate->GetCostLevelUp());
    });
    GoldSpent += card.GetCostLevelUp();
    player.TryBuyEvolve(player.GetUnitCardData(*card.BaseModelRef), {}, {});
    const auto& experience = player.GetGameDataRef().GetXPModel();
    player.AddExp(experience.GetXPRewardForCards(card.Level, card.BaseModelRef->Rarity),
                  {"Evolve", std::to_string(card.BaseModelRef->Id)}, true);
  }
  ChooseDeck();
  player.SaveState();
}

void Household::ChooseDeck() {
  UserData& player = GetPlayer();
  const auto choose = [](auto& collection, std::size_t count) {
    std::vector<const Card*> cards;
    for (const Card& card : collection) cards.push_back(&card);
    std::ranges::stable_sort(cards, std::greater(),
                             [](const Card* card) { return std::pair(GetStrength(*card), IsInDeck(*card)); });
    std::vector<std::string> types;
    for (const Card* card : cards) types.push_back(card->BaseModelRef->Type);
    types.resize(std::min(types.size(), count));
    return types;
  };
  player.SetDeck(choose(player.GetDragonDictionary(), UserData::mDeckLimit),
                 choose(player.GetTowerDefensesDictionary(), UserData::mTowersLimit));
}

void Household::Shop() {
  const Engine::Watched waiting;
  bool isOpen = false;
  GetPlayer().GetShopDataModel().GetShopCardsModel().RefreshCards({&waiting, [&](bool) { isOpen = true; }},
                                                                  false);
  _await([&] { return isOpen; });
  while (!IsShortOfGold()) {
    int reserve = std::numeric_limits<int>::max();
    for (const Card* card : ListCards()) {
      if (IsInDeck(*card) && !card->IsMaxLevel()) reserve = std::min(reserve, card->GetCostLevelUp());
    }
    if (!BuyCopy(GetPlayer().GetCity().GetGold() - reserve)) break;
    LevelUp();
  }
}

bool Household::BuyCopy(int mostGold) {
  UserData& player = GetPlayer();
  std::shared_ptr<UnitCardShopItem> cheapest;
  int lowest = mostGold;
  for (const auto& item : player.GetShopDataModel().GetUnitCards()) {
    const auto slot = std::dynamic_pointer_cast<UnitCardShopItem>(item);
    if (!slot || slot->GetCardId() == 0) continue;
    const int bought = ShopSupport::FindCardsBought(*slot).value_or(0);
    if (bought >= std::ssize(slot->GetPricesCard())) continue;
    const int price = Engine::At(slot->GetPricesCard(), bought);
    if (price > lowest) continue;
    lowest = price;
    cheapest = slot;
  }
  if (!cheapest) return false;
  GoldSpent += lowest;
  const auto& model = *player.GetGameDataRef().FindUnitById(cheapest->GetCardId());
  const int copies = static_cast<int>(cheapest->GetPricesCard().size());
  if (Card* owned = player.FindUnitByModelId(model.Id)) {
    player.BuyCard(*owned, cheapest->GetId(), lowest, cheapest->GetTypeResource(), 1, copies);
  } else {
    player.DiscoverCardFromCardShop(model.Type, 1, cheapest->GetTypeResource(), cheapest->GetId(), lowest,
                                    {"CardShop"});
  }
  return true;
}

bool Household::IsShortOfGold() const {
  return std::ranges::any_of(ListCards(), [](const Card* card) {
    return card->CanUpgrade() && card->GetCostLevelUp() > GetPlayer().GetCity().GetGold();
  });
}

}  // namespace Months
