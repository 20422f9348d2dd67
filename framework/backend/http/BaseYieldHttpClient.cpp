#include "framework/backend/http/BaseYieldHttpClient.h"

#include "engine/scene/Routines.h"
#include "framework/core/Log.h"

namespace Quarrow::Network {

void BaseYieldHttpConnection::OnResponse(const HttpResponse& response) {
  try {
    std::exchange(_callback, {})(response);
  } catch (const std::exception& exception) {
    LOG_X(exception);
  }
}

std::shared_ptr<IHttpConnection> BaseYieldHttpClient::Send(HttpRequest request, HttpResponseDelegate del) {
  if (!request.GetUrl()) {
    del(HttpResponse(HttpResponse::StatusCodeType::BadRequestError));
    return nullptr;
  }
  SetupHttpRequest(request);
  request.BeforeSend();
  const Connection connection = CreateConnection(request, std::move(del));
  _pending.Add(request.GetPriority(), connection);
  if (!_updateCoroutine || _updateCoroutine->IsDone()) {
    if (!_current) _current = _pending.Remove();
    _updateCoroutine = _runner->StartCoroutine(Update(this));
  }
  return connection;
}

void BaseYieldHttpClient::SetupHttpRequest(HttpRequest& request) {
  if (request.GetProxy().empty()) request.SetProxy(_defaultProxy);
  if (request.GetTimeout() == 0) request.SetTimeout(DefaultTimeout);
  RequestSetup(request);
}

Engine::Routine BaseYieldHttpClient::Update(Engine::Ref<BaseYieldHttpClient> client) {
  // However fast a server is, its answer doesn't arrive inside `Send`.
  co_yield Engine::NextFrame();
  // A callback may dispose of the client, or end it.
  while (client && client->_current) {
    const Connection current = client->_current;
    for (Engine::Routine polling = current->Update(); polling.Step();) co_yield Engine::NextFrame();
    if (client && client->_current == current) client->_current = client->_pending.Remove();
  }
}

void BaseYieldHttpClient::Dispose() {
  for (const Connection& connection : _pending.GetAll()) connection->Cancel();
  Abandon();
}

void BaseYieldHttpClient::Abandon() {
  std::vector<Connection> connections = _pending.GetAll();
  _pending.Clear();
  if (_current) connections.push_back(std::move(_current));
  for (const Connection& connection : connections) {
    connection->Release();
    connection->Cancel();
  }
  if (const auto polling = std::move(_updateCoroutine); polling && _runner) _runner->StopCoroutine(polling);
}

}  // namespace Quarrow::Network
