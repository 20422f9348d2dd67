#include "game/ui/root/ScreenMetrics.h"

#include <cmath>

#include "engine/render/Screen.h"

namespace KT::BuildMap::Services {
namespace {

float GetExactAspectRatio() {
  return ScreenMetrics::GetUIScreenWidth() / ScreenMetrics::GetUIScreenHeight();
}

}  // namespace

void ScreenMetrics::CalcScreenResolution() {
  _width = Engine::Screen::GetWidth();
  _height = Engine::Screen::GetHeight();
  _dpi = Engine::Screen::GetDotsPerInch();
  _aspectRatio = std::nearbyint(GetExactAspectRatio() * 10) / 10;
}

ScreenMetrics::DeviceSize ScreenMetrics::GetDeviceSize() const {
  const float height = GetDeviceHeight();
  if (std::isnan(height)) return DeviceSize::UNKNOWN;
  if (height < kMaxSizeForMobile) return DeviceSize::MOBILE;
  return height < kMaxSizeForTabletMini ? DeviceSize::TABLET_MINI : DeviceSize::TABLET;
}

float ScreenMetrics::GetUIScreenWidth() {
  return Engine::Screen::GetSize().X;
}

float ScreenMetrics::GetUIScreenHeight() {
  return Engine::Screen::GetSize().Y;
}

float ScreenMetrics::GetAspectRatioRound() {
  return std::nearbyint(GetExactAspectRatio());
}

bool ScreenMetrics::Is43AspectRadio() {
  return GetExactAspectRatio() <= 1.3333334f;
}

bool ScreenMetrics::Is35mmAspectRation() {
  return GetExactAspectRatio() == 1.5f;
}

}  // namespace KT::BuildMap::Services
