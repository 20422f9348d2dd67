/*
 * Searches by connecting to addresses that carry the user id and room, then reads JSON messages
 * until one decides the outcome. The status steers everything: messages, errors and disconnects
 * count only while it is Connecting or Waiting. Each outcome therefore calls Stop before it tells
 * the delegates, which makes the disconnect that follows an expected one.
 */
#include "framework/realtime/matchmaking/WebsocketMatchmakingClient.h"

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/backend/http/HttpRequest.h"
#include "framework/backend/login/ILoginData.h"

namespace Quarrow::Matchmaking {

using Base::Error;

WebsocketMatchmakingClient::WebsocketMatchmakingClient(const Login::ILoginData* loginData,
                                                       Network::IWebSocketClient& websocket)
    : _loginData(loginData), _websocket(websocket) {
  websocket.AddDelegate(this);
  websocket.RegisterReceiver(this);
}

void WebsocketMatchmakingClient::Start() {
  // Set before Connect, so that an error raised while connecting already counts as a failed
  // search.
  _status = Status::Connecting;
  // Without a login the id stays 0 and is sent as such.
  if (_loginData) _userId = _loginData->GetUserId();
  std::vector<std::string> urls = _websocket.GetUrls();
  for (std::string& url : urls) {
    Network::HttpRequest request(url);
    request.AddQueryParam("user_id", std::to_string(_userId));
    // The rewritten addresses go back to the socket, so the next Start may read them with the room
    // of an earlier search. An empty room therefore has to be removed, not just left out.
    GetRoom().empty() ? request.RemoveQueryParam("room") : request.AddQueryParam("room", GetRoom());
    url = request.GetUrl()->ToString();
  }
  _websocket.SetUrls(std::move(urls));
  _websocket.Connect();
}

void WebsocketMatchmakingClient::Stop() {
  // Has to come before Disconnect; otherwise OnClientDisconnected would take the closing for a
  // failure. That handler then sets the status to Idle.
  _status = Status::Finished;
  _websocket.Disconnect();
}

void WebsocketMatchmakingClient::Dispose() {
  // Unsubscribed first, so the disconnect caused by Stop no longer comes back here and the status
  // stays Finished.
  _websocket.RemoveDelegate(this);
  Stop();
}

void WebsocketMatchmakingClient::Fail(const Error& error) {
  // The end of a connection and its error are one failure.
  if (!IsSearching()) return;
  Stop();
  _delegates.Call(&Delegate::OnError, error);
}

void WebsocketMatchmakingClient::OnClientDisconnected() {
  if (IsSearching()) return Fail(Error("Disconnected without finding match."));
  _status = Status::Idle;
}

void WebsocketMatchmakingClient::OnMessageReceived(const Network::NetworkMessageData& data,
                                                   IO::IReader& reader) {
  // A socket's receiver can't be withdrawn.
  if (!IsSearching()) return;
  // Stays in place when the text can't be parsed; it has none of the keys below, so the last
  // branch reports the raw data.
  auto message = Attributes::Attr::InvalidDic();
  try {
    message = Attributes::JsonAttrParser().ParseString(reader.ReadString())->AsDic();
  } catch (const Engine::FormatError&) {
    // Fails below, as unknown data.
  }
  // Checked before "match_id", so a message with both is read as a status. "waiting" may come
  // repeatedly, and each one passes its estimate on.
  if (message->Has("status")) {
    const auto status = message->Get<std::string>("status");
    if (status == "timeout") return Fail({MatchmakingClientErrorCode::Timeout, "Match request timed out."});
    if (status != "waiting") return Fail(Error("Got unknown status: " + data.ToString()));
    _status = Status::Waiting;
    _delegates.Call(&Delegate::OnWaiting, message->Get<int>("estimated_time"));
  } else if (message->Has("match_id")) {
    // Ends the search first, so the disconnect isn't reported as an error and a delegate may start
    // again from its handler.
    Stop();
    _delegates.Call(&Delegate::OnMatched, Match{.Id = message->Get<std::string>("match_id"),
                                                .PlayerId = message->Get<std::string>("token"),
                                                .GameInfo = message->Get("PlayerInfo"),
                                                .ServerInfo = message->Get("server")});
  } else if (message->Has("error")) {
    Fail(Error("Got error: " + message->Get("error")->ToString()));
  } else {
    Fail(Error("Got unknown data: " + data.ToString()));
  }
}

}  // namespace Quarrow::Matchmaking
