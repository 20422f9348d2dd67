#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/math/Color.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/widgets/Widget.h"
#include "framework/core/IDisposable.h"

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

struct DeviceInfo {
  std::string DeviceModel;
  std::uint64_t DeviceTotalMemory = 0, DeviceUsedMemory = 0, DeviceTotalStorage = 0, DeviceUsedStorage = 0;
  std::string Platform, DeviceOS;
  int DeviceMaxTextureSize = 0;
  float DeviceScreenWidth = 0, DeviceScreenHeight = 0, DeviceScreenDPI = 0;
  int DevicesCPUCores = 0, DeviceCPUFreq = 0;
  std::string DeviceCPUModel, DeviceCPUArchitecture;
  std::string DeviceOpenGlVendor, DeviceOpenGlRenderer, DeviceOpenGlExtensions, DeviceOpenGlVersion;
  int DeviceOpenGlShading = 0, DeviceOpenGlMemorySize = 0;

  /// Asks the services' `IDeviceInfo`; empty where they have none.
  static DeviceInfo Measure();
  std::string ToString() const;
};

/// Samples once in an interval, from the frames of a component.
class PerfInfo final : public IDisposable, public Engine::Watched {
 public:
  PerfInfo(Engine::Component* behaviour, float updateInterval);
  ~PerfInfo() override { Dispose(); }

  const FrameInfo& GetFrame() const { return _frame; }
  const GarbageInfo& GetGarbage() const { return _garbage; }
  const DeviceInfo& GetDevice() const { return _device; }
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
  DeviceInfo _device = DeviceInfo::Measure();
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
