#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/math/Color.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/widgets/Widget.h"
#include "framework/core/IDisposable.h"

namespace Quarrow::Hardware {
struct IDeviceInfo;
}

/// Numbers for engineers: how long frames take, how much is drawn, what the device is.
namespace Quarrow::Profiling {

/// Times in milliseconds. What nobody measures stays 0.
struct FrameInfo {
  float FrameTime = 0;
  float PlayerTime = 0, OpenglTime = 0, PresentTime = 0, PhysicsTime = 0, AnimationTime = 0, CullingTime = 0;
  float SkinningTime = 0, BatchingTime = 0, RenderTime = 0, ScriptUpdateTime = 0, ScriptFixedUpdateTime = 0;
  float ScriptCoroutinesTime = 0;
  std::uint32_t DrawCalls = 0, BatchedDrawCalls = 0;
  /// Entries in the lists of triangles, three for each.
  std::uint32_t Tris = 0, BatchedTris = 0;
  std::uint32_t Verts = 0, BatchedVerts = 0;
  std::uint32_t FixedUpdates = 0;

  static FrameInfo Measure();
  float GetFps() const { return FrameTime == 0 ? 0 : 1000 / FrameTime; }
  std::string ToString() const;
};

struct GarbageInfo {
  std::uint32_t UsedHeap = 0, AllocatedHeap = 0, MaxCollectionsNum = 0;
  float StopWorldTime = 0, MarkTime = 0, ReclaimTime = 0, StartWorldTime = 0, CollectionTime = 0,
        TotalTime = 0;

  static GarbageInfo Measure();
  std::string ToString() const;
};

/// Samples once in an interval, from the frames of a component.
class PerfInfo final : public IDisposable, public Engine::Watched {
 public:
  /// Without a device its part of the text is empty.
  PerfInfo(Engine::Component* behaviour, float updateInterval, const Hardware::IDeviceInfo* device = nullptr);
  ~PerfInfo() override { Dispose(); }

  const FrameInfo& GetFrame() const { return _frame; }
  const GarbageInfo& GetGarbage() const { return _garbage; }
  void Update();
  void UpdateStats();
  void Dispose() override;

  std::string ToString() const;
  std::string ToShortString() const;

  /// Asked for the way to the realtime service and back, in milliseconds.
  static std::function<int()> RoundTripTime;

 private:
  Engine::Routine UpdateEachFrame();

  Engine::Ref<Engine::Component> _behaviour;
  std::shared_ptr<Engine::RunningRoutine> _updateCoroutine;
  float _updateInterval;
  float _currentInterval = 0;
  FrameInfo _frame;
  GarbageInfo _garbage;
  std::string _device;
};

/// Shows the numbers over the whole screen.
class PerfInfoGUI final : public Engine::Component {
 public:
  std::shared_ptr<PerfInfo> Info;

 private:
  void OnStart() override;
  void OnLateFrame() override;

  Engine::Pivot _anchor = Engine::Pivot::TopLeft;
  Engine::Vector2 _border{5, 5};
  Engine::Color _color{0, 1, 0, 1};
  bool _shortText = false;
  bool _startEnabled = false;

  BOOST_DESCRIBE_CLASS(PerfInfoGUI, (), (), (), (_anchor, _border, _color, _shortText, _startEnabled))
};

}  // namespace Quarrow::Profiling
