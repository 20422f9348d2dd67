#include "game/tracking/BattleErrorTracker.h"

#include "framework/attributes/MakeDic.h"
#include "framework/tracking/IEventTracker.h"
#include "game/tracking/BattleIds.h"

namespace KT::Tracking {

using namespace Common::Events;
using Quarrow::Attributes::MakeDic;
using Quarrow::ScriptEvents::AddListener;

namespace {

bool IsInBattleConnection() {
  return !GetConnectAttemptUID().empty();
}

std::string Shorten(const std::string& detail) {
  std::size_t kept = 0;
  for (int line = 0; line < BattleErrorTracker::MaxDetailLines; line++) {
    const std::size_t end = detail.find('\n', kept);
    if (end == detail.npos) return detail;
    kept = end + 1;
  }
  return detail.substr(0, kept) + "...\n";
}

std::shared_ptr<AttrDic> Describe(const std::string& message, const std::string& detail, int code) {
  const auto battle = MakeDic({{"connect_id", GetConnectAttemptUID()}});
  if (code >= 0) battle->SetValue("error_code", code);
  SetAll(*battle, {{"error_desc", message}, {"error_detail", Shorten(detail)}});
  return MakeDic({{"battle", battle}});
}

}  // namespace

BattleErrorTracker::BattleErrorTracker(Quarrow::ServerEvents::IEventTracker& tracker,
                                       Quarrow::ScriptEvents::IEventDispatcher& dispatcher)
    : _tracker(tracker) {
  AddListener<NetworkConnectionErrorEvent>(dispatcher, {this, &BattleErrorTracker::OnConnectionError});
  AddListener<EventLog>(dispatcher, {this, &BattleErrorTracker::OnLog});
}

void BattleErrorTracker::TrackError(const std::string& message, const std::string& detail, int code) {
  _tracker.TrackSystemEvent("battle.error", Describe(message, detail, code));
}

void BattleErrorTracker::TrackException(const std::string& message, const std::string& detail) {
  _tracker.TrackSystemEvent("battle.exception", Describe(message, detail, -1));
}

void BattleErrorTracker::OnConnectionError(const NetworkConnectionErrorEvent& event) {
  if (IsInBattleConnection()) TrackError(event.ErrorDescription, event.ErrorDetail, event.ErrorCode);
}

/// What is logged in here can't come back: the console raises nothing for the lines of its listeners.
void BattleErrorTracker::OnLog(const EventLog& event) {
  if (event.Type == Engine::LogKind::Exception && IsInBattleConnection())
    TrackException(event.LogString, event.StackTrace);
}

}  // namespace KT::Tracking
