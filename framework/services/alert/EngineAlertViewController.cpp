/*
 * Fills an alert's template with texts and buttons, and reports a press as the index of its title.
 * SetButtonTitles copies the prefab once for each title and PlaceButtons spreads the copies over
 * the row; a press then goes from the engine's button through EngineAlertViewButton::Clicked to
 * OnButtonClicked, which raises Result. OnLoad finds a place in the interface for an alert that
 * has none.
 */
#include "framework/services/alert/EngineAlertViewController.h"

#include <bit>

#include "engine/render/Camera.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/TextInput.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Panel.h"
#include "framework/gui/control/UIViewControllerFactory.h"

namespace Quarrow::Alert {

using Engine::SceneObject;
using GUIControl::MissingComponentError;

ENGINE_REGISTER([] {
  Engine::Register<EngineAlertViewController>("Quarrow.Alert.EngineAlertViewController");
  Engine::Register<EngineAlertViewButton>("Quarrow.Alert.EngineAlertViewButton");
});

// Switches the label's whole object, so a later text brings back a label that an absent one has
// hidden.
static void ShowText(const Engine::Ref<Engine::Label>& label, const IAlertView::Text& text) {
  if (!label) return;
  label->GetObject()->SetIsActive(text.has_value());
  if (text) label->SetText(*text);
}

void EngineAlertViewController::SetMessageText(const IAlertView::Text& text) {
  ShowText(_messageLabel, text);
}
void EngineAlertViewController::SetTitleText(const IAlertView::Text& text) {
  ShowText(_titleLabel, text);
}
void EngineAlertViewController::SetSignature(const IAlertView::Text& text) {
  ShowText(_signatureLabel, text);
}

void EngineAlertViewController::SetInputEnabled(bool isEnabled) {
  if (_inputLabel) _inputLabel->GetObject()->SetIsActive(isEnabled);
}

std::string EngineAlertViewController::GetInputText() const {
  return _inputLabel ? _inputLabel->GetValue() : std::string();
}

void EngineAlertViewController::SetButtonTitles(const std::vector<std::string>& titles) {
  // The checks come before the first change, so a throw leaves the earlier buttons in place.
  if (!_buttons) throw MissingComponentError("Buttons container widget not set.");
  if (titles.empty()) throw MissingComponentError("No buttons defined.");
  if (!_buttonPrefab) throw MissingComponentError("Could not load button prefab.");

  SceneObject& row = *_buttons->GetObject();
  for (SceneObject* earlier : row.GetChildren()) Engine::Destroy(earlier);
  for (int i = 0; i < std::ssize(titles); i++) {
    SceneObject* copy = Instantiate(*_buttonPrefab.Get());
    copy->SetName(_buttonPrefab->GetName() + " (" + titles[i] + ')');
    copy->SetParent(&row, false);
    copy->SetLayerBelow(row.GetLayer());
    if (auto* button = copy->Get<EngineAlertViewButton>()) {
      button->SetText(titles[i]);
      button->Position = i;
      button->Clicked.Add({this, &EngineAlertViewController::OnButtonClicked});
    }
  }
  PlaceButtons();
  row.SetIsActive(true);
}

void EngineAlertViewController::PlaceButtons() {
  const std::vector<SceneObject*> buttons = _buttons->GetObject()->GetChildren();
  const int count = static_cast<int>(buttons.size());
  // The gaps are taken off before the rest is shared: a row of 620 with a separation of 20 and
  // three buttons leaves (620 - 40) / 3 = 193 for each. The count must not be zero.
  const int widest = (_buttons->GetWidth() - _buttonSeparation * (count - 1)) / count;
  for (int i = 0; i < count; i++) {
    auto* widget = buttons[i]->Get<Engine::Widget>();
    if (!widget) continue;
    widget->SetWidth(std::min(widget->GetWidth(), widest));
    const auto step = static_cast<float>(widget->GetWidth() + _buttonSeparation);
    // Centres the buttons on the row's origin: with a step of 200, two stand at -100 and 100,
    // three at -200, 0 and 200.
    buttons[i]->GetTransform().SetLocalPosition({step * static_cast<float>(2 * i + 1 - count) / 2, 0, 0});
  }
}

void EngineAlertViewController::OnLoad() {
  if (GetObject()->GetParent() || GetParentController()) return;
  const std::vector<Engine::UICamera*> cameras = Engine::UICamera::GetAll();
  auto* root = cameras.empty() ? nullptr : cameras.front()->GetObject()->FindAbove<Engine::UIRoot>();
  if (!root) return;
  SetParent(root->GetObject());
  // Takes the lowest layer that the camera draws: a mask of 32 gives layer 5.
  GetObject()->SetLayerBelow(std::countr_zero(cameras.front()->GetCamera()->GetMask()));
  // In front of the alerts that are open already, too.
  if (auto* own = Get<Engine::Panel>()) {
    // The depth only rises here, so one pass is enough: from 0, with others at 3, 7 and 5, it goes
    // to 4, then 8, and stays.
    for (const Engine::Panel* other : Engine::Panel::GetAll()) {
      if (other != own && other->GetDepth() >= own->GetDepth()) own->SetDepth(other->GetDepth() + 1);
    }
  }
}

void EngineAlertViewButton::SetText(const std::string& text) {
  _label->SetText(text);
}

// Position is read at the press, so it may be set after this has run.
void EngineAlertViewButton::OnWake() {
  _button->Clicked.Add({this, &EngineAlertViewButton::OnClicked});
}

}  // namespace Quarrow::Alert
