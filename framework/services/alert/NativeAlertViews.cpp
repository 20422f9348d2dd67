/*
 * Shows alerts through the phone's own dialogs and brings back the index of the answer and the
 * typed text. On Android, Show hands a Dialog to the interface thread, which builds it; a press
 * arrives on that thread and is posted to the engine's world, where the callback runs. On iOS,
 * Show calls the plugin, and the answer comes as a text message through the native calls handler.
 * A shown alert stays alive through the Dialog on Android, and through a pointer to itself on iOS.
 */
#include "framework/services/alert/NativeAlertViews.h"

#include "engine/platform/StandIn.h"
#include "engine/scene/World.h"
#include "framework/core/platform/AndroidContext.h"
#include "framework/core/platform/IosPlugin.h"
#include "framework/core/platform/NativeCallsHandler.h"
#include "framework/core/text/NumberText.h"
#include "framework/core/text/StringUtils.h"

namespace Quarrow::Alert {
namespace {

using Base::AndroidContext::CurrentActivity;
using Base::AndroidContext::Handle;
using Engine::PlatformArguments;
using Listener = Utils::NativeCallsHandler::ArgumentListener;

constexpr const char* kOnlyOnIos = "IosAlertView is only supported on Ios";

/// An object of ours with one method, for the phone's side to call.
Handle MakeProxy(const char* method, std::function<void(const PlatformArguments&)> call) {
  return Engine::StandIn::Make({{method, [call = std::move(call)](const PlatformArguments& arguments) {
                                   call(arguments);
                                   return Engine::PlatformValue();
                                 }}});
}

void RunOnInterfaceThread(std::function<void()> task) {
  Base::AndroidContext::RunOnMainThread(
      MakeProxy("run", [task = std::move(task)](const PlatformArguments&) { task(); }));
}

}  // namespace

// ---- Android ----

/// All that the interface thread touches. The phone's listeners hold it, and it holds the alert.
class AndroidAlertView::Dialog final : public std::enable_shared_from_this<Dialog> {
 public:
  // Copies the content, so that later changes to the alert don't reach the interface thread. The
  // copy is read through _view, which must stay declared before _content.
  explicit Dialog(std::shared_ptr<AndroidAlertView> view)
      : _view(std::move(view)), _content(_view->_content) {}

  void Build() {
    const Handle builder = Engine::NewPlatformObject("android.app.AlertDialog$Builder", {CurrentActivity()});
    // Otherwise the back key could close the dialog without any click listener being called.
    builder->Call("setCancelable", {false});
    if (_content.Title) builder->Call("setTitle", {*_content.Title});
    // A signature is drawn only behind a message: "Failed" and "E7" become "Failed (E7)".
    if (_content.Message)
      builder->Call("setMessage",
                    {*_content.Message + (_content.Signature ? " (" + *_content.Signature + ')' : "")});
    if (_content.HasInput) {
      _inputView = Engine::NewPlatformObject("android.widget.EditText", {CurrentActivity()});
      builder->Call("setView", {_inputView});
    }
    AddButtons(*builder);
    _shown = Engine::AsObject(builder->Call("show", {}));
  }

  void Dismiss() {
    if (_shown) std::exchange(_shown, nullptr)->Call("dismiss", {});
  }

 private:
  void AddButtons(Engine::PlatformObject& builder) {
    static constexpr const char* kSetters[] = {"setPositiveButton", "setNegativeButton", "setNeutralButton"};
    const std::vector<std::string>& titles = _content.Buttons;
    if (titles.size() > std::size(kSetters)) {
      builder.Call("setItems", {titles, MakeClickListener(std::nullopt)});
    } else {
      for (int i = 0; i < std::ssize(titles); i++)
        builder.Call(kSetters[i], {titles[i], MakeClickListener(i)});
    }
  }

  /// A list tells the index of its choice; the system's numbers for buttons are not ours.
  Handle MakeClickListener(std::optional<int> index) {
    // The second button arrives as -2 in argument 1, so the captured index 1 is used instead; the
    // third row of a list arrives as 2, which is taken as it is.
    return MakeProxy("onClick", [self = shared_from_this(), index](const PlatformArguments& arguments) {
      self->Answer(index ? *index : Engine::Take<std::int32_t>(arguments, 1));
    });
  }

  void Answer(int index) {
    std::string typed;
    if (_inputView)
      typed = Engine::AsText(Engine::AsObject(_inputView->Call("getText", {}))->Call("toString", {}));
    _shown = nullptr;  // the system closes it
    Engine::World::Get().Post([view = _view, index, typed] {
      // The text is set first, so that the callback can read it with GetInputText. The callback is
      // taken out before it is called, so it may show the alert again without losing the new one.
      view->_inputText = typed;
      std::exchange(view->_callback, {})(index);
    });
  }

  std::shared_ptr<AndroidAlertView> _view;
  AlertContent _content;
  Handle _inputView;
  Handle _shown;
};

void AndroidAlertView::Show(ResultDelegate callback) {
  RequireButtons();
  // Closes an earlier dialog of this alert. It has to come before the next line, because Dispose
  // clears the callback.
  Dispose();
  _callback = std::move(callback);
  const auto dialog =
      std::make_shared<Dialog>(std::static_pointer_cast<AndroidAlertView>(shared_from_this()));
  _dialog = dialog;
  RunOnInterfaceThread([dialog] { dialog->Build(); });
}

void AndroidAlertView::Dispose() {
  _callback = nullptr;
  // The pointer is weak because the dialog holds the alert; a strong one would close a cycle.
  if (const auto dialog = std::exchange(_dialog, {}).lock())
    RunOnInterfaceThread([dialog] { dialog->Dismiss(); });
}

std::shared_ptr<IAlertView> AndroidAlertView::Clone() const {
  const auto clone = Engine::Make<AndroidAlertView>();
  clone->_content = _content;
  clone->_inputText = _inputText;
  return clone;
}

// ---- iOS ----

IosAlertView::IosAlertView(Utils::NativeCallsHandler* nativeHandler) : _nativeHandler(nativeHandler) {
  if (Engine::GetPlatform() != Engine::Platform::Ios) throw Engine::NotImplementedError(kOnlyOnIos);
}

void IosAlertView::Show(ResultDelegate callback) {
  RequireButtons();
  Base::IosPlugin::Call(
      "QWEngineAlertViewShow",
      {_content.Message.value_or(""), _content.Title.value_or(""), _content.Signature.value_or(""),
       Utils::StringUtils::Join(_content.Buttons, "|"), _content.HasInput},
      kOnlyOnIos);
  // An alert that is shown again while it waits must not register its listener twice.
  if (!_whileShown)
    _nativeHandler->RegisterListener("ResultMessage", Listener(this, &IosAlertView::ResultMessage));
  _whileShown = shared_from_this();
  _callback = std::move(callback);
}

// "1 John Doe" gives index 1 and the text "John Doe"; "2" alone gives an empty text, and an index
// that can't be parsed counts as 0. A message that comes after Dispose is dropped.
void IosAlertView::ResultMessage(const std::string& text) {
  const auto self = StopListening();
  if (!self) return;
  const std::size_t blank = text.find(' ');
  _inputText = blank == std::string::npos ? std::string() : text.substr(blank + 1);
  std::exchange(_callback,
                {})(Utils::NumberText::ParseInteger<std::int32_t>(text.substr(0, blank)).value_or(0));
}

// The caller must keep the result for as long as it uses the alert, since it may be the last
// pointer to it.
std::shared_ptr<BaseAlertView> IosAlertView::StopListening() {
  if (_nativeHandler)
    _nativeHandler->RemoveListener("ResultMessage", Listener(this, &IosAlertView::ResultMessage));
  return std::exchange(_whileShown, nullptr);
}

void IosAlertView::Dispose() {
  if (const auto self = StopListening()) Base::IosPlugin::Call("QWEngineAlertViewHide", {}, kOnlyOnIos);
}

std::shared_ptr<IAlertView> IosAlertView::Clone() const {
  const auto clone = Engine::Make<IosAlertView>(_nativeHandler.Get());
  clone->_content = _content;
  return clone;
}

}  // namespace Quarrow::Alert
