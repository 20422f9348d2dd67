#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "framework/core/IDisposable.h"

namespace Quarrow::Alert {

/// Takes the index of the button that was pressed.
using ResultDelegate = Engine::Callback<void(int)>;

/// A message that the player must answer. The one in the container is a prototype:
///
///     const auto alert = prototype->Clone();
///     alert->SetMessage("Restart now?");
///     alert->SetButtons({"Yes", "No"});
///     alert->Show({this, &Settings::OnAnswer});
///
/// A shown alert keeps itself alive until its callback has returned. `Dispose` closes it.
class IAlertView : public virtual IDisposable {
 public:
  /// An absent text hides its label; an empty one doesn't.
  using Text = std::optional<std::string>;

  virtual void SetMessage(Text message) = 0;
  virtual void SetTitle(Text title) = 0;
  /// A short text that is shown with the message, such as an error code.
  virtual void SetSignature(Text signature) = 0;
  virtual void SetButtons(std::vector<std::string> titles) = 0;
  /// Whether it has a field to type in.
  virtual void SetInput(bool hasInput) = 0;
  virtual std::string GetInputText() const = 0;
  /// Throws for an alert without buttons.
  virtual void Show(ResultDelegate callback) = 0;
  virtual std::shared_ptr<IAlertView> Clone() const = 0;
};

}  // namespace Quarrow::Alert
