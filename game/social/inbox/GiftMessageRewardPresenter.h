#pragma once

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/model/resources/Resource.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// A resource that a gift has brought, which can fly to its counter.
class GiftMessageRewardPresenter final : public Component {
 public:
  void Init(const Model::Game::Resource& resource);
  /// Only gold, gems and experience have a counter.
  void MoveResourceToHUD();

 private:
  Ref<Picture> _textureReward;
  Ref<Sprite> _spriteReward;
  OptionalRef<Label> _labelAmount;
  Model::Game::Resource _resource;

  BOOST_DESCRIBE_CLASS(GiftMessageRewardPresenter, (), (), (), (_textureReward, _spriteReward, _labelAmount))
};

}  // namespace KT
