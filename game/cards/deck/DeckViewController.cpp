#include "game/cards/deck/DeckViewController.h"

#include "engine/ui/TapSeries.h"
#include "game/cards/deck/DeckSelection.h"
#include "game/events/TutorialEvents.h"
#include "game/hud/HudServices.h"
#include "game/hud/MapHud.h"
#include "game/leagues/matchmaking/OpponentSearch.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/question/TestDeckDialogViewController.h"
#include "game/ui/root/GUIController.h"
#include "game/ui/tooltips/TooltipRequests.h"
#include "game/utils/Paths.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Controllers {

// ---- opening and closing ----

void DeckViewController::ShowView(SharedCards unitsDiscovered) {
  _cardDiscovered = std::move(unitsDiscovered);
  ShowView();
}

void DeckViewController::ShowDeckWithCloseCallback(Callback<void()> onCloseCallback) {
  _onCloseCallback = std::move(onCloseCallback);
  ShowView();
}

void DeckViewController::ShowView() {
  if (_viewPresenter && _viewPresenter->IsShown()) return;
  _backAction.Take({this, &DeckViewController::OnBackButton});
  CardListScreen::ShowView();
  _map.Cover(true);
  _viewPresenter->SetIsAnimated(false);
  _viewPresenter->AddCardToDiscover(_cardDiscoveredModel);
  _viewPresenter->ShowDeck(std::exchange(_cardDiscovered, {}), {this, [this] { _map.SwitchCameraOff(); }});
  _viewPresenter->SetIsScrollLocked(HUD::IsTutorialRunning() ||
                                    !ServiceLocator::GetUserData()->IsMainTutorialCompleted());
}

void DeckViewController::InitViewData() {
  Engine::Destroy(GetViewObject());
  _viewPresenter = CreateView<DeckViewPresenter>(Paths::Combine(Paths::BuildMap::Gui::Deck, "KTDeckView"));
  CardListScreen::InitViewData();
}

void DeckViewController::RegisterListeners(Watched& guard) {
  CardListScreen::RegisterListeners(guard);
  _viewPresenter->BackButtonTouch.Add({&guard, [this] { OnBackButton(); }});
  _viewPresenter->TrainingCampTouch.Add({&guard, [this] { OnTrainingCampTouch(); }});
  _viewPresenter->FilterTouch.Add({&guard, [this] { OnFilterTouch(); }});
  Listen<Events::CardInfoTouch>({&guard, [this](const auto& e) { OnCardInfoTouch(e); }});
  Listen<Events::CardSelected>({&guard, [this](const auto& e) { OnCollectionCardTouch(e); }});
  const Ref selection(&_viewPresenter->GetSelection());
  Listen<Events::CardDragStart>({&guard, [selection](const auto& e) { selection->OnDragStart(e); }});
  Listen<Events::CardDragOverContainer>(
      {&guard, [selection](const auto& e) { selection->OnDragOverContainer(e); }});
  Listen<Events::CardDragEnd>({&guard, [selection](const auto& e) { selection->OnDragDropRelease(e); }});
  const auto onTutorialFinished = [this](const auto&) {
    _viewPresenter->SetIsScrollLocked(false);
    ServiceLocator::GetMapHud()->HideXP(TypeTransition::DIRECT_MOVE);
  };
  Listen<Events::MainTutorialFinishedEvent>({&guard, onTutorialFinished});
}

void DeckViewController::OnBackButton() {
  if (IsRevealingCards()) return;
  _backAction.Release();
  if (_onCloseCallback) {
    // The cross of the leagues comes up below the finger, and the next tap is for it.
    Engine::TapSeries::Get().End();
    _viewPresenter->SetCollidersActive(false);
    return HideView();
  }
  MapCover::SetCanShowTutorials(true);
  Raise(Events::CloseScreenEvent(true));
  HideView();
  MapCover::ShowHUD();
  MapCover::ReleaseInput();
  Raise(Events::ShowBuildmapView());
}

void DeckViewController::HideView() {
  if (IsRevealingCards()) return;
  CardListScreen::HideView();
  CloseDetail();
  CloseTooltip();
  _backAction.Release();
  _map.RestoreCamera();
  MapCover::SelectMapCamera();
  if (!_viewPresenter || !_viewPresenter->IsShown()) return;
  _viewPresenter->SetIsAnimated(true);
  _viewPresenter->SetIsScaleAnimated(false);
  _viewPresenter->Hide({this, [this] { Engine::Destroy(GetViewObject()); }});
  RaiseButtonSound("Exit");
  Raise(Events::BackButtonClicked());
  std::exchange(_onCloseCallback, {})();
}

/// New cards are about to be shown on the map, and nobody else may open over them.
void DeckViewController::OnViewDestroyRequested() {
  _onCloseCallback = {};
  HideView();
}

// ---- cards ----

void DeckViewController::UnRegisterDragonSummoned() {
  _cardDiscoveredModel = nullptr;
  _cardDiscovered.clear();
}

void DeckViewController::ClearCardOnUse() {
  if (_viewPresenter) _viewPresenter->GetSelection().DeSelectCard();
}

void DeckViewController::OnCollectionCardTouch(const Events::CardSelected& e) {
  UnitCardViewPresenter* widget = e.UnitCardViewPresenter.Get();
  if (!widget) return;
  const SharedCard card = widget->GetUnitCardData();
  if (card->UnitModel && !card->UnitInstance) return GoToDetail(*card);
  _viewPresenter->GetSelection().OnCardTouch(*widget);
}

void DeckViewController::OnCardInfoTouch(const Events::CardInfoTouch& e) {
  RaiseSound("Button_Bottom");
  GoToDetail(*Engine::Require(e.UnitCardData));
}

void DeckViewController::OnFilterTouch() {
  Model::User::UserData& player = *ServiceLocator::GetUserData();
  player.SetDeckFilter((player.GetDeckFilter() + 1) % static_cast<int>(DeckSortType::Count));
  _viewPresenter->RefreshView();
}

SceneObject* DeckViewController::GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic*) {
  if (!_viewPresenter) return nullptr;
  switch (type) {
    case UIElementType::BackButton:
      return _viewPresenter->GetBackButton();
    case UIElementType::DeckDragon0:
      return _viewPresenter->GetDragonCard(0);
    case UIElementType::DeckSlotEmpty:
      return _viewPresenter->GetFirstFreeSlot();
    default:
      return nullptr;
  }
}

// ---- the training camp ----

void DeckViewController::OnTrainingCampTouch() {
  RaiseSound("Button_Bottom");
  const auto player = ServiceLocator::GetUserData();
  if (!player->IsMainTutorialCompleted()) return;
  Make<TestDeckDialogViewController>()
      ->Init(Localize(Keys::HUD_TRAINING_CAMP_TITLE_KEY), Localize(Keys::HUD_TRAINING_CAMP_DESCRIPTION_KEY),
             player->UseTournamentLevelCards, Localize(Keys::HUD_BUTTON_OK_KEY),
             Localize(Keys::HUD_BUTTON_CANCEL_KEY))
      .OnTournamentCardsToggleCallback(
          {this, [player](bool isOn) { player->UseTournamentLevelCards = isOn; }})
      .OnOkButtonClicked({this, &DeckViewController::StartTrainingBattle})
      .OnCancelButtonClicked({this, [] { RaiseSound("Button_Exit"); }})
      .ShowView();
}

void DeckViewController::StartTrainingBattle() {
  if (!_search) {
    _search = Make<Leagues::OpponentSearch>();
    // Where no opponent can be had, the editor stays and keeps the back key.
    _search->Leaving.Add({this, [this] {
                            _backAction.Release();
                            Raise(Events::CloseScreenEvent(true));
                            CleanViewData();
                          }});
  }
  _search->StartTrainingCamp();
}

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Controllers
