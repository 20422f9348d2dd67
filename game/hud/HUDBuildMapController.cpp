#include "game/hud/HUDBuildMapController.h"

#include "engine/scene/World.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "framework/sync/IMessageCenter.h"
#include "game/assets/BuiltInTemplates.h"
#include "game/assets/DownloadManager.h"
#include "game/events/AllianceEvents.h"
#include "game/events/AppEvents.h"
#include "game/events/CardEvents.h"
#include "game/events/ChestEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/HudEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/events/ScreenEvents.h"
#include "game/events/TutorialEvents.h"
#include "game/hud/HUDBuildMapViewPresenter.h"
#include "game/hud/HudServices.h"
#include "game/hud/MapCover.h"
#include "game/hud/MapHud.h"
#include "game/hud/bars/HUDBuildMapBarsViewController.h"
#include "game/hud/bottom/BottomPanelViewController.h"
#include "game/hud/bottom/BottomPanelViewPresenter.h"
#include "game/hud/particles/ResourceParticles.h"
#include "game/hud/right/HUDRightElementsViewController.h"
#include "game/hud/right/HUDRightElementsViewPresenter.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/UnitCardData.h"
#include "game/player/city/City.h"
#include "game/player/inbox/InboxItemCollection.h"
#include "game/player/shop/ShopModel.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/services/preload/PreloadManager.h"
#include "game/services/prompts/KTAppRater.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::HUD::Controllers {
namespace {

using Quarrow::Utils::TimeUtils::GetTimestamp;

constexpr float kTickSeconds = 1;
constexpr std::int64_t kSecondsToRetry = 5;
/// Around the button, in units of the world.
constexpr float kClaimSpread = 0.1f;

void OpenFromIcon(const char* iconName, const std::shared_ptr<BaseViewController>& popup) {
  Raise(Events::HUDIconClickedEvent(iconName));
  popup->ShowView();
}

}  // namespace

HUDBuildMapController::HUDBuildMapController(bool isVisitingOtherPlayers)
    : _userData(*ServiceLocator::GetUserData()),
      _gameData(*ServiceLocator::GetGameData()),
      _hudView(Engine::Require(Engine::FindObject("UI Root/HUD/Left Elements Grp"))
                   ->Get<HUDBuildMapViewPresenter>()),
      _bars(Make<HUDBuildMapBarsViewController>(_userData, isVisitingOtherPlayers)) {
  SetIsPersistentInScene(true);
  _hudView->SetIsVisitingOtherPlayers(isVisitingOtherPlayers);
  _hudView->SetIsLeaderboardsButtonActive(!_userData.GetName().empty());
  _screens = Service<IHudScreenMaker>()->MakeHudScreens(*this);
  WireButtons();
  if (const auto rater = ServiceLocator::GetAppRater()) rater->Init(_gameData);
  RegisterEvents();
  ServiceLocator::GetUpdateRunner()->Add(this, Quarrow::Utils::UpdateableTimeMode::GameTimeUnscaled,
                                         kTickSeconds);
  RefreshLeftButtonsBadgeNumber();
  if (!_userData.IsMainTutorialCompleted()) return;
  DownloadCardsBundles();
  ServiceLocator::GetPreloadManager()->PreloadCardThumbs();
}

HUDBuildMapController::~HUDBuildMapController() {
  StopTicking();
}

void HUDBuildMapController::Uninitialize() {
  _listening.reset();
  StopTicking();
  _bars->Kill();
  if (_hudView) Engine::Destroy(_hudView->GetObject());
}

void HUDBuildMapController::StopTicking() {
  if (const auto runner = ServiceLocator::GetUpdateRunner()) runner->Remove(this);
}

void HUDBuildMapController::WireButtons() {
  const auto onClick = [this](Event<>& clicked, auto action) { clicked.Add({this, action}); };
  onClick(_hudView->GetInboxBtn().ButtonClicked, [this] {
    OpenFromIcon("inbox", _screens->Inbox);
    RefreshLeftButtonsBadgeNumber();
  });
  onClick(_hudView->GetOptionsBtn().ButtonClicked, [this] { OpenFromIcon("option", _screens->Options); });
  onClick(_hudView->GetLeaderboardsBtn().ButtonClicked,
          [this] { OpenFromIcon("leaderboards", _screens->Leaderboards); });
  onClick(_hudView->OnChatButtonClickedEvent, [this] {
    Raise(Events::HUDIconClickedEvent("chat"));
    _screens->Chat->ClickedChat();
  });
  _screens->Inbox->ViewShown.Add({this, &HUDBuildMapController::RefreshLeftButtonsBadgeNumber});
}

void HUDBuildMapController::RegisterEvents() {
  Watched* guard = _listening.get();
  const auto refreshBadges = [this](const auto&) { RefreshLeftButtonsBadgeNumber(); };
  Listen<Events::CloseVuzazozuzarDragonViewEvent>({guard, refreshBadges});
  Listen<Events::CloseCardRewardsEvent>({guard, refreshBadges});
  // Before the popup has gone, since the button shows through it.
  Listen<Events::InboxClosedEvent>({guard, refreshBadges});
  Listen<Events::UpdateCustomerSupportBadgeEvent>({guard, [this](const auto&) {
                                                     if (_hudView && _userData.IsMainTutorialCompleted())
                                                       _hudView->UpdateCSBadge(true);
                                                   }});
  Listen<Events::UpdatePendentClaimsBadgeEvent>(
      {guard, [this](const auto& e) { _hudView->GetOptionsBtn().SetNumber(e.TotalPendentClaims); }});
  Listen<Events::MainTutorialFinishedEvent>({guard, [this](const auto&) { OnMainTutorialFinished(); }});
  Listen<Events::ChangedGameFunctionalityConfigurationEvent>({guard, [this](const auto&) {
                                                                if (_hudView) _hudView->ApplyButtonStates();
                                                              }});
  Listen<Events::OpenDragonInVuzazozuzarEvent>({guard, [this](const auto& e) {
                                                  OpenGenericDetailFromSomePlace(e.dragonToShow, nullptr,
                                                                                 OpenedDetailViewFrom::MAP);
                                                }});
  Listen<Events::OpenDeckEvent>({guard, [this](const auto& e) {
                                   Cover(_screens->Cards).ShowDeckWithCloseCallback(e.OnCloseCallback);
                                   RefreshLeftButtonsBadgeNumber();
                                 }});
  Listen<Events::HideBuildmapView>({guard, [this](const auto&) { _screens->Chat->CloseChat(); }});
  Listen<Events::OpenAlliancesEvent>({guard, [this](const auto& e) { OnOpenAlliances(e.OnCloseCallback); }});
  Listen<Events::ShowBuildmapView>({guard, [this](const auto&) { OnMapShown(); }});
  // New cards fill the shelf of an open shop anew, and the offers have to be there by then.
  const auto refreshShop = [this, guard](const auto&) {
    Model::Shop::ShopModel& shop = _userData.GetShopDataModel();
    const auto onCards = [&shop](bool isRunning) {
      // By a clock that runs a little fast, the backend still has the last ones.
      if (!isRunning) shop.GetShopCardsModel().SetExpirationTime(GetTimestamp() + kSecondsToRetry);
    };
    shop.RefreshOffers({guard, [&shop, guard, onCards](bool) {
                          shop.GetShopCardsModel().RefreshCards({guard, onCards}, true);
                        }});
  };
  Listen<Events::ShopCardResetEvent>({guard, refreshShop});
  ServiceLocator::GetMessageCenter()->UpdatedEvent.Add({guard, [this](const auto&) {
                                                          _userData.RemoveUnusedServerInboxIds();
                                                          RefreshLeftButtonsBadgeNumber();
                                                        }});
}

void HUDBuildMapController::OnMainTutorialFinished() {
  _userData.GetShopDataModel().RefreshOffers();
  _userData.GetShopDataModel().GetShopCardsModel().RefreshCards({}, true);
  _hudView->SetIsLeaderboardsButtonActive(true);
  DownloadCardsBundles();
}

void HUDBuildMapController::OnMapShown() {
  const Service<IMapSequences> sequences;
  if (IsTutorialRunning() || (sequences && sequences->IsRevealingOnTheMap())) return;
  _screens->TryToAskForRating();
}

void HUDBuildMapController::Update() {
  if (!_listening) return;
  Model::Shop::ShopModel& shop = _userData.GetShopDataModel();
  // An open shop takes them off its shelf itself.
  if (!_guiController->IsAnyViewOpen())
    shop.DropExpiredOffers(Model::Shop::ShopModel::TypeOfferEnum::SHOP_OFFER);
  const std::int64_t end = shop.GetShopCardsModel().GetExpirationTime();
  if (end <= 0 || GetTimestamp() < end) return;
  shop.ResetShopDragonCards();
  Raise(Events::ShopCardResetEvent());
}

void HUDBuildMapController::DownloadCardsBundles() const {
  using Model::Game::Rewards::RewardType;
  const auto& config = _gameData.GetChests().RaritiesConfig;
  const int legendary = static_cast<int>(Model::Game::Dragons::DragonTypes::Rarity::Legendary);
  for (const auto& bundles : {config.GetCardPrefabsByType(RewardType::Defense),
                              config.GetCardPrefabsByTypeAndRarity(RewardType::Dragon, legendary),
                              config.GetCardPrefabsByTypeAndRarity(RewardType::Spell, legendary)}) {
    for (const std::string& bundle : bundles) DownloadManager::GetInstance().StartDownload(bundle);
  }
}

// ---- showing ----

void HUDBuildMapController::Show() {
  _hudView->Show();
  ShowView();
  _bars->Show();
}

void HUDBuildMapController::Hide() {
  _hudView->Hide();
  HideView();
  _bars->Hide();
}

void HUDBuildMapController::ShowWithoutTransition() {
  _hudView->ShowWithoutTransition();
  ShowView();
  _bars->ShowWithoutTransition();
}

void HUDBuildMapController::HideWithoutTransition() {
  _hudView->HideWithoutTransition();
  HideView();
  _bars->HideWithoutTransition();
}

void HUDBuildMapController::SetCollidersActive(bool value) {
  // What is deaf looks so.
  constexpr float kDeafAlpha = 0.45f;
  const auto set = [value](BaseViewPresenter* part) {
    if (!part) return;
    part->SetCollidersActive(value);
    if (part->IsShown()) part->SetAlpha(value ? 1 : kDeafAlpha);
  };
  auto& bottom = *Engine::Require(ServiceLocator::GetMapHud()->GetBottomPanelController());
  set(ServiceLocator::GetMapHud()->GetHudBarsPresenter());
  set(_hudView.Get());
  set(bottom.GetViewPresenter());
  set(Engine::Require(ServiceLocator::GetMapHud()->GetRightElementsController())->GetViewPresenter());
  // An empty slot leads to the leagues, and from there into a battle.
  bottom.SetAreChestsTouchable(value);
}

SceneObject* HUDBuildMapController::GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic*) {
  if (!IsShown() || !_hudView || !_hudView->IsShown()) return nullptr;
  switch (type) {
    case UIElementType::InboxButton:
      return _hudView->GetInboxBtn().GetObject();
    case UIElementType::Chat:
      return _hudView->GetOpenChatButton();
    case UIElementType::ManaDonationButton:
      return _screens->Chat->GetManaDonationButton();
    default:
      return nullptr;
  }
}

void HUDBuildMapController::InstantiateFx(const Vector3& position, const std::string& fxName) {
  const SceneObject* effect = Engine::Require(ResourceManagement::BuiltInTemplates::GetFx(fxName));
  Engine::Copy(*effect, position, effect->GetTransform().GetLocalRotation());
}

// ---- cards ----

template <class Screen>
Screen& HUDBuildMapController::Cover(const std::shared_ptr<Screen>& screen) {
  Raise(Events::HideBuildmapView());
  return *screen;
}

void HUDBuildMapController::OpenVuzazozuzar() {
  OnOpenDragons();
  RefreshLeftButtonsBadgeNumber();
}

void HUDBuildMapController::OnOpenDragons() {
  Cover(_screens->Cards).ShowDragons();
}

void HUDBuildMapController::OnOpenSpells() {
  Cover(_screens->Cards).ShowSpells();
}

void HUDBuildMapController::OnOpenDefenses() {
  Cover(_screens->Cards).ShowDefenses();
}

void HUDBuildMapController::OpenDeck(Card unitDiscovered) {
  Cover(_screens->Cards).ShowDeck(std::move(unitDiscovered));
  RefreshLeftButtonsBadgeNumber();
}

void HUDBuildMapController::OpenDeckSpawnUnits(const std::vector<Card>& units) {
  Cover(_screens->Cards).ShowDeckWithNewCards(units);
  RefreshLeftButtonsBadgeNumber();
}

auto HUDBuildMapController::OpenDeckWithDetail(const UnitBaseModel* unit, OpenedDetailViewFrom from)
    -> Detail {
  auto& deck = Cover(_screens->Cards).GetDeck();
  deck.ShowView();
  return OpenGenericDetailFromSomePlace(unit, &deck, from);
}

auto HUDBuildMapController::OpenVuzazozuzarWithDetail(const UnitBaseModel* unit, OpenedDetailViewFrom from)
    -> Detail {
  auto& collection = Cover(_screens->Cards).GetCollection();
  collection.ShowView();
  return OpenGenericDetailFromSomePlace(unit, &collection, from);
}

auto HUDBuildMapController::OpenGenericDetailFromSomePlace(const UnitBaseModel* unit, DetailOpener* opener,
                                                           OpenedDetailViewFrom from) -> Detail {
  if (!unit) return nullptr;
  Card card = _userData.GetUnitCardData(*unit);
  // Whatever is no card at all is described as a defence.
  if (card->IsDefenseCard() && !dynamic_cast<const Model::User::BattleTowerModel*>(unit)) return nullptr;
  return _screens->Cards->ShowDetail(std::move(card), opener, from);
}

// ---- other screens ----

void HUDBuildMapController::OpenAlliances(bool forceMode) {
  Cover(_screens->Alliance).ShowView(forceMode);
  RefreshLeftButtonsBadgeNumber();
}

void HUDBuildMapController::OpenAlliancesFromProfile(const std::string& allianceId, bool isMyAlliance) {
  auto& screen = Cover(_screens->Alliance);
  screen.ShowView(true);
  screen.ShowAllianceFromProfile(isMyAlliance, allianceId);
}

void HUDBuildMapController::OpenAlliancesRewardsFromProfile(const std::string& allianceId) {
  auto& screen = Cover(_screens->Alliance);
  screen.ShowView(true);
  screen.ShowAllianceRewardsFromProfile(allianceId);
}

void HUDBuildMapController::OpenAllianceFromGifts() {
  _screens->Alliance->ShowGiftsTab();
}

void HUDBuildMapController::OnOpenAlliances(Callback<void()> onClose) {
  const Service<IHudSocial> social;
  if (!social || !social->CanOpenAlliance()) {
    // The lesson's chest may have left the map covered, for this screen to take over.
    if (!_guiController->IsAnyViewOpen() && !ServiceLocator::GetMapHud()->CanShowTutorials())
      MapCover::Uncover();
    return Notify(Localize("ALLIANCE_NOTIFICATION_WAIT_UNTIL_WEBSOCKET_READY"));
  }
  _screens->Alliance->ShowWithCloseCallback(std::move(onClose));
  RefreshLeftButtonsBadgeNumber();
}

void HUDBuildMapController::OpenDovuzoVA() {
  if (!HUDRightElementsViewController::IsDovuzoVAEnabled()) return;
  Cover(_screens->DovuzoVA).ShowView();
}

void HUDBuildMapController::OpenStarterMissions() {
  if (!HUDRightElementsViewController::HasStarterMissions()) return;
  Raise(Events::StarterMissionsButtonClicked());
  Cover(_screens->StarterMissions).ShowView();
}

bool HUDBuildMapController::IsAchievementButtonAvailable() {
  const Service<IHudAchievements> achievements;
  return !achievements || !achievements->AreAchievementsDisabled();
}

// ---- the inbox ----

void HUDBuildMapController::AddEntryToInbox(const Model::User::RewardModel& reward,
                                            const Model::User::Reason& reason) {
  _userData.GetCity().GetInboxItems().AddEntryToInbox(reward, reason);
  RefreshLeftButtonsBadgeNumber();
}

bool HUDBuildMapController::TryClaimResource(const Model::User::Inbox::InboxItem& item,
                                             const SceneObject& button) {
  if (item.HasExpired()) return true;
  const Model::Game::Resource& resource = item.Reward.value().Resources.value()[0];
  Model::User::City& city = _userData.GetCity();
  const bool fits = city.GetRemainingCapacityForResource(resource.ResourceType) >= 1;
  if (fits) {
    ResourceParticles::CollectParticlesFromUI(resource.ResourceType, button.GetTransform().GetPosition(),
                                              resource.Amount, button.GetLayer(), kClaimSpread);
    city.AddResources(resource.ResourceType, resource.Amount, {item.Category, item.Subcategory});
  } else {
    Notify(Localize("NOT_INBOX_STORAGE_IS_FULL"));
  }
  RefreshLeftButtonsBadgeNumber();
  return fits;
}

void HUDBuildMapController::RefreshLeftButtonsBadgeNumber() {
  if (!_hudView) return;
  _hudView->GetLeaderboardsBtn().SetNumber(0);
  _hudView->GetInboxBtn().SetNumber(_userData.GetInboxBadgeMessagesCount({}));
  _hudView->ShowNews(_userData.GetNewsNewMessages());
}

}  // namespace KT::BuildMap::UI::HUD::Controllers
