#include "engine/ui/widgets/AppearLate.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/scene/World.h"
#include "engine/ui/widgets/Area.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<AppearLate>("AppearLate"); });

constexpr float kLongestFrame = 0.1f;

}  // namespace

void AppearLate::OnEnable() {
  if (_lastFrame == World::Get().GetTime().GetFrame()) return;
  _time = 0;
  Require(Get<Area>())->SetAlpha(0);
}

void AppearLate::OnDisable() {
  _lastFrame = World::Get().GetTime().GetFrame();
}

void AppearLate::OnFrame() {
  if (_time >= kDelay + kFadeTime) return;
  // A screen that opens may take so long that its first frames would pass for a wait.
  _time += std::min(World::Get().GetTime().GetUnscaledDelta(), kLongestFrame);
  Require(Get<Area>())->SetAlpha(std::clamp((_time - kDelay) / kFadeTime, 0.f, 1.f));
}

}  // namespace Engine
