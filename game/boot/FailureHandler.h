#pragma once

#include <memory>
#include <string>

#include "game/services/backend/ILoginService.h"
#include "game/ui/views/BaseViewController.h"

namespace KT::BuildMap::UI::SplashScreen::Controllers {
class SplashViewController;
}
namespace KT::Common::Services::Providers {
struct GameStateParsingErrorArgs;
}

namespace KT::Common::Services {

/// Answers what goes wrong with the backend. A failed login is shown on the splash screen, whose button tries
/// again; a failure in play is shown in a popup, whose button restarts the game.
class FailureHandler final : public Watched {
 public:
  using Splash = BuildMap::UI::SplashScreen::Controllers::SplashViewController;

  /// Without a splash screen a failed login restarts the game at once.
  FailureHandler(ILoginService& login, Providers::BackendGameStateProvider& state, Splash* splash);

  /// The login has succeeded, but the first scene can't be had. Without a text, the connection is to blame.
  void OnFirstSceneFailed(const std::string& title = {}, const std::string& text = {});

 private:
  void OnLoginError(Quarrow::Login::ErrorType errorType, const Quarrow::Base::Error& errorMsg,
                    const ILoginService::AttrPointer& data);
  void OnForceUpgradeRequired(const std::string& storeUrl);
  void OnGameStateParsingError(const Providers::GameStateParsingErrorArgs& e);
  void OnGameStateSyncError();
  void OnGameDataChanged();
  void RetryLogin();
  /// Until the restart it comes back in each new scene, since it goes with the one in which it was shown.
  void ShowPopup();

  ILoginService& _login;
  Ref<Splash> _splash;
  /// What the button of the splash screen's popup does.
  Callback<void()> _splashButton;
  /// Several failures may come of one cause, and one popup tells of them all.
  std::shared_ptr<BaseViewController> _popup;
};

}  // namespace KT::Common::Services
