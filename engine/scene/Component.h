#pragma once

#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "engine/core/Types.h"
#include "engine/scene/Transform.h"

namespace Engine {

class RunningRoutine;
class SceneObject;

/// The fields of a component that its template has given a value.
struct GivenFields {
  std::vector<std::string_view> Names;
  bool Has(std::string_view name) const;
};

/// A part of a scene object that does something. The engine calls its hooks; override those you need.
///
/// A class may order itself within a frame with a public `static constexpr int kFrameOrder`; the lower steps
/// first, and equal ones in the order of enabling.
class Component : public Watched {
 public:
  Component() = default;
  Component(const Component&) = delete;
  Component& operator=(const Component&) = delete;

  SceneObject* GetObject() const { return _object; }
  Transform& GetTransform() const;

  /// The component's own switch. Disabled it takes no steps; its routines run on.
  bool IsEnabled() const { return _isEnabled; }
  void SetIsEnabled(bool isEnabled);
  /// Whether it takes part in the frame: enabled, on an active object.
  bool IsRunning() const { return _isRunning; }

  /// Runs a routine up to its first wait, and on from there with the frames. It ends silently when the
  /// object is deactivated or destroyed, and doesn't begin on an inactive one.
  std::shared_ptr<RunningRoutine> Run(Routine routine, std::string name = {});
  void StopRoutines();
  /// Those that were started under this name.
  void StopRoutines(std::string_view name);
  bool RunsRoutine(std::string_view name) const;

  // Components on the same object, as `SceneObject` finds them.
  template <class T>
  T* Get() const;

  // ---- called by the engine ----

  /// Once for each template, from its top down, when all its fields are filled: the place to work out what
  /// the file has left out. Copies aren't told; they take along what ends up in the listed fields.
  virtual void OnBuilt([[maybe_unused]] const GivenFields& given) {}
  /// Once, when the component is first on an active object; everything that came with it is in place.
  virtual void OnWake() {}
  virtual void OnEnable() {}
  /// Once, before the first step.
  virtual void OnStart() {}
  virtual void OnFixedStep() {}
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}
  virtual void OnDisable() {}
  /// Only after an `OnWake`.
  virtual void OnDestroy() {}
  virtual void OnPause([[maybe_unused]] bool isPaused) {}
  virtual void OnFocus([[maybe_unused]] bool hasFocus) {}
  virtual void OnQuit() {}

 private:
  friend class Copier;
  friend class SceneObject;
  friend class StepList;
  friend class World;
  friend void Destroy(Component* component);

  void Wake();
  void UpdateRunning();
  // The end comes in two steps, so that a whole tree can take the first before any of it takes the second.
  void Halt();
  void Finish();

  SceneObject* _object = nullptr;
  const TypeInfo* _type = nullptr;
  std::vector<std::shared_ptr<RunningRoutine>> _routines;
  std::array<int, 3> _places{-1, -1, -1};  // in the lists of steps
  bool _isEnabled = true;
  bool _isAwake = false;
  bool _isRunning = false;
  bool _hasStarted = false;
  bool _isEnding = false;
  bool _isFinished = false;
};

namespace Hook {
inline constexpr unsigned Start = 1, FixedStep = 2, Frame = 4, LateFrame = 8;
}

namespace Detail {
// A hook that a class overrides privately can't be named here, which tells as much as another type.
template <class T>
constexpr unsigned HooksOf() {
  using Inherited = void (Component::*)();
  unsigned hooks = 0;
  if constexpr (!requires { requires std::same_as<decltype(&T::OnStart), Inherited>; }) hooks |= Hook::Start;
  if constexpr (!requires { requires std::same_as<decltype(&T::OnFixedStep), Inherited>; })
    hooks |= Hook::FixedStep;
  if constexpr (!requires { requires std::same_as<decltype(&T::OnFrame), Inherited>; }) hooks |= Hook::Frame;
  if constexpr (!requires { requires std::same_as<decltype(&T::OnLateFrame), Inherited>; })
    hooks |= Hook::LateFrame;
  return hooks;
}
}  // namespace Detail

template <class T>
requires std::derived_from<T, Component>
inline constexpr unsigned kHooks<T> = Detail::HooksOf<T>();

template <class T>
requires(std::derived_from<T, Component>&& requires {
  T::kFrameOrder;
}) inline constexpr int kFrameOrder<T> = T::kFrameOrder;

}  // namespace Engine
