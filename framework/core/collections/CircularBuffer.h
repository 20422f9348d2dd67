#pragma once

#include <cmath>
#include <cstdint>
#include <vector>

#include "engine/core/Errors.h"
#include "engine/core/math/Vector.h"

namespace Quarrow::Utils {

/// Keeps the newest samples of a value, and adds them up or averages them. Sums run from the newest sample to
/// the oldest, which settles how they round.
template <class T>
class CircularBuffer {
 public:
  explicit CircularBuffer(int size) {
    if (size < 0) throw Engine::ArgumentError("A buffer of a negative size");
    _buffer.resize(static_cast<std::size_t>(size));
  }

  /// The number of samples held.
  int GetCount() const { return static_cast<int>(std::min<std::int64_t>(_count, std::ssize(_buffer))); }
  void Reset() { _count = 0; }
  void Add(const T& item) { _buffer[SlotOf(_count++)] = item; }
  /// By its number since the last reset, as long as it is held.
  const T& GetItemAt(std::int64_t index) const {
    if (index < 0) Engine::ThrowIndex(static_cast<std::size_t>(index), _buffer.size());
    return _buffer[SlotOf(index)];
  }

  // Over all samples, or the newest few.
  float GetMagnitude() const { return GetMagnitude(GetCount()); }
  float GetMagnitude(int samples) const {
    float sum = 0;
    for (int i = 0; i < std::min(GetCount(), samples); i++) sum += Magnitude(Newest(i));
    return sum;
  }
  float GetAverageMagnitude() const { return GetAverageMagnitude(GetCount()); }
  float GetAverageMagnitude(int samples) const {
    const int count = std::min(GetCount(), samples);
    return count > 0 ? GetMagnitude(count) / static_cast<float>(count) : 0;
  }
  T GetAverage() const { return GetAverage(GetCount()); }
  T GetAverage(int samples) const {
    const int count = std::min(GetCount(), samples);
    T sum{};
    for (int i = 0; i < count; i++) sum = sum + Newest(i);
    return count > 0 ? sum / static_cast<Divisor>(count) : sum;
  }

 private:
  using Divisor = std::conditional_t<std::is_integral_v<T>, T, float>;

  std::size_t SlotOf(std::int64_t index) const {
    if (_buffer.empty()) throw Engine::DivideByZeroError("A buffer without room");
    return static_cast<std::size_t>(index) % _buffer.size();
  }
  const T& Newest(int age) const { return _buffer[SlotOf(_count - 1 - age)]; }
  static float Magnitude(const T& sample) {
    if constexpr (std::is_arithmetic_v<T>) {
      return static_cast<float>(std::abs(sample));
    } else {
      return sample.GetLength();
    }
  }

  std::vector<T> _buffer;
  std::int64_t _count = 0;
};

using FloatCircularBuffer = CircularBuffer<float>;
using IntCircularBuffer = CircularBuffer<int>;
using Vector2CircularBuffer = CircularBuffer<Engine::Vector2>;
using Vector3CircularBuffer = CircularBuffer<Engine::Vector3>;

}  // namespace Quarrow::Utils
