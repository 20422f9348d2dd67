#include "game/shop/popups/PopupShopBuyCards.h"

#include "engine/ui/UIRoot.h"
#include "game/map/sequences/DiscoverUnitManager.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/model/cards/UnitUtils.h"
#include "game/player/UserData.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/player/city/City.h"
#include "game/player/city/ResourceChecker.h"
#include "game/popups/resources/ResourcePopups.h"
#include "game/rewards/CollectChest.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/cards/CardProgressBar.h"
#include "game/ui/cards/DragonCardColorStorage.h"
#include "game/ui/motion/Flights.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups {
namespace {

using namespace ShopSupport;

ENGINE_REGISTER([] {
  Engine::Register<Presenters::PopupShopBuyCardsPresenter>(
      "KT.Common.UI.Popups.Presenters.PopupShopBuyCardsPresenter");
});

constexpr float kTimeScaling = 0.3f;
constexpr float kTimeScalingForOneCard = 0.1f;
constexpr float kScalarForScale = 0.2f;
constexpr float kHeightForParabolicMovement = 0.25f;

int CountCopies(const UnitCardShopItem& slot) {
  return static_cast<int>(slot.GetPricesCard().size());
}

}  // namespace

namespace Presenters {

void PopupShopBuyCardsPresenter::Initialize(SharedCard card, std::shared_ptr<UnitCardShopItem> item,
                                            int cardsBought) {
  _card = std::move(card);
  _item = std::move(item);
  _cardView = &ShopDragonCardViewPresenter::CreateCard(*_dummySpawn, _scale);
  ShopDragonCardViewPresenter::ShowCard(*_cardView, _card, ShowType::Shop);
  _cardView->SetManaInfo(true);
  _readyLabel->SetIsActive(_card->UnitInstance->CanUpgrade());
  const Resource::Type currency = _item->GetTypeResource();
  for (const auto& button : {_buy1CardBtn, _buyXXCardsBtn})
    button->SetSprite(Resource::GetResourceButtonTypeSprite(currency));
  for (const auto& icon : {_iconBuy1Card, _iconBuyCards})
    icon->SetSprite(Resource::GetResourceTypeSprite(currency));
  if (const auto* colors = DragonCardColorStorage::GetInstance())
    _cardToSpawn->SetColor(colors->GetUnitColorsByRarity(*_card->UnitModel).TextColor);
  _nameCard->SetText(Localize(_card->UnitModel->FriendlyName));
  _unitDescription->SetText(Model::Game::User::UnitUtils::LocalizedDescription(*_card->UnitModel));
  ReloadInfo(cardsBought);
}

void PopupShopBuyCardsPresenter::ReloadInfo(int cardsBought) {
  const int available = CountCopies(*_item) - cardsBought;
  _soldoutWidget->SetIsActive(available < 1);
  _buttonsWidget->SetIsActive(available > 0);
  if (available < 1) return;
  _availableLabel->SetText("x" + std::to_string(available));
  _buy1CardLabel->SetText(Localize("HUD_SHOP_BUTTON_BUY_CARDS_MULTIPLE_KEY", 1));
  _buyXXCardsLabel->SetText(Localize("HUD_SHOP_BUTTON_BUY_CARDS_MULTIPLE_KEY", available));
  const int price = Engine::At(_item->GetPricesCard(), cardsBought);
  _risingPriceLabel->SetIsActive(price < _item->GetPricesCard().back());
  ShowPrice(*_price1CardsLabel, _item->GetTypeResource(), price);
  ShowPrice(*_priceXXCardsLabel, _item->GetTypeResource(), _item->GetMaxPrices(cardsBought));
}

void PopupShopBuyCardsPresenter::Press(const Event<>& button) const {
  if (_isSoldOut) return;
  RaiseButtonSound();
  button();
}

void PopupShopBuyCardsPresenter::RefreshInfo(int cardsToBuy, int cardsBefore, bool isFromMultipleBuy,
                                             int boughtBefore) {
  _isSoldOut = isFromMultipleBuy;
  if (_isSoldOut) ServiceLocator::GetGUIController()->ChangeAtlas(*_buttonsWidget, true);
  Run(OnSpawnEffect(cardsToBuy, cardsBefore, isFromMultipleBuy, boughtBefore));
}

Routine PopupShopBuyCardsPresenter::OnSpawnEffect(int cardsToBuy, int cardsBefore, bool isFromMultipleBuy,
                                                  int boughtBefore) {
  const Seconds interval{_timeArriving / static_cast<float>(_maxCardsAtTheSameTime)};
  for (int copy = 1; copy <= cardsToBuy; copy++) {
    SpawnParticle(isFromMultipleBuy, cardsBefore + copy);
    ReloadInfo(boughtBefore + copy);
    co_yield interval;
  }
}

void PopupShopBuyCardsPresenter::SpawnParticle(bool isFromMultipleBuy, int countOnLanding) {
  const auto bars = _cardView->GetObject()->FindAllBelow<DragonProgressBar>();
  if (bars.empty()) return;
  DragonProgressBar* bar = bars.front();
  const auto land = [this, bar, isFromMultipleBuy, countOnLanding,
                     needed = _card->UnitInstance->GetCardsForNextLevel()](SceneObject* copy) {
    Engine::Destroy(copy);
    bar->AnimateCardBar(countOnLanding, needed);
    _readyLabel->SetIsActive(countOnLanding >= needed);
    // A shake swings around the scale that it finds.
    Tween::StopAll(*bar->GetObject());
    bar->GetTransform().SetLocalScale(Vector3::One());
    Tween::ShakeScale(*bar->GetObject(), Vector3::One() * kScalarForScale,
                      {isFromMultipleBuy ? kTimeScaling : kTimeScalingForOneCard});
  };
  const Vector3 start = (isFromMultipleBuy ? _buyXXCardsBtn : _buy1CardBtn)->GetTransform().GetPosition();
  SceneObject* copy = Engine::AddChild(*_cardToSpawn->GetObject()->GetParent(), *_cardToSpawn->GetObject());
  copy->SetIsActive(true);
  copy->GetTransform().SetPosition(start);
  copy->Add<KTCurveAnimation>()->InitInfo(start, bar->GetTransform().GetPosition(), _timeArriving,
                                          kHeightForParabolicMovement, {bar, land});
}

}  // namespace Presenters

namespace Controllers {

PopupShopBuyCardsController::PopupShopBuyCardsController(SharedCard card,
                                                         std::shared_ptr<UnitCardShopItem> item,
                                                         Callback<void()> onClose)
    : PopupViewController("BuildMap/GUI/Shop/KTShopBuyCardsPopup", Localize("HUD_SHOP_BUY_CARDS_TITLE_KEY")),
      _card(std::move(card)),
      _item(std::move(item)),
      _poolId(GetShop().GetShopCardsModel().GetPoolId()),
      _onClose(std::move(onClose)) {}

void PopupShopBuyCardsController::ShowView() {
  if (IsShown()) return;
  PopupViewController::ShowView();
  _backAction.Take({this, &PopupShopBuyCardsController::HideView});
  RaiseCounters(true);
  View& view = GetPresenter<View>();
  view.Initialize(_card, _item, FindCardsBought(*_item).value_or(0));
  view.Buy1Card.Add({this, [this] { OnBuyClicked(true); }});
  view.BuyXXCards.Add({this, [this] { OnBuyClicked(false); }});
  Listen<Events::ShopCardResetEvent>({&view, [this](const auto&) { ForceClosePopup(); }});
  Listen<Events::ShopOpenedEvent>({&view, [this](const Events::ShopOpenedEvent& event) {
                                     if (event.Source == Events::ShopOpenedEvent::OpenSource::MissingGems)
                                       ForceClosePopup();
                                   }});
}

void PopupShopBuyCardsController::HideView() {
  if (!IsShown()) return;
  _backAction.Release();
  PopupViewController::HideView();
  Raise(Events::RestoreDepthResourceBarEvent(-1));
  std::exchange(_onClose, nullptr)();
}

void PopupShopBuyCardsController::ForceClosePopup() {
  if (_popupOutResources && _popupOutResources->IsShown()) _popupOutResources->HideView();
  _onClose = nullptr;
  HideView();
}

void PopupShopBuyCardsController::OnBuyClicked(bool isSingle) {
  const int bought = FindCardsBought(*_item).value_or(CountCopies(*_item));
  if (!IsShown() || bought >= CountCopies(*_item)) return;
  const int price = isSingle ? Engine::At(_item->GetPricesCard(), bought) : _item->GetMaxPrices(bought);
  if (_userData->GetCity().CanPayResourcePrice(_item->GetTypeResource(), price))
    return BuyCard(price, isSingle, bought);
  // The answer may come from the gems' tab, long after the popup has closed.
  const auto answer = [this, self = shared_from_this(), price, isSingle, bought](bool) {
    BuyCard(price, isSingle, bought);
  };
  _popupOutResources = _userData->GetCity().GetResourceChecker().NoResourcesAvailablePopup(
      _item->GetTypeResource(), price, {this, answer});
}

void PopupShopBuyCardsController::BuyCard(int price, bool isSingle, int boughtBefore) {
  const Resource::Type currency = _item->GetTypeResource();
  if (GetShop().GetShopCardsModel().GetPoolId() != _poolId || FindCardsBought(*_item) != boughtBefore ||
      !_userData->GetCity().CanPayResourcePrice(currency, price))
    return;
  const int cardsBefore = _card->UnitInstance->NumCards;
  const int cardsToBuy = isSingle ? 1 : CountCopies(*_item) - boughtBefore;
  if (auto* owned = _userData->FindUnitByModelId(_card->UnitModel->Id)) {
    _userData->BuyCard(*owned, _item->GetId(), price, currency, cardsToBuy, CountCopies(*_item));
  } else if (_userData->DiscoverCardFromCardShop(_card->UnitModel->Type, cardsToBuy, currency, _item->GetId(),
                                                 price, {"CardShop"})) {
    return ShowNewCard();
  }
  if (IsShown()) GetPresenter<View>().RefreshInfo(cardsToBuy, cardsBefore, !isSingle, boughtBefore);
}

void PopupShopBuyCardsController::ShowNewCard() {
  HideView();
  RaiseCollectChest(ChestScreens::Destroy);
  Service<AnimationManager>()->GetBuilder<DiscoverUnitManager>().InitAnimationUnit(
      {_userData->GetUnitCardData(*_card->UnitModel)}, _userData->IsBattleTrainingFinished());
}

}  // namespace Controllers
}  // namespace KT::Common::UI::Popups
