#pragma once

#include <string>

#include "game/model/base/OrderedMap.h"
#include "game/model/economy/StepFunction.h"
#include "game/model/resources/Resource.h"

namespace KT::Model::User {

/// Prices waiting time and missing resources in gems. Refers to the functions that it was made from.
class CurrencyConverter {
 public:
  using StepFunction = Game::ConversionFunctions::StepFunction;
  using Functions = Model::Base::OrderedMap<std::string, StepFunction>;

  /// Times without a function of their own are priced as resources. Where that function is missing as well,
  /// the price is 0 and the log says so.
  explicit CurrencyConverter(const Functions& functions);

  /// Nothing up to `MaximumFreeTimeToGems`.
  int TimeToGems(std::int64_t timeInSeconds) const;
  int ChestOpenTimeToGems(std::int64_t timeInSeconds) const;
  int ResourceToGems(Game::Resource::Type resourceType, int resourceAmount) const;
  int ResourceToGems(const Game::Resource& resource) const;

  /// The longest time that costs nothing.
  int MaximumFreeTimeToGems() const;

 private:
  const StepFunction* _goldToGems;
  const StepFunction* _timeToGems;
  const StepFunction* _chestTimeToGems;
};

}  // namespace KT::Model::User
