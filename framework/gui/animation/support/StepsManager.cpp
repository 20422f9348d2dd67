/*
 * Keeps one registry, shared by the whole program, of the effect classes a timeline can use:
 * blends, triggers, the monitors that watch their values, and names for display. It fills itself
 * with its own classes when it is first asked for, and the Add functions extend it later. Lookups
 * go by the address of a class's TypeInfo, so callers must pass the engine's own object for the
 * class, and that object must live as long as the registry is used.
 */
#include "framework/gui/animation/support/StepsManager.h"

#include <map>

#include "framework/gui/animation/EffectsGroup.h"
#include "framework/gui/animation/effects/GraphicEffects.h"
#include "framework/gui/animation/effects/PivotEffects.h"
#include "framework/gui/animation/effects/TransformEffects.h"
#include "framework/gui/animation/effects/TriggerEffects.h"

namespace Quarrow::GUIAnimation::StepsManager {
namespace {

using Engine::TypeInfo;

// The lists are deques because callers are handed pointers and references into them: appending to
// a deque leaves its elements where they are, while a vector could move them.
struct Registry {
  std::deque<StepData> Blends;
  std::deque<StepData> Triggers;
  std::deque<StepMonitorData> Monitors;
  std::map<const TypeInfo*, std::string> Names;

  /// Also makes the class known to templates.
  template <class T>
  const TypeInfo* Name(const char* className, const char* visibleName) {
    const TypeInfo* type = &Engine::Register<T>(std::string("Quarrow.GUIAnimation.") + className);
    Names[type] = visibleName;
    return type;
  }
  template <class... T>
  void Watch() {
    (Monitors.push_back({&Engine::TypeOf<T>(), MonitorType::Of<typename T::TargetValueMonitor>()}), ...);
  }

  // This runs while the static in GetRegistry is being initialised, so nothing here may call
  // GetRegistry again. Name and Watch work on the members directly.
  Registry() {
    Name<Group>("Group", "Group");
    Name<EffectsGroup>("EffectsGroup", "Transition");
    Name<Effect>("Effect", "Effect");
    Name<BlendEffect>("BlendEffect", "Blend Effect");
    Name<TriggerEffect>("TriggerEffect", "Trigger Effect");
    // Name runs for each entry as the list is built, so one line both names a class and lists it.
    // The flag sets ConfigurableInEditor.
    Blends = {{Name<AnchorsEffect>("AnchorsEffect", "Anchors"), true},
              {Name<PositionEffect>("PositionEffect", "Position"), true},
              {Name<ScaleEffect>("ScaleEffect", "Scale")},
              {Name<RotationEffect>("RotationEffect", "Rotation")},
              {Name<ColorEffect>("ColorEffect", "Color")},
              {Name<OpacityEffect>("OpacityEffect", "Opacity")},
              {Name<UniformEffect>("UniformEffect", "Uniform"), true},
              {Name<TransformEffect>("TransformEffect", "Transform"), true}};
    Triggers = {{Name<ParticleSpawnerEffect>("ParticleSpawnerEffect", "Particle Spawner")},
                {Name<GameObjectEnablerEffect>("GameObjectEnablerEffect", "Object Enabler")},
                {Name<ParticlePlayerEffect>("ParticlePlayerEffect", "Particle Player")},
                {Name<ParticleStopperEffect>("ParticleStopperEffect", "Particle Stopper")},
                {Name<CallbackEffect>("CallbackEffect", "Callback")},
                {Name<AnimatorEffect>("AnimatorEffect", "Animator")}};
    // UniformEffect is a blend but gets no monitor here. If two effects have the same monitor
    // class, GeMonitorData gives the one that stands first.
    Watch<TransformEffect, AnchorsEffect, PositionEffect, ScaleEffect, RotationEffect, ColorEffect,
          OpacityEffect>();
  }
};

Registry& GetRegistry() {
  static Registry registry;
  return registry;
}

ENGINE_REGISTER([] { GetRegistry(); });

template <class Entry>
const Entry* Find(const std::deque<Entry>& entries, const TypeInfo& type) {
  const auto found = std::ranges::find(entries, &type, &Entry::StepType);
  return found == entries.end() ? nullptr : &*found;
}

void AddStepData(std::deque<StepData>& steps, const TypeInfo& type, const std::string& visibleName) {
  if (Find(steps, type)) return;
  // The entry goes in before the name is tried, so it stays when the throw comes, and a second
  // call returns at the check above. Adding ScaleEffect as a trigger does this: it isn't in that
  // list, but has its name from the blends.
  steps.push_back({&type});
  if (!GetRegistry().Names.emplace(&type, visibleName.empty() ? type.FullName : visibleName).second)
    throw Engine::DuplicateKeyError(type.FullName + " has a name already.");
}

}  // namespace

const std::deque<StepData>& GetBlendStepsData() {
  return GetRegistry().Blends;
}

const std::deque<StepData>& GetTriggerStepsData() {
  return GetRegistry().Triggers;
}

const std::deque<StepMonitorData>& GetBlendMonitorsData() {
  return GetRegistry().Monitors;
}

const StepData* GetBlendStepData(const TypeInfo& type) {
  return Find(GetRegistry().Blends, type);
}

const StepData* GetInstantStepData(const TypeInfo& type) {
  return Find(GetRegistry().Triggers, type);
}

const StepMonitorData* GeMonitorData(std::type_index monitorType) {
  for (const StepMonitorData& entry : GetRegistry().Monitors) {
    if (entry.StepMonitorType.Index == monitorType) return &entry;
  }
  return nullptr;
}

std::string GetStepName(const TypeInfo& type) {
  const auto found = GetRegistry().Names.find(&type);
  return found == GetRegistry().Names.end() ? type.FullName : found->second;
}

void AddBlendingStepData(const TypeInfo& type, const std::string& visibleName) {
  AddStepData(GetRegistry().Blends, type, visibleName);
}

void AddTriggerStepData(const TypeInfo& type, const std::string& visibleName) {
  AddStepData(GetRegistry().Triggers, type, visibleName);
}

// A class that is listed keeps its first monitor type, even if the call brings a different one.
void AddMonitorStepData(const TypeInfo& type, const MonitorType& monitorType) {
  if (!Find(GetRegistry().Monitors, type)) GetRegistry().Monitors.push_back({&type, monitorType});
}

}  // namespace Quarrow::GUIAnimation::StepsManager
