#pragma once

#include "framework/services/alert/IAlertView.h"

namespace Quarrow::Alert {

/// What an alert shows.
struct AlertContent {
  IAlertView::Text Message, Title, Signature;
  std::vector<std::string> Buttons;
  bool HasInput = false;
};

/// Keeps what is set until the alert is shown. Alerts are made with `Engine::Make`.
class BaseAlertView : public IAlertView,
                      public Engine::Watched,
                      public std::enable_shared_from_this<BaseAlertView> {
 public:
  void SetMessage(Text message) override { _content.Message = std::move(message); }
  void SetTitle(Text title) override { _content.Title = std::move(title); }
  void SetSignature(Text signature) override { _content.Signature = std::move(signature); }
  void SetButtons(std::vector<std::string> titles) override { _content.Buttons = std::move(titles); }
  void SetInput(bool hasInput) override { _content.HasInput = hasInput; }

 protected:
  /// Nobody could close an alert without them.
  void RequireButtons() const {
    if (_content.Buttons.empty()) throw Engine::InvalidOperationError("No buttons defined.");
  }

  AlertContent _content;
};

}  // namespace Quarrow::Alert
