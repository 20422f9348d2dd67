#pragma once

#include <optional>
#include <span>
#include <string>

#include "engine/core/Event.h"
#include "game/battle/sim/BattleContext.h"
#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/sim/BattleLaneController.h"
#include "game/battle/sim/BattleLog.h"
#include "game/battle/sim/DeterministicRandomController.h"
#include "game/battle/sim/IDeterministicBattleViewCreator.h"
#include "game/battle/sim/TeamController.h"
#include "game/model/battle/Actions.h"

namespace Game::DeterministicBattle::Controller {

/// One simulated battle: four lanes, two sides, the projectiles in flight, the clock, the end and the random
/// generator. The same seed, set-up and commands give the same battle on every machine.
///
/// The map owns everything that ever took part in its battle. Commands aren't checked against the rules, but
/// a team, lane or slot that doesn't exist throws.
class MapController {
 public:
  // What the map simulates.
  static constexpr int kNone = 0;
  static constexpr int kSimulateHand = 1;
  static constexpr int kSimulateMana = 16;
  static constexpr int kSimulateDefenses = 256;
  static constexpr int kDeployCards = 4096;
  static constexpr int KAll = kSimulateHand + kSimulateMana + kSimulateDefenses + kDeployCards;
  static constexpr int kNumLanes = DeterministicBattleUtils::kNumRows;
  /// In so many last milliseconds of normal time both sides get mana faster, and a point at once.
  static constexpr int kDoubleManaTime = 60'000;

  /// The durations are those of normal time and of sudden death. `onEnd` is the first to hear of the end.
  MapController(const BattleContext& context, int battleDuration, int overtime, int simulationFlags,
                Engine::Callback<void()> onEnd);
  /// Lasts for as long as the configuration says.
  MapController(const BattleContext& context, int simulationFlags, Engine::Callback<void()> onEnd);
  MapController(const MapController&) = delete;
  MapController& operator=(const MapController&) = delete;
  ~MapController();

  /// Raised once, when the battle is over, and cleared then.
  Engine::Event<> OnEndCallback;

  /// Before the hands are dealt.
  void SeedRandom(std::string_view seed);
  /// One step: lanes, sides, projectiles, and whether the battle is over.
  void Update(int deltaMillis);
  void FinishBattle() { OnEnd(); }

  // Commands.
  void DeployCard(const Info::DroppedCard& card);
  void DeploySpellCard(const Info::DroppedSpellCard& card);
  /// Works after the end too.
  void ActivateDefense(int teamIdx, int slotIdx);
  void SetDefenses(std::vector<Info::Defense> defenses, int playerIdx);
  void SetDeck(const std::vector<Info::Card>& deck, int playerIdx);

  // Units that behaviours and towers bring, free of charge.
  void SpawnDragonFromBehaviour(int id, int laneId, int column, int teamId, int level, bool forceMultilane);
  /// Returns where the last one stands; zero when there is none. An amount below 1 is the card's own.
  Fix64Vector SpawnDragonFromBehaviour(int id, int laneId, int column, Fix64 offsetX, int teamId, int level,
                                       bool forceMultilane, int forceAmount);
  /// Ignored once the battle is over.
  void AddProjectile(ProjectileController* projectile);

  /// Makes an entity or a model of this battle. Its constructor gets the map first.
  template <class T, class... Arguments>
  T* Make(Arguments&&... arguments) {
    return _storage.Make<T>(*this, std::forward<Arguments>(arguments)...);
  }
  /// Makes a projectile and lets it fly.
  template <class T, class... Arguments>
  T* Launch(Arguments&&... arguments) {
    T* projectile = Make<T>(std::forward<Arguments>(arguments)...);
    AddProjectile(projectile);
    return projectile;
  }
  /// Deals a hit that lands in the next step.
  void Strike(BattleEntityController* sender, BattleEntityController* target, const HitInfo& hit);
  /// Tells the views of a new object, as what its pointer says it is.
  template <class T>
  void Announce(T* object) {
    if (_context.ViewCreator) _context.ViewCreator->Created(object);
  }

  BattleStorage& GetStorage() { return _storage; }
  const BattleContext& GetContext() const { return _context; }
  const KT::Model::Game::GameData& GetGameData() const { return *_context.GameData; }
  BattleLog& GetGameEvents() { return _gameEvents; }
  DeterministicRandomController& GetRandomController();
  int DrawInstanceID() { return (*_context.LastInstanceID)++; }

  using Lanes = BattleList<BattleLaneController*>;
  const Lanes& GetLanes() const { return _lanes; }
  /// The lane alone or with its neighbours, from the lowest up.
  std::span<BattleLaneController* const> GetLanesAround(const BattleLaneController& lane,
                                                        bool adjacentLanes) const;
  /// The left player's side, then the right player's.
  const BattleList<TeamController*>& GetTeams() const { return _teams; }
  TeamController* GetTeam(const TeamModel& model) const {
    return _teams[static_cast<std::size_t>(model.GetIdx())];
  }
  TeamController* GetEnemyOf(const TeamModel& model) const {
    return _teams[static_cast<std::size_t>(1 - model.GetIdx())];
  }
  const BattleList<ProjectileController*>& GetProjectiles() const { return _projectiles; }
  BattleDragonController* GetDragonFromMap(int instanceId) const;
  /// A stone of that lane, of either side, within range of the dragon and not behind it.
  bool IsThereAnyStoneInFrontOfMe(const BattleDragonController& dragon, BattleLaneController& lane,
                                  int range) const;
  int GetLaneIDFromPositionY(Fix64 posY) const;
  /// Where an effect acts: at the centre of its tile if the configuration asks for it.
  Fix64Vector GetParticlePosition(const Fix64Vector& position) const;

  bool IsBattleEnded() const { return !_battleInProgress; }
  int GetBattleDuration() const { return _battleDuration; }
  int GetOvertime() const { return _overtime; }

  /// Time steps are summed up while the battle is in progress.
  int GetElapsedTime() const { return _elapsedTime; }
  void SetElapsedTime(int value) { _elapsedTime = value; }
  /// The clock never ends the battle.
  bool IsEndlessTime() const { return _isEndlessTime; }
  void SetIsEndlessTime(bool value) { _isEndlessTime = value; }

  bool IsSimulatingHand() const { return (_simulationFlags & kSimulateHand) != 0; }
  bool IsSimulatingMana() const { return (_simulationFlags & kSimulateMana) != 0; }
  bool IsSimulatingDefenses() const { return (_simulationFlags & kSimulateDefenses) != 0; }
  bool IsDeployingCards() const { return (_simulationFlags & kDeployCards) != 0; }

  /// Equal for two runs of one battle. No rule depends on it.
  std::int32_t GetHashCode() const;
  /// The state as text, with the game events since the last time.
  std::string ToString();

 protected:
  int _elapsedTime = 0;
  bool _isEndlessTime = false;

 private:
  void OnEnd();
  void UpdateProjectiles(int deltaMillis);
  /// In the step in which the time of double mana begins, so that a player who returns, the opponent and the
  /// match's host all count alike.
  void GrantDoubleManaPoint();
  /// Whether units were created or not.
  template <class Card>
  void Pay(const Card& card);
  bool IsTimeOver() const;
  BattleDragonController* CreateDragon(BattleDragonModel* model, int teamId);
  BattleLaneController* GetDeployLane(const BattleDragonModel& model, int laneId) const;

  // First: everything else lies in it.
  BattleStorage _storage;
  BattleContext _context;
  int _ownInstanceID = 0;
  Lanes _lanes;
  std::optional<DeterministicRandomController> _randomController;
  BattleList<TeamController*> _teams;
  int _battleDuration;
  int _overtime;
  bool _battleInProgress = true;
  BattleList<ProjectileController*> _projectiles;
  /// Of the step under way, in the same order.
  BattleList<ProjectileController*> _deadProjectiles;
  BattleList<MeleeProjectileController*> _spentStrikes;
  int _simulationFlags;
  bool _isTileBasedEffect;
  BattleLog _gameEvents;
};

}  // namespace Game::DeterministicBattle::Controller
