#include "game/shop/cells/ShopDragonCardViewPresenter.h"

#include "game/model/cards/UnitBaseModel.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/cards/CardProgressBar.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Shop::Presenters {

using namespace ShopSupport;

ENGINE_REGISTER([] {
  Engine::Register<ShopDragonCardViewPresenter>("KT.BuildMap.UI.Shop.Presenters.ShopDragonCardViewPresenter");
});

UnitCardViewPresenter& ShopDragonCardViewPresenter::CreateCard(SceneObject& place, const Vector3& scale) {
  UnitCardViewPresenter& view = UnitCardViewPresenter::Create(place);
  view.SetOriginalGameObjectScale(scale);
  return view;
}

void ShopDragonCardViewPresenter::ShowCard(UnitCardViewPresenter& view, const SharedCard& card,
                                           ShowType showType) {
  view.Setup(card, showType, true);
  view.SetIgnoreInput(true);
  view.ShowWithoutTransition();
  view.SetCollidersActive(false);
  if (card->State == ElementState::Owned || showType != ShowType::Shop) return;
  for (auto* bar : view.GetObject()->FindAllBelow<BaseCardProgressBar>(Engine::Search::Everything))
    bar->ForceDiscoverUnitForShop();
}

void ShopDragonCardViewPresenter::SetInfo(std::shared_ptr<UnitCardShopItem> item) {
  if (!_card) _card = &CreateCard(*_dummySpawn, _scale);
  SetId(item->GetId());
  _item = std::move(item);
  ReloadInfo();
}

void ShopDragonCardViewPresenter::ReloadInfo() {
  const SharedCard card = MakeCardData(_item->GetCardId());
  const std::vector<int>& prices = _item->GetPricesCard();
  const int copies = static_cast<int>(prices.size());
  const bool isAtMaxLevel = card->UnitInstance->IsMaxLevel();
  const bool isSoldOut = copies == 0 || GetShop().GetShopCardsModel().AreBoughtAllCards(GetId(), copies);
  const Resource::Type currency = _item->GetTypeResource();

  _itemNameLbl->SetText(Localize(card->UnitModel->FriendlyName));
  _buyButton->GetObject()->SetIsActive(!isAtMaxLevel);
  _priceResourceSp->SetSprite(Resource::GetResourceTypeSprite(currency));
  _notAvailableObject->SetIsActive(isSoldOut);
  _availableObject->SetIsActive(!isSoldOut && !isAtMaxLevel);
  _maxLevelObject->SetIsActive(!isSoldOut && isAtMaxLevel);
  if (!isSoldOut && !isAtMaxLevel) {
    ShowPrice(*_priceLbl, currency,
              Engine::At(prices, std::min(FindCardsBought(*_item).value_or(copies), copies - 1)));
    _buyButton->Get<Sprite>()->SetSprite(Resource::GetResourceButtonTypeSprite(currency));
  }
  ShowCard(*_card, card, isSoldOut ? ShowType::DisabledMode : ShowType::Shop);
  if (isSoldOut) ServiceLocator::GetGUIController()->ChangeAtlas(*GetObject(), true);
}

}  // namespace KT::BuildMap::UI::Shop::Presenters
