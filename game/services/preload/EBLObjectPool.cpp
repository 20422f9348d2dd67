/*
 * Fills the shared object pool from bundles that have already been downloaded, and passes spawning
 * and recycling on to it. The pools themselves live in the framework's single ObjectPool; the only
 * state here is the divisor that thins out the copies.
 */
#include "game/services/preload/EBLObjectPool.h"

#include "engine/resources/Bundles.h"
#include "engine/scene/World.h"
#include "framework/core/scene/ObjectPool.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "game/assets/DownloadManager.h"
#include "game/services/ServiceLocator.h"

namespace KT::Common::Services {

using Engine::SceneObject;
using Quarrow::Pooling::ObjectPool;

namespace {

// The reference is a by-value parameter and so lives in the coroutine's frame. It is tested only
// after the wait, since the object may have been destroyed meanwhile.
Engine::Routine RecycleLater(Engine::Ref<SceneObject> instance, Engine::Seconds delay) {
  co_yield delay;
  if (instance) ObjectPool::Recycle(instance.Get());
}

}  // namespace

EBLObjectPool::EBLObjectPool() {
  Engine::World::Get().GetScenes().Keep(*ObjectPool::GetInstance().GetObject());
}

void EBLObjectPool::AddObjectToPool(const DownloadClass& poolClass) {
  const Engine::BundleDownload* download = DownloadManager::GetInstance().GetWWW(poolClass.ObjectName);
  SceneObject* original = download ? download->GetBundle()->LoadTemplate(poolClass.ObjectName) : nullptr;
  // With a divisor of 2, a quantity of 5 gives 2 copies; a quantity of 1 gives 0, which is raised
  // to 1. The setter keeps the divisor at 1 or more, so the division can't fail.
  if (original) ObjectPool::CreatePool(original, std::max(1, poolClass.Quantity / _instancesDivisor));
}

SceneObject* EBLObjectPool::SpawnPooledParticle(SceneObject* original, const Engine::Vector3& position,
                                                const Engine::Quaternion& rotation) {
  return ObjectPool::Spawn(original, nullptr, position, rotation);
}

void EBLObjectPool::Recycle(SceneObject* instance) {
  if (instance && !instance->IsGone()) ObjectPool::Recycle(instance);
}

void EBLObjectPool::Recycle(SceneObject* instance, float destroyTime) {
  ServiceLocator::GetUpdateRunner()->StartCoroutine(RecycleLater(instance, {destroyTime}));
}

void EBLObjectPool::DestroyPooledParticles() {
  // The table is swapped for an empty one first, so the pool no longer lists copies that are being
  // destroyed.
  for (const auto& [original, idle] : std::exchange(ObjectPool::GetPooledObjects(), {})) {
    for (const auto& copy : idle) Engine::Destroy(copy);
  }
  for (SceneObject* child : ObjectPool::GetInstance().GetObject()->GetChildren()) Engine::Destroy(child);
}

}  // namespace KT::Common::Services
