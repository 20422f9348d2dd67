#include "engine/core/Watched.h"

namespace Engine {

const Handle<Life>& Watched::GetLife() const {
  if (!_life) {
    _life = Handle<Life>::Make();
    _life->_alive = !_gone;
  }
  return _life;
}

}  // namespace Engine
