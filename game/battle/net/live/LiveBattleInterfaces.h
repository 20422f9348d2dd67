#pragma once

#include <memory>
#include <string>

#include "engine/core/Callback.h"
#include "game/battle/sim/Forward.h"

/// What a live battle's network asks of the scene and the screens. Each is a `KT::Service` for as long as its
/// owner provides it, and a battle does without those that are absent. The map's context comes from the
/// `ISimulatorHost` that is provided.
namespace Game::Network::Controllers {

/// The battle's scene, while it is loaded.
class IBattleScene {
 public:
  virtual ~IBattleScene() = default;
  /// That of the battle which it shows, against a player or against the computer.
  virtual DeterministicBattle::Controller::MapController* GetMap() = 0;
  virtual void PauseGame() = 0;
  /// Takes back the card that the player is dragging.
  virtual void CancelUnitsDeployment() = 0;
  /// Adds to that side's `CurrentDeploymentCost` and, where the mana is pending, to its `PendingManaSpent`.
  virtual void ChargeDeployment(int teamIdx, int cost, bool isPending) = 0;
};

/// What the player sees of the connection.
class IConnectionScreens {
 public:
  /// The texts are in the player's language.
  struct ErrorPopup {
    std::string Title;
    std::string Description;
    std::string ButtonText;
    Engine::Callback<void()> OnButton;
    /// What the button does in place of that, if there is a screen to go on with.
    Engine::Callback<void()> WayOn;
    bool IsReconnectingFromLogin = false;
    /// The popup goes on the layer "LoadingHUD", so that a loading screen doesn't cover it.
    bool IsAboveLoadingScreen = false;
  };

  virtual ~IConnectionScreens() = default;
  /// Initialises the interface's root, and gives it a connection indicator unless it has one.
  virtual void PrepareForBattle() = 0;
  /// Replaces the connection indicator with one in the battle's scene.
  virtual void RenewIndicator() = 0;
  // These three do nothing, or give false, without an indicator.
  virtual bool IsIndicatorShown() const = 0;
  virtual void ShowConnectedIcon() = 0;
  virtual void ShowNotConnectedIcon(bool showErrorMessageIfTimesOut) = 0;
  virtual void ShowError(const ErrorPopup& popup) = 0;
  /// From a battle that never began.
  virtual void ReturnToLeagues() = 0;
  virtual void SetLoadingProgress(const std::string& text, float progress) = 0;
};

}  // namespace Game::Network::Controllers
