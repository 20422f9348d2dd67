#include "game/ui/notifications/NotificationPanel.h"

#include "engine/scene/World.h"
#include "engine/tween/Tween.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"

namespace Quarrow {
namespace {

using KT::ServiceLocator;

constexpr float kPopSeconds = 0.2f;
/// How much wider than its text the plate behind a notice is.
constexpr int kPlateMargin = 64;
constexpr float kNarrowestScreen = 1280;
/// Half the height of a line's plate and a little, in shares of the screen's height.
constexpr float kFootAnchorY = 0.037f;

int CountLines(float labelHeight) {
  return labelHeight > 50 ? 2 : 1;
}

ENGINE_REGISTER([] { Engine::Register<NotificationPanel>("Quarrow.NotificationPanel"); });

}  // namespace

void NotificationPanel::Initialize(std::string message, Engine::SceneObject* parentObject) {
  if (parentObject) {
    _lastParent = GetObject()->GetParent();
    GetObject()->SetParent(parentObject);
  }
  _time = 0;
  _textLabel->SetText(std::move(message));
  _textLabel->SetAlpha(0);
  if (_backgroundSprite)
    _backgroundSprite->SetSize(
        static_cast<int>(_textLabel->GetTextSize().X) + kPlateMargin,
        _initBackgroundHeightY * CountLines(static_cast<float>(_textLabel->GetHeight())));
  UpdateTextLabelPostion();
  GetObject()->SetIsActive(true);
}

void NotificationPanel::StandOverMap(float shift, float drop) {
  auto& anchor = *Engine::Require(Get<Engine::ScreenAnchor>());
  const float room = (kNarrowestScreen - kPlateMargin - _textLabel->GetTextSize().X) / 2;
  // The lowest line stands where a single one would, so that the next notice covers none.
  const int further = CountLines(static_cast<float>(_textLabel->GetHeight())) - 1;
  const float height = _offsetBetweenLines * static_cast<float>(further) / 2;
  anchor.SetSide(Engine::Pivot::Center);
  anchor.SetOffset({std::min(shift, room), 0});
  anchor.SetRelativeOffset({0, _initAnchorY + height + _rise - drop});
}

void NotificationPanel::StandOverScreen() {
  auto& anchor = *Engine::Require(Get<Engine::ScreenAnchor>());
  const int lines = CountLines(static_cast<float>(_textLabel->GetHeight()));
  anchor.SetSide(Engine::Pivot::Bottom);
  anchor.SetOffset({});
  anchor.SetRelativeOffset({0, kFootAnchorY * static_cast<float>(lines) + _rise});
}

void NotificationPanel::UpdateTextLabelPostion() {
  for (const auto& older : ServiceLocator::GetNotificationDispatcher()->GetNotificationMessages()) {
    if (older.Panel.Get() != this)
      older.Panel->IncrementPosition(static_cast<float>(_textLabel->GetHeight()));
  }
  PopIn(2);
}

void NotificationPanel::PopIn(float fromScale) {
  Engine::Tween::Scale(*GetObject(),
                       Engine::Between(Engine::Vector3{fromScale, fromScale, 1}, Engine::Vector3::One()),
                       {kPopSeconds});
  _state = State::SHOW;
}

void NotificationPanel::IncrementPosition(float sizeY) {
  auto& anchor = *Engine::Require(Get<Engine::ScreenAnchor>());
  const float rise = _offsetBetweenLines * static_cast<float>(CountLines(sizeY));
  anchor.SetRelativeOffset(anchor.GetRelativeOffset() + Engine::Vector2{0, rise});
  _rise += rise;
}

void NotificationPanel::UpdatePanel() {
  if (_state != State::NONE) UpdateAlpha();
}

void NotificationPanel::UpdateAlpha() {
  const float seconds = Engine::World::Get().GetTime().GetDelta();
  if (_state == State::SHOW) {
    _guiAlpha += seconds * _fadeInSpeed;
    _time = 0;
    if (_guiAlpha >= 1) _state = State::STAY;
  } else if (_state == State::STAY) {
    _time += seconds;
    if (_time >= _stayTime) _state = State::HIDE;
  } else if (_state == State::HIDE) {
    _guiAlpha -= seconds * _fadeOutSpeed;
    if (_guiAlpha <= 0) Finish();
  }
  _guiAlpha = std::clamp(_guiAlpha, 0.f, 1.f);
  _textLabel->SetAlpha(_guiAlpha);
}

void NotificationPanel::Finish() {
  auto& anchor = *Engine::Require(Get<Engine::ScreenAnchor>());
  anchor.SetRelativeOffset({anchor.GetRelativeOffset().X, _initAnchorY});
  _rise = 0;
  RemoveNotification();
  if (const auto parent = std::exchange(_lastParent, nullptr)) GetObject()->SetParent(parent.Get());
  GetObject()->SetIsActive(false);
}

void NotificationPanel::RemoveNotification() {
  ServiceLocator::GetNotificationDispatcher()->RemoveNotification(*this);
  ServiceLocator::GetGUIController()->RemoveNotification(*this);
  _state = State::NONE;
}

}  // namespace Quarrow
