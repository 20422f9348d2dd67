#pragma once

#include "engine/scene/Component.h"
#include "game/utils/EngineNames.h"

namespace KT::Battle::Creatures {

/// The round stain below a dragon that casts no shadow of its own. It appears with its first frame.
class CreatureShadow final : public Component {
 public:
  static inline const Vector3 kSize{1.82f, 2.5f, 0};

  /// A configuration's `ShadowSize` for a figure of that scale; the usual size where it gives none.
  static Vector3 GetSize(const std::vector<float>& shadowSize, float scale);

  /// In a battle, the player's own dragons lean their shadows as they lean themselves.
  void SetIsZIZCombat(bool isPlayer) { _isZIZCombat = true, _isPlayer = isPlayer; }

  SceneObject* GetShadow() const { return _shadow.Get(); }
  void Show() { SetIsShown(true); }
  void Hide() { SetIsShown(false); }
  void Size(const Vector3& size = kSize);

  void OnStart() override;

 private:
  void SetIsShown(bool isShown);

  Ref<SceneObject> _shadow;
  Vector3 _size = kSize;
  bool _isShown = true;
  bool _isZIZCombat = false;
  bool _isPlayer = false;
};

}  // namespace KT::Battle::Creatures
