/*
 * Starts a transfer as soon as its connection is made, then polls it once a frame from a routine
 * until the response can be collected. A finished transfer, a cancelled one and one whose result
 * is ready at once all end in `ReceiveData`. The client's only other work is to hold the transport
 * still while the app is in the background.
 */
#include "framework/backend/http/curl/CurlHttpClient.h"

namespace Quarrow::Network {
namespace {

class CurlHttpConnection final : public BaseYieldHttpConnection {
 public:
  CurlHttpConnection(std::unique_ptr<Curl::Connection> connection, HttpResponseDelegate del)
      : BaseYieldHttpConnection(std::move(del)), _connection(std::move(connection)) {}

  void Send(const HttpRequest& request) {
    if (!_connection->Send(Curl::RequestStruct::From(request, _connection->GetId()))) ReceiveData(false);
  }
  void Cancel() override { ReceiveData(true); }
  Engine::Routine Update() override {
    while (_connection && !_connection->Update()) co_yield Engine::NextFrame();
    ReceiveData(false);
  }

 private:
  void ReceiveData(bool isCancelled) {
    // The field is emptied before the delegate runs, so a `Cancel` from inside the callback finds
    // nothing left to deliver.
    if (const auto connection = std::move(_connection)) OnResponse(connection->Collect(isCancelled));
  }

  /// Null once the response has been delivered.
  std::unique_ptr<Curl::Connection> _connection;
};

}  // namespace

CurlHttpClient::CurlHttpClient(Utils::ICoroutineRunner& runner, bool supportHttp2)
    : BaseYieldHttpClient(runner),
      _curl(supportHttp2),
      _backgroundPause({this, &CurlHttpClient::OnWillGoBackground},
                       {this, &CurlHttpClient::WasOnBackground}) {}

void CurlHttpClient::Dispose() {
  BaseYieldHttpClient::Dispose();
  _backgroundPause.Follow(nullptr);
  _curl.Dispose();
}

CurlHttpClient::Connection CurlHttpClient::CreateConnection(const HttpRequest& request,
                                                            HttpResponseDelegate del) {
  const auto connection = std::make_shared<CurlHttpConnection>(_curl.CreateConnection(), std::move(del));
  connection->Send(request);
  return connection;
}

void CurlHttpClient::OnWillGoBackground() {
  // Stepping first gives a finished transfer the chance to answer before the pause. Validity is
  // tested afterwards, since a disposed transport throws.
  if (const Connection current = GetCurrent()) current->Update().Step();
  if (_curl.IsValidInstance()) _curl.SetPause(true);
}

}  // namespace Quarrow::Network
