#include "game/creatures/CreatureShadow.h"

#include "engine/resources/Assets.h"
#include "engine/scene/SceneObject.h"
#include "game/utils/Paths.h"

namespace KT::Battle::Creatures {
namespace {

constexpr char kShadowPath[] = "prp_dragon_shadow";
// Above the ground, so that the two don't flicker.
constexpr float kHeight = 0.02f;
constexpr float kBattleHeight = 0.04f;

}  // namespace

Vector3 CreatureShadow::GetSize(const std::vector<float>& shadowSize, float scale) {
  if (shadowSize.size() < 2 || scale == 0) return kSize;
  return Vector3(shadowSize[0], shadowSize[1], 0) / scale;
}

void CreatureShadow::OnStart() {
  const SceneObject* original =
      Engine::Assets::Get().LoadTemplate(Paths::Combine(Paths::KPrefabsMisc, kShadowPath));
  _shadow = Engine::Copy(*Engine::Require(original), GetObject());
  Engine::Transform& place = _shadow->GetTransform();
  if (_isPlayer) {
    place.SetLocalEuler({60, -105, -105});
  } else {
    place.SetEuler({90, GetTransform().GetEuler().Y, 0});
  }
  Size(_size);
  SetIsShown(_isShown);
}

void CreatureShadow::SetIsShown(bool isShown) {
  _isShown = isShown;
  if (_shadow) _shadow->SetIsActive(isShown);
}

void CreatureShadow::Size(const Vector3& size) {
  _size = size;
  if (!_shadow) return;
  _shadow->GetTransform().SetLocalPosition({0, _isZIZCombat ? kBattleHeight : kHeight, 0});
  _shadow->GetTransform().SetLocalScale(size);
}

}  // namespace KT::Battle::Creatures
