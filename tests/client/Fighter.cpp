#include "tests/client/Fighter.h"

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/World.h"
#include "engine/ui/UICamera.h"
#include "game/battle/driver/BattleCards.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/BattleTeamController.h"
#include "game/battle/driver/BoardGeometry.h"
#include "game/battle/screen/hand/PVZHUDDefensesPresenter.h"
#include "game/battle/screen/hand/ZIZPlayerDragonCardPresenter.h"

namespace Testing {
namespace {

using namespace Engine;
using namespace KT::BoardGeometry;
using KT::BattleController;
using KT::BuildMap::UI::ZIZ::ZIZDefenseSlotUIView;
using KT::BuildMap::UI::ZIZ::ZIZPlayerDragonCardPresenter;

constexpr int kFramesOfADrag = 6;
constexpr int kFramesOfThought = 12;

Vector2 Locate(const SceneObject& widget) {
  return Require(UICamera::FindFor(widget))
      ->GetCamera()
      ->WorldToScreen(widget.GetTransform().GetPosition())
      .Flat();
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
  if (offers.empty() || !_tactics.WantsTower(GetMana())) return false;
  const Vector2 point = Locate(*offers[_tactics.Pick(static_cast<int>(offers.size()))]->GetButtonObject());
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
           static_cast<float>(card->GetEnergyCost()) > GetMana() ||
           (_tactics.KeepsSpells() && IsSpell(*card));
  });
  if (cards.empty()) return;
  const ZIZPlayerDragonCardPresenter& card = *cards[_tactics.Pick(static_cast<int>(cards.size()))];
  const int ownColumns = BattleController::GetInstance()->GetPlayerTeam().GetColumnType() + 1;
  const Vector3 place = _tactics.ChoosePlace(IsSpell(card) ? kColumns : ownColumns);
  Drag(Locate(*card.GetObject()), Require(Camera::GetMain())->WorldToScreen(place).Flat());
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
