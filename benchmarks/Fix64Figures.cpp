#include <cmath>

#include "benchmarks/Figures.h"
#include "framework/core/math/Fix64.h"

using KT::Fix64;

namespace {

constexpr int kSteps = 1000;

/// The time of one operation on the result before, and the same work in `double` beside it.
template <class Own, class Rival>
void Measure(std::string_view name, double start, Own own, Rival rival) {
  const Figures::Pair times = Figures::Compare(
      [=] {
        Fix64 value(start);
        for (int i = 0; i < kSteps; i++) value = own(value);
        Figures::Keep(value);
      },
      [=] {
        double value = start;
        for (int i = 0; i < kSteps; i++) value = rival(value);
        Figures::Keep(value);
      });
  Figures::Print(name, times.Own / kSteps * 1e9, "ns", times.Ratio());
}

}  // namespace

FIGURES(fix64) {
  // Factors near 1 keep the value in range, and the compiler must not know them.
  const volatile double unknown = 0.9999;
  const double factor = unknown;
  const Fix64 fixed(factor);
  Measure(
      "fix64.multiply", 1e6, [=](Fix64 x) { return x * fixed; }, [=](double x) { return x * factor; });
  Measure(
      "fix64.divide", 1e3, [=](Fix64 x) { return x / fixed; }, [=](double x) { return x / factor; });
  Measure(
      "fix64.sqrt", 1e6, [=](Fix64 x) { return Fix64::Sqrt(x) + 1000; },
      [](double x) { return std::sqrt(x) + 1000; });
  Measure(
      "fix64.sin", 1, [=](Fix64 x) { return Fix64::Sin(x) + 1; }, [](double x) { return std::sin(x) + 1; });
}
