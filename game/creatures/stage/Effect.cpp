#include "game/creatures/stage/Effect.h"

#include "engine/net/BundleDownload.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/resources/Bundles.h"
#include "engine/scene/World.h"
#include "framework/core/scene/ObjectPool.h"
#include "game/assets/DownloadManager.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"

namespace Game::DeterministicBattle::View {

using Engine::ParticleSystem;
using Engine::Search;
using Quarrow::Pooling::ObjectPool;

/// Stands on every copy that has served as an effect, and counts its uses.
class PooledCopy final : public Engine::Component, public Quarrow::Pooling::IRecyclable {
 public:
  int Use = 0;
  std::vector<Callback<void()>> Undos;

  void Recycle() {
    if (ObjectPool::IsSpawned(GetObject())) return ObjectPool::Recycle(GetObject());
    // A copy without a pool would be destroyed without a word.
    OnRecycle();
    Engine::Destroy(GetObject());
  }

 private:
  void OnSpawn() override {}
  void OnRecycle() override {
    Use++;
    for (const auto& undo : std::exchange(Undos, {})) undo();
    RecycleEffectsBelow(*GetObject());
  }
};

namespace {

Routine RecycleLater(Effect effect, float delay) {
  co_yield Engine::Seconds{delay};
  effect.Recycle();
}

}  // namespace

Effect::Effect(SceneObject& original)
    : _copy(ObjectPool::Spawn(&original)->GetOrAdd<PooledCopy>()), _use(_copy->Use) {}

SceneObject* Effect::Get() const {
  return _copy && _copy->Use == _use ? _copy->GetObject() : nullptr;
}

void Effect::Recycle(float delay) const {
  if (!*this) return;
  if (delay > 0) return Engine::World::Get().GetRoutines().Start(RecycleLater(*this, delay));
  _copy->Recycle();
}

void Effect::Stop(float delay) const {
  if (!*this) return;
  for (ParticleSystem* system : Get()->FindAllBelow<ParticleSystem>(Search::Everything)) system->Stop(false);
  Recycle(delay);
}

void Effect::SetPosition(const Vector3& position) const {
  if (*this) Get()->GetTransform().SetPosition(position);
}

void Effect::SetEuler(const Vector3& degrees) const {
  if (*this) Get()->GetTransform().SetEuler(degrees);
}

void Effect::Detach() const {
  if (*this) Get()->SetParent(nullptr);
}

void Effect::ScaleSpeed(float factor) const {
  if (!*this || factor == 1) return;
  for (ParticleSystem* system : Get()->FindAllBelow<ParticleSystem>(Search::Everything)) {
    OnRecycle({system, [system, speed = system->GetSpeed()] { system->SetSpeed(speed); }});
    system->SetSpeed(system->GetSpeed() * factor);
  }
}

void Effect::Tint(const Color& color) const {
  if (!*this) return;
  for (auto* renderer : Get()->FindAllBelow<Engine::ModelRenderer>(Search::Everything)) {
    OnRecycle({renderer, [renderer, own = renderer->GetSharedMaterials()] { renderer->SetMaterials(own); }});
    // From copies of its own, the renderer makes new ones.
    renderer->SetMaterials(renderer->GetSharedMaterials());
    for (const auto& material : renderer->GetMaterials()) material->SetColor("_FogColor", color);
  }
}

void Effect::OnRecycle(Callback<void()> undo) const {
  // The last change is undone first.
  if (*this) _copy->Undos.insert(_copy->Undos.begin(), std::move(undo));
}

void RecycleEffectsBelow(SceneObject& object) {
  for (SceneObject* child : object.GetChildren()) {
    if (PooledCopy* copy = child->Get<PooledCopy>()) {
      copy->Recycle();
    } else {
      RecycleEffectsBelow(*child);
    }
  }
}

// ---- bundles ----

Engine::Bundle* FindBundle(const std::string& name) {
  const Engine::BundleDownload* download = KT::DownloadManager::GetInstance().GetWWW(name);
  return download ? &*download->GetBundle() : nullptr;
}

SceneObject* FindTemplate(const std::string& name) {
  Engine::Bundle* bundle = FindBundle(name);
  return bundle ? bundle->LoadTemplate(name) : nullptr;
}

void FetchBundle(const std::string& name) {
  if (!name.empty() && !FindBundle(name)) KT::DownloadManager::GetInstance().StartDownload(name);
}

Routine WaitForBundles(std::vector<std::string> names) {
  std::erase(names, "");
  std::ranges::for_each(names, FetchBundle);
  for (const std::string& name : names) {
    auto arrival = KT::DownloadManager::GetInstance().WaitDownload(name);
    co_yield arrival;
  }
}

SceneObject* BattleViewsHelper::GetFX(const std::string& name, bool returnDefault) {
  if (SceneObject* original = FindTemplate(name)) return original;
  FetchBundle(name);
  return returnDefault ? FindTemplate(kProjectileBundlePlaceholder) : nullptr;
}

Effect BattleViewsHelper::ShowParticleFX(const std::string& particleName, SceneObject* target,
                                         const Vector3& pos, const Quaternion& rot, float destroyTime) {
  const bool isTimed = destroyTime > 0;
  if (particleName.empty() || (isTimed && DeterministicBattleViewsManager::IsViewCreationDisabled()))
    return {};
  SceneObject* original = GetFX(particleName, true);
  if (!original) return {};

  const Effect effect(*original);
  if (target) effect->SetParent(target, false);
  Engine::Transform& place = effect->GetTransform();
  place.SetLocalScale(Vector3::One());
  place.SetLocalRotation(rot);
  place.SetLocalPosition(pos);
  if (isTimed) effect.Recycle(destroyTime);
  return effect;
}

}  // namespace Game::DeterministicBattle::View
