#pragma once

#include "engine/core/Console.h"
#include "engine/scene/SceneObject.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Utils {

/// What all instances of a singleton class share.
struct SingletonState {
  Engine::Ref<Engine::Component> Instance;
  bool IsAwakened = false;
  bool IsStarted = false;
  bool IsDestroyed = false;

  static SingletonState& Of(std::type_index singletonClass);
  /// Forgets that there ever were singletons, as a new run would. For tests, between two worlds.
  static void ResetAll();
};

/// Everything about a singleton that doesn't depend on its class.
class SingletonBehaviour : public Engine::Component {
 public:
  void OnWake() override;
  void OnStart() override;
  void OnDestroy() override;

 protected:
  // Once in a run each, whichever instance it is: a later one gets none.
  virtual void SingletonAwakened() {}
  virtual void SingletonStarted() {}
  virtual void SingletonDestroyed() {}
  /// Another instance is there already. Destroys this component; its object stays.
  virtual void NotifyInstanceRepeated();

  /// The singletons on active objects of the loaded scenes.
  static std::vector<SingletonBehaviour*> FindSingletons();

  /// Lines with frame and class; arguments take the places of "{0}", "{1}". Only errors are written where
  /// `PrintTrace` isn't set.
  template <class... T>
  void PrintLog(std::string_view str, const T&... args) const {
    if (_printTrace) Print(Engine::LogKind::Message, Format(str, args...));
  }
  template <class... T>
  void PrintWarn(std::string_view str, const T&... args) const {
    if (_printTrace) Print(Engine::LogKind::Warning, Format(str, args...));
  }
  template <class... T>
  void PrintError(std::string_view str, const T&... args) const {
    Print(Engine::LogKind::Error, Format(str, args...));
  }

 private:
  virtual SingletonState& GetState() const = 0;
  virtual Engine::Component* FindOnObject() const = 0;
  void Print(Engine::LogKind kind, const std::string& text) const;

  bool _printTrace = false;
  BOOST_DESCRIBE_CLASS(SingletonBehaviour, (), (), (), (_printTrace))
};

/// Base of a component of which there is exactly one in a run: found in the loaded scenes, or made when it is
/// first asked for. Its object survives scene loads, and further instances are removed.
///
///     class Services final : public SceneBehaviourSingleton<Services> { … };
template <class T>
class SceneBehaviourSingleton : public SingletonBehaviour {
 public:
  /// Null once the instance has been destroyed and no scene has brought another.
  static T* GetInstance() {
    SingletonState& state = State();
    if (!state.Instance && !state.IsDestroyed) {
      T* existing = FindExistingInstance();
      state.Instance = existing ? existing : CreateNewInstance();
    }
    return static_cast<T*>(state.Instance.Get());
  }
  static bool IsAwakened() { return State().IsAwakened; }
  static bool IsStarted() { return State().IsStarted; }
  static bool IsDestroyed() { return State().IsDestroyed; }

  static T* FindExistingInstance() {
    for (SingletonBehaviour* singleton : FindSingletons()) {
      if (T* found = dynamic_cast<T*>(singleton)) return found;
    }
    return nullptr;
  }
  static T* CreateNewInstance() {
    return Engine::Create("__" + Engine::TypeOf<T>().ShortName + " (Singleton)")->template Add<T>();
  }

 private:
  static SingletonState& State() { return SingletonState::Of(typeid(T)); }
  SingletonState& GetState() const final { return State(); }
  Engine::Component* FindOnObject() const final { return GetObject()->template Get<T>(); }
};

}  // namespace Quarrow::Utils
