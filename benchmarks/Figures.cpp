#include "benchmarks/Figures.h"

#include <cstdio>

namespace Figures {
namespace {

using Clock = std::chrono::steady_clock;

constexpr double kBatchSeconds = 0.02;
constexpr int kBatches = 9;

std::map<std::string, void (*)(), std::less<>>& Groups() {
  static std::map<std::string, void (*)(), std::less<>> groups;
  return groups;
}

double Seconds(const std::function<void()>& work, std::int64_t calls) {
  const auto start = Clock::now();
  for (std::int64_t i = 0; i < calls; i++) work();
  return std::chrono::duration<double>(Clock::now() - start).count();
}

std::int64_t CallsInBatch(const std::function<void()>& work) {
  std::int64_t calls = 1;
  for (;;) {
    const double seconds = Seconds(work, calls);
    if (seconds >= kBatchSeconds) return calls;
    const double wanted = seconds > 0 ? kBatchSeconds / seconds * 1.2 : 10.0;
    calls = static_cast<std::int64_t>(static_cast<double>(calls) * std::clamp(wanted, 1.5, 10.0)) + 1;
  }
}

}  // namespace

void Print(std::string_view name, double value, std::string_view unit) {
  std::printf("%s %.4g %s\n", std::string(name).c_str(), value, std::string(unit).c_str());
  std::fflush(stdout);
}

void Print(std::string_view name, double value, std::string_view unit, double ratio) {
  std::printf("%s %.4g %s x%.2f\n", std::string(name).c_str(), value, std::string(unit).c_str(), ratio);
  std::fflush(stdout);
}

double Time(const std::function<void()>& work) {
  const std::int64_t calls = CallsInBatch(work);
  double best = std::numeric_limits<double>::max();
  for (int i = 0; i < kBatches; i++) best = std::min(best, Seconds(work, calls));
  return best / static_cast<double>(calls);
}

Pair Compare(const std::function<void()>& own, const std::function<void()>& rival) {
  const std::int64_t ownCalls = CallsInBatch(own);
  const std::int64_t rivalCalls = CallsInBatch(rival);
  Pair best{std::numeric_limits<double>::max(), std::numeric_limits<double>::max()};
  for (int i = 0; i < kBatches; i++) {
    best.Own = std::min(best.Own, Seconds(own, ownCalls));
    best.Rival = std::min(best.Rival, Seconds(rival, rivalCalls));
  }
  return {best.Own / static_cast<double>(ownCalls), best.Rival / static_cast<double>(rivalCalls)};
}

Group::Group(std::string_view name, void (*run)()) {
  Groups().emplace(name, run);
}

}  // namespace Figures

int main(int count, char** arguments) {
  const std::vector<std::string> names(arguments + 1, arguments + count);
  bool found = names.empty();
  for (const auto& [group, run] : Figures::Groups()) {
    const auto asked = [&group = group](const std::string& name) { return name.starts_with(group); };
    if (!names.empty() && std::none_of(names.begin(), names.end(), asked)) continue;
    found = true;
    run();
  }
  if (found) return 0;
  std::fprintf(stderr, "No such figures. There are:");
  for (const auto& [group, run] : Figures::Groups()) std::fprintf(stderr, " %s", group.c_str());
  std::fprintf(stderr, "\n");
  return 1;
}
