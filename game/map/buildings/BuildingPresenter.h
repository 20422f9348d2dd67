#pragma once

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "game/creatures/IShownModel.h"
#include "game/map/Forward.h"
#include "game/map/buildings/MaterialSwap.h"
#include "game/model/resources/Resource.h"

namespace KT {
class TooltipPanel;
}
namespace KT::BuildMap::UI {
class BuildingProgressBar;
}

namespace KT::BuildMap::TileMap {

/// Gives a bubble its colour. `FULL` is about the player's purse.
enum class TooltipState : int { FULL, EMPTY, PRODUCING };

/// The view of a building: its model, its effects, and the pieces of the interface that hang over it. Its
/// object stands at the corner of the footprint. It passes each frame and its end on to its controller.
class BuildingPresenter : public Component, public IShownModel {
 public:
  /// A sprite, or a colour for the usual one.
  using Fill = std::variant<std::string, Color>;

  /// Before its start, at which it asks for its model.
  void Init(BuildingController& controller);
  BuildingController* GetBuildingController() const { return _controller.Get(); }

  // ---- places ----

  /// The footprint along x and z.
  Vector2 GetSize() const { return _size; }
  /// The middle of the footprint: seen from its object, and in the world.
  Vector3 GetCenterPosition() const { return {_size.X / 2, 0, _size.Y / 2}; }
  Vector3 GetPositionBuilding() const { return GetTransform().GetPosition() + GetCenterPosition(); }
  // In the world, and that of the footprint while there is no model.
  Vector3 GetRenderCenterPosition() const;
  Vector3 GetColliderCenterPosition() const;

  // ---- the model ----

  /// An empty object or a placeholder until the model has arrived.
  SceneObject* GetBuildingGO() const { return _buildingGO.Get(); }
  /// Loads the model that the building should have now. The present one stays until then, and if it doesn't
  /// come.
  void ReloadAsset();
  void PlayActivationFXAfterLoad() { _doPlayActivationFx = true; }
  void EnableInteraction(bool enable);
  /// The look of the selected building.
  void TogglePulsingEffect(bool flag);
  // Grey, and back.
  void SetLockHabitatMaterials();
  void SetColourHabitatMaterials() { _grey.Restore(); }
  /// Finds the parts of the model that show how full it is, of which `UpdateFillLevel` then shows one.
  void LinkFillLevels();
  void UpdateFillLevel(Resource::Type type, float fillFactor);

  /// Once, in the middle of the footprint, by its name in "Prefabs/Particles/". It outlasts the view; null
  /// where there is no such effect.
  SceneObject* PlayParticle(const std::string& name) const;

  // ---- effects, by their names in "Prefabs/Fxs/" ----

  /// The same for one of these.
  SceneObject* PlayFx(const std::string& name) const;
  /// One at a time.
  void StartLoopFX(const std::string& name);
  void StopLoopFX() { Engine::Destroy(_loopFX); }
  void ShowFxReady(bool show);
  /// The hammer by a building that the player can afford to upgrade.
  void ShowUpgradeHabitatSign();
  void HideUpgradeHabitatSign();
  /// A building site stands in place of the model. The start is in Unix seconds.
  void StartConstruction(std::int64_t startConstructingTime, int constructDuration, int secondsToFreeSpeedUp);
  void EndConstruction();

  // ---- what hangs over it ----

  /// A tap on the bubble collects. There are none on another player's map.
  void ShowTooltip(const std::string& spriteName, TooltipState tooltipState);
  void ShowTextureTooltip(const std::string& textureUrl, TooltipState tooltipState, bool isHeadquarter);
  void HideTooltip();
  /// Also refuses bubbles for a full purse, until one of another kind has been shown.
  void HideTooltipTilNextStorageUpgrade();
  /// Whether the bubble takes taps.
  void EnableTooltip(bool isEnabled = true);
  void DisableTooltip() { EnableTooltip(false); }
  TooltipPanel* GetTooltipPanel() const { return _tooltipPanel.Get(); }

  void ShowArrowIndicator(bool show, bool bestOption = false);

  /// `initTime` is in Unix seconds.
  void ShowProgressBar(std::int64_t initTime, int delaySeconds, const Fill& fill,
                       Callback<void()> endCountDownCallback = {}, int secondsToFreeSpeedUp = 0);
  /// The fill counts only where there is no bar yet.
  void SetProgressBarValues(std::int64_t initTime, int delaySeconds, const Fill& fill);
  void HideProgressBar();

  Kind GetShownKind() const override { return Kind::Building; }
  std::string GetShownName() const override { return GetObject()->GetName(); }
  SceneObject* GetShownObject() const override { return GetBuildingGO(); }

  void OnStart() override;
  void OnFrame() override;
  void OnDestroy() override;

 private:
  Routine WaitForAssetAndLoadIt();
  void SetBuildingGO(SceneObject* model);
  /// The model itself, also while a building site hides it.
  Ref<SceneObject>& GetRealModel() { return _buildingGOProv ? _buildingGOProv : _buildingGO; }
  void PlayActivationFX(const std::string& assetName);
  SceneObject* PlayInCenter(const SceneObject* original) const;
  /// A copy in the middle of the footprint, of a template that is 8 units wide.
  SceneObject* AddFitted(const SceneObject* original);
  Routine LoadUpgradeSign();

  SceneObject* CreateFollower(const char* name, const Vector3& offset);
  /// Null where it is refused, or shown already.
  TooltipPanel* DoShowTooltip(const std::string& icon, TooltipState state);
  Vector3 GetTooltipOffset() const;

  Ref<BuildingController> _controller;
  Vector2 _size;
  Ref<SceneObject> _buildingGO;
  Ref<SceneObject> _buildingGOProv;
  Ref<SceneObject> _placeholder;
  bool _doPlayActivationFx = false;
  MaterialSwap _pulse;
  MaterialSwap _grey;
  std::vector<Ref<SceneObject>> _fillLevels;

  Ref<SceneObject> _loopFX;
  Ref<SceneObject> _fxReady;
  Ref<SceneObject> _upgradeSign;
  bool _wantsUpgradeSign = false;

  Ref<TooltipPanel> _tooltipPanel;
  std::string _tooltipSpriteName;
  bool _tooltipFullCity = false;
  bool _refusesFullTooltips = false;
  Ref<SceneObject> _goArrowIndicator;
  Ref<UI::BuildingProgressBar> _progressBar;
};

}  // namespace KT::BuildMap::TileMap
