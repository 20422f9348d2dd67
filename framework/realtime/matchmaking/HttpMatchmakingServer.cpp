/*
 * Asks the backend for a match's info and reports its results over HTTP. Both requests are built
 * by CreateRequest and return at once to the caller in terms of results: what comes back reaches
 * the delegates from the answer handlers. Each answer ends in one kind of call, either OnError or
 * the matching success call.
 */
#include "framework/realtime/matchmaking/HttpMatchmakingServer.h"

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/core/text/StringUtils.h"

namespace Quarrow::Matchmaking {

using Network::HttpRequest;
using Network::HttpResponse;
using Delegate = IMatchmakingServerDelegate;

HttpRequest HttpMatchmakingServer::CreateRequest(const char* path, HttpRequest::MethodType method) const {
  using Utils::StringUtils::CombineUri;
  // Stops the request before anything is sent; IsEnabled tells beforehand whether this would
  // throw.
  if (_baseUrl.empty()) throw Engine::InvalidOperationError("Base url not configured.");
  return HttpRequest(CombineUri(_baseUrl, CombineUri("matchmaking", path)), method);
}

void HttpMatchmakingServer::LoadInfo(const std::string& matchId) {
  HttpRequest request = CreateRequest("/start_match", HttpRequest::MethodType::GET);
  request.AddQueryParam("match_id", matchId);
  if (!_version.empty()) request.AddQueryParam("version", _version);
  if (_clientsVersions) request.AddQueryParam("clients_versions", _clientsVersions);
  _httpClient.Send(std::move(request), {this, &HttpMatchmakingServer::OnInfoAnswered});
}

void HttpMatchmakingServer::OnInfoAnswered(const HttpResponse& response) {
  if (response.HasError()) return _delegates.Call(&Delegate::OnError, response.GetError());
  // The body is passed on as raw bytes, so making sense of it is left to the delegates.
  const auto body = response.GetBodyBytes();
  _delegates.Call(&Delegate::OnMatchInfoReceived, std::vector<std::uint8_t>(body.begin(), body.end()));
}

void HttpMatchmakingServer::NotifyResults(const std::string& matchId, const std::shared_ptr<AttrDic>& results,
                                          const std::shared_ptr<AttrDic>& customData) {
  HttpRequest request = CreateRequest("/end_match", HttpRequest::MethodType::POST);
  request.AddBodyParam("match_id", matchId);
  request.AddBodyParam("players", results);
  request.AddBodyParam("custom_data", customData);
  // The sent results travel with the callback, because OnResultsAnswered falls back on them.
  _httpClient.Send(std::move(request), {this, [this, results](const HttpResponse& response) {
                                          OnResultsAnswered(response, results);
                                        }});
}

void HttpMatchmakingServer::OnResultsAnswered(const HttpResponse& response,
                                              std::shared_ptr<AttrDic> results) {
  if (response.HasError()) return _delegates.Call(&Delegate::OnError, response.GetError());
  try {
    const auto answered = Attributes::JsonAttrParser().Parse(response.GetBodyBytes())->AsDic();
    // The backend's version wins if it has entries; an empty dictionary leaves the results as they
    // were sent.
    if (answered->GetCount() > 0) results = answered;
  } catch (const Engine::FormatError& failure) {
    // A body that can't be parsed counts as a failure, and the sent results are not announced in
    // its place.
    return _delegates.Call(&Delegate::OnError, Base::Error(failure.what()));
  }
  _delegates.Call(&Delegate::OnResultsReceived, results);
}

}  // namespace Quarrow::Matchmaking
