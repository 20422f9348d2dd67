#include "engine/render/Screen.h"
#include "engine/scene/Quality.h"
#include "framework/services/performance/PerformanceSettingsManager.h"
#include "tests/framework/services/PhoneFixture.h"

namespace Quarrow::PerformanceSettings {
namespace {

class PerformanceSettingsTest : public PhoneFixture {
 protected:
  ~PerformanceSettingsTest() override {
    Engine::Quality::Get() = {};
    Engine::Screen::SetSize(static_cast<int>(_size.X), static_cast<int>(_size.Y));
    PerformanceSettingsManager::ScreenRatioApplied = false;
  }
  const Engine::Vector2 _size = Engine::Screen::GetSize();
};

TEST_F(PerformanceSettingsTest, ApplyTheDefaultEntryOfEachLogin) {
  PerformanceSettingsManager manager(&Login, nullptr);
  const Engine::Quality& quality = Engine::Quality::Get();
  const std::pair<const char*, int> logins[] = {
      {R"({"performance_settings": {"frame_rate": 30, "lod_bias": 0.5}})", 30},
      {R"({"performance_settings": {"frame_rate": 1}, "performance_settings_multi": {"default": {"frame_rate": 45}, "battle": {"frame_rate": 20}}})",
       45},
      {R"({"performance_settings": {"vsync": 0, "frame_rate": null}, "performance_settings_multi": null})",
       45},
      {"{}", 45}};
  for (const auto& [genericData, frameRate] : logins) {
    Login.NewGenericDataEvent(ParseDic(genericData));
    EXPECT_EQ(quality.FrameRate, frameRate) << genericData;
    EXPECT_EQ(quality.DetailBias, 0.5f);
  }
  manager.ApplyPerformanceSettings("battle");
  manager.Dispose();
  Login.NewGenericDataEvent(ParseDic(logins[0].first));
  EXPECT_EQ(quality.FrameRate, 20);
}

TEST_F(PerformanceSettingsTest, ScaleTheScreenOnceAtTheNextStart) {
  for (const auto& [ratio, width] : {std::pair{"0.75", 1440}, {"0", 1440}, {"1", 1920}, {"1e30", 1920}}) {
    Engine::Screen::SetSize(1920, 1080);
    PerformanceSettingsManager::ScreenRatioApplied = true;
    PerformanceSettingsManager(nullptr, nullptr)
        .Init(*ParseDic(R"({"screen_ratio": )" + std::string(ratio) + '}'));
    EXPECT_EQ(Engine::Screen::GetWidth(), 1920);

    PerformanceSettingsManager::ScreenRatioApplied = false;
    const PerformanceSettingsManager atStart(nullptr, nullptr), afterRestart(nullptr, nullptr);
    EXPECT_EQ(Engine::Screen::GetWidth(), width) << ratio;
  }
}

}  // namespace
}  // namespace Quarrow::PerformanceSettings
