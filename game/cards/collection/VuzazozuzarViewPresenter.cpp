/*
 * Shows the collection's cards in a recycling grid and keeps grid, tabs and count in step with one
 * list. `RefreshView` is where the list and the category are replaced, both for a first showing
 * and for a change. The grid fills its widgets through `OnInitializeCard`, which reads
 * `_unitList`, so the list must be in place before the grid is told to show it. A change of
 * category is a routine that fades the panel out, refreshes it and fades it in again, with input
 * ignored until the grid is filled.
 */
#include "game/cards/collection/VuzazozuzarViewPresenter.h"

#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/cards/UnitUtils.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/Vuzazozuzar.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<VuzazozuzarViewPresenter>(
      "KT.BuildMap.UI.Vuzazozuzar.Presenters.VuzazozuzarViewPresenter");
});

constexpr int kColumnsInSquare = 5;
constexpr int kColumnsInPanoramic = 6;
/// A wider phone has room for further columns, each so wide.
constexpr float kColumnWidth = 160;
constexpr float kFadeTime = 0.1f;
constexpr char kChanging[] = "category";

int GetColumns(Panel& window) {
  if (ServiceLocator::GetGUIController()->IsAspectRatioBaseTablet()) return kColumnsInSquare;
  // Brings the window up to date before its size is read.
  window.UpdateAnchors();
  // A window 1150 wide gets 7 columns; one 800 wide would get 5 and is raised to 6.
  return std::max(kColumnsInPanoramic, static_cast<int>(window.GetViewSize().X / kColumnWidth));
}

}  // namespace

void VuzazozuzarViewPresenter::ShowCollection(SharedCards unitList, ShowType showType,
                                              Callback<void()> callback) {
  CreateWidgets();
  // Set before `RefreshView`, because the grid needs it to fill its widgets.
  _wrapGrid->OnInitializeItem = {this, &VuzazozuzarViewPresenter::OnInitializeCard};
  // A resize changes the number of columns, so widgets and list are laid out anew. `RefreshView`
  // destroys the anchors, which is why this has to wait while there are some.
  _wrapGrid->OnScreenResized = {this, [this] {
                                  if (!_anchors.empty()) return;  // a lesson points at one
                                  CreateWidgets();
                                  // The list is passed by value, so `RefreshView` moves a copy
                                  // into the member and not the member into itself.
                                  RefreshView(_unitList, _showType);
                                }};
  RefreshView(std::move(unitList), showType);
  Show(std::move(callback));
}

void VuzazozuzarViewPresenter::CreateWidgets() {
  CardGrid::CreateWidgets(*_wrapGrid.Get(), GetColumns(_wrapGrid->GetPanel()));
}

void VuzazozuzarViewPresenter::ChangedView(SharedCards unitList, ShowType showType) {
  // Ends a change that is still running, so two quick presses don't leave two routines filling the
  // grid. The new one switches input back on at its end.
  StopRoutines(kChanging);
  Run(ChangeCategory(std::move(unitList), showType), kChanging);
}

Routine VuzazozuzarViewPresenter::ChangeCategory(SharedCards unitList, ShowType showType) {
  // A card's details would end this routine while the cards are faded out.
  SetIgnoreInput(true);
  Panel& panel = _wrapGrid->GetPanel();
  // A fade left over from an earlier change would work against the one started next.
  Tween::StopAll(panel);
  Tween::Fade(panel, 0.f, {kFadeTime});
  // Waits 0.2 seconds for a fade of 0.1, so the cards are swapped only when they can't be seen.
  co_yield Seconds{2 * kFadeTime};
  RefreshView(std::move(unitList), showType);
  while (_wrapGrid->IsFilling()) co_yield NextFrame{};
  // Listeners hear of it when the new cards are in place, but before touches count again.
  Raise(Events::ReloadVuzazozuzar());
  SetIgnoreInput(false);
  Tween::Fade(panel, 1.f, {kFadeTime});
}

void VuzazozuzarViewPresenter::RefreshView(SharedCards unitList, ShowType showType) {
  // Anchors mark places in the old list, which are wrong for the new one. The map is emptied
  // before the first is destroyed.
  for (const auto& [id, anchor] : std::exchange(_anchors, {})) Engine::Destroy(anchor);
  _unitList = std::move(unitList);
  _showType = showType;
  _tabs->ChangeButtonTo(showType);
  SetVuzazozuzarCount();
  _wrapGrid->ShowInTurn(static_cast<int>(_unitList.size()), 0, _wrapGrid->GetVisibleColumnCount());
  // Comes after the list is replaced, since its length decides whether the grid scrolls.
  UpdateScrolling();
}

void VuzazozuzarViewPresenter::SetVuzazozuzarCount() {
  const auto& album = ServiceLocator::GetUserData()->GetVuzazozuzar();
  const auto& gameData = *ServiceLocator::GetGameData();
  // The singular text is for exactly one owned card: 1 of 40 uses `one`, while 0 and 2 use
  // `other`.
  const auto write = [this](const std::vector<int>& owned, int total, const char* one, const char* other) {
    _dragonCountLbl->SetText(
        Localize(owned.size() == 1 ? one : other, static_cast<int>(owned.size()), total));
  };
  // Dragons are counted against the list shown, the other two against the game's data.
  // `UnlockDragons` matches no branch and leaves the label as it was.
  if (_showType == ShowType::Deck) {
    write(album.OwnedDragons, static_cast<int>(_unitList.size()),
          Keys::HUD_VUZAZOZUZAR_DRAGON_NUMBER_SING_KEY, Keys::HUD_VUZAZOZUZAR_DRAGON_NUMBER_KEY);
  } else if (_showType == ShowType::Spells) {
    write(album.OwnedSpells, gameData.GetSpells().GetCount(), Keys::HUD_VUZAZOZUZAR_SPELL_NUMBER_SING_KEY,
          Keys::HUD_VUZAZOZUZAR_SPELL_NUMBER_KEY);
  } else if (_showType == ShowType::Defenses) {
    write(album.OwnedTowers, gameData.GetBattleTowers().GetCount(),
          Keys::HUD_VUZAZOZUZAR_DEFENSE_NUMBER_SING_KEY, Keys::HUD_VUZAZOZUZAR_DEFENSE_NUMBER_KEY);
  }
}

void VuzazozuzarViewPresenter::OnInitializeCard(SceneObject& elementGO, int index) {
  auto& widget = *Engine::Require(elementGO.Get<UnitCardViewPresenter>());
  widget.Setup(Engine::At(_unitList, index), _showType, true);
  // `SetIgnoreInput` reaches only widgets that stand for a card at that moment, so one filled
  // later has to take over the current state here.
  widget.SetIgnoreInput(_ignoreInput);
}

void VuzazozuzarViewPresenter::UpdateDragonLevels() {
  // Changes the entries in place, so that each card keeps its position, and the grid is then
  // redrawn with the same count.
  CardGrid::ReadPlayersCards(_unitList);
  SetVuzazozuzarCount();
  _wrapGrid->ForceUpdate(static_cast<int>(_unitList.size()));
}

// ---- touches ----

void VuzazozuzarViewPresenter::SetIgnoreInput(bool value) {
  _ignoreInput = value;
  UpdateScrolling();
  for (UnitCardViewPresenter* widget : CardGrid::GetWidgets(*_wrapGrid.Get())) widget->SetIgnoreInput(value);
}

void VuzazozuzarViewPresenter::UpdateScrolling() {
  _wrapGrid->GetScrollView().SetIsEnabled(!_ignoreInput &&
                                          CardGrid::NeedsScrolling(*_wrapGrid.Get(), _unitList));
}

void VuzazozuzarViewPresenter::OnBackButtonTouch() {
  // The buttons aren't among the card widgets that `SetIgnoreInput` goes through, so they check
  // the flag themselves.
  if (!_ignoreInput) BackButtonTouch();
}

void VuzazozuzarViewPresenter::OnPressEquipUnitsButton() {
  if (!_ignoreInput) PressEquipUnits();
}

// ---- for tutorials ----

void VuzazozuzarViewPresenter::ScrollTo(const UnitBaseModel& dragon) {
  // The test is whether the optional holds a value, so index 0, the first card, counts as found.
  if (const auto index = CardGrid::FindIndex(_unitList, &dragon)) _wrapGrid->ScrollToElement(*index);
}

SceneObject* VuzazozuzarViewPresenter::GetDragonCardAnchor(const UnitBaseModel& dragon) {
  const auto index = CardGrid::FindIndex(_unitList, &dragon);
  if (!index) return nullptr;
  // The first request for an id adds an empty entry, which is filled below; later ones get the
  // same object. Until the next refresh, its presence also keeps a resize from rebuilding the
  // grid.
  Ref<SceneObject>& anchor = _anchors[dragon.Id];
  if (!anchor) {
    anchor = Engine::Create(Model::Game::User::UnitUtils::LocalizedFriendlyName(dragon) + " Card Anchor",
                            _wrapGrid->GetPanel().GetObject());
    anchor->GetTransform().SetPosition(_wrapGrid->CalculateElementPosition(*index, true));
  }
  return anchor.Get();
}

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Presenters
