#include "engine/ui/controls/EventTrigger.h"

namespace Engine {
namespace {

const Registration registration([] { Register<EventTrigger>("EventTrigger"); });

}  // namespace
}  // namespace Engine
