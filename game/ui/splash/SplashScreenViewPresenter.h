#pragma once

#include "engine/ui/layout/Grid.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Panel.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::SplashScreen::Presenters {

/// The first picture of the game. It shows one of three faces: the bar, an error with its button, or the
/// popup that offers to contact support.
class SplashScreenViewPresenter final : public BaseViewPresenter {
 public:
  /// The button of either popup that tries again.
  Event<> ButtonClicked;
  Event<> ContactUsCLicked;
  void OnButtonClicked() { ButtonClicked(); }
  void OnContactUsButtonClicked() { ContactUsCLicked(); }

  void SetVersionText(const std::string& version);
  /// Shown only where there is one.
  void SetServerUrl(const std::string& url);

  /// The bar, emptied.
  void ShowLoadingScreen();
  bool IsLoadingScreenShown() const { return _barFillContainerWidget->GetObject()->IsActive(); }
  /// Dots run behind it.
  void SetLoadingLabelText(std::string text);
  /// The bar glides to this share of its length.
  void UpdateBar(float perc);
  int GetBarWidth(float perc) const;

  void ShowLoginFailedPopup(std::string title, std::string message, std::string buttonText,
                            const std::string& signature);
  /// Without support it only offers to try again.
  void ShowContactUsPopup(bool hasSupport);

 private:
  void AwakeEngineMsg() override;
  void OnDestroyEngineMsg() override;
  float PlayShowTransition() override;
  float PlayHideTransition() override;
  void OnFrame() override;
  void ShowFace(const Widget& face);
  /// Also above a loading screen.
  void ShowNotice(const Widget& notice);

  Ref<Widget> _barFillContainerWidget;
  Ref<Widget> _progressBarFill;
  Ref<Widget> _backProgressBarFill;
  Ref<Label> _loadingLabel;
  Ref<Label> _versionLabel;
  Ref<Label> _serverUrlLabel;
  /// Holds both popups.
  Ref<Panel> _notices;
  Ref<Widget> _connectionErrorPopup;
  Ref<Label> _titleLabel;
  Ref<Label> _messageLabel;
  Ref<Label> _signatureLabel;
  Ref<Label> _buttonTextLabel;
  Ref<Widget> _contactUsPopup;
  Ref<Engine::Grid> _answers;
  Ref<SceneObject> _contactUs;

  std::string _loadingText;
  std::size_t _dots = 0;
  double _nextDotTime = 0;
  int _targetWidth = 0;
  std::optional<double> _barStartTime;

  BOOST_DESCRIBE_CLASS(SplashScreenViewPresenter, (BaseViewPresenter),
                       (OnButtonClicked, OnContactUsButtonClicked), (),
                       (_barFillContainerWidget, _progressBarFill, _backProgressBarFill, _loadingLabel,
                        _versionLabel, _serverUrlLabel, _notices, _connectionErrorPopup, _titleLabel,
                        _messageLabel, _signatureLabel, _buttonTextLabel, _contactUsPopup, _answers,
                        _contactUs))
};

}  // namespace KT::BuildMap::UI::SplashScreen::Presenters
