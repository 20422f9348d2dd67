/*
 * Takes tuning values from the login's generic data and writes them to the engine's quality
 * settings. A message is parsed into named entries held in a map, and the entry called default is
 * applied at once. The screen ratio goes a longer way: it is saved to the storage, and the
 * constructor of a later manager reads it back and scales the screen.
 */
#include "framework/services/performance/PerformanceSettingsManager.h"

#include "engine/core/Console.h"
#include "engine/platform/Device.h"
#include "engine/render/Screen.h"
#include "engine/scene/Quality.h"
#include "framework/backend/login/ILogin.h"

namespace Quarrow::PerformanceSettings {

using Attributes::AttrDic;

PerformanceSettingsManager::PerformanceSettingsManager(Login::ILogin* login,
                                                       Attributes::IAttrStorage* storage)
    : _login(login), _storage(storage ? *storage : _preferences) {
  if (_login) _login->NewGenericDataEvent.Add({this, &PerformanceSettingsManager::ParsePerformanceSettings});
  Engine::Guarded("the stored screen ratio", [this] { ApplyInitialPerformanceSettings(); });
}

// A second call, such as Dispose after Reset, finds no login and does not unsubscribe again.
void PerformanceSettingsManager::Reset() {
  _data.clear();
  if (_login)
    _login->NewGenericDataEvent.Remove({this, &PerformanceSettingsManager::ParsePerformanceSettings});
  _login = nullptr;
}

void PerformanceSettingsManager::ApplyInitialPerformanceSettings() {
  // The ratio multiplies the current size, so a second pass would shrink it again: 0.5 on a width
  // of 1000 gives 500, then 250. The static flag prevents that.
  if (ScreenRatioApplied || !_storage.Has(ScreenRatioKey)) return;
  const Engine::Vector2 size =
      Engine::Screen::GetSize() * _storage.Load(ScreenRatioKey)->AsValue()->ToFloat();
  const auto fits = [](float pixels) {
    return pixels >= 1 && pixels <= static_cast<float>(Engine::Device::Get().MaxTextureSize);
  };
  // A ratio that puts either side below one pixel or above the texture limit changes nothing and
  // leaves the flag unset.
  if (!fits(size.X) || !fits(size.Y)) return;
  Engine::Screen::SetSize(static_cast<int>(size.X), static_cast<int>(size.Y));
  ScreenRatioApplied = true;
}

void PerformanceSettingsManager::ParsePerformanceSettings(const std::shared_ptr<Attributes::Attr>& data) {
  if (!data) return;
  const auto members = data->AsDic();
  if (members->Has("performance_settings_multi")) {
    InitMulti(*members->Get("performance_settings_multi")->AsDic());
  } else if (members->Has("performance_settings")) {
    Init(*members->Get("performance_settings")->AsDic());
  }
}

void PerformanceSettingsManager::Init(const AttrDic& config) {
  _data.insert_or_assign(DefaultSettingsId, PerformanceSettingsData(config));
  ApplyPerformanceSettings(DefaultSettingsId);
}

void PerformanceSettingsManager::InitMulti(const AttrDic& config) {
  // Entries of earlier messages stay unless a new one has their name, and a null entry does not
  // erase the old one.
  for (const auto& [name, entry] : config.GetEntries()) {
    if (entry) _data.insert_or_assign(name, PerformanceSettingsData(*entry->AsDic()));
  }
  ApplyPerformanceSettings(DefaultSettingsId);
}

void PerformanceSettingsManager::ApplyPerformanceSettings(const std::string& settingsId) {
  const auto found = _data.find(settingsId);
  if (found == _data.end()) return;
  // The copy shares ownership of the settings, so they outlive a Reset or a replaced entry while
  // the extra applier runs.
  const PerformanceSettingsData entry = found->second;
  const auto apply = [&entry]<class T>(const char* key, T& value) {
    if (entry.Settings->Has(key)) value = entry.Settings->Get<T>(key);
  };
  Engine::Quality& quality = Engine::Quality::Get();
  apply("frame_rate", quality.FrameRate);
  apply("fixed_timestep", quality.FixedStep);
  apply("max_shader_lod", quality.MaxShaderDetail);
  apply("anti_aliasing", quality.HasAntiAliasing);
  apply("async_upload_buffer_size", quality.UploadBufferMegabytes);
  apply("async_upload_time_slice", quality.UploadMilliseconds);
  apply("blend_weights", quality.BoneWeights);
  apply("lod_bias", quality.DetailBias);
  apply("master_texture_limit", quality.TextureLimit);
  apply("max_lod_level", quality.MaxDetailLevel);
  apply("vsync", quality.VerticalSync);
  StoreScreenRatio(entry.GetScreenRatio());
  if (ExtraApplier) ExtraApplier->Apply(*entry.Settings);
}

void PerformanceSettingsManager::StoreScreenRatio(float ratio) {
  // A ratio of one is the unscaled size and needs no stored value. A lacking key reads as zero,
  // which keeps the ratio stored before.
  if (ratio == 1) {
    if (_storage.Has(ScreenRatioKey)) _storage.Remove(ScreenRatioKey);
  } else if (ratio > 0) {
    _storage.Save(ScreenRatioKey, Attributes::AttrFloat(ratio));
  }
}

}  // namespace Quarrow::PerformanceSettings
