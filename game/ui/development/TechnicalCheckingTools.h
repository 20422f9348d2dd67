#pragma once

#include <memory>
#include <string>

#include "engine/ui/canvas/EventSystem.h"
#include "game/utils/EngineNames.h"

namespace Engine {
class Material;
}

namespace KT {

/// Switches for finding out what slows a device down. They act on the active objects of all scenes.
namespace TechnicalCheckingTools {

// Flags that are kept in the preferences. Both are on until they are set.
inline constexpr char kEnabledDragons[] = "EnabledDragons";
inline constexpr char kEnabledBuildings[] = "EnabledBuildings";
bool IsFlagEnabled(std::string_view flagName, bool defaultValue = true);
void SetFlagValue(std::string_view flagName, bool value);

void ReplaceMaterials(const std::shared_ptr<Engine::Material>& newMaterial);
void ReplaceShaders(const std::string& shader);
/// The models that have joints.
void HideSkinnedMeshes();
void ShowSkinnedMeshes();
void HideGUI();
/// Brings back what `HideGUI` hid.
void ShowGUI();

}  // namespace TechnicalCheckingTools

namespace SkeletonChecker {

/// A line for each bone of the reference that the other skeleton lacks; empty where it has all.
std::string Check(const SceneObject& skeletonReference, const SceneObject& skeletonToCheck);

}  // namespace SkeletonChecker

/// Knows whether it is held down, for a development menu to ask.
class AdminPanelButton final : public Component, public Engine::PointerListener {
 public:
  bool IsDown() const { return _isDown; }
  void OnPointerDown(Engine::PointerEvent&) override { _isDown = true; }
  void OnPointerUp(Engine::PointerEvent&) override { _isDown = false; }

 private:
  bool _isDown = false;
};

}  // namespace KT
