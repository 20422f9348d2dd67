#pragma once

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/model/resources/Resource.h"
#include "game/utils/EngineNames.h"

namespace KT::Common::UI::Prefabs {

/// One cost of an upgrade: what the player has against what it takes, with a tick where that is enough.
class ResourceCostPresenter final : public Component {
 public:
  /// Only the first tooltip is forced.
  void Initialize(const Model::Game::Resource& resourceItem, bool forceShowTooltip,
                  const Vector3& spikeDisplacement);
  int GetAmountResourceNeeded() const { return _resourceItem.Amount; }
  /// Explains a requirement on the castle; other costs have no tooltip.
  void OnshowTooltip();

 private:
  Ref<Picture> _texture;
  OptionalRef<Sprite> _sprite;
  Ref<Label> _quantity;
  Ref<SceneObject> _tooltipPosition;
  Ref<SceneObject> _greenTick;
  Model::Game::Resource _resourceItem;
  bool _forceShowTooltip = false;
  Vector3 _spikeDisplacement;

  BOOST_DESCRIBE_CLASS(ResourceCostPresenter, (), (OnshowTooltip), (),
                       (_texture, _sprite, _quantity, _tooltipPosition, _greenTick))
};

}  // namespace KT::Common::UI::Prefabs
