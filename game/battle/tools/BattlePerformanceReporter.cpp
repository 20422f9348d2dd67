#include "game/battle/tools/BattlePerformanceReporter.h"

#include <numeric>

#include "engine/net/rooms/RoomClient.h"
#include "engine/scene/World.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "game/services/ServiceLocator.h"

namespace Game::ZIZ {

void BattlePerformanceReporter::StartRecording(float rate) {
  _fpsList.clear();
  _pingList.clear();
  KT::ServiceLocator::GetUpdateRunner()->Add(this, Quarrow::Utils::UpdateableTimeMode::GameTimeUnscaled,
                                             rate);
}

BattlePerformanceReport BattlePerformanceReporter::StopRecording() {
  KT::ServiceLocator::GetUpdateRunner()->Remove(this);
  return {static_cast<int>(Engine::RoomClient::Get().GetRegion()), Summarize(_fpsList), Summarize(_pingList)};
}

void BattlePerformanceReporter::Update() {
  const float frame = Engine::World::Get().GetTime().GetUnscaledDelta();
  _fpsList.push_back(frame > 0 ? static_cast<int>(1 / frame) : 0);
  _pingList.push_back(Engine::RoomClient::Get().GetRoundTripTime());
}

BattlePerformanceReport::ValueReport BattlePerformanceReporter::Summarize(std::vector<int> values) {
  if (values.empty()) return {};
  std::ranges::sort(values);
  const auto at = [&values](std::size_t place) { return static_cast<float>(values[place]); };
  const auto countOf = [&values](int value) { return std::ranges::equal_range(values, value).size(); };
  const std::size_t count = values.size();

  BattlePerformanceReport::ValueReport report;
  report.Min = at(0);
  report.Max = at(count - 1);
  report.Median = (at((count - 1) / 2) + at(count / 2)) / 2;
  report.Average = static_cast<float>(std::reduce(values.begin(), values.end())) / static_cast<float>(count);
  report.Mode = static_cast<float>(*std::ranges::max_element(values, {}, countOf));
  report.Deviation = std::max(report.Max - report.Average, report.Average - report.Min);
  return report;
}

}  // namespace Game::ZIZ
