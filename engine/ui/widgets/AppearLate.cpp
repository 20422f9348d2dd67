#include "engine/ui/widgets/AppearLate.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/scene/World.h"
#include "engine/ui/widgets/Area.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<AppearLate>("AppearLate"); });

}  // namespace

void AppearLate::OnEnable() {
  _time = 0;
  Require(Get<Area>())->SetAlpha(0);
}

void AppearLate::OnFrame() {
  if (_time >= kDelay + kFadeTime) return;
  _time += World::Get().GetTime().GetUnscaledDelta();
  Require(Get<Area>())->SetAlpha(std::clamp((_time - kDelay) / kFadeTime, 0.f, 1.f));
}

}  // namespace Engine
