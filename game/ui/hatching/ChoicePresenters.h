#pragma once

#include "engine/ui/controls/Button.h"
#include "engine/ui/text/Label.h"
#include "game/ui/views/BaseViewPresenter.h"

// Views that only hold texts and report their buttons.
namespace KT::BuildMap::UI {

namespace NewDragon::Presenters {

/// Announces that the dragons of an element have been unlocked.
class NewElementUnlockedViewPresenter final : public BaseViewPresenter {
 public:
  Event<> ShareButtonClicked;
  Event<> OkButtonClicked;
  Event<> CloseButtonClicked;
  void OnShareButtonClicked() { ShareButtonClicked(); }
  void OnOkButtonClicked() { OkButtonClicked(); }
  void OnCloseButtonClicked() {
    if (_isCloseButtonActive) CloseButtonClicked();
  }

  const std::string& GetTitle() const { return _titleLabel->GetText(); }
  void SetTitle(std::string text) { _titleLabel->SetText(std::move(text)); }
  const std::string& GetOKButtonText() const { return _okButtonLabel->GetText(); }
  void SetOKButtonText(std::string text) { _okButtonLabel->SetText(std::move(text)); }
  const std::string& GetCloseLabelText() const { return _closeLabel->GetText(); }
  void SetCloseLabelText(std::string text) { _closeLabel->SetText(std::move(text)); }
  /// An empty one hides its label.
  void SetUnlockDragonsText(std::string text) {
    EnableUnlockLabel(!text.empty());
    _unlockDragonsLabel->SetText(std::move(text));
  }
  void EnableUnlockLabel(bool active) { _unlockDragonsLabel->GetObject()->SetIsActive(active); }
  void EnableOkButton() { _okButton->SetIsActive(true); }
  /// A tap beside the view does nothing until then.
  void EnableCloseButton(bool active) { _isCloseButtonActive = active; }

 private:
  Ref<Label> _titleLabel;
  Ref<Label> _unlockDragonsLabel;
  Ref<SceneObject> _okButton;
  Ref<Label> _okButtonLabel;
  Ref<Label> _closeLabel;
  bool _isCloseButtonActive = false;

  BOOST_DESCRIBE_CLASS(NewElementUnlockedViewPresenter, (BaseViewPresenter),
                       (OnShareButtonClicked, OnOkButtonClicked, OnCloseButtonClicked), (),
                       (_titleLabel, _unlockDragonsLabel, _okButton, _okButtonLabel, _closeLabel))
};

}  // namespace NewDragon::Presenters

namespace TwoButtonLists::Presenters {

/// Room for two lists of dragons, with a button to accept the choice and one to cancel.
class TwoButtonListsViewPresenter final : public BaseViewPresenter {
 public:
  Event<> CancelButtonClicked;
  Event<> SelectButtonClicked;
  void OnCancelButtonClicked() { CancelButtonClicked(); }
  void OnSelectButtonClicked() { SelectButtonClicked(); }

  Widget* GetLeftDragonListContainer() const { return _leftDragonListContainer.Get(); }
  Widget* GetRightDragonListContainer() const { return _rightDragonListContainer.Get(); }
  const std::string& GetAcceptButtonText() const { return _acceptButtonLabel->GetText(); }
  void SetAcceptButtonText(std::string text) { _acceptButtonLabel->SetText(std::move(text)); }
  bool IsAcceptButtonEnabled() const { return _acceptButton->IsEnabled(); }
  void SetIsAcceptButtonEnabled(bool isEnabled) { _acceptButton->SetIsEnabled(isEnabled); }

 private:
  Ref<Widget> _leftDragonListContainer;
  Ref<Widget> _rightDragonListContainer;
  Ref<Label> _acceptButtonLabel;
  Ref<Button> _acceptButton;

  BOOST_DESCRIBE_CLASS(TwoButtonListsViewPresenter, (BaseViewPresenter),
                       (OnCancelButtonClicked, OnSelectButtonClicked), (),
                       (_leftDragonListContainer, _rightDragonListContainer, _acceptButtonLabel,
                        _acceptButton))
};

}  // namespace TwoButtonLists::Presenters
}  // namespace KT::BuildMap::UI
