#pragma once

#include "game/map/sequences/AnimationManager.h"
#include "game/player/Forward.h"

namespace KT::BuildMap::BuildmapAnimation::Animation {

class AnimationMove;

/// Shows where each new card lives: the camera flies to its building, a meteor falls on it, and the dragon,
/// tower or spell grows there.
class DiscoverUnitManager final : public SequenceBuilder {
 public:
  using Card = std::shared_ptr<Model::User::UnitCardData>;

  void Init(BuildmapAnimationController& controller) override;
  bool RevealsOnTheMap() const override { return true; }
  /// With `openDeck` the cards then appear in the deck. Without it the HUD comes back, but the map and the
  /// back key stay locked for the tutorial that follows.
  void InitAnimationUnit(const std::vector<Card>& unitsCardData, bool openDeck);

 private:
  struct Home;

  /// Hides the card's figures until the impact. Null for a card without a building that can be seen.
  static std::shared_ptr<Home> PrepareHome(const Model::User::UnitBaseModel& unit);
  void AddVisit(AnimationSteps& steps, const std::shared_ptr<Home>& home);
  void LaunchMeteor(AnimationMove& fall, Home& home);
  void Impact(const Home& home);
  void HandOverToDeck(const std::vector<Card>& cards);
  void Finish();
  void DestroyEffects();

  float _timeBeforeStart = 1;
  float _timeFocusBuilding = 1.5f;
  Vector3 _offsetCamera;
  float _zoomCamera = 3;
  /// Of the meteor, in units a second.
  float _velocityMovement = 2;
  std::string _nameParticleMovement;
  float _timeExplosionParticle = 2;
  std::string _nameParticleExplosion;
  Vector3 _offsetPositionParticleExplosion;
  /// How far the building swings, as a share of its size.
  float _bouncingEffectHabitat = 1.1f;
  float _timeBouncing = 0.5f;
  float _timeBetweenDiscoverUnits = 1.5f;
  std::vector<Ref<SceneObject>> _effects;

  BOOST_DESCRIBE_CLASS(DiscoverUnitManager, (), (), (),
                       (_timeBeforeStart, _timeFocusBuilding, _offsetCamera, _zoomCamera, _velocityMovement,
                        _nameParticleMovement, _timeExplosionParticle, _nameParticleExplosion,
                        _offsetPositionParticleExplosion, _bouncingEffectHabitat, _timeBouncing,
                        _timeBetweenDiscoverUnits))
};

}  // namespace KT::BuildMap::BuildmapAnimation::Animation

namespace KT {
using BuildMap::BuildmapAnimation::Animation::DiscoverUnitManager;
}
