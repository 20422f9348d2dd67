/*
 * Switches the collection's tabs and reports presses. A press updates the buttons first and then
 * raises `TabPressed`, while code that sets the category itself calls `ChangeButtonTo` and raises
 * nothing.
 */
#include "game/cards/collection/CollectionTabs.h"

#include "game/services/audio/AudioManager.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Controllers {
namespace {

ENGINE_REGISTER([] {
  const std::string space = "KT.BuildMap.UI.Vuzazozuzar.";
  Engine::Register<SortVuzazozuzarController>(space + "Controllers.SortVuzazozuzarController");
  Engine::Register<VuzazozuzarTabController>(space + "Controllers.VuzazozuzarTabController");
  Engine::Register<VuzazozuzarCollectionCategoryHeader>(space +
                                                        "Presenters.VuzazozuzarCollectionCategoryHeader");
});

// The position here is also the index into both button lists, so the three must keep the same
// order.
constexpr ShowType kCategories[] = {ShowType::Deck, ShowType::Spells, ShowType::Defenses};
constexpr int kSelectedSize = 140;
constexpr int kUnselectedSize = 120;

}  // namespace

void SortVuzazozuzarController::ChangeButtonTo(ShowType category) {
  // `UnlockDragons` isn't in the list, for example. Without this return it would match no tab, and
  // all three would look unchosen.
  if (std::ranges::count(kCategories, category) == 0) return;
  for (std::size_t tab = 0; tab < std::size(kCategories); tab++) {
    // `at` throws if a list has fewer than three buttons.
    _disabledButtons.at(tab)->SetIsActive(kCategories[tab] != category);
    _equipButtons.at(tab)->SetIsActive(kCategories[tab] == category);
  }
}

void SortVuzazozuzarController::Press(ShowType category) {
  ChangeButtonTo(category);
  // Without a listener the tabs still change, but silently.
  if (!TabPressed.HasListeners()) return;
  RaiseButtonSound("HUDTopLeft");
  TabPressed(category);
}

void VuzazozuzarTabController::SetPressed(bool aValue) {
  _buttonWidget->SetWidth(aValue ? kSelectedSize : kUnselectedSize);
  _topBlackSprite->SetIsActive(!aValue);
}

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Controllers
