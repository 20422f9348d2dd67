#include <boost/signals2.hpp>

#include "benchmarks/Figures.h"
#include "engine/core/Event.h"
#include "engine/scene/World.h"

namespace {

using namespace Engine;

struct Listener : Watched {
  void Hear(int number) { Sum += number; }
  std::int64_t Sum = 0;
};

class Stepper : public Component {
 public:
  void OnFrame() override { Steps++; }
  std::int64_t Steps = 0;
};

void MeasureRaise() {
  std::array<Listener, 8> listeners;
  Event<int> event;
  boost::signals2::signal<void(int)> signal;
  for (Listener& listener : listeners) {
    event.Add({&listener, &Listener::Hear});
    signal.connect([&listener](int number) { listener.Hear(number); });
  }
  const auto pair = Figures::Compare([&] { event(1); }, [&] { signal(1); });
  Figures::Print("engine.raise", pair.Own * 1e9, "ns", pair.Ratio());
}

void MeasureFrame() {
  ManualClock clock;
  World world(clock);
  std::vector<Component*> components;
  for (int i = 0; i < 10'000; i++) components.push_back(Create("o")->Add<Stepper>());
  world.RunFrame();
  const auto pair = Figures::Compare([&] { world.RunFrame(); },
                                     [&] {
                                       for (Component* component : components) component->OnFrame();
                                     });
  Figures::Print("engine.frame", pair.Own * 1e6, "us", pair.Ratio());
}

double MeasureCreate(int count) {
  ManualClock clock;
  World world(clock);
  SceneObject* parent = Create("parent");
  for (int i = 0; i < count; i++) Create("child", parent);
  constexpr int kChanges = 1000;  // a frame in between frees what was destroyed
  return Figures::Time([&] {
           for (int i = 0; i < kChanges; i++) {
             Create("child", parent);
             Destroy(parent->GetFirstChild());
           }
           world.RunFrame();
         }) /
         kChanges;
}

}  // namespace

FIGURES(engine) {
  MeasureRaise();
  MeasureFrame();
  Figures::Print("engine.create1k", MeasureCreate(1000) * 1e9, "ns");
  Figures::Print("engine.create100k", MeasureCreate(100'000) * 1e9, "ns");
}
