/*
 * Declares a match service reached over HTTP, whose settings can be changed between requests. The
 * base address, version and client versions are read when a request is built, so a change affects
 * later requests only. Answers go to the registered delegates, not to the caller.
 */
#pragma once

#include "framework/backend/http/IHttpClient.h"
#include "framework/realtime/lockstep/IMatchmakingServer.h"
#include "framework/realtime/transport/DelegateList.h"

namespace Quarrow::Matchmaking {

/// The backend's match service, for a host that runs apart from the backend. Its requests throw without a
/// base address.
class HttpMatchmakingServer final : public IMatchmakingServer, public Engine::Watched {
 public:
  /// The client stays the caller's.
  explicit HttpMatchmakingServer(Network::IHttpClient& httpClient, std::string baseUrl = {})
      : _httpClient(httpClient), _baseUrl(std::move(baseUrl)) {}

  const std::string& GetBaseUrl() const { return _baseUrl; }
  void SetBaseUrl(std::string value) { _baseUrl = std::move(value); }
  // Tests the same condition on which CreateRequest throws, so it tells whether LoadInfo and
  // NotifyResults can be called.
  bool IsEnabled() const override { return !_baseUrl.empty(); }
  std::string GetVersion() const override { return _version; }
  void SetVersion(const std::string& value) override { _version = value; }
  void SetClientsVersions(const std::shared_ptr<AttrDic>& value) override { _clientsVersions = value; }
  void AddDelegate(IMatchmakingServerDelegate* delegate) override { _delegates.Add(delegate); }
  void RemoveDelegate(IMatchmakingServerDelegate* delegate) override { _delegates.Remove(delegate); }
  void LoadInfo(const std::string& matchId) override;
  void NotifyResults(const std::string& matchId, const std::shared_ptr<AttrDic>& results,
                     const std::shared_ptr<AttrDic>& customData) override;

 private:
  Network::HttpRequest CreateRequest(const char* path, Network::HttpRequest::MethodType method) const;
  void OnInfoAnswered(const Network::HttpResponse& response);
  void OnResultsAnswered(const Network::HttpResponse& response, std::shared_ptr<AttrDic> results);

  // Held by reference, so it has to outlive this object.
  Network::IHttpClient& _httpClient;
  Network::DelegateList<IMatchmakingServerDelegate> _delegates;
  std::string _baseUrl;
  // While empty, LoadInfo leaves the parameter out.
  std::string _version;
  // Shared with whoever set it, so later changes to the dictionary show here too. Null leaves the
  // parameter out.
  std::shared_ptr<AttrDic> _clientsVersions;
};

}  // namespace Quarrow::Matchmaking
