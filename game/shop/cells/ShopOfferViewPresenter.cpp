#include "game/shop/cells/ShopOfferViewPresenter.h"

#include "engine/render/Renderer.h"
#include "engine/ui/layout/ScrollView.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Picture.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/shop/ShopJsonsData.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/cards/CardHelper.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Shop::Presenters {
namespace {

using namespace ShopSupport;
using Model::Shop::ShopModel;
using Type = Resource::Type;

ENGINE_REGISTER([] {
  Engine::Register<ShopOfferRewardView>("KT.BuildMap.UI.Shop.Presenters.ShopOfferRewardView");
  Engine::Register<ShopOfferViewPresenter>("KT.BuildMap.UI.Shop.Presenters.ShopOfferViewPresenter");
});

constexpr char kParticleName[] = "PFX_UI_Offer_ShopPanel";
constexpr int kLayerOrderForParticle = 1000;
constexpr float kWholeCell = 0.99f;
constexpr char kDefaultThumbGold[] = "res_gold_01_thumb";
constexpr char kDefaultThumbGems[] = "res_cash_02_thumb";
constexpr char kDefaultLegendary[] = "legendary";
constexpr char kDefaultEpic[] = "epic_treasure_chest";
constexpr Color kGrey{0.5f, 0.5f, 0.5f, 1};

const Model::Chests::ChestModel& GetChest(const Resource& reward) {
  return ServiceLocator::GetGameData()->GetChests().GetByNameId(reward.ChestName);
}

const Model::User::UnitBaseModel& GetCard(const Resource& reward) {
  return *Engine::Require(ServiceLocator::GetGameData()->FindUnitById(reward.CardId));
}

std::string GetThumbByType(const Resource& reward) {
  if (reward.ResourceType == Type::CHEST) return GetChest(reward).ThumbName;
  if (reward.ResourceType == Type::CARD) return GetCard(reward).GetThumbnailName();
  if (reward.ResourceType != Type::GOLD && reward.ResourceType != Type::GEMS) return {};
  for (const ShopItemJsonModel& row : ServiceLocator::GetGameData()->GetShopData().ShopItemsData) {
    if (row.GrantedResourceType == Resource::ToShopResourceType(reward.ResourceType) &&
        row.GrantedAmount == reward.Amount)
      return row.ResourceImageName;
  }
  return reward.ResourceType == Type::GOLD ? kDefaultThumbGold : kDefaultThumbGems;
}

std::string GetTextByType(const Resource& reward) {
  if (reward.ResourceType == Type::CHEST) return GetChest(reward).GetName();
  return reward.ResourceType == Type::NONE ? "" : "x" + Resource::ConvertQuantityWithSpaces(reward.Amount);
}

void TurnGrey(Picture& picture) {
  GUIController::ChangeShaderFloatProperty(picture, "_Greyscale", 1);
}

}  // namespace

void ShopOfferRewardView::SetInfo(const Resource& reward) {
  _reward = reward;
  const bool isCard = reward.ResourceType == Type::CARD;
  _textureReward->GetObject()->SetIsActive(!isCard);
  _card->GetObject()->SetIsActive(isCard);
  if (isCard) SetCardLook(CardHelper::GetSpriteEnding(GetCard(reward)));
  ShowThumbnail(isCard ? *_portrait : *_textureReward, GetThumbByType(reward));
  _labelReward->SetText(GetTextByType(reward));
}

void ShopOfferRewardView::SetCardLook(const std::string& spriteEnding) {
  _card->SetSprite("card_back_" + spriteEnding);
  _frame->SetSprite("card_frame_" + spriteEnding);
}

void ShopOfferRewardView::SoldOut() {
  SetCardLook("grey");
  TurnGrey(*_portrait);
  TurnGrey(*_textureReward);
}

// ---- filling the cell

void ShopOfferViewPresenter::AwakeEngineMsg() {
  ShopItemViewPresenter::AwakeEngineMsg();
  _tooltipTipChestInfo->SetEndAutoHideAnimationCallback({this, &ShopOfferViewPresenter::HideTooltip});
  ParticleUtils::DownloadParticle(kParticleName, {this, [this](const std::string&) { LoadParticle(); }});
}

void ShopOfferViewPresenter::LoadParticle() {
  if (_particleButton) return;
  _particleButton = ParticleUtils::LoadParticleBundle(kParticleName, *_particleContainer, Vector3::One(), {},
                                                      _particleContainer->GetLayer());
  if (!_particleButton) return;
  _particleButton->GetTransform().SetLocalPosition({});
  for (auto* renderer : _particleButton->FindAllBelow<Engine::Renderer>())
    renderer->SetOrder(kLayerOrderForParticle);
}

/// Nothing clips an effect, and half of it would be seen beside the shelf.
void ShopOfferViewPresenter::HideParticleAtEdge() {
  const auto* shelf = GetObject()->FindAbove<Engine::ScrollView>();
  if (_particleButton && shelf)
    _particleButton->SetIsActive(shelf->GetPanel().GetVisibleShare(*Get<Sprite>()) > kWholeCell);
}

std::shared_ptr<OfferPackModel> ShopOfferViewPresenter::GetOfferPackModel() const {
  return GetShop().FindOfferByOfferId(_offerPackUID);
}

void ShopOfferViewPresenter::SetInfo(const OfferPackShopItem& item, const OfferPackModel& offer,
                                     bool isShopOffer) {
  _isExpired = false;
  HideTooltip();
  _offerPackUID = offer.IdOffer;
  SetId(item.GetId());
  _rewardsOffer = item.GetResourcesBought();
  _isShopOffer = isShopOffer;
  _cooldownLabel->GetObject()->SetIsActive(offer.IsValidExpirationTime());
  _clockContainer->SetIsActive(isShopOffer && offer.IsValidExpirationTime());
  _itemNameLbl->SetText(Localize(offer.TitleOffer.empty() ? item.GetName() : offer.TitleOffer));
  _descriptionLbl->SetText(
      Localize(offer.SubtitleOffer.empty() ? item.GetDescription() : offer.SubtitleOffer));
  ShowRewards();
  LoadParticle();
  ShowOfferPrice(offer);
}

void ShopOfferViewPresenter::ShowRewards() {
  _rewards.clear();
  for (std::size_t i = 0; i < _rewardsContainer.size(); i++) {
    const bool fits = i + 1 == _rewardsOffer.size();
    _rewardsContainer[i]->SetIsActive(fits);
    if (!fits) continue;
    for (auto* view : _rewardsContainer[i]->FindAllBelow<ShopOfferRewardView>(Engine::Search::Everything)) {
      view->SetInfo(Engine::At(_rewardsOffer, _rewards.size()));
      _rewards.emplace_back(view);
    }
  }

  _containerSpecialOffer->SetIsActive(false);
  if (_rewardsOffer.size() != 1 || _rewardsOffer.front().ResourceType != Type::CHEST) return;
  const auto& globals = ServiceLocator::GetGameData()->GetShopData().ShopGlobalsModel;
  const std::string& name = _rewardsOffer.front().ChestName;
  const bool isLegendary = name.find(globals.GetString(ShopModel::kLegendaryIdChestNameKey,
                                                       kDefaultLegendary)) != std::string::npos;
  if (isLegendary || name == globals.GetString(ShopModel::kEpicChestNameKey, kDefaultEpic))
    PrepareSpecialChestOffer(isLegendary);
}

void ShopOfferViewPresenter::PrepareSpecialChestOffer(bool isLegendary) {
  _containerSpecialOffer->SetIsActive(true);
  _buttonInfo->SetIsActive(false);
  _descriptionLbl->GetObject()->SetIsActive(false);
  for (const auto& view : _rewards) view->GetObject()->SetIsActive(false);

  const auto& chest = GetChest(_rewardsOffer.front());
  ShowThumbnail(*_textureSpecial, chest.ThumbName);
  _normalCardSprite->SetIsActive(!isLegendary);
  _legendaryCardSprite->SetIsActive(isLegendary);
  _rewardAmountLabel->SetText(
      DescribeBestCards(isLegendary, isLegendary ? chest.LegendaryCardsAmount() : chest.EpicCardsAmount()));
}

// ---- the price

void ShopOfferViewPresenter::ShowOfferPrice(const OfferPackModel& offer) {
  const ShopItemJsonModel& row = GetRow(GetId());
  if (offer.HasBought) return ShowPriceText(Localize("HUD_SHOP_SOLD_OUT_KEY"));
  if (row.PriceResourceType == EShopResourceType::Cash) return ShowPriceText(DescribeStorePrice(row.ShopId));
  const Type currency = Resource::FromShopResourceType(row.PriceResourceType);
  _priceResourceSp->SetSprite(Resource::GetResourceTypeSprite(currency));
  ShowPrice(*_priceLbl, currency, row.Price);
}

void ShopOfferViewPresenter::ShowPriceText(const std::string& text) {
  _containerPrice->SetIsActive(false);
  _priceNoIconLbl->GetObject()->SetIsActive(true);
  _priceNoIconLbl->SetText(text);
}

void ShopOfferViewPresenter::RefreshPrice() {
  const ShopItemJsonModel& row = GetRow(GetId());
  if (row.PriceResourceType != EShopResourceType::Cash)
    TintPrice(*_priceLbl, Resource::FromShopResourceType(row.PriceResourceType), row.Price);
}

void ShopOfferViewPresenter::SoldOut() {
  ServiceLocator::GetGUIController()->ChangeAtlas(*GetObject(), true);
  TurnGrey(*_textureSpecial);
  for (const auto& view : _rewards) view->SoldOut();
  for (const auto& element : _elementsToDisable) element->SetIsActive(false);
  _descriptionLbl->SetColor(Color::White());
  _colorBackground->SetColor(kGrey);
  ShowPriceText(Localize("HUD_SHOP_SOLD_OUT_KEY"));
}

// ---- touches and time

void ShopOfferViewPresenter::RaiseBuy() {
  if (!_isExpired) BuyButtonOfferPressed(OfferEventArgs{GetOfferPackModel()});
}

void ShopOfferViewPresenter::OnInfoButtonTouch() {
  const auto offer = GetOfferPackModel();
  if (!offer || offer->HasBought) return;
  _tooltipTipChestInfo->GetObject()->GetParent()->SetIsActive(true);
  _tooltipTipChestInfo->ShowTooltipRewards(_rewardsOffer);
}

void ShopOfferViewPresenter::HideTooltip() {
  _tooltipTipChestInfo->GetObject()->GetParent()->SetIsActive(false);
}

void ShopOfferViewPresenter::OnFrame() {
  HideParticleAtEdge();
  if (_isExpired || _offerPackUID.empty() || !_cooldownLabel->GetObject()->IsActive()) return;
  const auto offer = GetOfferPackModel();
  if (!offer || offer->IsPermanentOffer()) return;
  const std::int64_t left = offer->GetDeltaTimeExpiration();
  _cooldownLabel->SetText(left > 0 && _isShopOffer ? Utils::GameTimeUtils::FormatTimeTwoUnits(left) : "");
  if (left > 0 || !offer->IsValidExpirationTime()) return;
  _isExpired = true;
  HideTooltip();
  GetPlayer().OfferPackExpired(_offerPackUID);
  _cooldownLabel->GetObject()->SetIsActive(false);
  Raise(Events::ResetOfferPackEvent());
}

}  // namespace KT::BuildMap::UI::Shop::Presenters
