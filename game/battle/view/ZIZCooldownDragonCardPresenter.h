#pragma once

#include "game/battle/driver/Forward.h"
#include "game/creatures/AnimationPlayer.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::ZIZ {

/// The clock over a dragon or spell that has been dropped and doesn't act yet. Whoever shows it waits the
/// whole seconds of the unit's deploy time, and then calls `DestroyBar`.
class ZIZCooldownDragonCardPresenter final : public BaseViewPresenter {
 public:
  /// Shows it and starts the clock; does nothing without a unit.
  void InitDragonCardViewPresenter(const UnitCard& unitInstance, bool isPlayer, float scale = 1);
  /// Fades out and destroys its object.
  void DestroyBar();

  void PlaySelectedAnimation(float scale);
  void PlayUnselectedAnimation() { _isActive = false; }

  void OnFrame() override;

 private:
  Ref<AnimationPlayer> _fadeOutAnim;
  Ref<Sprite> _clockSprite;
  Ref<SceneObject> _clockHand;
  OptionalRef<Label> _dragonNameLabel;
  OptionalRef<Picture> _dragonThumbnailTexture;
  OptionalRef<SceneObject> _costGrp;
  OptionalRef<Label> _costLbl;
  Color _playerColor;
  Color _enemyColor;

  bool _isActive = false;
  // In seconds: all of it, and what is left.
  float _cooldownTime = 1;
  float _currentCooldownTime = 1;

  BOOST_DESCRIBE_CLASS(ZIZCooldownDragonCardPresenter, (BaseViewPresenter), (), (),
                       (_fadeOutAnim, _clockSprite, _clockHand, _dragonNameLabel, _dragonThumbnailTexture,
                        _costGrp, _costLbl, _playerColor, _enemyColor))
};

}  // namespace KT::BuildMap::UI::ZIZ

namespace KT {
using BuildMap::UI::ZIZ::ZIZCooldownDragonCardPresenter;
}
