#pragma once

#include "game/player/Forward.h"
#include "game/ui/bars/ProgressBar.h"
#include "game/ui/cards/ReplicatorWidget.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::Common::UI::Popups::Presenters {

/// A dragon who makes something, and how long that still takes; or a grey place without one.
class ProducingDragonViewPresenter final : public BaseViewPresenter {
 public:
  using DragonInstance = Model::User::Dragons::DragonInstance;

  struct Production {
    /// In seconds.
    std::int64_t Remaining = 0;
    std::int64_t Total = 0;
    /// With "{0}" for the remaining time.
    std::string Format;
  };

  /// The callback is asked in every frame. What was made before is taken away.
  void SetDragon(std::string titleStr, const DragonInstance& dragonInstance,
                 Callback<Production()> computeTimeFunction);
  void SetInactive(std::string titleText);
  /// The place for a model of what is made.
  SceneObject& GetCrystalAnchor() const { return *_crystalAnchor; }

  void Show(Callback<void()> endAnimationCallback = {}) override;
  void Hide(Callback<void()> endAnimationCallback = {}) override;
  void OnFrame() override;

 private:
  void SetIsGrey(bool isGrey);

  Ref<Sprite> _dragonFrame;
  Ref<Picture> _dragonThumbnail;
  Ref<Label> _dragonLevelLabel;
  Ref<SceneObject> _dragonLevelFrame;
  Ref<RarityIconReplicatorWidget> _dragonStars;
  Ref<Label> _titleLabel;
  Ref<SceneObject> _crystalAnchor;
  Ref<ProgressBar> _progressBar;
  /// Empty while no dragon works.
  Callback<Production()> _computeTimeFunction;

  BOOST_DESCRIBE_CLASS(ProducingDragonViewPresenter, (BaseViewPresenter), (), (),
                       (_dragonFrame, _dragonThumbnail, _dragonLevelLabel, _dragonLevelFrame, _dragonStars,
                        _titleLabel, _crystalAnchor, _progressBar))
};

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT {
using Common::UI::Popups::Presenters::ProducingDragonViewPresenter;
}
