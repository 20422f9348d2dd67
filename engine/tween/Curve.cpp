#include "engine/tween/Curve.h"

#include <numbers>

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<Curve>("Curve"); });

constexpr float kPi = std::numbers::pi_v<float>;

float Bounce(float share) {
  constexpr float kSteepness = 7.5625f;
  constexpr float kPart = 1 / 2.75f;
  if (share < kPart) return kSteepness * share * share;
  // The middle and the lowest point of each of the three hops.
  constexpr std::array<std::array<float, 2>, 3> kHops{{{1.5f, 0.75f}, {2.25f, 0.9375f}, {2.625f, 0.984375f}}};
  const auto& [middle, low] = kHops[share < 2 * kPart ? 0 : share < 2.5f * kPart ? 1 : 2];
  const float away = share - middle * kPart;
  return kSteepness * away * away + low;
}

/// The families of eases, each by the one that begins slowly. As half of an ease, an elastic one swings more
/// slowly and one that steps back steps further.
float BeginSlowly(int family, float u, bool isHalf = false) {
  switch (family) {
    case 0:
      return 1 - std::cos(u * kPi / 2);
    case 1:
      return u * u;
    case 2:
      return u * u * u;
    case 3:
      return u * u * u * u;
    case 4:
      return u * u * u * u * u;
    case 5:
      return std::exp2(10 * (u - 1));
    case 6:
      return 1 - std::sqrt(1 - u * u);
    case 7: {
      const float period = isHalf ? 0.45f : 0.3f;
      return -std::exp2(10 * (u - 1)) * std::sin((u - 1 - period / 4) * 2 * kPi / period);
    }
    case 8: {
      const float overshoot = isHalf ? 2.5949094f : 1.70158f;
      return u * u * ((overshoot + 1) * u - overshoot);
    }
    default:
      return 1 - Bounce(1 - u);
  }
}

}  // namespace

float Apply(Ease ease, float share) {
  return Extrapolate(ease, std::clamp(share, 0.f, 1.f));
}

float Extrapolate(Ease ease, float share) {
  if (ease == Ease::Linear || share == 0 || share == 1) return share;
  const int family = (static_cast<int>(ease) - 1) / 3;
  const int way = (static_cast<int>(ease) - 1) % 3;
  if (way == 0) return BeginSlowly(family, share);
  if (way == 1) return 1 - BeginSlowly(family, 1 - share);
  return share < 0.5f ? BeginSlowly(family, 2 * share, true) / 2
                      : 1 - BeginSlowly(family, 2 - 2 * share, true) / 2;
}

float Curve::GetValue(float time) const {
  if (_keys.empty()) return time;
  const auto next =
      std::find_if(_keys.begin(), _keys.end(), [time](const Key& key) { return key.Time > time; });
  if (next == _keys.begin()) return next->Value;
  const Key& from = *(next - 1);
  if (next == _keys.end()) return from.Value;
  const float length = next->Time - from.Time;
  const float u = (time - from.Time) / length;
  const float rest = 1 - u;
  return rest * rest * ((1 + 2 * u) * from.Value + u * length * from.OutSlope) +
         u * u * ((1 + 2 * rest) * next->Value - rest * length * next->InSlope);
}

void Curve::OnLoaded() {
  const auto isEarlier = [](const Key& a, const Key& b) { return a.Time < b.Time; };
  if (!std::is_sorted(_keys.begin(), _keys.end(), isEarlier))
    throw FormatError("The keys of a curve stand in the order of their times");
}

void ReadValue(Easing& easing, const Data& data, FieldReader& reader) {
  const std::optional<Ease> ease =
      data.GetKind() == Data::Kind::Text ? FindEnum<Ease>(data.AsText()) : std::nullopt;
  easing = Easing(ease.value_or(Ease::Linear));
  if (!ease) ValueOf<std::shared_ptr<const Curve>>::Read(easing._curve, data, reader);
}

Vector3 PlaceOnPath(std::span<const Vector3> points, float share) {
  if (points.empty()) throw ArgumentError("A path has at least one point");
  if (points.size() == 1) return points[0];
  const auto last = static_cast<std::ptrdiff_t>(points.size()) - 1;
  const float along = std::clamp(share, 0.f, 1.f) * static_cast<float>(last);
  const auto stretch = std::min(static_cast<std::ptrdiff_t>(along), last - 1);
  // Beyond each end stands the mirror image of the last stretch.
  const auto at = [&](std::ptrdiff_t index) {
    if (index < 0) return 2 * points[0] - points[1];
    if (index > last) return 2 * points[points.size() - 1] - points[points.size() - 2];
    return points[static_cast<std::size_t>(index)];
  };
  const Vector3 a = at(stretch - 1), b = at(stretch), c = at(stretch + 1), d = at(stretch + 2);
  const float u = along - static_cast<float>(stretch);
  return 0.5f *
         (2 * b + (c - a) * u + (2 * a - 5 * b + 4 * c - d) * (u * u) + (3 * (b - c) + d - a) * (u * u * u));
}

}  // namespace Engine
