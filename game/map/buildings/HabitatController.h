#pragma once

#include "game/map/buildings/BuildingController.h"
#include "game/map/buildings/BuildingPresenter.h"

namespace KT::Model::User {
struct UnitInstanceLevelUpEventArgs;
}
namespace KT::Common::Events {
struct ResourceUpdateEvent;
}

namespace KT::BuildMap::TileMap {

/// The home of one kind of dragon. It fills with gold, also while the game is closed: the amount is worked
/// out from the time at which it was last emptied.
class HabitatController final : public BuildingController {
 public:
  struct HabitatState {
    /// It is full.
    static constexpr std::int16_t IDLE = 10;
    static constexpr std::int16_t PRODUCING = 11;
  };
  struct HabitatTransition {
    static constexpr std::int16_t ON_START_PRODUCTION = 10, ON_END_PRODUCTION = 11;
  };

  float GetTotalProductionRatePerHour() const;
  /// Gold in a second.
  float GetTotalProductionRate() const { return GetTotalProductionRatePerHour() / 3600; }
  /// Whether the player has seen the league of its dragon.
  bool IsLeagueUnlocked() const;

  /// Takes the whole pieces of gold. What doesn't fit into the purse stays, and is returned.
  int Collect() override;
  /// Shows the bubble, and lets the next tap collect however little there is.
  void ForceTooltip();
  /// Opens the card of a dragon, by its place among those that live here.
  void OnFeedButtonPressed(int index);
  void OnSpeedUpButtonPressed() {
    _stateMachine.ChangeToStateWithTransition(HabitatTransition::ON_END_PRODUCTION);
  }

  // The sign for an upgrade goes by the player's hammers; the second lets it go by the dragon's cards
  // instead.
  void CalculateHabitatReadyToEvolve();
  void CalculateDragonReadyToEvolve();
  void ShowDragons() const;
  void HideDragons() const;

  void SwapHabitat() override { GetBuildingPresenter()->ReloadAsset(); }
  void OnUpgradeButtonPressed(const std::string& origin) override;
  void Upgrade(const std::string& origin) override;
  bool MatchesWithData(const AttrDic* data) const override;
  void ApplyData(const AttrDic* data) override;

 private:
  class StateIdle;
  class StateProducing;

  BuildingPresenter* CreateBuildingPresenter(SceneObject& container) override;
  void InitStateMachine() override;
  void RegisterEventHandlers() override;
  bool HasDragonPatrols() const override { return true; }
  void OnDragonAdded(CreatureController& dragon) override;
  void OnDragonRemoved(CreatureController& dragon) override;
  void OnDragonLevelUp(Model::User::UnitBaseInstance&, const Model::User::UnitInstanceLevelUpEventArgs&) {
    ReloadButtons();
  }
  void OnBuildingSelected(const Quarrow::TileMap::BuildingSelectedEvent& e) override;
  bool CanAddButtons() const override { return true; }
  ButtonDataList GetBaseButtons() override;
  std::optional<BuildingProgress> GetResourceBarInfo() const override;
  std::string GetTitle() const override;

  void UpdateCurrentGold();
  bool IsFull() const;
  /// It holds enough for a bubble, and for a tap to collect.
  bool OffersGold() const;
  void UpdateTooltip();
  void ShowGoldTooltip(bool isCityFull);
  void SetIsReadyToUpgrade(bool isReady);
  std::shared_ptr<ButtonData> MakeCollectButton();
  void OnBuildingTouched(const Quarrow::TileMap::BuildingTouchEvent& e);
  void OnResourceUpdate(const KT::Common::Events::ResourceUpdateEvent& e);

  /// The share of its capacity from which it offers its gold.
  float _collectFactor = 1;
  bool _forcedCollectTooltip = false;
};

/// The view of a habitat, which can also show a dragon at its feeding place.
class HabitatPresenter final : public BuildingPresenter {
 public:
  /// A fountain of coins.
  void CollectEffect() const;
  /// Fades it in at the object "FeedSpot", or else at the corner.
  void SetupDragonFeed(CreatureController* creature);
  /// Fades it out, and destroys it.
  void LeaveDragonFeed();

 private:
  Ref<SceneObject> _fedDragon;
};

}  // namespace KT::BuildMap::TileMap
