#include "game/battle/driver/BattleBoard.h"

#include "engine/physics/Collider.h"
#include "engine/tween/Tween.h"
#include "game/battle/driver/BattleCards.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/BattleTeamController.h"
#include "game/model/GlobalsModel.h"
#include "game/model/battle/DeterministicBattleUtils.h"

namespace KT {
namespace {

constexpr int kFiveColumn = ::Game::DeterministicBattle::DeterministicBattleUtils::kOwnColumns - 1;

float GetSeconds(const char* key) {
  return static_cast<float>(BattleCards::GetCombatGlobals().GetInt(key, 0)) / 1000;
}

ENGINE_REGISTER([] {
  Engine::Register<BattleBoard>("KT.BattleBoard");
  Engine::Register<LaneController>("Game.ZIZ.AI.LaneController");
});

}  // namespace

void BattleBoard::Init(BattleController& battle) {
  _battle = &battle;
  HidePlaneRed();
  _planeRed->GetTransform().SetLocalScale(GetPlaneRedScale(kFiveColumn));
  SetupColumns(battle.GetPlayerTeam(), kFiveColumn);
  SetupColumns(battle.GetEnemyTeam(), kFiveColumn);
}

void BattleBoard::SetupColumns(BattleTeamController& team, int columnType) {
  team.SetColumnType(columnType);
  if (team.GetTeamType() != ETeamType::PLAYER) return;
  // A touch beyond the area is taken as its last column.
  for (int i = 0; i < std::ssize(_columns); i++)
    Engine::At(_columns, i)->SetSelectedLane(Engine::At(_columns, std::min(i, columnType)).Get());
}

Vector3 BattleBoard::GetPlaneRedScale(int columnType) const {
  Vector3 scale = _planeRed->GetTransform().GetLocalScale();
  if (columnType < std::ssize(_planeRedScale)) scale.X = Engine::At(_planeRedScale, columnType);
  return scale;
}

void BattleBoard::AddColumn(BattleTeamController& team, float delay) {
  if (_battle->IsBattleEnded()) return;
  if (team.GetTeamType() == ETeamType::PLAYER) {
    Run(WidenPlayersArea(delay));
  } else {
    SetupColumns(team, team.GetColumnType() + 1);
  }
}

Routine BattleBoard::WidenPlayersArea(float delay) {
  co_yield Seconds{delay};
  if (_battle->IsBattleEnded()) co_return;
  // Read only now, since one hit may take two banners.
  BattleTeamController& team = _battle->GetPlayerTeam();
  SetupColumns(team, team.GetColumnType() + 1);
  _isWidening = true;
  Tween::StopAll(*_planeRed->GetObject());
  Engine::TweenTiming timing{.Seconds = GetSeconds("DeployAreaAnimationTime"),
                             .Ease = Engine::Ease::InBounce};
  timing.IgnoresTimeScale = true;
  Tween::Scale(*_planeRed->GetObject(), GetPlaneRedScale(team.GetColumnType()), timing);
  co_yield Seconds{GetSeconds("DeployAreaDisappearTime")};
  _isWidening = false;
}

bool BattleBoard::IsThereObstacleInPos(const Vector3& pos, bool isForWall) {
  constexpr float kAboveObstacles = 3;
  const unsigned mask = Engine::Layers::MaskOf({isForWall ? "Obstacle" : "ObstacleUnit"});
  Engine::RayHit hit;
  return Engine::Physics::Cast({pos + Vector3::Up() * kAboveObstacles, -Vector3::Up()}, hit, Engine::kEndless,
                               mask);
}

void BattleBoard::AddToSelection(LaneController& lane) {
  if (std::ranges::find(_selectedLanes, &lane) == _selectedLanes.end()) _selectedLanes.push_back(&lane);
}

void BattleBoard::ShowSelection() const {
  for (LaneController* lane : _selectedLanes) lane->GetSelectedLane()->Select();
}

void BattleBoard::UnselectLanes() {
  for (const auto* list : {&_lanes, &_columns}) {
    for (const Ref<LaneController>& lane : *list) lane->Unselect();
  }
  _selectedLanes.clear();
}

}  // namespace KT
