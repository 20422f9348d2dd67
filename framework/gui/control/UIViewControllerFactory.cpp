/*
 * Makes controllers from creators or templates and destroys them. `Create` with a path turns only
 * to that template, and without one tries the sources in turn until one gives a controller. Both
 * ways end in `CreateEnd`, which asks the parent factory if need be, throws if there is still no
 * controller, and names the object.
 */
#include "framework/gui/control/UIViewControllerFactory.h"

#include "engine/resources/Assets.h"
#include "framework/core/text/Format.h"

namespace Quarrow::GUIControl {

void UIViewControllerFactory::Define(const ControllerType& type, const std::string& path) {
  // Without a path, creating would only come back to this creator.
  if (path.empty()) throw Engine::ArgumentError("A controller's template needs a path.");
  // Stored as a creator, so `Create` is entered again with the path set; if the template fails,
  // the parent is next, not the default creators.
  Define(type, Delegate(this, [this, type, path] { return Create(type, path); }));
}

UIViewController* UIViewControllerFactory::Create(const ControllerType& type, const std::string& path) {
  if (!path.empty()) return CreateEnd(type, path, CreateFromResource(type, path));

  // A callback that nobody has set gives nothing.
  UIViewController* controller = _creators[type.Info->Index]();
  if (!controller) controller = _defaultCreator(type);
  std::string found;
  if (const PrefabDelegate& getPath = _prefabCreators[type.Info->Index]; !controller && getPath) {
    found = getPath();
    // Any controller in the template will do here, as the class isn't passed on.
    controller = CreateFromResource(found);
  }
  if (!controller && _defaultPrefabCreator) {
    found = _defaultPrefabCreator(type);
    controller = CreateFromResource(found);
  }
  return CreateEnd(type, found, controller);
}

UIViewController* UIViewControllerFactory::CreateEnd(const ControllerType& type, const std::string& path,
                                                     UIViewController* controller) {
  // Given a path, the parent tries that template and none of its creators.
  if (!controller && _parent) controller = _parent->Create(type, path);
  if (!controller) {
    throw MissingComponentError(
        Utils::Format("Could not find controller for type {0} and prefab {1}.", type.Info->FullName, path));
  }
  if (!path.empty()) controller->GetObject()->SetName(path);
  return controller;
}

UIViewController* UIViewControllerFactory::CreateFromResource(const ControllerType& type,
                                                              const std::string& path) {
  const Engine::SceneObject* prototype = Engine::Assets::Get().LoadTemplate(path);
  if (!prototype) return nullptr;
  Engine::SceneObject* object = Engine::Copy(*prototype);
  for (UIViewController* controller : object->GetAll<UIViewController>()) {
    if (type.Fits(controller)) return controller;
  }
  // The copy is already made, so it must go when no controller in it fits.
  Engine::Destroy(object);
  return nullptr;
}

void UIViewControllerFactory::Destroy(UIViewController& controller) const {
  if (_destructor) return _destructor(controller);
  Engine::Destroy(controller.GetObject());
}

}  // namespace Quarrow::GUIControl
