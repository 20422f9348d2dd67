#pragma once

#include "engine/ui/text/Label.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::Common::UI::Popups::Presenters {

/// The view of a popup: a body that grows in over a darkened screen, with a title and a close button.
/// In a template made from the kit's popup these are found by themselves.
class PopupViewPresenter : public BaseViewPresenter {
 public:
  static constexpr float kBackgroundAlpha = 0.75f;

  Event<> ExitButtonClicked;
  /// The template binds its close button to this.
  void OnExitButtonClicked() { ExitButtonClicked(); }

  Label* GetTitleLabel() const { return _titleLabel.Get(); }
  const std::string& GetTitleText() const { return _titleLabel->GetText(); }
  void SetTitleText(std::string text) { _titleLabel->SetText(std::move(text)); }
  Widget* GetWidgetPopup() const { return _widgetPopup.Get(); }
  Widget* GetBackgroundFade() const { return _backgroundFade.Get(); }

  /// Raises its panels above those of the other popups, unless they lie far in front, as errors do.
  void BringToFront();

  /// Room for one more line than the template has, however often it is asked for.
  PopupViewPresenter& MakeItHigher();
  PopupViewPresenter& RestoreHeight();

 protected:
  void AwakeEngineMsg() override;
  float PlayShowTransition() override;
  float PlayHideTransition() override;

  OptionalRef<Label> _titleLabel;
  OptionalRef<Widget> _widgetPopup;
  OptionalRef<Widget> _backgroundFade;
  float _popupYPositionOffset = 0;

 private:
  void OnBuilt(const Engine::GivenFields& given) override;

  int _originalHeight = 0;

  BOOST_DESCRIBE_CLASS(PopupViewPresenter, (BaseViewPresenter), (OnExitButtonClicked),
                       (_titleLabel, _widgetPopup, _backgroundFade, _popupYPositionOffset), ())
};

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT {
using Common::UI::Popups::Presenters::PopupViewPresenter;
}
