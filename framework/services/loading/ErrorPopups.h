#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/ui/controls/Button.h"
#include "engine/ui/text/Label.h"
#include "framework/gui/control/UIViewController.h"

namespace Quarrow::Alert {
class IAlertView;
}
namespace Quarrow::Locale {
class Localization;
}

/// The popups of the framework's loading screen.
namespace Quarrow::GameLoading {

/// A title, a message, and the code by which support knows the error.
class SignedPopupController : public GUIControl::UIViewController {
 public:
  /// An absent text hides its label or button. One that the template lacks is passed over.
  using Text = std::optional<std::string>;

  void SetTitleText(const Text& text) { Display(_titleLabel.Get(), _titleLabel.Get(), text); }
  void SetMessageText(const Text& text) { Display(_messageLabel.Get(), _messageLabel.Get(), text); }
  void SetSignature(const Text& text) { Display(_signatureLabel.Get(), _signatureLabel.Get(), text); }

 protected:
  /// Shows or hides the object of `part`, and writes into `label`.
  static void Display(Engine::Component* part, Engine::Label* label, const Text& text);

 private:
  Engine::OptionalRef<Engine::Label> _titleLabel;
  Engine::OptionalRef<Engine::Label> _messageLabel;
  Engine::OptionalRef<Engine::Label> _signatureLabel;

  BOOST_DESCRIBE_CLASS(SignedPopupController, (GUIControl::UIViewController), (), (),
                       (_titleLabel, _messageLabel, _signatureLabel))
};

/// Says that the backend is being worked on, in the words that it is given.
class MaintenanceModePopupController final : public SignedPopupController {
 public:
  static constexpr const char* kTemplate = "GameLoading/MaintenanceModePopup";

  void SetButtonText(const Text& text);
  void OnButtonClicked();

  Engine::Callback<void()> Dismissed;

 private:
  Engine::OptionalRef<Engine::Label> _buttonLabel;

  BOOST_DESCRIBE_CLASS(MaintenanceModePopupController, (SignedPopupController), (OnButtonClicked), (),
                       (_buttonLabel))
};

/// Says that the account can't be recovered, and offers to write to support or to restart. It never closes.
class InvalidSecurityTokenPopupController final : public SignedPopupController {
 public:
  static constexpr const char* kTemplate = "GameLoading/InvalidSecurityTokenPopup";

  void SetContactButtonText(const Text& text) { DisplayButton(_contactButton.Get(), text); }
  void SetRestartButtonText(const Text& text) { DisplayButton(_restartButton.Get(), text); }
  void OnContactButtonPressed();
  /// Asks the player first.
  void OnRestartButtonPressed();

  /// Without one, the texts are the built-in ones.
  Engine::Ref<Locale::Localization> Localization;
  /// Is cloned for the question; without one it is the default alert.
  std::shared_ptr<Alert::IAlertView> AlertView;
  Engine::Callback<void()> Restart;

 private:
  void OnLoad() override;
  static void DisplayButton(Engine::Button* button, const Text& text);
  std::string GetText(std::string_view key, std::string_view standard) const;

  Engine::OptionalRef<Engine::Button> _contactButton;
  Engine::OptionalRef<Engine::Button> _restartButton;
  /// Of the letter to support.
  std::string _contactEmail;
  std::string _subject;
  std::string _defaultBody;

  BOOST_DESCRIBE_CLASS(InvalidSecurityTokenPopupController, (SignedPopupController),
                       (OnContactButtonPressed, OnRestartButtonPressed), (),
                       (_contactButton, _restartButton, _contactEmail, _subject, _defaultBody))
};

/// One text and one button.
class GameLoadingErrorPopupController final : public GUIControl::UIViewController {
 public:
  static constexpr const char* kTemplate = "GameLoading/ErrorPopup";

  void OnButtonClicked();

  /// Read once, when the view loads.
  std::string Text;
  /// As the hide begins.
  Engine::Event<> Dismissed;

 private:
  void OnLoad() override;

  Engine::Ref<Engine::Label> _message;

  BOOST_DESCRIBE_CLASS(GameLoadingErrorPopupController, (GUIControl::UIViewController), (OnButtonClicked), (),
                       (_message))
};

}  // namespace Quarrow::GameLoading
