/*
 * Collects frame, heap and device figures and turns them into text that an overlay draws. A
 * `PerfInfo` starts a routine on the component it is given; every frame the routine adds up the
 * elapsed time and, once the interval is reached, replaces the frame and heap samples with new
 * ones. The device is measured once, when the `PerfInfo` is made. The overlay redraws in its late
 * frame step, so between two samples it repeats the same figures, except for the round trip, which
 * the short text asks for anew.
 */
#include "framework/core/toolkit/PerfInfo.h"

#include <malloc.h>

#include "engine/render/Model.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "engine/scene/World.h"
#include "engine/ui/DebugScreen.h"
#include "framework/core/dependency/Services.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Profiling {
namespace {

using Utils::Format;

ENGINE_REGISTER([] { Engine::Register<PerfInfoGUI>("Quarrow.Profiling.PerfInfoGUI"); });

}  // namespace

// Without services or a device the result keeps its defaults, empty texts and zeros. A device that
// gives no memory or storage information loses only those figures, which become 0.
DeviceInfo DeviceInfo::Measure() {
  Dependency::Services* services = Dependency::Services::GetInstance();
  const auto* device = services ? services->Resolve<Hardware::IDeviceInfo>() : nullptr;
  if (!device) return {};
  const auto* memory = device->GetMemoryInfo();
  const auto* storage = device->GetStorageInfo();
  // Designated initializers must follow the order in which the struct declares its fields, so
  // moving a field there means moving its line here.
  return {.DeviceModel = device->GetModel(),
          .DeviceTotalMemory = memory ? memory->GetTotalMemory() : 0,
          .DeviceUsedMemory = memory ? memory->GetUsedMemory() : 0,
          .DeviceTotalStorage = storage ? storage->GetTotalStorage() : 0,
          .DeviceUsedStorage = storage ? storage->GetUsedStorage() : 0,
          .Platform = device->GetPlatform(),
          .DeviceOS = device->GetPlatformVersion(),
          .DeviceMaxTextureSize = device->GetMaxTextureSize(),
          .DeviceScreenWidth = device->GetScreenSize().X,
          .DeviceScreenHeight = device->GetScreenSize().Y,
          .DeviceScreenDPI = device->GetScreenDpi(),
          .DevicesCPUCores = device->GetCpuCores(),
          .DeviceCPUFreq = device->GetCpuFreq(),
          .DeviceCPUModel = device->GetCpuModel(),
          .DeviceCPUArchitecture = device->GetCpuArchitecture(),
          .DeviceOpenGlVendor = device->GetOpenglVendor(),
          .DeviceOpenGlRenderer = device->GetOpenglRenderer(),
          .DeviceOpenGlExtensions = device->GetOpenglExtensions(),
          .DeviceOpenGlVersion = device->GetOpenglVersion(),
          .DeviceOpenGlShading = device->GetOpenglShadingVersion(),
          .DeviceOpenGlMemorySize = device->GetOpenglMemorySize()};
}

std::string DeviceInfo::ToString() const {
  std::string text = Format("DeviceModel {0}\n", DeviceModel);
  text += Format("DeviceTotalMemory {0}, DeviceUsedMemory {1}\n", DeviceTotalMemory, DeviceUsedMemory);
  text += Format("DeviceTotalStorage {0}, DeviceUsedStorage {1}\n", DeviceTotalStorage, DeviceUsedStorage);
  text += Format("Platform {0}\nDeviceOS {1}\n", Platform, DeviceOS);
  text += Format("DeviceMaxTextureSize {0}\n", DeviceMaxTextureSize);
  text += Format("DeviceScreenWidth {0}, DeviceScreenHeight {1}\n", DeviceScreenWidth, DeviceScreenHeight);
  text += Format("DeviceScreenDPI {0}\nDevicesCPUCores {1}\n", DeviceScreenDPI, DevicesCPUCores);
  text += Format("DeviceCPUFreq {0}\nDeviceCPUModel {1}\n", DeviceCPUFreq, DeviceCPUModel);
  text += Format("DeviceCPUArch {0}\n", DeviceCPUArchitecture);
  text +=
      Format("DeviceOpenGgVendor {0}\nDeviceOpenGgRenderer {1}\n", DeviceOpenGlVendor, DeviceOpenGlRenderer);
  text += Format("DeviceOpenGgExtensions {0}\nDeviceOpenGgShading {1}\n", DeviceOpenGlExtensions,
                 DeviceOpenGlShading);
  return text + Format("DeviceOpenGlVersion {0}\nDeviceOpenGlMemorySize {1}", DeviceOpenGlVersion,
                       DeviceOpenGlMemorySize);
}

// Fills in only the frame time, `Verts` and `Tris`. A smoothed delta of 0.02 s becomes 20 ms, from
// which `GetFps` gets 50. A model with 4 vertices and 6 indices adds 4 to `Verts` and 6 to `Tris`.
FrameInfo FrameInfo::Measure() {
  FrameInfo info;
  info.FrameTime = Engine::World::Get().GetTime().GetSmoothDelta() * 1000;
  for (const auto* renderer : Engine::FindAll<Engine::ModelRenderer>()) {
    if (!renderer->GetModel()) continue;
    const Engine::MeshSize& mesh = renderer->GetModel()->GetMeshSize();
    info.Verts += static_cast<std::uint32_t>(mesh.Vertices);
    info.Tris += static_cast<std::uint32_t>(mesh.Indices);
  }
  return info;
}

std::string FrameInfo::ToString() const {
  std::string text = Format("fps {0:F2}\n", GetFps());
  text +=
      Format("times (ms) frame {0:F2}, render {1:F2}, player {2:F2}, ", FrameTime, RenderTime, PlayerTime);
  text += Format("opengl {0:F2}, present {1:F2}, physics {2:F2}, ", OpenglTime, PresentTime, PhysicsTime);
  text +=
      Format("animation {0:F2}\nculling {1:F2}, skinning {2:F2}, ", AnimationTime, CullingTime, SkinningTime);
  text += Format("batching {0:F2}, update {1:F2}, fixed update {2:F2}, ", BatchingTime, ScriptUpdateTime,
                 ScriptFixedUpdateTime);
  text +=
      Format("coroutines {0}\ncounts draws {1} ({2}), ", ScriptCoroutinesTime, DrawCalls, BatchedDrawCalls);
  text += Format("tris {0} ({1}), verts {2} ({3}), ", Tris, BatchedTris, Verts, BatchedVerts);
  return text + Format("fixed updates {0}", FixedUpdates);
}

// Reads the C library's allocator, in bytes: `uordblks` is what is handed out, `arena` plus
// `hblkhd` what was taken from the system by growing the heap and by mapping. The times and the
// number of collections stay 0.
GarbageInfo GarbageInfo::Measure() {
  const struct mallinfo2 heap = mallinfo2();
  GarbageInfo info;
  info.UsedHeap = static_cast<std::uint32_t>(heap.uordblks);
  info.AllocatedHeap = static_cast<std::uint32_t>(heap.arena + heap.hblkhd);
  return info;
}

std::string GarbageInfo::ToString() const {
  std::string text =
      Format("times (ms) total {0:F2}, world {1:F2} {2:F2}, ", TotalTime, StartWorldTime, StopWorldTime);
  text += Format("mark {0:F2}, reclaim {1:F2}, collection {2:F2}\n", MarkTime, ReclaimTime, CollectionTime);
  return text +
         Format("counts heap {0} ({1}), max collections {2}", UsedHeap, AllocatedHeap, MaxCollectionsNum);
}

// Shared by all instances. The default lets `ToShortString` call it without a check, so a
// replacement must not be an empty function: calling one throws.
std::function<int()> PerfInfo::RoundTripTime = [] { return 0; };

// The component must not be null, as the routine starts on it at once. The handle is kept so that
// `Dispose` can stop the routine.
PerfInfo::PerfInfo(Engine::Component* behaviour, float updateInterval)
    : _behaviour(behaviour), _updateInterval(updateInterval) {
  _updateCoroutine = behaviour->Run(UpdateEachFrame());
}

// Has no exit of its own; it runs until `Dispose` stops it.
Engine::Routine PerfInfo::UpdateEachFrame() {
  for (;;) {
    Update();
    co_yield Engine::NextFrame{};
  }
}

void PerfInfo::Update() {
  _currentInterval += Engine::World::Get().GetTime().GetDelta();
  if (_currentInterval < _updateInterval) return;
  // The excess is dropped, not carried over: with an interval of 1 s and frames of 0.3 s, a sample
  // is taken every fourth frame, after 1.2 s. Until the first one, the frame and heap figures are
  // zeros.
  _currentInterval = 0;
  UpdateStats();
}

void PerfInfo::UpdateStats() {
  _frame = FrameInfo::Measure();
  _garbage = GarbageInfo::Measure();
}

// Clearing the handle makes a second call harmless, which matters because the destructor calls
// this again. The last sample stays readable.
void PerfInfo::Dispose() {
  if (_updateCoroutine) _updateCoroutine->Stop();
  _updateCoroutine.reset();
}

std::string PerfInfo::ToString() const {
  return "frame\n" + _frame.ToString() + "\n----\ngarbage collector\n" + _garbage.ToString() +
         "\n----\ndevice info\n" + _device.ToString() + "\n";
}

std::string PerfInfo::ToShortString() const {
  std::string text =
      Format("fps: {0:F0}\ntris: {1} ({2})\n", _frame.GetFps(), _frame.Tris, _frame.BatchedTris);
  return text +
         Format("draws: {0} ({1})\nping: {2}\n", _frame.DrawCalls, _frame.BatchedDrawCalls, RoundTripTime());
}

void PerfInfoGUI::OnStart() {
  // An `Info` that was set beforehand is kept; otherwise one is made that samples once a second.
  // `OnLateFrame` uses it without a check, so it must exist by then.
  if (!Info) Info = Engine::Make<PerfInfo>(this, 1.f);
  SetIsEnabled(_startEnabled);
}

void PerfInfoGUI::OnLateFrame() {
  // The font follows the width of the screen alone: 20 at 1280 pixels, 30 at 1920. The border is
  // taken off twice because it applies on both sides.
  constexpr float kDefaultSize = 20, kDefaultWidth = 1280;
  const Engine::Vector2 screen = Engine::Screen::GetSize();
  Engine::DebugScreen::Get().Show({
      .Place = {_border.X, _border.Y, screen.X - 2 * _border.X, screen.Y - 2 * _border.Y},
      .Text = _shortText ? Info->ToShortString() : Info->ToString(),
      .Color = _color,
      .FontSize = static_cast<int>(std::lround(screen.X * kDefaultSize / kDefaultWidth)),
      .IsBold = true,
      .Anchor = _anchor,
  });
}

}  // namespace Quarrow::Profiling
