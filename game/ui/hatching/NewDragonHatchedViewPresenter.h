#pragma once

#include "engine/ui/text/Label.h"
#include "game/player/Forward.h"
#include "game/ui/cards/ReplicatorWidget.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::Common::Presenter {

/// Reveals a dragon: its stars pop in one after the other, then their wings, then the rest of the panel.
class NewDragonHatchedViewPresenter final : public BaseViewPresenter {
 public:
  Event<> SkipButtonTouched;
  void OnSkipButtonTouched() { SkipButtonTouched(); }

  /// Before each show.
  void Init(const Model::User::DragonModel& dragon);
  /// The callback doesn't wait for the reveal.
  void Show(Callback<void()> endAnimationCallback = {}) override;
  void SpawnParticles();

 private:
  void ShowWing(SceneObject& wing, float delay, bool sparkles);

  Ref<Label> _dragonNameLbl;
  Ref<RarityIconReplicatorWidget> _rarity;
  Ref<SceneObject> _rarityGrp;
  Ref<Widget> _elementsGrp;
  OptionalRef<SceneObject> _mergingStarsParticles;
  Ref<Label> _ratityLabel;
  Ref<Label> _okButtonLabel;
  float _initialDelayTime = 0.5f;
  float _delayBetweenStarsTime = 0.25f;
  float _alphaTime = 0.2f;
  // Of the stars' move aside, while the rest fades in.
  float _delayTime = 0.4f;
  float _moveTime = 0.5f;
  std::optional<Vector3> _rarityOriginalPos;

  BOOST_DESCRIBE_CLASS(NewDragonHatchedViewPresenter, (BaseViewPresenter), (OnSkipButtonTouched), (),
                       (_dragonNameLbl, _rarity, _rarityGrp, _elementsGrp, _mergingStarsParticles,
                        _ratityLabel, _okButtonLabel, _initialDelayTime, _delayBetweenStarsTime, _alphaTime,
                        _delayTime, _moveTime))
};

}  // namespace KT::BuildMap::UI::Common::Presenter
