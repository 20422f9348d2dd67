#include "game/battle/driver/BoardTouch.h"

#include "engine/render/Screen.h"
#include "engine/ui/Pointer.h"
#include "game/battle/driver/BattleBoard.h"
#include "game/battle/driver/BattleTeamController.h"
#include "game/battle/driver/BoardGeometry.h"
#include "game/battle/driver/CardDeployment.h"
#include "game/battle/driver/DefenseActivation.h"
#include "game/battle/driver/IBattleHUD.h"

namespace KT {
namespace {

using Engine::TouchPhase;
using ESpecialUnits = BattleController::ESpecialUnits;
namespace Layers = Engine::Layers;

/// Of a finger that is followed over the board, as a share of the screen's height: about as much as a lane.
constexpr float kLongestStep = 0.1f;

/// The layer of the castle that the active card may be cast on, if any.
unsigned GetCastleMask() {
  using Target = Model::Game::Dragons::DragonTypes::CastleTargetingingType;
  const SpellModel* spell =
      BattleCards::AsSpell(CardPreviews::GetPlayedModel(BattleController::GetActiveDragonCard()));
  if (!spell || spell->GetCastleTargetingType() == Target::None) return 0;
  return Layers::MaskOf({spell->GetCastleTargetingType() == Target::Enemy ? "CastleEnemy" : "Castle"});
}

}  // namespace

std::size_t BoardTouch::Cast(Vector2 screenPoint) {
  const unsigned mask = Layers::MaskOf({"Lane", "Obstacle", "ObstacleUnit"}) | GetCastleMask();
  return Engine::Physics::Cast(Engine::Require(Engine::Camera::GetMain())->GetScreenRay(screenPoint), _hits,
                               Engine::kEndless, mask);
}

bool BoardTouch::Dispatch(const Engine::Touch& touch) {
  IBattleHand* hand = BattleController::GetPlayerHand();
  if (!hand) return true;
  const float way = touch.Delta.GetLength();
  if (touch.Phase == TouchPhase::Ended && way > Engine::Pointer::Get().GetDragThreshold()) {
    // A quick finger takes the card along before it drops it. One that only slips leaves it where it was.
    Engine::Touch moved = touch;
    moved.Phase = TouchPhase::Moved;
    Dispatch(moved);
  } else if (touch.Phase == TouchPhase::Moved && way > Engine::Screen::GetSize().Y * kLongestStep) {
    // In a long frame it may cross the board, and leave it again.
    Engine::Touch half = touch;
    half.Delta = touch.Delta / 2;
    half.Position = touch.Position - half.Delta;
    Dispatch(half);
    half.Position = touch.Position;
    return Dispatch(half);
  }
  if (_battle.GetDeployment().IsDraggingCard) hand->OnForceDraggingIn(touch.Position);

  Cover cover = Cover::None;
  if (const SceneObject* below = Engine::Pointer::Get().Find(touch.Position))
    cover = below->GetLayer() == Layers::Find("UI 2D Back") ? Cover::HUD : Cover::TopHUD;
  const std::span hits(_hits.data(), Cast(touch.Position));
  // A wall also reaches beyond the board.
  const auto isOnBoard = [](const Engine::RayHit& hit) {
    return hit.GetObject()->Get<LaneController>() || hit.GetObject()->Get<BattleTeamController>();
  };
  if (std::ranges::none_of(hits, isOnBoard)) return TouchBeside(touch, cover);

  CardPreviews& previews = _battle.GetPreviews();
  if (previews.IsAnyController()) _battle.GetBoard().UnselectLanes();
  if (IBattleHUD& hud = *BattleController::GetHUD(); hud.IsEmotesPanelActive()) {
    // The press that opens the panel ends here too.
    if (touch.Phase == TouchPhase::Ended && cover == Cover::None) hud.ShowEmotesPanel(false);
    if (!previews.IsAnyController()) return false;
  }
  const auto isObstacle = [](const auto& hit) {
    return hit.GetObject()->GetLayer() == Layers::Find("Obstacle");
  };
  if (_battle.IsSpecialUnit(ESpecialUnits::WALL) && std::ranges::any_of(hits, isObstacle)) {
    previews.RemoveSelectedUnit(previews.FindActiveSlot());
    return false;
  }
  for (const Engine::RayHit& hit : hits) {
    if (auto* castle = hit.GetObject()->Get<BattleTeamController>()) {
      TouchCastle(*castle, touch, cover);
      return false;
    }
    auto* lane = hit.GetObject()->Get<LaneController>();
    if (!lane) continue;
    if (previews.IsAnyController() && IsManaGhostingUnit()) return false;
    previews.ResetCastleSelection();
    if (!lane->IsColumn()) {
      if (!TouchLane(*lane, hit.Point, touch, cover)) return false;
      // On the line between two lanes the ray meets both, and a card is dropped only once.
      if (touch.Phase == TouchPhase::Ended) break;
    } else if (!_battle.IsSpecialUnit(ESpecialUnits::SPELL)) {
      _battle.GetBoard().AddToSelection(*lane);
    }
  }
  return true;
}

/// A preview follows the finger along the edge of the board, and is dropped there.
bool BoardTouch::TouchBeside(const Engine::Touch& touch, Cover cover) {
  if (touch.Phase == TouchPhase::Began && cover == Cover::None)
    _battle.GetDefenses().TouchPlatforms(
        Engine::Require(Engine::Camera::GetMain())->GetScreenRay(touch.Position));

  CardPreviews& previews = _battle.GetPreviews();
  CardPreviews::Slot* slot = previews.FindActiveSlot();
  const bool isOnBoard = previews.IsThereControllers(slot) && _currentLane;
  if (touch.Phase == TouchPhase::Ended && isOnBoard)
    _battle.GetDeployment().DropUnitAfterFingerReleased(_currentLane.Get(), _currentPoint);

  if (touch.Phase != TouchPhase::Moved && touch.Phase != TouchPhase::Stationary) return true;
  const bool isDragged =
      BattleController::GetPlayerHand()->IsCardDragging() || _battle.GetDeployment().IsDraggingCard;
  if (cover == Cover::HUD && !isDragged) {
    previews.RemoveSelectedUnit(slot);
    ForgetLane();
  } else if (isOnBoard) {
    if (IsManaGhostingUnit()) return isDragged;
    MoveToEdge(touch.Position);
    _battle.GetBoard().UnselectLanes();
    previews.UpdateUnitIntoLane(_currentLane.Get(), _currentPoint);
  }
  return true;
}

void BoardTouch::MoveToEdge(Vector2 screenPoint) {
  const Engine::Ray ray = Engine::Require(Engine::Camera::GetMain())->GetScreenRay(screenPoint);
  if (ray.Direction.Y >= 0) return;
  const Vector3 ground = ray.At(-ray.Origin.Y / ray.Direction.Y);
  LaneController& lane = _battle.GetBoard().GetLaneForId(BoardGeometry::GetNearestLane(ground.Z));
  if (_battle.IsSpecialUnit(ESpecialUnits::WALL) && IsWallAt(ground.X, lane)) return;
  _currentLane = &lane;
  _currentPoint = StepBackFromObstacles(ground, lane);
}

bool BoardTouch::IsWallAt(float x, const LaneController& lane) {
  constexpr float kLastCell = BoardGeometry::kCastleDistance - BoardGeometry::kCellSizeX / 2;
  const Engine::Camera& camera = *Engine::Require(Engine::Camera::GetMain());
  const Vector3 cell{std::clamp(x, -kLastCell, kLastCell), 0, lane.GetZ()};
  Engine::RayHit hit;
  return Engine::Physics::Cast(camera.GetScreenRay(camera.WorldToScreen(cell).Flat()), hit, Engine::kEndless,
                               Layers::MaskOf({"Obstacle"}));
}

void BoardTouch::TouchCastle(BattleTeamController& castle, const Engine::Touch& touch, Cover cover) {
  CardPreviews& previews = _battle.GetPreviews();
  if (cover == Cover::TopHUD) return previews.RemoveSelectedUnit(previews.FindActiveSlot());
  previews.AimAtCastle(castle);
  if (touch.Phase == TouchPhase::Ended)
    _battle.GetDeployment().DropUnitAfterFingerReleased(nullptr, _currentPoint);
}

bool BoardTouch::TouchLane(LaneController& lane, const Vector3& point, const Engine::Touch& touch,
                           Cover cover) {
  CardPreviews& previews = _battle.GetPreviews();
  CardDeployment& deployment = _battle.GetDeployment();
  _currentLane = &lane;
  if (touch.Phase == TouchPhase::Ended) deployment.DropUnitAfterFingerReleased(&lane, _currentPoint);
  if (!touch.IsDown()) return true;

  _currentPoint = StepBackFromObstacles(point, lane);
  if (!previews.IsThereControllers(previews.FindActiveSlot())) {
    if (cover == Cover::TopHUD) return false;
    previews.PrepareUnit(lane, _currentPoint);
    const bool isShown = previews.IsThereControllers(previews.FindActiveSlot());
    if (isShown && !BattleController::GetPlayerHand()->IsCardDragging()) deployment.IsDraggingCard = true;
  }
  previews.UpdateUnitIntoLane(&lane, _currentPoint);
  return true;
}

Vector3 BoardTouch::StepBackFromObstacles(Vector3 point, const LaneController& lane) const {
  const bool isSpell = _battle.IsSpecialUnit(ESpecialUnits::SPELL);
  if (isSpell && !_battle.IsSpecialUnit(ESpecialUnits::EGGSPROUTS)) return point;
  do {
    const Vector3 cell = _battle.GetPreviews().GetPlayerPosition(point, lane, !isSpell);
    if (!BattleBoard::IsThereObstacleInPos(cell, false)) break;
    // Left of the middle, snapping the edge again leads to the next cell by itself.
    point = {cell.X > 0 ? cell.X - BoardGeometry::kCellSizeX : cell.X, cell.Y, cell.Z};
  } while (point.X > -BoardGeometry::kCastleDistance);
  return point;
}

bool BoardTouch::IsManaGhostingUnit() const {
  return _battle.GetDeployment().IsWaitingForMana(
      CardPreviews::GetPlayedModel(BattleController::GetActiveDragonCard()));
}

}  // namespace KT
