#pragma once

#include "framework/gui/animation/Effect.h"
#include "framework/gui/animation/Group.h"

namespace Quarrow::GUIAnimation {

/// The same kinds of blends for several targets, with one easing: an effect for each target and kind. The
/// kinds stand as action templates on an object below its items root. It plays as any other group; all else
/// here is for writing timelines.
class EffectsGroup final : public Group, public IBlendeableEffect {
 public:
  EffectsGroup() : IBlendeableEffect(true) {}

  void Refresh() override;
  void Invert(bool invertTime) override;
  void OnRemoved() override;
  void Copy(const Step& other) override;

  /// Made where there is none.
  Engine::SceneObject& GetTemplate();
  std::vector<Effect*> GetActionTemplates() const;
  /// Of exactly this class, or null.
  Effect* GetActionTemplate(const Engine::TypeInfo& actionType) const;
  bool ContainsActionType(const Engine::TypeInfo& actionType) const { return GetActionTemplate(actionType); }
  /// Gives the new action template; null where there is one already.
  Effect* AddActionType(const Engine::TypeInfo& actionType);
  bool RemoveActionType(const Engine::TypeInfo& actionType);
  /// Gives all effects of the class the values of its action template. False where there is none.
  bool OverrideAnimItemsByTemplate(const Engine::TypeInfo& actionType);

  const std::vector<Engine::Ref<Engine::SceneObject>>& GetTargets() const { return _targets; }
  bool ContainsTarget(Engine::SceneObject& target) const;
  /// False where it is there already.
  bool AddTarget(Engine::SceneObject& target);
  bool RemoveTarget(Engine::SceneObject& target);
  void CopySharedValuesToTarget(const Engine::SceneObject& target);

  /// Gives every child the group's easing, which is what plays. Throws at a child that is no blend.
  void OverrideEasing();
  void OverrideEasingOfTarget(const Engine::SceneObject&) { OverrideEasing(); }

 private:
  std::vector<Effect*> GetEffects();
  void CreateAction(const Engine::TypeInfo& actionType, Engine::SceneObject& target);

  Engine::OptionalRef<Engine::SceneObject> _actionTemplates;
  std::vector<Engine::Ref<Engine::SceneObject>> _targets;

  BOOST_DESCRIBE_CLASS(EffectsGroup, (Group, IBlendeableEffect), (), (), (_actionTemplates, _targets))
};

}  // namespace Quarrow::GUIAnimation
