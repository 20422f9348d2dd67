#pragma once

#include "game/utils/Service.h"

/// What the interface's root tells those who show something over the two scenes. Each implementer holds a
/// `Provided` of its interface.
namespace KT::BuildMap::Services {

/// The home map's HUD. Its scene sets it up before the interface is attached.
struct IMapHud {
  virtual ~IMapHud() = default;
  /// Makes the panels in the map's interface, in place of earlier ones.
  virtual void CreateBuildmapPanels() = 0;
  virtual void ClearBuildmapPanels() = 0;
  /// The interface is about to be destroyed.
  virtual void UninitializeMapHud() = 0;
  /// Follows the tutorials' switch for the HUD.
  virtual void ApplyGameFunctionalityConfiguration() = 0;
};

/// The battle's HUD and its notices.
struct IBattlePanels {
  virtual ~IBattlePanels() = default;
  virtual void CreateZIZPanels() = 0;
  virtual void ClearZIZPanels() = 0;
};

}  // namespace KT::BuildMap::Services
