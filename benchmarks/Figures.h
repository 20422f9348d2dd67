#pragma once

#include <benchmark/benchmark.h>

namespace Figures {

/// Keeps the compiler from dropping the computation of a value.
template <class T>
void Keep(T&& value) {
  benchmark::DoNotOptimize(value);
}

/// Prints one line: name, value and unit.
void Print(std::string_view name, double value, std::string_view unit);
/// The same, with the ratio to a rival measured in the same run.
void Print(std::string_view name, double value, std::string_view unit, double ratio);

/// Seconds that one call takes: the best of several batches, each long enough to be timed well.
double Time(const std::function<void()>& work);

struct Pair {
  double Own;
  double Rival;
  double Ratio() const { return Own / Rival; }
};
/// Seconds for one call of each, measured in turns so that both meet the same machine.
Pair Compare(const std::function<void()>& own, const std::function<void()>& rival);

/// A group of figures that ./bench runs when one of its names asks for it.
struct Group {
  Group(std::string_view name, void (*run)());
};

}  // namespace Figures

/// FIGURES(attributes) { … } measures the figures "attributes.*".
#define FIGURES(name)                                              \
  static void Measure_##name();                                    \
  static const Figures::Group group_##name(#name, Measure_##name); \
  static void Measure_##name()
