#pragma once

#include <memory>

namespace Engine {

/// Holds an object until the next frame begins, for what is released from inside its own callback.
void Park(std::shared_ptr<void> object);

}  // namespace Engine
