#include "game/map/buildings/BuildingPresenter.h"

#include <algorithm>
#include <array>

#include "engine/animation/Animator.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "framework/map/tilemap/Building.h"
#include "game/assets/BuiltInTemplates.h"
#include "game/assets/DownloadManager.h"
#include "game/map/buildings/BuildingController.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/map/ui/TooltipPanel.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/bars/BuildingProgressBar.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/follow/UIFollowTarget.h"
#include "game/ui/root/GUIController.h"

namespace KT::BuildMap::TileMap {
namespace {

namespace BuiltInTemplates = ResourceManagement::BuiltInTemplates;

constexpr char kLoading[] = "loading";
/// The part of a model that comes to life when the building is new.
constexpr char kBase[] = "Base";
constexpr char kUpgradeSign[] = "PFX_UpgradeBuildingHammerSign_01";
/// The width for which placeholders and some effects are made.
constexpr float kFittedWidth = 8;
constexpr double kFxSeconds = 4;

constexpr char kDarkColorShaderName[] = "quarrowCG/qCG_Fx_diffuseOnlyGrayscale_SOLID";
constexpr char kPulsingShaderName[] = "Quarrow/UnlitTextureColoredPulsing";
constexpr std::array<std::string_view, 10> kSelectableShaders{"Figure",
                                                              "Unlit/Texture",
                                                              "Mobile/Unlit (Supports Lightmap)",
                                                              "Quarrow/Unlit Color Tint",
                                                              "quarrowCG/qCG_staticVC_SOLID",
                                                              "quarrowCG/qCG_none_diffuseOnly_SOLID",
                                                              "quarrowCG/qCG_staticVCLM_SOLID",
                                                              "quarrowCG/qCG_staticVC_TRANSPARENT",
                                                              "quarrowCG/qCG_none_diffuseOnly_TRANPSARENT",
                                                              "quarrowCG/qCG_none_trees_TRANSPARENT"};

MaterialSwap::Material WithShader(const Engine::Material& source, const char* shader) {
  const MaterialSwap::Material copy = source.Copy();
  copy->SetShader(shader);
  if (const auto texture = source.GetTexture("_DF"))
    copy->SetTexture(Engine::Material::kMainTexture, texture);
  return copy;
}

void SetChildrenActive(const SceneObject& object, bool isActive) {
  for (SceneObject* child : object.GetChildren()) child->SetIsActive(isActive);
}

std::string GetTooltipBackground(TooltipState state) {
  if (state == TooltipState::FULL) return "gr-tooltip_red";
  return state == TooltipState::PRODUCING ? "gr-tooltip_yellow" : "gr-tooltip";
}

}  // namespace

void BuildingPresenter::Init(BuildingController& controller) {
  _controller = &controller;
  _size = controller.GetModel().GetSize();
  SetBuildingGO(Engine::Create(controller.GetModel().Name + "(TMP)", GetObject()));
}

void BuildingPresenter::OnStart() {
  Run(WaitForAssetAndLoadIt(), kLoading);
}

void BuildingPresenter::OnFrame() {
  if (_controller) _controller->Update();
}

void BuildingPresenter::OnDestroy() {
  if (_controller) _controller->TearDown();
  HideTooltip();
  HideProgressBar();
  ShowArrowIndicator(false);
}

// ---- places ----

Vector3 BuildingPresenter::GetRenderCenterPosition() const {
  Engine::Bounds bounds;
  if (_buildingGO) {
    for (const auto* renderer : _buildingGO->FindAllBelow<Engine::ModelRenderer>())
      bounds.Add(renderer->GetBounds());
  }
  return bounds.IsEmpty() ? GetColliderCenterPosition() : bounds.GetCenter();
}

Vector3 BuildingPresenter::GetColliderCenterPosition() const {
  const Engine::Bounds bounds = Engine::GetColliderBounds(*GetObject());
  return bounds.IsEmpty() ? GetPositionBuilding() : bounds.GetCenter();
}

// ---- the model ----

void BuildingPresenter::ReloadAsset() {
  StopRoutines(kLoading);
  Run(WaitForAssetAndLoadIt(), kLoading);
}

Routine BuildingPresenter::WaitForAssetAndLoadIt() {
  const std::string bundle = BuildingManager::GetBuildingAssetName(_controller->GetBuildingInstance());
  if (!DownloadManager::GetInstance().GetWWW(bundle)) {
    // What a building has shown before stands there until its next model has arrived.
    const bool isBare = _controller->GetDownloadState() != ResourceManagement::EDownloadState::Downloaded;
    if (isBare && !_placeholder)
      _placeholder = AddFitted(
          BuiltInTemplates::LoadResourceAtPath<SceneObject>("Prefabs/Placeholders/bui_placeholder"));
    if (!bundle.empty()) {
      Routine download = DownloadManager::GetInstance().WaitDownload(bundle);
      co_yield download;
    }
  }

  const SceneObject* original = ParticleUtils::LoadBundle(bundle);
  if (original) {
    Engine::Destroy(_placeholder);
    SceneObject* model = Engine::Copy(*original, GetObject());
    model->SetName(bundle);
    model->SetLayerBelow(GetObject()->GetLayer());
    model->GetTransform().SetLocalPosition({});
    if (auto* levels = model->FindBelow<Engine::DetailLevels>()) levels->SetIsEnabled(false);
    SetBuildingGO(model);
    if (std::exchange(_doPlayActivationFx, false)) PlayActivationFX(bundle);
    if (_tooltipPanel) _tooltipPanel->GetFollowTarget().SetOffset(GetTooltipOffset());
  } else if (_placeholder) {
    SetBuildingGO(std::exchange(_placeholder, nullptr).Get());
  }
  _controller->OnAssetResult(original != nullptr);
}

void BuildingPresenter::SetBuildingGO(SceneObject* model) {
  if (_buildingGOProv) SetChildrenActive(*model, false);
  Engine::Destroy(std::exchange(GetRealModel(), model));
  Get<Quarrow::TileMap::Building>()->SetModelObject(_buildingGO.Get());
}

void BuildingPresenter::PlayActivationFX(const std::string& assetName) {
  SceneObject* base = GetRealModel()->FindBelow(assetName + "_" + kBase);
  if (!base) return;
  if (auto* animator = base->FindBelow<Engine::Animator>()) animator->Play("BuildingActivationState");
  const SceneObject* effect = base->FindBelow("PFX_Activation");
  if (!effect) return;
  for (auto* particles : effect->FindAllBelow<Engine::ParticleSystem>()) particles->Play();
}

SceneObject* BuildingPresenter::AddFitted(const SceneObject* original) {
  if (!original) return nullptr;
  SceneObject* copy = Engine::Copy(*original, GetObject());
  copy->GetTransform().SetLocalPosition(GetCenterPosition());
  copy->GetTransform().SetLocalScale(Vector3::One() * (_size.X / kFittedWidth));
  return copy;
}

void BuildingPresenter::EnableInteraction(bool enable) {
  for (auto* collider : GetObject()->FindAllBelow<Engine::BoxCollider>()) collider->SetIsEnabled(enable);
}

void BuildingPresenter::TogglePulsingEffect(bool flag) {
  if (!flag) return _pulse.Restore();
  _pulse.Apply(*_buildingGO, [](const Engine::Renderer&, const MaterialSwap::Material& source) {
    if (std::ranges::count(kSelectableShaders, source->GetShader()) == 0) return source;
    const MaterialSwap::Material pulsing = WithShader(*source, kPulsingShaderName);
    pulsing->SetFloat("_TimeShaderStarted", static_cast<float>(Engine::World::Get().GetTime().GetNow()));
    pulsing->SetFloat("_Speed", 1.75f);
    pulsing->SetColor("_colour", {0.9f, 0.9f, 0.9f, 1});
    return pulsing;
  });
}

void BuildingPresenter::SetLockHabitatMaterials() {
  _grey.Apply(*_buildingGO, [](const Engine::Renderer& renderer, const MaterialSwap::Material& source) {
    const bool isShadow = renderer.GetObject()->GetName().find("Shadow") != std::string::npos;
    return isShadow ? source : WithShader(*source, kDarkColorShaderName);
  });
}

void BuildingPresenter::LinkFillLevels() {
  const std::string mark = BuildingManager::GetBuildingAssetName(_controller->GetBuildingInstance()) + "_";
  _fillLevels.clear();
  const auto collect = [&](const auto& self, SceneObject& object) -> void {
    const std::string& name = object.GetName();
    if (name.find(mark) != name.npos && name != mark + kBase) _fillLevels.emplace_back(&object);
    for (SceneObject* child : object.GetChildren()) self(self, *child);
  };
  collect(collect, *GetObject());
}

void BuildingPresenter::UpdateFillLevel(Resource::Type type, float fillFactor) {
  std::erase(_fillLevels, nullptr);
  if (!_controller->GetModel().CanStoreEconomicResource(type)) return;
  const auto count = static_cast<int>(_fillLevels.size());
  const int shown = std::min(static_cast<int>(static_cast<float>(count) * fillFactor), count - 1);
  for (int level = 0; level < count; level++) Engine::At(_fillLevels, level)->SetIsActive(level == shown);
}

// ---- effects ----

SceneObject* BuildingPresenter::PlayParticle(const std::string& name) const {
  return PlayInCenter(BuiltInTemplates::GetParticle(name));
}

SceneObject* BuildingPresenter::PlayFx(const std::string& name) const {
  return PlayInCenter(BuiltInTemplates::GetFx(name));
}

SceneObject* BuildingPresenter::PlayInCenter(const SceneObject* original) const {
  if (!original) return nullptr;
  SceneObject* effect = Engine::Copy(*original, GetPositionBuilding(), {}, GetObject()->GetParent());
  Engine::Destroy(effect, kFxSeconds);
  return effect;
}

void BuildingPresenter::StartLoopFX(const std::string& name) {
  StopLoopFX();
  const SceneObject* original = BuiltInTemplates::GetFx(name);
  _loopFX =
      original ? Engine::Copy(*original, GetObject()) : Engine::Create("Error loading " + name, GetObject());
  _loopFX->GetTransform().SetLocalPosition({});
}

void BuildingPresenter::ShowFxReady(bool show) {
  if (!show) return Engine::Destroy(_fxReady);
  if (_fxReady) return;
  _fxReady = AddFitted(BuiltInTemplates::GetFx("fx_buildready_01"));
  if (_fxReady) _fxReady->GetTransform().SetLocalScale({_size.X / kFittedWidth, 1, _size.Y / kFittedWidth});
}

void BuildingPresenter::ShowUpgradeHabitatSign() {
  if (!std::exchange(_wantsUpgradeSign, true)) Run(LoadUpgradeSign());
}

void BuildingPresenter::HideUpgradeHabitatSign() {
  _wantsUpgradeSign = false;
  if (_upgradeSign) _upgradeSign->SetIsActive(false);
}

Routine BuildingPresenter::LoadUpgradeSign() {
  Routine download = DownloadManager::GetInstance().WaitDownload(kUpgradeSign);
  co_yield download;
  if (!_upgradeSign) {
    const SceneObject* original = ParticleUtils::LoadBundle(kUpgradeSign);
    if (!original) co_return;
    _upgradeSign = Engine::Copy(*original, GetObject());
    _upgradeSign->GetTransform().SetLocalPosition({_size.X * 0.33f, 0.5f, 1});
  }
  _upgradeSign->SetIsActive(_wantsUpgradeSign);
}

void BuildingPresenter::StartConstruction(std::int64_t startConstructingTime, int constructDuration,
                                          int secondsToFreeSpeedUp) {
  if (!_buildingGOProv) {
    TogglePulsingEffect(false);
    SetChildrenActive(*_buildingGO, false);
    _buildingGOProv =
        std::exchange(_buildingGO, AddFitted(Engine::Require(BuiltInTemplates::GetFx("fx_construction"))));
  }
  StartLoopFX("fx_construction_dust");
  ShowProgressBar(startConstructingTime, constructDuration, "gr-bar-level", {}, secondsToFreeSpeedUp);
}

void BuildingPresenter::EndConstruction() {
  if (!_buildingGOProv) return;
  HideProgressBar();
  PlayFx("fx_upgrade_01");
  StopLoopFX();
  SetChildrenActive(*_buildingGOProv, true);
  SetBuildingGO(std::exchange(_buildingGOProv, nullptr).Get());
}

// ---- what hangs over it ----

SceneObject* BuildingPresenter::CreateFollower(const char* name, const Vector3& offset) {
  SceneObject* panel = Engine::Require(
      ServiceLocator::GetGUIController()->CreateNewPanel(name, GUIController::RETAINED_PARENT::Buildings));
  UIFollowTarget& follower = *Engine::Require(panel->Get<UIFollowTarget>());
  follower.SetTarget(GetObject());
  follower.SetOffset(offset);
  return panel;
}

Vector3 BuildingPresenter::GetTooltipOffset() const {
  const float height = _size.X * 0.75f * (_controller->GetModel().IsHeadquarter() ? 1.5f : 2);
  return GetRenderCenterPosition() - GetTransform().GetPosition() + Vector3::Up() * height;
}

TooltipPanel* BuildingPresenter::DoShowTooltip(const std::string& icon, TooltipState state) {
  const bool isFull = state == TooltipState::FULL;
  if (!ServiceLocator::GetGUIController()->HasInterface()) return nullptr;
  if (IsVisiting() || (isFull && _refusesFullTooltips)) return nullptr;
  _refusesFullTooltips = false;
  if (_tooltipPanel && icon == _tooltipSpriteName && isFull == _tooltipFullCity) return nullptr;

  HideTooltip();
  _tooltipSpriteName = icon;
  _tooltipFullCity = isFull;
  _tooltipPanel = Engine::Require(CreateFollower("TooltipPanel", {})->Get<TooltipPanel>());
  _tooltipPanel->OnTooltipClickedCallback = {this, [this] { _controller->Collect(); }};
  return _tooltipPanel.Get();
}

void BuildingPresenter::ShowTooltip(const std::string& spriteName, TooltipState tooltipState) {
  if (TooltipPanel* panel = DoShowTooltip(spriteName, tooltipState))
    panel->Initialize(spriteName, GetTooltipOffset(), -15, GetTooltipBackground(tooltipState));
}

void BuildingPresenter::ShowTextureTooltip(const std::string& textureUrl, TooltipState tooltipState,
                                           bool isHeadquarter) {
  TooltipPanel* panel = DoShowTooltip(textureUrl, tooltipState);
  if (!panel) return;
  panel->SetBackground(isHeadquarter ? "gr-tooltip_blue" : GetTooltipBackground(tooltipState));
  panel->InitializeWithTexture(textureUrl, GetTooltipOffset(), -10);
}

void BuildingPresenter::HideTooltip() {
  if (_tooltipPanel) Engine::Destroy(_tooltipPanel->GetObject());
}

void BuildingPresenter::HideTooltipTilNextStorageUpgrade() {
  _refusesFullTooltips = true;
  HideTooltip();
}

void BuildingPresenter::EnableTooltip(bool isEnabled) {
  if (!_tooltipPanel) return;
  if (auto* collider = _tooltipPanel->GetObject()->FindBelow<Engine::BoxCollider>(Engine::Search::Everything))
    collider->SetIsEnabled(isEnabled);
}

void BuildingPresenter::ShowArrowIndicator(bool show, bool bestOption) {
  if (!show) return Engine::Destroy(_goArrowIndicator);
  if (!ServiceLocator::GetGUIController()->HasInterface()) return;
  if (!_goArrowIndicator) _goArrowIndicator = CreateFollower("BuildingIndicatorArrow", GetCenterPosition());
  _goArrowIndicator->GetTransform().SetLocalScale(Vector3::One() * (bestOption ? 1.5f : 1));
}

void BuildingPresenter::ShowProgressBar(std::int64_t initTime, int delaySeconds, const Fill& fill,
                                        Callback<void()> endCountDownCallback, int secondsToFreeSpeedUp) {
  HideProgressBar();
  _progressBar =
      Engine::Require(CreateFollower("BuildingProgressBar", GetCenterPosition())->Get<BuildingProgressBar>());
  _progressBar->StartCountDown(initTime, delaySeconds, std::move(endCountDownCallback), secondsToFreeSpeedUp);
  const Color* color = std::get_if<Color>(&fill);
  _progressBar->InitIncreasers(0, 1, 1, color ? *color : Color::White(), Color::White().WithAlpha(0));
  if (!color) _progressBar->InitIncreasers(0, std::get<std::string>(fill), 1, 1);
  _progressBar->UpdateValues();
}

void BuildingPresenter::SetProgressBarValues(std::int64_t initTime, int delaySeconds, const Fill& fill) {
  if (!_progressBar) return ShowProgressBar(initTime, delaySeconds, fill);
  _progressBar->SetNewTime(initTime, delaySeconds);
}

void BuildingPresenter::HideProgressBar() {
  if (_progressBar) Engine::Destroy(_progressBar->GetObject());
}

}  // namespace KT::BuildMap::TileMap
