/*
 * Answers general questions about the device from what the engine already knows. Apart from the
 * two screen getters, each method reads one field of the shared `Device` at every call and passes
 * it on unchanged, so nothing is converted or checked here.
 */
#include "framework/services/hardware/BaseDeviceInfo.h"

#include "engine/platform/Device.h"
#include "engine/render/Screen.h"

namespace Quarrow::Hardware {

using Engine::Device;

std::string BaseDeviceInfo::GetModel() const {
  return Device::Get().Model;
}
std::string BaseDeviceInfo::GetLanguage() const {
  return Device::Get().LanguageName;
}
int BaseDeviceInfo::GetMaxTextureSize() const {
  return Device::Get().MaxTextureSize;
}
Engine::Vector2 BaseDeviceInfo::GetScreenSize() const {
  // Hands over the function rather than its result, which leaves it to `_screenSize` when the
  // engine is asked. The dots per inch are read anew at each call.
  return _screenSize.Get(Engine::Screen::GetSize);
}
float BaseDeviceInfo::GetScreenDpi() const {
  return Engine::Screen::GetDotsPerInch();
}
int BaseDeviceInfo::GetCpuCores() const {
  return Device::Get().ProcessorCount;
}
int BaseDeviceInfo::GetCpuFreq() const {
  return Device::Get().ProcessorMegahertz;
}
std::string BaseDeviceInfo::GetCpuModel() const {
  return Device::Get().ProcessorName;
}
std::string BaseDeviceInfo::GetOpenglVendor() const {
  return Device::Get().GraphicsVendor;
}
std::string BaseDeviceInfo::GetOpenglRenderer() const {
  return Device::Get().GraphicsName;
}
int BaseDeviceInfo::GetOpenglShadingVersion() const {
  return Device::Get().ShaderLevel;
}
std::string BaseDeviceInfo::GetOpenglVersion() const {
  return Device::Get().GraphicsVersion;
}
int BaseDeviceInfo::GetOpenglMemorySize() const {
  return Device::Get().GraphicsMegabytes;
}

}  // namespace Quarrow::Hardware
