/*
 * Keeps long-lived HTTP exchanges open and hands on their data as it arrives. `Connect` sends the
 * request and lists the stream, and one shared routine then advances the transport and updates
 * each listed stream once a frame, until the list is empty. A stream is active as long as it holds
 * its connection, and `Finalise` takes that away before anyone is told. Callbacks can therefore
 * cancel streams or dispose the client while the routine is at work.
 */
#include "framework/backend/http/curl/CurlHttpStreamClient.h"

#include "engine/core/Console.h"
#include "engine/scene/Routines.h"
#include "framework/services/appevents/IAppEvents.h"

namespace Quarrow::Network {

CurlHttpStream::CurlHttpStream(std::unique_ptr<Curl::Connection> connection, const HttpRequest& request,
                               HttpStreamClosedDelegate del)
    : _connection(std::move(connection)), _callback(std::move(del)) {
  if (_connection->IsStreamed()) throw Engine::InvalidOperationError("Http is already streamed");
  _connection->SetIsStreamed(true);
  // A result that is ready at once closes the stream inside the constructor, so the callback runs
  // before `Connect` returns. The routine drops the ended stream at its first pass.
  if (!_connection->Send(Curl::RequestStruct::From(request, _connection->GetId()))) Finalise(false);
}

void CurlHttpStream::SendData(std::string data) {
  if (_connection) _connection->SendStreamMessage({std::move(data)});
}

bool CurlHttpStream::Update() {
  // Without a listener nothing is taken, and the data stays with the connection.
  if (_connection && DataReceived.HasListeners()) {
    const std::string message = _connection->TakeIncoming();
    if (!message.empty()) Engine::Guarded("a listener of an HTTP stream", [&] { DataReceived(message); });
  }
  // Tested again because a listener may have cancelled the stream. Coming after the delivery, it
  // lets the last data be heard before the end.
  if (_connection && _connection->IsFinished()) Finalise(false);
  return !IsActive();
}

void CurlHttpStream::Finalise(bool isCancelled) {
  const auto connection = std::move(_connection);
  if (!connection) return;
  const HttpResponse response = connection->Collect(isCancelled);
  Engine::Guarded("the end of an HTTP stream", [&] { std::exchange(_callback, {})(response); });
}

CurlHttpStreamClient::CurlHttpStreamClient(Utils::ICoroutineRunner& runner, AppEvents::IAppEvents* appEvents)
    : _runner(&runner),
      _appEvents(appEvents),
      _curl(true),
      _backgroundPause({this, &CurlHttpStreamClient::OnWillGoBackground},
                       {this, &CurlHttpStreamClient::WasOnBackground}) {}

CurlHttpStreamClient::~CurlHttpStreamClient() {
  for (const auto& stream : _running) stream->Release();
  Dispose();
}

std::shared_ptr<IHttpStream> CurlHttpStreamClient::Connect(HttpRequest request,
                                                           HttpStreamClosedDelegate del) {
  if (!request.GetUrl()) {
    del(HttpResponse(HttpResponse::StatusCodeType::BadRequestError));
    return nullptr;
  }
  RequestSetup(request);
  request.BeforeSend();
  const auto stream = std::make_shared<CurlHttpStream>(_curl.CreateConnection(), request, std::move(del));
  _running.push_back(stream);
  // The routine ends with the last stream, so a later `Connect` needs a new one, while a running
  // routine finds the new stream in the list.
  if (!_updateCoroutine || _updateCoroutine->IsDone())
    _updateCoroutine = _runner->StartCoroutine(Update(this));
  return stream;
}

Engine::Routine CurlHttpStreamClient::Update(Engine::Ref<CurlHttpStreamClient> client) {
  // The caller of `Connect` has yet to add its listener.
  co_yield Engine::NextFrame();
  while (client && !client->_running.empty()) {
    client->_curl.Update();
    // Listeners may open and close streams, and end the client.
    const auto streams = client->_running;
    for (const auto& stream : streams) {
      if (stream->Update() && client) std::erase(client->_running, stream);
    }
    co_yield Engine::NextFrame();
  }
}

void CurlHttpStreamClient::Dispose() {
  for (const auto& stream : std::exchange(_running, {})) stream->Cancel();
  // Streams that were opened by a closing callback end unheard.
  for (const auto& stream : std::exchange(_running, {})) {
    stream->Release();
    stream->Cancel();
  }
  if (const auto polling = std::move(_updateCoroutine); polling && _runner) _runner->StopCoroutine(polling);
  DisconnectAppEvents();
  _curl.Dispose();
}

}  // namespace Quarrow::Network
