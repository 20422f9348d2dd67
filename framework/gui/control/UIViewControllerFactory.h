#pragma once

#include <map>
#include <string>
#include <typeindex>

#include "framework/gui/control/UIViewController.h"

namespace Quarrow::GUIControl {

/// A template or an object lacks the component that was asked of it.
struct MissingComponentError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// A class of controllers, as a value.
struct ControllerType {
  template <std::derived_from<UIViewController> T>
  static ControllerType Of() {
    return {&Engine::TypeOf<T>(),
            [](const UIViewController* any) { return dynamic_cast<const T*>(any) != nullptr; }};
  }

  const Engine::TypeInfo* Info;
  /// True for its subclasses too.
  bool (*Fits)(const UIViewController*);
};

/// Makes controllers by their class, and destroys them. It tries the class's own creator, the default
/// creator, the class's template, the default template, and then its parent. An empty path stands for none.
class UIViewControllerFactory final : public Engine::Watched {
 public:
  using Delegate = Engine::Callback<UIViewController*()>;
  using DefaultDelegate = Engine::Callback<UIViewController*(const ControllerType&)>;
  // These give the path of a template.
  using PrefabDelegate = Engine::Callback<std::string()>;
  using DefaultPrefabDelegate = Engine::Callback<std::string(const ControllerType&)>;
  using DestructorDelegate = Engine::Callback<void(UIViewController&)>;

  explicit UIViewControllerFactory(UIViewControllerFactory* parent = nullptr) : _parent(parent) {}

  // Each is for exactly this class, and replaces an earlier one.
  void Define(const ControllerType& type, Delegate creator) {
    _creators[type.Info->Index] = std::move(creator);
  }
  void Define(const ControllerType& type, PrefabDelegate path) {
    _prefabCreators[type.Info->Index] = std::move(path);
  }
  void Define(const ControllerType& type, const std::string& path);
  template <class T, class How>
  void Define(How&& how) {
    Define(ControllerType::Of<T>(), std::forward<How>(how));
  }
  void Define(DefaultDelegate creator) { _defaultCreator = std::move(creator); }
  void Define(DefaultPrefabDelegate path) { _defaultPrefabCreator = std::move(path); }
  void DefineDestructor(DestructorDelegate destructor) { _destructor = std::move(destructor); }

  /// With a path, from that template, and its object is named as the path. Throws a `MissingComponentError`
  /// where nothing gives a controller.
  UIViewController* Create(const ControllerType& type, const std::string& path = {});
  template <class T>
  T* Create(const std::string& path = {}) {
    return dynamic_cast<T*>(Create(ControllerType::Of<T>(), path));
  }
  // Null where there is no such template, or it has no such controller.
  static UIViewController* CreateFromResource(const ControllerType& type, const std::string& path);
  static UIViewController* CreateFromResource(const std::string& path) {
    return CreateFromResource(ControllerType::Of<UIViewController>(), path);
  }

  /// Its whole object, unless a destructor is defined.
  void Destroy(UIViewController& controller) const;

 private:
  UIViewController* CreateEnd(const ControllerType& type, const std::string& path,
                              UIViewController* controller);

  std::map<std::type_index, Delegate> _creators;
  std::map<std::type_index, PrefabDelegate> _prefabCreators;
  DefaultDelegate _defaultCreator;
  DefaultPrefabDelegate _defaultPrefabCreator;
  Engine::Ref<UIViewControllerFactory> _parent;
  DestructorDelegate _destructor;
};

}  // namespace Quarrow::GUIControl
