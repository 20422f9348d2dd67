/*
 * Chooses between the system's alert and the engine's own, and binds the choice as the prototype
 * for `AlertBridge`. It also gives the engine's alerts their way onto the screen: through the
 * popup stack if the container has one, otherwise directly by their controller.
 */
#include "framework/services/alert/AlertInstaller.h"

#include "engine/platform/Platform.h"
#include "framework/gui/control/UIStackController.h"
#include "framework/services/alert/AlertBridge.h"
#include "framework/services/alert/EngineAlertView.h"
#include "framework/services/alert/NativeAlertViews.h"

namespace Quarrow::Alert {

ENGINE_REGISTER([] { Engine::Register<AlertInstaller>("Quarrow.Alert.AlertInstaller"); });

static void ShowEngineAlert(Dependency::DependencyContainer& container, Engine::SceneObject& alert) {
  auto* controller = alert.Get<GUIControl::UIViewController>();
  if (auto* popups = Resolve<GUIControl::UIStackController>(container)) {
    popups->Push(controller);
  } else {
    Engine::Require(controller)->Show();
  }
}

static void HideEngineAlert(Engine::SceneObject& alert) {
  Engine::Require(alert.Get<GUIControl::UIViewController>())->Hide(true);
}

bool AlertInstaller::IsNativeViewAvailable() {
  return Engine::GetPlatform() == Engine::Platform::Android;
}

void AlertInstaller::InstallBindings() {
  auto& container = GetContainer();
  // Both delegates are static, so all engine alerts share them and the installer that ran last
  // decides. They are set even when the native alert is chosen.
  EngineAlertView::ShowDelegate = {
      &container, [&container](Engine::SceneObject& alert) { ShowEngineAlert(container, alert); }};
  EngineAlertView::HideDelegate = &HideEngineAlert;
  if (Settings.UseNativeAlert) {
    Rebind<IAlertView>(container).ToSingle<AlertView>();
  } else {
    Rebind<IAlertView>(container).ToInstance(Engine::Make<EngineAlertView>(Settings.EngineAlertViewPrefab));
  }
  // A lookup and not a second binding, so what gets disposed is the same alert that `IAlertView`
  // resolves to.
  Bind<IDisposable>(container).ToLookup<IAlertView>();
  ScriptEvents::BindBridge<ScriptEvents::AlertBridge, IAlertView>(container);
}

}  // namespace Quarrow::Alert
