#include "engine/scene/Quality.h"

namespace Engine {

Quality& Quality::Get() {
  static Quality quality;
  return quality;
}

}  // namespace Engine
