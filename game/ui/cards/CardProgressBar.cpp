/*
 * Turns the state of a card into the look of its bar, and leads from the bar to the shop. SetInfo
 * works out the state, SetInfoWithState stores card and state and puts every part back to neutral,
 * and OpenState then calls the virtual method for that state, which switches on what it needs. The
 * methods of the counting states end in ShowCount, which sets height, sprite, text and fill
 * together. OpenCardShop is separate from this path and needs only a card that has been set.
 */
#include "game/ui/cards/CardProgressBar.h"

#include "engine/ui/TweenPlayer.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceDonationData.h"
#include "game/model/cards/UnitUtils.h"
#include "game/model/shop/ShopJsonsData.h"
#include "game/player/PlayerServices.h"
#include "game/player/UserData.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/player/cards/UnitCardData.h"
#include "game/player/city/City.h"
#include "game/player/shop/ShopModel.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/helpers/Extensions.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI {
namespace {

namespace UnitUtils = Model::Game::User::UnitUtils;
using Model::Game::AllianceData::AllianceDonationData;

ENGINE_REGISTER([] {
  Engine::Register<BaseCardProgressBar>("KT.BuildMap.UI.BaseCardProgressBar");
  Engine::Register<DragonProgressBar>("KT.BuildMap.UI.DragonProgressBar");
});

constexpr int kHeight = 32;
constexpr int kHeightOfTwoLines = 63;

/// The text that says where else to get a card that isn't on sale.
const char* GetKeyOfOtherSource(const Model::User::UnitBaseModel& card) {
  // A card that mates can give has two texts: one for members of an alliance, one for players
  // without an alliance who have finished its tutorial. A player with neither gets the general
  // text, as does a card that can't be asked for.
  if (AllianceDonationData::CanBeAskedFor(card.Rarity)) {
    if (Model::User::HasAlliance()) return "HUD_SHOP_CARD_FROM_ALLIANCE_KEY";
    // Until a lesson has led there, alliances are closed.
    if (ServiceLocator::GetUserData()->IsAllianceTutorialCompleted()) return "HUD_SHOP_CARD_FROM_MATES_KEY";
  }
  return "HUD_SHOP_CARD_NOT_ON_SALE_KEY";
}

}  // namespace

int ICardShop::FindChestItem(const Model::User::UnitCardData& card) {
  if (!card.IsDefenseCard()) return kNoItem;
  const auto* row =
      ServiceLocator::GetGameData()->GetShopData().GetShopItemByEntityId("defenses_treasure_chest");
  return row ? row->Id : ICardShop::kNoItem;
}

void BaseCardProgressBar::OnBuilt(const Engine::GivenFields&) {
  if (!_slider) _slider = Get<Engine::ProgressBar>();
}

void BaseCardProgressBar::SetInfo(Card unit) {
  _unit = std::move(unit);
  // Clears the fill that the previous card left behind.
  if (_slider) _slider->SetValue(0);
}

// None and LockedByTime keep the neutral look. None also returns without touching _unit, which
// matters because a null card has that state.
void BaseCardProgressBar::OpenState() {
  switch (_currentState) {
    case CardStates::AtMaxLevel:
      return SetAtMax();
    case CardStates::NotEnoughToUpgrade:
      return SetNotEnoughToUpgrade();
    case CardStates::UpgradeAvailable:
      return SetUpgradeable();
    case CardStates::Locked:
    case CardStates::NotDiscovered:
      return SetLocked();
    case CardStates::None:
    case CardStates::LockedByTime:
      return;
  }
}

void BaseCardProgressBar::SetLocked() {
  _infoLabel->SetText(
      UnitUtils::LocalizedLockedIn(*ServiceLocator::GetGameData(), *Engine::Require(_unit->UnitModel)));
}

void BaseCardProgressBar::SetAtMax() {
  _infoLabel->SetText(UnitUtils::LocalizedMaxLevel());
}

// ---- with a count ----

void DragonProgressBar::SetInfo(Card unit) {
  // The pointer is copied and not moved: the order in which arguments are evaluated isn't fixed,
  // so a move could empty it before CalcState reads it, and the state would come out as None.
  SetInfoWithState(unit, CardHelper::CalcState(unit.get()));
}

void DragonProgressBar::SetInfoWithState(Card unit, CardStates state) {
  BaseCardProgressBar::SetInfo(std::move(unit));
  _currentState = state;
  // A bar can be given one card after another, so everything is reset here first. The methods
  // behind OpenState rely on that and don't undo each other's changes.
  SetActiveIfThere(_barObject, true);
  SetActiveIfThere(_upgradeableObject, state == CardStates::UpgradeAvailable);
  SetActiveIfThere(_atMaxObject, state == CardStates::AtMaxLevel);
  SetActiveIfThere(_glowSprite, false);
  _infoLabel->SetText({});
  ShowRatio(0);
  EnableButtonToBuy(false);
  Engine::Require(Get<Widget>())->SetHeight(kHeight);
  OpenState();
}

void DragonProgressBar::SetLocked() {
  BaseCardProgressBar::SetLocked();
  // Has to come after the reset in SetInfoWithState, which puts the height back to that of one
  // line.
  Engine::Require(Get<Widget>())->SetHeight(kHeightOfTwoLines);
}

void DragonProgressBar::SetNotEnoughToUpgrade() {
  const auto& card = *Engine::Require(_unit->UnitInstance);
  ShowCount(card.NumCards, card.GetCardsForNextLevel());
}

void DragonProgressBar::SetUpgradeable() {
  const auto& card = *Engine::Require(_unit->UnitInstance);
  ShowCount(card.NumCards, card.GetCardsForNextLevel());
  // The upgradeable object is visible either way in this state. The gold at hand decides only
  // whether the glow shows and the tweens run.
  const bool isAffordable = ServiceLocator::GetUserData()->GetCity().CanPayResourcePrice(
      Model::Game::Resource::Type::GOLD, card.GetCostLevelUp());
  SetActiveIfThere(_glowSprite, isAffordable);
  if (!_upgradeableObject) return;
  for (auto* tween : _upgradeableObject->FindAllBelow<Engine::TweenPlayer>(Engine::Search::Everything))
    tween->SetIsEnabled(isAffordable);
}

// Shows 0 copies against the need of the player's own instance, or, without one, against that of a
// temporary instance at level 1.
void DragonProgressBar::ForceDiscoverUnitForShop() {
  Model::User::UnitBaseInstance first(_unit->UnitModel, 0);
  first.Level = 1;
  ShowCount(0, (_unit->UnitInstance ? *_unit->UnitInstance : first).GetCardsForNextLevel());
}

// Judges by the numbers passed in, not by _currentState or the player's gold: at 19 of 20 both
// marks are off, at 20 of 20 both are on.
void DragonProgressBar::AnimateCardBar(int currentCardsObtained, int maxCardsForTheLevel) {
  ShowCount(currentCardsObtained, maxCardsForTheLevel);
  SetActiveIfThere(_glowSprite, currentCardsObtained >= maxCardsForTheLevel);
  SetActiveIfThere(_upgradeableObject, currentCardsObtained >= maxCardsForTheLevel);
}

// The text keeps a surplus but the fill stops at 1: 5 of 20 gives "5/20" and 0.25, 30 of 20 gives
// "30/20" and 1. A need of 0 counts as full for any count from 0 up, which keeps the division from
// being reached with a zero.
void DragonProgressBar::ShowCount(int count, int needed) {
  const bool isFull = count >= needed;
  Engine::Require(Get<Widget>())->SetHeight(kHeight);
  _barFrontSprite->SetSprite(isFull ? "gr-fill_green_bar" : "gr-bar-level");
  _infoLabel->SetText(std::to_string(count) + "/" + std::to_string(needed));
  ShowRatio(isFull ? 1 : static_cast<float>(count) / static_cast<float>(needed));
}

void DragonProgressBar::ShowRatio(float ratio) {
  _slider ? _slider->SetValue(ratio) : _barFrontSprite->GetTransform().SetLocalScale({ratio, 1, 1});
}

void DragonProgressBar::EnableButtonToBuy(bool enable) {
  SetActiveIfThere(_buttonToBuyCard, enable);
}

// A card on sale leads to the cards tab and ends the method there. The other cards lead to the
// chests, and only one that is neither in an offer nor possibly on sale brings a text about
// another source.
void DragonProgressBar::OpenCardShop() {
  constexpr auto kSource = ICardShop::OpenSource::PlusCards;
  const Service<ICardShop> shop;
  Raise(Events::ShopOpenedEvent(kSource));
  const auto& goods = ServiceLocator::GetUserData()->GetShopDataModel();
  const Model::User::UnitBaseModel& card = *Engine::Require(_unit)->UnitModel;
  if (goods.ExistCardToBuy(card.Id)) return shop->OpenCardsTab(kSource);
  // Offers stand beside the chests. And before the backend has told what is on sale, this card may be.
  const bool mayBeOnSale =
      goods.IsCardInOffer(card.Id) ||
      goods.GetShopCardsModel().GetExpirationTime() == Model::Shop::ShopCardsModel::kUnknownExpiration;
  shop->OpenChestsTab(kSource, ICardShop::FindChestItem(*_unit),
                      mayBeOnSale ? "" : Localize(GetKeyOfOtherSource(card)));
}

}  // namespace KT::BuildMap::UI
