#include "game/battle/view/effects/Frost.h"

#include "game/battle/view/BattleView.h"

namespace Game::DeterministicBattle::View {

void Frost::Begin(KT::Skin& skin, const char* material, KT::Skin::Filter accepts) {
  // Ice that is there already doesn't go first.
  _amount = skin.CountCovers() > 0 ? 1 : 0;
  skin.Cover(material, accepts);
  skin.SetFrozenAmount(_amount);
}

bool Frost::Update(KT::Skin& skin, bool lasts) {
  static constexpr float kBlendTime = 0.5f;
  const float before = _amount;
  _amount = std::clamp(_amount + (lasts ? 1 : -1) * GetDelta() / kBlendTime, 0.f, 1.f);
  if (!lasts && (_amount == 0 || skin.CountCovers() != 1)) {
    skin.Uncover();
    if (skin.CountCovers() > 0) skin.SetFrozenAmount(1);
    return false;
  }
  // A figure that has been replaced meanwhile has no cover.
  if (_amount != before && skin.CountCovers() == 1) skin.SetFrozenAmount(_amount);
  return true;
}

}  // namespace Game::DeterministicBattle::View
