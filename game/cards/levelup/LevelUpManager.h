#pragma once

#include "game/cards/detail/DetailPresenters.h"
#include "game/cards/detail/Planet3DPresenter.h"
#include "game/cards/levelup/LevelUpPresenters.h"
#include "game/map/cameras/CameraOrbit.h"
#include "game/map/sequences/AnimationManager.h"
#include "game/player/progress/PendingExperience.h"
#include "game/ui/views/BaseViewController.h"

namespace KT::BuildMap::BuildmapAnimation::Animation {
class AnimationMoveUI;
}

namespace KT::BuildMap::UI::Vuzazozuzar::LevelUp {

/// Celebrates a card's new level on its stage: the copies are used up, their power flies to the figure, and
/// the stats count up. A tap skips to the end, and the next one leads back to the details and pays the
/// experience.
class LevelUpManager final : public BuildmapAnimation::Animation::SequenceBuilder {
 public:
  void Init(BuildmapAnimation::BuildmapAnimationController& controller) override;
  /// The level has been bought, for so many copies; the view still shows what it adds.
  void StartAnimationLevelUp(int cardsForNextLevel, VuzazozuzarDragonDetailViewPresenter& view,
                             BaseViewController& controller, Planet3DPresenter& planet3D,
                             Cameras::CameraOrbitSmoothFeed& cameraOrbit);

  /// Dragons are first seen from there, until the camera has found its own way back; field of view and ground
  /// last until the end. Without it they are shown as on the details.
  void InitCameraOrbitValues(const Vector3& positionInit, const Engine::Quaternion& rotationInit,
                             float fieldOfView, const Engine::Quaternion& rotationPlanet) {
    _dragonView = {positionInit, rotationInit, fieldOfView, rotationPlanet};
  }

 private:
  using Screen = Presenters::VuzazozuzarDetailViewLevelUpPresenter;
  /// What a tap does now.
  enum class Tap { Nothing, Skips, Closes };
  struct StageView {
    Vector3 Position;
    Engine::Quaternion Rotation;
    float FieldOfView = 0;
    /// Of what the stage stands on.
    Engine::Quaternion Ground;
  };

  void InitAfterFade();
  void FrameFigure();
  /// Gives the view that there was.
  StageView ChangeView(const StageView& view) const;
  void OnFadeCleared();
  BuildmapAnimation::AnimationSteps BuildSteps();
  void ShowBar(BuildmapAnimation::AnimationStep& step);
  void ShrinkBar();
  void LaunchParticle(BuildmapAnimation::Animation::AnimationMoveUI& step);
  void ShowTitles();
  void HideBar();
  void FinishAnimation();
  void OnTapped();
  void Skip();
  void FinishAfterFade();
  void PayExperience();
  void DestroyScene();

  /// Null while its bundle is missing. It lasts until the end, or a skip.
  SceneObject* AddParticle(const std::string& name, SceneObject& parent, float scale);
  void DestroyParticles();
  void PlayOnDragons(CreatureController::Animation animation) const;
  Vector3 GetAimInInterface() const;

  // In seconds.
  float _waitStart = 1;
  float _timeFade = 1;
  float _timeAppearBar = 1;
  float _timeDecreaseBar = 2;
  float _timeMovementParticleTrail = 1;
  float _timeMovementFirstTitle = 0.5f;
  float _delayAppearSecondTitle = 0.5f;
  float _timeMovementSecondTitle = 0.5f;
  Screen::StatTiming _stats;
  Presenters::FlashAndPulse _cardFlash;
  /// How far the flight bulges, in units of the interface's world.
  float _lateralCurve = 10;
  /// The trail's life, as a share of the flight's.
  float _factorTimeDisappear = 0.75f;
  /// From the camera to dragons. It grows for more than three of them, and on a screen narrower than 16:9, so
  /// that as many stand side by side.
  float _dragonDistance = 10;
  /// How far the camera stands back for each unit of a large dragon's scale, and how far it rises for a
  /// tower.
  float _offsetCamera = 2;
  float _offsetCameraDefenses = 1.5f;
  /// How far below their places the titles begin.
  float _offsetTitles = 10;
  std::string _nameParticleBar;
  std::string _nameParticleMovement;
  std::string _particleResultDragon;
  std::string _particleResultSpells;
  std::string _particleResultDefenses;

  Ref<Screen> _screen;
  Ref<VuzazozuzarDragonDetailViewPresenter> _detailView;
  Ref<BaseViewController> _detailController;
  Ref<Planet3DPresenter> _planet3D;
  Ref<Cameras::CameraOrbitSmoothFeed> _cameraOrbit;
  Ref<SceneObject> _previousTarget;
  std::optional<StageView> _dragonView;
  /// While another one is shown.
  std::optional<StageView> _previousView;
  SharedCard _unitCardData;
  std::vector<Ref<SceneObject>> _particles;
  int _cardsForNextLevel = 0;
  Model::User::PendingExperience _pendingExperience;
  Provided<Model::User::PendingExperience> _savedExperience;
  Tap _tap = Tap::Nothing;

  BOOST_DESCRIBE_CLASS(LevelUpManager, (), (), (),
                       (_waitStart, _timeFade, _timeAppearBar, _timeDecreaseBar, _timeMovementParticleTrail,
                        _timeMovementFirstTitle, _delayAppearSecondTitle, _timeMovementSecondTitle, _stats,
                        _cardFlash, _lateralCurve, _factorTimeDisappear, _dragonDistance, _offsetCamera,
                        _offsetCameraDefenses, _offsetTitles, _nameParticleBar, _nameParticleMovement,
                        _particleResultDragon, _particleResultSpells, _particleResultDefenses))
};

}  // namespace KT::BuildMap::UI::Vuzazozuzar::LevelUp

namespace KT {
using BuildMap::UI::Vuzazozuzar::LevelUp::LevelUpManager;
}
