#include "framework/backend/quality/QuarrowQualityStats.h"

#include "engine/core/Enums.h"
#include "engine/resources/Bundles.h"
#include "engine/scene/World.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/services/appevents/IAppEvents.h"

namespace Quarrow::QualityStats {

using Attributes::AttrDic;
using Attributes::MakeDic;
using namespace Hardware;

namespace {

/// Before the event tracker sends what it has.
constexpr int kReportPriority = 100;

double ToKilobytes(std::uint64_t bytes) {
  return static_cast<double>(bytes) * kByteConverter;
}

std::shared_ptr<AttrDic> DescribeRequests(const std::string& url, int statusCode,
                                          const QualityStatsHttpClient::Data& data) {
  const auto performance = MakeDic({{"url", url},
                                    {"code", std::to_string(statusCode)},
                                    {"number_calls", data.Amount},
                                    {"avg_size", data.SumSize / data.Amount},
                                    {"avg_download_speed", data.SumSpeed / data.Amount},
                                    {"avg_time", data.SumTimes / data.Amount},
                                    {"avg_wait_time", data.SumWaitTimes / data.Amount},
                                    {"avg_conn_time", data.SumConnectionTimes / data.Amount},
                                    {"avg_trans_time", data.SumTransferTimes / data.Amount}});
  return MakeDic({{"client", MakeDic({{"performance", performance}})}});
}

// A part that the device lacks is described by an empty dictionary.

std::shared_ptr<AttrDic> Describe(const IMemoryInfo* memory) {
  if (!memory) return MakeDic();
  return MakeDic({{"active_memory", ToKilobytes(memory->GetActiveMemory())},
                  {"free_memory", ToKilobytes(memory->GetFreeMemory())},
                  {"total_memory", ToKilobytes(memory->GetTotalMemory())},
                  {"user_memory", ToKilobytes(memory->GetUsedMemory())}});
}

std::shared_ptr<AttrDic> Describe(const IStorageInfo* storage) {
  if (!storage) return MakeDic();
  return MakeDic({{"free_storage", ToKilobytes(storage->GetFreeStorage())},
                  {"total_storage", ToKilobytes(storage->GetTotalStorage())},
                  {"used_storage", ToKilobytes(storage->GetUsedStorage())}});
}

std::shared_ptr<AttrDic> Describe(const IAppInfo* app) {
  if (!app) return MakeDic();
  return MakeDic({{"seed_id", app->GetSeedId()},
                  {"id", app->GetId()},
                  {"version", app->GetVersion()},
                  {"short_version", app->GetShortVersion()},
                  {"language", app->GetLanguage()},
                  {"country", app->GetCountry()},
                  {"stored_id", app->GetCountry()}});
}

std::shared_ptr<AttrDic> Describe(const INetworkInfo* network) {
  if (!network) return MakeDic();
  const auto proxy = Engine::Uri::TryParse(network->GetProxy());
  return MakeDic({{"connectivity", Engine::GetEnumName(network->GetConnectivity())},
                  {"proxy_host", proxy ? proxy->GetHost() : ""},
                  {"port_proxy", proxy ? proxy->GetPort() : -1}});
}

std::shared_ptr<AttrDic> Describe(const IDeviceInfo& device) {
  return MakeDic({{"max_texture_size", device.GetMaxTextureSize()},
                  {"screen_width", static_cast<int>(device.GetScreenSize().X)},
                  {"screen_height", static_cast<int>(device.GetScreenSize().Y)},
                  {"screen_dpi", static_cast<int>(device.GetScreenDpi())},
                  {"cpu_cores", device.GetCpuCores()},
                  {"cpu_freq", device.GetCpuFreq()},
                  {"cpu_model", device.GetCpuModel()},
                  {"cpu_arch", device.GetCpuArchitecture()},
                  {"opengl_vendor", device.GetOpenglVendor()},
                  {"opengl_renderer", device.GetOpenglRenderer()},
                  {"opengl_version", device.GetOpenglVersion()},
                  {"opengl_memory", device.GetOpenglMemorySize()}});
}

}  // namespace

QuarrowQualityStats::QuarrowQualityStats(const IDeviceInfo* deviceInfo, AppEvents::IAppEvents* appEvents,
                                         Utils::IUpdateScheduler* scheduler)
    : _deviceInfo(deviceInfo) {
  if (!deviceInfo) throw Engine::ArgumentError("deviceInfo cannot be null or empty!");
  SetAppEvents(appEvents);
  SetScheduler(scheduler);
}

void QuarrowQualityStats::SetAppEvents(AppEvents::IAppEvents* appEvents) {
  if (!appEvents) throw Engine::ArgumentError("_appEvents cannot be null or empty!");
  DisconnectAppEvents();
  _appEvents = appEvents;
  appEvents->GetWillGoBackground().Add(kReportPriority, {this, &QuarrowQualityStats::OnAppWillGoBackground});
  appEvents->GetGameWasLoaded().Add(0, {this, &QuarrowQualityStats::OnGameLoaded});
}

void QuarrowQualityStats::DisconnectAppEvents() {
  if (!_appEvents) return;
  UnregisterWillGoBackground(*_appEvents,
                             AppEvents::Action(this, &QuarrowQualityStats::OnAppWillGoBackground));
  UnregisterGameWasLoaded(*_appEvents, AppEvents::Action(this, &QuarrowQualityStats::OnGameLoaded));
}

void QuarrowQualityStats::SetScheduler(Utils::IUpdateScheduler* scheduler) {
  if (_scheduler) _scheduler->Remove(this);
  _scheduler = scheduler;
  if (scheduler) Utils::UpdateSchedulerExtension::Add(*scheduler, this);
}

void QuarrowQualityStats::Dispose() {
  DisconnectAppEvents();
  SetScheduler(nullptr);
}

void QuarrowQualityStats::Update() {
  const float frameTime = Engine::World::Get().GetTime().GetDelta();
  _frameTimeSum += frameTime;
  const float deviation = frameTime - GetAverageFrameTime();
  _frameTimeVarianceSum += deviation * deviation;
  _numSessionSamples++;
}

void QuarrowQualityStats::OnGameLoaded() {
  _timeToMap = GetSecondsSince(_loadingStarted);
  UnregisterGameWasLoaded(*_appEvents, AppEvents::Action(this, &QuarrowQualityStats::OnGameLoaded));
}

void QuarrowQualityStats::OnAppWillGoBackground() {
  float totalDataDownloaded = 0;
  for (const auto& [url, stats] : GetClientStats()) {
    totalDataDownloaded += static_cast<float>(stats.DataDownloaded);
    for (const auto& [statusCode, data] : stats.Requests)
      SendClientPerformance(DescribeRequests(url, statusCode, data), kClientPerformanceHttpRequest);
  }

  const auto client = MakeDic({{"memory_stats", Describe(_deviceInfo->GetMemoryInfo())},
                               {"storage_stats", Describe(_deviceInfo->GetStorageInfo())},
                               {"app_info", Describe(_deviceInfo->GetAppInfo())},
                               {"mobile", MakeDic({{"arch_info", _deviceInfo->GetArchitecture()}})},
                               {"network_stats", Describe(_deviceInfo->GetNetworkInfo())},
                               {"performance", TakePerformance(totalDataDownloaded)},
                               {"device_stats", Describe(*_deviceInfo)}});
  SendClientPerformance(MakeDic({{"client", client}}), kClientPerformanceStats);
}

QualityStatsHttpClient::MStats QuarrowQualityStats::GetClientStats() {
  QualityStatsHttpClient::MStats merged;
  for (QualityStatsHttpClient* client : _qualityStatsHttpClients) {
    for (const auto& [url, stats] : client->GetStats()) {
      for (const auto& [statusCode, data] : stats.Requests) merged[url].Add(statusCode, data);
    }
    client->Reset();
  }
  return merged;
}

std::shared_ptr<AttrDic> QuarrowQualityStats::TakePerformance(float totalDataDownloaded) {
  const auto performance = MakeDic({{"size_cache_dir", Engine::BundleCache::Get().GetOccupiedSize()}});
  if (_timeToMap > 0) performance->SetValue("time_to_map", std::exchange(_timeToMap, 0));
  Attributes::SetAll(*performance, {{"total_data_downloaded", totalDataDownloaded},
                                    {"avg_frame", GetAverageFrameTime()},
                                    {"variance_frame", GetVarianceFrameTime()}});
  return performance;
}

void QuarrowQualityStats::SendClientPerformance(const std::shared_ptr<AttrDic>& data,
                                                const std::string& eventName) const {
  _trackEvent(eventName, data, {});
}

}  // namespace Quarrow::QualityStats
