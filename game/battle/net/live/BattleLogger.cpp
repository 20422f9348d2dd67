#include "game/battle/net/live/BattleLogger.h"

#include "engine/resources/Preferences.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/core/text/Format.h"
#include "framework/core/text/StringUtils.h"
#include "game/services/ServiceLocator.h"
#include "game/services/utilities/EmailLogHelper.h"

namespace Game::DeterministicBattle::Utils {
namespace {

using Engine::LogKind;
using namespace Quarrow::Network;

constexpr char kDefaultSubjectText[] = "Simulation results";
constexpr char kDefaultBodyText[] = "Check attachment for all battles' simulation.";
constexpr char kQuery[] = "rtmp/determinism";

}  // namespace

void BattleLogger::TestSessionStart(int options, SenderType sender, std::uint64_t userId) {
  _loggingOptions = options;
  _sender = sender;
  _userId = userId;
}

void BattleLogger::BattleStart(const std::string& matchID) {
  _currentMatchID = matchID;
  Log(std::string(58, '*'));
  Log("Match " + matchID + " starts");
}

void BattleLogger::Append(LogKind kind, const std::string& line) {
  _text += line + '\n';
  if (_loggingOptions & Console) Engine::Console::Write(kind, line);
}

void BattleLogger::TestSessionEnd(const std::string& subject, const std::string& body,
                                  const std::string& filename) {
  if (_loggingOptions & Email) {
    // A mail that isn't taken must not cost the report, or the end of the battle.
    Engine::Guarded("mailing a battle's log", [&] {
      KT::Utils::EmailLogHelper::SendResultsByEmail(
          Engine::Preferences::Get().GetText(kRecipientsKey), _text,
          "[EBL BATTLE DATA] - " + (subject.empty() ? kDefaultSubjectText : subject),
          body.empty() ? kDefaultBodyText : body, filename);
    });
  }
  if (_loggingOptions & Server) SendReport();
}

void BattleLogger::SendReport() {
  const std::string player = _userId != 0 ? std::to_string(_userId) : "replay";
  Quarrow::Attributes::AttrDic report;
  report.SetValue("match_id", _currentMatchID);
  report.SetValue("result", _text);
  report.SetValue("who", static_cast<int>(_sender));
  report.SetValue("id", _sender == SenderType::Photon ? "photon" : player);

  HttpRequest request(Quarrow::Utils::StringUtils::CombineUri(_url, kQuery), HttpRequest::MethodType::POST);
  request.AddHeader(HttpRequest::ContentTypeHeader, HttpRequest::ContentTypeJson);
  request.SetBody(Quarrow::Attributes::JsonAttrSerializer().SerializeString(report));
  // The answer is logged also where the battle, and this logger with it, has gone by then.
  const auto client = KT::ServiceLocator::GetHttpClient();
  const auto onAnswer = [logger = Engine::Ref(this)](const HttpResponse& response) {
    if (response.HasError()) {
      return Engine::Console::Write(
          LogKind::Error, Quarrow::Utils::Format("Error sending battle. Code: {0}, Body: {1}",
                                                 response.GetError().ToString(), response.GetBody()));
    }
    Engine::Console::Write(LogKind::Message, "HTTP request succeeded!");
    if (logger) logger->OnServerRequestFinishedCallback();
  };
  client->Send(std::move(request), {Engine::WatchedPart(client.Get()), onAnswer});
}

}  // namespace Game::DeterministicBattle::Utils
