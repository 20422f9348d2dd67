#include "engine/scene/Park.h"

#include "engine/scene/World.h"

namespace Engine {

void Park(std::shared_ptr<void> object) {
  if (object) World::Get().Post([parked = std::move(object)] {});
}

}  // namespace Engine
