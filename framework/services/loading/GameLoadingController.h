#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/ui/controls/ProgressBar.h"
#include "engine/ui/text/Label.h"
#include "framework/backend/errors/IGameErrorHandler.h"
#include "framework/backend/login/ILogin.h"
#include "framework/gui/control/UIViewController.h"
#include "framework/services/loading/LoadingOperation.h"

namespace Quarrow::AppEvents {
class IAppEvents;
}
namespace Quarrow::Crash {
class ICrashReporter;
}
namespace Quarrow::Locale {
class Localization;
}

namespace Quarrow::GameLoading {

/// A bar with a line of text. The template may lack either.
class GameLoadingBarController final : public Engine::Component {
 public:
  /// From 0 to 1.
  float GetPercent() const { return _slider ? _slider->GetValue() : 0; }
  void SetPercent(float percent);
  std::string GetMessage() const { return _log ? _log->GetText() : ""; }
  void SetMessage(const std::string& message);

 private:
  Engine::OptionalRef<Engine::ProgressBar> _slider;
  Engine::OptionalRef<Engine::Label> _log;

  BOOST_DESCRIBE_CLASS(GameLoadingBarController, (), (), (), (_slider, _log))
};

/// The framework's loading screen, for a game that has none of its own. It runs operations one after the
/// other, among them the login, shows their progress and their errors, and announces once that the game has
/// loaded.
class GameLoadingController : public GUIControl::UIViewController {
 public:
  static constexpr const char* kTemplate = "GameLoading/LoadingScreen";
  static constexpr const char* ReleaseMessageKey = "gameloading.release_message_{0}";
  /// In seconds: what the login and the sending of crash reports are expected to take.
  static constexpr float FakeLoginDuration = 2;

  // To be set before the view loads. Each may be left out.
  Engine::Ref<Quarrow::Login::ILogin> Login;
  Engine::Ref<Locale::Localization> Localization;
  Engine::Ref<Quarrow::AppEvents::IAppEvents> AppEvents;
  Engine::Ref<Crash::ICrashReporter> CrashReporter;
  std::shared_ptr<IGameErrorHandler> ErrorHandler;
  /// Holds the announcement back. The announcement sets it.
  bool Paused = false;

  /// Once the operations have begun, it is the next to run.
  void RegisterOperation(std::shared_ptr<ILoadingOperation> operation);
  /// Null before the first and after the last.
  ILoadingOperation* GetCurrentOperation() const;
  bool HasFinishedCurrentOperation() const;
  /// One with an expected duration goes by the time, until it has finished.
  float GetCurrentOperationProgress() const;
  /// From 0 to 1. Operations weigh what they are expected to take, or all the same where one has no idea.
  float GetProgress() const;
  bool AreAllOperationsLoaded() const;
  /// The operation's own while debugging, and otherwise the one for players.
  std::string GetMessage() const;
  std::string GetReleaseMessage() const;

 protected:
  virtual void OnAllOperationsLoaded();
  /// The bar's message has changed.
  virtual void OnOperationChange(ILoadingOperation&) {}
  virtual void OnOperationEnd(ILoadingOperation&) {}
  virtual void OnOperationStart(ILoadingOperation& operation) { operation.Start(); }
  /// Starts every operation again. They keep their progress.
  virtual void Restart() { _currentOperationIndex = -1; }

  void OnLoad() override;
  void OnAppearing() override;
  void OnDisappearing() override;
  void OnFrame() override;

 private:
  void StartNextOperation();
  void Announce(LoadingOperation& operation, std::string message);
  void SendCrashes();
  void LogIn();
  void OnLoginEnd(const Base::Error& error);
  void OnLoginError(Quarrow::Login::ErrorType type, const Base::Error& error,
                    const std::shared_ptr<Attributes::Attr>& data);
  /// Keeps the loading from ending until the returned operation is finished.
  std::shared_ptr<LoadingOperation> HoldFor(std::string message);

  Engine::OptionalRef<Engine::SceneObject> _progressContainer;
  Engine::Ref<GameLoadingBarController> _loadingBar;
  int _releaseMessageAmount = 5;

  std::vector<std::shared_ptr<ILoadingOperation>> _operations;
  int _currentOperationIndex = -1;
  /// In seconds.
  float _currentOperationDuration = 0;
  std::shared_ptr<LoadingOperation> _loginOperation;
  std::shared_ptr<LoadingOperation> _sendCrashesBeforeLoginOperation;

  BOOST_DESCRIBE_CLASS(GameLoadingController, (GUIControl::UIViewController), (Paused), (),
                       (_progressContainer, _loadingBar, _releaseMessageAmount))
};

}  // namespace Quarrow::GameLoading
