#pragma once

#include "game/battle/ai/LaneThreats.h"
#include "game/battle/driver/BattleCards.h"

namespace KT::Model::Game::ZIZCombat {
struct ZIZCombatAIModel;
}

namespace KT {

/// Which dragon the computer plays. It collects candidates by their roles, rates them against the player's
/// dragons in a lane, and now and then picks a poor one on purpose.
///
/// What one pass of the tree collects stays until the next pass begins.
class AIDragonChoice {
 public:
  using Lane = ::Game::ZIZ::AI::AIThreadInLaneData;
  using Dragon = ::Game::ZIZ::AI::BattleDragonController;
  using Role = Model::Game::Dragons::DragonTypes::Role;
  using Tuning = Model::Game::ZIZCombat::ZIZCombatAIModel;
  enum class State : int { Attack, Defend };

  /// The roles that a combat global names; names of no role are left out.
  static std::vector<Role> ParseRoles(std::string_view key);

  /// The mirror card is among the dragons while it copies one.
  void BeginPass(UnitCards dragonsInHand, const Tuning& tuning);

  /// Adds candidates, and tells whether there are any.
  bool DoIHaveDragonsWithRoles(const std::vector<Role>& roles, State state, const Lane& lane);
  /// Chooses among all dragons of the role, if a group is coming and one of them is good enough.
  bool CheckRolesDragons(const Lane& lane, Role role);
  /// Chooses among the candidates.
  bool CheckRolesForRegularDragons(const Lane& lane);
  void SelectThisOpener() { ChooseAnyOf(_possibleDragons); }
  /// False where the hand has no dragon and the computer has noticed.
  bool SelectAnyDragon();
  /// Looks for a partner to the chosen dragon.
  bool DoIHaveCombo();
  /// The first of these that is great, else good, else passable against a dragon of the lane; or null.
  static UnitCard GetDragonInHandToSpawn(const UnitCards& possibleDragonsInHand, const Lane& lane);

  // Each is null until one is chosen.
  const UnitCard& GetBestDragonToSpawn() const { return _bestDragonToSpawn; }
  const UnitCard& GetComboDragonToSpawn() const { return _comboDragonToSpawn; }
  /// The player's dragon that was answered last, in this pass or an earlier one.
  const Dragon* GetBestDragonToDefend() const { return _bestDragonToDefend; }

  /// Writes the candidates and the choice to the log.
  void DebugDecision() const;

 private:
  struct AIRateDragons {
    UnitCard Card;
    int Rate = 0;
    /// The first of the player's dragons against which it does best; null in an empty lane.
    const Dragon* BestTarget = nullptr;
  };

  UnitCards GetDragonsWithRole(Role role) const;
  /// The best of this pass so far, or null.
  const AIRateDragons* Rate(const UnitCards& candidates, const Lane& lane);
  void Choose(const AIRateDragons& rating);
  /// Whether it has played poorly.
  bool ChooseAnyOf(const UnitCards& cards);
  bool PlaysPoorly() const;
  UnitCard GetPoorDragon() const;

  const Tuning* _tuning = nullptr;
  UnitCards _dragonsInHand;
  UnitCards _possibleDragons;
  std::vector<AIRateDragons> _dragonsRating;
  UnitCard _bestDragonToSpawn;
  UnitCard _comboDragonToSpawn;
  const Dragon* _bestDragonToDefend = nullptr;
};

}  // namespace KT
