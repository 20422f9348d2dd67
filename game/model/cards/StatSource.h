#pragma once

#include <functional>
#include <optional>

#include "framework/core/math/Fix64.h"
#include "game/model/cards/DragonStatPoints.h"
#include "game/model/combat/ZIZBehaviorSetModel.h"

namespace KT::Model::Game {

/// From where in a row a stat of a card comes. A model has a table of these for each kind of row:
///
///     constexpr StatSource<SpellLevelsModel> kLevelStats[] = {
///         {E::HP, Stats::Value<&SpellLevelsModel::HP>}, …};
template <class Row>
struct StatSource {
  Dragons::DragonStatPoints::EUnitStatType Stat;
  Fix64 (*Read)(const Row& row);
};

/// Nothing for a stat that the table lacks.
template <class Row, std::size_t Count>
std::optional<Fix64> ReadStat(const StatSource<Row> (&sources)[Count],
                              Dragons::DragonStatPoints::EUnitStatType stat, const Row& row) {
  for (const StatSource<Row>& source : sources) {
    if (source.Stat == stat) return source.Read(row);
  }
  return std::nullopt;
}

namespace Stats {

/// A field, or what a getter gives.
template <auto Member>
inline constexpr auto Value = [](const auto& row) -> Fix64 { return std::invoke(Member, row); };
/// In seconds, from a field in milliseconds.
template <auto Member>
inline constexpr auto Seconds =
    [](const auto& row) -> Fix64 { return ZIZCombat::ZIZBehaviorSetModel::EngineTime(row.*Member); };
/// That number of a list; -1 where it is shorter.
template <auto Member, std::size_t Index>
inline constexpr auto Element = [](const auto& row) -> Fix64 {
  const auto& values = row.*Member;
  return Index < values.size() ? Fix64(values[Index]) : Fix64(-1);
};

}  // namespace Stats

}  // namespace KT::Model::Game
