#include "framework/services/alert/AlertInstaller.h"

#include "engine/platform/Platform.h"
#include "framework/gui/control/UIStackController.h"
#include "framework/scripts/bridges/AlertBridge.h"
#include "framework/services/alert/EngineAlertView.h"
#include "framework/services/alert/NativeAlertViews.h"

namespace Quarrow::Alert {

static const Engine::Registration registration([] {
  Engine::Register<AlertInstaller>("Quarrow.Alert.AlertInstaller");
});

bool AlertInstaller::IsNativeViewAvailable() {
  return Engine::GetPlatform() == Engine::Platform::Android;
}

void AlertInstaller::InstallBindings() {
  auto& container = GetContainer();
  // Tied to the container, which this installer may outlive; without it, alerts show themselves.
  EngineAlertView::ShowDelegate = {&container,
                                   [this](Engine::SceneObject& alert) { ShowEngineAlert(alert); }};
  EngineAlertView::HideDelegate = {&container,
                                   [this](Engine::SceneObject& alert) { HideEngineAlert(alert); }};
  if (Settings.UseNativeAlert) {
    Rebind<IAlertView>(container).ToSingle<AlertView>();
  } else {
    Rebind<IAlertView>(container).ToInstance(Engine::Make<EngineAlertView>(Settings.EngineAlertViewPrefab));
  }
  Bind<IDisposable>(container).ToLookup<IAlertView>();
  ScriptEvents::BindBridge<ScriptEvents::AlertBridge, IAlertView>(container);
}

void AlertInstaller::ShowEngineAlert(Engine::SceneObject& alert) {
  auto* controller = alert.Get<GUIControl::UIViewController>();
  if (auto* popups = Resolve<GUIControl::UIStackController>(GetContainer())) {
    popups->Push(controller);
  } else {
    Engine::Require(controller)->Show();
  }
}

void AlertInstaller::HideEngineAlert(Engine::SceneObject& alert) {
  Engine::Require(alert.Get<GUIControl::UIViewController>())->Hide(true);
}

}  // namespace Quarrow::Alert
