#include "game/hud/bars/BarEffects.h"

#include "engine/tween/Tween.h"
#include "engine/ui/text/Label.h"

namespace KT::BuildMap::UI::HUD::Presenters::BarEffects {
namespace {

constexpr float kBounceScale = 1.3f;
constexpr float kBounceSeconds = 0.05f;
constexpr float kSwellSeconds = 0.15f;
constexpr Color kRed{1, 0, 0, 1};

void Swell(const Label& label, float scale) {
  Tween::Scale(*label.GetObject(), Vector3::One() * scale, {kSwellSeconds, 0, Engine::Ease::InOutSine});
}

}  // namespace

void Bounce(SceneObject& icon, Callback<void()> finished) {
  Tween::Scale(icon, Engine::Between(Vector3::One(), Vector3::One() * kBounceScale),
               {.Seconds = kBounceSeconds,
                .Ease = Engine::Ease::InOutSine,
                .Times = 2,
                .Swings = true,
                .Completed = std::move(finished)});
}

Routine WarnFull(Ref<Label> label, float scale) {
  const Seconds lead{0.1f}, swelling{kSwellSeconds}, held{0.2f};
  co_yield lead;
  Swell(*label, scale);
  co_yield swelling;
  label->SetColor(kRed);
  co_yield held;
  Swell(*label, 1);
  co_yield swelling;
  label->SetColor(Color::White());
}

}  // namespace KT::BuildMap::UI::HUD::Presenters::BarEffects
