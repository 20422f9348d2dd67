#include "game/battle/sim/MapController.h"

#include "game/battle/sim/BattleUtils.h"
#include "game/battle/sim/DeterministicBattleDataHelper.h"
#include "game/battle/units/LaneObstacles.h"
#include "game/battle/units/projectiles/ProjectileController.h"
#include "game/model/GameData.h"
#include "game/model/ZIZCombatConsts.h"
#include "game/model/combat/ZIZCombatModel.h"

namespace Game::DeterministicBattle::Controller {
namespace {

/// In milliseconds.
int GetConfiguredTime(const BattleContext& context, std::string_view key) {
  return Engine::Require(context.GameData)->GetZIZCombat().ZIZGlobals.GetInt(key, 0);
}

}  // namespace

MapController::MapController(const BattleContext& context, int simulationFlags,
                             Engine::Callback<void()> onEnd)
    : MapController(context, GetConfiguredTime(context, KT::ZIZCombatConsts::GlobalsNormalGameTime),
                    GetConfiguredTime(context, KT::ZIZCombatConsts::GlobalsSuddenDeathTime), simulationFlags,
                    std::move(onEnd)) {}

MapController::MapController(const BattleContext& context, int battleDuration, int overtime,
                             int simulationFlags, Engine::Callback<void()> onEnd)
    : _context(context),
      _lanes(_storage.GetResource()),
      _teams(_storage.GetResource()),
      _battleDuration(battleDuration),
      _overtime(overtime),
      _projectiles(_storage.GetResource()),
      _deadProjectiles(_storage.GetResource()),
      _spentStrikes(_storage.GetResource()),
      _simulationFlags(simulationFlags),
      _isTileBasedEffect(
          Engine::Require(context.GameData)->GetZIZCombat().ZIZGlobals.GetBool("TileBasedEffect", false)),
      _gameEvents(_storage) {
  OnEndCallback.Add(std::move(onEnd));
  if (!_context.LastInstanceID) _context.LastInstanceID = &_ownInstanceID;
  for (int id = 0; id < kNumLanes; ++id) _lanes.push_back(_storage.Make<BattleLaneController>(id, *this));
  for (int id = 0; id < 2; ++id) {
    // The lanes stand: the castle takes its place in them.
    TeamController* team = DeterministicBattleDataHelper::CreateTeam(id, *this);
    team->OnDie.Add(this, &MapController::OnEnd);
    _teams.push_back(team);
  }
  // A banner that one castle loses is earned by the other side.
  for (const std::size_t side : {0, 1}) {
    _teams[side]->OnEnemyBannerEarned.Add(_teams[1 - side], &TeamController::OnBannerEarnedReceived);
  }
}

MapController::~MapController() = default;

void MapController::SeedRandom(std::string_view seed) {
  _randomController.emplace().Init(seed);
}

DeterministicRandomController& MapController::GetRandomController() {
  if (!_randomController)
    throw Engine::InvalidOperationError("The battle draws a number before it has a seed");
  return *_randomController;
}

// ---- the step ----

void MapController::Update(int deltaMillis) {
  if (!_battleInProgress) return;
  _elapsedTime += deltaMillis;
  for (BattleLaneController* lane : _lanes) lane->Update(deltaMillis);
  for (TeamController* team : _teams) team->Update(deltaMillis);
  const int timeLeft = _battleDuration - _elapsedTime;
  if (timeLeft <= kDoubleManaTime && timeLeft + deltaMillis > kDoubleManaTime) GrantDoubleManaPoint();
  UpdateProjectiles(deltaMillis);
  if (!_isEndlessTime && IsTimeOver()) OnEnd();
}

void MapController::GrantDoubleManaPoint() {
  if (_isEndlessTime || !IsSimulatingMana()) return;
  for (TeamController* team : _teams) {
    TeamModel& model = *team->GetModel();
    model.SetMana(std::min(model.GetMana() + 1, model.GetMaxMana()));
  }
}

void MapController::UpdateProjectiles(int deltaMillis) {
  // One that the battle's end kills after its own update stays in the list.
  _deadProjectiles.clear();
  for (std::size_t i = 0; i < _projectiles.size(); ++i) {
    _projectiles[i]->Update(deltaMillis);
    if (!_projectiles[i]->IsAlive()) _deadProjectiles.push_back(_projectiles[i]);
  }
  auto dead = _deadProjectiles.begin();
  std::erase_if(_projectiles, [&](ProjectileController* projectile) {
    if (dead == _deadProjectiles.end() || *dead != projectile) return false;
    ++dead;
    if (auto* strike = As<MeleeProjectileController>(projectile)) _spentStrikes.push_back(strike);
    return true;
  });
}

bool MapController::IsTimeOver() const {
  if (_elapsedTime < _battleDuration) return false;
  // In overtime the first banner decides.
  const bool isDraw = _teams[0]->GetObtainedBanners() == _teams[1]->GetObtainedBanners();
  return !isDraw || _elapsedTime >= _battleDuration + _overtime;
}

void MapController::OnEnd() {
  const int lead = _teams[0]->GetObtainedBanners() - _teams[1]->GetObtainedBanners();
  const TeamModel* winner = lead == 0 ? nullptr : _teams[lead > 0 ? 0 : 1]->GetModel();
  _battleInProgress = false;
  for (BattleLaneController* lane : _lanes) {
    const auto& dragons = lane->GetDragons();
    for (std::size_t i = 0; i < dragons.size(); ++i) dragons[i]->Kill(dragons[i]->GetTeamModel() == winner);
    const auto& obstacles = lane->GetObstacles();
    for (std::size_t i = 0; i < obstacles.size(); ++i) obstacles[i]->Kill();
    const auto& spells = lane->GetSpells();
    for (std::size_t i = 0; i < spells.size(); ++i) spells[i]->Kill();
  }
  for (ProjectileController* projectile : _projectiles) projectile->Kill();
  // Called once, and it may set up the next battle.
  const Engine::Event<> onEnd = std::exchange(OnEndCallback, {});
  onEnd();
}

// ---- commands ----

BattleDragonController* MapController::CreateDragon(BattleDragonModel* model, int teamId) {
  auto* dragon = Make<BattleDragonController>(model, Engine::At(_teams, teamId));
  DeterministicBattleDataHelper::AddBehavioursToDragon(dragon);
  return dragon;
}

BattleLaneController* MapController::GetDeployLane(const BattleDragonModel& model, int laneId) const {
  return Engine::At(_lanes, model.GetDeployLane() >= 0 ? model.GetDeployLane() : laneId);
}

template <class Card>
void MapController::Pay(const Card& card) {
  const int cost = DeterministicBattleUtils::GetManaCost(GetGameData(), card.UnitModelID, card.MirrorModelID);
  const bool isMirrored = card.MirrorModelID != -1;
  Engine::At(_teams, card.TeamIdx)->DeployCard(isMirrored ? card.MirrorModelID : card.UnitModelID, cost);
}

void MapController::DeployCard(const Info::DroppedCard& card) {
  if (!_battleInProgress) return;
  const auto models = DeterministicBattleDataHelper::GetDragonModelsForCard(
      *this, card.UnitModelID, card.LaneID, card.UnitLevel, false, 0);
  if (IsDeployingCards()) {
    for (BattleDragonModel* model : models)
      GetDeployLane(*model, card.LaneID)->Add(CreateDragon(model, card.TeamIdx), card.Column);
  }
  Pay(card);
}

void MapController::DeploySpellCard(const Info::DroppedSpellCard& card) {
  if (!_battleInProgress) return;
  if (BattleSpellModel* model =
          DeterministicBattleDataHelper::GetSpellModelForCard(*this, card.UnitModelID, card.UnitLevel)) {
    // A peer may name any point, and distances have to fit into their numbers.
    constexpr int kFarthest = 10 * BattleLaneController::kLength;
    Fix64Vector target(std::clamp(card.PosX, -kFarthest, kFarthest), card.PosY, 0);
    int laneId = 0;
    if (card.PosY == DeterministicBattleUtils::kLeftCastleIdx ||
        card.PosY == DeterministicBattleUtils::kRightCastleIdx) {
      model->SetIsTargetingCastle(true);
      target = DeterministicBattleUtils::GetSpellCastlePosition(card.PosY);
    } else {
      // A point between two lanes belongs to the lower one.
      laneId = DeterministicBattleUtils::PosToLane(target - Fix64Vector(1, 1, 0));
    }
    if (IsDeployingCards()) {
      BattleLaneController* lane = Engine::At(_lanes, laneId);
      auto* spell = Make<BattleSpellController>(model, Engine::At(_teams, card.TeamIdx), lane, target);
      DeterministicBattleDataHelper::AddBehavioursToSpell(spell);
      lane->AddSpell(spell);
    }
  }
  Pay(card);
}

void MapController::ActivateDefense(int teamIdx, int slotIdx) {
  TeamController* team = Engine::At(_teams, teamIdx);
  const Info::Defense& defense = Engine::At(team->GetRegisteredDefenses(), slotIdx);
  DefenseController* tower =
      DeterministicBattleDataHelper::GetControllerForDefense(defense.ID, defense.Level, slotIdx, team);
  team->ActivateDefense(tower, slotIdx);
}

void MapController::SetDefenses(std::vector<Info::Defense> defenses, int playerIdx) {
  Engine::At(_teams, playerIdx)->SetDefenses(std::move(defenses));
}

void MapController::SetDeck(const std::vector<Info::Card>& deck, int playerIdx) {
  Engine::At(_teams, playerIdx)->SetDeck(deck);
}

// ---- what units bring ----

void MapController::SpawnDragonFromBehaviour(int id, int laneId, int column, int teamId, int level,
                                             bool forceMultilane) {
  if (!_battleInProgress) return;
  const auto models =
      DeterministicBattleDataHelper::GetDragonModelsForCard(*this, id, laneId, level, forceMultilane, 0);
  for (BattleDragonModel* model : models)
    GetDeployLane(*model, laneId)->Add(CreateDragon(model, teamId), column);
}

Fix64Vector MapController::SpawnDragonFromBehaviour(int id, int laneId, int column, Fix64 offsetX, int teamId,
                                                    int level, bool forceMultilane, int forceAmount) {
  Fix64Vector position;
  if (!_battleInProgress) return position;
  const auto models = DeterministicBattleDataHelper::GetDragonModelsForCard(*this, id, laneId, level,
                                                                            forceMultilane, forceAmount);
  for (BattleDragonModel* model : models) {
    position = GetDeployLane(*model, laneId)->Add(CreateDragon(model, teamId), column, offsetX);
  }
  return position;
}

void MapController::AddProjectile(ProjectileController* projectile) {
  if (!_battleInProgress) return;
  if (_context.ViewCreator) {
    View::DeterministicBattleProjectileViewFactory::CreateView(*_context.ViewCreator, projectile);
  }
  _projectiles.push_back(projectile);
}

void MapController::Strike(BattleEntityController* sender, BattleEntityController* target,
                           const HitInfo& hit) {
  MeleeProjectileController* strike;
  if (_spentStrikes.empty()) {
    strike = Make<MeleeProjectileController>();
  } else {
    strike = _spentStrikes.back();
    _spentStrikes.pop_back();
  }
  strike->Start(sender, target, hit);
  AddProjectile(strike);
}

// ---- questions ----

std::span<BattleLaneController* const> MapController::GetLanesAround(const BattleLaneController& lane,
                                                                     bool adjacentLanes) const {
  const int reach = adjacentLanes ? 1 : 0;
  const int first = std::max(lane.GetID() - reach, 0);
  const int last = std::min(lane.GetID() + reach, kNumLanes - 1);
  return std::span(_lanes).subspan(static_cast<std::size_t>(first),
                                   static_cast<std::size_t>(last - first + 1));
}

BattleDragonController* MapController::GetDragonFromMap(int instanceId) const {
  for (BattleLaneController* lane : _lanes) {
    for (BattleDragonController* dragon : lane->GetDragons()) {
      if (dragon->GetModel()->GetInstanceID() == instanceId) return dragon;
    }
  }
  return nullptr;
}

bool MapController::IsThereAnyStoneInFrontOfMe(const BattleDragonController& dragon,
                                               BattleLaneController& lane, int range) const {
  const auto& obstacles = lane.GetObstacles();
  return std::any_of(obstacles.begin(), obstacles.end(), [&](const ObstacleController* obstacle) {
    return obstacle->Is(EntityKind::Stone) && !dragon.IsBehindMe(*obstacle) &&
           range >= dragon.DistanceTo(*obstacle);
  });
}

int MapController::GetLaneIDFromPositionY(Fix64 posY) const {
  for (const BattleLaneController* lane : _lanes) {
    const Fix64 centre = lane->GetOrigin().y;
    if (centre - BattleLaneController::kHalfTileSize <= posY &&
        posY <= centre + BattleLaneController::kHalfTileSize) {
      return lane->GetID();
    }
  }
  return 0;
}

Fix64Vector MapController::GetParticlePosition(const Fix64Vector& position) const {
  return _isTileBasedEffect ? DeterministicBattleUtils::SnapToTile(position) : position;
}

}  // namespace Game::DeterministicBattle::Controller
