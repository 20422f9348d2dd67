#include "game/model/economy/CurrencyConverter.h"

#include "framework/core/Log.h"

namespace KT::Model::User {

using Game::Resource;
using Game::ConversionFunctions::StepFunctionInterval;

namespace {

int Price(const CurrencyConverter::StepFunction* function, std::int64_t amount) {
  return function ? static_cast<int>(function->InterpolateAndAccumulate(amount)) : 0;
}

}  // namespace

CurrencyConverter::CurrencyConverter(const Functions& functions)
    : _goldToGems(functions.Find("gold_2_gems")),
      _timeToGems(functions.Find("time_2_gems")),
      _chestTimeToGems(functions.Find("chest_open_2_gems")) {
  if (!_goldToGems) LOG_E("GameData", "the volume discount \"gold_2_gems\" is missing");
  if (!_timeToGems) _timeToGems = _goldToGems;
  if (!_chestTimeToGems) _chestTimeToGems = _goldToGems;
}

int CurrencyConverter::TimeToGems(std::int64_t timeInSeconds) const {
  return timeInSeconds <= MaximumFreeTimeToGems() ? 0 : Price(_timeToGems, timeInSeconds);
}

int CurrencyConverter::ChestOpenTimeToGems(std::int64_t timeInSeconds) const {
  return Price(_chestTimeToGems, timeInSeconds);
}

int CurrencyConverter::ResourceToGems(Resource::Type resourceType, int resourceAmount) const {
  return resourceType == Resource::Type::GEMS ? resourceAmount : Price(_goldToGems, resourceAmount);
}

int CurrencyConverter::ResourceToGems(const Resource& resource) const {
  return ResourceToGems(resource.ResourceType, resource.Amount);
}

int CurrencyConverter::MaximumFreeTimeToGems() const {
  std::int64_t longest = 0;
  if (!_timeToGems) return 0;
  for (const StepFunctionInterval& point : _timeToGems->GetIntervals()) {
    if (point.GetYAxisValue() != 0) break;
    longest = point.GetXAxisValue();
  }
  return static_cast<int>(longest);
}

}  // namespace KT::Model::User
