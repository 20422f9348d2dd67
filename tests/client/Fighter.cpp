#include "tests/client/Fighter.h"

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/World.h"
#include "engine/ui/UICamera.h"
#include "game/battle/driver/BattleCards.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/BattleTeamController.h"
#include "game/battle/driver/BoardGeometry.h"
#include "game/battle/sim/MapController.h"
#include "game/ui/battle/hand/PVZHUDDefensesPresenter.h"
#include "game/ui/battle/hand/ZIZPlayerDragonCardPresenter.h"

namespace Testing {
namespace {

using namespace Engine;
using namespace KT::BoardGeometry;
using KT::BattleController;
using KT::BuildMap::UI::ZIZ::ZIZDefenseSlotUIView;
using KT::BuildMap::UI::ZIZ::ZIZPlayerDragonCardPresenter;

constexpr int kFramesOfADrag = 6;
constexpr int kFramesOfThought = 12;
/// With more mana than this, one time in four goes to a tower.
constexpr int kManaForATower = 4;

Vector2 Locate(const SceneObject& widget) {
  return Require(UICamera::FindFor(widget))
      ->GetCamera()
      ->WorldToScreen(widget.GetTransform().GetPosition())
      .Flat();
}

/// The middle of a column, which counts from 0 and the player's castle.
float GetColumnX(int column) {
  return -kCastleDistance + kCellSizeX * (static_cast<float>(column) + 0.5f);
}

/// Where it is worth to fight: at the enemy's dragon that has come nearest to the player's castle, or beside
/// the player's own that is nearest to the other one.
std::optional<Vector3> FindFront() {
  const BattleController& battle = *BattleController::GetInstance();
  std::optional<Vector3> intruder, vanguard;
  for (auto* lane : battle.GetMap()->GetLanes()) {
    for (const auto* dragon : lane->GetDragons()) {
      const Vector3 point = ToScene(dragon->GetPosition(), battle.IsLeftsidePlayer());
      if (dragon->GetTeamModel()->GetIdx() == battle.GetPlayerTeamIdx()) {
        if (!vanguard || point.X > vanguard->X) vanguard = point;
      } else {
        if (!intruder || point.X < intruder->X) intruder = point;
      }
    }
  }
  return intruder && intruder->X < 0 ? intruder : vanguard;
}

bool IsSpell(const ZIZPlayerDragonCardPresenter& card) {
  return KT::BattleCards::AsSpell(&card.GetModel());
}

float GetMana() {
  return BattleController::GetInstance()->GetPlayerTeam().GetEnergy();
}

}  // namespace

bool Fighter::CanFight() {
  const BattleController* battle = BattleController::GetInstance();
  return battle && battle->IsRunningBattle() && BattleController::GetPlayerHand();
}

void Fighter::Move() {
  if (CanFight() && !BuildTower()) PlayCard();
  for (int i = 0; i < kFramesOfThought; i++) _nextFrame();
}

bool Fighter::BuildTower() {
  std::vector<ZIZDefenseSlotUIView*> offers = FindAll<ZIZDefenseSlotUIView>();
  std::erase_if(offers, [](const ZIZDefenseSlotUIView* offer) {
    return !offer->IsShown() || !offer->IsOffering() || !offer->GetButtonObject();
  });
  if (offers.empty() || GetMana() <= kManaForATower || Pick(4) > 0) return false;
  const Vector2 point = Locate(*offers[Pick(static_cast<int>(offers.size()))]->GetButtonObject());
  for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
    Input::Get().ReportTouch(0, phase, point);
    _nextFrame();
  }
  return true;
}

void Fighter::PlayCard() {
  std::vector<ZIZPlayerDragonCardPresenter*> cards = FindAll<ZIZPlayerDragonCardPresenter>();
  std::erase_if(cards, [this](const ZIZPlayerDragonCardPresenter* card) {
    return card->IsEmpty() || !card->CanBeClicked() ||
           static_cast<float>(card->GetEnergyCost()) > GetMana() || (_hasPlan && IsSpell(*card));
  });
  if (cards.empty()) return;
  const ZIZPlayerDragonCardPresenter& card = *cards[Pick(static_cast<int>(cards.size()))];
  const int ownColumns = BattleController::GetInstance()->GetPlayerTeam().GetColumnType() + 1;
  Drag(Locate(*card.GetObject()), ChooseTile(IsSpell(card) ? kColumns : ownColumns));
}

Vector2 Fighter::ChooseTile(int columns) {
  Vector3 tile{GetColumnX(Pick(columns)), 0,
               kCellSizeY * (static_cast<float>(Pick(kLanes)) + 0.5f - kLanes / 2)};
  if (const auto front = _hasPlan ? FindFront() : std::nullopt)
    tile = {std::min(front->X, GetColumnX(columns - 1)), 0, front->Z};
  return Require(Camera::GetMain())->WorldToScreen(tile).Flat();
}

void Fighter::Drag(Vector2 from, Vector2 to) {
  const auto touch = [this](TouchPhase phase, Vector2 point) {
    Input::Get().ReportTouch(0, phase, point);
    _nextFrame();
  };
  touch(TouchPhase::Began, from);
  for (int i = 1; i <= kFramesOfADrag; i++)
    touch(TouchPhase::Moved, Lerp(from, to, static_cast<float>(i) / kFramesOfADrag));
  _nextFrame();
  touch(TouchPhase::Ended, to);
}

}  // namespace Testing
