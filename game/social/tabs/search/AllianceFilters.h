#pragma once

#include <array>
#include <string>

#include "engine/core/Enums.h"

namespace KT::BuildMap::UI::Alliance {

/// What a player looks for in an alliance, which the arrows of the filter panel change step by step.
class AllianceFilters {
 public:
  /// The type counts from 1; 0 stands for any.
  enum class Kind : int { Type, MinMembers, MaxMembers, MinTrophies, MinLevel };
  BOOST_DESCRIBE_NESTED_ENUM(Kind, Type, MinMembers, MaxMembers, MinTrophies, MinLevel)

  /// `capacity` is how many members an alliance can have.
  explicit AllianceFilters(int capacity) : _capacity(capacity) { At(Kind::MaxMembers) = capacity; }

  int Get(Kind kind) const { return _values[static_cast<std::size_t>(kind)]; }
  /// One step up with 1, and down with -1. Types and members start over at their ends.
  void Step(Kind kind, int direction);
  int GetCapacity() const { return _capacity; }
  void ForgetType() { At(Kind::Type) = 0; }

  /// Empty for all countries.
  std::string CountryCode;

 private:
  int& At(Kind kind) { return _values[static_cast<std::size_t>(kind)]; }

  int _capacity;
  std::array<int, 5> _values{};
};

}  // namespace KT::BuildMap::UI::Alliance
