#include "engine/ui/controls/EventTrigger.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<EventTrigger>("EventTrigger"); });

}  // namespace
}  // namespace Engine
