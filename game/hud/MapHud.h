#pragma once

#include <memory>

#include "game/hud/Forward.h"
#include "game/ui/root/SceneHuds.h"
#include "game/utils/EngineNames.h"

namespace KT::BuildMap::Services {

/// Shows and hides the three parts of the home map's HUD together: the bars with the left column, the bottom
/// bar and the right column. Away from the map they are null, and all of this does nothing.
class MapHud final : public Watched, public IMapHud {
 public:
  MapHud();

  HUDBuildMapController* GetHud() const { return _hud.get(); }
  void SetHud(std::shared_ptr<HUDBuildMapController> hud) { _hud = std::move(hud); }
  BottomPanelViewController* GetBottomPanelController() const { return _bottomPanel.get(); }
  HUDRightElementsViewController* GetRightElementsController() const { return _rightElements.get(); }
  HUDBuildMapBarsViewPresenter* GetHudBarsPresenter();

  /// At once, unless a tutorial has switched the HUD off. The experience panel waits for the last open view.
  void ShowHUD(bool showXP);
  /// At once. The bottom bar stays.
  void HideHUD(bool showXP);
  /// Fades the two columns in.
  void ShowBottomHUD();
  /// Fades them out, and the bottom bar with them.
  void HideBottomHUD();
  void ShowRightElements();
  void HideRightElements();
  void HideBottomPanel();
  /// Whether no full screen lies over the map.
  bool CanShowTutorials() const;

  void ShowXP(TypeTransition typeTransition);
  void HideXP(TypeTransition typeTransition);
  void CancelAnimationXP();
  void ShowXPBackPanel();
  void UpdateXP();
  void StopXPAnimation();

  /// The callback runs while the screen is dark.
  void DoFadeEffect(Callback<void()> callback, float fadeTime);

  /// In a scene that has set its HUD.
  void CreateBuildmapPanels() override;
  void ClearBuildmapPanels() override;
  void UninitializeMapHud() override;
  void ApplyGameFunctionalityConfiguration() override;

 private:
  HUDPanelXPViewPresenter* FindXPPanel();

  std::shared_ptr<HUDBuildMapController> _hud;
  std::shared_ptr<BottomPanelViewController> _bottomPanel;
  std::shared_ptr<HUDRightElementsViewController> _rightElements;
  Ref<HUDBuildMapBarsViewPresenter> _hudBarsPresenter;
  /// Opens the shop.
  Ref<Component> _shop;
  bool _isHUDDisabled = false;
  Provided<IMapHud> _forTheRoot{this};
};

}  // namespace KT::BuildMap::Services

namespace KT {
using BuildMap::Services::MapHud;
}
