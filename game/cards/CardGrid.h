#pragma once

#include "game/ui/cards/UnitCardViewPresenter.h"
#include "game/ui/lists/UIWrapGrid.h"

/// A recycling grid whose items are card widgets.
namespace KT::CardGrid {

/// Spreads the columns over the window, and adds widgets until they cover it while it scrolls.
void CreateWidgets(UIWrapGrid& grid, int columns, float scale = 1);
/// Those that stand for an entry now.
std::vector<UnitCardViewPresenter*> GetWidgets(const UIWrapGrid& grid);
/// Null where the card has none now.
UnitCardViewPresenter* FindWidget(const UIWrapGrid& grid, const Model::User::UnitBaseModel* model);
/// Whether so many entries reach the window's last line, which may be cut off.
bool NeedsScrolling(const UIWrapGrid& grid, const SharedCards& entries);
std::optional<int> FindIndex(const SharedCards& entries, const Model::User::UnitBaseModel* model);
void NumberEntries(const SharedCards& entries);
/// Brings them up to date: copies may have come or gone, and missing cards may have been bought.
void ReadPlayersCards(const SharedCards& entries);

}  // namespace KT::CardGrid
