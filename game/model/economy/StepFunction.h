#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace KT::Model::Game::ConversionFunctions {

/// A point of a step function. Neither coordinate is negative.
class StepFunctionInterval {
 public:
  StepFunctionInterval(std::int64_t xAxisValue, std::int64_t yAxisValue);

  std::int64_t GetXAxisValue() const { return _x; }
  std::int64_t GetYAxisValue() const { return _y; }
  std::string ToString() const;

 private:
  std::int64_t _x;
  std::int64_t _y;
};

/// Prices an amount with a volume discount: the curve runs from (0, 0) straight through its points, in their
/// order, and stays level behind the last one.
class StepFunction {
 public:
  explicit StepFunction(std::vector<StepFunctionInterval> intervals);

  const std::vector<StepFunctionInterval>& GetIntervals() const { return _intervals; }

  /// Nothing costs nothing; any amount before the last point costs at least 1.
  std::int64_t InterpolateAndAccumulate(std::int64_t value) const;

  /// Each point on a line of its own.
  std::string ToString() const;

 private:
  std::vector<StepFunctionInterval> _intervals;
};

}  // namespace KT::Model::Game::ConversionFunctions
