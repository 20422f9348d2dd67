#pragma once

#include <map>

#include "engine/core/Ref.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/storage/AttrStorages.h"
#include "framework/core/IDisposable.h"

namespace Quarrow::Login {
class ILogin;
}

namespace Quarrow::PerformanceSettings {

/// One entry of settings, with a copy of its own. A key that it lacks reads as zero.
struct PerformanceSettingsData {
  explicit PerformanceSettingsData(const Attributes::AttrDic& settings) : Settings(settings.Clone()) {}

  std::shared_ptr<Attributes::AttrDic> Settings;

  int GetFrameRate() const { return Settings->Get<int>("frame_rate"); }
  float GetFixedTimestep() const { return Settings->Get<float>("fixed_timestep"); }
  std::string GetAssetQuality() const { return Settings->Get<std::string>("asset_quality"); }
  float GetScreenRatio() const { return Settings->Get<float>("screen_ratio"); }
  float GetCulling() const { return Settings->Get<float>("culling"); }
  int GetMaxShaderLod() const { return Settings->Get<int>("max_shader_lod"); }
  bool HasAntiAliasing() const { return Settings->Get<bool>("anti_aliasing"); }
  int GetAsyncUploadBufferSize() const { return Settings->Get<int>("async_upload_buffer_size"); }
  int GetAsyncUploadTimeSlice() const { return Settings->Get<int>("async_upload_time_slice"); }
  int GetBlendWeights() const { return Settings->Get<int>("blend_weights"); }
  float GetLodBias() const { return Settings->Get<float>("lod_bias"); }
  int GetMasterTextureLimit() const { return Settings->Get<int>("master_texture_limit"); }
  int GetMaxLodLevel() const { return Settings->Get<int>("max_lod_level"); }
  int GetVsync() const { return Settings->Get<int>("vsync"); }
};

/// Lets the backend tune the engine for this device. The entry "default" of a login is applied as it arrives,
/// except for its screen ratio, which is stored and scales the resolution at the next start.
class PerformanceSettingsManager : public virtual IDisposable, public Engine::Watched {
 public:
  static constexpr const char* ScreenRatioKey = "screen_ratio";
  static constexpr const char* DefaultSettingsId = "default";

  /// Acts on the keys of an entry that mean nothing here.
  struct IExtraPerformanceSettingsApplier {
    virtual ~IExtraPerformanceSettingsApplier() = default;
    virtual void Apply(const Attributes::AttrDic& extraSettings) = 0;
  };

  /// Without a storage the ratio is kept in the preferences.
  PerformanceSettingsManager(Login::ILogin* login, Attributes::IAttrStorage* storage);

  /// Once in a process, however many managers come and go.
  static inline bool ScreenRatioApplied = false;
  IExtraPerformanceSettingsApplier* ExtraApplier = nullptr;

  /// Takes the generic data of a login.
  void ParsePerformanceSettings(const std::shared_ptr<Attributes::Attr>& data);
  void Init(const Attributes::AttrDic& config);
  /// Entries by their names.
  void InitMulti(const Attributes::AttrDic& config);
  /// A key that the entry lacks leaves the engine's value as it is.
  void ApplyPerformanceSettings(const std::string& settingsId);

  void Reset();
  void Dispose() override { Reset(); }

 private:
  void ApplyInitialPerformanceSettings();
  void StoreScreenRatio(float ratio);

  Engine::Ref<Login::ILogin> _login;
  Attributes::PlayerPrefsAttrStorage _preferences;
  Attributes::IAttrStorage& _storage;
  std::map<std::string, PerformanceSettingsData> _data;
};

}  // namespace Quarrow::PerformanceSettings
