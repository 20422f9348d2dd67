#include "game/battle/view/ZIZCooldownDragonCardPresenter.h"

#include "engine/resources/Preferences.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/creatures/AnimationPlayer.h"
#include "game/events/AudioEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/cards/UnitUtils.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/ui/cards/BattleLooks.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

constexpr float kGrowTime = 0.25f;

ENGINE_REGISTER([] {
  Engine::Register<ZIZCooldownDragonCardPresenter>("KT.BuildMap.UI.ZIZ.ZIZCooldownDragonCardPresenter");
});

}  // namespace

void ZIZCooldownDragonCardPresenter::InitDragonCardViewPresenter(const UnitCard& unitInstance, bool isPlayer,
                                                                 float scale) {
  if (!unitInstance) return;
  const auto& model = *unitInstance->BaseModelRef;
  ShowWithoutTransition();
  _clockSprite->SetColor(isPlayer ? _playerColor : _enemyColor);
  if (_dragonNameLabel) _dragonNameLabel->SetText(Model::Game::User::UnitUtils::LocalizedFriendlyName(model));
  if (_dragonThumbnailTexture) BattleLooks::ShowThumbnail(*_dragonThumbnailTexture, model.GetThumbnailName());
  if (_costLbl) _costLbl->SetText(std::to_string(model.ManaCost));
  if (_costGrp) _costGrp->SetIsActive(Engine::Preferences::Get().GetInt("ShowManaCost", 1) > 0);
  _currentCooldownTime = _cooldownTime = static_cast<float>(static_cast<int>(model.GetEngineDeployTime()));
  PlaySelectedAnimation(scale);
  Raise(KT::Common::Services::AudioDragonSpawnEvent(model.SpawnSound));
}

void ZIZCooldownDragonCardPresenter::PlaySelectedAnimation(float scale) {
  _isActive = true;
  Tween::Scale(*GetObject(), Vector3::One() * scale, {.Seconds = kGrowTime, .Ease = Engine::Ease::OutBack});
}

void ZIZCooldownDragonCardPresenter::OnFrame() {
  if (!_isActive) return;
  _currentCooldownTime = std::max(0.f, _currentCooldownTime - GetFrameTime());
  const float left = _cooldownTime > 0 ? _currentCooldownTime / _cooldownTime : 0;
  _clockSprite->SetFillAmount(1 - left);
  _clockHand->GetTransform().SetLocalEuler({0, 0, 360 * left});
}

void ZIZCooldownDragonCardPresenter::DestroyBar() {
  _isActive = false;
  Engine::Destroy(GetObject(), _fadeOutAnim->PlayAnimation(AnimationPlayer::AnimationType::Out));
}

}  // namespace KT::BuildMap::UI::ZIZ
