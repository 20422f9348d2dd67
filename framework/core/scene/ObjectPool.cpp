/*
 * Lends out copies of templates and takes them back, all through one component that `GetInstance`
 * finds or makes. `CreatePool` fills a template's idle list in `_pooledObjects`; `Spawn` takes a
 * copy from it, or makes one, and enters it in `_spawnedObjects`; `Recycle` looks it up there and
 * `Restore` moves it back to the idle list. Templates and copies are both known by their object
 * ids. `Show` puts a template before the camera for a frame, while `_shown` remembers its former
 * state.
 */
#include "framework/core/scene/ObjectPool.h"

#include "engine/particles/ParticleSystem.h"
#include "engine/render/Camera.h"
#include "engine/resources/Assets.h"
#include "engine/scene/World.h"

namespace Quarrow::Pooling {
namespace {

constexpr const char* kPoolParentStartsWith = "Pool_";

Engine::Ref<ObjectPool>& Instance() {
  static Engine::Ref<ObjectPool> instance;
  return instance;
}

/// Without a parent the copy goes to the active scene.
void SetupTransform(SceneObject* parent, const Vector3& position, const Quaternion& rotation,
                    SceneObject* obj) {
  obj->SetParent(parent);
  obj->GetTransform().SetLocalPosition(position);
  obj->GetTransform().SetLocalRotation(rotation);
}

/// Begins all effects of a copy anew, and leaves it active.
void SetupParticleSystems(SceneObject* obj) {
  const auto systems = obj->FindAllBelow<Engine::ParticleSystem>(Engine::Search::Everything);
  // Two passes, so that all effects are stopped and cleared before the first one plays again.
  for (const bool plays : {false, true}) {
    for (Engine::ParticleSystem* system : systems) {
      if (!system->GetObject()->IsActive()) continue;
      if (plays) {
        system->Play(false);
      } else {
        system->Stop(false);
        system->Clear(false);
      }
      system->SetIsEmitting(plays);
    }
  }
  obj->SetIsActive(false);
  obj->SetIsActive(true);
}

ENGINE_REGISTER([] { Engine::Register<ObjectPool>("Quarrow.Pooling.ObjectPool"); });

}  // namespace

ObjectPool& ObjectPool::GetInstance() {
  if (!Instance()) Instance() = Engine::Find<ObjectPool>();
  if (!Instance()) Instance() = Engine::Create("ObjectPool")->Add<ObjectPool>();
  return *Instance();
}

void ObjectPool::OnWake() {
  Instance() = this;
  if (_startupPoolMode == StartupPoolModeEnum::OnCreated) CreateStartupPools();
}

void ObjectPool::OnStart() {
  if (_startupPoolMode == StartupPoolModeEnum::OnFirstFrame) CreateStartupPools();
}

void ObjectPool::CreateStartupPools() {
  ObjectPool& self = GetInstance();
  // The flag is set before the loop, so the pools are made once, whether the call comes from
  // `OnWake`, `OnStart` or outside.
  if (std::exchange(self._startupPoolsCreated, true)) return;
  for (const StartupPool& pool : self._startupPools) {
    CreatePool(Engine::Assets::Get().LoadTemplate(pool.Template), pool.Size);
  }
}

ObjectPool::IdleCopies* ObjectPool::CreatePool(SceneObject* template_, int initialPoolSize) {
  if (!template_ || initialPoolSize == 0) return nullptr;
  ObjectPool& self = GetInstance();
  const std::string name = kPoolParentStartsWith + template_->GetName();
  SceneObject* parent = self.GetObject()->FindChild(name);
  // The parent is looked up by name but the pool by id, so a template without a pool gets a parent
  // of its own even where another template has the same name.
  if (!self._pooledObjects.ContainsKey(template_->GetId())) parent = Engine::Create(name, self.GetObject());
  IdleCopies& idle = self._pooledObjects[template_->GetId()];

  // A template that is still before the camera goes back to where it was first.
  self._shown.try_emplace(template_->GetId(),
                          Shown{template_->GetTransform().GetPosition(), template_->IsActive()});
  // Switched off before copying, so that the copies start out inactive, but after its state was
  // noted above: a template that was active is noted as active, and `Show` switches it on again.
  template_->SetIsActive(false);
  for (int i = 0; i < initialPoolSize; i++) {
    SceneObject* copy = Engine::Copy(*template_);
    SetupTransform(parent, {}, {}, copy);
    idle.emplace_back(copy);
  }
  self.Run(self.Show(template_));
  return &idle;
}

/// Shown for a frame, a template has its pictures and materials ready before play needs them.
Engine::Routine ObjectPool::Show(Engine::Ref<SceneObject> template_) {
  // Read before the wait, since the template may be destroyed during that frame and its entry must
  // still be found.
  const int id = template_->GetId();
  if (const Engine::Camera* camera = Engine::Camera::GetMain()) {
    const Engine::Transform& eye = camera->GetTransform();
    // Two units in front of the eye: a camera at (0, 1, 0) that looks along (0, 0, 1) puts the
    // template at (0, 1, 2).
    template_->GetTransform().SetPosition(eye.GetPosition() + 2 * eye.GetForward());
    template_->SetIsActive(true);
  }
  co_yield Engine::NextFrame{};
  const auto shown = _shown.find(id);
  // Two calls of `CreatePool` in one frame start two routines that share an entry; the first to
  // resume restores the template, and the other ends here.
  if (shown == _shown.end()) co_return;
  if (template_) {
    template_->GetTransform().SetPosition(shown->second.Position);
    template_->SetIsActive(shown->second.IsActive);
  }
  _shown.erase(shown);
}

SceneObject* ObjectPool::Spawn(SceneObject* template_, SceneObject* parent, const Vector3& position,
                               const Quaternion& rotation) {
  if (!template_) return nullptr;
  ObjectPool& self = GetInstance();
  IdleCopies* idle = self._pooledObjects.Find(template_->GetId());
  if (!idle && self._allowAutoPoolCreation) idle = CreatePool(template_, 1);
  SceneObject* copy = nullptr;
  while (idle && !copy && !idle->empty()) {
    copy = idle->front().Get();  // null where somebody destroyed it meanwhile
    idle->erase(idle->begin());
  }
  // An empty pool grows: with 2 idle copies, a third `Spawn` makes a new one, and once all three
  // are recycled the pool holds 3.
  if (!copy) copy = Engine::Copy(*template_);
  SetupTransform(parent, position, rotation, copy);
  SetupParticleSystems(copy);
  // A copy without a pool is neither entered nor told of `OnSpawn`.
  if (!idle) return copy;
  // Drops entries of copies that were destroyed while they were out and so never came back through
  // `Recycle`.
  std::erase_if(self._spawnedObjects, [](const auto& entry) { return !entry.second.Copy; });
  self._spawnedObjects[copy->GetId()] = {copy, template_->GetId(),
                                         kPoolParentStartsWith + template_->GetName()};
  for (IRecyclable* recyclable : copy->GetAll<IRecyclable>()) recyclable->OnSpawn();
  return copy;
}

void ObjectPool::Recycle(SceneObject* obj) {
  Engine::Require(obj);
  ObjectPool& self = GetInstance();
  const auto found = self._spawnedObjects.find(obj->GetId());
  if (found == self._spawnedObjects.end()) {
    const SceneObject* parent = obj->GetParent();
    // An unlisted object directly below a pool's parent is taken for an idle copy that came back
    // already.
    if (!parent || !parent->GetName().starts_with(kPoolParentStartsWith)) Engine::Destroy(obj);
    return;
  }
  for (IRecyclable* recyclable : obj->GetAll<IRecyclable>()) recyclable->OnRecycle();
  // A hook may have given back others.
  const auto spawned = self._spawnedObjects.find(obj->GetId());
  // Looked up anew because a hook may have recycled this copy too, which erases its entry.
  // `Restore` gets its own `Spawned`, since it erases the entry and still reads the pool's name
  // afterwards.
  if (spawned != self._spawnedObjects.end()) self.Restore(Spawned(spawned->second));
}

void ObjectPool::Restore(const Spawned& spawned) {
  IdleCopies* idle = _pooledObjects.Find(spawned.Template);
  if (!idle) return;  // the pools were cleared: the copy stays where it is
  SceneObject* copy = spawned.Copy.Get();
  if (!copy) return;
  _spawnedObjects.erase(copy->GetId());
  idle->emplace_back(copy);
  SceneObject* parent = GetObject()->FindChild(spawned.PoolName);
  SetupTransform(parent ? parent : GetObject(), {}, {}, copy);
  copy->SetIsActive(false);
}

void ObjectPool::RecycleAll(const SceneObject* template_) {
  for (SceneObject* copy : GetSpawned(template_)) Recycle(copy);
}

void ObjectPool::RecycleAll() {
  // Collected first, since `Recycle` erases from the map. The references turn null for copies that
  // a hook destroys on the way.
  std::vector<Engine::Ref<SceneObject>> copies;
  for (const auto& [id, spawned] : GetInstance()._spawnedObjects) copies.push_back(spawned.Copy);
  for (const auto& copy : copies) {
    if (copy) Recycle(copy.Get());
  }
}

bool ObjectPool::IsSpawned(const SceneObject* obj) {
  return GetInstance()._spawnedObjects.contains(obj->GetId());
}
bool ObjectPool::IsPooled(const SceneObject* template_) {
  return GetInstance()._pooledObjects.ContainsKey(template_->GetId());
}

int ObjectPool::CountPooled(const SceneObject* template_) {
  const IdleCopies* idle = GetInstance()._pooledObjects.Find(template_->GetId());
  // Counts entries, including copies that were destroyed while idle, which `GetPooled` leaves out:
  // 3 entries with one destroyed give 3 here and 2 there.
  return idle ? static_cast<int>(idle->size()) : 0;
}

int ObjectPool::CountAllPooled() {
  std::size_t count = 0;
  for (const auto& [id, idle] : GetInstance()._pooledObjects) count += idle.size();
  return static_cast<int>(count);
}

std::vector<SceneObject*> ObjectPool::GetPooled(const SceneObject* template_) {
  std::vector<SceneObject*> copies;
  if (const IdleCopies* idle = GetInstance()._pooledObjects.Find(template_->GetId())) {
    for (const auto& copy : *idle) {
      if (copy) copies.push_back(copy.Get());
    }
  }
  return copies;
}

std::vector<SceneObject*> ObjectPool::GetSpawned(const SceneObject* template_) {
  std::vector<SceneObject*> copies;
  // Goes through the copies of all templates, in the order of their ids.
  for (const auto& [id, spawned] : GetInstance()._spawnedObjects) {
    if (spawned.Template == template_->GetId() && spawned.Copy) copies.push_back(spawned.Copy.Get());
  }
  return copies;
}

void ObjectPool::DestroyPooled(const SceneObject* template_) {
  for (SceneObject* copy : GetPooled(template_)) Engine::Destroy(copy);
  // Only the list is emptied: `IsPooled` stays true, and the next `Spawn` makes a copy that
  // belongs to the pool.
  if (IdleCopies* idle = GetInstance()._pooledObjects.Find(template_->GetId())) idle->clear();
}

void ObjectPool::DestroyAll(const SceneObject* template_) {
  // Must come first: it moves the copies in use to the idle list, which is all that
  // `DestroyPooled` reaches. Their `OnRecycle` hooks run on the way.
  RecycleAll(template_);
  DestroyPooled(template_);
}

}  // namespace Quarrow::Pooling
