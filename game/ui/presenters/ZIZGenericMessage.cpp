#include "game/ui/presenters/ZIZGenericMessage.h"

#include "engine/tween/Tween.h"

namespace KT {
namespace {

ENGINE_REGISTER([] { Engine::Register<ZIZGenericMessage>("KT.ZIZGenericMessage"); });

}  // namespace

void ZIZGenericMessage::Show(Callback<void()> callbackEnd) {
  GetObject()->SetIsActive(true);
  _callbackEnd = std::move(callbackEnd);
  StopRoutines();
  Run(Play());
}

void ZIZGenericMessage::Show(std::string time, std::string message, const Color& colorTime,
                             Callback<void()> callbackEnd) {
  if (_labelTime) {
    _labelTime->SetColor(colorTime);
    _labelTime->SetText(std::move(time));
  }
  if (_labelMessage) _labelMessage->SetText(std::move(message));
  Show(std::move(callbackEnd));
}

Routine ZIZGenericMessage::Play() {
  const auto animate = [this](const char* clip, Engine::Way<float> alpha, float scale, float seconds,
                              Engine::Ease ease) {
    if (_baseAnimation && _baseAnimation->Play(clip)) return _baseAnimation->Show(clip);
    Tween::StopAll(*GetObject());
    if (auto* area = Get<Engine::Area>()) Tween::Fade(*area, alpha, {seconds / 2});
    Tween::Scale(*GetObject(), Vector3::One() * scale, {.Seconds = seconds, .Ease = ease});
  };
  animate("AnimIn", Engine::Between(0.f, 1.f), 1, _timeAnimIn, Engine::Ease::InOutSine);
  co_yield Seconds{_timeToWait};
  animate("AnimOut", 0.f, 0, _timeAnimOut, Engine::Ease::OutBounce);
  co_yield Seconds{_timeAnimOut};
  // Off first, so that the callback may show the banner again.
  GetObject()->SetIsActive(false);
  std::exchange(_callbackEnd, {})();
}

}  // namespace KT
