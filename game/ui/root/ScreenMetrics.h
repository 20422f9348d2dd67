#pragma once

namespace KT::BuildMap::Services {

/// The size and shape of the screen, by which layouts are chosen.
class ScreenMetrics {
 public:
  enum class DeviceSize : int { UNKNOWN, MOBILE, TABLET_MINI, TABLET };

  // Heights in inches.
  static constexpr float kMaxSizeForMobile = 3.8f;
  static constexpr float kMaxSizeForTabletMini = 5.0f;
  static constexpr float kAspectRatioBaseMobile = 1.5f;
  static constexpr float kAspectRatioPanoramic = 1.6f;

  /// Measures the screen for all but the `UIScreen…` group, which reads it at each call.
  void CalcScreenResolution();

  int GetScreenResolutionWidth() const { return _width; }
  int GetScreenResolutionHeight() const { return _height; }
  float GetScreenDPI() const { return _dpi; }

  /// In inches.
  float GetDeviceHeight() const { return static_cast<float>(_height) / _dpi; }
  DeviceSize GetDeviceSize() const;
  bool IsMobile() const { return GetDeviceSize() == DeviceSize::MOBILE; }
  bool IsTabletMini() const { return GetDeviceSize() == DeviceSize::TABLET_MINI; }
  bool IsTablet() const { return GetDeviceSize() == DeviceSize::TABLET; }
  bool IsDifferentThanMobile() const { return IsTabletMini() || IsTablet(); }

  /// To one decimal.
  float GetAspectRatio() const { return _aspectRatio; }
  bool IsAspectRatioBaseMobile() const { return _aspectRatio >= kAspectRatioBaseMobile; }
  bool IsAspectRatioBaseTablet() const { return _aspectRatio < kAspectRatioBaseMobile; }
  bool IsAspectRatioPanoramic() const { return _aspectRatio >= kAspectRatioPanoramic; }

  static float GetUIScreenWidth();
  static float GetUIScreenHeight();
  /// To a whole number.
  static float GetAspectRatioRound();
  static bool Is43AspectRadio();
  static bool Is35mmAspectRation();

 private:
  int _width = 0;
  int _height = 0;
  float _dpi = 0;
  float _aspectRatio = 0;
};

}  // namespace KT::BuildMap::Services
