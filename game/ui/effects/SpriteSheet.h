#pragma once

#include "engine/scene/Component.h"

namespace KT {

/// Plays the tiles of its renderer's picture without end by the scene's clock, and so in step with all
/// others.
class SpriteSheet final : public Engine::Component {
 public:
  void SetFrames(int columns, int rows, int perSecond) {
    _uvTieX = columns, _uvTieY = rows, _fps = perSecond;
  }
  void OnFrame() override;

 private:
  int _uvTieX = 1;
  int _uvTieY = 1;
  int _fps = 10;
  int _lastIndex = -1;

  BOOST_DESCRIBE_CLASS(SpriteSheet, (), (), (), (_uvTieX, _uvTieY, _fps))
};

}  // namespace KT
