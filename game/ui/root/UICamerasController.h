#pragma once

#include "engine/render/Camera.h"
#include "game/utils/EngineNames.h"

namespace Engine {
class UIRoot;
}

namespace KT {

/// The cameras of a scene's interface, each with its place in the stack of layers.
class UICamerasController final : public Component {
 public:
  enum class EUICameraType : int {
    UI_2D_BACK,
    UI_3D_BACK,
    UI_2D_MIDDLE,
    UI_3D_MIDDLE,
    UI_2D_FRONT,
    UI_3D_FRONT
  };
  BOOST_DESCRIBE_NESTED_ENUM(EUICameraType, UI_2D_BACK, UI_3D_BACK, UI_2D_MIDDLE, UI_3D_MIDDLE, UI_2D_FRONT,
                             UI_3D_FRONT)

  struct CamStruct {
    Ref<Engine::Camera> Cam;
    EUICameraType Type = EUICameraType::UI_2D_BACK;
    BOOST_DESCRIBE_CLASS(CamStruct, (), (Cam, Type), (), ())
  };

  /// The one that woke last; null where no scene has an interface.
  static UICamerasController* GetInstance();
  static Engine::UIRoot* GetRoot();

  /// The first camera where none fits.
  Engine::Camera* GetCamera(EUICameraType camType) const;

  void OnWake() override;

 private:
  std::vector<CamStruct> _cameras;

  BOOST_DESCRIBE_CLASS(UICamerasController, (), (), (), (_cameras))
};

}  // namespace KT
