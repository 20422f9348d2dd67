#include "engine/scene/Scenes.h"

#include "engine/core/Console.h"
#include "engine/scene/World.h"

namespace Engine {

Scene::Scene(std::string name, int index, std::unique_ptr<SceneObject> objects)
    : _name(std::move(name)), _index(index), _objects(std::move(objects)) {
  _objects->_scene = this;
}

Scenes::Scenes(World& world) : _world(world) {
  // Objects that outlive scenes, and those made before the first scene is there.
  _scenes.push_back(std::make_unique<Scene>("", -1, std::make_unique<SceneObject>("")));
  _active = _scenes.front().get();
  _active->_objects->UpdateActivity();
}

Scenes::~Scenes() = default;

void Scenes::Load(std::string name, SceneMode mode) {
  LoadAsync(std::move(name), mode)->_progress = 0.9f;
}

void Scenes::Load(int index, SceneMode mode) {
  Load(At(_names, index), mode);
}

std::shared_ptr<SceneLoad> Scenes::LoadAsync(std::string name, SceneMode mode) {
  return _loads.emplace_back(std::make_shared<SceneLoad>(std::move(name), mode));
}

std::shared_ptr<SceneLoad> Scenes::LoadAsync(int index, SceneMode mode) {
  return LoadAsync(At(_names, index), mode);
}

void Scenes::Step() {
  _ended.clear();
  const auto loads = _loads;
  for (const auto& load : loads) {
    if (!load->_objects) {
      Guarded("loading the scene " + load->_name,
              [&] { load->_objects = _source ? _source(load->_name) : nullptr; });
      if (!load->_objects) {
        Console::Write(LogKind::Error, "There is no scene \"" + load->_name + "\"");
        load->_progress = 1;
        continue;
      }
      if (load->_progress < 0.9f) {
        load->_progress = 0.9f;
        continue;  // asynchronous loads are seen on their way
      }
    }
    if (load->_isActivationAllowed) Activate(*load);
  }
  std::erase_if(_loads, [](const auto& load) { return load->IsDone(); });
}

void Scenes::Activate(SceneLoad& load) {
  const bool replaces = load._mode == SceneMode::Replace;
  if (replaces) {
    while (_scenes.size() > 1) End(*_scenes.back());
    for (SceneObject* object : _scenes.front()->GetObjects()) {
      if (!object->_isKept) Destroy(object);
    }
  }
  auto& scene = *_scenes.emplace_back(
      std::make_unique<Scene>(load._name, FindIndex(load._name), std::move(load._objects)));
  if (replaces) {
    _active = &scene;
    _world.GetTime().MarkSceneLoad();
  }
  scene._objects->UpdateActivity();
  load._progress = 1;
  Guarded("a scene was loaded", [&] { OnLoaded(scene, load._mode); });
}

void Scenes::End(Scene& scene) {
  for (SceneObject* object : scene.GetObjects()) Destroy(object);
  scene._objects->End();  // with what the last hooks have made
  if (_active == &scene) _active = _scenes.front().get();
  const auto place =
      std::find_if(_scenes.begin(), _scenes.end(), [&](const auto& other) { return other.get() == &scene; });
  scene.MarkGone();
  _ended.push_back(std::move(*place));
  _scenes.erase(place);
}

void Scenes::Unload(const std::string& name) {
  Scene* scene = Find(name);
  if (scene && scene != _scenes.front().get()) End(*scene);
}

void Scenes::Close() {
  while (_scenes.size() > 1) End(*_scenes.back());
  for (SceneObject* object : _scenes.front()->GetObjects()) Destroy(object);
  _scenes.front()->_objects->End();
}

std::vector<Scene*> Scenes::GetLoaded() const {
  std::vector<Scene*> scenes;
  for (const auto& scene : _scenes) scenes.push_back(scene.get());
  return scenes;
}

Scene* Scenes::Find(std::string_view name) const {
  const auto found =
      std::find_if(_scenes.begin(), _scenes.end(), [name](const auto& s) { return s->GetName() == name; });
  return found == _scenes.end() ? nullptr : found->get();
}

int Scenes::FindIndex(std::string_view name) const {
  const auto found = std::find(_names.begin(), _names.end(), name);
  return found == _names.end() ? -1 : static_cast<int>(found - _names.begin());
}

void Scenes::Keep(SceneObject& object) {
  SceneObject* top = object.GetTop();
  if (top->_isEnding) return;
  top->_isKept = true;
  SceneObject* kept = _scenes.front()->_objects.get();
  if (top->_parent == kept) return;
  top->Unlink();
  top->Link(kept);
}

}  // namespace Engine
