#pragma once

#include "game/map/sequences/AnimationManager.h"
#include "game/player/Forward.h"

namespace KT::BuildMap::BuildmapAnimation::Animation {

/// Opens the deck and lets new cards appear in it, one after the other. It stays open afterwards.
class DiscoverUnitDeckManager final : public SequenceBuilder {
 public:
  using Card = std::shared_ptr<Model::User::UnitCardData>;

  void Init(BuildmapAnimationController& controller) override;
  void PutUnitsInMap(const std::vector<Card>& unitsCardData);

 private:
  void OpenDeck(const std::vector<Card>& cards);
  void ShowCard(const Card& card);
  void Finish();

  float _timeBeforeStart = 1;
  float _timeAppearCard = 2;
  float _timeWaitingOpenDeck = 0.5f;
  std::string _particlePositionDeck;
  Ref<SceneObject> _screenBlockTouches;

  BOOST_DESCRIBE_CLASS(DiscoverUnitDeckManager, (), (), (),
                       (_timeBeforeStart, _timeAppearCard, _timeWaitingOpenDeck, _particlePositionDeck))
};

}  // namespace KT::BuildMap::BuildmapAnimation::Animation

namespace KT {
using BuildMap::BuildmapAnimation::Animation::DiscoverUnitDeckManager;
}
