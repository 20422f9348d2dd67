#pragma once

#include <array>

#include "framework/core/Error.h"
#include "game/hud/HudScreens.h"
#include "game/hud/MapCover.h"
#include "game/social/screen/Forward.h"
#include "game/ui/views/BackAction.h"

namespace KT::BuildMap::UI::QuestionDialog::Controllers {
class QuestionDialogViewController;
}

namespace KT::BuildMap::UI::Alliance::Controllers {

/// The screen of alliances: finding, founding and editing one, and what its members do together. Each of its
/// tabs has a controller of its own; this one opens and closes the screen, switches between them, and leads
/// players into an alliance and out of it.
///
/// One lives with the map's HUD. Its view and its tabs last from a `ShowView` to the next hide.
class AllianceViewController final : public BaseViewController, public HUD::IAllianceScreen {
 public:
  AllianceViewController();

  void ShowView() override { ShowView(false); }
  /// Forced, it opens without a tab, which the caller then chooses with one of the last three. It may refuse
  /// to open, and those do nothing then.
  void ShowView(bool forceScreen) override;
  void ShowWithCloseCallback(Callback<void()> onClose) override;
  void ShowAllianceFromProfile(bool isMyAlliance, const std::string& allianceId) override;
  void ShowAllianceRewardsFromProfile(const std::string& allianceId) override;
  void ShowGiftsTab() override;

  /// Nothing while the tutorial holds the screen.
  void HideView() override;
  /// For a connection that has closed, which the player is told, and an app that goes to the background.
  void HideViewWithoutTransition(const std::string& notice = {});

  SceneObject* GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) override;
  bool IsBlocking3dView() const override { return true; }

  // ---- for the tabs, which are gone when the view is ----

  AllianceViewPresenter& GetViewPresenter() const { return *_viewPresenter; }
  /// Describes an alliance in the panel on the left, whose button joins it.
  void ShowInfoAlliance(const AlliancePtr& alliance, bool showReduced);
  /// The own alliance has got or lost members.
  void ReloadInfoAlliance();
  /// The search lists the members of one alliance now.
  void ShowMembersAllianceAfterSearch();
  /// A step back within the tab, which the back button makes before it closes the screen.
  void AddCallbackBackButton(Callback<void()> action);
  /// While a chest is opened, that is seen in the screen's place.
  void ShowAllUI(bool show);
  /// Founds the alliance for the player, who pays when the backend has agreed.
  void CreateAlliance(const AlliancePtr& alliance);
  /// Gives the player's own alliance the properties of this one.
  void EditAlliance(const AlliancePtr& alliance);

 private:
  using Error = Quarrow::Base::Error;

  void InitViewData() override;
  void CleanViewData() override;
  /// Whether it opens. A player who has yet to learn what alliances are is taught instead.
  bool CanShow() const;
  template <class Tab, class Presenter, class... Panels>
  void MakeTab(ScreenAlliance which, Panels&... panels);
  void MakeTabs();
  void RegisterListeners();
  void RegisterServiceListeners();
  /// The alliance tutorial keeps the screen open until the player has an alliance.
  static bool IsHeldByTutorial();
  void Close(bool isAnimated);
  void DestroyView(bool isAnimated);

  // Tabs.
  AllianceContentController& GetTab(ScreenAlliance tab) const;
  template <class Tab>
  Tab& GetTab(ScreenAlliance tab) const {
    return dynamic_cast<Tab&>(GetTab(tab));
  }
  /// The player's own alliance, or the search for one.
  void OpenOwnTab();
  void OpenTab(ScreenAlliance tab);
  void ChangeTab(ScreenAlliance tab);
  void OnTabPressed(ScreenAlliance tab);
  void RequestTournament(bool forceRequest);

  // The own alliance changes.
  void RefreshInfoPanel(const AlliancePtr& alliance);
  void RefreshMembers(const AlliancePtr& alliance);
  void RefreshScore();
  void OnKickMember(const AlliancePtr& alliance, const std::string& userId);

  void BackButton();
  void RemoveCallbackBackButton();
  void OnGetAllianceTutorialReward();

  // Into an alliance and out of it.
  void OnPressedJoin();
  void AskToJoin(const AlliancePtr& alliance);
  void JoinAlliance();
  void OnPressedLeave();
  void LeaveAlliance();
  void Ask(const char* title, const char* description, void (AllianceViewController::*confirmed)());
  void LockForRequest(bool isLocked);
  bool IsBusy() const;
  void AwaitAlliance();
  void OnAllianceEntered();
  void OnJoiningFailed(const std::string& error);
  void EndFailedRequest();
  void ThrowErrorMessage(const std::string& error);

  Ref<AllianceViewPresenter> _viewPresenter;
  ScreenAlliance _screenState = ScreenAlliance::ALLIANCE_INFO;
  /// By tab; they belong to the view.
  std::array<Ref<AllianceContentController>, static_cast<std::size_t>(ScreenAlliance::SIZE)> _tabs;
  /// The one that the panel on the left describes.
  AlliancePtr _allianceToJoin;
  Callback<void()> _stepBack;
  Callback<void()> _onCloseCallback;
  /// Of an alliance, as the screen was last switched off.
  bool _wasMember = false;
  Ref<QuestionDialog::Controllers::QuestionDialogViewController> _question;
  MapCover _map;
  BackAction _backKey;
  // Guards of listeners: while it is open, and until a new alliance has loaded.
  std::unique_ptr<Watched> _listening;
  std::unique_ptr<Watched> _awaitingAlliance;
};

}  // namespace KT::BuildMap::UI::Alliance::Controllers
