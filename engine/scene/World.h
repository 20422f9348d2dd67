#pragma once

#include <functional>
#include <mutex>

#include "engine/scene/Routines.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/StepList.h"
#include "engine/scene/Time.h"

namespace Engine {

/// Everything that runs: scenes, time, and the frame that moves them. A program has one at a time; a test
/// makes its own.
class World {
 public:
  /// The clock must outlive the world.
  explicit World(const Clock& clock);
  ~World();
  World(const World&) = delete;
  World& operator=(const World&) = delete;

  /// The present one; throws where there is none.
  static World& Get();

  /// One frame. Its parts are in `World.cpp`, to be read from top to bottom.
  void RunFrame();
  /// Its last part: what was destroyed is freed.
  void Free();

  Time& GetTime() { return _time; }
  Scenes& GetScenes() { return _scenes; }
  Routines& GetRoutines() { return _routines; }

  /// Runs something on the main thread when the next frame begins. Callable from any thread.
  void Post(std::function<void()> call);

  /// What another module keeps for this world, its touches, say, or its tweens: made with the world at first
  /// use, and gone after all objects.
  template <class T>
  T& GetPart() {
    static const std::size_t place = TakePlaceForPart();
    if (_parts.size() <= place) _parts.resize(place + 1);
    if (!_parts[place]) {
      const std::shared_ptr<T> made = Make<T>(*this);
      _parts[place] = made;
    }
    return *static_cast<T*>(_parts[place].get());
  }

  // The parts of a frame that other modules fill, named by what has happened when they run.
  Event<> OnMessages;  // finished transfers, messages from the platform
  Event<> OnTouches;   // the touch list is read and handed out
  Event<> OnSchedule;  // the update scheduler
  Event<> OnTweens;
  Event<> OnAnimation;  // poses, then clip events
  Event<> OnDraw;

  /// Going to the background and back, gaining and losing focus, the end: each reaches every component on an
  /// active object.
  void SetIsPaused(bool isPaused);
  void SetHasFocus(bool hasFocus);
  bool IsPaused() const { return _isPaused; }
  /// Asks for the end; the frame in progress completes.
  void Quit() { _isQuitting = true; }
  bool IsQuitting() const { return _isQuitting; }
  /// Tells every component that the program ends. The destructor does so if nobody did.
  void End();

  // Called by components and objects.
  void Enter(Component& component);
  void Leave(Component& component);
  void Bury(std::unique_ptr<SceneObject> object);
  void Bury(std::unique_ptr<Component> component);

 private:
  static std::size_t TakePlaceForPart();
  void RunPosted();
  void StartNew();
  void RunFixedSteps();
  void Tell(const std::function<void(Component&)>& message);

  Time _time;
  std::vector<std::shared_ptr<void>> _parts;
  Routines _routines;
  StepList _fixedSteps{0};
  StepList _frameSteps{1};
  StepList _lateSteps{2};
  std::vector<Component*> _new;  // enabled, not started yet
  double _fixedDue = 0;
  std::vector<std::unique_ptr<SceneObject>> _buriedObjects;
  std::vector<std::unique_ptr<Component>> _buriedComponents;
  std::mutex _postedGuard;
  std::vector<std::function<void()>> _posted;
  bool _isPaused = false;
  bool _isQuitting = false;
  bool _hasEnded = false;
  Scenes _scenes;
};

/// Seconds of game time between two fixed steps.
inline constexpr double kFixedStep = 0.02;

// ---- searches over all loaded scenes ----

template <class T>
std::vector<T*> FindAll(Search search = Search::Active) {
  std::vector<T*> found;
  for (const Scene* scene : World::Get().GetScenes().GetLoaded()) {
    for (const SceneObject* object : scene->GetObjects()) {
      for (T* one : object->FindAllBelow<T>(search)) found.push_back(one);
    }
  }
  return found;
}

template <class T>
T* Find(Search search = Search::Active) {
  for (const Scene* scene : World::Get().GetScenes().GetLoaded()) {
    for (const SceneObject* object : scene->GetObjects()) {
      if (T* found = object->FindBelow<T>(search)) return found;
    }
  }
  return nullptr;
}

/// An active object by name, or by path from the top: "UI Root/HUD".
SceneObject* FindObject(std::string_view nameOrPath);

/// Delivers a message to an object found by name.
void SendTo(std::string_view objectName, std::string_view method, const Argument& argument = {});

}  // namespace Engine
