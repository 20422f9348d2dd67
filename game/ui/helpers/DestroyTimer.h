#pragma once

#include "engine/scene/SceneObject.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// Destroys its object so many scaled seconds after its first frame.
class DestroyTimer final : public Component {
 public:
  void OnStart() override { Engine::Destroy(GetObject(), TimeDestroy); }

  float TimeDestroy = 4;

  BOOST_DESCRIBE_CLASS(DestroyTimer, (), (TimeDestroy), (), ())
};

}  // namespace KT
