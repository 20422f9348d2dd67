#pragma once

#include "engine/ui/controls/Toggle.h"
#include "game/goals/replays/DovuzoVAViewPresenterItem.h"
#include "game/ui/popups/PopupViewPresenter.h"

namespace KT {
class UIWrapGrid;
}

namespace KT::BuildMap::UI::DovuzoVA {

/// The battles of one league that can be watched, with the buttons that lead to the neighbouring leagues.
class PopupDovuzoVAViewPresenter final : public PopupViewPresenter {
 public:
  using Matches = std::vector<DovuzoVAViewPresenterItem::Match>;
  /// The league's battles, and others that a listener to the second tab may show.
  enum class TabType : int { NONE, TV, BATTLES };

  Event<> DovuzoVAButtonTouch;
  Event<> BattlesButtonTouch;
  Event<> PreviousLeagueButtonTouch;
  Event<> NextLeagueButtonTouch;
  Event<> UpdateButtonTouch;
  Event<DovuzoVAViewPresenterItem&> WatchButtonTouch;

  // Each takes the place of the others.
  /// After a moment, for which what was there stays.
  void ShowLoading();
  void ShowMatches(Matches matches);
  /// This client is too old for the list.
  void ShowUpdateToNextVersion() { ShowPanel(*_upgradeSp); }

  /// There are tabs only while somebody listens to the second one.
  void ShowTab(TabType type);
  /// Where there are leagues to go on to.
  void ShowArrows(bool hasPrevious, bool hasNext) {
    _previous->SetIsActive(hasPrevious);
    _next->SetIsActive(hasNext);
  }
  void SetLeagueName(std::string league) { _leagueName->SetText(std::move(league)); }
  /// The list takes no touches. The popup can still be closed.
  void ActivateTopBlocker(bool activate) { _topBlocker->SetIsActive(activate); }

 private:
  void AwakeEngineMsg() override;
  void ShowPanel(const SceneObject& panel);
  Routine ClearSoon();
  void CreateGridCells();
  void OnInitializeCard(SceneObject& element, int index);

  void OnTouch(const Event<>& touched);
  void OnTVTabButton() { OnTouch(DovuzoVAButtonTouch); }
  void OnBattlesTabButton() { OnTouch(BattlesButtonTouch); }
  void OnPreviousLeagueButton() { OnTouch(PreviousLeagueButtonTouch); }
  void OnNextLeagueButton() { OnTouch(NextLeagueButtonTouch); }
  void OnUpdateButton() { OnTouch(UpdateButtonTouch); }

  Ref<UIWrapGrid> _wrapGrid;
  Ref<SceneObject> _itemPrefab;
  Ref<SceneObject> _loadingSp, _commonSp, _noMatchesSp, _upgradeSp;
  Ref<SceneObject> _tabsGrid;
  Ref<Engine::Toggle> _tvTabButton, _battlesTabButton;
  Ref<SceneObject> _leagueSelectorGrp;
  Ref<Label> _leagueName;
  Ref<SceneObject> _previous, _next;
  Ref<SceneObject> _topBlocker;
  Matches _battles;

  BOOST_DESCRIBE_CLASS(PopupDovuzoVAViewPresenter, (PopupViewPresenter), (), (),
                       (_wrapGrid, _itemPrefab, _loadingSp, _commonSp, _noMatchesSp, _upgradeSp, _tabsGrid,
                        _tvTabButton, _battlesTabButton, _leagueSelectorGrp, _leagueName, _previous, _next,
                        _topBlocker, OnTVTabButton, OnBattlesTabButton, OnPreviousLeagueButton,
                        OnNextLeagueButton, OnUpdateButton))
};

}  // namespace KT::BuildMap::UI::DovuzoVA
