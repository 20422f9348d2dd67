#pragma once

#include "game/map/sequences/AnimationManager.h"
#include "game/player/Forward.h"

namespace KT::Common::UI::Popups::Presenters {
class PopupLeagueUnlockedViewPresenter;
}

namespace KT::BuildMap::BuildmapAnimation::Animation {

/// Shows the league that the player has reached: the camera flies to its island, the cloud lifts, and a popup
/// tells of its cards. HUD, map and back key stay locked until that popup is closed, and the camera flies
/// back.
class UnlockLeagueManager final : public SequenceBuilder {
 public:
  using Cards = std::vector<std::shared_ptr<Model::User::UnitCardData>>;

  void Init(BuildmapAnimationController& controller) override;
  /// Its popup gives the map back, whatever the sequence has left to show.
  bool RevealsOnTheMap() const override { return !_view.WasSet(); }
  void PutUnitsInMap(const Cards& unitsCardDataNotFree);

 private:
  void Prepare();
  void RememberView();
  void FlyBack();
  void RemoveClouds();
  void OpenPopup(const Cards& cards);
  void ShowCards();
  void Finish();

  float _timeBeforeStart = 1;
  float _timeMovement = 1.5f;
  Vector3 _offsetCamera;
  float _zoomCamera = 3;
  float _timeRemovingClouds = 1;
  float _timeBeforeAppearPopup = 1;
  std::string _nameParticleFireworks;
  float _delayDestroyParticleFireworks = 3;
  float _delayBeforeAppearTitleSummon = 1.5f;
  float _delayBeforeAppearSummonCards = 1;
  float _timeAppearingSummonCards = 1;
  float _delayBeforeAppearButton = 0.5f;
  float _timeAppearingButton = 0.5f;
  float _delayBeforeShowingArrowTutorial = 0.6f;
  // Where the camera was before, and its field of view.
  Vector3 _startPointCamera;
  float _startZoomCamera = 0;
  Ref<KT::Common::UI::Popups::Presenters::PopupLeagueUnlockedViewPresenter> _view;

  BOOST_DESCRIBE_CLASS(UnlockLeagueManager, (), (), (),
                       (_timeBeforeStart, _timeMovement, _offsetCamera, _zoomCamera, _timeRemovingClouds,
                        _timeBeforeAppearPopup, _nameParticleFireworks, _delayDestroyParticleFireworks,
                        _delayBeforeAppearTitleSummon, _delayBeforeAppearSummonCards,
                        _timeAppearingSummonCards, _delayBeforeAppearButton, _timeAppearingButton,
                        _delayBeforeShowingArrowTutorial))
};

}  // namespace KT::BuildMap::BuildmapAnimation::Animation

namespace KT {
using BuildMap::BuildmapAnimation::Animation::UnlockLeagueManager;
}
