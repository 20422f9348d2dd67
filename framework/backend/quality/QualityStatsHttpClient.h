#pragma once

#include <string>

#include "framework/backend/http/IHttpClient.h"
#include "framework/core/DateTime.h"
#include "framework/core/collections/OrderedMap.h"

namespace Quarrow::QualityStats {

/// Passes requests on to another client, and notes for each address and status how they went.
class QualityStatsHttpClient final : public Network::IHttpClient, public Engine::Watched {
 public:
  /// Sums over the requests with one status. Sizes are in KB, speeds in KB per second, times in seconds.
  struct Data {
    void Add(const Data& other);
    std::string ToString() const;

    int Amount = 0;
    double SumSize = 0;
    double SumSpeed = 0;
    double SumTimes = 0;
    /// The part of the time until the callback that the transfer doesn't account for.
    double SumWaitTimes = 0;
    double SumConnectionTimes = 0;
    double SumTransferTimes = 0;
  };
  /// By status code.
  using MRequests = Utils::OrderedMap<int, Data>;
  struct Stats {
    void Add(int statusCode, const Data& data);
    std::string ToString() const;

    double DataDownloaded = 0;
    double SumDownloadSpeed = 0;
    MRequests Requests;
  };
  /// By address, with its query but without the secrets in it.
  using MStats = Utils::OrderedMap<std::string, Stats>;

  /// Throws for null.
  explicit QualityStatsHttpClient(IHttpClient* client);

  std::shared_ptr<Network::IHttpConnection> Send(Network::HttpRequest request,
                                                 Network::HttpResponseDelegate del = {}) override;
  void SetDefaultProxy(const std::string& proxy) override { _client->SetDefaultProxy(proxy); }
  void SetConfig(const std::string&) override {}
  /// The other client is disposed by its own binding.
  void Dispose() override {}

  const MStats& GetStats() const { return _data; }
  void Reset() { _data.Clear(); }
  std::string ToString() const;

 private:
  void NewTrace(const std::string& url, Utils::DateTime start, const Network::HttpResponse& response);

  IHttpClient* _client;
  MStats _data;
};

/// Since a `TimeUtils::GetDeviceNow`.
double GetSecondsSince(Utils::DateTime deviceTime);

inline constexpr float kByteConverter = 1.f / 1024;

}  // namespace Quarrow::QualityStats
