#pragma once

#include "game/battle/ai/AIDragonChoice.h"
#include "game/battle/driver/BattleTeamController.h"
#include "game/battle/driver/EnemyDrops.h"

namespace Engine {
class BehaviourTree;
}
namespace Game::ZIZ::AI {
class DebugLanesThreadController;
}

namespace KT {

/// The opposing side, and in a battle against the computer its mind.
///
/// A behaviour tree (`assets/battle/opponent.json`) decides what is asked when; this class answers the tree's
/// questions and carries out its actions. A question may leave a choice behind, which the next action uses.
/// All chances come from the game's own generator: the battle learns of them only as commands.
class AIBattleTeamController final : public BattleTeamController, private ::Game::ZIZ::AI::ILaneDefender {
 public:
  /// After the player's side, before the views.
  static constexpr int kFrameOrder = -10;

  AIBattleTeamController() { _teamType = ETeamType::ENEMY; }

  void Init(BattleController& battleController) override;
  /// Without those that are on their way.
  UnitCards GetCardsInHand() override;
  void Update(float delta) override;

  /// Whether the computer plays this side by itself.
  bool IsActiveAI() const { return _activeAI; }
  void SetActiveAI(bool isActive) { _activeAI = isActive; }
  /// It starts to think after its usual delay, unless it does already.
  void ActivateAI();
  /// While set, `Update` ticks the tree, so that it keeps up with a battle that is wound forward.
  void SetRecoveringFromPause(bool isRecovering);

  /// The ids of the cards that were sent and aren't applied yet.
  std::vector<int> DeployingCards;
  /// The card was played: a mirror card in the hand copies it from now on.
  void UpdatePlayerMirrorDeck(const UnitBaseModel& played);

 private:
  using LaneData = ::Game::ZIZ::AI::AIThreadInLaneData;
  using Roles = std::vector<AIDragonChoice::Role>;

  void OnFrame() override;
  bool IsPlaying() const;
  void InitializeAIBehavior();
  void UpdateInitializeAIBehaviour(float delta);
  void SetActiveDebugLanesThreadfNeeded();
  const LaneData& GetChosenLane() const { return _threats.GetBetterLaneByThreadPrio(); }

  // ---- what the tree calls ----

  void UpdateAIState();

  bool IsThereLosingLaneWithNoDefense() { return IsPlaying() && _threats.IsThereLosingLaneWitNoDefense(); }
  bool IsThreatWorthDefending();
  bool IsThereAnyLaneToDefend() { return IsPlaying() && _threats.IsThereAnyLaneToDefend(); }
  bool IsMultiThreadAttacking();

  bool CanIBuildDefense();
  void BuildAIDefense();

  // AIBattleTeamControllerDragons.cpp
  bool IsThereAProperRoleEmptyLane() override;
  bool IsThereAProperRoleNormalLane();
  bool IsThereAProperDragon();
  bool CanDefendOrSave();
  bool WouldStandInTheWay();
  bool DoIHaveAnOpener();
  void SelectThisOpener() { _dragons.SelectThisOpener(); }
  bool DoIHaveFullMana();
  bool DoIHaveCombo() { return _dragons.DoIHaveCombo(); }
  void SpawnOnProperPlaceToDefendLosingLaneNoDefense();
  void SpawnOnProperPlaceToDefendLane();
  void SpawnSingleOpenerOnProperPlaceToAttack();
  void SpawnComboWithOpenerOnProperPlaceToAttack();

  // AIBattleTeamControllerSpells.cpp: all but the one at the castle only prepare their spell.
  bool DoIHaveSpellToDefend() { return CanIUseDamage() || CanIUseStone() || CanIUseRejuvenation(); }
  bool DoIHaveSpellToAttack() { return CanIUseSproutEggToAttack() || CanIUseRage(); }
  bool CanIUseSproutEggToAttack();
  bool CanIUseDamageOnCastle();
  bool CanSpawnSproutEgg();
  /// Otherwise those at whom a spell is aimed would walk on, or die of the last one, before its turn.
  bool IsHandFree() const;
  void SpawnSpell();

  // ---- what those rest on ----

  bool HaveProperDragonToCounter(const LaneData& lane) override {
    return _dragons.CheckRolesForRegularDragons(lane);
  }
  bool CanDeployDefense(const LaneData& lane) override;
  /// The id, from 1, of one of the emptiest lanes; nothing where obstacles bar them all.
  std::optional<int> GetBestLaneForAI(bool isEggSprouts) const;
  /// Nothing without a chosen dragon or a lane.
  std::optional<AIUnitToSpawn> PlanAttack() const;
  float GetPositionColumnMeleeAndRanged(const LaneData& lane) const;
  /// Does nothing without the mana.
  void SpawnUnit(const AIUnitToSpawn& unit);

  /// The first spell in the hand whose behaviour has this word in its name, or null.
  UnitCard FindSpell(std::string_view behavior) const;
  bool CanIUseDamage();
  bool CanIUseRage();
  bool CanIUseStone();
  bool CanIUseRejuvenation();
  /// Plays the spell that reaches the most dragons, so that no hand of spells holds the computer up.
  void SpawnAnySpell();
  void PrepareSpell(const UnitCard& spell, const Fix64Vector& target);
  /// At the cells around a point of the board, as a player's finger would place it.
  void PrepareSpellInLane(const UnitCard& spell, const Fix64Vector& point, int laneId);

  // From the scene.
  Ref<Engine::BehaviourTree> _behaviourTree;
  bool _activeAI = false;
  bool _showDebugLanesThread = false;

  /// Null until the computer starts, and where the configuration has no row for the player's trophies.
  const AIDragonChoice::Tuning* _aiModel = nullptr;
  Roles _emptyLaneDefenseRoles;
  Roles _fightDefenseRoles;
  Roles _attackRoles;
  std::vector<std::unique_ptr<::Game::ZIZ::AI::LaneAIWatcher>> _lanesAIData;
  ::Game::ZIZ::AI::AIThreadInLanesController _threats{4, *this};
  Ref<::Game::ZIZ::AI::DebugLanesThreadController> _debugLanesThreadController;
  AIDragonChoice _dragons;
  UnitCards _possibleSpells;
  std::optional<AIUnitToSpawn> _preparedSpell;
  /// What the mirror card is played as, or null.
  UnitCard _mirrorInstance;

  // In seconds.
  float _currentTimeToStart = 0;
  std::optional<float> _untilTreeStarts;
  float _sinceManualTick = 0;
  bool _hasBegun = false;
  bool _isGamePaused = false;
  bool _isRecoveringFromPause = false;

  BOOST_DESCRIBE_CLASS(AIBattleTeamController, (BattleTeamController), (), (),
                       (_behaviourTree, _activeAI, _showDebugLanesThread, UpdateAIState,
                        IsThereLosingLaneWithNoDefense, IsThreatWorthDefending, IsThereAnyLaneToDefend,
                        IsMultiThreadAttacking, CanIBuildDefense, BuildAIDefense, IsThereAProperRoleEmptyLane,
                        IsThereAProperRoleNormalLane, IsThereAProperDragon, CanDefendOrSave,
                        WouldStandInTheWay, DoIHaveAnOpener, SelectThisOpener, DoIHaveFullMana, DoIHaveCombo,
                        SpawnOnProperPlaceToDefendLosingLaneNoDefense, SpawnOnProperPlaceToDefendLane,
                        SpawnSingleOpenerOnProperPlaceToAttack, SpawnComboWithOpenerOnProperPlaceToAttack,
                        DoIHaveSpellToDefend, DoIHaveSpellToAttack, CanIUseSproutEggToAttack,
                        CanIUseDamageOnCastle, CanSpawnSproutEgg, IsHandFree, SpawnSpell))
};

}  // namespace KT
