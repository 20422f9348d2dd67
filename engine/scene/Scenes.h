#pragma once

#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class World;

/// A set of objects that comes and goes as a whole.
class Scene final : public Watched {
 public:
  Scene(std::string name, int index, std::unique_ptr<SceneObject> objects);

  const std::string& GetName() const { return _name; }
  /// Its place in the list of the client's scenes, or -1.
  int GetIndex() const { return _index; }
  std::vector<SceneObject*> GetObjects() const { return _objects->GetChildren(); }
  SceneObject* FindObject(std::string_view path) const { return _objects->FindChild(path); }

 private:
  friend class Scenes;
  friend class SceneObject;

  std::string _name;
  int _index;
  std::unique_ptr<SceneObject> _objects;  // hidden: its children are the scene's top objects
};

enum class SceneMode : int { Replace, Add };

/// A scene on its way.
class SceneLoad final : public Awaited {
 public:
  SceneLoad(std::string name, SceneMode mode) : _name(std::move(name)), _mode(mode) {}

  const std::string& GetName() const { return _name; }
  /// From 0 to 1. It stops at 0.9 while the activation is held back.
  float GetProgress() const { return _progress; }
  bool IsDone() const override { return _progress >= 1; }
  void SetIsActivationAllowed(bool isAllowed) { _isActivationAllowed = isAllowed; }

 private:
  friend class Scenes;
  std::string _name;
  SceneMode _mode;
  float _progress = 0;
  bool _isActivationAllowed = true;
  std::unique_ptr<SceneObject> _objects;
};

/// The loaded scenes. A load replaces them all, but for objects that were to be kept, or adds to them.
class Scenes {
 public:
  /// Builds what a scene holds, under an object that belongs to no scene yet; null when there is no such
  /// scene.
  using Source = std::function<std::unique_ptr<SceneObject>(const std::string& name)>;

  explicit Scenes(World& world);
  ~Scenes();

  void SetSource(Source source) { _source = std::move(source); }
  /// The client's scenes, for loading by index.
  void SetNames(std::vector<std::string> names) { _names = std::move(names); }

  /// Loads as the next frame begins: complete and awake when that frame's components and routines run.
  void Load(std::string name, SceneMode mode = SceneMode::Replace);
  void Load(int index, SceneMode mode = SceneMode::Replace);
  std::shared_ptr<SceneLoad> LoadAsync(std::string name, SceneMode mode = SceneMode::Replace);
  std::shared_ptr<SceneLoad> LoadAsync(int index, SceneMode mode = SceneMode::Replace);
  void Unload(const std::string& name);

  Scene& GetActive() const { return *_active; }
  void SetActive(Scene& scene) { _active = &scene; }
  std::vector<Scene*> GetLoaded() const;
  Scene* Find(std::string_view name) const;

  /// Lets an object, with all below it, survive the loads that replace scenes.
  void Keep(SceneObject& object);

  /// After the hooks of the new objects, before their first step.
  Event<Scene&, SceneMode> OnLoaded;

  // Called by the world.
  void Step();
  void Close();

 private:
  void Activate(SceneLoad& load);
  void End(Scene& scene);
  int FindIndex(std::string_view name) const;

  World& _world;
  Source _source;
  std::vector<std::string> _names;
  std::vector<std::shared_ptr<SceneLoad>> _loads;
  std::vector<std::unique_ptr<Scene>> _scenes;  // the first holds the kept objects
  std::vector<std::unique_ptr<Scene>> _ended;
  Scene* _active;
};

}  // namespace Engine
