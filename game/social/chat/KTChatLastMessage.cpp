#include "game/social/chat/KTChatLastMessage.h"

#include "engine/tween/Tween.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "framework/core/text/Utf8.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/services/ServiceLocator.h"

namespace KT::BuildMap::UI::Chat {
namespace {

constexpr float kTimeFade = 0.25f;
constexpr float kTimeBetweenRefresh = 2;

ENGINE_REGISTER([] { Engine::Register<KTChatLastMessagePresenter>("KT.KTChatLastMessagePresenter"); });

std::string Shorten(const std::string& text, int maxUnits) {
  namespace Utf8 = Quarrow::Utils::Utf8;
  constexpr std::string_view kEllipsis = "...";
  if (static_cast<int>(Utf8::CountUnits(text)) <= maxUnits) return text;
  std::string_view rest = text;
  std::size_t length = 0;
  for (int left = maxUnits - static_cast<int>(kEllipsis.size()); !rest.empty();
       length = text.size() - rest.size()) {
    left -= Utf8::Take(rest) > 0xFFFF ? 2 : 1;
    if (left < 0) break;
  }
  return text.substr(0, length).append(kEllipsis);
}

}  // namespace

// ---- the bubble ----

void KTChatLastMessagePresenter::Init(const std::string& lastMessage) {
  using Model::Game::AllianceData::AllianceGameData;
  _maxCharacters = ServiceLocator::GetGameData()->GetAllianceGameData().Globals.GetInt(
      AllianceGameData::kMaxChractersLastMessageKey, _maxCharacters);
  if (lastMessage.empty()) return LeaveAlliance();
  _currentMessage = lastMessage;
  OnUpdateMessage();
  Tween::StopAll(*_containerNotification);
  _containerNotification->SetAlpha(1);
}

void KTChatLastMessagePresenter::Show(Callback<void()> endAnimationCallback) {
  BaseViewPresenter::Show(std::move(endAnimationCallback));
  Init(std::string(_lastMessageToShow));
}

void KTChatLastMessagePresenter::ShowNewMessage(const std::string& message) {
  _currentMessage = message;
  if (_containerNotification->GetObject()->IsActive() && !_lastMessageToShow.empty()) {
    HideMessage();
  } else {
    OnUpdateMessage();
  }
}

void KTChatLastMessagePresenter::HideMessage() {
  Tween::StopAll(*_containerNotification);
  Tween::Fade(*_containerNotification, 0.f,
              {.Seconds = kTimeFade, .Completed = {this, &KTChatLastMessagePresenter::OnUpdateMessage}});
}

void KTChatLastMessagePresenter::OnUpdateMessage() {
  _labelText->SetText(Shorten(_currentMessage, _maxCharacters));
  _lastMessageToShow = _currentMessage;
  ShowMessage();
}

void KTChatLastMessagePresenter::ShowMessage() {
  _containerNotification->GetObject()->SetIsActive(true);
  Tween::Fade(*_containerNotification, 1.f, {kTimeFade});
}

void KTChatLastMessagePresenter::LeaveAlliance() {
  Tween::StopAll(*_containerNotification);
  _labelText->SetText({});
  _currentMessage.clear();
  _lastMessageToShow.clear();
  _containerNotification->SetAlpha(0);
  _containerNotification->GetObject()->SetIsActive(false);
}

// ---- its lines ----

void KTChatLastMessageController::Init(const std::string& lastMessage, ChatEntry entry) {
  _shown = std::move(entry);
  if (_presenter) _presenter->Init(lastMessage);
}

void KTChatLastMessageController::LeaveAlliance() {
  _queueMessage.clear();
  _shown = nullptr;
  if (_presenter) _presenter->LeaveAlliance();
}

void KTChatLastMessageController::SetIsCovered(bool isCovered) {
  // Those before the latest have been read in the chat.
  if (!isCovered && _queueMessage.size() > 1)
    _queueMessage.erase(_queueMessage.begin(), _queueMessage.end() - 1);
  if (!isCovered) CheckSettled();
  if (_presenter) _presenter->SetIsCovered(isCovered);
}

void KTChatLastMessageController::CheckSettled() {
  if (_queueMessage.empty() && _shown && ChatUtils::IsSettled(*_shown)) Settled();
}

void KTChatLastMessageController::RegisterRunner() {
  ServiceLocator::GetUpdateRunner()->Add(this, Quarrow::Utils::UpdateableTimeMode::GameTimeUnscaled,
                                         kTimeBetweenRefresh);
}

void KTChatLastMessageController::UnregisterRunner() {
  if (const auto runner = ServiceLocator::GetUpdateRunner()) runner->Remove(this);
}

void KTChatLastMessageController::Update() {
  if (!_presenter) return;
  std::erase_if(_queueMessage, [](const Line& line) { return ChatUtils::IsSettled(*line.Entry); });
  if (_queueMessage.empty()) return CheckSettled();
  _presenter->ShowNewMessage(_queueMessage.front().Text);
  _shown = std::move(_queueMessage.front().Entry);
  _queueMessage.pop_front();
}

}  // namespace KT::BuildMap::UI::Chat
