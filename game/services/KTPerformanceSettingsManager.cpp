#include "game/services/KTPerformanceSettingsManager.h"

#include "engine/core/Enums.h"
#include "framework/backend/login/ILogin.h"

namespace Quarrow::PerformanceSettings {

KTPerformanceSettingsData::KTPerformanceSettingsData(const Attributes::AttrDic& config)
    : FeedParticles(config.Get<int>("feed_particles")),
      ShowParticles(config.Get<bool>("show_particles")),
      ShowWeather(config.Get<bool>("show_weather")),
      ShowShadows(config.Get<bool>("show_shadows")),
      ObjectPoolInstancesDivisor(std::max(1, config.Get<int>("object_pool_instances_divisor"))),
      HighBattleDragons(config.Get<bool>("high_battle_dragons")),
      ShowDragonsShop(Engine::FindEnum<DragonsShop>(config.Get<std::string>("show_dragons_shop"), true)
                          .value_or(DragonsShop::Dragons2D)),
      ApplyLod(config.Get<bool>("apply_lod")) {}

KTPerformanceSettingsManager::KTPerformanceSettingsManager(Login::ILogin& login,
                                                           Attributes::IAttrStorage* storage)
    : PerformanceSettingsManager(&login, storage), _login(login) {
  login.NewGenericDataEvent.Add({this, &KTPerformanceSettingsManager::ParseGameSettings});
}

void KTPerformanceSettingsManager::Dispose() {
  PerformanceSettingsManager::Dispose();
  _login.NewGenericDataEvent.Remove({this, &KTPerformanceSettingsManager::ParseGameSettings});
}

void KTPerformanceSettingsManager::ParseGameSettings(const std::shared_ptr<Attributes::Attr>& config) {
  const auto settings = config ? config->AsDic()->Get("performance_settings") : nullptr;
  _settings = settings ? KTPerformanceSettingsData(*settings->AsDic()) : KTPerformanceSettingsData();
}

}  // namespace Quarrow::PerformanceSettings
