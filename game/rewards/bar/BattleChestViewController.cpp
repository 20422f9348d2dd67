#include "game/rewards/bar/BattleChestViewController.h"

#include "engine/scene/World.h"
#include "engine/ui/UIRoot.h"
#include "game/events/AllianceEvents.h"
#include "game/events/CardEvents.h"
#include "game/hud/HudServices.h"
#include "game/map/HomeMap.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/rewards/CollectChest.h"
#include "game/rewards/bar/BattleChestViewPresenter.h"
#include "game/rewards/bar/IAllianceChests.h"
#include "game/rewards/popup/OpenRewardViewController.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Leagues {
BattleChestViewController::BattleChestViewController() {
  SetIsPersistentInScene(true);
  Listen<Events::UpdateChestForTutorialEvent>({this, [this](const auto&) {
                                                 if (!_viewPresenter) InitViewData();
                                                 ServiceLocator::GetInstance()->CallMethodNextFrame(
                                                     {this, &BattleChestViewController::UpdateChestsState});
                                               }});
}

// ---- the view ----

void BattleChestViewController::InitViewData() {
  if (_viewPresenter) return Refresh();
  _viewPresenter = CreateView<BattleChestViewPresenter>("BuildMap/GUI/Leagues/BattleChestHUDView");
  BattleChestViewPresenter& view = *_viewPresenter;
  view.GetDragonChestButton().ButtonClicked.Add({this, &BattleChestViewController::OpenDragonChest});
  view.GetMysteryChestButton().ButtonClicked.Add({this, &BattleChestViewController::OpenMysteryChest});
  view.GetAllianceChestButton().ButtonClicked.Add(
      {this, &BattleChestViewController::OnAllianceChestButtonClicked});
  view.EmptySlotTouch.Add([] { Raise(Events::EmptySlotClickedEvent()); });

  // These listen for as long as the view is there, which holds its controller.
  if (const Service<IAllianceChests> alliance; alliance) {
    alliance->ChestChanged.Add({&view.GetAllianceChestButton(), &AllianceChestButtonViewPresenter::Refresh});
  }
  Listen<Events::FinishChestEvent>({&view, [this](const auto&) { _isOpeningAllianceChest = false; }});
  Listen<Events::LateChestEvent>({&view, [this](const auto&) { Refresh(); }});
  Listen<Events::DiscoverUnitAnimationFinishEvent>({&view, [this](const auto&) { OnOpeningEnded(); }});
  Listen<Events::CollectChestEvent>({&view, [this](const auto& event) {
                                       event.HideView ? HideView() : ActivatePresenter(event.ShowScreen);
                                     }});
  Refresh();
}

void BattleChestViewController::CleanViewData() {
  if (_viewPresenter) Engine::Destroy(_viewPresenter->GetObject());
}

void BattleChestViewController::Refresh() {
  const auto& player = *ServiceLocator::GetUserData();
  _viewPresenter->UpdateChestsVisibility(player.IsBattleTrainingFinished(), _type == Type::MainHud);
  for (const auto& button : std::exchange(_buttons, {})) {
    if (button) Engine::Destroy(button->GetObject());
  }
  for (const Chest& chest : player.GetChests().GetTreasureChests()) {
    if (chest->SlotId != player.PendingBattleChestToSee) CreateButton(chest);
  }
  if (const Chest chest = player.GetChests().GetDragonChest())
    _viewPresenter->GetDragonChestButton().SetChest(chest);
  if (const Chest chest = player.GetChests().GetMysteryChest())
    _viewPresenter->GetMysteryChestButton().SetChest(chest);
  _viewPresenter->GetAllianceChestButton().Refresh();
}

BattleChestButtonViewPresenter* BattleChestViewController::CreateButton(const Chest& chest) {
  SceneObject* slot = _viewPresenter->FindSlot(chest->SlotId);
  if (!slot) return nullptr;
  // The button covers its slot, which gets no touches meanwhile.
  auto& button = Views::GetPresenter<BattleChestButtonViewPresenter>(
      *Engine::AddChild(*slot, Views::LoadTemplate("BuildMap/GUI/Leagues/BattleChestHUDButtonView")));
  button.SetChestState(chest);
  button.ButtonClicked.Add({this, [this, chest] { OnChestClicked(Chest(chest)); }});
  _buttons.emplace_back(&button);
  return &button;
}

void BattleChestViewController::UpdateChestsState() {
  // A tutorial's copy of a button is found as well.
  for (auto* button : Engine::FindAll<BattleChestButtonViewPresenter>()) {
    if (button->GetChestInstance()) {
      button->SetChestState(button->GetChestInstance());
    } else if (!_buttons.empty() && _buttons.front()) {
      button->SetChestState(_buttons.front()->GetChestInstance());
    }
  }
}

void BattleChestViewController::ShowView() {
  BaseViewController::ShowView();
  _viewPresenter->Show();
}

void BattleChestViewController::ShowUpdated() {
  InitViewData();
  _viewPresenter->Show();
}

void BattleChestViewController::ShowUpdatedWithoutTransition() {
  InitViewData();
  _viewPresenter->ShowWithoutTransition();
}

void BattleChestViewController::ReturnToMainHud() {
  Init(Type::MainHud);
  ShowUpdatedWithoutTransition();
  ActivatePresenter(true);
}

void BattleChestViewController::HideUpdated() {
  if (_viewPresenter) _viewPresenter->Hide();
}

void BattleChestViewController::HideUpdatedWithoutTransition() {
  if (_viewPresenter) _viewPresenter->HideWithoutTransition();
}

void BattleChestViewController::ActivatePresenter(bool activate) {
  if (_viewPresenter) _viewPresenter->GetObject()->SetIsActive(activate);
}

BaseViewPresenter* BattleChestViewController::GetPresenter() const {
  return _viewPresenter.Get();
}

SceneObject* BattleChestViewController::GetViewElement(UIElementType type,
                                                       const Quarrow::Attributes::AttrDic*) {
  return type == UIElementType::BattleChest ? GetViewElementChest() : nullptr;
}

SceneObject* BattleChestViewController::GetViewElementChest() const {
  return _buttons.empty() || !_buttons.front() ? nullptr : _buttons.front()->GetObject();
}

// ---- prizes ----

bool BattleChestViewController::BringInNewChest(const ChestArrival& arrival) {
  auto& player = *ServiceLocator::GetUserData();
  const auto chests = player.GetChests().GetTreasureChests();
  const auto won = std::ranges::find(chests, std::exchange(player.PendingBattleChestToSee, 0),
                                     [](const Chest& chest) { return chest->SlotId; });
  auto* button = won == chests.end() || !_viewPresenter ? nullptr : CreateButton(*won);
  if (button) button->InitNewChestAnimation(arrival);
  return button != nullptr;
}

void BattleChestViewController::PlayAnimationDragonChest(const FlagFlight& flight) {
  if (_viewPresenter) _viewPresenter->GetDragonChestButton().PlayChestAnimation(flight);
}

// ---- taps ----

ChestUtils::OpenedFrom BattleChestViewController::GetOrigin() const {
  return _type == Type::MainHud ? ChestUtils::OpenedFrom::BUILDMAP : ChestUtils::OpenedFrom::LEAGUE_SCREEN;
}

void BattleChestViewController::OnChestClicked(const Chest& chest) {
  const std::int64_t seconds = chest->GetSecondsUntilUnlockChest();
  if (seconds >= 0 && IsFreeToOpen(seconds)) {
    // The state that is saved with the rewards must not have the chest any more.
    std::erase(ServiceLocator::GetUserData()->GetChests(), chest);
    Open(chest, seconds > 0 ? 1 : 0);
    return Raise(Events::OpenChest());
  }
  const auto popup = Make<OpenRewardViewController>(chest, GetOrigin(), false);
  popup->GoToShop = [] {
    constexpr auto kSource = Events::ShopOpenedEvent::OpenSource::MissingGems;
    Raise(Events::ShopOpenedEvent(kSource));
    HomeMap::OpenGemsShop(kSource);
  };
  popup->OpenChestButtonEventHandler = {this, &BattleChestViewController::OnOpeningStarted};
  popup->UnlockChestButtonEventHandler = {this, &BattleChestViewController::UpdateChestsState};
  popup->CloseChestButtonEventHandler = {this, &BattleChestViewController::OnOpeningEnded};
  popup->ShowView();
}

void BattleChestViewController::OpenDragonChest() {
  auto& player = *ServiceLocator::GetUserData();
  const Chest chest = player.GetChests().GetDragonChest();
  if (!chest) return;
  if (chest->GetSecondsUntilUnlockChest() > 0) return Notify(Localize("HUD_DRAGON_CHEST_COOLDOWN_KEY"));
  if (chest->GetRemainingDragonPoints() > 0) {
    Notify(Localize("HUD_DRAGON_CHEST_MISSING_FLAGS_KEY", chest->GetRemainingDragonPoints()));
    return Raise(Events::EmptySlotClickedEvent());
  }
  ChestUtils::OpenDragonChest(chest, player);
  Open(chest, 0);
}

void BattleChestViewController::OpenMysteryChest() {
  auto& player = *ServiceLocator::GetUserData();
  const Chest chest = player.GetChests().GetMysteryChest();
  if (!chest) return;
  if (chest->GetSecondsUntilUnlockChest() > 0) return Notify(Localize("HUD_MISTERY_CHEST_COOLDOWN_KEY"));
  ChestUtils::OpenMysteryChest(chest, player);
  Open(chest, 0);
}

void BattleChestViewController::Open(const Chest& chest, int withGems) {
  ChestUtils::OpenChest(chest, GetOrigin(), withGems, {this, &BattleChestViewController::OnOpeningEnded});
  OnOpeningStarted();
}

void BattleChestViewController::OnOpeningStarted() {
  if (_viewPresenter) Refresh();
  RaiseCollectChest(ChestScreens::StepAside);
}

void BattleChestViewController::OnOpeningEnded() {
  RaiseCollectChest(ChestScreens::ComeBack);
  UpdateChestsState();
}

void BattleChestViewController::OnAllianceChestButtonClicked() {
  if (_isOpeningAllianceChest) return Notify(Localize("HUD_ALLIANCE_CHEST_OPENING_KEY"));
  if (!HUD::CheckAlliancesUnlocked()) return;
  if (HomeMap::IsAllianceTutorialDue()) {
    if (_type == Type::MainHud) return HomeMap::StartAllianceTutorial();
    return RaiseCollectChest(ChestScreens::Close);
  }
  if (const Service<HUD::IHudSocial> social; !social || !social->CanOpenAlliance()) {
    return Notify(Localize("ALLIANCE_NOTIFICATION_WAIT_UNTIL_WEBSOCKET_READY"));
  }
  if (const Service<IAllianceChests> alliance; alliance && alliance->CountChestsToOpen() > 0)
    return OpenAllianceGift();

  Events::OpenAlliancesEvent open;
  if (_type == Type::LeagueNReaguards) open.OnCloseCallback = [] { HomeMap::OpenLeagues(); };
  RaiseCollectChest(ChestScreens::Destroy);
  Raise(open);
}

bool BattleChestViewController::IsInFront() const {
  // On the map, a selected building's buttons may stand in the chests' place.
  if (_type == Type::MainHud) return HomeMap::IsFree();
  return _viewPresenter && _viewPresenter->IsShown() && _viewPresenter->GetObject()->IsActiveInHierarchy() &&
         !HomeMap::IsPopupOpen();
}

void BattleChestViewController::OpenAllianceGift() {
  const Service<IAllianceChests> alliance;
  const auto gift = alliance->GetLastAllianceChestToOpen();
  const auto* model = gift ? ServiceLocator::GetGameData()->GetChests().FindByNameId(gift->Type) : nullptr;
  if (!model) return;
  const auto chest = Make<Model::User::Chests::ChestInstance>(model);
  chest->Id = gift->Id;

  _isOpeningAllianceChest = true;
  Model::User::UserData& player = *ServiceLocator::GetUserData();
  const auto open = [self = Ref(this), &player, chest, parameters = gift->Parameters](bool isClaimed) {
    const bool isSeen = isClaimed && self && self->IsInFront();
    if (self) self->_isOpeningAllianceChest = isSeen;
    if (!isSeen) {
      // The player has gone on to something else, and gets the contents without seeing them.
      if (isClaimed) {
        ChestUtils::BookAllianceChest(player, chest, *parameters);
      } else if (self && self->IsInFront()) {
        Notify(Localize("CHAT_ERROR_CONEXION_KEY"));
      }
      return;
    }
    ChestUtils::OpenAllianceChest(chest, self->GetOrigin(), parameters,
                                  {self.Get(), &BattleChestViewController::OnOpeningEnded});
    self->OnOpeningStarted();
  };
  alliance->ClaimGift(gift->Id, {&player, open});
}

}  // namespace KT::BuildMap::UI::Leagues
