#include "framework/gui/animation/EffectsGroup.h"

#include "framework/gui/animation/support/AnchorUtility.h"
#include "framework/gui/animation/support/StepsManager.h"

namespace Quarrow::GUIAnimation {

using Engine::Ref;
using Engine::SceneObject;
using Engine::TypeInfo;

void EffectsGroup::Refresh() {
  Group::Refresh();
  GetTemplate();
}

void EffectsGroup::Invert(bool invertTime) {
  Group::Invert(invertTime);
  InvertEasing();
}

void EffectsGroup::OnRemoved() {
  Group::OnRemoved();
  _targets.clear();
  Engine::Destroy(_actionTemplates);
}

void EffectsGroup::Copy(const Step& other) {
  // The action templates go with the items root that this replaces.
  Group::Copy(other);
  const auto& source = dynamic_cast<const EffectsGroup&>(other);
  _targets = source._targets;
  for (const Effect* action : source.GetActionTemplates())
    AddStep(GetTemplate(), action->GetType()).Copy(*action);
  CopyEasing(source);
}

std::vector<Effect*> EffectsGroup::GetEffects() {
  return GetItemsRoot().GetAll<Effect>();
}

void EffectsGroup::CreateAction(const TypeInfo& actionType, SceneObject& target) {
  const int slot = static_cast<int>(GetAnimItems().size());
  const std::string name = target.GetName() + " - " + StepsManager::GetStepName(actionType);
  auto& action = dynamic_cast<Effect&>(*AddAnimationItem(actionType, name));
  action.SetSlot(slot);
  action.SetTarget(&target);
  action.SetOrCreateDefaultValues();
}

// ---- the kinds of effects

SceneObject& EffectsGroup::GetTemplate() {
  SceneObject& root = GetItemsRoot();
  if (!_actionTemplates)
    _actionTemplates = AnchorUtility::CreateParentTransform("_Template" + GetStepName(), &root);
  if (_actionTemplates->GetParent() != &root) _actionTemplates->SetParent(&root, false);
  return *_actionTemplates;
}

std::vector<Effect*> EffectsGroup::GetActionTemplates() const {
  return _actionTemplates ? _actionTemplates->GetAll<Effect>() : std::vector<Effect*>();
}

Effect* EffectsGroup::GetActionTemplate(const TypeInfo& actionType) const {
  for (Effect* action : GetActionTemplates()) {
    if (&action->GetType() == &actionType) return action;
  }
  return nullptr;
}

Effect* EffectsGroup::AddActionType(const TypeInfo& actionType) {
  if (ContainsActionType(actionType)) return nullptr;
  auto& action = dynamic_cast<Effect&>(AddStep(GetTemplate(), actionType));
  action.SetIsEnabled(false);
  for (const Ref<SceneObject>& target : _targets) {
    if (target) CreateAction(actionType, *target);
  }
  return &action;
}

bool EffectsGroup::RemoveActionType(const TypeInfo& actionType) {
  Effect* action = GetActionTemplate(actionType);
  if (!action) return false;
  for (Effect* effect : GetEffects()) {
    if (&effect->GetType() == &actionType) DestroyStep(*effect);
  }
  DestroyStep(*action);
  RefreshAnimation();
  return true;
}

bool EffectsGroup::OverrideAnimItemsByTemplate(const TypeInfo& actionType) {
  const Effect* action = GetActionTemplate(actionType);
  if (!action) return false;
  for (Effect* effect : GetEffects()) {
    if (&effect->GetType() == &actionType) effect->CopyActionValues(*action);
  }
  return true;
}

// ---- the targets

bool EffectsGroup::ContainsTarget(SceneObject& target) const {
  return std::ranges::count(_targets, Ref(&target)) > 0;
}

bool EffectsGroup::AddTarget(SceneObject& target) {
  if (ContainsTarget(target)) return false;
  _targets.push_back(&target);
  for (const Effect* action : GetActionTemplates()) CreateAction(action->GetType(), target);
  CopySharedValuesToTarget(target);
  OverrideEasing();
  return true;
}

bool EffectsGroup::RemoveTarget(SceneObject& target) {
  for (Effect* effect : GetEffects()) {
    if (effect->GetTarget() == &target) DestroyStep(*effect);
  }
  std::erase(_targets, Ref(&target));
  RefreshAnimation();
  return true;
}

void EffectsGroup::CopySharedValuesToTarget(const SceneObject& target) {
  for (Effect* effect : GetEffects()) {
    const Effect* action = GetActionTemplate(effect->GetType());
    if (action && effect->GetTarget() == &target) effect->CopySharedValues(*action);
  }
}

void EffectsGroup::OverrideEasing() {
  for (Step* item : GetAnimItems()) dynamic_cast<BlendEffect&>(*item).CopyEasing(*this);
}

}  // namespace Quarrow::GUIAnimation
