#pragma once

#include <memory>
#include <string>

#include "game/map/Forward.h"
#include "game/map/cameras/CameraOrbit.h"
#include "game/model/cards/DragonTypes.h"

namespace KT {

/// A viewer that shows one dragon with its egg, or one building, on a pedestal under a circling camera. Its
/// template has the objects "CameraDragonOrbit" and "DragonBase", and the pictures "DragonThumb" and
/// "EggThumb". No template uses it.
class DragonOrbit final : public Component {
 public:
  // Both replace what was shown; null shows nothing.
  void Show(std::shared_ptr<Model::User::Dragons::DragonInstance> dragon);
  void Show(const Model::User::Buildings::BuildingInstance* building);
  /// A dragon cheers and shrinks away. Otherwise only the camera's input stops.
  void Hide();
  void PlayAnimation(Model::Game::Dragons::DragonTypes::Animation animation);

  void OnWake() override;

 private:
  void Begin(float distance);
  /// Lets the shown object grow, and sink onto the pedestal.
  void Present(float yaw);
  Routine LoadEgg(std::string bundle);
  Routine LoadBuilding(std::string bundle);
  void HideEnd();

  Ref<BuildMap::Cameras::CameraOrbitSmooth> _cameraDragonOrbit;
  Ref<SceneObject> _dragonBase;
  Ref<Picture> _dragonThumb;
  Ref<Picture> _eggThumb;

  Ref<SceneObject> _dragonGo;
  Ref<CreatureController> _dragonController;
  Ref<SceneObject> _eggBase;

  BOOST_DESCRIBE_CLASS(DragonOrbit, (), (Hide), (),
                       (_cameraDragonOrbit, _dragonBase, _dragonThumb, _eggThumb))
};

/// Lets its object stray at random from where it starts, and pulls it back whenever it is too far away.
class RandMove final : public Component {
 public:
  void OnStart() override { _home = GetTransform().GetPosition(); }
  void OnFrame() override;

 private:
  Vector3 _home;
  bool _isComingHome = false;
  // Each of the two keeps its momentum for the next time.
  Vector3 _strayingVelocity;
  Vector3 _homingVelocity;
};

}  // namespace KT
