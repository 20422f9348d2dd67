#include "game/services/utilities/RestServer.h"

#include "engine/core/Console.h"
#include "engine/core/Data.h"
#include "engine/net/HttpTransport.h"
#include "engine/ui/text/Localize.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/JsonAttrSerializer.h"

namespace KT::Rest {
namespace {

using Engine::Data;
using Quarrow::Attributes::AttrDic;

void Note(const std::string& line) {
  Engine::Console::Write(Engine::LogKind::Message, line);
}

std::string ToJson(const AttrDic& object) {
  return Quarrow::Attributes::JsonAttrSerializer().SerializeString(object);
}

/// What the service says went wrong, where it says so readably.
std::string DescribeFailure(const std::string& body) {
  try {
    const Data reply = Data::Parse(body, "reply");
    const Data errors = reply.Find("errors");
    if (errors.GetKind() != Data::Kind::List) return reply.Find("error").AsText();
    std::string message;
    for (std::size_t i = 0; i < errors.GetCount(); i++) {
      if (errors[i].GetKind() == Data::Kind::Text) message += errors[i].AsText() + "\n";
    }
    return message;
  } catch (const std::exception&) {
    return Engine::TextTable::Find("ServerError");
  }
}

}  // namespace

std::string Server::GetHeaders(const std::string& contentType) {
  return "Content-Type: " + contentType + "\nAccept: application/vnd." + Vendor + "+json; version=1\n";
}

Routine Server::doGet(std::string serviceURL, Reply onSuccess, Reply onFailed) {
  Note("SERVER: " + ServerURL + serviceURL);
  return Send({"GET", "getting...", "list got Successfully!"}, std::move(serviceURL), {}, onSuccess,
              onFailed);
}

Routine Server::doPost(std::string serviceURL, const AttrDic& jsonObject, Reply onSuccess, Reply onFailed) {
  return Send({"POST", "posting...", "OnPost Success!"}, std::move(serviceURL), ToJson(jsonObject), onSuccess,
              onFailed);
}

Routine Server::doPut(std::string serviceURL, const AttrDic& jsonObject, Reply onSuccess, Reply onFailed) {
  return Send({"PUT", "putting...", "OnPut Success!"}, std::move(serviceURL), ToJson(jsonObject), onSuccess,
              onFailed);
}

Routine Server::doDelete(std::string serviceURL, Reply onSuccess, Reply onFailed) {
  return Send({"DELETE", "deleting...", "OnDelete Success!"}, std::move(serviceURL), {}, onSuccess, onFailed);
}

Routine Server::Send(Verb verb, std::string serviceURL, std::string body, Reply onSuccess, Reply onFailed) {
  _isLoading = true;
  Note(verb.StartLine);
  const std::string url = ServerURL + serviceURL;
  const std::string headers = GetJSONHeaders();
  Engine::HttpTransport transport;
  const int id = transport.CreateConnection();
  transport.Send({.Id = id,
                  .Url = url.c_str(),
                  .Method = verb.Method,
                  .Headers = headers.c_str(),
                  .Body = body.data(),
                  .BodyLength = static_cast<std::int32_t>(body.size())});
  float elapsed = 0;
  while (!transport.Update(id) && (elapsed += Engine::World::Get().GetTime().GetDelta()) < ServerTimeOut)
    co_yield NextFrame{};

  _isLoading = false;
  if (!transport.IsFinished(id)) co_return onFailed(Engine::TextTable::Find("ServerTimeOutMsg"));
  const Engine::HttpTransport::Result result = transport.TakeResult(id);
  if (result.ErrorCode != 0 || result.Status / 100 != 2) co_return onFailed(DescribeFailure(result.Body));
  Note(std::to_string(elapsed) + " : " + result.Body);
  Note(verb.SuccessLine);
  onSuccess(result.Body);
}

void Server::GetBuilding() {
  const Server* server = GetInstance();
  if (!server || server->IsLoading()) return;
  GetMyBuildingSuccess(
      R"([{"name": "Castle", "level": 2, "x": 0, "y": 0}, {"name": "Nest", "level": 1, "x": 4, "y": 2}])");
}

}  // namespace KT::Rest
