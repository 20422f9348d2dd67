// Getting cards, giving them away and levelling them up.

#include "engine/core/Enums.h"
#include "framework/events/EventDispatcher.h"
#include "game/events/AllianceGiftEvents.h"
#include "game/events/CardEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/MapEvents.h"
#include "game/model/GameData.h"
#include "game/player/UserData.h"
#include "game/player/cards/BattleTowerInstance.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/cards/SpellInstance.h"
#include "game/player/cards/UnitCardData.h"
#include "game/player/cards/Vuzazozuzar.h"
#include "game/player/city/City.h"
#include "game/player/city/MapBuildings.h"
#include "game/player/city/ResourceChecker.h"
#include "game/player/shop/ShopModel.h"

namespace KT::Model::User {

namespace Events = Common::Events;
namespace Gifts = Game::AllianceGiftsEvents;
namespace UnitCardUtils = BuildMap::UI::Vuzazozuzar::Controllers::UnitCardUtils;
using BuildMap::UI::Vuzazozuzar::Controllers::TypeCard;

namespace {

Events::CardsUpdateEvent DescribeChange(const UnitBaseModel& unit, int amount, const Reason& reason) {
  Events::CardsUpdateEvent event;
  event.CardName = unit.TrackingName;
  event.CardId = unit.Id;
  event.CardTypeName = UnitCardUtils::GetCardTypeName(&unit);
  event.CardRarityName = Engine::GetEnumName(unit.Rarity);
  event.CardRarityId = static_cast<int>(unit.Rarity);
  event.OperationCategory = reason.Category;
  event.OperationSubcategory = reason.Subcategory;
  event.OperationItemId = reason.ItemId;
  event.OperationAmount = amount;
  return event;
}

/// A dragon's home counts as built when the dragon moves in.
void AnnounceHome(const City& city, const DragonModel& dragon) {
  const Buildings::BuildingInstance* home = city.GetBuildings().FindById(dragon.BuildingId);
  if (!home) return;
  Events::BuildingUpgradeEvent event;
  event.BuildingId = home->ModelRef->Id;
  event.BuildingName = home->ModelRef->Name;
  event.BuildingType = Engine::GetEnumName(home->ModelRef->Type);
  event.BuildingLevel = 1;
  Raise(event);
}

/// The arguments that the three kinds of discovery share.
struct Discovery {
  int Amount;
  const Reason& Why;
  bool IsNew;
  bool ChangeTag;
};

template <class Instance, class CardModel>
bool Discover(const UserData& player, const CardModel* model, UnitInstancesDictionary<Instance>& collection,
              void (Vuzazozuzar::*addToAlbum)(const CardModel&), const Discovery& discovery) {
  if (!model) return false;
  const bool isMarked = discovery.IsNew && !player.UnitIsInDeck(*model);
  if (Instance* owned = collection.FindByModelType(model->Type)) {
    if (discovery.ChangeTag) owned->IsNew = isMarked;
    return false;
  }

  const auto card = Engine::Make<Instance>(model);
  card->IsNew = isMarked;
  card->ReceiveCard(discovery.Amount);
  collection.Add(card->Id, card);
  (player.GetVuzazozuzar().*addToAlbum)(*model);

  auto change = DescribeChange(*model, discovery.Amount, discovery.Why);
  change.IsDiscover = true;
  Raise(change);
  if constexpr (std::is_same_v<CardModel, DragonModel>) AnnounceHome(player.GetCity(), *model);
  Raise(Events::CardDiscoveredEvent());
  return true;
}

std::string GetLevelUpCategory(TypeCard type) {
  if (type == TypeCard::SpellCard) return "LevelUpSpell";
  return type == TypeCard::TowerDefenseCard ? "LevelUpDefense" : "LevelUpCard";
}

}  // namespace

bool UserData::AddUnitCards(std::string_view unitNameID, int amountCards, const Reason& reason) {
  const UnitBaseModel* unit = _gameData.FindUnitByNameId(unitNameID);
  if (!unit) return false;
  if (!IsUnitOwned(*unit)) {
    return DiscoverUnit(unit->Id, amountCards, reason, IsMainTutorialCompleted(), true);
  }
  ReceiveCard(*unit, amountCards);
  Raise(DescribeChange(*unit, amountCards, reason));
  return false;
}

bool UserData::DiscoverUnit(int unitId, int amount, const Reason& reason, bool isNew, bool changeTag) {
  const UnitBaseModel* unit = _gameData.FindUnitById(unitId);
  const TypeCard type = UnitCardUtils::GetTypeCardByModel(unit);
  const auto discover = type == TypeCard::DragonCard  ? &UserData::DiscoverDragon
                        : type == TypeCard::SpellCard ? &UserData::DiscoverSpell
                                                      : &UserData::DiscoverDefense;
  if (!(this->*discover)(unitId, amount, reason, isNew, changeTag)) return false;

  Events::DiscoverUnitEvent event;
  event.UnitId = unit->Id;
  event.BuildingId = unit->BuildingId;
  Raise(event);
  if (isNew) SaveState();
  return true;
}

bool UserData::DiscoverDragon(int dragonId, int amount, const Reason& reason, bool isNew, bool changeTag) {
  return Discover(*this, _gameData.GetDragons().FindById(dragonId), *_dragons,
                  &Vuzazozuzar::AddDragonsToOwned, {amount, reason, isNew, changeTag});
}

bool UserData::DiscoverSpell(int spellId, int amount, const Reason& reason, bool isNew, bool changeTag) {
  return Discover(*this, _gameData.GetSpells().FindById(spellId), *_spells, &Vuzazozuzar::AddSpellsToOwned,
                  {amount, reason, isNew, changeTag});
}

bool UserData::DiscoverDefense(int id, int amount, const Reason& reason, bool isNew, bool changeTag) {
  return Discover(*this, _gameData.GetBattleTowers().FindById(id), *_towers, &Vuzazozuzar::AddTowersToOwned,
                  {amount, reason, isNew, changeTag});
}

void UserData::ReceiveCard(const UnitBaseModel& unit, int amount) {
  if (UnitBaseInstance* owned = FindUnitByModelId(unit.Id)) owned->ReceiveCard(amount);
}

void UserData::BuyCardByOffer(const UnitBaseModel& unit, int amount, const Reason& reason) {
  _dispatcher.Raise(DescribeChange(unit, amount, reason));
  ReceiveCard(unit, amount);
}

bool UserData::BuyCard(UnitBaseInstance& unitInstance, int slot, int quantity, Resource::Type type,
                       int cardsToBuy, int maxCardsToBuy) {
  const UnitBaseModel& unit = *Engine::Require(unitInstance.BaseModelRef);
  unitInstance.ReceiveCard(cardsToBuy);
  _city->PayEconomicResource(type, quantity, {"CardShop", std::to_string(unit.Id)});
  _dispatcher.Raise(DescribeChange(unit, cardsToBuy, {"CardShop"}));
  _shop->GetShopCardsModel().BuyCard(slot, cardsToBuy);
  SaveState();
  return _shop->GetShopCardsModel().AreBoughtAllCards(slot, maxCardsToBuy);
}

bool UserData::DiscoverCardFromCardShop(std::string_view unitNameID, int amountCards, Resource::Type type,
                                        int slot, int quantity, const Reason& reason) {
  const UnitBaseModel* unit = _gameData.FindUnitByNameId(unitNameID);
  if (!unit) return false;
  _city->PayEconomicResource(type, quantity, {"CardShop", std::to_string(unit->Id)});
  _shop->GetShopCardsModel().BuyCard(slot, amountCards);
  const bool isNewCard = AddUnitCards(unitNameID, amountCards, reason);
  SaveState();
  return isNewCard;
}

bool UserData::DonateCard(const UnitBaseModel& unitModel, int exp, int gold, const std::string& requestId) {
  Engine::Require(FindUnitByModelId(unitModel.Id))->DonateCard();
  AddResource(Resource(Resource::Type::GOLD, gold), {"Donation", requestId});
  const bool hasLevelledUp = AddExp(exp, {"Donation", requestId}, true);
  _dispatcher.Raise(DescribeChange(unitModel, -1, {"Donation", requestId}));
  SaveState();
  return hasLevelledUp;
}

void UserData::TryBuyEvolve(const std::shared_ptr<UnitCardData>& baseCard, const Action& ok,
                            const Action& fail) {
  if (!Engine::Require(baseCard)->UnitInstance) return;
  const int price = baseCard->UnitInstance->GetCostLevelUp();
  if (price < 1) return;

  if (_city->CanPayResourcePrice(Resource::Type::GOLD, price)) {
    // Whoever hears of the new level may let go of the arguments.
    const auto card = baseCard;
    const Action evolved = ok;
    Evolve(*card, price);
    evolved();
  } else {
    const auto retry = [=, this](bool) {
      // A copy may have been given away meanwhile.
      if (baseCard->UnitInstance->CanUpgrade()) TryBuyEvolve(baseCard, ok, fail);
    };
    _city->GetResourceChecker().NoResourcesAvailablePopup(Resource::Type::GOLD, price, {this, retry});
    fail();
  }
}

void UserData::Evolve(UnitCardData& card, int price) {
  const std::shared_ptr<UnitBaseInstance> instance = card.UnitInstance;
  const UnitBaseModel& unit = *instance->BaseModelRef;
  const std::string category = GetLevelUpCategory(card.TypeCard);
  _city->PayEconomicResource(Resource::Type::GOLD, price, {category, std::to_string(unit.Id)});

  const int cardsSpent = instance->GetCardsForNextLevel();
  const int level = Amounts::Add(instance->Level, 1);
  instance->NumCards = Amounts::Subtract(instance->NumCards, cardsSpent);
  instance->Level = level;
  card.Level = level;
  instance->OnLevelUp(level - 1, level);

  _dispatcher.Raise(DescribeChange(unit, -cardsSpent, {category, std::to_string(level)}));
  const Gifts::AllianceGift_Upgrade gift{unit.Type, level};
  if (card.IsDragonCard()) _dispatcher.Raise(Gifts::AllianceGift_DragonEvolve{gift});
  if (card.IsSpellCard()) _dispatcher.Raise(Gifts::AllianceGift_SpellEvolve{gift});
  if (card.IsDefenseCard()) _dispatcher.Raise(Gifts::AllianceGift_DefenseEvolve{gift});
}

std::shared_ptr<UnitBaseInstance> UserData::CreateUnitInstanceByModel(const UnitBaseModel* model) {
  if (const auto* dragon = dynamic_cast<const DragonModel*>(model)) {
    return Engine::Make<Dragons::DragonInstance>(dragon);
  }
  if (const auto* spell = dynamic_cast<const SpellModel*>(model)) {
    return Engine::Make<Spells::SpellInstance>(spell);
  }
  return Engine::Make<Towers::BattleTowerInstance>(dynamic_cast<const BattleTowerModel*>(model));
}

}  // namespace KT::Model::User
