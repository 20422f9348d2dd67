#include "engine/animation/Animator.h"
#include "engine/render/Renderer.h"
#include "game/utils/EngineNames.h"

namespace KT {
namespace {

/// Does something once, some time after its object starts, and then removes itself.
class Delay : public Component {
 public:
  void StartCountdown() { Run(CountDown()); }

 private:
  virtual void Finish() = 0;

  void OnStart() override {
    if (_playOnAwake) StartCountdown();
  }

  Routine CountDown() {
    co_yield Seconds{_delay};
    Finish();
    Engine::Destroy(this);
  }

  float _delay = 0;
  bool _playOnAwake = true;

  BOOST_DESCRIBE_CLASS(Delay, (), (StartCountdown), (), (_delay, _playOnAwake))
};

class DelayAnimation final : public Delay {
  void Finish() override { Engine::Require(Get<Engine::Animator>())->SetIsEnabled(true); }

  BOOST_DESCRIBE_CLASS(DelayAnimation, (Delay), (), (), ())
};

class DelayRenderer final : public Delay {
  void Finish() override { Engine::Require(Get<Engine::Renderer>())->SetIsEnabled(true); }

  BOOST_DESCRIBE_CLASS(DelayRenderer, (Delay), (), (), ())
};

ENGINE_REGISTER([] {
  Engine::Register<DelayAnimation>("DelayAnimation");
  Engine::Register<DelayRenderer>("DelayRenderer");
});

}  // namespace
}  // namespace KT
