#include "game/ui/root/GUIController.h"

#include "engine/physics/Collider.h"
#include "engine/resources/Assets.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/layout/ScreenAnchor.h"
#include "engine/ui/widgets/Panel.h"
#include "framework/attributes/AttrDic.h"
#include "framework/core/scene/GameObjectExtension.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/MapEvents.h"
#include "game/events/ScreenEvents.h"
#include "game/services/GameFunctionalityConfiguration.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/connection/NoConnectionController.h"
#include "game/ui/notifications/NotificationPanel.h"
#include "game/ui/root/SceneHuds.h"
#include "game/ui/root/UICamerasController.h"
#include "game/utils/Paths.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::Services {
namespace {

constexpr int kNotificationPanels = 10;
constexpr int kBuildingsDepth = -10;
constexpr float kBannerZ = -2000;
/// How far behind the camera the rays of touches begin.
constexpr float kRayLead = 10;
constexpr std::array kGroupNames{"", "Notifications", "Tooltips", "Buildings", "Trainers"};

ENGINE_REGISTER([] { Engine::Register<GUIController>("KT.BuildMap.Services.GUIController"); });

/// To the HUD of that scene, where there is one.
template <class Hud>
void Tell(void (Hud::*message)()) {
  if (const Service<Hud> hud; hud) (*hud.*message)();
}

}  // namespace

// ---- scenes ----

GUIController& GUIController::Init() {
  if (std::exchange(_isInitialized, true)) return *this;
  Listen<Events::NotificationEvent>({this, &GUIController::OnNotification});
  Listen<Events::ChangeBuildmapInputStateEvent>({this, &GUIController::OnChangeBuildmapInputState});
  Listen<Events::ChangedGameFunctionalityConfigurationEvent>({this, &GUIController::OnFeaturesChanged});
  CalcScreenResolution();
  return *this;
}

GUIController& GUIController::InitBuildmap() {
  EnterScene(false);
  Tell(&IMapHud::CreateBuildmapPanels);
  Tell(&IMapHud::ApplyGameFunctionalityConfiguration);
  Listen<Events::ChangeBuildmapInputStateEvent>({this, &GUIController::OnChangeBuildmapInputState});
  return *this;
}

GUIController& GUIController::InitZIZ() {
  Tell(&IMapHud::ClearBuildmapPanels);
  EnterScene(true);
  RemoveListeners();
  Listen<Events::NotificationEvent>({this, &GUIController::OnNotification});
  return *this;
}

void GUIController::EnterScene(bool isBattle) {
  _isBattleScene = isBattle;
  _isReleasePending = false;
  // The last scene's panels have gone, open or not.
  _noticeShift = 0;
  Tell(&IBattlePanels::ClearZIZPanels);
  ClearViews();
  FindUI();
  CreateNotificationPanel();
  if (isBattle) Tell(&IBattlePanels::CreateZIZPanels);
  CreateNoConnectionController(!isBattle);
}

void GUIController::CreateNoConnectionController(bool clear) {
  if (clear || !_noConnectionController) {
    _noConnectionController = Make<NoConnectionController>(*ServiceLocator::GetCommandQueue());
  } else {
    _noConnectionController->CreateNoConnectionViewPresenterIfNeeded();
  }
}

void GUIController::Uninitialize() {
  Tell(&IBattlePanels::ClearZIZPanels);
  if (!_uiRoot) return;
  Tell(&IMapHud::UninitializeMapHud);
  ClearViews();
  _freeNotificationPanels.clear();
  Engine::Destroy(_uiRoot);
  RemoveListeners();
  Listen<Events::NotificationEvent>({this, &GUIController::OnNotification});
}

void GUIController::OnFeaturesChanged(const Events::ChangedGameFunctionalityConfigurationEvent& /*event*/) {
  Tell(&IMapHud::ApplyGameFunctionalityConfiguration);
}

void GUIController::RemoveListeners() {
  StopListening<Events::ChangedGameFunctionalityConfigurationEvent>(
      {this, &GUIController::OnFeaturesChanged});
  StopListening<Events::NotificationEvent>({this, &GUIController::OnNotification});
  StopListening<Events::ChangeBuildmapInputStateEvent>({this, &GUIController::OnChangeBuildmapInputState});
}

void GUIController::FindUI() {
  const Engine::UIRoot* root = UICamerasController::GetRoot();
  _uiRoot = root ? root->GetObject() : nullptr;
  if (root)
    _camera2D = UICamerasController::GetInstance()->GetCamera(UICamerasController::EUICameraType::UI_2D_BACK);
}

// ---- placing views ----

SceneObject* GUIController::InstantiatePrefabInsideRetainedHierarchy(const SceneObject& childPrefab,
                                                                     RETAINED_PARENT underParent,
                                                                     SceneObject* parentParam) {
  if (!_camera2D) FindUI();
  if (!_uiRoot) _uiRoot = Engine::FindObject("UI Root");
  if (!_uiRoot) return nullptr;
  SceneObject* child =
      Engine::AddChild(*FindParent(underParent, parentParam ? parentParam : _uiRoot.Get()), childPrefab);
  if (childPrefab.HasOwnLayer()) child->SetLayer(childPrefab.GetLayer());
  return child;
}

SceneObject* GUIController::FindParent(RETAINED_PARENT group, SceneObject* parent) {
  if (group == RETAINED_PARENT::NONE) return parent;
  Ref<SceneObject>& object = Engine::At(_groups, group);
  if (object) return object.Get();
  object = Engine::Create(Engine::At(kGroupNames, group), parent);
  if (group == RETAINED_PARENT::Buildings) {
    // What hangs over the map lies behind the HUD.
    object->SetLayer(Engine::Layers::Find("UI 2D Back"));
    object->Add<Panel>()->SetDepth(kBuildingsDepth);
  }
  return object.Get();
}

SceneObject* GUIController::CreateNewPanel(const std::string& panelName, RETAINED_PARENT underParent) {
  const SceneObject* original = Engine::Assets::Get().LoadTemplate(Paths::BuildMap::Gui::Folder + panelName);
  SceneObject* panel = original ? InstantiatePrefabInsideRetainedHierarchy(*original, underParent) : nullptr;
  if (panel) SetCameraAnchorsInChildren(*panel);
  return panel;
}

void GUIController::SetCameraAnchorsInChildren(const SceneObject& t) const {
  for (Engine::ScreenAnchor* anchor : t.FindAllBelow<Engine::ScreenAnchor>(Engine::Search::Everything)) {
    if (anchor->GetObject()->GetChildCount() > 0) anchor->SetCamera(_camera2D.Get());
  }
}

SceneObject* GUIController::FindUIElement(UIElementType elementType,
                                          const Quarrow::Attributes::AttrDic* data) const {
  if (elementType != UIElementType::Manual) return FindViewElement(elementType, data);
  if (!_uiRoot || !data) return nullptr;
  const std::string path = data->GetValue("Path")->ToString();
  for (const char* above : {"", "UICamera/", "UITopCamera/"}) {
    if (SceneObject* found = _uiRoot->FindChild(above + path)) return found;
  }
  return nullptr;
}

// ---- touches ----

void GUIController::IgnoreBuildmapInput(bool flag) {
  _isReleasePending = !flag && IsAnyViewOpen();
  if (!_isReleasePending) IgnoringBuildmapInput(flag);
}

void GUIController::UnregisterViewController(BaseViewController& vc) {
  ViewStack::UnregisterViewController(vc);
  if (_isReleasePending) IgnoreBuildmapInput(false);
  const auto notices = ServiceLocator::GetNotificationDispatcher();
  if (!notices || !vc.IsBlocking3dView() || IsUIBlocking3dView()) return;
  notices->StandOverMap(_noticeShift);
}

void GUIController::OnChangeBuildmapInputState(const Events::ChangeBuildmapInputStateEvent& event) {
  IgnoreBuildmapInput(event.ShouldIgnoreInput);
}

unsigned GUIController::GetHudMask() {
  return Engine::Layers::MaskOf({"UI 2D Back", "UI 3D Back", "UI 2D Middle", "UI 3D Front", "UI 2D Front"});
}

SceneObject* GUIController::TouchHUDObject(Vector2 pos, unsigned hudMask) const {
  if (!_camera2D) return nullptr;
  Engine::Ray ray = _camera2D->GetScreenRay(pos);
  ray.Origin = ray.Origin - ray.Direction * kRayLead;
  Engine::RayHit hit;
  return Engine::Physics::Cast(ray, hit, Engine::kEndless, hudMask) ? hit.GetObject() : nullptr;
}

Vector3 GUIController::ConvertCamera2DPointToViewportPoint(const Vector3& position) const {
  return _camera2D->WorldToView(position);
}

Engine::Camera* GUIController::GetCameraForUIElement(const SceneObject& uiElement) {
  using Quarrow::Base::BreakIfNull;
  const SceneObject& root = *Engine::Require(uiElement.FindAbove<Engine::UIRoot>())->GetObject();
  const auto* camera =
      BreakIfNull(root.FindBelow<Engine::UICamera>(), "Camera 2D attached to UIRoot not found");
  return camera ? BreakIfNull(camera->GetCamera(), "Any camera attached to the UIOrthoCamera of UIRoot")
                : nullptr;
}

// ---- notices ----

void GUIController::CreateNotificationPanel() {
  _freeNotificationPanels.clear();
  for (int i = 0; i < kNotificationPanels; i++) {
    if (const SceneObject* banner = CreateBanner("VeskNotificationPanel"))
      _freeNotificationPanels.emplace_back(banner->Get<Quarrow::NotificationPanel>());
  }
}

SceneObject* GUIController::CreateBanner(const std::string& name) {
  SceneObject* banner = CreateNewPanel(name, RETAINED_PARENT::Notifications);
  if (!banner) return nullptr;
  banner->SetLayerBelow(Engine::Layers::Find("UI 2D Front"));
  const Vector3 place = banner->GetTransform().GetLocalPosition();
  banner->GetTransform().SetLocalPosition({place.X, place.Y, kBannerZ});
  banner->SetIsActive(false);
  return banner;
}

void GUIController::OnNotification(const Events::NotificationEvent& event) {
  AddNotification(event.Message);
}

void GUIController::AddNotification(const std::string& messageText) {
  std::erase(_freeNotificationPanels, nullptr);
  if (_freeNotificationPanels.empty()) return;
  const auto features = ServiceLocator::GetGameFunctionalityConfiguration();
  if (!IsUIBlocking3dView() && !features->IsFunctionalityEnabled(GameFunctionalityType::MapNotification))
    return;
  Quarrow::NotificationPanel& banner = *_freeNotificationPanels.front();
  _freeNotificationPanels.erase(_freeNotificationPanels.begin());
  banner.Initialize(messageText);
  const auto notices = ServiceLocator::GetNotificationDispatcher();
  notices->AddNotification(banner, messageText);
  IsUIBlocking3dView() && !_isBattleScene ? banner.StandOverScreen() : notices->StandOverMap(_noticeShift);
}

void GUIController::RemoveNotification(Quarrow::NotificationPanel& banner) {
  const Ref<Quarrow::NotificationPanel> returned = &banner;
  if (std::ranges::count(_freeNotificationPanels, returned) == 0) _freeNotificationPanels.push_back(returned);
}

void GUIController::ShowNotEnabledNotification() {
  AddNotification(Localize("NOT_FOLLOW_TUTORIAL_KEY"));
}

}  // namespace KT::BuildMap::Services
