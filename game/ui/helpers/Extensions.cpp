#include "game/ui/helpers/Extensions.h"

#include "engine/render/Screen.h"
#include "framework/attributes/AttrDic.h"
#include "framework/core/math/RandomUtils.h"

namespace KT {
namespace {

Routine DoExecuteAfterDelay(float delay, Callback<void()> action) {
  co_yield Seconds{delay};
  action();
}

}  // namespace

Vector3 GetPlaceWithin(const SceneObject& object, const SceneObject& above) {
  Vector3 point;
  for (const SceneObject* step = &object; step != &above; step = step->GetParent()) {
    if (!step) return above.GetTransform().ToLocal(point);
    const Engine::Transform& place = step->GetTransform();
    point = place.GetLocalPosition() + place.GetLocalRotation() * Scale(point, place.GetLocalScale());
  }
  return point;
}

void ClearChildren(SceneObject& parent) {
  for (SceneObject* child : parent.GetChildren()) Engine::Destroy(child);
}

void CleanNameClone(SceneObject& object) {
  constexpr std::string_view kMark = "(Clone)";
  std::string name = object.GetName();
  for (std::size_t place = 0; (place = name.find(kMark, place)) != name.npos;)
    name.erase(place, kMark.size());
  object.SetName(std::move(name));
}

std::vector<SceneObject*> FindChildsByPrefix(const SceneObject& object, std::string_view prefix) {
  std::vector<SceneObject*> found;
  for (SceneObject* child : object.GetChildren()) {
    if (child->GetName().starts_with(prefix) || prefix.starts_with(child->GetName())) found.push_back(child);
    std::ranges::copy(FindChildsByPrefix(*child, prefix), std::back_inserter(found));
  }
  return found;
}

std::shared_ptr<RunningRoutine> ExecuteAfterDelay(Component& behaviour, float delay,
                                                  Callback<void()> action) {
  return behaviour.Run(DoExecuteAfterDelay(delay, std::move(action)));
}

namespace Utils::Extensions::AttrExtensions {

using Quarrow::Attributes::AttrDic;

std::string GetSafeStringValue(const AttrDic* dic, std::string_view key) {
  return dic && dic->ContainsKey(key) ? dic->GetValue(key)->ToString() : std::string();
}

int GetSafeIntValue(const AttrDic* dic, std::string_view key) {
  return dic && dic->ContainsKey(key) ? dic->GetValue(key)->ToInt() : 0;
}

bool GetSafeBoolValue(const AttrDic* dic, std::string_view key) {
  return dic && dic->ContainsKey(key) && dic->GetValue(key)->ToBool();
}

}  // namespace Utils::Extensions::AttrExtensions

std::size_t Utils::MathUtils::PickIndex(std::size_t count) {
  return static_cast<std::size_t>(Quarrow::Utils::RandomUtils::Range(0, static_cast<int>(count)));
}

Engine::Rect Common::Misc::Helper::GetRectScreenMiddle(float width, float height) {
  const Vector2 screen = Engine::Screen::GetSize();
  return {(screen.X - width) / 2, (screen.Y - height) / 2, width, height};
}

}  // namespace KT
