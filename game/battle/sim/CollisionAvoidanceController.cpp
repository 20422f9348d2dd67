#include "game/battle/sim/CollisionAvoidanceController.h"

#include "game/battle/sim/BattleUtils.h"
#include "game/battle/sim/InsertionSort.h"
#include "game/battle/sim/MapController.h"

namespace Game::DeterministicBattle::Controller::CollisionAvoidanceController {

namespace {

/// Two dragons closer than this across the lane are pushed apart across it the more.
constexpr Fix64 kCloseAcross =
    DeterministicBattleUtils::kModelTileSize / DeterministicBattleUtils::kTileRegions;

bool TakesPart(const BattleDragonController& dragon) {
  return dragon.IsAlive() && !dragon.GetModel()->IsPropertyOverridden(BehaviourProperty::IgnoreNeighbours);
}

/// Whoever stands still gives way more easily.
Fix64 GetWeight(const BattleDragonController& dragon) {
  const DragonState state = dragon.GetState();
  const bool isMoving = state == DragonState::Moving || state == DragonState::MovingBackwards ||
                        state == DragonState::WalkingRangeShootThroughtStone;
  return dragon.GetModel()->GetWeight() * (isMoving ? Fix64::One : Fix64::Half);
}

/// The part of a push that goes across the lane, for a dragon so far from the other.
Fix64 PushAcross(MapController& map, Fix64 push, Fix64 distance) {
  if (distance == 0) {
    DeterministicRandomController& random = map.GetRandomController();
    const Fix64 drawn = random.GetInt(-10, 10);
    map.GetGameEvents().Add("RANDOM - int requested for collision avoidance: {0}, seed: {1}", drawn,
                            random.GetMatchSeed());
    return push + drawn;
  }
  if (distance >= kCloseAcross) return push;
  return push * (1 + 1 / (distance / kCloseAcross + Fix64Math::Epsilon));
}

Fix64Vector KeepInLane(const BattleLaneController& lane, const Fix64Vector& position) {
  const Fix64 lowest = lane.GetID() * BattleLaneController::kTileSize;
  return {Fix64Math::Clamp(position.x, 0, BattleLaneController::kLength),
          Fix64Math::Clamp(position.y, lowest, lowest + BattleLaneController::kTileSize), position.z};
}

}  // namespace

int CompareWeightAndPos(const BattleDragonController* dragon1, const BattleDragonController* dragon2) {
  const int weight1 = dragon1->GetModel()->GetWeight();
  const int weight2 = dragon2->GetModel()->GetWeight();
  if (weight1 != weight2) return weight1 < weight2 ? -1 : 1;
  const Fix64Vector& position1 = dragon1->GetPosition();
  const Fix64Vector& position2 = dragon2->GetPosition();
  return position1.x != position2.x || position1.y != position2.y ? -1 : 1;
}

namespace {

/// The stretches of the lane, 16 units each, that a body covers, a bit for each. Bodies that overlap share
/// one.
std::uint64_t GetCells(const BattleDragonModel& model) {
  constexpr int kCell = 16;
  const int x = int(model.GetPosition().x);
  const int first = std::clamp((x - model.GetRadius()) / kCell, 0, 63);
  const int last = std::clamp((x + 1 + model.GetRadius()) / kCell, 0, 63);
  return (~std::uint64_t{0} >> (63 - last)) & (~std::uint64_t{0} << first);
}

}  // namespace

void UpdateUnitsAvoidance(BattleLaneController& lane) {
  BattleList<BattleDragonController*>& dragons = lane.GetSortedDragons();
  dragons.assign(lane.GetDragons().begin(), lane.GetDragons().end());
  ListExtensions::InsertionSort(dragons, CompareWeightAndPos);
  // Nobody dies or changes behaviours in here.
  std::erase_if(dragons, [](const BattleDragonController* dragon) { return !TakesPart(*dragon); });
  BattleList<std::uint64_t>& cells = lane.GetCells();
  cells.clear();
  for (const BattleDragonController* dragon : dragons) cells.push_back(GetCells(*dragon->GetModel()));

  for (std::size_t i = 0; i < dragons.size(); ++i) {
    const BattleDragonController& dragon = *dragons[i];
    BattleDragonModel& model = *dragon.GetModel();
    // The pushes found so far. They are never reset, so each further neighbour adds the whole sum again.
    Fix64Vector avoid;
    bool isPushed = false;
    for (std::size_t j = i + 1; j < dragons.size(); ++j) {
      if (!isPushed && (cells[i] & cells[j]) == 0) continue;
      const BattleDragonController& other = *dragons[j];
      BattleDragonModel& otherModel = *other.GetModel();
      if (model.GetMoves() == otherModel.GetMoves() && model.Overlaps(otherModel)) {
        const Fix64Vector apart = dragon.GetAvoidVector(other);
        const Fix64 ownWeight = model.GetWeight();
        const Fix64 otherWeight = GetWeight(other);
        if (apart.GetSqrMagnitude() == 0 || ownWeight + otherWeight == 0) continue;
        const Fix64Vector share = apart / (ownWeight + otherWeight);
        Fix64Vector push = share * otherWeight;
        push.y =
            PushAcross(lane.GetMap(), push.y, Fix64::Abs(model.GetPosition().y - otherModel.GetPosition().y));
        avoid += push;
        isPushed = avoid.GetSqrMagnitude() > 0;
        // Pushes that cancel out have moved it all the same.
        if (!isPushed) cells[i] = GetCells(model);
        otherModel.SetPosition(otherModel.GetPosition() - share * ownWeight);
        cells[j] = GetCells(otherModel);
      }
      if (isPushed) model.SetPosition(KeepInLane(lane, model.GetPosition() + avoid));
    }
  }
}

}  // namespace Game::DeterministicBattle::Controller::CollisionAvoidanceController
