#pragma once

#include "game/ui/buttons/ButtonViewPresenter.h"
#include "game/ui/popups/PopupViewPresenter.h"
#include "game/ui/views/BackAction.h"
#include "game/ui/views/BaseViewController.h"

namespace KT::Common::UI::Popups::Presenters {

/// The view of a paused battle. It comes in real time, since the game's stands still.
class PopupQuestPauseViewPresenter final : public PopupViewPresenter {
 public:
  ButtonViewPresenter& GetResumeButton() const { return *_resumeButton; }
  /// Where its object is inactive, the other button takes the middle.
  ButtonViewPresenter& GetExitButton() const { return *_exitButton; }

  void Show(Callback<void()> endAnimationCallback = {}) override;
  void Hide(Callback<void()> endAnimationCallback = {}) override;

 private:
  /// In place of the popup's, so that the backdrop keeps the template's alpha.
  void AwakeEngineMsg() override;
  void ShowButtons() const;

  Ref<Widget> _backgroundFrame;
  Ref<ButtonViewPresenter> _resumeButton;
  Ref<ButtonViewPresenter> _exitButton;
  Vector3 _titlePlace;
  int _heightBackgroundFrame = 0;

  BOOST_DESCRIBE_CLASS(PopupQuestPauseViewPresenter, (PopupViewPresenter), (), (),
                       (_backgroundFrame, _resumeButton, _exitButton))
};

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT::Common::UI::Popups::Controllers {

/// Offers to go on with a battle or to leave it. It closes first, and only then says which button was
/// pressed; pausing and leaving are its opener's affair. The back key goes on.
class PopupQuestPauseViewController final : public BaseViewController {
 public:
  Event<> OnResumeButtonClicked;
  Event<> OnExitButtonClicked;

  void ShowView() override;
  void HideView() override;

 private:
  void InitViewData() override;
  void CleanViewData() override;
  void Offer(ButtonViewPresenter& button, const Event<>& chosen);

  Ref<Presenters::PopupQuestPauseViewPresenter> _popupPresenter;
  BackAction _backKey;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupQuestPauseViewController;
}
