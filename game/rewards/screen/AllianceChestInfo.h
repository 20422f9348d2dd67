#pragma once

namespace KT::Common::UI::Cards {

/// How well an alliance has filled the chest that is being opened.
struct AllianceChestInfo {
  int Level = 0;
  int MaxLevel = 0;
  /// 0.1 for a tenth more cards.
  float ExtraCards = 0;
  int Rank = 0;
};

}  // namespace KT::Common::UI::Cards
