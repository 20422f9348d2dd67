#include "game/shop/popups/PopupOfferPack.h"

#include "engine/ui/UIRoot.h"
#include "game/hud/MapHud.h"
#include "game/map/sequences/AnimationManager.h"
#include "game/model/shop/ShopJsonsData.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/player/city/ResourceChecker.h"
#include "game/popups/resources/ResourcePopups.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/shop/InAppPurchaseManager.h"
#include "game/ui/helpers/Extensions.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups {
namespace {

using namespace ShopSupport;
using OfferList = Model::Shop::ShopModel::OfferList;

ENGINE_REGISTER([] {
  Engine::Register<Presenters::PopupOfferPackViewPresenter>(
      "KT.Common.UI.Popups.Presenters.PopupOfferPackViewPresenter");
});

constexpr char kOfferShopPrefabView[] = "BuildMap/GUI/Shop/KTOfferShopItemView";
/// One that fills the popup.
constexpr char kOnlyOffer[] = "BuildMap/GUI/Shop/OfferAlone";
constexpr float kScaleOfferShop = 0.9f;
constexpr float kDelayTimeShowChests = 1;
constexpr float kDelayTimeHideBar = 2;

void RestoreCounters() {
  Raise(Events::RestoreDepthResourceBarEvent(-1));
  Raise(Events::RestoreLayerResourceBarEvent(-1));
}

}  // namespace

namespace Presenters {

void PopupOfferPackViewPresenter::SetInfo(const OfferList& offers) {
  ClearChildren(*_grid->GetObject());
  _offerPack = Engine::At(offers, 0);
  BlockScreen(false);
  _descriptionLabel->SetText(Localize(_offerPack->DescriptionGroupOffers));
  const auto& cellTemplate = Views::LoadTemplate(offers.size() == 1 ? kOnlyOffer : kOfferShopPrefabView);
  for (const auto& offer : offers) {
    auto& cell =
        Views::GetPresenter<ShopOfferViewPresenter>(*Engine::AddChild(*_grid->GetObject(), cellTemplate));
    cell.BuyButtonOfferPressed.Add(
        {this, [this](const OfferEventArgs& pressed) { BuyButtonPressed(pressed); }});
    cell.SetInfo(*Engine::Require(GetShop().PrepareOfferItem(*offer)), *offer, false);
    cell.SetOriginalGameObjectScale(Vector3::One() * kScaleOfferShop);
    cell.ShowWithoutTransition();
  }
  SoldOutOffer();
  _grid->Reposition();
  const bool fits = _grid->GetCellWidth() * static_cast<float>(offers.size()) <=
                    static_cast<float>(_scrollView->GetObject()->GetParent()->Get<Sprite>()->GetWidth());
  _scrollView->SetContentPivot(fits ? Engine::Pivot::Center : Engine::Pivot::Left);
  _scrollView->SetDragsOnlyIfNeeded(true);
  _scrollView->ResetPosition();
}

std::vector<ShopOfferViewPresenter*> PopupOfferPackViewPresenter::GetCells() const {
  return _grid->GetObject()->FindAllBelow<ShopOfferViewPresenter>(Engine::Search::Everything);
}

void PopupOfferPackViewPresenter::SoldOutOffer() {
  for (auto* cell : GetCells()) {
    // The backend no longer lists an offer without an end once it is bought.
    if (const auto offer = cell->GetOfferPackModel(); !offer || offer->HasBought) cell->SoldOut();
  }
}

Vector3 PopupOfferPackViewPresenter::GetPositionStart(const std::string& offerId) const {
  for (const auto* cell : GetCells()) {
    if (cell->GetOfferId() == offerId) return cell->GetTransform().GetPosition();
  }
  return GetTransform().GetPosition();
}

void PopupOfferPackViewPresenter::OnFrame() {
  if (!_offerPack || !_isTimeEnabled) return;
  const std::int64_t left = _offerPack->GetDeltaTimeExpiration();
  _countdownLabel->SetText(left > 0 ? KT::Utils::GameTimeUtils::FormatTime(static_cast<float>(left), true)
                                    : "");
  if (left > 0 || !_offerPack->IsValidExpirationTime()) return;
  _offerPack = nullptr;
  Expired();
  Raise(Events::ExpiredCalendarEvent());
}

}  // namespace Presenters

namespace Controllers {

// ---- opening and closing

PopupOfferPackViewController::PopupOfferPackViewController(std::string title)
    : PopupViewController("BuildMap/GUI/Shop/KTOfferPackPopup", std::move(title)) {
  Listen<Events::ShopOpenedEvent>({this, [this](const auto&) { OnShopOpened(); }});
  Listen<Events::CloseShopEvent>({this, [this](const auto&) { OnShopIsClosed(); }});
  Listen<Events::ExpiredCalendarEvent>({this, [this](const auto&) { _isClosedByShop = false; }});
  Listen<Events::CollectChestEvent>({this, &PopupOfferPackViewController::OnRefreshOffersScreen});
  Listen<Events::ShopItemPurchaseCompletedEvent>({this, &PopupOfferPackViewController::OnPurchaseCompleted});
}

void PopupOfferPackViewController::SetOffers(const OfferList& offers) {
  _offerIds.clear();
  for (const auto& offer : offers) _offerIds.push_back(offer->IdOffer);
}

OfferList PopupOfferPackViewController::FindOffers() const {
  OfferList offers;
  for (const std::string& id : _offerIds) {
    if (auto offer = GetShop().FindOfferByOfferId(id)) offers.push_back(std::move(offer));
  }
  return offers;
}

void PopupOfferPackViewController::ShowView() {
  _isClosedByShop = false;
  const OfferList offers = FindOffers();
  if (IsShown() || offers.empty()) return;
  ServiceLocator::GetMapHud()->HideXP(TypeTransition::DIRECT_MOVE);
  PopupViewController::ShowView();
  for (const auto& offer : offers) TrackShownOffer(*offer);
  GetView().SetInfo(offers);
  GetView().BuyButtonPressed.Add({this, &PopupOfferPackViewController::OnBuyCalendarPackClicked});
  GetView().Expired.Add({this, &PopupOfferPackViewController::HideView});
  _backAction.Take({this, &PopupOfferPackViewController::HideView});
}

void PopupOfferPackViewController::HideView() {
  if (!IsShown()) return;
  if (_popupResources && _popupResources->IsShown()) _popupResources->HideView();
  _backAction.Release();
  RestoreCounters();
  EndPurchase();
  if (!_isClosedByShop) ServiceLocator::GetMapHud()->ShowXP(TypeTransition::DIRECT_MOVE);
  PopupViewController::HideView();
}

void PopupOfferPackViewController::OnShopOpened() {
  if (!IsShown()) return;
  _isClosedByShop = true;
  HideView();
}

void PopupOfferPackViewController::OnShopIsClosed() {
  if (std::exchange(_isClosedByShop, false) && !Service<AnimationManager>()->IsAnyAnimationActivated())
    ShowView();
}

void PopupOfferPackViewController::OnRefreshOffersScreen(const Events::CollectChestEvent& event) {
  if (!IsShown()) return;
  GetPopupViewInstance()->SetIsActive(event.ShowScreen);
  if (event.DestroyView) return HideView();
  if (!event.ShowScreen) return;
  SetOffers(GetShop().FindOffersPack(OfferPackModel::TypeOfferEnum::CALENDAR));
  _offerIds.empty() ? HideView() : GetView().SetInfo(FindOffers());
}

// ---- buying

void PopupOfferPackViewController::OnBuyCalendarPackClicked(const OfferEventArgs& pressed) {
  const auto& offer = pressed.OfferPackModel;
  if (!offer || offer->HasBought) return Notify(Localize("NOTIFICATION_OFFER_ALREADY_PURCHASED"));
  const ShopItemJsonModel& row = GetRow(offer->ShopItemId);
  if (row.PriceResourceType == EShopResourceType::Cash) {
    SetIsBuying(offer->IdOffer, true);
    return ServiceLocator::GetInAppPurchaseManager()->Purchase(
        *Engine::Require(GetShop().PrepareOfferItem(*offer)));
  }
  const Resource::Type currency = Resource::FromShopResourceType(row.PriceResourceType);
  GetPlayer().GetCity().CanPayResourcePrice(currency, row.Price)
      ? BuyOffer(offer->IdOffer)
      : OfferWhatIsMissing(offer->IdOffer, currency, row.Price);
}

void PopupOfferPackViewController::OfferWhatIsMissing(const std::string& offerId, Resource::Type currency,
                                                      int price) {
  if (currency == Resource::Type::GOLD) {
    const auto answer = [this, offerId](bool hasBought) {
      if (hasBought) BuyOffer(offerId);
    };
    _popupResources =
        _userData->GetCity().GetResourceChecker().NoResourcesAvailablePopup(currency, price, {this, answer});
    return;
  }
  _popupResources = Service<Model::User::IShortagePrompts>()->ShowOutOfResources(
      {.Type = currency,
       .Quantity = price - _userData->GetCity().GetCurrentCapacityForResource(currency),
       .GemsCost = price,
       .Buy = {},
       .ButtonPressed = {this, [] { Model::User::ResourceChecker::OpenShopTreasure({}, 0); }}});
}

void PopupOfferPackViewController::BuyOffer(const std::string& offerId) {
  const auto item = BuyOfferWithSoftCurrency(offerId);
  if (!item || !IsShown()) return;
  SetIsBuying(offerId, true);
  ShowRewards(*item);
}

void PopupOfferPackViewController::OnPurchaseCompleted(const Events::ShopItemPurchaseCompletedEvent& event) {
  if (!IsShown()) return;
  const auto* item = dynamic_cast<const OfferPackShopItem*>(event.ShopItem.get());
  if (event.ResponseType != Quarrow::Purchase::PurchaseResponseType::Complete) {
    SetIsBuying(item ? item->GetOfferId() : "", false);
    EndPurchase();
  } else if (item) {
    ShowRewards(*item);
  }
}

void PopupOfferPackViewController::SetIsBuying(const std::string& offerId, bool isBuying) {
  if (isBuying && !std::exchange(_locksBackKey, true)) Raise(Events::LockBackButton());
  if (const auto offer = GetShop().FindOfferByOfferId(offerId)) offer->TimerStopped = isBuying;
  if (IsShown()) GetView().EnableTimer(!isBuying);
}

void PopupOfferPackViewController::ShowRewards(const OfferPackShopItem& item) {
  const std::vector<Resource>& rewards = item.GetResourcesBought();
  GetView().BlockScreen(true);
  if (rewards.size() > (item.GetChestInstance() ? 1u : 0u)) RaiseCounters(true);
  for (const Resource& reward : rewards) {
    FlyToCounter(reward.ResourceType, reward.Amount, GetView().GetPositionStart(item.GetOfferId()),
                 GetPopupViewInstance()->GetLayer());
  }
  // Not on the view, which steps aside for the chest.
  ServiceLocator::GetInstance()->Run(
      OnDiscoverAnimation(item.GetOfferId(), item.GetChestInstance(), static_cast<int>(rewards.size())));
}

Routine PopupOfferPackViewController::OnDiscoverAnimation(
    std::string offerId, std::shared_ptr<Model::User::Chests::ChestInstance> chest, int rewards) {
  if (!chest) GetView().SoldOutOffer();
  const float beforeChest = rewards >= 2 ? kDelayTimeShowChests : 0;
  const Seconds pause{chest ? beforeChest : kDelayTimeHideBar};
  co_yield pause;
  SetIsBuying(offerId, false);
  RestoreCounters();
  if (chest) {
    OpenOfferChest(chest, {this, &PopupOfferPackViewController::EndPurchase});
  } else {
    EndPurchase();
  }
}

void PopupOfferPackViewController::EndPurchase() {
  if (std::exchange(_locksBackKey, false)) Raise(Events::UnlockBackButton());
  if (!IsShown()) return;
  GetView().SoldOutOffer();
  GetView().BlockScreen(false);
}

}  // namespace Controllers
}  // namespace KT::Common::UI::Popups
