#pragma once

#include "framework/gui/control/UIViewControllerFactory.h"

namespace Quarrow::GUIControl {

/// A controller that adopts others and hears each change of their state. Its object stays active when it
/// hides.
class UIParentController : public UIViewController {
 public:
  /// Adopts a controller of the class that stands below it without a parent, or else has the factory make
  /// one.
  UIViewController* CreateChild(const ControllerType& type, const std::string& path = {});
  template <class T>
  T* CreateChild(const std::string& path = {}) {
    return dynamic_cast<T*>(CreateChild(ControllerType::Of<T>(), path));
  }
  /// An earlier parent isn't told.
  void AddChild(UIViewController* controller);
  void AddChild(Engine::SceneObject* object) { AddChild(GetControllerOf(object)); }
  void RemoveChild(UIViewController* controller);

 protected:
  virtual void OnChildViewStateChanged(UIViewController&, ViewState) {}
  void Disable() override {}

  // These throw where there is none.
  static UIViewController* GetControllerOf(Engine::SceneObject* object);
  static UIViewController* RequireController(UIViewController* controller);

  BOOST_DESCRIBE_CLASS(UIParentController, (UIViewController), (), (), ())
};

}  // namespace Quarrow::GUIControl
