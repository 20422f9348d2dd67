#include "game/battle/sim/DeterministicBattleDataHelper.h"

#include "game/battle/sim/MapController.h"
#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"

namespace Game::DeterministicBattle::DeterministicBattleDataHelper {

using KT::Model::Game::GameData;
using KT::Model::Game::Dragons::DragonModel;
using EUnitStatType = KT::Model::Game::Dragons::DragonStatPoints::EUnitStatType;
using KT::Model::Game::Spells::SpellBehaviorSetModel;
using KT::Model::Game::Spells::SpellLevelsModel;
using KT::Model::Game::Spells::SpellModel;
using KT::Model::Game::ZIZCombat::ZIZBehaviorSetModel;
using namespace Controller;

namespace {

int GetGlobal(const GameData& data, const char* key) {
  return data.GetZIZCombat().ZIZGlobals.GetInt(key, 0);
}
bool GetSwitch(const GameData& data, const char* key) {
  return data.GetZIZCombat().ZIZGlobals.GetBool(key, false);
}

}  // namespace

MovementMode DataMovementToBattle(DataMovement type) {
  return type == DataMovement::Flying ? MovementMode::Air : MovementMode::Ground;
}

TargetTypes DataTargetToBattle(DataMovement type) {
  if (type == DataMovement::Ground) return TargetTypes::Ground;
  return type == DataMovement::Flying ? TargetTypes::Air : TargetTypes::All;
}

// ---- sides ----

TeamController* CreateTeam(int id, MapController& map) {
  const GameData& data = map.GetGameData();
  // The health is that of the player's level later on.
  auto* model = map.GetStorage().Make<TeamModel>(id, 1500, "Team" + std::to_string(id),
                                                 GetSwitch(data, "DefenceDistanceToXY"));
  model->SetManaGenerationMultiplier(100);
  model->SetMana(GetGlobal(data, "InitialMana"));
  model->SetMaxMana(GetGlobal(data, "ManaMax"));
  model->SetExplosionDamage(DefenseExplosionDamage(data));
  auto* team = map.Make<TeamController>(
      model, std::array{GetGlobal(data, "Flag1HealthPercentage"), GetGlobal(data, "Flag2HealthPercentage"),
                        GetGlobal(data, "Flag3HealthPercentage")});
  team->SetMillisToMana(GetGlobal(data, "ManaRefillRate"));
  team->SetManaRefillMP(GetGlobal(data, "ManaRefillMP"));
  team->SetMillisToMultiplyMana(GetGlobal(data, "NormalGameTime") - GetGlobal(data, "ActivateManaMPTime"));
  return team;
}

int NextDefenseCost(const GameData& data, int currentDefensesCount) {
  if (currentDefensesCount < 1) return GetGlobal(data, "DefenseManaCost1");
  return GetGlobal(data, currentDefensesCount == 1 ? "DefenseManaCost2" : "DefenseManaCost3");
}

int DefenseExplosionDamage(const GameData& data) {
  return GetGlobal(data, "DefenseExplosionDamage");
}

// ---- dragons ----

std::span<const int> GetLanesVerticalGroupFromBehavior(int verticalGroup, int dropLaneID) {
  // The lanes that a card of one, two, three or four covers when it is dropped on lane 0 to 3.
  static constexpr int kLanes[4][4][4] = {
      {{0}, {1}, {2}, {3}},
      {{0, 1}, {1, 2}, {2, 3}, {3, 2}},
      {{0, 1, 2}, {0, 1, 2}, {1, 2, 3}, {2, 1, 3}},
      {{0, 1, 2, 3}, {0, 1, 2, 3}, {0, 1, 2, 3}, {0, 1, 2, 3}},
  };
  if (verticalGroup < 1 || verticalGroup > 4) return {};
  return std::span(Engine::At(kLanes[verticalGroup - 1], dropLaneID))
      .first(static_cast<std::size_t>(verticalGroup));
}

namespace {

/// Deals out the kinds of dragons of a party card, group by group.
class Party {
 public:
  Party(const GameData& data, const DragonModel& card) : _data(data), _card(card) {}

  const DragonModel& Next() {
    const std::vector<int>& groups = _card.GetPartyGroup();
    if (groups.empty()) return _card;
    const std::string& kind = Engine::At(_card.GetPartyBehaviors(), _group);
    const DragonModel* found = _data.GetDragons().FindByCreatureType(kind);
    if (Engine::At(groups, _group) == _count) {
      ++_group;
      _count = 0;
    }
    ++_count;
    return found ? *found : _card;
  }

 private:
  const GameData& _data;
  const DragonModel& _card;
  std::size_t _group = 0;
  int _count = 1;
};

}  // namespace

std::span<const FPoint2D> GetFormation(MapController& map, const DragonModel& card) {
  const std::size_t count = card.BattleOffsetX.size();
  if (count == 0 || count != card.BattleOffsetY.size()) return {};
  auto* points = static_cast<FPoint2D*>(
      map.GetStorage().GetResource()->allocate(count * sizeof(FPoint2D), alignof(FPoint2D)));
  for (std::size_t i = 0; i < count; ++i)
    ::new (points + i) FPoint2D{card.BattleOffsetX[i], card.BattleOffsetY[i]};
  return {points, count};
}

BattleDragonModel* CreateDragonModel(MapController& map, const DragonModel& card, int level, Rarity rarity) {
  const ZIZBehaviorSetModel& set = card.GetBehaviorSetModel();
  const auto& progression = map.GetGameData().GetZIZCombat().ProgressionStats;
  const auto grow = [&](EUnitStatType stat, Fix64 value) {
    return progression.GetAcumulativeDragonStat(stat, value, level, rarity);
  };
  auto* model = map.Make<BattleDragonModel>();
  model->SetManaCost(card.ManaCost);
  model->SetUnitCardID(card.Id);
  model->SetLevel(level);
  model->SetThrowsProjectile(card.IsRanged);
  model->SetBattleOffset(GetFormation(map, card));
  model->SetAttackSpeed(set.AttackSpeed);
  model->SetFirstAttackSpeed(card.FirstAttackSpeed);
  model->SetSpeed(set.Speed);
  model->SetOriginalSpeed(set.Speed);
  model->SetRange(set.Range);
  model->SetDamage(grow(EUnitStatType::Attack, set.Attack));
  model->SetCastleDamage(grow(EUnitStatType::AttackCastle, set.AttackCastle));
  model->SetMaxHealth(grow(EUnitStatType::HP, set.HP));
  model->SetCurrentHealth(model->GetMaxHealth());
  model->SetDeployTime(card.GetDeployTime());
  model->SetMoves(DataMovementToBattle(card.GetMovementType()));
  model->SetTargets(DataTargetToBattle(card.GetTargetingType()));
  model->SetDamageTargets(DataTargetToBattle(card.GetDamagingType()));
  model->SetRadius(card.GetEngineRadius());
  model->SetWeight(card.Weight);
  return model;
}

BattleList<BattleDragonModel*> GetDragonModelsForCard(MapController& map, int cardID, int laneId,
                                                      int cardLevel, bool forceMultilane, int forceAmount) {
  BattleList<BattleDragonModel*> models(map.GetStorage().GetResource());
  const GameData& data = map.GetGameData();
  const DragonModel* card = data.GetDragons().FindById(cardID);
  if (!card) return models;

  const ZIZBehaviorSetModel& set = card->GetBehaviorSetModel();
  const int count = forceAmount >= 1 ? forceAmount : set.Group;
  std::span<const FPoint2D> formation = GetFormation(map, *card);
  if (formation.empty() || std::ssize(formation) != count) formation = GetPositionListBySpiral(count);

  std::span<const int> lanes(&laneId, 1);
  if (forceMultilane) {
    lanes = GetLanesVerticalGroupFromBehavior(MapController::kNumLanes, 0);
  } else if (set.VerticalGroup > 1) {
    lanes = GetLanesVerticalGroupFromBehavior(set.VerticalGroup, laneId);
  }

  constexpr Fix64 kRegion = DeterministicBattleUtils::kModelTileSize / DeterministicBattleUtils::kTileRegions;
  const bool useDistanceToXY = GetSwitch(data, "DistanceToXY");
  Party party(data, *card);
  models.reserve(lanes.size() * formation.size());
  for (const int lane : lanes) {
    for (const FPoint2D& point : formation) {
      const DragonModel& kind = party.Next();
      BattleDragonModel* model = CreateDragonModel(map, kind, cardLevel, kind.Rarity);
      model->SetDeployLane(lane);
      model->SetDeployOffset(Fix64Vector(point.y, point.x, 0) * kRegion);
      model->SetIsInGroup(count > 1);
      model->SetUseDistanceToXY(useDistanceToXY);
      models.push_back(model);
    }
  }
  return models;
}

// ---- spells ----

BattleSpellModel* GetSpellModelForCard(MapController& map, int cardID, int cardLevel) {
  const auto& spells = map.GetGameData().GetSpells();
  const SpellModel* card = spells.FindById(cardID);
  if (!card) return nullptr;
  const SpellLevelsModel& level =
      *Engine::Require(spells.SpellLevels.FindByBehaviorLevel(card->BehaviorSet, cardLevel));
  const SpellBehaviorSetModel& set =
      *Engine::Require(spells.SpellBehaviorSet.FindByBehaviorSet(card->BehaviorSet));

  auto* model = map.Make<BattleSpellModel>();
  model->SetManaCost(card->ManaCost);
  model->SetLevel(cardLevel);
  model->SetUnitCardID(cardID);
  model->SetSpeed(set.ProjectileSpeed);
  model->SetRange(set.HitSegment);
  model->SetRangeY(set.HitSegmentY);
  model->SetDamage(level.SpellAttack);
  model->SetDeployTime(card->GetDeployTime());
  model->SetTargets(DataTargetToBattle(card->GetTargetingType()));
  // The two enumerations agree.
  model->SetCastleTargetingTypes(
      static_cast<BattleSpellModel::CastleTargetingType>(card->GetCastleTargetingType()));
  model->SetTintDragonColor(set.TintDragonColor);
  model->SetFXSpellArea(set.FXSpellArea);
  model->SetFXDeployArea(set.FXDeployArea);
  model->SetFXGround(set.FXGround);
  model->SetFXGroundCastle(set.FXGroundCastle);
  return model;
}

}  // namespace Game::DeterministicBattle::DeterministicBattleDataHelper
