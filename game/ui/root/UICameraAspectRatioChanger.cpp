#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "framework/services/performance/PerformanceSettingsManager.h"
#include "game/services/ServiceLocator.h"
#include "game/utils/EngineNames.h"

namespace KT {
namespace {

/// Gives the interface's cameras the view of a phone or of a tablet, in its first frame.
class UICameraAspectRatioChanger final : public Component {
 public:
  void UpdateCamSize() { SetCameras(IsTablet()); }
  void ForcePhone() { SetCameras(false); }
  void ForceTablet() { SetCameras(true); }

 private:
  void OnStart() override { UpdateCamSize(); }

  /// A screen that is drawn at a lower resolution reports fewer pixels than it has.
  static float GetRenderScale() {
    using Settings = Quarrow::PerformanceSettings::PerformanceSettingsManager;
    const auto storage = ServiceLocator::GetStorageInfo();
    if (!Settings::ScreenRatioApplied || !storage || !storage->Has(Settings::ScreenRatioKey)) return 1;
    return storage->Load(Settings::ScreenRatioKey)->AsValue()->ToValue<float>();
  }

  bool IsTablet() const {
    return _tabletMinInches <=
           Engine::Screen::GetSize().GetLength() / (GetRenderScale() * Engine::Screen::GetDotsPerInch());
  }

  void SetCameras(bool isTablet) {
    for (const auto& camera : _cam2dArray)
      camera->SetOrthographicSize(isTablet ? _tabletCamSize : _phoneCamSize);
    for (const auto& camera : _cam3dArray) camera->SetFieldOfView(isTablet ? _tabletCamFOV : _phoneCamFOV);
  }

  float _tabletMinInches = 6;
  float _phoneCamSize = 1;
  float _tabletCamSize = 0.9f;
  float _phoneCamFOV = 55;
  float _tabletCamFOV = 60;
  std::vector<Ref<Engine::Camera>> _cam2dArray;
  std::vector<Ref<Engine::Camera>> _cam3dArray;

  BOOST_DESCRIBE_CLASS(UICameraAspectRatioChanger, (), (UpdateCamSize, ForcePhone, ForceTablet), (),
                       (_tabletMinInches, _phoneCamSize, _tabletCamSize, _phoneCamFOV, _tabletCamFOV,
                        _cam2dArray, _cam3dArray))
};

ENGINE_REGISTER([] { Engine::Register<UICameraAspectRatioChanger>("UICameraAspectRatioChanger"); });

}  // namespace
}  // namespace KT
