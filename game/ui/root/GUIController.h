#pragma once

#include <array>

#include "game/services/Forward.h"
#include "game/ui/root/ButtonLooks.h"
#include "game/ui/root/ScreenMetrics.h"
#include "game/ui/root/ViewStack.h"

namespace Engine {
class Camera;
}
namespace KT::BuildMap::UI::NoConnection::Controllers {
class NoConnectionController;
}
namespace KT::Common::Events {
struct ChangeBuildmapInputStateEvent;
struct ChangedGameFunctionalityConfigurationEvent;
struct NotificationEvent;
}  // namespace KT::Common::Events
namespace Quarrow {
class NotificationPanel;
}  // namespace Quarrow

namespace KT::BuildMap::Services {

/// The root of the game's interface: which views are open, where new ones go, and the notices. It tells the
/// HUDs of both scenes when they come and go: see `SceneHuds.h`.
///
/// One serves the map and the battle from a start-up to the next restart. Each scene attaches it to its own
/// interface root with `InitBuildmap` or `InitZIZ`, and `Uninitialize` destroys that root.
class GUIController final : public Component, public ViewStack, public ScreenMetrics, public ButtonLooks {
 public:
  using NoConnectionController = UI::NoConnection::Controllers::NoConnectionController;

  /// The groups below the interface root.
  enum class RETAINED_PARENT : int { NONE, Notifications, Tooltips, Buildings, Trainers };

  // ---- scenes ----

  /// Only the first call does anything.
  GUIController& Init();
  GUIController& InitBuildmap();
  GUIController& InitZIZ();
  void Uninitialize();
  bool IsBattleScene() const { return _isBattleScene; }

  void FindUI();
  /// The camera of the hindmost interface layer.
  Engine::Camera* GetCamera2D() const { return _camera2D.Get(); }
  /// When a scene is left, its interface goes first, and its other objects live on for a moment.
  bool HasInterface() const { return _camera2D.Get() != nullptr; }

  /// Unless told to clear it, an existing one only gets its sign back.
  void CreateNoConnectionController(bool clear);
  NoConnectionController* GetNoConnectionController() const { return _noConnectionController.get(); }

  // ---- placing views ----

  /// Copies a template below the root, a group or a given parent. The copy keeps a layer that the template
  /// names. Null where there is no interface.
  SceneObject* InstantiatePrefabInsideRetainedHierarchy(const SceneObject& childPrefab,
                                                        RETAINED_PARENT underParent = RETAINED_PARENT::NONE,
                                                        SceneObject* parentParam = nullptr);
  /// From "BuildMap/GUI/"; null where there is no such template.
  SceneObject* CreateNewPanel(const std::string& panelName, RETAINED_PARENT underParent);
  /// For the screen anchors of all objects that have children.
  void SetCameraAnchorsInChildren(const SceneObject& t) const;

  /// What a tutorial's arrow points at, or null.
  SceneObject* FindUIElement(UIElementType elementType, const Quarrow::Attributes::AttrDic* data) const;

  // ---- touches ----

  /// Pauses the map's camera and selection, or releases them unless a view is open. Calls aren't counted.
  void IgnoreBuildmapInput(bool flag);
  /// A release that open views have prevented takes place when the last of them closes.
  void UnregisterViewController(BaseViewController& vc);
  /// The map's own answer to `IgnoreBuildmapInput`.
  Event<bool> IgnoringBuildmapInput;

  static unsigned GetHudMask();
  bool TouchHUD(Vector2 pos, unsigned hudMask = GetHudMask()) const { return TouchHUDObject(pos, hudMask); }
  SceneObject* TouchHUDObject(Vector2 pos, unsigned hudMask = GetHudMask()) const;

  Vector3 ConvertCamera2DPointToViewportPoint(const Vector3& position) const;
  static Engine::Camera* GetCameraForUIElement(const SceneObject& uiElement);

  // ---- notices ----

  /// Dropped while all ten panels are in use, and while a tutorial keeps the map quiet.
  void AddNotification(const std::string& messageText);
  /// The next ones over the map stand so far to the right of its middle.
  void SetNoticeShift(float shift) { _noticeShift = shift; }
  void RemoveNotification(Quarrow::NotificationPanel& banner);
  /// A panel for notices: inactive, in front of everything; null without its template.
  SceneObject* CreateBanner(const std::string& name);
  /// For what the running tutorial doesn't allow.
  void ShowNotEnabledNotification();

 private:
  void EnterScene(bool isBattle);
  void CreateNotificationPanel();
  SceneObject* FindParent(RETAINED_PARENT group, SceneObject* parent);
  void RemoveListeners();
  void OnFeaturesChanged(const KT::Common::Events::ChangedGameFunctionalityConfigurationEvent& event);
  void OnNotification(const KT::Common::Events::NotificationEvent& event);
  void OnChangeBuildmapInputState(const KT::Common::Events::ChangeBuildmapInputStateEvent& event);

  bool _isInitialized = false;
  bool _isBattleScene = false;
  /// Of the map's input, until no view is open.
  bool _isReleasePending = false;
  float _noticeShift = 0;
  Ref<SceneObject> _uiRoot;
  Ref<Engine::Camera> _camera2D;
  std::array<Ref<SceneObject>, 5> _groups;  // by `RETAINED_PARENT`
  std::shared_ptr<NoConnectionController> _noConnectionController;
  std::vector<Ref<Quarrow::NotificationPanel>> _freeNotificationPanels;
};

}  // namespace KT::BuildMap::Services

namespace KT {
using BuildMap::Services::GUIController;
}
