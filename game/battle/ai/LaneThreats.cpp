#include "game/battle/ai/LaneThreats.h"

#include "framework/core/TimeUtils.h"
#include "game/battle/ai/DragonReceivedDamageEvent.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/units/LaneObstacles.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/dragons/DragonModel.h"

namespace Game::ZIZ::AI {
namespace {

namespace TimeUtils = Quarrow::Utils::TimeUtils;
using namespace DeterministicBattle::Controller;

constexpr int kSecondsKept = 5;
constexpr int kRecentSeconds = 4;

/// How long the computer's dragons last over how long the player's do.
float CompareLasting(const AIThreadInLaneData& lane, float damageToAI, float damageToPlayer) {
  return std::clamp((lane.AI.GetHealth() / damageToAI) / (lane.Player.GetHealth() / damageToPlayer), 0.f,
                    2.f);
}

}  // namespace

const KT::Model::Game::Dragons::DragonModel& GetCardOf(const BattleDragonController& dragon) {
  return dragon.GetMap().GetGameData().GetDragons()[dragon.GetModel()->GetUnitCardID()];
}

bool IsAttackingCastle(const BattleDragonController& dragon) {
  return dragon.GetState() == DragonState::Attacking &&
         As<TeamAttackPointController>(dragon.GetAttackTarget());
}

// ---- hits ----

void DamageHistory::Add(float damage) {
  _hits.push_back({damage, TimeUtils::GetTimestamp()});
}

void DamageHistory::DropOld() {
  const std::int64_t oldest = TimeUtils::GetTimestamp() - kSecondsKept;
  std::erase_if(_hits, [oldest](const ObjectCreatedTime& hit) { return hit.CreatedTime < oldest; });
}

float DamageHistory::GetAverage() const {
  float sum = 0;
  for (const ObjectCreatedTime& hit : _hits) sum += hit.ItemValue;
  return _hits.empty() ? 0 : sum / static_cast<float>(_hits.size());
}

float DamageHistory::GetRecentSum() const {
  const std::int64_t oldest = TimeUtils::GetTimestamp() - kRecentSeconds;
  float sum = 0;
  for (const ObjectCreatedTime& hit : _hits) sum += hit.CreatedTime >= oldest ? hit.ItemValue : 0;
  return sum;
}

LaneAIWatcher::LaneAIWatcher(BattleLaneController& lane) : Lane(lane) {
  KT::Listen<DragonReceivedDamageEvent>({this, &LaneAIWatcher::OnDragonReceivedDamage});
}

void LaneAIWatcher::OnDragonReceivedDamage(const DragonReceivedDamageEvent& e) {
  using KT::Events::ETeamType;
  if (e.LaneID != Lane.GetID()) return;
  const auto damage = static_cast<float>(int(e.Amount));
  if (e.TeamType == ETeamType::ENEMY) AIDamageReceived.Add(damage);
  if (e.TeamType == ETeamType::PLAYER) PlayerDamageReceived.Add(damage);
}

// ---- one lane ----

AIThreadInLaneData::AIThreadInLaneData(LaneAIWatcher& watcher, int playerTeamIdx) : Lane(&watcher.Lane) {
  watcher.PlayerDamageReceived.DropOld();
  watcher.AIDamageReceived.DropOld();
  for (BattleDragonController* dragon : Lane->GetDragons())
    Add(*dragon, dragon->GetTeamModel()->GetIdx() == playerTeamIdx);
  for (ObstacleController* obstacle : Lane->GetObstacles()) {
    auto* stone = As<StoneController>(obstacle);
    if (stone && stone->CanBeAttackedBothTeams()) StonesInLane.push_back(stone);
  }
  if (!Lane->GetDragons().empty()) EvaluateStrength(watcher);
  if (AI.TotalHealth != 0 && Player.TotalHealth != 0) {
    QuickResolution = (watcher.PlayerDamageReceived.GetRecentSum() / Player.GetHealth() * 100) /
                      (watcher.AIDamageReceived.GetRecentSum() / AI.GetHealth() * 100);
  }
}

void AIThreadInLaneData::Add(BattleDragonController& dragon, bool isPlayers) {
  Side& side = isPlayers ? Player : AI;
  const auto& card = GetCardOf(dragon);
  const bool isFirstOfCard = std::ranges::none_of(
      side.Dragons, [&card](const BattleDragonController* listed) { return &GetCardOf(*listed) == &card; });
  if (isFirstOfCard) {
    side.Dragons.push_back(&dragon);
    side.ThreatMultiLane += card.ThreatMultiLane;
  }
  // The computer counts each of its own dragons besides each card.
  const int times = (isFirstOfCard ? 1 : 0) + (isPlayers ? 0 : 1);
  side.ThreatSolo += times * card.ThreatSolo;
  side.ThreatGroup += times * card.ThreatGroup;

  const auto wholeSeconds = static_cast<float>(int(card.GetBehaviorSetModel().GetEngineAttackSpeed()));
  side.TotalDps += static_cast<float>(int(dragon.GetDamage())) * (1 / wholeSeconds);
  side.TotalHealth += dragon.GetModel()->GetCurrentHealth();
}

void AIThreadInLaneData::EvaluateStrength(const LaneAIWatcher& watcher) {
  if (Player.IsAbsent()) {
    SlowResolution = AI.GetThreat();
  } else if (AI.IsAbsent()) {
    SlowResolution = -Player.GetThreat();
  } else {
    SlowResolution = CompareLasting(*this, Player.TotalDps, AI.TotalDps);
  }
  // Whoever is busy with a castle doesn't fight back, so the hits that really land tell more.
  const bool isCastleAimedAt = std::ranges::any_of(Lane->GetDragons(), [](const auto* dragon) {
    return As<TeamAttackPointController>(dragon->GetAttackTarget()) != nullptr;
  });
  const float onAI = watcher.AIDamageReceived.GetAverage();
  const float onPlayer = watcher.PlayerDamageReceived.GetAverage();
  if (isCastleAimedAt && onAI != 0 && onPlayer != 0) SlowResolution = CompareLasting(*this, onAI, onPlayer);
}

LaneFeedback AIThreadInLaneData::GetWinningLosingFeedback() const {
  if (SlowResolution < 0.75f) return LaneFeedback::Losing;
  return SlowResolution > 1.25f ? LaneFeedback::Winning : LaneFeedback::Neutral;
}

LaneBetterFeedback AIThreadInLaneData::GetBetterWorseFeedback() const {
  if (QuickResolution < 0.5f) return LaneBetterFeedback::BeingCrushed;
  if (QuickResolution < 0.75f) return LaneBetterFeedback::GettingWorse;
  if (QuickResolution < 1.25f) return LaneBetterFeedback::Neutral;
  return QuickResolution < 1.5f ? LaneBetterFeedback::GettingBetter : LaneBetterFeedback::Crushing;
}

// ---- the choice ----

void AIThreadInLanesController::InitData(const std::vector<std::unique_ptr<LaneAIWatcher>>& watchers,
                                         int playerTeamIdx) {
  _losingLanes.clear();
  _multiLaneThread = 0;
  for (std::size_t i = 0; i < std::min(watchers.size(), _lanesData.size()); i++)
    _lanesData[i] = AIThreadInLaneData(*watchers[i], playerTeamIdx);
}

const AIThreadInLaneData& AIThreadInLanesController::GetBetterLaneByThreadPrio() const {
  static const AIThreadInLaneData kNoLane;
  return _decideLaneToDefend ? *_decideLaneToDefend : kNoLane;
}

bool AIThreadInLanesController::IsThereLosingLaneWitNoDefense() {
  for (const AIThreadInLaneData& lane : _lanesData) {
    if (!lane.IsLosingLaneWithNoDefense()) continue;
    _losingLanes.push_back(&lane);
    if (lane.Player.Dragons.size() == 1) _multiLaneThread += lane.Player.ThreatMultiLane;
  }
  return !_losingLanes.empty();
}

bool AIThreadInLanesController::IsThereAnyLaneToDefend() {
  using Slow = LaneFeedback;
  using Quick = LaneBetterFeedback;
  static constexpr std::pair<Slow, Quick> kMostUrgentFirst[] = {
      {Slow::Losing, Quick::BeingCrushed},  {Slow::Losing, Quick::GettingWorse},
      {Slow::Neutral, Quick::BeingCrushed}, {Slow::Neutral, Quick::GettingWorse},
      {Slow::Losing, Quick::Neutral},       {Slow::Losing, Quick::GettingBetter}};
  for (const auto& urgency : kMostUrgentFirst) {
    for (const AIThreadInLaneData& lane : _lanesData) {
      if (lane.IsLosingLaneWithNoDefense()) continue;
      if (urgency != std::pair(lane.GetWinningLosingFeedback(), lane.GetBetterWorseFeedback())) continue;
      _decideLaneToDefend = &lane;
      return true;
    }
  }
  return false;
}

bool AIThreadInLanesController::IsThreatWorthDefending(int threshold) {
  _decideLaneToDefend = nullptr;
  if (_multiLaneThread >= threshold && ChooseWorstOfManyThreats()) return true;
  for (const AIThreadInLaneData* lane : _losingLanes) {
    if (_decideLaneToDefend && lane->SlowResolution >= _decideLaneToDefend->SlowResolution) continue;
    const bool isGreat = lane->SlowResolution <= static_cast<float>(-threshold);
    // A small threat is answered only once it has come close.
    if (!isGreat && !_defender.CanDeployDefense(*lane)) continue;
    _decideLaneToDefend = lane;
    if (!isGreat) break;
  }
  return _decideLaneToDefend != nullptr;
}

bool AIThreadInLanesController::ChooseWorstOfManyThreats() {
  const AIThreadInLaneData* worst = nullptr;
  for (const AIThreadInLaneData* lane : _losingLanes) {
    // The defender's first question is about the chosen lane.
    _decideLaneToDefend = lane;
    if (!_defender.IsThereAProperRoleEmptyLane() || !_defender.HaveProperDragonToCounter(*lane)) continue;
    if (!worst || lane->Player.ThreatMultiLane > worst->Player.ThreatMultiLane) worst = lane;
  }
  _decideLaneToDefend = worst;
  return worst != nullptr;
}

bool AIThreadInLanesController::IsMultiThreadAttacking(int threshold) {
  for (const AIThreadInLaneData* lane : _losingLanes) {
    if (lane->SlowResolution > static_cast<float>(-threshold)) continue;
    _decideLaneToDefend = lane;
    return true;
  }
  return false;
}

}  // namespace Game::ZIZ::AI
