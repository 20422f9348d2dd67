#include "game/battle/driver/CardPreviews.h"

#include "game/battle/driver/BattleBoard.h"
#include "game/battle/driver/BattleTeamController.h"
#include "game/battle/driver/BoardGeometry.h"
#include "game/battle/driver/CardDeployment.h"
#include "game/battle/driver/IBattleHUD.h"
#include "game/battle/sim/BattleLaneController.h"
#include "game/battle/sim/DeterministicBattleDataHelper.h"
#include "game/battle/view/bars/BattleLevelIndicator.h"
#include "game/battle/view/bars/Overlay.h"
#include "game/creatures/CreatureController.h"
#include "game/model/ZIZCombatConsts.h"
#include "game/model/cards/UnitUtils.h"

namespace KT {
namespace {

using BattleCards::AsDragon;
using BattleCards::AsSpell;
using BattleViews::BattleViewsHelper::ShowParticleFX;

constexpr char kLevelBarPath[] = "RadaZEzora/GUI/DragonBattleLevelIndicator";
constexpr char kPlainSpellArea[] = "PRP_DeployArea_1x1_01";
/// Above a ghost or a spell's area, in the interface's units.
constexpr float kIndicatorOffset = 90;
/// Formations are laid out in fifths of a tile.
constexpr float kFormationUnit = 0.2f;

std::vector<int> GetLanesOf(const DragonModel& model, const LaneController& dropLane) {
  return BoardGeometry::GetLanesOfVerticalGroup(model.GetBehaviorSetModel().VerticalGroup, dropLane.GetId());
}

/// Where the simulation will place it: a card without a formation of its own takes the common one.
Vector3 GetPlaceInFormation(const DragonModel& model, std::size_t member) {
  const auto place = [](float x, float y) {
    return Vector3(y * BoardGeometry::kCellSizeX, 0, x * BoardGeometry::kCellSizeY) * kFormationUnit;
  };
  const auto count = static_cast<std::size_t>(model.GetBehaviorSetModel().Group);
  if (model.BattleOffsetX.size() == count && model.BattleOffsetY.size() == count)
    return place(float(Engine::At(model.BattleOffsetX, member)),
                 float(Engine::At(model.BattleOffsetY, member)));
  const auto& point = ::Game::DeterministicBattle::DeterministicBattleDataHelper::GetPositionListBySpiral(
      static_cast<int>(count))[member];
  return place(float(point.x), float(point.y));
}

}  // namespace

// ---- what a card is ----

const UnitBaseModel* CardPreviews::GetPlayedModel(const IHandCard* card) {
  if (!card || !card->GetUnitInstance()) return nullptr;
  const UnitCard& unit =
      card->IsMirrorCard() ? card->GetUnitInstance()->MirrorAsDragon : card->GetUnitInstance();
  return unit ? unit->BaseModelRef : nullptr;
}

bool CardPreviews::IsSpecialUnit(ESpecialUnits kind, const IHandCard* card) {
  const DragonModel* dragon = AsDragon(GetPlayedModel(card));
  const SpellModel* spell = AsSpell(GetPlayedModel(card));
  switch (kind) {
    case ESpecialUnits::SPELL:
      return spell != nullptr;
    case ESpecialUnits::EGGSPROUTS:
      return spell && spell->BehaviorSet == ZIZCombatConsts::SpellFreeSpawn;
    case ESpecialUnits::WALL:
      return spell && spell->GetBehaviorSetModel().IsObstacle;
    case ESpecialUnits::PARTY:
      return dragon && !dragon->GetPartyGroup().empty();
    case ESpecialUnits::MIRROR:
      return spell && spell->BehaviorSet == ZIZCombatConsts::SpellMirror;
    case ESpecialUnits::TORNADO:
      return spell && spell->BehaviorSet == ZIZCombatConsts::SpellTornado;
  }
  return false;
}

// ---- slots ----

CardPreviews::Slot* CardPreviews::FindSlot(int position) {
  return position >= 0 && position < kSlots ? &Engine::At(_slots, position) : nullptr;
}

CardPreviews::Slot* CardPreviews::FindSlot(const IHandCard* card) {
  return card ? FindSlot(card->GetCurrentDeckPosition()) : nullptr;
}

bool CardPreviews::IsThereControllers(const Slot* slot) const {
  return slot && (!slot->Ghosts.empty() || slot->SpellTarget || _selectedCastle);
}

bool CardPreviews::IsAnyController() const {
  return std::ranges::any_of(_slots, [this](const Slot& slot) { return IsThereControllers(&slot); });
}

bool CardPreviews::GetLaneToDeploy(int unitModelId) const {
  const auto holdsCard = [unitModelId](const Slot& slot) {
    return slot.Unit && slot.Unit->BaseModelRef->Id == unitModelId;
  };
  const auto laneOf = [](const Ghost& ghost) { return ghost->GetLaneToDeploy(); };
  const auto slot = std::ranges::find_if(_slots, holdsCard);
  return slot != _slots.end() &&
         std::ranges::adjacent_find(slot->Ghosts, std::ranges::not_equal_to(), laneOf) != slot->Ghosts.end();
}

CardPreviews::Slot* CardPreviews::TakeActiveCard() {
  IBattleHand* hand = BattleController::GetPlayerHand();
  IHandCard* card = hand ? hand->GetCurrentCardActive() : nullptr;
  const UnitBaseModel* model = GetPlayedModel(card);
  Slot* slot = FindSlot(card);
  if (!model || !slot || _battle.GetDeployment().IsWaitingForMana(model)) return nullptr;

  const auto* owned = BattleCards::FindOwned(model);
  if (!owned && AsDragon(model)) return nullptr;
  slot->Unit = BattleCards::Make(model, owned ? owned->Level : 1);
  if (card->IsMirrorCard()) slot->Unit->MirrorAsDragon = BattleCards::Make(model, card->GetLevel());
  hand->UpdateCardToDeploy(*card);
  return slot;
}

// ---- building and moving ----

void CardPreviews::PrepareUnit(LaneController& lane, const Vector3& position) {
  Slot* slot = TakeActiveCard();
  if (!slot) return;
  if (const DragonModel* dragon = AsDragon(slot->Unit->BaseModelRef))
    PrepareDragonUnits(*slot, *dragon, lane);
  UpdateUnitIntoLane(&lane, position);
}

void CardPreviews::PrepareDragonUnits(Slot& slot, const DragonModel& model, const LaneController& lane) {
  Destroy(slot.Ghosts);
  const auto count = std::ssize(GetLanesOf(model, lane)) * model.GetBehaviorSetModel().Group;
  const DragonModel* member = &model;
  for (int i = 0, kind = 0, ofKind = 1; i < count; i++) {
    if (kind < std::ssize(model.GetPartyGroup())) {
      const auto* next =
          model.GetDragonModelFromParty(model.GetPartyBehaviors(), model.GetPartyGroup(), kind, ofKind);
      if (next) member = next;
    }
    CreatureController* ghost = CreatureController::LoadCreatureController(
        Make<Model::User::Dragons::DragonInstance>(member, BattleCards::kCopyId),
        CreatureAnimatorType::RadaZEzora, {}, member->BattleScale);
    ghost->SetCardId(model.Id);
    ghost->ShowPVZSShadow(member->GetMovementType() == DragonModel::MovementTargetingType::Flying, true);
    slot.Ghosts.emplace_back(ghost);
  }
  if (slot.Ghosts.empty()) return;
  ShowUnitIndicator(slot, *slot.Ghosts.front()->GetObject(), kIndicatorOffset);
  slot.DeployMarker.Recycle();
  slot.DeployMarker = ShowParticleFX(model.GetBehaviorSetModel().FXDeploy, Vector3());
  slot.DeployMarker.SetEuler({0, 90, 0});
}

void CardPreviews::UpdateUnitIntoLane(LaneController* lane, const Vector3& position) {
  const IBattleHand* hand = BattleController::GetPlayerHand();
  Slot* slot = FindSlot(hand ? hand->GetCurrentCardActive() : nullptr);
  if (!slot || !slot->Unit) return;
  const SpellModel* spell = AsSpell(slot->Unit->BaseModelRef);
  if (spell && _selectedCastle) {
    if (!slot->Indicator) ShowUnitIndicator(*slot, *_selectedCastle->GetObject(), 0);
  } else if (lane && spell) {
    MoveSpellArea(*slot, *spell, *lane, position);
  } else if (lane) {
    MoveGhosts(*slot, *AsDragon(slot->Unit->BaseModelRef), *lane, position);
  }
}

Vector3 CardPreviews::GetPlayerPosition(const Vector3& position, const LaneController& lane,
                                        bool units) const {
  const float limit = units ? _battle.GetPlayerTeam().GetXClamppedPosition() : BoardGeometry::kCastleDistance;
  return BoardGeometry::GetPlayerPosition(position.X, lane.GetZ(), limit);
}

void CardPreviews::MoveGhosts(Slot& slot, const DragonModel& model, const LaneController& dropLane,
                              const Vector3& position) {
  const std::vector<int> laneIds = GetLanesOf(model, dropLane);
  auto ghost = slot.Ghosts.begin();
  for (const int laneId : laneIds) {
    LaneController& lane = _battle.GetBoard().GetLaneForId(laneId);
    _battle.GetBoard().AddToSelection(lane);
    for (std::size_t member = 0; member < slot.Ghosts.size() / laneIds.size(); member++, ghost++) {
      const Vector3 place = GetPlayerPosition(position, lane, true) + GetPlaceInFormation(model, member);
      (*ghost)->SetLaneToDeploy(laneId);
      (*ghost)->GetTransform().SetPosition(place);
      slot.DeployMarker.SetPosition(place);
    }
  }
}

void CardPreviews::MoveSpellArea(Slot& slot, const SpellModel& model, const LaneController& lane,
                                 const Vector3& position) {
  const auto& behavior = model.GetBehaviorSetModel();
  const bool isTornado = model.BehaviorSet == ZIZCombatConsts::SpellTornado;
  // Beside the board's edge a tornado has only one neighbouring lane to pull from.
  const bool isAtEdge = isTornado && (lane.GetId() == 1 || lane.GetId() == BoardGeometry::kLanes);
  const bool isPlain = behavior.FXDeployArea.empty() || behavior.FXDeployArea.front().empty();
  const std::string name = isPlain ? kPlainSpellArea : Engine::At(behavior.FXDeployArea, isAtEdge ? 1 : 0);

  if (!slot.SpellTarget) slot.SpellTarget = Engine::Create("SpellTarget");
  if (!slot.Indicator) ShowUnitIndicator(slot, *slot.SpellTarget, kIndicatorOffset);
  if (slot.SpellAreaName != name) {
    slot.SpellArea.Recycle();
    slot.SpellArea = ShowParticleFX(slot.SpellAreaName = name, Vector3());
  }
  const Vector3 place = BoardGeometry::GetSpellPosition(position.X, lane.GetZ(), behavior, isTornado);
  slot.SpellTarget->GetTransform().SetPosition(place);
  slot.SpellArea.SetPosition(place);
  slot.SpellArea.SetEuler({0, isAtEdge && lane.GetId() != 1 ? 180.f : 0.f, 0});
  if (slot.SpellArea && isPlain) {
    // The plain marker is one tile, and a spell reaches so many half tiles to each side.
    constexpr float kHalfTile = ::Game::DeterministicBattle::Controller::BattleLaneController::kHalfTileSize;
    slot.SpellArea->GetTransform().SetLocalScale({static_cast<float>(behavior.HitSegment) / kHalfTile, 1,
                                                  static_cast<float>(behavior.HitSegmentY) / kHalfTile});
  }
}

void CardPreviews::AimAtCastle(BattleTeamController& castle) {
  // A spell that is still on its way to the castle has marked it, too.
  const Slot* active = FindActiveSlot();
  if (_selectedCastle.Get() == &castle && active && active->Unit) return;
  Slot* slot = TakeActiveCard();
  if (!slot) return;
  ResetCastleSelection();
  _selectedCastle = &castle;
  castle.HighlightCastle(true);
  DestroySpellFX(*slot);
  ShowUnitIndicator(*slot, *castle.GetObject(), 0);
}

void CardPreviews::ResetCastleSelection() {
  if (!_selectedCastle) return;
  std::exchange(_selectedCastle, nullptr)->HighlightCastle(false);
  // The name goes with the spell, wherever that is put next.
  if (Slot* slot = FindActiveSlot(); slot && slot->Unit && AsSpell(slot->Unit->BaseModelRef))
    DestroyLevelIndicator(*slot);
}

// ---- the name above ----

void CardPreviews::ShowUnitIndicator(Slot& slot, SceneObject& target, float offset) const {
  DestroyLevelIndicator(slot);
  SceneObject* view = BattleViews::ShowOver(target, kLevelBarPath, offset);
  if (!view) return;
  const auto& unit = *slot.Unit;
  const UnitBaseModel& model = *unit.BaseModelRef;
  BattleLevelIndicator& indicator = *Engine::Require(view->Get<BattleLevelIndicator>());
  view->GetTransform().SetLocalScale(Vector3::One() * indicator.GetBattleScale());
  indicator.IsDragon = true;
  indicator.IsMirror = unit.MirrorAsDragon != nullptr;
  indicator.UnitBaseModel = &model;
  indicator.ManaCost = BattleCards::GetCost(slot.Unit);
  indicator.SetLevel(_battle.GetTournamentCardLevel(model.Id, unit.Level, 1, unit.MirrorAsDragon));
  indicator.SetDragonName(Model::Game::User::UnitUtils::LocalizedFriendlyName(model));
  indicator.SetActive(true);
  slot.Indicator = &indicator;
}

void CardPreviews::UpdateManaLabel() {
  if (const Slot* slot = FindActiveSlot(); slot && slot->Indicator)
    slot->Indicator->UpdateManaLabel(static_cast<int>(_battle.GetPlayerTeam().GetEnergy()));
}

// ---- taking them away ----

void CardPreviews::RemoveSelectedUnit(Slot* slot) {
  _battle.GetBoard().UnselectLanes();
  if (slot && slot->Unit && _battle.GetDeployment().IsWaitingForMana(slot->Unit->BaseModelRef)) return;
  if (slot) Clear(*slot);
  ResetCastleSelection();
}

void CardPreviews::Clear(Slot& slot) {
  Destroy(slot.Ghosts);
  DestroySpellFX(slot);
  DestroyLevelIndicator(slot);
  slot.Unit = nullptr;
}

void CardPreviews::DestroyLevelIndicator(Slot& slot) {
  if (slot.Indicator) Engine::Destroy(slot.Indicator->GetObject());
  slot.DeployMarker.Recycle();
}

void CardPreviews::DestroySpellFX(Slot& slot) {
  Engine::Destroy(slot.SpellTarget);
  // The next user of the copy expects it at its own size.
  if (slot.SpellArea && slot.SpellAreaName == kPlainSpellArea)
    slot.SpellArea->GetTransform().SetLocalScale(Vector3::One());
  slot.SpellArea.Recycle();
  slot.SpellAreaName.clear();
}

void CardPreviews::Destroy(std::vector<Ghost>& ghosts) {
  for (const Ghost& ghost : std::exchange(ghosts, {})) {
    if (ghost) ghost->ForceDestroyCreature();
  }
}

}  // namespace KT
