#include "game/rewards/popup/OpenRewardViewController.h"

#include "engine/scene/Layers.h"
#include "game/map/HomeMap.h"
#include "game/model/GameData.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/City.h"
#include "game/rewards/CollectChest.h"
#include "game/rewards/bar/ChestButtons.h"
#include "game/rewards/opening/ChestOpener.h"
#include "game/rewards/popup/OpenRewardViewPresenter.h"

namespace KT::BuildMap::UI::Leagues {
namespace {

using Model::Game::Resource;
using Model::Shop::EShopResourceType;
using Model::Shop::Price;

constexpr int kResourceBarDepth = 1001;

Resource::Type GetCurrency(Price price) {
  return price.ResourceType == EShopResourceType::Gold ? Resource::Type::GOLD : Resource::Type::GEMS;
}

}  // namespace

OpenRewardViewController::OpenRewardViewController(ChestUtils::Chest chest, ChestUtils::OpenedFrom openedFrom,
                                                   bool fromShop)
    : PopupViewController("BuildMap/GUI/Leagues/PopupOpenChestRewardView"),
      _chest(std::move(chest)),
      _openedFrom(openedFrom),
      _fromShop(fromShop) {}

void OpenRewardViewController::ShowView() {
  if (IsShown()) return;
  _backAction.Take({this, &OpenRewardViewController::HandleExitButtonClicked});
  PopupViewController::ShowView();
  auto& view = GetPresenter<OpenRewardViewPresenter>();
  view.PayButtonClicked.Add({this, &OpenRewardViewController::OnSpeedupButtonClicked});
  view.StartUnlockButtonClicked.Add({this, &OpenRewardViewController::OnStartUnlockButtonClicked});
  view.TimerFinished.Add({this, &OpenRewardViewController::HideView});
  view.SetChestType(_chest);
  if (_fromShop) {
    const Price price = GetPrice();
    view.OfferToBuy(price.Amount, GetCurrency(price),
                    _userData->GetCity().CanPayResourcePrice(GetCurrency(price), price.Amount));
  } else {
    view.OfferToUnlock();
  }
  Raise(Events::OpenPopupChest());

  Listen<Events::CollectChestEvent>({&view, [this](const auto& event) {
                                       if (!IsShown()) return;
                                       GetPopupViewInstance()->SetIsActive(event.ShowScreen);
                                       if (event.DestroyView) HideView();
                                     }});
  // The resource bar in front of this popup leads to the shop, which would open behind it.
  Listen<Events::ShopOpenedEvent>({&view, [this](const auto&) { HideView(); }});
  if (!_fromShop) Raise(Events::ChangeLayerResourceBarEvent(Engine::Layers::Find("UI 2D Front")));
  Raise(Events::ChangeDepthResourceBarEvent(kResourceBarDepth));
}

void OpenRewardViewController::HideView() {
  if (!IsShown()) return;
  _backAction.Release();
  Raise(Events::RestoreDepthResourceBarEvent(-1));
  if (!_fromShop) Raise(Events::RestoreLayerResourceBarEvent(-1));
  PopupViewController::HideView();
}

void OpenRewardViewController::ChangeRootDepth(int depth) {
  GetPresenter<OpenRewardViewPresenter>().SetBaseViewDepth(depth);
}

SceneObject* OpenRewardViewController::GetViewElement(UIElementType type,
                                                      const Quarrow::Attributes::AttrDic*) {
  return type == UIElementType::OpenChest ? GetPresenter<OpenRewardViewPresenter>().GetUnlockButton()
                                          : nullptr;
}

void OpenRewardViewController::OnStartUnlockButtonClicked() {
  if (!IsShown()) return;
  _chest->UnlockChest();
  HideView();
  Raise(Events::UnlockChest());
  UnlockChestButtonEventHandler();
}

Price OpenRewardViewController::GetPrice() const {
  if (_fromShop) return _gameData->GetShopData().FindPriceForItem(_chest->GetChestModelRef()->NameId);
  return {GetGemsToOpen(_chest->IsLocked() ? _chest->GetOpenTime() : _chest->GetSecondsUntilUnlockChest()),
          EShopResourceType::Gems};
}

void OpenRewardViewController::OnSpeedupButtonClicked() {
  if (!IsShown()) return;
  const Price price = GetPrice();
  // Once the rest of the waiting time costs a single gem, it is free.
  const bool isFree = !_fromShop && price.Amount < 2;
  isFree || _userData->GetCity().CanPayResourcePrice(GetCurrency(price), price.Amount)
      ? Open(price)
      : OfferWhatIsMissing(price);
}

void OpenRewardViewController::Open(Price price) {
  const auto self = shared_from_this();
  RaiseCollectChest(ChestScreens::StepAside);
  HideView();
  if (_fromShop) {
    ChestUtils::OpenShopChest(_chest, price, _openedFrom, CloseChestButtonEventHandler)->SetRecoverHUD(false);
  } else {
    std::erase(_userData->GetChests(), _chest);
    ChestUtils::OpenChest(_chest, _openedFrom, price.Amount, CloseChestButtonEventHandler);
  }
  OpenChestButtonEventHandler();
}

void OpenRewardViewController::OfferWhatIsMissing(Price price) {
  // Both answers lead to the shop, which would open behind this popup.
  const Callback<void()> goOn(this, [this, self = shared_from_this()] {
    RaiseCollectChest(ChestScreens::ComeBack);
    GoToShop();
  });
  RaiseCollectChest(ChestScreens::StepAside);
  HideView();
  HomeMap::ShowShortage(GetCurrency(price), price.Amount, goOn, goOn);
}

}  // namespace KT::BuildMap::UI::Leagues
