#pragma once

#include "engine/render/Texture.h"
#include "engine/scene/Component.h"

namespace Quarrow::CrossPromotion {

/// The animation of the home screen's icon: the component at the top of the template in an icon's bundle.
class CrossPromotionIconConfiguration final : public Engine::Component {
 public:
  const std::vector<std::shared_ptr<Engine::Texture>>& GetTextures() const { return _textures; }
  // In seconds.
  float GetFrameDelay() const { return _frameDelay; }
  float GetStartDelay() const { return _startDelay; }

 private:
  std::vector<std::shared_ptr<Engine::Texture>> _textures;
  float _frameDelay = 0.0333f;
  float _startDelay = 0;

  BOOST_DESCRIBE_CLASS(CrossPromotionIconConfiguration, (), (), (), (_textures, _frameDelay, _startDelay))
};

}  // namespace Quarrow::CrossPromotion
