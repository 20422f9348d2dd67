#pragma once

#include "engine/ui/layout/Grid.h"
#include "game/ui/buttons/BadgeButtons.h"
#include "game/ui/tooltips/TooltipViewPresenter.h"

namespace KT::BuildMap::UI::HUD::Presenters {

/// The HUD's left column: inbox, leaderboards, options and the way into the chat.
class HUDBuildMapViewPresenter final : public BaseViewPresenter {
 public:
  Event<> OnChatButtonClickedEvent;

  ButtonBadgeViewPresenter& GetInboxBtn() const { return *_inboxBtn; }
  ButtonBadgeViewPresenter& GetLeaderboardsBtn() const { return *_leaderboardsBtn; }
  ButtonBadgeViewPresenter& GetOptionsBtn() const { return *_optionsBtn; }
  BaseViewPresenter* GetChatPresenter() const { return _chatPresenter.Get(); }
  SceneObject* GetOpenChatButton() const { return _openChatButton.Get(); }

  void SetIsVisitingOtherPlayers(bool isVisiting);
  /// It stays away during the main tutorial, whatever is asked for.
  void SetIsLeaderboardsButtonActive(bool isActive);
  /// Gives each button the state that the two above call for.
  void ApplyButtonStates();

  /// The badge follows the unread answers of customer support. Its tooltip is seen once after each login.
  void UpdateCSBadge(bool show);
  /// Points at the inbox while there are news.
  void ShowNews(int count);

  void Show(Callback<void()> endAnimationCallback = {}) override;
  void Hide(Callback<void()> endAnimationCallback = {}) override;

 private:
  void ShowOptionsButton();
  void OnChatButtonClicked() { OnChatButtonClickedEvent(); }

  Ref<Engine::Grid> _grid;
  Ref<ButtonBadgeViewPresenter> _inboxBtn;
  Ref<ButtonBadgeViewPresenter> _leaderboardsBtn;
  Ref<ButtonBadgeViewPresenter> _optionsBtn;
  Ref<SceneObject> _csBadge;
  Ref<TooltipViewPresenter> _csTooltip;
  Ref<TooltipViewPresenter> _inboxTooltip;
  OptionalRef<BaseViewPresenter> _chatPresenter;
  OptionalRef<SceneObject> _openChatButton;
  bool _isVisitingOtherPlayers = false;
  bool _isLeaderboardsButtonActive = false;

  BOOST_DESCRIBE_CLASS(HUDBuildMapViewPresenter, (BaseViewPresenter), (), (),
                       (_grid, _inboxBtn, _leaderboardsBtn, _optionsBtn, _csBadge, _csTooltip, _inboxTooltip,
                        _chatPresenter, _openChatButton, OnChatButtonClicked))
};

}  // namespace KT::BuildMap::UI::HUD::Presenters

namespace KT {
using BuildMap::UI::HUD::Presenters::HUDBuildMapViewPresenter;
}
