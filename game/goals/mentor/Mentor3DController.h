#pragma once

#include "game/map/Forward.h"

namespace KT {
class TooltipPanel;
}
namespace KT::BuildMap::UI::Goals::Presenters {
class Mentor3DViewPresenter;
}

namespace KT::BuildMap::UI::Goals::Controllers {

/// A goal giver on the home map: the figure, and over it a bubble that tells how the goals stand. Both go
/// with the map's scene, and then nothing here does anything.
class Mentor3DController final : public Watched {
 public:
  static constexpr char kTooltipAchieved[] = "ic-tick_achieved";

  /// The figure, from "BuildMap/Prefabs/NPCS/", is hidden at first. The bubble uses two depths.
  Mentor3DController(const std::string& modelAssetName, int tooltipDepth,
                     std::string buildingTypeWanderAround, const BuildingManager& buildingManager);
  ~Mentor3DController() override { Dispose(); }
  /// Takes both off the map.
  void Dispose();

  Event<> TooltipClicked;

  void Show();
  void Hide();
  void WanderAroundBuilding();
  void SetStateLookToCamera();

  // ---- the bubble, which other players' maps don't have ----

  /// For the next bubble of a goal that is open or in progress.
  Mentor3DController& UpdateTooltipIcon(std::string tooltipIcon);
  /// For a goal whose completion the player hasn't seen.
  Mentor3DController& SetAdvancedGoalCompletedTooltipIcon(std::string textureIconName);
  void ShowToolTip() { ShowBubble(_tooltipIcon); }
  void ShowGoalInProgressToolTip() { ShowBubble(_tooltipIcon); }
  void ShowCheckToolTip() { ShowBubble(kTooltipAchieved); }
  void ShowAdvancedGoalCompletedToolTip() { ShowBubble(_advancedGoalCompletedTooltipIcon); }
  void HideTooltip();

  /// They fly from the figure to the HUD, and are heard.
  void ShowCollectParticles(const Model::Game::ResourceList& rewards);

 private:
  void ShowBubble(const std::string& icon);
  void OnTooltipClicked();

  const BuildingManager& _buildingManager;
  std::string _buildingTypeToWanderAround;
  int _tooltipDepth;
  std::string _tooltipIcon;
  std::string _advancedGoalCompletedTooltipIcon = kTooltipAchieved;
  Ref<Presenters::Mentor3DViewPresenter> _npcPresenter;
  Ref<TooltipPanel> _tooltipPanel;
};

}  // namespace KT::BuildMap::UI::Goals::Controllers

namespace KT {
using BuildMap::UI::Goals::Controllers::Mentor3DController;
}
