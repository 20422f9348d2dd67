#include "game/goals/mentor/Mentor3DController.h"

#include "engine/resources/Assets.h"
#include "game/events/Dispatch.h"
#include "game/events/MapEvents.h"
#include "game/goals/mentor/Mentor3DViewPresenter.h"
#include "game/hud/particles/ResourceParticles.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/map/ui/TooltipPanel.h"
#include "game/model/resources/ResourceList.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/follow/UIFollowTarget.h"
#include "game/ui/root/GUIController.h"

namespace KT::BuildMap::UI::Goals::Controllers {
namespace {

const Vector3 kTooltipOffset{0, 5, 0};

template <class Collected>
void AnnounceCollected(int amount) {
  Collected event;
  event.Amount = amount;
  Raise(event);
}

}  // namespace

Mentor3DController::Mentor3DController(const std::string& modelAssetName, int tooltipDepth,
                                       std::string buildingTypeWanderAround,
                                       const BuildingManager& buildingManager)
    : _buildingManager(buildingManager),
      _buildingTypeToWanderAround(std::move(buildingTypeWanderAround)),
      _tooltipDepth(tooltipDepth) {
  const SceneObject& figure = *Engine::Copy(Views::LoadTemplate("BuildMap/Prefabs/NPCS/" + modelAssetName));
  _npcPresenter = &Views::GetPresenter<Mentor3DViewPresenter>(figure);
  _npcPresenter->Hide();
}

void Mentor3DController::Dispose() {
  HideTooltip();
  if (_npcPresenter) Engine::Destroy(_npcPresenter->GetObject());
}

void Mentor3DController::Show() {
  if (_npcPresenter) _npcPresenter->Show();
  ShowToolTip();
}

void Mentor3DController::Hide() {
  if (_npcPresenter) _npcPresenter->Hide();
  HideTooltip();
}

void Mentor3DController::WanderAroundBuilding() {
  // An upgrade replaces the controller of a building, so this asks anew.
  if (_npcPresenter)
    _npcPresenter->WanderAroundBuilding(_buildingManager.GetMapBuildingByName(_buildingTypeToWanderAround));
}

void Mentor3DController::SetStateLookToCamera() {
  if (_npcPresenter) _npcPresenter->SetStateLookAtCamera();
}

// ---- the bubble ----

Mentor3DController& Mentor3DController::UpdateTooltipIcon(std::string tooltipIcon) {
  _tooltipIcon = std::move(tooltipIcon);
  return *this;
}

Mentor3DController& Mentor3DController::SetAdvancedGoalCompletedTooltipIcon(std::string textureIconName) {
  _advancedGoalCompletedTooltipIcon = std::move(textureIconName);
  return *this;
}

void Mentor3DController::ShowBubble(const std::string& icon) {
  if (!_npcPresenter || IsVisiting()) return;
  if (!_tooltipPanel) {
    const SceneObject* bubble = ServiceLocator::GetGUIController()->CreateNewPanel(
        "TooltipPanel", GUIController::RETAINED_PARENT::Trainers);
    _tooltipPanel = &Views::GetPresenter<TooltipPanel>(*Engine::Require(bubble));
    _tooltipPanel->GetFollowTarget().SetTarget(_npcPresenter->GetObject());
    _tooltipPanel->GetFollowTarget().SetOffset2D({});
    _tooltipPanel->OnTooltipClickedCallback = {this, &Mentor3DController::OnTooltipClicked};
  }
  _tooltipPanel->Initialize(icon, kTooltipOffset, _tooltipDepth, "gr-tooltip_blue");
}

void Mentor3DController::HideTooltip() {
  if (_tooltipPanel) Engine::Destroy(_tooltipPanel->GetObject());
}

void Mentor3DController::OnTooltipClicked() {
  RaiseButtonSound("TooltipClicked");
  TooltipClicked();
}

void Mentor3DController::ShowCollectParticles(const Model::Game::ResourceList& rewards) {
  if (!_npcPresenter) return;
  for (const Resource& reward : rewards) {
    if (reward.ResourceType == Resource::Type::GEMS)
      AnnounceCollected<Events::CollectGemsEvent>(reward.Amount);
    if (reward.ResourceType == Resource::Type::GOLD)
      AnnounceCollected<Events::CollectGoldEvent>(reward.Amount);
    ResourceParticles::CollectParticlesFromWorld(reward.ResourceType,
                                                 _npcPresenter->GetTransform().GetPosition(), reward.Amount);
  }
}

}  // namespace KT::BuildMap::UI::Goals::Controllers
