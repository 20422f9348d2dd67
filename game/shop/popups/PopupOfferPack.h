#pragma once

#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/ScrollView.h"
#include "game/events/ChestEvents.h"
#include "game/player/city/CityServices.h"
#include "game/shop/cells/ShopOfferViewPresenter.h"
#include "game/ui/popups/PopupViewController.h"
#include "game/ui/views/BackAction.h"

namespace KT::Common::UI::Popups::Presenters {

/// A row of offers. The first one's description and end stand for them all.
class PopupOfferPackViewPresenter final : public PopupViewPresenter {
 public:
  Event<const OfferEventArgs&> BuyButtonPressed;
  Event<> Expired;

  /// There is at least one offer.
  void SetInfo(const Model::Shop::ShopModel::OfferList& offers);
  /// Greys those that have been bought.
  void SoldOutOffer();
  /// Of the offer's cell, or else of the popup.
  Vector3 GetPositionStart(const std::string& offerId) const;
  void EnableTimer(bool isEnabled) { _isTimeEnabled = isEnabled; }
  void BlockScreen(bool isBlocked) { _screenBlocker->SetIsActive(isBlocked); }
  void OnFrame() override;

 private:
  std::vector<ShopOfferViewPresenter*> GetCells() const;

  Ref<Label> _countdownLabel;
  Ref<Label> _descriptionLabel;
  Ref<SceneObject> _screenBlocker;
  Ref<Engine::ScrollView> _scrollView;
  Ref<Engine::Grid> _grid;
  std::shared_ptr<OfferPackModel> _offerPack;
  bool _isTimeEnabled = true;

  BOOST_DESCRIBE_CLASS(PopupOfferPackViewPresenter, (PopupViewPresenter), (), (),
                       (_countdownLabel, _descriptionLabel, _screenBlocker, _scrollView, _grid))
};

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT::Common::UI::Popups::Controllers {

/// Sells the calendar offers. It makes way for the shop when gems are missing, and comes back after it.
class PopupOfferPackViewController final : public PopupViewController {
 public:
  explicit PopupOfferPackViewController(std::string title);

  void SetOffers(const Model::Shop::ShopModel::OfferList& offers);
  /// Does nothing when none of its offers is left.
  void ShowView() override;
  void HideView() override;

 private:
  using View = Presenters::PopupOfferPackViewPresenter;

  View& GetView() const { return GetPresenter<View>(); }
  Model::Shop::ShopModel::OfferList FindOffers() const;
  void OnShopOpened();
  void OnShopIsClosed();
  void OnRefreshOffersScreen(const Events::CollectChestEvent& event);

  void OnBuyCalendarPackClicked(const OfferEventArgs& pressed);
  void OfferWhatIsMissing(const std::string& offerId, Resource::Type currency, int price);
  void BuyOffer(const std::string& offerId);
  void OnPurchaseCompleted(const Events::ShopItemPurchaseCompletedEvent& event);
  /// The back key and the countdown wait for a purchase to end.
  void SetIsBuying(const std::string& offerId, bool isBuying);
  void ShowRewards(const OfferPackShopItem& item);
  Routine OnDiscoverAnimation(std::string offerId, std::shared_ptr<Model::User::Chests::ChestInstance> chest,
                              int rewards);
  void EndPurchase();

  /// Each list from the backend replaces the offers themselves.
  std::vector<std::string> _offerIds;
  Ref<PopupOutOfResourcesViewController> _popupResources;
  BackAction _backAction;
  bool _locksBackKey = false;
  bool _isClosedByShop = false;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupOfferPackViewController;
}
