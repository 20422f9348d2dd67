#pragma once

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "framework/services/alert/BaseAlertView.h"

namespace Engine {
class SceneObject;
}

namespace Quarrow::Alert {

class BaseEngineAlertViewController;

/// An alert that the engine draws from a template. A clone has the same template and no texts.
class EngineAlertView final : public BaseAlertView {
 public:
  static constexpr const char* DefaultPrefab = "AlertView";

  // Whoever arranges the screens may take over from the alert's controller; each is given the alert's object.
  using Hook = Engine::Callback<void(Engine::SceneObject&)>;
  static inline Hook SetupDelegate, ShowDelegate, HideDelegate;

  /// The path of a template with a `BaseEngineAlertViewController` at its top.
  explicit EngineAlertView(std::string prefab = {})
      : _prefab(prefab.empty() ? DefaultPrefab : std::move(prefab)) {}
  ~EngineAlertView() override;

  std::string GetInputText() const override;
  void Show(ResultDelegate callback) override;
  void Dispose() override;
  std::shared_ptr<IAlertView> Clone() const override { return Engine::Make<EngineAlertView>(_prefab); }

 private:
  void CreateController();
  void OnResult(int index);

  std::string _prefab;
  Engine::Ref<BaseEngineAlertViewController> _controller;
  std::vector<ResultDelegate> _waiting;
  /// Outlasts the view, which the answer may destroy.
  std::string _answeredText;
};

}  // namespace Quarrow::Alert
