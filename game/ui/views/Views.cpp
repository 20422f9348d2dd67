#include "game/ui/views/Views.h"

#include "engine/resources/Assets.h"
#include "framework/core/scene/GameObjectExtension.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"

namespace KT::Views {
namespace {

class ControllerHolder final : public Component {
 public:
  std::shared_ptr<void> Controller;
};

}  // namespace

const SceneObject& LoadTemplate(const std::string& path) {
  return *Engine::Require(Quarrow::Base::BreakIfNull(Engine::Assets::Get().LoadTemplate(path), path));
}

SceneObject& Create(const std::string& path) {
  return *Engine::Require(
      ServiceLocator::GetGUIController()->InstantiatePrefabInsideRetainedHierarchy(LoadTemplate(path)));
}

void KeepAlive(SceneObject& view, std::shared_ptr<void> controller) {
  view.Add<ControllerHolder>()->Controller = std::move(controller);
}

void ReportMissingPresenter(const char* typeName) {
  Quarrow::Base::BreakIfNull<Component>(nullptr, "Views should have a presenter attached");
  Engine::ThrowNull(typeName);
}

}  // namespace KT::Views
