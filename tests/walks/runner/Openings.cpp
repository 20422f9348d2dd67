#include "tests/walks/runner/Openings.h"

#include <time.h>

#include <fstream>

#include "engine/scene/World.h"
#include "game/ui/views/BaseViewPresenter.h"
#include "tests/walks/runner/Sight.h"

namespace Walks {
namespace {

/// Milliseconds that this thread has computed: whatever else the machine does must not count.
double GetComputed() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

/// The client is on its way from one place to another, and nothing can be pressed.
bool IsCovered() {
  return !Sight::Find("SplashScreen").empty() || !Sight::Find("LoadingScreen").empty();
}

int CountAbove(const Engine::SceneObject& object) {
  const Engine::SceneObject* parent = object.GetParent();
  return parent ? CountAbove(*parent) + 1 : 0;
}

}  // namespace

void Openings::Measure(const std::function<void()>& runFrame) {
  const bool wasCovered = IsCovered();
  const double start = GetComputed();
  runFrame();
  const double computed = GetComputed() - start;

  const std::set<int> before = std::exchange(_shown, {});
  const Engine::SceneObject* opened = nullptr;
  for (const KT::BaseViewPresenter* presenter : Engine::FindAll<KT::BaseViewPresenter>()) {
    if (!presenter->IsShown()) continue;
    const Engine::SceneObject* object = presenter->GetObject();
    _shown.insert(object->GetId());
    // Of several, the others are parts of the one that lies highest.
    if (!before.contains(object->GetId()) && (!opened || CountAbove(*object) < CountAbove(*opened)))
      opened = object;
  }
  if (!opened || wasCovered || IsCovered()) return;
  const std::string path = Sight::GetPath(*opened);
  if (_known.insert(path).second) std::ofstream(_file, std::ios::app) << computed << ' ' << path << '\n';
}

}  // namespace Walks
