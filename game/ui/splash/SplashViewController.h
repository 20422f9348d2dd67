#pragma once

#include "game/ui/views/BaseViewController.h"

namespace Engine {
class UIRoot;
}
namespace KT::BuildMap::UI::SplashScreen::Presenters {
class SplashScreenViewPresenter;
}
namespace KT::Common::Events {
struct SceneLoadedEvent;
}

namespace KT::BuildMap::UI::SplashScreen::Controllers {

/// The splash screen, from the start to the first scene that says it is ready. It has an interface root of
/// its own, and never enters the stack of visible views.
class SplashViewController final : public BaseViewController {
 public:
  Event<> ButtonClicked;
  Event<> ContactUsClicked;

  SplashViewController& SetVersionText(std::string versionStr);
  SplashViewController& ShowServerUrl(std::string url);
  Engine::UIRoot* GetRoot() const;

  /// `IsShown` and the events follow when the transition has ended.
  void ShowView() override;
  void HideView() override;

  // The way of the bar. None does anything once the view has gone.
  void ShowStartConnection();
  void NotifySuccessfulLogin();
  void UpdateBuildmapLoadProgress(float progress);
  void NotifyBuildmapLoadFinished();

  // These show nothing unless the splash is shown.
  void ShowConnectionErrorPopup(const std::string& errSignature = {});
  /// Of the battle to which the start was to lead.
  void ShowBattleErrorPopup(const std::string& title, const std::string& text);
  void ShowInsecureConnectionPopup();
  void ShowMaintenanceModePopup();
  void ShowForceUpgradeErrorPopup();
  void ShowLoginErrorPopup();

 private:
  void InitViewData() override;
  void CleanViewData() override;
  void OnBuildmapLoadedEvent(const KT::Common::Events::SceneLoadedEvent& event);
  void ShowStep(std::string text, float progress);
  bool CanShowPopup() const { return IsShown() && _presenter; }

  Ref<Presenters::SplashScreenViewPresenter> _presenter;
  std::string _versionText;
  std::string _serverUrl;
};

}  // namespace KT::BuildMap::UI::SplashScreen::Controllers
