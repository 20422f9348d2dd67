#include "game/shop/cells/ShopItemViewPresenter.h"

#include "engine/core/Enums.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/widgets/Picture.h"
#include "game/model/chests/ChestModel.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/shop/InAppPurchaseManager.h"
#include "game/ui/helpers/Extensions.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Shop::Presenters {
namespace {

using namespace ShopSupport;
using Model::Chests::TypeProgression;

ENGINE_REGISTER([] {
  Engine::Register<ShopItemViewPresenter>("KT.BuildMap.UI.Shop.Presenters.ShopItemViewPresenter");
});

constexpr Color kGradientTopGold{1, 0.9254902f, 0.20784314f, 1};
constexpr Color kGradientDownGold{0.99607843f, 0.80784315f, 0.1882353f, 1};
constexpr Color kColorGems{0.5058824f, 0.25882354f, 0.7921569f, 1};
constexpr Color kOutline{0.17f, 0.13f, 0.25f, 1};

std::string DescribeAmount(const ResourceShopItem& item, const std::string& nameKey) {
  return Localize("HUD_SHOP_FILL_TITLE_2ARGS_KEY",
                  Resource::ConvertQuantityWithSpaces(item.GetGrantedAmount()), Localize(nameKey));
}

}  // namespace

std::string DescribeBestCards(bool areLegendary, int count) {
  if (!areLegendary) return Localize("SHOP_CARD_EPICS_KEY", "[FFBBFEFF]", count, "[-]");
  return Localize(count == 1 ? "SHOP_CARD_LEGENDARY_KEY" : "SHOP_CARD_LEGENDARIES_KEY", "[FFFFFFFF]", count,
                  "[-]");
}

void ShopItemViewPresenter::AwakeEngineMsg() {
  if (_backgroundRewards) _heightBackground = _backgroundRewards->GetHeight();
}

void ShopItemViewPresenter::CommonInitialization(const ShopItem& item, const std::string& itemName,
                                                 const std::string& thumbnailPath) {
  SetId(item.GetId());
  _itemNameLbl->SetText(itemName);
  ShowThumbnail(*_itemTex, thumbnailPath);
  SetActiveIfThere(_buildingTimeGrp, false);
  SetActiveIfThere(_chestObject, false);
}

void ShopItemViewPresenter::SetResourceSprite(Resource::Type resource) {
  // The price centres itself with or without the icon.
  if (resource == Resource::Type::NONE) _priceResourceSp->GetObject()->SetIsActive(false);
  if (resource == Resource::Type::GOLD) _priceResourceSp->SetSprite("ic-gold");
  if (resource == Resource::Type::GEMS) _priceResourceSp->SetSprite("ic-gem");
}

void ShopItemViewPresenter::ShowSoftPrice(const ShopItem& item) {
  SetResourceSprite(item.GetPriceGameResource());
  _priceLbl->SetText(Resource::ConvertQuantityWithSpaces(item.GetPrice()));
  if (item.GetPrice() > 0) TintPrice(*_priceLbl, item.GetPriceGameResource(), item.GetPrice());
}

// ---- gold and gems

void ShopItemViewPresenter::ShowAsRefill(const ResourceShopItem& item) {
  CommonInitialization(item, Localize(item.GetName()), item.GetResourceImageName());
  const bool hasRoom = item.GetGrantedAmount() >= 1;
  _descriptionLbl->GetObject()->SetIsActive(hasRoom);
  _buyButton->GetObject()->SetIsActive(hasRoom);
  _disabledGrp->SetIsActive(!hasRoom);
  if (!hasRoom) return _disabledLbl->SetText(Localize("NOT_INBOX_STORAGE_IS_FULL"));
  ShowSoftPrice(item);
  _descriptionLbl->SetText(DescribeAmount(
      item, "CHEST_REWARD_" + Engine::GetEnumName(item.GetGrantedResourceType()) + "_AMOUNT_NAME_KEY"));
}

void ShopItemViewPresenter::ShowAsCoins(const ResourceShopItem& item) {
  ShowAsRefill(item);
  _descriptionLbl->SetHasGradient(true);
  _descriptionLbl->SetGradient(kGradientTopGold, kGradientDownGold);
  _descriptionLbl->SetColor(Color::White());
  _descriptionLbl->SetEffect(Engine::TextEffect::Outline, kOutline, {3, 3});
}

void ShopItemViewPresenter::ShowAsGems(const ResourceShopItem& item) {
  const auto product = ServiceLocator::GetInAppPurchaseManager()->FindProductById(item.GetShopId());
  const bool hasTitle = product && !product->Locale.empty();
  CommonInitialization(item, hasTitle ? product->Locale : Localize(item.GetName()),
                       item.GetResourceImageName());
  SetResourceSprite(Resource::Type::NONE);
  _descriptionLbl->SetText(DescribeAmount(item, "HUD_SHOP_TAB_GEMS_KEY"));
  _descriptionLbl->SetColor(kColorGems);
  _priceLbl->GetObject()->SetIsActive(false);
  _priceNoIconLbl->GetObject()->SetIsActive(true);
  _priceNoIconLbl->SetText(DescribeStorePrice(item.GetShopId()));
}

// ---- chests

void ShopItemViewPresenter::ShowAsChest(const ChestItem& item) {
  const auto& chest = *item.GetChestModelRef();
  _itemTex->GetObject()->SetIsActive(false);
  _itemTex = _textureChest;
  CommonInitialization(item, chest.GetName(), chest.ThumbName);
  ShowSoftPrice(item);
  _descriptionLbl->GetObject()->SetIsActive(false);
  _chestObject->SetIsActive(true);

  const bool goesByLeague = chest.TypeProgression == TypeProgression::LEAGUE;
  const auto& league = *Engine::Require(GetPlayer().GetLastLeagueSeen());
  _leagueNameLabel->SetText(goesByLeague
                                ? Localize(league.NameLeagueKey)
                                : Localize("SHOP_DEFENCE_CHEST_TIER_KEY", GetPlayer().GetAllianceTier()));
  const char* cardIcon =
      chest.TypeProgression == TypeProgression::ALLIANCE_TIER ? "ic-card-defense" : "ic-card";
  _cardsBackground->SetSprite(cardIcon);
  _normalNumCardLabel->SetText("x" + std::to_string(chest.CommonCardsAmount()));
  _cardsBackground->GetObject()->SetIsActive(chest.CommonCardsAmount() > 0);
  _normalNumCardLabel->GetObject()->SetIsActive(chest.CommonCardsAmount() > 0);
  ShowChestContents(chest, goesByLeague ? league.LeagueID : "", cardIcon);
}

void ShopItemViewPresenter::ShowChestContents(const Model::Chests::ChestModel& chest,
                                              const std::string& progressionId, const char* cardIcon) {
  const auto lines =
      _backgroundRewards->GetObject()->FindAllBelow<ShowItemCellRewardPresenter>(Engine::Search::Everything);
  int shown = 0;
  const auto fill = [&](int line, int count, const char* icon, std::string text) {
    Engine::At(lines, line)->GetObject()->SetIsActive(count >= 1);
    Engine::At(lines, line)->SetReward(icon, std::move(text));
    if (count >= 1) shown++;
  };
  const int gold = chest.MinGold(progressionId);
  const int rares = chest.RareCardsAmount(progressionId);
  const int legendaries = chest.LegendaryCardsAmount(progressionId);
  const int best = legendaries >= 1 ? legendaries : chest.EpicCardsAmount(progressionId);
  fill(0, gold, "ic-gold",
       Localize("SHOP_CARD_GOLD_KEY", "[F1D839FF]", Resource::ConvertQuantityWithSpaces(gold), "[-]"));
  fill(1, rares, cardIcon, Localize("SHOP_CARD_RARES_KEY", "[FFC55FFF]", rares, "[-]"));
  fill(2, best, cardIcon, DescribeBestCards(legendaries >= 1, best));
  Engine::LayOut(*_backgroundRewards->GetObject());
  _backgroundRewards->SetHeight(_heightBackground * shown);
}

// ---- any item

void ShopItemViewPresenter::ShowDebugItem(const ShopItem& item) {
  CommonInitialization(item, item.GetName(), item.GetResourceImageName());
}

void ShopItemViewPresenter::ToggleButtonAndDisabledGroup(const ShopItem& item, const std::string& disabledStr,
                                                         float buildTime) {
  _disabledGrp->SetIsActive(!item.IsAllowedToBuy());
  _buyButton->GetObject()->SetIsActive(item.IsAllowedToBuy());
  if (!item.IsAllowedToBuy()) return _disabledLbl->SetText(disabledStr);

  EnableBuyButton(item.HasEnoughResourcesToBuy());
  const bool isFree = item.GetPrice() == 0;
  const Resource::Type currency = isFree ? Resource::Type::NONE : item.GetPriceGameResource();
  ShowSoftPrice(item);
  SetResourceSprite(currency);
  _buyButton->Get<Sprite>()->SetSprite(currency == Resource::Type::GEMS ? "bt-blue" : "bt-green");
  _priceLbl->SetText(isFree ? Localize("HUD_BUTTON_FREE_KEY") : std::to_string(item.GetPrice()));
  SetActiveIfThere(_buildingTimeGrp, buildTime > 0);
  if (_buildingTimeLbl) _buildingTimeLbl->SetText(KT::Utils::GameTimeUtils::FormatTime(buildTime, false));
}

void ShopItemViewPresenter::TintReplicatorWidgetElements(const ReplicatorWidget& widget, const Color& color) {
  for (const auto& clone : widget.GetClones()) {
    for (Sprite* sprite : clone->FindAllBelow<Sprite>()) sprite->SetColor(color);
  }
}

void ShopItemViewPresenter::EnableBuyButton(bool isEnabled) {
  _isBuyEnabled = isEnabled;
  _buyButton->SetIsEnabled(isEnabled);
}

void ShopItemViewPresenter::ActivateButtons() {
  BaseViewPresenter::ActivateButtons();
  _buyButton->SetIsEnabled(_isBuyEnabled);
}

void ShopItemViewPresenter::OnBuyButtonPressed() {
  if (_isBuyEnabled) RaiseBuy();
}

}  // namespace KT::BuildMap::UI::Shop::Presenters
