#pragma once

#include "game/model/resources/Resource.h"
#include "game/player/Forward.h"
#include "game/ui/cards/ReplicatorWidget.h"
#include "game/ui/views/BaseViewPresenter.h"

// What screens show of a reward before it is given.
namespace KT {

/// An item of an offered reward: a resource with its amount, or a dragon.
class IncentiveRewardPresenter final : public Component {
 public:
  /// The texture is a thumbnail's name.
  void ShowAsResource(const std::string& texture, int amount);
  /// The dragon is its model, which the item keeps.
  void ShowAsDragon(SceneObject& dragon, const Model::Game::Dragons::DragonModel& dragonModel);
  void Reset();
  /// Alone among the children of its new parent.
  static void Add3d(SceneObject& newGO, SceneObject& parent);

 private:
  OptionalRef<Picture> _resourcesTex;
  Ref<Label> _resourcesAmountLbl;
  OptionalRef<SceneObject> _dragonAnchorTr;
  OptionalRef<Picture> _resourcesDragonTex;
  OptionalRef<SceneObject> _rarityGrp;
  OptionalRef<RarityIconReplicatorWidget> _rarity;

  BOOST_DESCRIBE_CLASS(IncentiveRewardPresenter, (), (), (),
                       (_resourcesTex, _resourcesAmountLbl, _dragonAnchorTr, _resourcesDragonTex, _rarityGrp,
                        _rarity))
};

namespace BuildMap::UI {

/// One resource as an icon with its amount; a chest as its model.
class ResourceWidget final : public BaseViewPresenter {
 public:
  /// False for a kind that it can't show, and where the template lacks a part; the widget may then be half
  /// set up.
  bool SetResource(const Model::Game::Resource& resource);

 private:
  /// Shows one of the parts. False where one is missing.
  bool ToggleResourceType(const SceneObject* shown);
  void ShowChest(const std::string& chestName);

  Ref<Label> _amountLbl;
  OptionalRef<Sprite> _resourceSp;
  OptionalRef<Picture> _resourceTex;
  OptionalRef<SceneObject> _resourceAnchor;

  BOOST_DESCRIBE_CLASS(ResourceWidget, (BaseViewPresenter), (), (),
                       (_amountLbl, _resourceSp, _resourceTex, _resourceAnchor))
};

}  // namespace BuildMap::UI

using BuildMap::UI::ResourceWidget;

}  // namespace KT
