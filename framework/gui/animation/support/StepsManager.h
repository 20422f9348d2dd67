#pragma once

#include <deque>
#include <string>

#include "framework/gui/animation/support/StepMonitor.h"

namespace Quarrow::GUIAnimation {

struct StepData {
  const Engine::TypeInfo* StepType;
  bool ConfigurableInEditor = false;
  bool AutoAddOnChange = false;
};

struct StepMonitorData {
  const Engine::TypeInfo* StepType;
  MonitorType StepMonitorType;
};

/// The kinds of steps that a timeline's author is offered, and their names for people.
namespace StepsManager {

const std::deque<StepData>& GetBlendStepsData();
const std::deque<StepData>& GetTriggerStepsData();
const std::deque<StepMonitorData>& GetBlendMonitorsData();

// These give null for a class that isn't listed.
const StepData* GetBlendStepData(const Engine::TypeInfo& type);
const StepData* GetInstantStepData(const Engine::TypeInfo& type);
const StepMonitorData* GeMonitorData(std::type_index monitorType);
/// The class's full name where it has no other.
std::string GetStepName(const Engine::TypeInfo& type);

// These do nothing for a class that is in their list. One that has a name already keeps it: they then add the
// class, and throw.
void AddBlendingStepData(const Engine::TypeInfo& type, const std::string& visibleName = {});
void AddTriggerStepData(const Engine::TypeInfo& type, const std::string& visibleName = {});
void AddMonitorStepData(const Engine::TypeInfo& type, const MonitorType& monitorType);

}  // namespace StepsManager
}  // namespace Quarrow::GUIAnimation
