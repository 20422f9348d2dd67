/*
 * Helpers for a grid that shows a long list of cards with a limited number of widgets.
 * `CreateWidgets` stocks the grid, the lookups lead from a card's model to its widget or its place
 * in the list, and the rest number the entries or refresh them from the player's data. Models are
 * compared by address, so callers must pass the very objects that the entries point to.
 */
#include "game/cards/CardGrid.h"

#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"

namespace KT::CardGrid {

void CreateWidgets(UIWrapGrid& grid, int columns, float scale) {
  grid.GetPanel().UpdateAnchors();
  // With 6 columns in a view 1000 wide, floor(166.67) - 4 gives cells of 162.
  const float cellWidth = std::floor(grid.GetPanel().GetViewSize().X / static_cast<float>(columns)) - 4;
  grid.GetGrid().SetCell(cellWidth, grid.GetGrid().GetCellHeight());
  grid.SetMaxPerLine(columns);
  // One line more than is visible: 20 visible elements in 6 columns need 26 widgets, which the
  // loop rounds up to 30.
  const int needed = grid.CalculateVisibleElements() + columns;
  // Whole lines, since they wrap by lines.
  while (grid.GetObject()->GetChildCount() < needed || grid.GetObject()->GetChildCount() % columns != 0) {
    UnitCardViewPresenter& card = UnitCardViewPresenter::Create(*grid.GetObject());
    card.SetOriginalGameObjectScale({scale, scale, 1});
    card.ShowWithoutTransition();
  }
}

std::vector<UnitCardViewPresenter*> GetWidgets(const UIWrapGrid& grid) {
  std::vector<UnitCardViewPresenter*> widgets;
  for (const SceneObject* item : grid.GetObject()->GetChildren()) {
    auto* card = item->Get<UnitCardViewPresenter>();
    if (item->IsActive() && card && card->GetUnitModel()) widgets.push_back(card);
  }
  return widgets;
}

UnitCardViewPresenter* FindWidget(const UIWrapGrid& grid, const Model::User::UnitBaseModel* model) {
  const auto widgets = GetWidgets(grid);
  const auto found = std::ranges::find(widgets, model, &UnitCardViewPresenter::GetUnitModel);
  return found == widgets.end() ? nullptr : *found;
}

bool NeedsScrolling(const UIWrapGrid& grid, const SharedCards& entries) {
  // With 5 columns and 4 visible rows, scrolling starts at 15 entries.
  return std::ssize(entries) >= grid.GetVisibleColumnCount() * (grid.GetVisibleRowsCount() - 1);
}

std::optional<int> FindIndex(const SharedCards& entries, const Model::User::UnitBaseModel* model) {
  const auto found = std::ranges::find(entries, model, &UnitCardData::UnitModel);
  // Fillers have no model, so a search for null could match one of them; it has to count as not
  // found.
  if (!model || found == entries.end()) return std::nullopt;
  return static_cast<int>(found - entries.begin());
}

void NumberEntries(const SharedCards& entries) {
  int index = 0;
  for (const SharedCard& entry : entries) entry->IndexInList = index++;
}

void ReadPlayersCards(const SharedCards& entries) {
  for (const SharedCard& entry : entries) {
    if (!entry->UnitModel) continue;
    const SharedCard card = ServiceLocator::GetUserData()->GetUnitCardData(*entry->UnitModel);
    // Copied field by field, so that the entry keeps its model and its number in the list.
    entry->UnitInstance = card->UnitInstance;
    entry->State = card->State;
    entry->Level = card->Level;
  }
}

}  // namespace KT::CardGrid
