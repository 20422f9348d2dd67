#include "game/map/buildings/HabitatController.h"

#include <algorithm>

#include "framework/attributes/AttrDic.h"
#include "framework/core/TimeUtils.h"
#include "framework/map/tilemap/MapTouchController.h"
#include "game/assets/BuiltInTemplates.h"
#include "game/creatures/CreatureController.h"
#include "game/events/Dispatch.h"
#include "game/events/MapEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/events/ScreenEvents.h"
#include "game/events/TutorialEvents.h"
#include "game/hud/HUDBuildMapController.h"
#include "game/hud/MapHud.h"
#include "game/hud/bottom/BottomPanelViewController.h"
#include "game/hud/particles/ResourceParticles.h"
#include "game/map/buildings/BuildingUtils.h"
#include "game/map/popups/PopupUpgradeHabitatViewController.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/city/BuildingInstance.h"
#include "game/player/city/City.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/transitions/Fades.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::TileMap {
namespace {

using Quarrow::TileMap::BuildingTouchEvent;

constexpr Resource::Type kGold = Resource::Type::GOLD;
constexpr float kDragonFadeSeconds = 0.5f;

FadeTransition& GetFade(SceneObject& dragon) {
  return *dragon.GetOrAdd<FadeTransition>();
}

}  // namespace

// ---- its states ----

class HabitatController::StateProducing final : public BuildingState {
 public:
  explicit StateProducing(HabitatController& habitat) : _habitat(habitat) {}

  void OnStateEnter() override {
    _habitat.UpdateCurrentGold();
    _habitat.UpdateTooltip();
    _habitat.ReloadButtons();
    FinishIfFull();
  }

  void Update() override {
    if (_habitat.GetTotalProductionRate() <= 0) return;
    const bool offered = _habitat.OffersGold();
    _habitat.UpdateCurrentGold();
    if (_habitat.OffersGold() != offered) _habitat.UpdateTooltip();
    FinishIfFull();
  }

  ButtonDataList GetStateButtons() override { return {_habitat.MakeCollectButton()}; }

 private:
  void FinishIfFull() {
    if (_habitat.IsFull())
      _habitat._stateMachine.ChangeToStateWithTransition(HabitatTransition::ON_END_PRODUCTION);
  }

  HabitatController& _habitat;
};

class HabitatController::StateIdle final : public BuildingState {
 public:
  explicit StateIdle(HabitatController& habitat) : _habitat(habitat) {}

  void OnStateEnter() override {
    _habitat.ReloadButtons();
    if (_habitat.IsFull()) return _habitat.ShowGoldTooltip(false);
    _habitat._stateMachine.ChangeToStateWithTransition(HabitatTransition::ON_START_PRODUCTION);
  }

  void OnStateExit() override {
    if (BuildingPresenter* view = _habitat.GetBuildingPresenter()) view->HideTooltip();
  }

  ButtonDataList GetStateButtons() override { return {_habitat.MakeCollectButton()}; }

 private:
  HabitatController& _habitat;
};

BuildingPresenter* HabitatController::CreateBuildingPresenter(SceneObject& container) {
  return container.Add<HabitatPresenter>();
}

void HabitatController::InitStateMachine() {
  _collectFactor = _userData->GetGameDataRef().GetGlobals().GetFloat("HabitatCollectFactor", 1);
  _stateMachine.AddState(HabitatState::IDLE, std::make_shared<StateIdle>(*this));
  _stateMachine.AddState(HabitatState::PRODUCING, std::make_shared<StateProducing>(*this));
  _stateMachine.SetTransition(HabitatTransition::ON_START_PRODUCTION, HabitatState::IDLE,
                              HabitatState::PRODUCING);
  _stateMachine.SetTransition(HabitatTransition::ON_END_PRODUCTION, HabitatState::PRODUCING,
                              HabitatState::IDLE);
  StartStateMachine(HabitatState::PRODUCING);
}

void HabitatController::RegisterEventHandlers() {
  BuildingController::RegisterEventHandlers();
  Watched* guard = _listening.get();
  Listen<Events::ResourceUpdateEvent>({guard, [this](const auto& e) { OnResourceUpdate(e); }});
  Listen<Events::MainTutorialFinishedEvent>(
      {guard, [this](const auto&) { CalculateHabitatReadyToEvolve(); }});
  Listen<Events::ShowCollectBubbleActionEvent>({guard, [this](const Events::ActionEvent& e) {
                                                  if (e.ActionData &&
                                                      e.ActionData->Get<int>("BuildingId") == GetId())
                                                    ForceTooltip();
                                                }});
  AddListener<BuildingTouchEvent>(GetBuildingComponent()->GetEventDispatcher(),
                                  {guard, [this](const auto& e) { OnBuildingTouched(e); }});
}

// ---- gold ----

float HabitatController::GetTotalProductionRatePerHour() const {
  return static_cast<float>(GetModel().GoldPerHour);
}

void HabitatController::UpdateCurrentGold() {
  BuildingInstance& habitat = *_buildingInstance;
  const auto elapsed = static_cast<float>(Quarrow::Utils::TimeUtils::GetTimestampDouble() -
                                          static_cast<double>(habitat.StartProducingTS));
  const float gold = elapsed * GetTotalProductionRate() + static_cast<float>(habitat.StartProducingAmount);
  habitat.SetCurrentGold(std::min(gold, static_cast<float>(GetModel().GoldCapacity)));
}

bool HabitatController::IsFull() const {
  return _buildingInstance->GetRemainingCapacity(kGold) < 1;
}

bool HabitatController::OffersGold() const {
  return _buildingInstance->GetCurrentGold() >= static_cast<float>(GetModel().GoldCapacity) * _collectFactor;
}

int HabitatController::Collect() {
  // During an upgrade nothing else counts the time that has passed.
  if (_buildingInstance->IsUpgrading()) UpdateCurrentGold();
  const int stored = GetResourceAmount();
  if (std::exchange(_forcedCollectTooltip, false)) UpdateTooltip();
  if (stored < 1) return 0;
  const int left = _buildingInstance->Collect();
  RaiseCollected(stored - left);

  const std::optional<BuildingProgress> progress = GetResourceBarInfo();
  if (auto* bar = ServiceLocator::GetMapHud()->GetBottomPanelController();
      bar && progress && IsSelected() && !_buildingInstance->IsUpgrading())
    bar->UpdateResourceBarData(progress->StartTS, progress->StartProgress, progress->EndTS);

  BuildingPresenter& view = *GetBuildingPresenter();
  if (left > 0) {
    Notify(Localize("NOT_UPGRADE_CASTLE_FOR_MORE_RESOURCE_1ARG_KEY",
                    Resource(kGold).GetLocalizedResourceType()));
    view.HideTooltipTilNextStorageUpgrade();
  } else if (!_buildingInstance->IsUpgrading()) {
    _stateMachine.ChangeToStateWithTransition(HabitatTransition::ON_START_PRODUCTION);
  }
  if (left == stored) return left;

  Events::CollectGoldEvent collected;
  collected.Amount = stored;
  GetBuildingComponent()->GetEventDispatcher().Raise(collected);
  ParticleUtils::SpawnCollectParticleFromWorld(*view.GetObject(), stored - left, ParticleUtils::kGoldColor);
  ResourceParticles::CollectParticlesFromWorld(kGold, view.GetPositionBuilding(), stored);
  return left;
}

std::optional<BuildingProgress> HabitatController::GetResourceBarInfo() const {
  if (HasNoDragons()) return {};
  const BuildingInstance& habitat = *_buildingInstance;
  BuildingProgress bar{
      .Sprite = "gr-bar-gold", .StartTS = habitat.StartProducingTS, .EndTS = habitat.StartProducingTS};
  const auto capacity = static_cast<float>(GetModel().GoldCapacity);
  const auto start = static_cast<float>(habitat.StartProducingAmount);
  if (capacity <= 0 || GetTotalProductionRate() <= 0) return bar;
  bar.StartProgress = start / capacity;
  bar.EndTS += static_cast<std::int64_t>(std::max(capacity - start, 0.f) / GetTotalProductionRate());
  return bar;
}

// ---- the bubble and the sign ----

void HabitatController::OnResourceUpdate(const Events::ResourceUpdateEvent& e) {
  if (e.ResourceType == kGold) {
    if (_stateMachine.GetCurrentStateId() == HabitatState::IDLE) {
      ShowGoldTooltip(e.IsCityFull);
    } else {
      UpdateTooltip();
    }
  }
  CalculateHabitatReadyToEvolve();
}

void HabitatController::UpdateTooltip() {
  if (HasNoDragons()) return;
  if (!OffersGold()) return GetBuildingPresenter()->HideTooltip();
  ShowGoldTooltip(_userData->GetCity().GetRemainingCapacityForResource(kGold) == 0);
}

void HabitatController::ShowGoldTooltip(bool isCityFull) {
  if (!HasNoDragons())
    GetBuildingPresenter()->ShowTooltip("ic-gold", isCityFull ? TooltipState::FULL : TooltipState::EMPTY);
}

void HabitatController::ForceTooltip() {
  GetBuildingPresenter()->ShowTooltip("ic-gold", TooltipState::EMPTY);
  _forcedCollectTooltip = true;
}

void HabitatController::CalculateHabitatReadyToEvolve() {
  if (!_buildingInstance->IsUpgrading() && !HasNoDragons()) SetIsReadyToUpgrade(CanPayHammers());
}

void HabitatController::CalculateDragonReadyToEvolve() {
  if (!_buildingInstance->IsUpgrading() && !HasNoDragons())
    SetIsReadyToUpgrade(GetDragons().front()->GetDragon()->GetCardsToNextLevel() < 1);
}

void HabitatController::SetIsReadyToUpgrade(bool isReady) {
  if (isReady && _userData->IsMainTutorialCompleted() && !IsVisiting()) {
    GetBuildingPresenter()->ShowUpgradeHabitatSign();
  } else {
    GetBuildingPresenter()->HideUpgradeHabitatSign();
  }
}

// ---- touches ----

bool HabitatController::IsLeagueUnlocked() const {
  // The training lends dragons of the first league, and one of its lessons visits them.
  if (!_userData->IsMainTutorialCompleted() && !HasNoDragons()) return true;
  const DragonModel* dragon = BuildingUtils::GetBuildingDragons(*_buildingInstance);
  // A league that was lost again keeps its island.
  return dragon && _userData->GetHighestLeagueId() >= dragon->LeagueIndex;
}

/// Cancels the finger once at the most: a second time would swallow the next tap as well.
void HabitatController::OnBuildingTouched(const BuildingTouchEvent& e) {
  if (!IsLeagueUnlocked() || HasNoDragons()) {
    Engine::Require(GetBuildingComponent()->GetMapTouchController())->ClearSelection();
    if (IsLeagueUnlocked()) Notify(Localize("HUD_HABITAT_DRAGON_NOT_DISCOVERED_KEY"));
  } else {
    const bool canCollect = _forcedCollectTooltip || OffersGold();
    // What can't be collected whole leaves the tap to the selection.
    if (!canCollect || Collect() != 0) return;
  }
  Quarrow::Touches::MultiTouchInput::CancelTouch(e.fingerId);
}

void HabitatController::OnBuildingSelected(const Quarrow::TileMap::BuildingSelectedEvent& e) {
  if (!HasNoDragons()) BuildingController::OnBuildingSelected(e);
}

// ---- buttons ----

std::string HabitatController::GetTitle() const {
  const DragonModel* dragon = BuildingUtils::GetBuildingDragons(*_buildingInstance);
  return dragon ? Localize(dragon->FriendlyName) : GetBuildingName();
}

ButtonDataList HabitatController::GetBaseButtons() {
  ButtonDataList buttons;
  for (const Ref<CreatureController>& dragon : GetDragons()) {
    if (!dragon) continue;
    const auto button = std::make_shared<DragonButtonData>();
    button->DragonInstance = dragon->GetDragon();
    button->Order = static_cast<int>(buttons.size());
    button->ClickCallback = {_listening.get(), [this, index = button->Order] { OnFeedButtonPressed(index); }};
    buttons.push_back(button);
  }
  std::ranges::move(BuildingController::GetBaseButtons(), std::back_inserter(buttons));
  return buttons;
}

std::shared_ptr<ButtonData> HabitatController::MakeCollectButton() {
  const auto button = std::make_shared<ActionButtonData>();
  button->ActionText = Localize("HUD_BUTTON_COLLECT_KEY");
  button->SpriteName = "ic-gold";
  button->SoundName = "BottomGold";
  button->Order = 9;
  button->CollectTagVisible = true;
  button->CollectAmountFunction = {this, &BuildingController::GetResourceAmount};
  button->ClickCallback = {_listening.get(), [this] { Collect(); }};
  return button;
}

void HabitatController::OnFeedButtonPressed(int index) {
  if (IsVisiting() || index >= std::ssize(GetDragons())) return;
  RaiseButtonSound("ShopCategory");
  Raise(Events::HideBuildmapView());
  MapHud& hud = *ServiceLocator::GetMapHud();
  Engine::Require(hud.GetHud())
      ->OpenGenericDetailFromSomePlace(Engine::At(GetDragons(), index)->GetDragon()->BaseModelRef, nullptr,
                                       OpenedDetailViewFrom::MAP);
  if (auto* bar = hud.GetBottomPanelController()) bar->SetCanShowTutorials(true);
}

// ---- upgrades ----

void HabitatController::OnUpgradeButtonPressed(const std::string& origin) {
  const HUDBuildMapController* hud = ServiceLocator::GetMapHud()->GetHud();
  if (hud && hud->IsChatOpen()) hud->GetScreens().Chat->CloseChat();
  const auto popup = Make<PopupUpgradeHabitatViewController>(_buildingInstance);
  popup->OnGoldUpgrade.Add(
      Later([origin](BuildingController& habitat) { habitat.OnConfirmUpgradeButtonPressed(origin); }));
  ShowPopup(popup);
  BuildingController::OnUpgradeButtonPressed(origin);
}

void HabitatController::Upgrade(const std::string& origin) {
  BuildingController::Upgrade(origin);
  if (GetBuildingPresenter() && _buildingInstance->IsUpgrading()) SetIsReadyToUpgrade(false);
}

// ---- dragons ----

void HabitatController::OnDragonAdded(CreatureController& dragon) {
  // The figures of a group share their instance, which is heard once.
  dragon.GetDragon()->LevelUp.Remove({this, &HabitatController::OnDragonLevelUp});
  dragon.GetDragon()->LevelUp.Add({this, &HabitatController::OnDragonLevelUp});
  ReloadButtons();
  // An empty home shows neither, and may have filled up meanwhile.
  UpdateTooltip();
  CalculateHabitatReadyToEvolve();
}

void HabitatController::OnDragonRemoved(CreatureController& dragon) {
  dragon.GetDragon()->LevelUp.Remove({this, &HabitatController::OnDragonLevelUp});
  ReloadButtons();
}

void HabitatController::ShowDragons() const {
  for (const Ref<CreatureController>& dragon : GetDragons())
    GetFade(*dragon->GetObject()).FadeIn(kDragonFadeSeconds);
}

void HabitatController::HideDragons() const {
  for (const Ref<CreatureController>& dragon : GetDragons())
    GetFade(*dragon->GetObject()).FadeOut(kDragonFadeSeconds);
}

// ---- tutorials ----

bool HabitatController::MatchesWithData(const AttrDic* data) const {
  if (!data) return true;
  if (data->ContainsKey("PlaceMode") && data->Get<bool>("PlaceMode") != IsPlaceEnabled()) return false;
  const int highest = data->ContainsKey("MaxDragonLevel") ? data->Get<int>("MaxDragonLevel") : 10000;
  const auto fits = [highest](const Ref<CreatureController>& dragon) {
    return dragon->GetDragon()->Level <= highest;
  };
  return std::ranges::count_if(GetDragons(), fits) >= data->Get<int>("Dragons");
}

void HabitatController::ApplyData(const AttrDic* data) {
  if (data && data->Get<bool>("ForceTooltip")) ForceTooltip();
}

// ---- the view ----

void HabitatPresenter::CollectEffect() const {
  const SceneObject& coins = *Engine::Require(ResourceManagement::BuiltInTemplates::GetParticle("fx_coins"));
  Engine::Destroy(Engine::Copy(coins, GetPositionBuilding() + Vector3::Up() * (GetSize().Y / 2), {}), 3.0);
}

void HabitatPresenter::SetupDragonFeed(CreatureController* creature) {
  if (!creature) return;
  const SceneObject* feedSpot = GetObject()->FindBelow("FeedSpot");
  const Engine::Transform& spot = feedSpot ? feedSpot->GetTransform() : GetTransform();
  _fedDragon = creature->GetObject();
  _fedDragon->SetParent(GetObject());
  _fedDragon->GetTransform().SetPosition(spot.GetPosition());
  _fedDragon->GetTransform().SetRotation(spot.GetRotation());
  _fedDragon->GetTransform().SetLocalScale(Vector3::One());
  GetFade(*_fedDragon).FadeIn(kDragonFadeSeconds);
}

void HabitatPresenter::LeaveDragonFeed() {
  if (SceneObject* dragon = std::exchange(_fedDragon, nullptr).Get())
    GetFade(*dragon).FadeOut(1, {dragon, [dragon] { Engine::Destroy(dragon); }});
}

}  // namespace KT::BuildMap::TileMap
