#pragma once

#include "framework/gui/control/UIViewController.h"
#include "framework/services/alert/IAlertView.h"

namespace Engine {
class Button;
class Label;
class TextInput;
class Widget;
}  // namespace Engine

namespace Quarrow::Alert {

/// The screen of a drawn alert.
class BaseEngineAlertViewController : public GUIControl::UIViewController {
 public:
  /// With the index of the button that was pressed.
  Engine::Event<int> Result;
  /// The alert that waits for the answer, which nobody else needs to hold meanwhile.
  std::shared_ptr<IAlertView> Asker;

  virtual void SetMessageText(const IAlertView::Text& text) = 0;
  virtual void SetTitleText(const IAlertView::Text& text) = 0;
  virtual void SetSignature(const IAlertView::Text& text) = 0;
  virtual void SetInputEnabled(bool isEnabled) = 0;
  virtual std::string GetInputText() const = 0;
  virtual void SetButtonTitles(const std::vector<std::string>& titles) = 0;

  BOOST_DESCRIBE_CLASS(BaseEngineAlertViewController, (UIViewController), (), (), ())
};

/// Its template may lack any label, and the input field.
class EngineAlertViewController final : public BaseEngineAlertViewController {
 public:
  void SetMessageText(const IAlertView::Text& text) override;
  void SetTitleText(const IAlertView::Text& text) override;
  void SetSignature(const IAlertView::Text& text) override;
  void SetInputEnabled(bool isEnabled) override;
  std::string GetInputText() const override;
  /// They share the width of the row, and replace those that are there.
  void SetButtonTitles(const std::vector<std::string>& titles) override;
  void OnButtonClicked(int index) { Result(index); }

 private:
  /// An alert that nobody has placed goes in front of the interface.
  void OnLoad() override;
  void PlaceButtons();

  Engine::OptionalRef<Engine::Label> _titleLabel;
  Engine::OptionalRef<Engine::Label> _messageLabel;
  Engine::OptionalRef<Engine::Label> _signatureLabel;
  Engine::OptionalRef<Engine::TextInput> _inputLabel;
  /// The row in which the buttons stand.
  Engine::Ref<Engine::Widget> _buttons;
  Engine::Ref<Engine::SceneObject> _buttonPrefab;
  int _buttonSeparation = 0;

  BOOST_DESCRIBE_CLASS(EngineAlertViewController, (BaseEngineAlertViewController), (), (),
                       (_titleLabel, _messageLabel, _signatureLabel, _inputLabel, _buttons, _buttonPrefab,
                        _buttonSeparation))
};

class EngineAlertViewButton final : public Engine::Component {
 public:
  /// The index of its title, with which `Clicked` is raised.
  int Position = 0;
  Engine::Event<int> Clicked;

  void SetText(const std::string& text);
  void OnClicked() { Clicked(Position); }

 private:
  void OnWake() override;

  Engine::Ref<Engine::Label> _label;
  Engine::Ref<Engine::Button> _button;

  BOOST_DESCRIBE_CLASS(EngineAlertViewButton, (), (), (), (_label, _button))
};

}  // namespace Quarrow::Alert
