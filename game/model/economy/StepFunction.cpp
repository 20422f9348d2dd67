#include "game/model/economy/StepFunction.h"

#include <cmath>

#include "engine/core/Errors.h"

namespace KT::Model::Game::ConversionFunctions {

StepFunctionInterval::StepFunctionInterval(std::int64_t xAxisValue, std::int64_t yAxisValue)
    : _x(xAxisValue), _y(yAxisValue) {
  if (xAxisValue < 0) throw Engine::ArgumentError("xAxis value cannot be negative");
  if (yAxisValue < 0) throw Engine::ArgumentError("yAxis Value cannot be negative");
}

std::string StepFunctionInterval::ToString() const {
  return std::to_string(_x) + " -> " + std::to_string(_y);
}

StepFunction::StepFunction(std::vector<StepFunctionInterval> intervals) : _intervals(std::move(intervals)) {
  if (_intervals.empty()) throw Engine::ArgumentError("We need at least one interval for the function");
}

std::int64_t StepFunction::InterpolateAndAccumulate(std::int64_t value) const {
  if (value <= 0) return 0;
  std::int64_t fromX = 0;
  std::int64_t fromY = 0;
  for (const StepFunctionInterval& to : _intervals) {
    const std::int64_t x = to.GetXAxisValue();
    const std::int64_t y = to.GetYAxisValue();
    if (value < x) {
      const double share = static_cast<double>(value - fromX) / static_cast<double>(x - fromX);
      // Halves go away from zero, as std::llround takes them.
      return std::max<std::int64_t>(1, fromY + std::llround(share * static_cast<double>(y - fromY)));
    }
    fromX = x;
    fromY = y;
  }
  return fromY;
}

std::string StepFunction::ToString() const {
  std::string text;
  for (const StepFunctionInterval& interval : _intervals) text += interval.ToString() + '\n';
  return text;
}

}  // namespace KT::Model::Game::ConversionFunctions
