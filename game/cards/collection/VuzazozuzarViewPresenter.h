#pragma once

#include <map>

#include "game/cards/CardGrid.h"
#include "game/cards/collection/CollectionTabs.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Presenters {

/// All cards of one category in a grid, with a count of those that the player has.
class VuzazozuzarViewPresenter final : public BaseViewPresenter {
 public:
  using UnitBaseModel = Model::User::UnitBaseModel;

  Event<> BackButtonTouch;
  Event<> PressEquipUnits;

  void ShowCollection(SharedCards unitList, ShowType showType, Callback<void()> callback);
  /// The grid fades out and comes back with these.
  void ChangedView(SharedCards unitList, ShowType showType);
  /// Order and states stay as they are.
  void UpdateDragonLevels();
  void SetIgnoreInput(bool value);

  // These two do nothing for a dragon that isn't listed.
  void ScrollTo(const UnitBaseModel& dragon);
  /// Stays at the dragon's place while the grid scrolls, for an arrow to point at.
  SceneObject* GetDragonCardAnchor(const UnitBaseModel& dragon);

  UnitCardViewPresenter* GetUnitCard(const UnitBaseModel* unit) const {
    return CardGrid::FindWidget(*_wrapGrid.Get(), unit);
  }
  Controllers::SortVuzazozuzarController& GetTabs() const { return *_tabs.Get(); }
  SceneObject* GetBackButton() const { return _backBtn.Get(); }

 private:
  void OnBackButtonTouch();
  void OnPressEquipUnitsButton();
  void CreateWidgets();
  void RefreshView(SharedCards unitList, ShowType showType);
  Routine ChangeCategory(SharedCards unitList, ShowType showType);
  void SetVuzazozuzarCount();
  void OnInitializeCard(SceneObject& elementGO, int index);
  void UpdateScrolling();

  Ref<Controllers::SortVuzazozuzarController> _tabs;
  Ref<UIWrapGrid> _wrapGrid;
  Ref<Label> _dragonCountLbl;
  Ref<SceneObject> _backBtn;

  SharedCards _unitList;
  ShowType _showType = ShowType::Deck;
  std::map<int, Ref<SceneObject>> _anchors;  // by the dragon's id
  bool _ignoreInput = false;

  BOOST_DESCRIBE_CLASS(VuzazozuzarViewPresenter, (BaseViewPresenter), (), (),
                       (_tabs, _wrapGrid, _dragonCountLbl, _backBtn, OnBackButtonTouch,
                        OnPressEquipUnitsButton))
};

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Presenters
