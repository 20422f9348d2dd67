#include "framework/backend/sync/Farewell.h"

#include "framework/attributes/LitJsonAttrParser.h"
#include "framework/attributes/MakeDic.h"
#include "framework/attributes/storage/AttrStorages.h"
#include "framework/backend/http/BackendAnswer.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/backend/login/LoginProtocol.h"
#include "framework/core/Log.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/text/Format.h"
#include "framework/sync/Packet.h"

namespace Quarrow::ServerSync {

using Login::LoginProtocol::kSessionId;
using Network::HttpRequest;
using Network::HttpResponse;
namespace TimeUtils = Utils::TimeUtils;

namespace {

/// In the storage.
constexpr char kKeptPacket[] = "UnansweredPacket";

/// A login waits for as long as the backend can't be reached. Where the backend fails over this packet alone,
/// it waits for so many seconds: a full disk or a service that is down is mostly mended by then.
constexpr std::int64_t kPatience = 3600;
/// After that it goes ahead once the packet has failed so often in a row, with answers to something else
/// between.
constexpr int kMostFailures = 3;

std::int64_t GetTimePacked(const HttpRequest& packet) {
  const auto members = Attributes::LitJsonAttrParser().ParseString(packet.GetBody())->AssertDic();
  return members->Get<std::int64_t>(Packet::TimestampKey);
}

/// Whether the backend has taken the packet, or refused it for good.
bool HasAnswered(const HttpResponse& received) {
  const HttpResponse& response = Network::FromBackend(received);
  return response.HasError() ? !response.HasRecoverableError()
                             : Network::ReadReply(response, true) != nullptr;
}

/// Why the login has to wait.
Base::Error ExplainDelay(const HttpResponse& received) {
  return {received.GetStatusCode(), "The last changes couldn't be sent"};
}

}  // namespace

Farewell::Farewell(Network::IHttpClient& httpClient) : _httpClient(&httpClient) {}

// ---- on the device ----

void Farewell::Keep(const HttpRequest& packet) const {
  if (!_storage) return;
  _storage->Save(kKeptPacket,
                 *Attributes::MakeDic({{"path", packet.GetUrl()->GetPath()},
                                       {kSessionId, packet.GetQueryParams()->Get<std::string>(kSessionId)},
                                       {"body", packet.GetBody()}}));
}

void Farewell::DropKept() const {
  if (_storage) _storage->Remove(kKeptPacket);
}

void Farewell::TakeKept(const Address& address) {
  if (_packet) return;
  try {
    const std::shared_ptr<Attributes::Attr> kept = _storage ? _storage->Load(kKeptPacket) : nullptr;
    if (Attributes::Attr::IsNullOrEmpty(kept)) return;
    const auto members = kept->AssertDic();
    HttpRequest packet = address(members->Get<std::string>("body"));
    if (!packet.GetUrl() || packet.GetUrl()->GetPath() != members->Get<std::string>("path")) return;
    packet.AddQueryParam(kSessionId, members->Get<std::string>(kSessionId));
    Take(std::move(packet));
  } catch (const std::exception& exception) {
    LOG_W("Command queue", Utils::Format("What was kept can't be read: {0}", exception.what()));
    DropKept();
  }
}

// ---- on its way ----

void Farewell::Take(HttpRequest packet) {
  _time = GetTimePacked(packet);
  _packet = std::move(packet);
}

void Farewell::Drop() {
  if (!_packet) return;
  _packet.reset();
  DropKept();
}

void Farewell::Send(Base::ErrorDelegate then) {
  if (!_packet) return then({});
  // An earlier attempt may hang on a dead connection.
  Network::GiveUp(_connection);
  _listeners.push_back(std::move(then));
  Try(0);
}

/// `failures` is how often the packet has failed just now, while the backend has answered something else.
void Farewell::Try(int failures) {
  const auto onReply = [this, failures](const HttpResponse& received) {
    if (HasAnswered(received)) {
      Drop();
      return End({});
    }
    if (failures + 1 == kMostFailures) {
      // If the login fails as well, the packet isn't at fault, and waits for as long again.
      _time = TimeUtils::GetTimestamp();
      return End({});
    }
    // By a clock that was put back it comes from the future, and nobody has to wait until then.
    const std::int64_t age = std::abs(TimeUtils::GetTimestamp() - _time);
    if (!_packet || age < kPatience) return End(ExplainDelay(received));
    AskWhetherBackendAnswers(failures + 1);
  };
  _connection = _httpClient->Send(*_packet, {this, onReply});
}

/// Mostly it doesn't, and the packet waits on. Where it does, the packet alone may be at fault.
void Farewell::AskWhetherBackendAnswers(int failures) {
  // Without a session the backend refuses this, and looks at nothing else that may be out of order.
  HttpRequest question = *_packet;
  question.RemoveQueryParam(kSessionId);
  question.SetBody("{}");
  const auto onReply = [this, failures](const HttpResponse& received) {
    if (!_packet || !HasAnswered(received)) return End(ExplainDelay(received));
    Try(failures);
  };
  _connection = _httpClient->Send(std::move(question), {this, onReply});
}

void Farewell::End(const Base::Error& delay) {
  for (const Base::ErrorDelegate& listener : std::exchange(_listeners, {}))
    Engine::Guarded("the farewell", [&] { listener(delay); });
}

}  // namespace Quarrow::ServerSync
