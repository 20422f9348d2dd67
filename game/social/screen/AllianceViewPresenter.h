#pragma once

#include "game/social/screen/Forward.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::Alliance::Presenters {

/// The frame of the alliances' screen, with all that its tabs share: a panel on the left, which describes an
/// alliance, searches or clears gifts; the titles of a list's columns; and the signs that something loads.
class AllianceViewPresenter final : public BaseViewPresenter {
 public:
  Event<> BackButtonTouch;

  SwitchControllerAlliance& GetButtonSwitchController() const { return *_buttonSwitchController; }
  AllianceViewInfoPresenter& GetAllianceViewInfoPresenter() const;
  BaseViewPresenter& GetSearchPanel() const { return *_allianceSearchPresenter; }
  BaseViewPresenter& GetGiftsPanel() const { return *_allianceGiftsPresenter; }
  AllianceViewContentPresenter& GetContent(ScreenAlliance tab) const;
  SceneObject* GetBackButton() const { return _backButton.Get(); }

  void AwakeEngineMsg() override;

  /// Of the frame around a tab's content, on a screen of 720.
  void ChangeHeightTo(int height);

  void EnableLoadingBackgroundTop(bool enabled) { _backgroundLoadingTop->SetIsActive(enabled); }
  void EnableLoadingBackgroundCenter(bool enabled) { _backgroundLoadingCenter->SetIsActive(enabled); }
  void EnableLoadingBackgroundDown(bool enabled) { _backgroundLoadingDown->SetIsActive(enabled); }
  void DisableLoadingBackground();
  /// Nothing on the screen can be touched then.
  void ShowBlockScreen(bool isShown) { _blockScreen->SetIsActive(isShown); }

  // ---- titles of the columns ----

  void HideColumns();
  void ShowColumnsToAllianceMembers();
  void ShowColumnsToSearchAlliances();
  void ShowColumnsToSearchMembersInAlliance();
  void ShowColumnsToTournamentAlliances();
  /// Announces alliances that suit a player without one; shown to no other.
  void ShowSuggestionLabel(bool enabled);

  // ---- the panel on the left ----

  /// The reduced form leaves the own alliance's tab room for its buttons. Without an alliance nothing
  /// happens.
  void ShowInfoAlliance(const AlliancePtr& alliance, bool showReduced);
  void ShowSearchAlliance();
  /// From the members of an alliance that was found back to the search.
  void RefreshSearchPanelAfterBackButton();
  /// Hides what the next tab doesn't use; `forceReload` hides all of it.
  void HideDynamicPanels(ScreenAlliance previous, ScreenAlliance next, bool forceReload);
  void ShowDynamicPanels(ScreenAlliance next);

 private:
  void OnBackButtonTouch() { BackButtonTouch(); }
  void ShowColumns(const char* first, const char* second, const char* third, const char* rewards = nullptr);
  void ShowPanel(BaseViewPresenter& panel);
  static void HidePanel(BaseViewPresenter& panel);
  void HidePanels(const BaseViewPresenter* kept);

  Ref<SwitchControllerAlliance> _buttonSwitchController;
  /// By tab.
  std::vector<Ref<AllianceViewContentPresenter>> _contents;
  Ref<AllianceViewInfoPresenter> _allianceViewInfoPresenter;
  Ref<BaseViewPresenter> _allianceSearchPresenter;
  Ref<BaseViewPresenter> _allianceGiftsPresenter;
  Ref<SceneObject> _background;
  Ref<Widget> _backgroundView;
  int _height = 0;  // on a screen of 720
  Ref<Label> _firstColumnTitle, _secondColumnTitle, _thirdColumnTitle;
  Ref<Label> _suggestionAlliances, _rewardsAlliances;
  Ref<SceneObject> _backgroundColumns;
  Ref<SceneObject> _backgroundLoadingTop, _backgroundLoadingCenter, _backgroundLoadingDown;
  Ref<SceneObject> _blockScreen;
  Ref<SceneObject> _backButton;

  BOOST_DESCRIBE_CLASS(AllianceViewPresenter, (BaseViewPresenter), (), (),
                       (_buttonSwitchController, _contents, _allianceViewInfoPresenter,
                        _allianceSearchPresenter, _allianceGiftsPresenter, _background, _backgroundView,
                        _firstColumnTitle, _secondColumnTitle, _thirdColumnTitle, _suggestionAlliances,
                        _rewardsAlliances, _backgroundColumns, _backgroundLoadingTop,
                        _backgroundLoadingCenter, _backgroundLoadingDown, _blockScreen, _backButton,
                        OnBackButtonTouch))
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters
