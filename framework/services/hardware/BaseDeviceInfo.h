#pragma once

#include <optional>

#include "engine/core/Watched.h"
#include "framework/core/platform/IDeviceInfo.h"

namespace Quarrow::Hardware {

/// A fact that is read when it is first asked for. A read that throws is tried again next time.
template <class T>
class Cached {
 public:
  template <class Read>
  const T& Get(const Read& read) const {
    if (!_value) _value = read();
    return *_value;
  }

 private:
  mutable std::optional<T> _value;
};

/// The facts that the engine itself reports, whatever the platform.
class BaseDeviceInfo : public IDeviceInfo, public Engine::Watched {
 public:
  std::string GetModel() const override;
  std::string GetLanguage() const override;
  int GetMaxTextureSize() const override;
  /// As it was when first asked for.
  Engine::Vector2 GetScreenSize() const override;
  float GetScreenDpi() const override;
  int GetCpuCores() const override;
  int GetCpuFreq() const override;
  std::string GetCpuModel() const override;
  std::string GetCpuArchitecture() const override { return GetArchitecture(); }
  std::string GetOpenglVendor() const override;
  std::string GetOpenglRenderer() const override;
  std::string GetOpenglExtensions() const override { return _openglExtensions; }
  void SetOpenglExtensions(std::string extensions) { _openglExtensions = std::move(extensions); }
  int GetOpenglShadingVersion() const override;
  std::string GetOpenglVersion() const override;
  int GetOpenglMemorySize() const override;

 private:
  Cached<Engine::Vector2> _screenSize;
  std::string _openglExtensions;
};

}  // namespace Quarrow::Hardware
