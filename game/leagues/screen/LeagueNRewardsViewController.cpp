#include "game/leagues/screen/LeagueNRewardsViewController.h"

#include "game/events/AllianceEvents.h"
#include "game/events/BattleEvents.h"
#include "game/events/CardEvents.h"
#include "game/events/ChestEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/events/ShopEvents.h"
#include "game/hud/MapCover.h"
#include "game/leagues/matchmaking/LeagueUtils.h"
#include "game/leagues/matchmaking/OpponentSearch.h"
#include "game/leagues/screen/LeagueLadder.h"
#include "game/leagues/screen/LeagueNRewardsViewPresenter.h"
#include "game/map/HomeMap.h"
#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/player/progress/DonationsModel.h"
#include "game/rewards/bar/BattleChestViewController.h"
#include "game/services/Breadcrumbs.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Leagues {

using Model::Game::Resource;

// ---- opening and closing ----

void LeagueNRewardsViewController::ShowView() {
  auto& player = *ServiceLocator::GetUserData();
  const LeagueModel* focus = !player.IsMainTutorialCompleted()
                                 ? player.GetGameDataRef().GetLeagues().GetTrainingLeagueModel()
                             : IsLeagueAnimationPending() ? player.GetLastLeagueSeen()
                                                          : player.GetCurrentLeague();
  using From = Model::User::UserData::ComingFromScene;
  // The loading screen goes in this frame, and gives way to the whole ladder.
  const bool followsLoading = std::exchange(player.ComingFromBattle, From::None) != From::None;
  _keepsHudHidden = false;

  BaseViewController::ShowView();
  _viewPresenter->Fill();
  _viewPresenter->GetLadder().Show(*Engine::Require(focus), !followsLoading);
  _viewPresenter->Show();
  _backKey.Take({this, &LeagueNRewardsViewController::OnBackButtonClicked});
  LeaveBreadcrumb("LeagueNRewards " + std::to_string(player.GetLevel()));

  CoverMap();
  PerformAnimations();
}

void LeagueNRewardsViewController::CoverMap() {
  MapCover::CoverForLeagues();
  _chestBar->Init(BattleChestViewController::Type::LeagueNReaguards);
  _chestBar->ShowUpdatedWithoutTransition();
}

void LeagueNRewardsViewController::InitViewData() {
  CleanViewData();
  ServiceLocator::GetUserData()->SendPlayerBattleData();
  _viewPresenter = CreateView<LeagueNRewardsViewPresenter>("BuildMap/GUI/Leagues/LeagueNRewardsView");
  _viewPresenter->BackButtonClicked.Add({this, &LeagueNRewardsViewController::OnBackButtonClicked});
  _viewPresenter->GemsButtonClicked.Add({this, &LeagueNRewardsViewController::OnGemsButtonClicked});
  _viewPresenter->BattleButtonTouch.Add({this, &LeagueNRewardsViewController::OnBattleButtonTouch});
  _viewPresenter->EditDeckButtonTouch.Add({this, &LeagueNRewardsViewController::OnEditDeckButtonClicked});
  _viewPresenter->OnLeaderboardsButtonClickedEvent.Add([] {
    Raise(Events::HUDIconClickedEvent("leaderboards"));
    HomeMap::OpenLeaderboards();
  });
  _viewPresenter->GetLadder().Settled.Add({this, &LeagueNRewardsViewController::OnLadderSettled});
  _viewPresenter->GetLadder().Unlocked.Add({this, &LeagueNRewardsViewController::OnLeagueUnlocked});
  ListenToPlayer();
  StartListening();
}

void LeagueNRewardsViewController::ListenToPlayer() {
  _listening = std::make_unique<Watched>();
  Watched* guard = _listening.get();
  Listen<Events::ResourceUpdateEvent>({guard, [this](const auto&) { UpdateResources(); }});
  // The profile that opponents meet was sent when this screen opened.
  Listen<Events::LevelUpCardEvent>(
      {guard, [](const auto&) { ServiceLocator::GetUserData()->SendPlayerBattleData(); }});
  Listen<Events::CardDiscoveredEvent>(
      {guard, [this](const auto&) { _viewPresenter->GetLadder().UpdateCards(); }});
  Listen<Events::LeagueInfoChangedEvent>({guard, [this](const auto&) { _viewPresenter->ShowTrophies(); }});
  if (const Service<Model::User::DonationsModel> donations; donations)
    donations->EventMaxMana.Add({guard, [this] { _viewPresenter->ShowBonusMana(); }});
  Listen<Events::NextLeagueButtonEvent>({guard, [this](const auto&) { OnNextLeagueButtonEvent(); }});
  Listen<Events::CloseShopEvent>(
      {guard, [this](const auto&) { _viewPresenter->ActivateBackgroundCollider(true); }});
  Listen<Events::CollectChestEvent>({guard, [this](const auto& event) { OnCollectChest(event); }});
  // An alliance can be opened from the leaderboards, and brings the map's HUD back as it closes.
  Listen<Events::OnAllianceClosed>({guard, [this](const auto&) { CoverMap(); }});
  Listen<Events::LateChestEvent>({guard, [this](const auto&) { _viewPresenter->ShowChestRoom(); }});
}

void LeagueNRewardsViewController::RegisterListeners(Watched& guard) {
  const auto setDepth = [this](const auto& event) { _viewPresenter->SetResourceBarDepth(event.Depth); };
  const auto setLayer = [this](const auto& event) { _viewPresenter->SetResourceBarLayer(event.Layer); };
  Listen<Events::CardSelected>({&guard, [this](const auto& event) { OnCollectionCardTouch(event); }});
  Listen<Events::LeagueSelected>(
      {&guard, [this](const auto& event) { _viewPresenter->GetLadder().Select(*event.League); }});
  Listen<Events::ChangeDepthResourceBarEvent>({&guard, setDepth});
  Listen<Events::ChangeLayerResourceBarEvent>({&guard, setLayer});
  Listen<Events::RestoreDepthResourceBarEvent>({&guard, setDepth});
  Listen<Events::RestoreLayerResourceBarEvent>({&guard, setLayer});
}

void LeagueNRewardsViewController::HideView() {
  if (!_keepsHudHidden) MapCover::SetCanShowTutorials(true);
  BaseViewController::HideView();
  _chestBar->HideUpdatedWithoutTransition();
  MapCover::ReturnFromLeagues(!_keepsHudHidden);
}

void LeagueNRewardsViewController::CleanViewData() {
  LeagueUtils::CancelTimeout();
  _backKey.Release();
  _listening.reset();
  DetailOpener::CleanViewData();
  if (_viewPresenter) Engine::Destroy(_viewPresenter->GetObject());
}

void LeagueNRewardsViewController::Leave() {
  _keepsHudHidden = true;
  HideView();
}

SceneObject* LeagueNRewardsViewController::GetViewObject() const {
  return _viewPresenter ? _viewPresenter->GetObject() : nullptr;
}

void LeagueNRewardsViewController::UpdateCards() {
  _viewPresenter->GetLadder().UpdateCards();
  _viewPresenter->ShowNewUpgradeBadges();
}

void LeagueNRewardsViewController::SetIsInSight(bool isInSight) {
  _chestBar->ActivatePresenter(isInSight);
  if (_viewPresenter) _viewPresenter->GetObject()->SetIsActive(isInSight);
}

SceneObject* LeagueNRewardsViewController::GetViewElement(UIElementType type,
                                                          const Quarrow::Attributes::AttrDic*) {
  if (!_viewPresenter) return nullptr;
  if (type == UIElementType::BattleChest) return _chestBar->GetViewElementChest();
  if (type == UIElementType::BackButton) return _viewPresenter->GetBackButton();
  return type == UIElementType::BattleButton ? _viewPresenter->GetBattleButton() : nullptr;
}

// ---- buttons and events ----

void LeagueNRewardsViewController::OnBackButtonClicked() {
  FinishAnimation();
  RaiseButtonSound("Exit");
  Raise(Events::BackButtonClicked());
  HideView();
  Raise(Events::ShowBuildmapView());
  BackAction();
}

void LeagueNRewardsViewController::OnBattleButtonTouch() {
  if (!OpponentSearch::IsConnected() && ServiceLocator::GetUserData()->IsMainTutorialCompleted()) {
    return OpponentSearch::NotifyNotConnected();
  }
  FinishAnimation();
  Raise(Events::HUDIconClickedEvent("quests"));
  Raise(Events::LockBackButton());
  Raise(Events::PressedMatchmakingButton());
  _viewPresenter->SetBattleText(Localize("HUD_BUTTON_FIND_OPPONENT_KEY"));
  if (!_search) {
    _search = Make<OpponentSearch>();
    _search->Leaving.Add({this, &LeagueNRewardsViewController::Leave});
    _search->Returning.Add({this, &LeagueNRewardsViewController::ShowView});
  }
  _search->Start();
}

void LeagueNRewardsViewController::OnEditDeckButtonClicked() {
  FinishAnimation();
  Leave();
  Events::OpenDeckEvent open;
  open.OnCloseCallback = {this, &LeagueNRewardsViewController::ShowView};
  Raise(open);
}

void LeagueNRewardsViewController::OnGemsButtonClicked() {
  constexpr auto kSource = Events::ShopOpenedEvent::OpenSource::PlusGems;
  Raise(Events::ShopOpenedEvent(kSource));
  HomeMap::OpenGemsShop(kSource);
  _viewPresenter->ActivateBackgroundCollider(false);
}

void LeagueNRewardsViewController::OnCollectionCardTouch(const Events::CardSelected& event) {
  if (!event.UnitCardViewPresenter || _viewPresenter->GetLadder().IsMoving()) return;
  RaiseSound("Button_Bottom");
  if (!ServiceLocator::GetUserData()->IsMainTutorialCompleted()) return;
  // The prizes that are still on their way end with the view.
  FinishAnimation();
  UpdateResources();
  _chestBar->ShowUpdatedWithoutTransition();
  HomeMap::OpenCardDetail(event, *this);
}

void LeagueNRewardsViewController::UpdateResources() {
  const auto& player = *ServiceLocator::GetUserData();
  _viewPresenter->SetGems(player.GetCity().GetCurrentCapacityForResource(Resource::Type::GEMS));
  _viewPresenter->SetHammers(player.GetCity().GetCurrentCapacityForResource(Resource::Type::HAMMER));
}

void LeagueNRewardsViewController::OnCollectChest(const Events::CollectChestEvent& event) {
  if (event.HideView) {
    FinishAnimation();
    return HideView();
  }
  SetIsInSight(event.ShowScreen && (!HasDetail() || event.DestroyView));
  LeaveViewStack();
  if (event.ShowScreen) {
    EnterViewStack();
    CoverMap();
    _viewPresenter->ShowNewUpgradeBadges();
    _viewPresenter->ShowChestRoom();
    UpdateResources();
    // The lesson that begins as a chest's cards close waits for this screen.
    Raise(Events::OnLeagueViewShown());
  } else {
    FinishAnimation();
    _chestBar->ShowUpdatedWithoutTransition();
  }
  if (event.DestroyView) CleanViewData();
}

}  // namespace KT::BuildMap::UI::Leagues
