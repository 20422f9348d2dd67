#include "game/battle/sim/BehaviourControllers.h"

#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/units/spells/BattleSpellController.h"
#include "game/battle/units/towers/DefenseController.h"

namespace Game::DeterministicBattle::Controller {

void BaseBehaviorController::AddProperty(BehaviourProperty property) {
  const auto index = static_cast<std::size_t>(property);
  ++_properties[index];
  _overridden |= 1u << index;
  _unit->RefreshOverridden();
}

void BaseBehaviorController::RemoveProperty(BehaviourProperty property) {
  const auto index = static_cast<std::size_t>(property);
  if (_properties[index] == 0 || --_properties[index] > 0) return;
  _overridden &= ~(1u << index);
  _unit->RefreshOverridden();
}

void BaseBehaviorController::Join() {
  _unit->GetBehavioursToAdd().push_back(this);
  RegisterEvents();
  OnAttach();
}

DragonBehaviourController::DragonBehaviourController(BattleDragonController* dragon, std::string_view name)
    : BaseBehaviorController(dragon, dragon->GetModel(), name), _dragon(dragon), _model(dragon->GetModel()) {}

void DragonBehaviourController::RegisterEvents() {
  _dragon->OnDragonStateWillChange.Add(this, &DragonBehaviourController::DragonStateWillChangeTo);
  _dragon->OnDragonMovedToAnotherLane.Add(this, &DragonBehaviourController::DragonMovedToAnotherLane);
}

void DragonBehaviourController::UnRegisterStateChanges() {
  _dragon->OnDragonStateWillChange.Remove(this, &DragonBehaviourController::DragonStateWillChangeTo);
}

SpellBehaviourController::SpellBehaviourController(BattleSpellController* spell, std::string_view name)
    : BaseBehaviorController(spell, spell->GetModel(), name), _spell(spell), _model(spell->GetModel()) {}

DefenseBehaviourController::DefenseBehaviourController(DefenseController* defense, std::string_view name)
    : BaseBehaviorController(defense, defense->GetModel(), name),
      _defense(defense),
      _model(defense->GetModel()) {}

}  // namespace Game::DeterministicBattle::Controller
