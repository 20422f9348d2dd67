#include "framework/backend/quality/QualityStatsHttpClient.h"

#include "framework/backend/http/Secrets.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/text/StringUtils.h"

namespace Quarrow::QualityStats {

using namespace Network;

namespace {

constexpr std::string_view kEntryFormat = "[Request: key={0}, Value={1}]";

}  // namespace

double GetSecondsSince(Utils::DateTime deviceTime) {
  return std::chrono::duration<double>(Utils::TimeUtils::GetDeviceNow() - deviceTime).count();
}

void QualityStatsHttpClient::Data::Add(const Data& other) {
  Amount += other.Amount;
  SumSize += other.SumSize;
  SumSpeed += other.SumSpeed;
  SumTimes += other.SumTimes;
  SumWaitTimes += other.SumWaitTimes;
  SumConnectionTimes += other.SumConnectionTimes;
  SumTransferTimes += other.SumTransferTimes;
}

std::string QualityStatsHttpClient::Data::ToString() const {
  return Utils::Format(
      "[Data: Amount={0}, SumSize={1}, SumSpeed={2}, SumTimes={3}, SumWaitTimes={4}, SumConnectionTimes={5}, "
      "SumTransferTimes={6}]",
      Amount, SumSize, SumSpeed, SumTimes, SumWaitTimes, SumConnectionTimes, SumTransferTimes);
}

void QualityStatsHttpClient::Stats::Add(int statusCode, const Data& data) {
  DataDownloaded += data.SumSize;
  SumDownloadSpeed += data.SumSpeed;
  Requests[statusCode].Add(data);
}

std::string QualityStatsHttpClient::Stats::ToString() const {
  return Utils::Format("[Stats: DataDownloaded={0}, SumDownloadSpeed={1}, Requests={2}]", DataDownloaded,
                       SumDownloadSpeed, Utils::StringUtils::DictToString(Requests, kEntryFormat));
}

QualityStatsHttpClient::QualityStatsHttpClient(IHttpClient* client) : _client(client) {
  if (!client) throw Engine::ArgumentError("_client cannot be null or empty!");
}

std::shared_ptr<IHttpConnection> QualityStatsHttpClient::Send(HttpRequest request, HttpResponseDelegate del) {
  RequestSetup(request);
  auto onResponse = [this, url = request.GetUrl() ? Secrets::Blank(*request.GetUrl()) : "",
                     start = Utils::TimeUtils::GetDeviceNow(),
                     del = std::move(del)](const HttpResponse& response) {
    if (!url.empty()) NewTrace(url, start, response);
    del(response);
  };
  return _client->Send(std::move(request), {this, std::move(onResponse)});
}

void QualityStatsHttpClient::NewTrace(const std::string& url, Utils::DateTime start,
                                      const HttpResponse& response) {
  _data[url].Add(response.GetStatusCode(), {.Amount = 1,
                                            .SumSize = response.GetDownloadSize() * kByteConverter,
                                            .SumSpeed = response.GetDownloadSpeed() * kByteConverter,
                                            .SumTimes = response.GetDuration(),
                                            .SumWaitTimes = GetSecondsSince(start) - response.GetDuration(),
                                            .SumConnectionTimes = response.GetConnectionDuration(),
                                            .SumTransferTimes = response.GetTransferDuration()});
}

std::string QualityStatsHttpClient::ToString() const {
  return Utils::StringUtils::DictToString(_data, kEntryFormat);
}

}  // namespace Quarrow::QualityStats
