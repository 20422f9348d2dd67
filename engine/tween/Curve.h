#pragma once

#include "engine/core/math/Vector.h"
#include "engine/resources/Resource.h"

namespace Engine {

/// The named ways from 0 to 1.
enum class Ease : int {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InQuart,
  OutQuart,
  InOutQuart,
  InQuint,
  OutQuint,
  InOutQuint,
  InExpo,
  OutExpo,
  InOutExpo,
  InCirc,
  OutCirc,
  InOutCirc,
  InElastic,
  OutElastic,
  InOutElastic,
  InBack,
  OutBack,
  InOutBack,
  InBounce,
  OutBounce,
  InOutBounce
};
BOOST_DESCRIBE_ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic,
                    InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo,
                    InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic, InBack,
                    OutBack, InOutBack, InBounce, OutBounce, InOutBounce)

/// Exactly 0 at 0 and 1 at 1; the elastic and back ones leave that range on the way.
float Apply(Ease ease, float share);
/// The same, but it follows the formula before 0 and behind 1 too.
float Extrapolate(Ease ease, float share);

/// A value over time, drawn by hand through a few points:
///
///     {"type": "Curve", "keys": [[0, 0, 0, 3], [0.6, 1.1], [1, 1]]}
class Curve final : public Resource {
 public:
  struct Key {
    float Time = 0;
    float Value = 0;
    /// How steeply the curve arrives and leaves, in value per time.
    float InSlope = 0;
    float OutSlope = 0;
  };

  Curve() = default;
  /// In the order of their times.
  explicit Curve(std::vector<Key> keys) : _keys(std::move(keys)) {}

  const std::vector<Key>& GetKeys() const { return _keys; }
  /// Before the first key and behind the last one it stays level. Without keys it is a straight line through
  /// 0 and 1.
  float GetValue(float time) const;
  float GetLength() const { return _keys.empty() ? 1 : _keys.back().Time; }

  void OnLoaded() override;

 private:
  std::vector<Key> _keys;

  BOOST_DESCRIBE_CLASS(Curve, (), (), (), (_keys))
};
BOOST_DESCRIBE_STRUCT(Curve::Key, (), (Time, Value, InSlope, OutSlope))

/// A named ease or a curve of one's own. Files give the name, or the curve: its path or the curve itself.
class Easing {
 public:
  Easing(Ease ease = Ease::Linear) : _ease(ease) {}
  /// Null stands for a straight line.
  Easing(std::shared_ptr<const Curve> curve) : _curve(std::move(curve)) {}

  float operator()(float share) const { return _curve ? _curve->GetValue(share) : Apply(_ease, share); }

  friend void ReadValue(Easing& easing, const Data& data, FieldReader& reader);

 private:
  Ease _ease = Ease::Linear;
  std::shared_ptr<const Curve> _curve;
};

/// A point of the smooth line through all points; each stretch between two of them takes an equal share.
Vector3 PlaceOnPath(std::span<const Vector3> points, float share);

}  // namespace Engine
