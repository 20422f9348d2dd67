#pragma once

#include <map>

#include "game/map/Forward.h"

namespace KT::Model::Game::Leagues {
struct LeagueCloudModel;
}

namespace KT::BuildMap {

/// The clouds over the islands of the leagues that the player hasn't reached, each with a sign that tells the
/// league's name and trophies. Those of the other leagues are there too, but hidden.
class BuildmapCloudsController final : public Watched {
 public:
  /// They appear one by one, as their bundles arrive.
  void InitClouds();
  /// Whether what stands there lies under a cloud: that of the nearest island.
  bool Hides(const Vector3& position) const;

  /// How close the map's camera may rest over a place of the ground, so that the shore of an island stays in
  /// sight, or the edge of its cloud.
  float GetClosestZoom(const Vector3& place) const;

  /// Brings a league's cloud back, with its sign in front of the HUD, so that it can be seen to lift. Nothing
  /// happens for a league without one.
  void EnableCloudByLeague(int leagueIndex);
  /// Lifts the cloud of the player's present league within so many seconds.
  void InitEffectUnlock(float timeUnlock);

 private:
  struct Cloud {
    Ref<SceneObject> Object;
    Ref<SceneObject> Sign;
  };

  Routine InitAssetsClouds(Ref<SceneObject> parent);
  SceneObject* CreateSign(SceneObject& cloud, const Model::Game::Leagues::LeagueCloudModel& model,
                          int trophies);

  /// By the league's place on the ladder, which its id needn't be.
  std::map<int, Cloud> _clouds;
};

}  // namespace KT::BuildMap
