#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
class Camera;
class Canvas;
}  // namespace Engine

namespace Quarrow::GUIControl {

class UIViewController;

/// Tells a screen that one of its containers of 3D content is being destroyed.
class UI3DContainer final : public Engine::Component {
 public:
  Engine::Event<Engine::SceneObject&> OnDestroyed;

 private:
  void OnDestroy() override { OnDestroyed(*GetObject()); }
};

/// Keeps the world's fog out of what the camera on its object draws.
class UI3DCamera final : public Engine::Component {
 public:
  void OnWake() override;

 private:
  void OnPreRender(Engine::Camera&);
  void OnPostRender(Engine::Camera&);

  bool _revertFogState = false;
};

/// Gives screens on canvases their cameras, out of a fixed pool in which each camera draws one layer over
/// those before it. Screens lie over each other in the order in which they were added: canvases on the
/// present 2D camera, 3D containers on the next 3D camera, and the next screen on the 2D camera after that.
/// When the pool is used up, all the rest go on its last camera.
class UILayersController final : public Engine::Component {
 public:
  static constexpr std::array LayerNames = {"UI",        "GUILevel1", "GUILevel2", "GUILevel3", "GUILevel4",
                                            "GUILevel5", "GUILevel6", "GUILevel7", "GUILevel8"};

  struct UICameraData {
    enum class CameraType : int { GUI2D = 0, GUI3D = 1 };
    BOOST_DESCRIBE_NESTED_ENUM(CameraType, GUI2D, GUI3D)

    Engine::Ref<Engine::SceneObject> Camera;
    std::string LayerName;
    CameraType Type = CameraType::GUI2D;
    /// Also how far away a canvas in the world stands when it fills the view.
    int Depth = 0;
    /// For the pool's author.
    int ElementsInCamera = 0;
    /// Found by its name, when the controller wakes.
    int Layer = 0;
    BOOST_DESCRIBE_CLASS(UICameraData, (), (Camera, LayerName, Type, Depth), (), ())
  };

  /// Before it wakes.
  void SetCameras(std::vector<UICameraData> cameras) { _cameras = std::move(cameras); }
  /// The first one that draws the layer, or null.
  const UICameraData* GetCameraDataByLayer(int layer) const;

  /// Throws where the pool is empty.
  void Add(UIViewController& controller);
  /// Its canvases stay as they are, also when a scene has hidden them.
  void Remove(UIViewController& controller);
  void Add3DContainer(UIViewController& controller, Engine::SceneObject& container);
  void Remove3DContainer(UIViewController& controller, Engine::SceneObject& container);
  void RefreshCameras();

  /// Hides all screens until the scene that was displayed so far is back, and brings back those of `scene`.
  /// Null is the scene in which everything begins.
  void DisplayScene(Engine::SceneObject* scene);
  /// Brings its screens back.
  void RemoveScene(Engine::SceneObject& scene) { RemoveOverlap(scene.GetId()); }

  /// The topmost canvas of each branch.
  static std::vector<Engine::Canvas*> GetCanvasFromElement(const Engine::SceneObject& object);
  /// Its units for each pixel.
  static Engine::Vector2 GetCanvasScale(const Engine::Canvas& canvas);
  static Engine::Vector2 GetCanvasSize(const Engine::Canvas& canvas);
  static void SetCanvasEnabled(const UIViewController& controller, bool isEnabled);
  static void PlaceElementFullScreen(Engine::SceneObject& object, const UICameraData& camera);
  static void AssignCameraTo3DContainer(Engine::SceneObject& container, const UICameraData& camera) {
    SetLayerRecursively(container, camera.Layer);
  }
  /// Inactive descendants keep theirs.
  static void SetLayerRecursively(Engine::SceneObject& object, int layer);

 private:
  /// A scene goes by the id of its object.
  static constexpr int kBaseScene = 0;

  /// What is known of one screen. Its containers may be known before it is added.
  struct Placement {
    const UICameraData* UICamera = nullptr;
    const UICameraData* Camera3D = nullptr;
    std::vector<Engine::Ref<Engine::SceneObject>> Containers;
    /// The scene with which it comes back, while it is hidden.
    std::optional<int> WaitsForScene;
  };

  void OnWake() override;
  void ResetCameras();
  void ActivateNextUILayer(UICameraData::CameraType type);
  const UICameraData& GetCurrentCamera() const;
  void AssignCameraToUICanvas(Engine::SceneObject& object, const UICameraData& camera, bool fillsView);
  void AssignCameraToContainers(const UIViewController& controller, Placement& placement);
  void RemoveOverlap(int scene);

  std::vector<UICameraData> _cameras;
  /// So many of the pool are in use or were passed over. The last of them is being filled.
  std::size_t _usedCameras = 0;
  /// From the bottom to the top.
  std::vector<Engine::Ref<UIViewController>> _controllers;
  std::map<const UIViewController*, Placement> _placements;
  int _lastDisplayedScene = kBaseScene;

  BOOST_DESCRIBE_CLASS(UILayersController, (), (), (), (_cameras))
};

}  // namespace Quarrow::GUIControl
