#pragma once

#include "engine/scene/SceneObject.h"
#include "game/battle/driver/Forward.h"
#include "game/battle/driver/IBattleHUD.h"
#include "game/utils/EngineNames.h"

namespace Game::Network::Events {
struct ActivateDefenseReceivedEvent;
}

namespace Game::ZIZ {

/// The platform on which a tower will stand. It is lit while one may be put there.
class ZIZDefenseSlotView final : public Engine::Component {
 public:
  bool IsActivated() const { return _isActivated; }
  void Activate() { SetIsActivated(true, "DefensePlatform_AnimIn"); }
  void Deactivate() { SetIsActivated(false, "DefensePlatform_AnimOut"); }
  void HideParticles();

 private:
  void OnWake() override { HideParticles(); }
  void SetIsActivated(bool isActivated, std::string_view clip);

  Engine::OptionalRef<Engine::SceneObject> _particles;
  bool _isActivated = false;

  BOOST_DESCRIBE_CLASS(ZIZDefenseSlotView, (), (), (), (_particles))
};

}  // namespace Game::ZIZ

namespace KT {

/// Puts both sides' towers into play. A side may have one at the start and one more for each banner that it
/// loses; it pays for each with mana.
class DefenseActivation final : public Component {
 public:
  void Init(BattleController& battle);

  /// Lights the free platforms of a side that may have another tower, and for the player's side offers those
  /// that are left. `destroyCastle` says that a banner has just been lost, and `showDefensesPanel` announces
  /// the offer.
  void ShowActivateDefenses(ETeamType teamType, bool destroyCastle, bool showDefensesPanel) const;
  /// Says how many towers are allowed when a finger lands on a free platform while there can be no more.
  void TouchPlatforms(const Engine::Ray& finger) const;
  /// The player has pressed a slot's button. Throws for a tower that the player hasn't brought.
  void ActivatePlayerDefense(const std::string& id, int slot);
  /// Takes back a press that the battle hasn't answered.
  void CancelPlayerDefense();

  /// Whether the computer can put a tower up now. It picks one by chance.
  bool NeedToActivateDefenses();
  /// The delay is in seconds of game time.
  void ActivateNextAIDefenseDelayed(float delay);

 private:
  using Platforms = std::vector<Ref<::Game::ZIZ::ZIZDefenseSlotView>>;

  void OnWake() override { _defensesAreaPreview->SetIsActive(false); }
  DefenseSlots ListOffers() const;
  void ShowReach(const Model::User::BattleTowerModel& tower) const;
  Routine RaiseDefenseDeployedDelayed();
  /// The host doesn't tell whom it turns down.
  Routine AwaitAnswer();
  Routine DefenseDelayedCoroutine(float delay);
  void ActivateNextAIDefense();
  void InstantiateNetworkDefense(const ::Game::Network::Events::ActivateDefenseReceivedEvent& e);

  // In the order of the slots.
  Platforms _playerDefenseSpots;
  Platforms _opponentDefenseSpots;
  /// One tile long at a scale of 1.
  Ref<SceneObject> _defensesAreaPreview;

  BattleController* _battle = nullptr;
  // What is on its way to the simulation: the slot of the player's tower, and whether the computer has one.
  std::optional<int> _awaitedSlot;
  bool _isAIWaiting = false;
  /// Among the towers that the computer has brought.
  int _availableAIDefenseSlot = 0;

  BOOST_DESCRIBE_CLASS(DefenseActivation, (), (), (),
                       (_playerDefenseSpots, _opponentDefenseSpots, _defensesAreaPreview))
};

}  // namespace KT
