#include "game/cards/deck/DeckViewPresenter.h"

#include "game/cards/deck/DeckRules.h"
#include "game/cards/deck/DeckSelection.h"
#include "game/events/Dispatch.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"
#include "game/ui/tooltips/TooltipRequests.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<DeckViewPresenter>("KT.BuildMap.UI.Vuzazozuzar.Presenters.DeckViewPresenter");
});

constexpr int kDeckColumnsInSquare = 3;
constexpr int kDeckColumnsInPanoramic = 4;

int GetColumnsForGrid() {
  return ServiceLocator::GetGUIController()->IsAspectRatioBaseTablet() ? kDeckColumnsInSquare
                                                                       : kDeckColumnsInPanoramic;
}

std::vector<Ref<UnitCardViewPresenter>> CreateSlotWidgets(const SceneObject& slots) {
  std::vector<Ref<UnitCardViewPresenter>> widgets;
  for (SceneObject* slot : slots.GetChildren()) widgets.emplace_back(&UnitCardViewPresenter::Create(*slot));
  return widgets;
}

}  // namespace

void DeckViewPresenter::ShowDeck(SharedCards cardDiscovered, Callback<void()> callback) {
  _cardDiscovered = std::move(cardDiscovered);
  for (const SharedCard& card : _cardDiscovered) _hiddenModels.push_back(card->UnitModel);
  _deckDefenses = CreateSlotWidgets(*_defensesSlots.Get());
  _deckCards = CreateSlotWidgets(*_cardsSlots.Get());
  GetSelection().Init();
  _wrapGrid->OnInitializeItem = {this, &DeckViewPresenter::OnInitializeCard};
  _wrapGrid->OnScreenResized = {this, [this] {
                                  _isScreenNew = true;
                                  GetSelection().MoveSelectedCellToBeShown();
                                }};
  FillGrid();
  ShowAverageCost();
  Run(AnnounceReload());
  Show(std::move(callback));
}

void DeckViewPresenter::FillGrid() {
  CardGrid::CreateWidgets(GetWrapGrid(), GetColumnsForGrid(), kCardScale.X);
  _needForceRefresh = true;
  RefreshView();
}

void DeckViewPresenter::OnFrame() {
  // A lesson may wait for the slot of the chosen card.
  if (!GetSelection().HasCard() && std::exchange(_isScreenNew, false)) FillGrid();
}

Routine DeckViewPresenter::AnnounceReload() {
  do {
    co_yield NextFrame{};
  } while (_wrapGrid->IsFilling());
  Raise(Events::ReloadVuzazozuzar());
}

DeckSelection& DeckViewPresenter::GetSelection() const {
  return *Engine::Require(Get<DeckSelection>());
}

// ---- slots and grid ----

void DeckViewPresenter::RefreshView() {
  const auto& player = *ServiceLocator::GetUserData();
  ChangeFilterButton(static_cast<DeckSortType>(player.GetDeckFilter()));
  GetSelection().DeSelectCard();
  _unitList = DeckRules::GetCollectionOfCards(player, _cardDiscovered, GetColumnsForGrid());
  ShowElements();
}

void DeckViewPresenter::ShowElements() {
  _labelDiscoveredCards->SetText(Localize(Keys::HUD_DECK_CARDS_DISCOVERED_KEY,
                                          ServiceLocator::GetUserData()->GetTotalNumerOfUnitsDiscovered()));
  SetCurrentDeck();
  const int count = static_cast<int>(_unitList.size());
  if (std::exchange(_needForceRefresh, false)) {
    // A card that is about to be revealed has its widget at once, and a grid that is seen doesn't blink.
    const bool isInTurn =
        !IsRevealingCards() && !_unitDiscoveredModel && CardGrid::GetWidgets(GetWrapGrid()).empty();
    _wrapGrid->ShowInTurn(count, 0, isInTurn ? _wrapGrid->GetVisibleColumnCount() : count);
  } else {
    _wrapGrid->Initialize(count);
    _wrapGrid->ForceUpdate(count);
  }
  UpdateScrolling();
}

void DeckViewPresenter::SetCurrentDeck() {
  for (const DeckSlotType type : {DeckSlotType::Defense, DeckSlotType::Card}) {
    int index = 0;
    for (const auto& widget : GetSlotWidgets(type)) {
      widget->Setup(DeckRules::GetSlotCard(*ServiceLocator::GetUserData(), type, index), ShowType::Deck, true,
                    index, type);
      if (!GetSelection().StandsInFor(*widget.Get())) widget->ShowWithoutTransition();
      index++;
    }
  }
}

void DeckViewPresenter::OnInitializeCard(SceneObject& elementGO, int index) {
  auto& widget = *Engine::Require(elementGO.Get<UnitCardViewPresenter>());
  const SharedCard& card = Engine::At(_unitList, index);
  // The wheel or a second finger may scroll the grid away below a chosen card.
  if (GetSelection().StandsInFor(widget) && widget.GetUnitModel() != card->UnitModel) GetSelection().Reset();
  widget.Setup(card, ShowType::Deck, true);
  widget.ShowNewBadge(true);
  // A finger that moves up or down scrolls the grid.
  card->UnitInstance ? widget.InitializeDragAndDrop(Engine::DragRestriction::Horizontal, true)
                     : widget.EnableDragAndDrop(false);

  const bool isSummoned = card->UnitModel && card->UnitModel == _unitDiscoveredModel;
  if (isSummoned) _unitDiscoveredPresenter = &widget;
  const bool isUnrevealed = !isSummoned && std::ranges::count(_hiddenModels, card->UnitModel) > 0;
  isUnrevealed || GetSelection().StandsInFor(widget) ? widget.HideWithoutTransition()
                                                     : widget.ShowWithoutTransition();
}

void DeckViewPresenter::ReplaceEntry(int index, SharedCard card) {
  card->IndexInList = index;
  if (index >= 0 && index < std::ssize(_unitList))
    _unitList[static_cast<std::size_t>(index)] = std::move(card);
}

void DeckViewPresenter::UpdateCardsInfo() {
  // A card that is being dragged stays as it is.
  if (GetSelection().IsBusy()) return;
  const auto countMissing = [this] {
    return std::ranges::count_if(
        _unitList, [](const SharedCard& card) { return card->UnitModel && !card->UnitInstance; });
  };
  const auto missing = countMissing();
  CardGrid::ReadPlayersCards(_unitList);
  // A card that was bought meanwhile moves to the player's own.
  if (countMissing() != missing) return RefreshView();
  ShowElements();
  GetSelection().UpdateFloatingCard();
}

void DeckViewPresenter::ShowAverageCost() {
  _averageDeckCostLabel->SetText(LocalizeDecimals(
      Quarrow::Utils::Format("{0:N1}", ServiceLocator::GetUserData()->GetAverageCostDeck())));
}

void DeckViewPresenter::ChangeFilterButton(DeckSortType sort) {
  static constexpr const char* kKeys[] = {
      Keys::HUD_DECK_FILTER_BY_RARITY_KEY, Keys::HUD_DECK_FILTER_BY_COST_KEY,
      Keys::HUD_DECK_FILTER_BY_DEFENSE_KEY, Keys::HUD_DECK_FILTER_BY_SPELL_KEY};
  if (const auto index = static_cast<std::size_t>(sort); index < std::size(kKeys))
    _buttonFilterLabel->SetText(Localize(kKeys[index]));
}

SceneObject* DeckViewPresenter::GetFirstFreeSlot() const {
  for (const auto& widget : _deckCards) {
    if (widget->GetTypeCard() == TypeCard::EmptyCard) return widget->GetObject();
  }
  return nullptr;
}

// ---- touches ----

void DeckViewPresenter::SetIgnoreInput(bool ignores) {
  _ignoreInput = ignores;
  UpdateScrolling();
}

void DeckViewPresenter::SetIsScrollLocked(bool isLocked) {
  _isScrollLocked = isLocked;
  UpdateScrolling();
}

void DeckViewPresenter::UpdateScrolling() {
  _wrapGrid->GetScrollView().SetIsEnabled(!_ignoreInput && !_isScrollLocked &&
                                          CardGrid::NeedsScrolling(GetWrapGrid(), _unitList));
}

void DeckViewPresenter::OnBackButtonTouch() {
  if (!_ignoreInput) BackButtonTouch();
}

void DeckViewPresenter::OnTrainingCampTouch() {
  if (!_ignoreInput) TrainingCampTouch();
}

void DeckViewPresenter::OnFilterTouch() {
  if (_ignoreInput || GetSelection().IsBusy()) return;
  _needForceRefresh = true;
  FilterTouch();
}

void DeckViewPresenter::OnInfoButtonTouch() {
  ShowTooltipBasic request;
  request.Text = Localize(Keys::HUD_DECK_DEFENSES_TOOLTIP_KEY);
  request.SpikeDisplacement = {-104, 0, 0};
  request.ParentTransform = _infoButtonObj;
  Raise(request);
}

// ---- revealing new cards ----

SceneObject* DeckViewPresenter::ShowDiscoveredCard(const UnitCardData& unitcardData) {
  if (std::erase(_hiddenModels, unitcardData.UnitModel) == 0) return nullptr;
  UnitCardViewPresenter* widget = CardGrid::FindWidget(GetWrapGrid(), unitcardData.UnitModel);
  if (!widget) return nullptr;
  widget->Show();
  return widget->GetObject();
}

void DeckViewPresenter::CleanDiscoveredCards() {
  _cardDiscovered.clear();
  for (const UnitBaseModel* model : std::exchange(_hiddenModels, {})) {
    if (auto* widget = CardGrid::FindWidget(GetWrapGrid(), model)) widget->ShowWithoutTransition();
  }
}

void DeckViewPresenter::RefreshCardSummon() {
  _unitDiscoveredModel = nullptr;
  if (const Ref widget = std::exchange(_unitDiscoveredPresenter, nullptr)) {
    widget->ShowWithoutTransition();
    widget->ShowNewBadge(true);
  }
}

void DeckViewPresenter::ScrollToUnlockCard(const UnitBaseModel* unitBaseModel, Callback<void()> callback,
                                           float scrollTime) {
  if (const auto index = CardGrid::FindIndex(_unitList, unitBaseModel))
    _wrapGrid->ScrollToElement(*index, {.MaxTime = scrollTime, .Arrived = std::move(callback)});
}

Vector3 DeckViewPresenter::GetPositionUnlockedCard(const UnitBaseModel* model) const {
  const UnitCardViewPresenter* widget = CardGrid::FindWidget(GetWrapGrid(), model);
  return widget ? widget->GetTransform().GetPosition() : Vector3();
}

SceneObject* DeckViewPresenter::CopyCard(const UnitBaseModel* model) {
  const auto index = CardGrid::FindIndex(_unitList, model);
  if (!index) return nullptr;
  auto& copy =
      UnitCardViewPresenter::Create(*GetObject(), Engine::At(_unitList, *index), ShowType::Deck, true);
  copy.GetTransform().SetLocalScale(kCardScale);
  copy.ShowNewBadge(true);
  return copy.GetObject();
}

void DeckViewPresenter::DisableDrag() {
  GetSelection().Reset();
}

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Presenters
