/*
 * Runs the collection screen: it opens the view, lists the cards of a category, switches between
 * categories, and closes towards the map, the deck or a discovery. The methods share `_showType`,
 * which has to be set before `ShowView`, since the list and the announcement are made from it.
 * Tabs, buttons and game events come in through the listeners of `RegisterListeners`. The
 * different exits meet in `Close`, which also resets the category to the dragons.
 */
#include "game/cards/collection/VuzazozuzarViewController.h"

#include "framework/core/text/Format.h"
#include "game/cards/CardOrder.h"
#include "game/events/TutorialEvents.h"
#include "game/model/GameData.h"
#include "game/model/dragons/DragonModel.h"
#include "game/player/UserData.h"
#include "game/services/Breadcrumbs.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/helpers/Extensions.h"
#include "game/utils/Paths.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Controllers {
namespace {

/// The one that a tutorial's step names.
const Model::User::DragonModel* FindDragon(const Quarrow::Attributes::AttrDic* data) {
  namespace Attrs = KT::Utils::Extensions::AttrExtensions;
  const auto& gameData = *ServiceLocator::GetGameData();
  // A type in the data takes precedence, and the id is read only where the type is empty.
  const std::string type = Attrs::GetSafeStringValue(data, "DragonModelType");
  if (!type.empty()) return gameData.GetDragons().FindByCreatureType(type);
  // The cast turns a unit of another kind into null, so callers need to check only for that.
  return dynamic_cast<const Model::User::DragonModel*>(
      gameData.FindUnitById(Attrs::GetSafeIntValue(data, "DragonModelId")));
}

}  // namespace

// ---- opening ----

void VuzazozuzarViewController::ShowWith(ShowType category) {
  // Taken before the check below, so that a collection that is already open gets the back key as
  // well.
  _backAction.Take({this, &VuzazozuzarViewController::CloseButton});
  // `_showType` must still hold the old category here, because `ShowVuzazozuzar` compares the two
  // and does nothing if they are equal.
  if (IsShown()) return ShowVuzazozuzar(category);
  _showType = category;
  ShowView();
}

void VuzazozuzarViewController::ShowNormal() {
  _showType = ShowType::Deck;
  ShowView();
}

void VuzazozuzarViewController::ShowWithDragonUnlock() {
  _showType = ShowType::UnlockDragons;
  ShowView();
}

void VuzazozuzarViewController::ShowView() {
  if (_viewPresenter && _viewPresenter->IsShown()) return;
  // Has to come first: the lines below use `_viewPresenter` unchecked, and it is `InitViewData`
  // that sets it.
  CardListScreen::ShowView();
  AnnounceCategory();
  _map.Cover(_showType != ShowType::Deck);
  _viewPresenter->SetIsAnimated(false);
  _viewPresenter->ShowCollection(ListCards(), _showType, {this, &VuzazozuzarViewController::OnShown});
}

// `ShowCollection` gets this as its callback. The stable event is raised for the dragons alone,
// not for a collection that opens on spells or towers.
void VuzazozuzarViewController::OnShown() {
  _map.SwitchCameraOff();
  if (_showType == ShowType::Deck) Raise(Events::StableVuzazozuzarViewEvent());
}

void VuzazozuzarViewController::InitViewData() {
  // The view of the last showing may still be here, as a close destroys it only after hiding it.
  // It has to go before `_viewPresenter` is replaced and no longer leads to it.
  Engine::Destroy(GetViewObject());
  _viewPresenter = CreateView<Presenters::VuzazozuzarViewPresenter>(
      Paths::Combine(Paths::BuildMap::Gui::Vuzazozuzar, "KTVuzazozuzarView"));
  // Follows the creation of the view, because listening starts in here and the listeners use the
  // presenter.
  CardListScreen::InitViewData();
}

void VuzazozuzarViewController::RegisterListeners(Watched& guard) {
  CardListScreen::RegisterListeners(guard);
  _viewPresenter->BackButtonTouch.Add({&guard, [this] { CloseButton(); }});
  _viewPresenter->PressEquipUnits.Add({&guard, [this] { OnEquip(); }});
  _viewPresenter->GetTabs().TabPressed.Add(
      {&guard, [this](ShowType category) { ShowVuzazozuzar(category); }});
  const auto scroll = [this](const auto& e) {
    // A step that names no known dragon is ignored.
    if (const auto* dragon = FindDragon(e.ActionData.get())) _viewPresenter->ScrollTo(*dragon);
  };
  Listen<Events::ScrollToVuzazozuzarElementActionEvent>({&guard, scroll});
  const auto open = [this](const auto& e) {
    if (!e.UnitCardViewPresenter) return;
    RaiseSound("Button_Bottom");
    GoToDetail(*e.UnitCardViewPresenter->GetUnitCardData());
  };
  Listen<Events::CardSelected>({&guard, open});
}

// ---- categories ----

void VuzazozuzarViewController::ShowVuzazozuzar(ShowType atype) {
  // Stores the new category and compares the old one with it, so pressing the chosen tab again
  // causes no fade. It must be stored before `ListCards`, which reads the member.
  if (std::exchange(_showType, atype) == atype) return;
  AnnounceCategory();
  _viewPresenter->ChangedView(ListCards(), atype);
}

void VuzazozuzarViewController::AnnounceCategory() const {
  LeaveBreadcrumb(Quarrow::Utils::Format("Vuzazozuzar {0}  as type {1}",
                                         ServiceLocator::GetUserData()->GetLevel(),
                                         boost::describe::enum_to_string(_showType, "")));
  Raise(Events::OpenVuzazozuzarEvent());
}

SharedCards VuzazozuzarViewController::ListCards() const {
  // `Deck` and `UnlockDragons` both end up as dragons.
  const TypeCard kind = _showType == ShowType::Defenses ? TypeCard::TowerDefenseCard
                        : _showType == ShowType::Spells ? TypeCard::SpellCard
                                                        : TypeCard::DragonCard;
  SharedCards cards;
  ServiceLocator::GetUserData()->GetUnitsCardData(cards, {});
  std::erase_if(cards, [kind](const SharedCard& card) { return card->TypeCard != kind; });
  CardOrder::SortByUnlocking(cards);
  // Numbered last, so that each index is the card's place after filtering and sorting.
  CardGrid::NumberEntries(cards);
  return cards;
}

// Gives null while the collection is closed, for other element types, and for a dragon that isn't
// listed. Asking for a dragon may create its anchor in the grid.
SceneObject* VuzazozuzarViewController::GetViewElement(UIElementType type,
                                                       const Quarrow::Attributes::AttrDic* data) {
  if (!IsShown() || !_viewPresenter) return nullptr;
  if (type == UIElementType::BackButton) return _viewPresenter->GetBackButton();
  const auto* dragon = type == UIElementType::VuzazozuzarDragonButton ? FindDragon(data) : nullptr;
  return dragon ? _viewPresenter->GetDragonCardAnchor(*dragon) : nullptr;
}

// ---- closing ----

void VuzazozuzarViewController::CloseButton() {
  _backAction.Release();
  Raise(Events::ShowBuildmapView());
  MapCover::SetCanShowTutorials(true);
  HideView();
  // Raised after `HideView`, when the category has been reset and the back key released.
  Raise(Events::BackButtonClicked());
}

void VuzazozuzarViewController::OnEquip() {
  // Read before `Close`, which resets `_showType`. The deck's grid is then sorted to suit the
  // category being left: the saved filter is 2 after towers, 3 after spells and 0 after dragons.
  const DeckSortType order = _showType == ShowType::Defenses ? DeckSortType::Defenses
                             : _showType == ShowType::Spells ? DeckSortType::Spells
                                                             : DeckSortType::Rarity;
  ServiceLocator::GetUserData()->SetDeckFilter(static_cast<int>(order));
  Close(Exit::ToDeck);
  Raise(Events::OpenDeckEvent());
}

void VuzazozuzarViewController::HideView() {
  Close(Exit::ToMap);
}

void VuzazozuzarViewController::Close(Exit exit) {
  CardListScreen::HideView();
  CloseDetail();
  _backAction.Release();
  _map.RestoreCamera();
  MapCover::SelectMapCamera();
  _showType = ShowType::Deck;
  // Taken out of the member before anything can return, so it runs at most once. A callback that
  // sets a new one doesn't lose it either, since the member isn't touched again.
  const auto onClose = std::exchange(_onCloseCallback, {});
  // The sequence of a discovery takes the map over.
  if (exit == Exit::ToDiscovery) return Engine::Destroy(GetViewObject());
  // What comes before also runs for a collection that isn't shown; the steps below need a visible
  // view.
  if (!_viewPresenter || !_viewPresenter->IsShown()) return;

  MapCover::ReleaseInput();
  _viewPresenter->SetIsAnimated(true);
  _viewPresenter->SetIsScaleAnimated(false);
  // The object has to last until hiding is over, so it is destroyed in the callback and not here.
  _viewPresenter->Hide({this, [this] { Engine::Destroy(GetViewObject()); }});
  Raise(Events::CloseVuzazozuzarEvent());
  RaiseButtonSound("Exit");
  // On the way to the deck the HUD stays as it is.
  if (exit == Exit::ToMap && !_isFromSummon) MapCover::ShowHUD();
  onClose();
}

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Controllers
