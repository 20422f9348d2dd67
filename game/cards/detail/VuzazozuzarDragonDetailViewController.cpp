#include "game/cards/detail/VuzazozuzarDragonDetailViewController.h"

#include "engine/scene/Layers.h"
#include "engine/scene/Routines.h"
#include "engine/ui/TapSeries.h"
#include "engine/ui/TweenPlayer.h"
#include "engine/ui/layout/Viewport.h"
#include "framework/map/camera/CameraManager.h"
#include "framework/map/tilemap/MapTouchController.h"
#include "game/assets/DownloadManager.h"
#include "game/cards/levelup/LevelUpManager.h"
#include "game/events/AppEvents.h"
#include "game/events/CardEvents.h"
#include "game/events/ChestEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/hud/HudServices.h"
#include "game/hud/MapCover.h"
#include "game/hud/MapHud.h"
#include "game/map/scene/BuildMapController.h"
#include "game/map/sequences/AnimationManager.h"
#include "game/model/GameData.h"
#include "game/model/dragons/DragonModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/player/shop/ShopModel.h"
#include "game/services/Breadcrumbs.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/root/GUIController.h"
#include "game/ui/tooltips/TooltipRequests.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Controllers {
namespace {

using Controller = VuzazozuzarDragonDetailViewController;
using OpenSource = Events::ShopOpenedEvent::OpenSource;

constexpr char kTemplatePath[] = "BuildMap/GUI/KTVuzazozuzarDragonDetailView";
/// Between the interface's cameras: the stage covers the map's HUD, and lies behind the screens.
constexpr float kCameraDepth = 11.5f;
constexpr float kArrowRotation = -15;
/// How long the upgrade's button takes no press on the map, where the way into battle was in its place.
constexpr float kRestOnMap = 0.9f;
/// In the events that restore the resource bar.
constexpr int kAsBefore = -1;

void BlockMapSelection(bool isBlocked) {
  const auto map = ServiceLocator::GetBuildMapController();
  if (!map) return;
  map->GetMapTouchController().SetBlockSelection(isBlocked);
  if (isBlocked) map->GetMapTouchController().Unselect();
}

Routine Fetch(std::string bundle) {
  DownloadManager& downloads = DownloadManager::GetInstance();
  if (downloads.GetWWW(bundle)) co_return;
  auto download = downloads.WaitDownload(bundle);
  co_yield download;
}

}  // namespace

// ---- opening ----

void Controller::ShowView() {
  BaseViewController::ShowView();
  _backAction.Take({this, &Controller::BackButton});
  LeaveBreadcrumb("Show  Unit");
  _guiController->IgnoreBuildmapInput(true);
  _viewPresenter->ShowProgress();
  BlockMapSelection(true);
  _arrow.Hide();
  RegisterListeners();
  LoadAndShowUnit();
  RaiseMusic("main");
}

void Controller::InitViewData() {
  if (_viewPresenter) Engine::Destroy(_viewPresenter->GetObject());
  _viewPresenter =
      CreateView<VuzazozuzarDragonDetailViewPresenter>(kTemplatePath + std::string(_kind.TemplateSuffix));
  _viewPresenter->InitData(GetCurrentUnitElementData());
  _viewPresenter->InitResourceBarParameters();
  if (_openSummonFrom == OpenedDetailViewFrom::MAP) {
    SceneObject* rest = _viewPresenter->GetTryToUpgradeButton()->FindChild("rest");
    Engine::Require(rest)->Get<Engine::TweenAlpha>()->SetDuration(kRestOnMap);
  }

  if (!_world3dParent) _world3dParent = Engine::Create("Unit 3d World");
  _world3dParent->SetLayerBelow(Planet3DPresenter::GetFeedLayer());
  _world3dParent->GetTransform().SetEuler({0, _kind.WorldYaw, 0});
  _world3dParent->GetTransform().SetPosition(_kind.WorldPosition);
  _cameraOrbit = Engine::Require(dynamic_cast<Cameras::CameraOrbitSmoothFeed*>(
      ServiceLocator::GetCameraManager()->GetCameraControllerByName(_kind.CameraName)));
  _usualCameraDepth = _cameraOrbit->GetCamera()->GetDepth();
  TakeCamera();
}

void Controller::TakeCamera() {
  _cameraOrbit->IgnoreInput = !_kind.Rotates;
  _cameraOrbit->TargetHips = nullptr;
  AimCamera();
  auto& viewport = *_cameraOrbit->GetObject()->GetOrAdd<Engine::Viewport>();
  _viewPresenter->SetViewport(viewport);
  viewport.SetIsEnabled(true);
  _cameraOrbit->GetCamera()->SetDepth(kCameraDepth);
  _cameraOrbit->GetObject()->SetIsActive(true);
}

void Controller::ReleaseCamera() {
  if (!_cameraOrbit) return;
  _cameraOrbit->Target = nullptr;
  _cameraOrbit->Get<Engine::Viewport>()->SetIsEnabled(false);
  _cameraOrbit->GetCamera()->SetViewport({0, 0, 1, 1});
  _cameraOrbit->GetCamera()->SetDepth(_usualCameraDepth);
}

void Controller::LeaveBreadcrumb(const std::string& what) const {
  KT::LeaveBreadcrumb(Quarrow::Utils::Format("VuzazozuzarDragonView {0} {1} XP Level {2}", what,
                                             GetModel().GetName(),
                                             ServiceLocator::GetUserData()->GetLevel()));
}

void Controller::RegisterListeners() {
  _listening = std::make_unique<Watched>();
  Watched* guard = _listening.get();
  _viewPresenter->BackButtonTouch.Add({guard, [this] { BackButton(); }});
  _viewPresenter->NextDragonButtonTouch.Add({guard, [this] { Browse(1); }});
  _viewPresenter->PrevDragonButtonTouch.Add({guard, [this] { Browse(-1); }});
  _viewPresenter->ShopCoinsButtonTouch.Add({guard, [this] { OpenShop(OpenSource::PlusGold); }});
  _viewPresenter->ShopButtonTouch.Add({guard, [this] { OpenShop(OpenSource::PlusGems); }});
  _viewPresenter->OpenChestShopTouch.Add({guard, [this] { OpenShop(OpenSource::DetailView); }});
  _viewPresenter->EvolveButtonTouch.Add({guard, [this] { UpgradeUnit(); }});

  Listen<Events::ResourceUpdateEvent>({guard, [this](const auto&) { _viewPresenter->UpdateResources(); }});
  Listen<Events::ChangedGameFunctionalityConfigurationEvent>({guard, [this](const auto&) { _arrow.Hide(); }});
  Listen<Events::ShopCardResetEvent>({guard, [this](const auto&) { _viewPresenter->EnableBuyCards(false); }});
  Listen<Events::ShopCardReloadEvent>({guard, [this](const auto&) { _viewPresenter->EnableBuyCards(true); }});
  Listen<Events::RefreshDragonCardEvent>({guard, [this](const auto&) { RefreshCard(); }});
  Listen<Events::CardsUpdateEvent>({guard, [this](const auto& e) {
                                      if (e.CardId == GetModel().Id && e.OperationAmount > 0) ShowNewCopies();
                                    }});
  Listen<Events::CollectChestEvent>(
      {guard, [this](const auto& e) { OnCollectChest(e.ShowScreen, e.DestroyView); }});
  const auto close = [this](const auto&) {
    HideView();
    if (_baseController) _baseController->Recover(true, true);
  };
  Listen<Events::CloseVuzazozuzarDragonViewEvent>({guard, close});
  const auto onShopClosed = [this](const auto&) {
    _cameraOrbit->IgnoreInput = !_kind.Rotates;
    ServiceLocator::GetMapHud()->ShowXP(TypeTransition::DIRECT_MOVE);
  };
  Listen<Events::CloseShopEvent>({guard, onShopClosed});
  ListenForResourceBar(*guard);
}

void Controller::ListenForResourceBar(Watched& guard) {
  const Ref bar(_viewPresenter->GetPanelResources());
  // The map's own bar comes in front of the shop.
  if (!bar || _openSummonFrom == OpenedDetailViewFrom::MAP) return;
  const auto setLayer = [bar](int layer) { bar->GetObject()->SetLayerBelow(layer); };
  _layerPanelResources = bar->GetObject()->GetLayer();
  const auto onShopOpened = [this, bar, setLayer](const auto&) {
    _layerPanelResources = bar->GetObject()->GetLayer();
    setLayer(Engine::Layers::Find("UI 2D Front"));
  };
  const auto restoreDepth = [this, bar](const auto& e) {
    e.Depth == kAsBefore ? _viewPresenter->RestoreDepthResourceBar() : bar->SetDepth(e.Depth);
  };
  const auto restoreLayer = [this, setLayer](const auto& e) {
    e.Layer == kAsBefore ? _viewPresenter->RestoreLayerResourceBar() : setLayer(e.Layer);
  };
  Listen<Events::OpenShopEvent>({&guard, onShopOpened});
  Listen<Events::CloseShopEvent>({&guard, [this, setLayer](const auto&) { setLayer(_layerPanelResources); }});
  Listen<Events::ChangeDepthResourceBarEvent>({&guard, [bar](const auto& e) { bar->SetDepth(e.Depth); }});
  Listen<Events::ChangeLayerResourceBarEvent>({&guard, [setLayer](const auto& e) { setLayer(e.Layer); }});
  Listen<Events::RestoreDepthResourceBarEvent>({&guard, restoreDepth});
  Listen<Events::RestoreLayerResourceBarEvent>({&guard, restoreLayer});
}

// ---- the stage ----

void Controller::LoadAndShowUnit() {
  const auto childTypes = GetChildTypes();
  // The way back is all that is left of a card without a behaviour.
  if (!childTypes) return _viewPresenter->ShowWithoutTransition();
  SharedCards children;
  for (const std::string& type : *childTypes) {
    if (type.empty()) continue;
    const SharedCard child = children.emplace_back(Make<UnitCardData>());
    child->UnitModel = ServiceLocator::GetGameData()->GetDragons().FindByCreatureType(type);
    child->Level = ServiceLocator::GetUserData()->GetUnitLevel(&GetModel());
  }
  _viewPresenter->SetChildrenData(std::move(children));
  _viewPresenter->ShowCard();
  LeaveBreadcrumb("LoadAndShowUnit  " + std::string(_kind.Name));
  _isWorldLoaded ? ShowUnit() : Load3DScreen();
}

void Controller::Load3DScreen() {
  _viewPresenter->SetIsLoading(true);
  if (_stage) Engine::Destroy(_stage->GetObject());
  SceneObject& holder = *Engine::Create("FeedScreen", _world3dParent.Get());
  holder.GetTransform().SetLocalPosition(_kind.FeedPosition);
  _stage = holder.Add<Planet3DPresenter>();
  StartLoading(LoadWorld(GetModel().GetFeedScreenPath()));
}

Routine Controller::LoadWorld(std::string path) {
  auto download = Fetch(path);
  co_yield download;
  if (!_stage || !_viewPresenter) co_return;
  if (const SceneObject* scene = ParticleUtils::LoadBundle(path))
    Engine::Copy(*scene, _stage->GetObject())->SetLayerBelow(Planet3DPresenter::GetFeedLayer());
  _stage->ConfigPlanet(_kind.Type, true, _kind.ParticleEvolveName);
  _viewPresenter->SetIsLoading(false);
  _isWorldLoaded = true;
  ShowUnit();
}

void Controller::ShowUnit() {
  _viewPresenter->ShowButtons();
  LoadUnit();
  Events::OpenVuzazozuzarDragonViewEvent opened;
  opened.DragonCreatureType = GetModel().Type;
  Raise(opened);
}

void Controller::LoadUnitModel(bool withAnimation, Callback<void()> onLoaded) {
  _stage->HideUnit();
  StartLoading(LoadModel(GetModel().GetVuzazozuzar3DModel(), withAnimation, std::move(onLoaded)));
}

Routine Controller::LoadModel(std::string name, bool withAnimation, Callback<void()> onLoaded) {
  if (!name.empty()) {
    auto download = Fetch(name);
    co_yield download;
    if (!_stage) co_return;
    if (const SceneObject* original = ParticleUtils::LoadBundle(name)) {
      SceneObject* dummy = _stage->GetDummyPosition();
      SceneObject* unit = Engine::Copy(*original, dummy ? dummy : _stage->GetObject());
      unit->GetTransform().SetLocalPosition({});
      unit->GetTransform().SetLocalEuler({});
      withAnimation ? _stage->ShowUnitWithAnimation({unit}, Vector3::One()) : _stage->ShowUnit({unit});
    }
    _cameraOrbit->ConfigZovideVovedurir();
  }
  onLoaded();
}

void Controller::StartLoading(Routine routine) {
  _loading.push_back(ServiceLocator::GetInstance()->Run(std::move(routine)));
}

void Controller::StopLoading() {
  for (const auto& routine : std::exchange(_loading, {})) {
    if (routine) routine->Stop();
  }
}

void Controller::Browse(int step) {
  _arrow.Hide();
  StopLoading();
  const auto count = std::ssize(_filteredUnitList);
  _currentUnitIndexInList =
      static_cast<std::size_t>((static_cast<std::ptrdiff_t>(_currentUnitIndexInList) + count + step) % count);
  _viewPresenter->InitData(GetCurrentUnitElementData());
  _viewPresenter->ShowProgress();
  LoadAndShowUnit();
}

// ---- the next level ----

void Controller::UpgradeUnit() {
  const SharedCard card = GetCurrentUnitElementData();
  if (!card->UnitInstance) return;
  if (!card->UnitInstance->CanUpgrade()) return Notify(Localize(Keys::NOT_ENOUGHT_CARDS_TO_EVOLVE_KEY));
  ServiceLocator::GetUserData()->TryBuyEvolve(card, {this, &Controller::OnEvolveSuccess}, {});
}

void Controller::OnEvolveSuccess() {
  UnitCardData& card = *GetCurrentUnitElementData();
  RaiseSound("EvolveResult");
  card.Level = card.UnitInstance->Level;
  _viewPresenter->UpdateResources();
  Service<AnimationManager>()->GetBuilder<LevelUpManager>().StartAnimationLevelUp(
      card.UnitInstance->GetCardsForPreviousLevel(), *_viewPresenter.Get(), *this, *_stage.Get(),
      *_cameraOrbit.Get());

  Events::LevelUpCardEvent levelUp;
  levelUp.CardName = GetModel().TrackingName;
  levelUp.CardId = GetModel().Id;
  levelUp.CardType = UnitCardUtils::GetCardTypeName(&GetModel());
  levelUp.CardRarityName = boost::describe::enum_to_string(GetModel().Rarity, "");
  levelUp.CardRarityId = static_cast<int>(GetModel().Rarity);
  levelUp.CardLevel = card.Level;
  Raise(levelUp);
  _viewPresenter->ShowProgress();
}

// ---- shops and chests ----

void Controller::OpenShop(OpenSource source) {
  const Service<HUD::IHudShop> shop;
  if (!shop) return;
  _arrow.Hide();
  _cameraOrbit->IgnoreInput = true;
  Raise(Events::ShopOpenedEvent(source));
  if (source == OpenSource::PlusGems) return shop->ShowGemsShop(source, {}, 0, true);
  if (source == OpenSource::PlusGold) return shop->ShowGemsAndFillsShop(source);
  shop->ShowChestShop(source, ICardShop::FindChestItem(*GetCurrentUnitElementData()));
  if (ServiceLocator::GetUserData()->GetShopDataModel().ExistCardToBuy(GetModel().Id))
    Notify(Localize("HUD_SHOP_CARD_ON_SALE_KEY"));
}

void Controller::OnCollectChest(bool showsScreen, bool destroysView) {
  _viewPresenter->GetObject()->SetIsActive(showsScreen);
  _world3dParent->SetIsActive(showsScreen);
  showsScreen ? TakeCamera() : ReleaseCamera();
  if (showsScreen && _stage) _stage->PlayRandomAnimations();
  if (destroysView) HideView();
}

void Controller::ShowNewCopies() {
  // A level-up that is being celebrated shows the card anew at its end.
  if (Service<AnimationManager>()->IsAnyAnimationActivated()) return;
  const bool showsTournamentLevel = _viewPresenter->ShowsTournamentLevel();
  _viewPresenter->DoLevelUp();
  _viewPresenter->ReloadStatsInfo(showsTournamentLevel);
}

void Controller::RefreshCard() {
  const Model::User::UserData& player = *ServiceLocator::GetUserData();
  if (!player.IsUnitOwned(GetModel())) return;
  StopLoading();
  _filteredUnitList[_currentUnitIndexInList] = player.GetUnitCardData(GetModel());
  _viewPresenter->InitData(GetCurrentUnitElementData());
  _viewPresenter->ShowProgress();
  _viewPresenter->InitResourceBarParameters();
  LoadAndShowUnit();
}

// ---- leaving ----

void Controller::BackButton() {
  // The screen below forgets it.
  const auto self = shared_from_this();
  _backAction.Release();
  HideView();
  if (_baseController) {
    _baseController->Recover(true, false);
    // Its own cross has come up below the finger.
    Engine::TapSeries::Get().End();
  }
  Raise(Events::BackButtonClicked());
}

void Controller::HideAll() {
  const auto self = shared_from_this();
  HideView();
  if (!_baseController) return;
  _baseController->Recover(true, true);
  _baseController->HideView();
}

void Controller::HideView() {
  if (!IsShown()) return;
  const auto self = shared_from_this();
  _arrow.Hide();
  CloseTooltip();
  StopLoading();
  ReleaseCamera();
  // A chest's rewards may have selected it meanwhile.
  if (_cameraOrbit && Quarrow::TileMap::Camera::CameraManager::GetEnabledCamera() != _cameraOrbit.Get())
    _cameraOrbit->GetObject()->SetIsActive(false);
  Engine::Destroy(_world3dParent);
  _isWorldLoaded = false;
  BaseViewController::HideView();
  _backAction.Release();
  if (_openSummonFrom == OpenedDetailViewFrom::MAP) {
    _guiController->IgnoreBuildmapInput(false);
    BlockMapSelection(false);
    MapCover::SelectMapCamera();
  }
  Raise(Events::CloseVuzazozuzarDragonViewEvent());
  if (_viewPresenter) Engine::Destroy(_viewPresenter->GetObject());
  LeaveBreadcrumb("Hide  " + std::string(_kind.Name));
}

// ---- for tutorials ----

SceneObject* Controller::GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic*) {
  if (!_viewPresenter) return nullptr;
  if (type == UIElementType::BackButton) return _viewPresenter->GetBackButton();
  return type == UIElementType::LevelUpDragonButton ? _viewPresenter->GetTryToUpgradeButton() : nullptr;
}

void Controller::ShowArrow(SceneObject& pointedObject) {
  _arrow.Show(pointedObject, kArrowRotation);
}

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Controllers
