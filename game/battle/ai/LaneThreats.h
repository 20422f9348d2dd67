#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <vector>

#include "engine/core/Watched.h"
#include "game/battle/sim/Forward.h"

namespace KT::Model::Game::Dragons {
struct DragonModel;
}

/// How the computer reads the lanes. It only looks at the simulation, and is no part of it: it goes by the
/// wall clock and computes in floating point, where ratios may be infinite or undefined on purpose.
namespace Game::ZIZ::AI {

using DeterministicBattle::Controller::BattleDragonController;
using DeterministicBattle::Controller::BattleLaneController;
using DeterministicBattle::Controller::StoneController;
using KT::Fix64;

struct DragonReceivedDamageEvent;

/// Who is the stronger in a lane, as the computer sees it.
enum class LaneFeedback : int { Winning, Losing, Neutral };
/// How the last seconds have gone for the computer.
enum class LaneBetterFeedback : int { Crushing, GettingBetter, Neutral, GettingWorse, BeingCrushed };
BOOST_DESCRIBE_ENUM(LaneBetterFeedback, Crushing, GettingBetter, Neutral, GettingWorse, BeingCrushed)

/// The card that a dragon was made from.
const KT::Model::Game::Dragons::DragonModel& GetCardOf(const BattleDragonController& dragon);
bool IsAttackingCastle(const BattleDragonController& dragon);

/// The hits that one side's dragons have taken lately.
class DamageHistory {
 public:
  void Add(float damage);
  void DropOld();
  /// Of one hit; 0 without any.
  float GetAverage() const;
  /// Of the last few seconds.
  float GetRecentSum() const;

 private:
  struct ObjectCreatedTime {
    float ItemValue;
    /// In whole seconds.
    std::int64_t CreatedTime;
  };
  std::vector<ObjectCreatedTime> _hits;
};

/// Keeps the hits of one lane, for as long as it lives.
class LaneAIWatcher final : public Engine::Watched {
 public:
  explicit LaneAIWatcher(BattleLaneController& lane);

  BattleLaneController& Lane;
  DamageHistory PlayerDamageReceived;
  DamageHistory AIDamageReceived;

 private:
  void OnDragonReceivedDamage(const DragonReceivedDamageEvent& e);
};

/// One lane as it stood at the last look.
struct AIThreadInLaneData {
  struct Side {
    /// One dragon for each card.
    std::vector<BattleDragonController*> Dragons;
    // Of all its dragons.
    float TotalDps = 0;
    Fix64 TotalHealth;
    int ThreatSolo = 0;
    int ThreatGroup = 0;
    int ThreatMultiLane = 0;

    bool IsAbsent() const { return TotalDps == 0 && TotalHealth == 0; }
    float GetHealth() const { return static_cast<float>(int(TotalHealth)); }
    float GetThreat() const { return static_cast<float>(Dragons.size() == 1 ? ThreatSolo : ThreatGroup); }
  };

  /// An empty lane.
  AIThreadInLaneData() = default;
  AIThreadInLaneData(LaneAIWatcher& watcher, int playerTeamIdx);

  LaneFeedback GetWinningLosingFeedback() const;
  LaneBetterFeedback GetBetterWorseFeedback() const;
  bool IsLosingLaneWithNoDefense() const {
    return GetWinningLosingFeedback() == LaneFeedback::Losing && AI.Dragons.empty();
  }

  BattleLaneController* Lane = nullptr;
  Side Player;
  Side AI;
  std::vector<StoneController*> StonesInLane;
  /// 1 is an even fight, and more is better for the computer. A side that is alone counts as its threat.
  float SlowResolution = 1;
  /// The share of health that the player has just lost, over the computer's.
  float QuickResolution = 1;

 private:
  void Add(BattleDragonController& dragon, bool isPlayers);
  void EvaluateStrength(const LaneAIWatcher& watcher);
};

/// What choosing a lane depends on besides the lanes: the cards in the computer's hand.
class ILaneDefender {
 public:
  virtual ~ILaneDefender() = default;
  virtual bool IsThereAProperRoleEmptyLane() = 0;
  virtual bool HaveProperDragonToCounter(const AIThreadInLaneData& lane) = 0;
  virtual bool CanDeployDefense(const AIThreadInLaneData& lane) = 0;
};

/// Chooses the lane to defend. The questions that answer true leave their lane chosen.
class AIThreadInLanesController {
 public:
  AIThreadInLanesController(int numLanes, ILaneDefender& defender)
      : _defender(defender), _lanesData(static_cast<std::size_t>(numLanes)) {}

  /// Looks at the lanes anew.
  void InitData(const std::vector<std::unique_ptr<LaneAIWatcher>>& watchers, int playerTeamIdx);
  const std::vector<AIThreadInLaneData>& GetAllDataInLanes() const { return _lanesData; }
  /// An empty lane without a place on the board while none is chosen.
  const AIThreadInLaneData& GetBetterLaneByThreadPrio() const;

  /// Lists such lanes for the next two questions.
  bool IsThereLosingLaneWitNoDefense();
  /// `threshold` is the threat from which a lane is worth it.
  bool IsThreatWorthDefending(int threshold);
  bool IsMultiThreadAttacking(int threshold);
  /// Among the lanes in which the computer fights already.
  bool IsThereAnyLaneToDefend();

 private:
  bool ChooseWorstOfManyThreats();

  ILaneDefender& _defender;
  std::vector<AIThreadInLaneData> _lanesData;
  std::vector<const AIThreadInLaneData*> _losingLanes;
  const AIThreadInLaneData* _decideLaneToDefend = nullptr;
  /// Of the lone dragons in those lanes.
  int _multiLaneThread = 0;
};

}  // namespace Game::ZIZ::AI
