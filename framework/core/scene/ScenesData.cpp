#include "framework/core/scene/ScenesData.h"

#include "engine/resources/Assets.h"

namespace Quarrow::Utils {

ENGINE_REGISTER([] { Engine::Register<ScenesData>("Quarrow.Utils.ScenesData"); });

ScenesData& ScenesData::GetInstance() {
  static std::shared_ptr<ScenesData> instance;
  if (!instance || instance->IsGone()) instance = Engine::Assets::Get().Load<ScenesData>("ScenesData");
  if (!instance) instance = Engine::Make<ScenesData>();
  return *instance;
}

}  // namespace Quarrow::Utils
