#pragma once

#include "game/creatures/Skin.h"

namespace Game::DeterministicBattle::View {

/// Ice that covers a figure within half a second, and melts as fast. Several may lie on one figure: the last
/// one shows, and the figure is bare again when all have melted.
class Frost {
 public:
  static constexpr char kFrozenMaterial[] = "PFX_IcecubeFreeze_01_Mat";
  static constexpr char kSnowMaterial[] = "PFX_IcecubeFreeze_02_Mat";

  void Begin(KT::Skin& skin, const char* material, KT::Skin::Filter accepts = nullptr);
  /// Once a frame. False when it has melted.
  bool Update(KT::Skin& skin, bool lasts);

 private:
  float _amount = 0;
};

}  // namespace Game::DeterministicBattle::View
