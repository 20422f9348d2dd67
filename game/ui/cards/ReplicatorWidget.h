#pragma once

#include "engine/scene/SceneObject.h"
#include "game/model/cards/DragonTypes.h"
#include "game/utils/EngineNames.h"

namespace KT::BuildMap::UI::Common::Presenter {

/// Lays out copies of an object in a row below itself. It destroys all of its children for that, so the
/// original stands elsewhere or is a template.
class ReplicatorWidget : public Component {
 public:
  /// From the far end of the row to its first copy.
  const std::vector<Ref<SceneObject>>& GetClones() const { return _clones; }
  int GetInstancesCount() const { return _instancesCount; }
  /// Counts from the next refresh on.
  void SetInstancesCount(int count) { _instancesCount = count; }
  /// Unless forced, only for another count than the last time.
  void RefreshInstances(bool force);
  void CleanClones();
  void CreateClones();
  /// Where the first copy stands.
  Vector3 GetBasePoint() const;
  std::string GetScenePath() const;

  void OnStart() override { RefreshInstances(false); }

 protected:
  Vector3 _separation;

 private:
  Ref<SceneObject> _template;
  std::vector<Ref<SceneObject>> _clones;
  /// Negative ones mirror.
  float _scale = 1;
  float _firstInstanceScale = 1;
  bool _centered = true;
  int _instancesCount = 0;
  std::optional<int> _lastInstancesCount;

  BOOST_DESCRIBE_CLASS(ReplicatorWidget, (), (), (_separation),
                       (_template, _scale, _firstInstanceScale, _centered, _instancesCount))
};

/// A rarity as a row of stars. A star's two children, if it has any, are its left and right wing.
class RarityIconReplicatorWidget final : public ReplicatorWidget {
 public:
  using Rarity = Model::Game::Dragons::DragonTypes::Rarity;

  /// One star for each step of the rarity.
  void ApplyGoldRarity(Rarity rarity);
  /// Leaves the stars as they are.
  Rarity ApplyRarity(Rarity rarity, bool /*showWings*/, bool /*addExtraStar*/) const { return rarity; }

  static int GetStarsAmountForRarity(Rarity rarity) { return static_cast<int>(rarity); }
  // The rarities have no ranges, so these are 0 for each.
  static int GetMinStarsForRarity(Rarity) { return 0; }
  static int GetRarityRangeIndex(Rarity) { return 0; }

  bool HasWings() const { return !GetClones().empty() && GetClones().front()->GetChildCount() > 0; }
  SceneObject* GetLeftWing() const;
  SceneObject* GetRightWing() const;
  /// The local position, as it was at the first call.
  const Vector3& GetInitialPos();

 private:
  std::optional<Vector3> _initialPos;

  BOOST_DESCRIBE_CLASS(RarityIconReplicatorWidget, (ReplicatorWidget), (), (), ())
};

}  // namespace KT::BuildMap::UI::Common::Presenter

namespace KT {
using BuildMap::UI::Common::Presenter::RarityIconReplicatorWidget;
using BuildMap::UI::Common::Presenter::ReplicatorWidget;
}  // namespace KT
