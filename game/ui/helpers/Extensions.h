#pragma once

#include "engine/scene/SceneObject.h"
#include "game/utils/EngineNames.h"

namespace Quarrow::Attributes {
class AttrDic;
}

// Small helpers that screens share.
namespace KT {

/// For the parts that a template may do without.
inline void SetActiveIfThere(const Ref<SceneObject>& object, bool isActive) {
  if (object) object->SetIsActive(isActive);
}

/// Of a price. The red of one that is too high is light enough to be read on a button.
inline Color GetPriceColor(bool canPay) {
  return canPay ? Color::White() : Color{1, 0.55f, 0.45f, 1};
}

/// Where an object stands in the coordinates of one above it, also while that has a scale of 0.
Vector3 GetPlaceWithin(const SceneObject& object, const SceneObject& above);

void ClearChildren(SceneObject& parent);
void CleanNameClone(SceneObject& object);
/// All objects below, depth-first, whose name begins with the prefix or is the beginning of it, as an empty
/// one is.
std::vector<SceneObject*> FindChildsByPrefix(const SceneObject& object, std::string_view prefix);

/// After so many seconds of game time, unless the component's object is deactivated first.
std::shared_ptr<RunningRoutine> ExecuteAfterDelay(Component& behaviour, float delay, Callback<void()> action);

/// Values of a dictionary that may be null or lack the key.
namespace Utils::Extensions::AttrExtensions {
std::string GetSafeStringValue(const Quarrow::Attributes::AttrDic* dic, std::string_view key);
int GetSafeIntValue(const Quarrow::Attributes::AttrDic* dic, std::string_view key);
bool GetSafeBoolValue(const Quarrow::Attributes::AttrDic* dic, std::string_view key);
}  // namespace Utils::Extensions::AttrExtensions

namespace Utils::Extensions::CastingOperatorsExtensions {

/// Whether the action was called.
template <class T, class Object, class Action>
bool DoIfCanCastTo(Object* object, Action action) {
  T* cast = dynamic_cast<T*>(object);
  if (cast) action(*cast);
  return cast != nullptr;
}

}  // namespace Utils::Extensions::CastingOperatorsExtensions

namespace Utils::MathUtils {

inline constexpr float EPSILON = 0.001f;

/// From 0 to one less than the count. Not for battles, whose chance must be the same everywhere.
std::size_t PickIndex(std::size_t count);

template <class List>
void Shuffle(List& list) {
  for (std::size_t count = std::size(list); count > 1; count--)
    std::swap(list[PickIndex(count)], list[count - 1]);
}

}  // namespace Utils::MathUtils

namespace Common::Misc::Helper {

/// In pixels.
Engine::Rect GetRectScreenMiddle(float width, float height);
inline float GetXScreenMiddle(float width) {
  return GetRectScreenMiddle(width, 0).X;
}
inline float GetYScreenMiddle(float height) {
  return GetRectScreenMiddle(0, height).Y;
}

/// The point that lies so far before the destination, coming from the start.
inline Vector3 GetPosAtDistance(const Vector3& posDestination, const Vector3& posStarting, float distance) {
  return posDestination - (posDestination - posStarting).Normalized() * distance;
}

}  // namespace Common::Misc::Helper
}  // namespace KT
