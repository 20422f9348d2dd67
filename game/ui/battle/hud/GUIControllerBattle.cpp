// The interface root's share of a battle: its HUD, and the pool of its notices.

#include "engine/scene/Park.h"
#include "game/events/BattleEvents.h"
#include "game/events/Dispatch.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/battle/hud/PVZHUDController.h"
#include "game/ui/battle/notices/BattleNotificationPanel.h"
#include "game/ui/common/notifications/NotificationDispatcher.h"
#include "game/ui/common/root/GUIController.h"

namespace KT::BuildMap::Services {
namespace {

constexpr int kBattleNotificationPanels = 2;

}  // namespace

void GUIController::CreateZIZPanels() {
  for (int i = 0; i < kBattleNotificationPanels; i++) {
    if (const SceneObject* banner = CreateBanner("BattleNotificationPanel"))
      _freeBattleNotificationPanels.emplace_back(banner->Get<Quarrow::BattleNotificationPanel>());
  }
  Listen<Events::BattleNotificationEvent>({this, &GUIController::OnBattleNotification});
  _pvzHUDController = Make<UI::ZIZ::PVZHUDController>();
  _pvzHUDController->ShowView();
}

void GUIController::ClearZIZPanels() {
  StopListening<Events::BattleNotificationEvent>({this, &GUIController::OnBattleNotification});
  _freeBattleNotificationPanels.clear();
  if (auto hud = std::exchange(_pvzHUDController, nullptr)) {
    hud->HideView();
    Engine::Park(std::move(hud));
  }
}

void GUIController::OnBattleNotification(const Events::BattleNotificationEvent& event) {
  std::erase(_freeBattleNotificationPanels, nullptr);
  if (_freeBattleNotificationPanels.empty()) return;
  Quarrow::BattleNotificationPanel& banner = *_freeBattleNotificationPanels.front();
  _freeBattleNotificationPanels.erase(_freeBattleNotificationPanels.begin());
  banner.Initialize(event.TeamType, event.Title, event.Message);
  ServiceLocator::GetNotificationDispatcher()->AddBattleNotification(banner, event.Message);
}

void GUIController::RemoveBattleNotification(Quarrow::BattleNotificationPanel& banner) {
  const Ref<Quarrow::BattleNotificationPanel> returned = &banner;
  if (std::ranges::count(_freeBattleNotificationPanels, returned) == 0)
    _freeBattleNotificationPanels.push_back(returned);
}

}  // namespace KT::BuildMap::Services
