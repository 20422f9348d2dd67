#include "game/shop/CreateBuildingPanel.h"

#include "framework/attributes/MakeDic.h"
#include "game/events/AllianceEvents.h"
#include "game/events/TutorialEvents.h"
#include "game/hud/particles/ResourceParticles.h"
#include "game/model/GameData.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/City.h"
#include "game/popups/resources/ResourcePopups.h"
#include "game/rewards/popup/OpenRewardViewController.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/shop/popups/PopupOfferPack.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/utils/texts/Localize.h"

namespace KT {
namespace {

using namespace ShopSupport;
using Model::User::Chests::ChestInstance;

constexpr char kOpeningSound[] = "Button_OpenShop";
constexpr int kDepthOfChestPopup = 1000;

}  // namespace

void CreateBuildingPanel::OnWake() {
  _shop = Make<ShopViewController>();
  _shop->BuyItem.Add({this, &CreateBuildingPanel::HandleBuyItem});
  _asHudShop.Reset(this);
  _asCardShop.Reset(this);
}

void CreateBuildingPanel::OnDestroy() {
  _asHudShop.Reset();
  _asCardShop.Reset();
  _shop->MarkGone();
  if (_offers) _offers->MarkGone();
}

// ---- opening

void CreateBuildingPanel::SetupAShopView() {
  _buyGemsCallback = nullptr;
  _neededGems = 0;
}

void CreateBuildingPanel::ForgetLastOpening() {
  SetupAShopView();
  _gemsAndFillsShopOpened = false;
}

void CreateBuildingPanel::ShowShop() {
  ForgetLastOpening();
  Raise(Events::CloseChatEvent());
  if (GetPlayer().IsBattleTrainingFinished()) {
    _shop->ShowDragonsShopView(OpenSource::ShopButton, false);
  } else {
    _shop->ShowResourceView(TypeShop::Gold, OpenSource::ShopButton, false);
  }
}

void CreateBuildingPanel::ShowResources(bool showsGems, OpenSource source, bool hideTabs) {
  ForgetLastOpening();
  _gemsAndFillsShopOpened = !showsGems;
  Raise(Events::CloseChatEvent());
  const TypeShop tab = showsGems ? TypeShop::Gems : TypeShop::Gold;
  if (_shop->IsShopOpened()) return _shop->SwitchTo(tab);
  _shop->ShowResourceView(tab, source, hideTabs);
  RaiseSound(kOpeningSound);
}

void CreateBuildingPanel::ShowGemsShop(OpenSource source, Callback<void()> afterPurchase, int neededGems,
                                       bool hideTabs) {
  ShowResources(true, source, hideTabs);
  _buyGemsCallback = std::move(afterPurchase);
  _neededGems = neededGems;
}

void CreateBuildingPanel::ShowGemsAndFillsShop(OpenSource source) {
  ShowResources(false, source, true);
}

void CreateBuildingPanel::ShowRefillsShop(OpenSource source) {
  ForgetLastOpening();
  Raise(Events::CloseChatEvent());
  _shop->ShowResourceView(TypeShop::Gold, source, false);
  RaiseSound(kOpeningSound);
}

void CreateBuildingPanel::OpenCardsTab(OpenSource source) {
  ForgetLastOpening();
  _shop->ShowDragonsShopView(source, true);
  RaiseSound(kOpeningSound);
}

void CreateBuildingPanel::ShowChests(OpenSource source, int centeredItemId, bool hideTabs,
                                     std::string explanation) {
  ForgetLastOpening();
  _shop->ShowChestView(source, centeredItemId, hideTabs, std::move(explanation));
  RaiseSound(kOpeningSound);
}

void CreateBuildingPanel::OpenChestsTab(OpenSource source, int centeredItemId, std::string explanation) {
  ShowChests(source, centeredItemId, true, std::move(explanation));
}

void CreateBuildingPanel::ShowChestShop(OpenSource source, int centeredItemId) {
  ShowChests(source, centeredItemId, false);
}

void CreateBuildingPanel::ShowForceChestShop() {
  _shop->SetIsScreenActive(true);
  ShowChests(OpenSource::None, kNoItem, false);
}

void CreateBuildingPanel::ShowOfferPacks(const std::string& title,
                                         const std::vector<std::shared_ptr<OfferPackModel>>& offers) {
  if (!_offers) _offers = Make<PopupOfferPackViewController>(title);
  _offers->SetOffers(offers);
  _offers->ShowView();
}

void CreateBuildingPanel::CloseShop() {
  ForgetLastOpening();
  _shop->HideView();
}

void CreateBuildingPanel::HideChestShop() {
  ForgetLastOpening();
  _shop->SetIsScreenActive(false);
}

void CreateBuildingPanel::AddDragonToDeckIfNeeded(const Model::User::UnitBaseModel& dragon) {
  const int count = static_cast<int>(GetPlayer().Deck.size());
  if (count < Model::User::UserData::mDeckLimit) GetPlayer().SetCardInDeck(count, dragon.Type);
}

// ---- selling

void CreateBuildingPanel::HandleBuyItem(Model::Shop::Events::BuyItemEventArgs& purchase) {
  if (const auto* chest = dynamic_cast<const ChestItem*>(purchase.Item.get())) return OfferChest(*chest);
  const Pack pack = std::dynamic_pointer_cast<ResourceShopItem>(purchase.Item);
  if (!pack) return;
  if (!GetPlayer().GetCity().CanPayResourcePrice(pack->GetPriceGameResource(), pack->GetPrice())) {
    purchase.CancelBuy = true;
    return SendForWhatIsMissing(pack);
  }
  const ResourceDeal deal{pack->GetGrantedResourceType(), pack->GetPriceGameResource(),
                          pack->GetGrantedAmount(), pack->GetPrice(), pack->GetResourceImageName()};
  Make<PopupBuyResourcesController>(deal, pack->GetName(),
                                    Callback<void()>(this, [this, pack] { BuyPack(pack); }))
      ->ShowView();
}

void CreateBuildingPanel::OfferChest(const ChestItem& item) {
  const auto chest = Make<ChestInstance>(item.GetChestModelRef(), ChestInstance::kSlotForShop,
                                         Engine::Require(GetPlayer().GetLastLeagueSeen())->LeagueID);
  const auto popup = Make<OpenRewardViewController>(chest, ChestUtils::OpenedFrom::BUILDMAP, true);
  popup->SetExitCallback({this, [this] { _shop->SetIsScreenActive(true); }});
  popup->CloseChestButtonEventHandler = {this, [this] { _shop->ShowView(); }};
  popup->GoToShop = {this, [this] {
                       _shop->SetIsScreenActive(true);
                       ShowGemsShop(OpenSource::MissingGems, {}, 0, true);
                     }};
  popup->ShowView();
  popup->ChangeRootDepth(kDepthOfChestPopup);
}

void CreateBuildingPanel::SendForWhatIsMissing(const Pack& pack) {
  const Resource::Type currency = pack->GetPriceGameResource();
  if (currency == Resource::Type::GEMS || (currency == Resource::Type::GOLD && !_gemsAndFillsShopOpened))
    ShowResources(currency == Resource::Type::GEMS, OpenSource::MissingGems, false);
  Notify(Localize("NOT_ENOUGHT_RESOURCES_TO_BUY_KEY"));
  Events::ScrollToShopItemActionEvent scroll;
  scroll.ActionData = Quarrow::Attributes::MakeDic(
      {{"ItemId", ServiceLocator::GetGameData()->GetBestIAPId(pack->GetPrice())}, {"TabChanged", true}});
  Raise(scroll);
}

void CreateBuildingPanel::BuyPack(const Pack& pack) {
  auto& city = GetPlayer().GetCity();
  if (!city.CanPayResourcePrice(pack->GetPriceGameResource(), pack->GetPrice())) return;
  const Resource::Type granted = pack->GetGrantedResourceType();
  const int amount = pack->GetGrantedAmount();
  city.PayEconomicResource(pack->GetPriceGameResource(), pack->GetPrice(),
                           {"Resources", "Gold", std::to_string(amount)});
  if (const auto* cell = _shop->GetItemViewPresenterById(pack->GetId()); cell && amount >= 1) {
    ResourceParticles::CollectParticlesFromUI(granted, cell->GetBuyButtonPosition(), amount,
                                              cell->GetObject()->GetLayer());
  }
  city.AddResources(granted, amount, {"Resources", std::to_string(amount)});
  if (granted == Resource::Type::GEMS && city.CanPayResourcePrice(granted, _neededGems))
    std::exchange(_buyGemsCallback, nullptr)();
  Raise(Events::OfferRefreshPrice());
}

}  // namespace KT
