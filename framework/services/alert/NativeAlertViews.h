#pragma once

#include "engine/core/Ref.h"
#include "framework/services/alert/BaseAlertView.h"

namespace Quarrow::Utils {
class NativeCallsHandler;
}

/// Alerts that the phone's system draws. A clone has the texts of its original.
namespace Quarrow::Alert {

/// The dialog is built and answered on the phone's interface thread; the answer reaches the caller on the
/// main one. Up to three titles become buttons, and more a list.
class AndroidAlertView final : public BaseAlertView {
 public:
  /// As it stood when a button was pressed.
  std::string GetInputText() const override { return _inputText; }
  void Show(ResultDelegate callback) override;
  void Dispose() override;
  std::shared_ptr<IAlertView> Clone() const override;

 private:
  class Dialog;

  std::weak_ptr<Dialog> _dialog;
  ResultDelegate _callback;
  std::string _inputText;
};

/// The native alert of the platform that the client is built for.
using AlertView = AndroidAlertView;

class IosAlertView final : public BaseAlertView {
 public:
  /// Throws on any other platform.
  explicit IosAlertView(Utils::NativeCallsHandler* nativeHandler);

  std::string GetInputText() const override { return _inputText; }
  void Show(ResultDelegate callback) override;
  /// The plugin's answer: the button's index, and after a blank what was typed.
  void ResultMessage(const std::string& text);
  void Dispose() override;
  std::shared_ptr<IAlertView> Clone() const override;

 private:
  /// Gives up the hold that a shown alert has on itself.
  [[nodiscard]] std::shared_ptr<BaseAlertView> StopListening();

  Engine::Ref<Utils::NativeCallsHandler> _nativeHandler;
  std::shared_ptr<BaseAlertView> _whileShown;
  ResultDelegate _callback;
  std::string _inputText;
};

}  // namespace Quarrow::Alert
