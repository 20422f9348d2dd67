#pragma once

#include "framework/services/performance/PerformanceSettingsManager.h"

namespace Quarrow::PerformanceSettings {

enum class DragonsShop : int { Dragons2D, LowDragons, HighDragons };
BOOST_DESCRIBE_ENUM(DragonsShop, Dragons2D, LowDragons, HighDragons)

/// How much detail the backend allows this device. What it doesn't name is off.
struct KTPerformanceSettingsData {
  KTPerformanceSettingsData() = default;
  explicit KTPerformanceSettingsData(const Attributes::AttrDic& config);

  /// In one burst of food; below 1 there is none.
  int FeedParticles = 0;
  bool ShowParticles = false;
  bool ShowWeather = false;
  bool ShowShadows = false;
  /// Only one in so many pooled objects is made ahead.
  int ObjectPoolInstancesDivisor = 1;
  bool HighBattleDragons = false;
  DragonsShop ShowDragonsShop = DragonsShop::Dragons2D;
  /// Whether dragons keep their plain models for a distance.
  bool ApplyLod = false;
};

/// Adds the game's own switches to the engine's settings that a login brings.
class KTPerformanceSettingsManager final : public PerformanceSettingsManager {
 public:
  KTPerformanceSettingsManager(Login::ILogin& login, Attributes::IAttrStorage* storage);
  void Dispose() override;

  /// Of the last login.
  const KTPerformanceSettingsData& GetSettings() const { return _settings; }

 private:
  void ParseGameSettings(const std::shared_ptr<Attributes::Attr>& config);

  Login::ILogin& _login;
  KTPerformanceSettingsData _settings;
};

}  // namespace Quarrow::PerformanceSettings
