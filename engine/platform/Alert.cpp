/*
 * Plays Android's alert dialog and text field within the program. One `Alert` serves as both
 * builder and dialog: calls by name fill in its texts and buttons, `show` puts it among the open
 * ones, and `Press` closes it and tells the listener. Both classes are registered while statics
 * are built.
 */
#include "engine/platform/Alert.h"

#include "engine/platform/StandIn.h"

namespace Engine {
namespace {

struct Alerts {
  // Weak, so that being listed here keeps no alert alive; `Open` does.
  std::vector<std::weak_ptr<Alert>> Made;
  std::vector<std::shared_ptr<Alert>> Open;

  static Alerts& Get() {
    static Alerts alerts;
    return alerts;
  }
  // Turns a bare `this` into a shared pointer; null for an alert that the registered class didn't
  // make.
  std::shared_ptr<Alert> Find(const Alert* alert) {
    for (const std::weak_ptr<Alert>& one : Made) {
      if (const std::shared_ptr<Alert> found = one.lock(); found.get() == alert) return found;
    }
    return nullptr;
  }
};

const struct AlertClasses {
  AlertClasses() {
    const auto make = [](const PlatformArguments&) -> std::shared_ptr<PlatformObject> {
      const auto alert = Make<Alert>();
      std::vector<std::weak_ptr<Alert>>& made = Alerts::Get().Made;
      std::erase_if(made, [](const std::weak_ptr<Alert>& one) { return one.expired(); });
      made.push_back(alert);
      return alert;
    };
    RegisterPlatformClass("android.app.AlertDialog$Builder", {make, nullptr});
    const auto makeInput = [](const PlatformArguments&) {
      // Both calls share this string, so `getText` sees what `setText` stored.
      const auto text = std::make_shared<std::string>();
      return StandIn::Make({{"setText",
                             [text](const PlatformArguments& arguments) {
                               *text = Take<std::string>(arguments, 0);
                               return PlatformValue();
                             }},
                            {"getText", [text](const auto&) {
                               return StandIn::Make({{"toString", [text](const auto&) { return *text; }}});
                             }}});
    };
    RegisterPlatformClass("android.widget.EditText", {makeInput, nullptr});
  }
} alertClasses;

}  // namespace

std::vector<std::shared_ptr<Alert>> Alert::GetOpen() {
  return Alerts::Get().Open;
}

std::string Alert::GetInput() const {
  if (!_input) return {};
  const auto text = As<std::shared_ptr<PlatformObject>>(_input->Call("getText", {}));
  return As<std::string>(text->Call("toString", {}));
}

void Alert::SetInput(const std::string& text) {
  if (_input) _input->Call("setText", {text});
}

void Alert::Press(std::size_t button) {
  // Copied and held first, since dismissing takes the alert off the open list, perhaps with its
  // last owner. It is closed before the listener runs, so a listener can show another in its
  // place.
  const Answer answer = At(_answers, button);
  const std::shared_ptr<Alert> self = Alerts::Get().Find(this);
  Call("dismiss", {});
  if (answer.Listener) answer.Listener->Call("onClick", {self, answer.Which});
}

PlatformValue Alert::Call(std::string_view method, const PlatformArguments& arguments) {
  // The numbers by which the system names its three buttons.
  static const std::map<std::string, int, std::less<>> kButtons{
      {"setPositiveButton", -1}, {"setNegativeButton", -2}, {"setNeutralButton", -3}};
  using Object = std::shared_ptr<PlatformObject>;
  std::vector<std::shared_ptr<Alert>>& open = Alerts::Get().Open;
  // Texts and answers grow together, so a button's place finds its answer: with the negative
  // button set first, `Press(0)` answers -2.
  if (const auto found = kButtons.find(method); found != kButtons.end()) {
    _buttons.push_back(Take<std::string>(arguments, 0));
    _answers.push_back({Take<Object>(arguments, 1), found->second});
  } else if (method == "setItems") {
    // Items replace what was there and share one listener, which tells them apart by place: the
    // third gives 2.
    _buttons = Take<std::vector<std::string>>(arguments, 0);
    _answers.clear();
    for (std::size_t i = 0; i < _buttons.size(); i++)
      _answers.push_back({Take<Object>(arguments, 1), static_cast<int>(i)});
  } else if (method == "setTitle") {
    _title = Take<std::string>(arguments, 0);
  } else if (method == "setMessage") {
    _message = Take<std::string>(arguments, 0);
  } else if (method == "setView") {
    _input = Take<Object>(arguments, 0);
  } else if (method == "show") {
    open.push_back(Alerts::Get().Find(this));
    return open.back();
  } else if (method == "dismiss") {
    std::erase_if(open, [this](const std::shared_ptr<Alert>& alert) { return alert.get() == this; });
  } else if (method != "setCancelable") {
    return PlatformObject::Call(method, arguments);
  }
  // Giving back the alert lets calls be chained, as on the builder; `setCancelable` does only
  // this.
  return Alerts::Get().Find(this);
}

}  // namespace Engine
