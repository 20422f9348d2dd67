#include "game/ui/models/Chest3DObjectViewPresenter.h"

#include "engine/scene/SceneObject.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/models/DragonUIUtils.h"

namespace KT::BuildMap::UI::Leagues {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<Chest3DObjectViewPresenter>("KT.BuildMap.UI.Leagues.Chest3DObjectViewPresenter");
});

constexpr char kChestParticle[] = "PFX_Burst_02";
constexpr float kChestParticleScale = 240;
constexpr float kChestParticleHeight = -400;
constexpr float kTimeOfParticles = 2;

}  // namespace

void Chest3DObjectViewPresenter::OnWake() {
  ParticleUtils::DownloadParticle(kChestParticle);
}

void Chest3DObjectViewPresenter::ShowAsChest(const std::string& chestPrefabName) {
  SceneObject* chest = DragonUIUtils::GetChestPrefab(*this, chestPrefabName, false, *_chestAnchorTr, true);
  if (chest) ShowAsChestObj(*chest);
}

void Chest3DObjectViewPresenter::ShowAsChestObj(SceneObject& chest) {
  _chestAnchorTr->SetIsActive(true);
  for (SceneObject* other : _chestAnchorTr->GetChildren()) other->SetIsActive(false);
  chest.SetParent(_chestAnchorTr.Get(), false);
  chest.GetTransform().SetLocalEuler({});
  chest.SetIsActive(true);
}

void Chest3DObjectViewPresenter::SpawnParticles() {
  ParticleUtils::LoadParticleBundle(kChestParticle, *GetObject(), Vector3::One() * kChestParticleScale,
                                    {0, kChestParticleHeight, 0}, GetObject()->GetLayer(), kTimeOfParticles);
}

}  // namespace KT::BuildMap::UI::Leagues
