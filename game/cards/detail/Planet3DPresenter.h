#pragma once

#include "game/creatures/CreatureController.h"
#include "game/ui/cards/CardNames.h"

namespace Engine {
class ParticleSystem;
}
namespace KT {
class Obj_rotator;
}
namespace KT::BuildMap::Cameras {
class CameraOrbitSmoothFeed;
}

namespace KT::BuildMap::UI::Feed::Presenters {

/// The stage of a card's details. Its dragons stand in their formation on a ground that turns when they walk;
/// a spell or a tower is one model.
class Planet3DPresenter final : public Component {
 public:
  using Dragons = std::vector<Ref<CreatureController>>;
  using Units = std::vector<Ref<SceneObject>>;

  static int GetFeedLayer();

  /// Once the stage's scene stands below this object.
  void ConfigPlanet(TypeCard type, bool activeDirectly, std::string particleName);
  /// What the card stands on; null where the scene lacks it.
  SceneObject* GetDummyPosition() const { return _feedDummy.Get(); }
  void ActiveFeedView(bool active);
  void Show() { GetObject()->SetIsActive(true); }
  void Hide() { GetObject()->SetIsActive(false); }

  // ---- dragons ----

  const Dragons& GetUnitObjects() const { return _dragonControllerList; }
  /// Puts them in their places, at a scale of 0.
  void SetDragon(Dragons dragonControllerList);
  /// The action is dropped if one of them eats when they have grown.
  void ShowDragon(bool playAnimations, Callback<void()> finishedAction = {});
  /// They shrink, and are destroyed.
  void HideDragon(Callback<void()> finishedAction = {});
  void SetPositionLevelUp(CreatureController& creatureController) const;
  void EnableUnits(bool enabled) const;
  static void ResetBone(Cameras::CameraOrbitSmoothFeed& cameraOrbit, CreatureController& newDragon);

  /// Now and then they stop to do something else, or walk.
  void PlayRandomAnimations();
  void StopRandomAnimations();
  /// The ground turns as if they walked so fast.
  void ChangeSpeed(float speed);

  // ---- spells and towers ----

  void ShowUnit(Units unitList);
  void ShowUnitWithAnimation(Units unitList, const Vector3& scale);
  // Both destroy the models.
  void HideUnit(Callback<void()> finishedAction = {});
  void HideUnitWithAnimation(Callback<void()> finishedAction = {});

  // ---- effects ----

  /// Nothing, not even its sound, on a device that is allowed no particles.
  void LevelUpAnimation(const SceneObject* place) const;
  /// Chooses the systems that the next one switches.
  void GetParticles(const SceneObject& root);
  void SetParticlesEmissionState(bool doEmit) const;

 private:
  /// The callback runs once for them all, and at once where there are none.
  void ScaleAll(const Units& objects, const Vector3& scale, float seconds, Callback<void()> done);
  void StopDragons();
  void CrossFadeAll(CreatureController::Animation animation, float seconds) const;
  CreatureController* GetFirstDragon() const;
  Routine TakeBreaks();
  Routine BlendSpeed(float target);

  Dragons _dragonControllerList;
  Units _unitObjectList;
  Ref<SceneObject> _feedDummy;
  Ref<Obj_rotator> _ground;
  std::string _particleName;
  std::vector<Ref<Engine::ParticleSystem>> _particles;
};

}  // namespace KT::BuildMap::UI::Feed::Presenters

namespace KT {
using BuildMap::UI::Feed::Presenters::Planet3DPresenter;
}
