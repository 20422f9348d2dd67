#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/assets/DownloadableGameEntity.h"
#include "game/map/buildings/BuildingState.h"
#include "game/player/city/CityServices.h"
#include "game/ui/views/BackAction.h"

namespace KT::Common::UI::Popups::Controllers {
class PopupViewController;
}
namespace KT::Common::Services {
enum class GameFunctionalityType : int;
}

namespace KT::BuildMap::TileMap {

class DragonsPatrolController;

/// Runs one building of the city on the map: its view, its selection and buttons, the dragons that live in
/// it, and its upgrade. All of that changes the player's state in memory only; the next save takes it along.
///
/// The building manager owns it. An upgrade replaces it by a new one, so whoever waits keeps the id of the
/// instance and asks the manager again.
class BuildingController : public Watched,
                           public Model::User::IMapBuilding,
                           public ResourceManagement::IDownloadableGameEntity {
 public:
  using Dragons = std::vector<Ref<CreatureController>>;

  struct State {
    static constexpr std::int16_t BASE_IDLE = 0, UPGRADING = 1;
  };
  struct Transition {
    static constexpr std::int16_t ON_START_UPGRADE = 0;
  };

  /// Of the class for the building's type, with its view below `parent`.
  static std::shared_ptr<BuildingController> CreateFromBuildingInstance(
      std::shared_ptr<BuildingInstance> buildingInstance, SceneObject& parent, UserData& userData);
  static std::string GetBuyActionNameByBuildingModel(const BuildingModel& buildingModel);

  /// One frame, while its view is active.
  void Update();
  /// Ends its work and leaves its model standing. Further calls do nothing.
  void TearDown();

  // ---- what it is ----

  BuildingInstance& GetBuildingInstance() const override { return *_buildingInstance; }
  int GetId() const;
  /// Of its present level.
  const BuildingModel& GetModel() const;
  /// As the player reads it: with the level, where there is more than one.
  std::string GetBuildingName() const;
  bool IsRebuilt() const;
  /// The whole pieces of what it produces that wait in it.
  int GetResourceAmount() const;
  const BuildingControllerStateMachine& GetStateMachine() const { return _stateMachine; }

  // ---- its view; both are null after the tear-down ----

  BuildingPresenter* GetBuildingPresenter() const { return _presenter.Get(); }
  Quarrow::TileMap::Building* GetBuildingComponent() const { return _buildingComponent.Get(); }
  /// The one that shows it rebuilt.
  std::vector<std::string> GetBundleNames() const override;
  /// Chooses its model anew, for a card that has just been discovered.
  virtual void SwapHabitat() {}
  /// Called by the view: its model is there, or won't come.
  void OnAssetResult(bool hasModel);

  // ---- selection ----

  bool IsSelected() const { return _isSelected; }
  void Select();
  // These let the camera glide to it.
  void SelectAndPanZoom(Callback<void()> endTransitionCamera = {});
  void UnselectAndPanZoom(Callback<void()> endTransitionCamera = {});
  /// Whether fingers reach it.
  bool IsInteractionEnabled() const { return _isInteractionEnabled; }
  void SetIsInteractionEnabled(bool isEnabled);
  /// Whether an arrow points at it.
  bool IsPlaceEnabled() const { return _isPlaceEnabled; }
  void SetIsPlaceEnabled(bool isEnabled);

  // ---- buttons and popups ----

  ButtonDataList GetButtons();
  /// If it is selected.
  void ReloadButtons();
  virtual void OnInfoButtonPressed();
  virtual void OnUpgradeButtonPressed(const std::string& origin);
  /// Returns what didn't fit into the player's purse.
  virtual int Collect();

  // ---- dragons ----

  const Dragons& GetDragons() const { return _dragons; }
  /// The further figures of a dragon that comes as a group.
  const Dragons& GetDragonsDuplicated() const { return _dragonsDuplicated; }
  bool HasNoDragons() const { return _dragons.empty(); }
  void AddDragon(CreatureController& dragon);
  void RemoveDragon(CreatureController& dragon);
  /// All figures leave, for the controller that replaces this one: `{GetDragons(), GetDragonsDuplicated()}`.
  std::array<Dragons, 2> ReleaseDragons();
  void TakeDragons(const std::array<Dragons, 2>& released);
  void AddDragonToPatrolRoute(CreatureController& dragon);
  void RemoveDragonFromPatrolRoute(CreatureController& dragon);

  // ---- upgrades. `origin` tells analytics where one was asked for. ----

  /// Starts the upgrade once the player has the gold and a worker, and offers what is missing. The hammers
  /// are the popup's to count.
  void OnConfirmUpgradeButtonPressed(const std::string& origin);
  /// Pays and starts it, without asking.
  virtual void Upgrade(const std::string& origin);
  /// Ends the running upgrade for gems, and offers those that are missing.
  void SpeedUp();
  /// Ends it for nothing: the caller has paid.
  void FinishConstructOrUpgrade() override;
  /// The next level at once, for gems.
  void OnConfirmUpgradeGemsButtonPressed();
  void DirectUpgradeBuilding(int gemCost);
  void ApplyRewardSpeedUpBuildingTime(int seconds);

  // ---- tutorials; the data may be null ----

  virtual bool MatchesWithData(const AttrDic* /*data*/) const { return true; }
  virtual void ApplyData(const AttrDic* /*data*/) {}
  /// Nothing sets it, but a tutorial's step may ask.
  bool IsTouched() const { return false; }

 protected:
  // The steps of the making, in their order.
  virtual BuildingPresenter* CreateBuildingPresenter(SceneObject& container);
  /// Again whenever a model has arrived.
  virtual void InitInternalData();
  virtual void InitStateMachine();
  /// The listeners take `_listening` as their guard.
  virtual void RegisterEventHandlers();

  virtual bool HasDragonPatrols() const { return false; }
  virtual void OnDragonAdded(CreatureController& /*dragon*/) {}
  virtual void OnDragonRemoved(CreatureController& /*dragon*/) {}
  virtual void OnBuildingSelected(const Quarrow::TileMap::BuildingSelectedEvent& e);

  virtual bool CanAddButtons() const { return !IsVisiting(); }
  virtual ButtonDataList GetBaseButtons();
  /// The bar under its name while it isn't being upgraded, if it has one.
  virtual std::optional<BuildingProgress> GetResourceBarInfo() const { return {}; }
  virtual std::string GetTitle() const { return GetBuildingName(); }
  std::shared_ptr<ButtonData> MakeInfoButton();
  /// The map takes no touches while it is open.
  void ShowPopup(const std::shared_ptr<KT::Common::UI::Popups::Controllers::PopupViewController>& popup);

  /// Adds the upgrading state, and begins with that or the given one.
  void StartStateMachine(std::int16_t idleState);
  /// A call for whichever controller the building has by then.
  Callback<void()> Later(std::function<void(BuildingController&)> call) const;
  /// For the next level; false at the last.
  bool CanPayHammers() const;
  void RaiseCollected(int amount) const;
  void RaiseSelectedInGame() const;

  std::shared_ptr<BuildingInstance> _buildingInstance;
  UserData* _userData = nullptr;
  BuildingControllerStateMachine _stateMachine;
  /// From the making to the tear-down.
  std::unique_ptr<Watched> _listening = std::make_unique<Watched>();

 private:
  void Init(std::shared_ptr<BuildingInstance> buildingInstance, SceneObject& parent, UserData& userData);
  bool IsClickable() const;
  void ShowButtons();
  std::shared_ptr<ButtonData> MakeUpgradeButton();
  /// The action, or a notice where a tutorial has switched the feature off.
  static Callback<void()> IfEnabled(KT::Common::Services::GameFunctionalityType feature,
                                    Callback<void()> action);
  void AddFigure(Dragons& list, CreatureController& dragon);

  bool CanStartUpgrade() const;
  void SpeedUpCurrentUpgrade();
  void EndWork();
  /// Gives way to the controller of the next level, and returns that.
  BuildingController& Replace(int xpParticles);
  void GiveExperience(int exp, const char* category) const;

  Ref<BuildingPresenter> _presenter;
  Ref<Quarrow::TileMap::Building> _buildingComponent;
  Ref<DragonsPatrolController> _patrols;
  Dragons _dragons;
  Dragons _dragonsDuplicated;
  Ref<KT::Common::UI::Popups::Controllers::PopupViewController> _popup;
  /// While it is selected.
  BackAction _backAction;
  bool _isSelected = false;
  bool _isInteractionEnabled = true;
  bool _isPlaceEnabled = false;
};

}  // namespace KT::BuildMap::TileMap
