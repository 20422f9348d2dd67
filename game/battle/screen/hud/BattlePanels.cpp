#include "game/battle/screen/hud/BattlePanels.h"

#include "engine/scene/Park.h"
#include "game/battle/screen/hud/PVZHUDController.h"
#include "game/battle/screen/notices/BattleNotificationPanel.h"
#include "game/events/BattleEvents.h"
#include "game/events/Dispatch.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/notifications/NotificationDispatcher.h"
#include "game/ui/root/GUIController.h"

namespace KT::BuildMap::Services {
namespace {

constexpr int kBattleNotificationPanels = 2;

}  // namespace

void BattlePanels::CreateZIZPanels() {
  for (int i = 0; i < kBattleNotificationPanels; i++) {
    if (const SceneObject* banner =
            ServiceLocator::GetGUIController()->CreateBanner("BattleNotificationPanel"))
      _freeNotices.emplace_back(banner->Get<Quarrow::BattleNotificationPanel>());
  }
  Listen<Events::BattleNotificationEvent>({this, &BattlePanels::OnBattleNotification});
  _hud = Make<UI::ZIZ::PVZHUDController>();
  _hud->ShowView();
}

void BattlePanels::ClearZIZPanels() {
  StopListening<Events::BattleNotificationEvent>({this, &BattlePanels::OnBattleNotification});
  _freeNotices.clear();
  if (auto hud = std::exchange(_hud, nullptr)) {
    hud->HideView();
    Engine::Park(std::move(hud));
  }
}

void BattlePanels::OnBattleNotification(const Events::BattleNotificationEvent& event) {
  std::erase(_freeNotices, nullptr);
  if (_freeNotices.empty()) return;
  Quarrow::BattleNotificationPanel& banner = *_freeNotices.front();
  _freeNotices.erase(_freeNotices.begin());
  banner.Initialize(event.TeamType, event.Title, event.Message);
  ServiceLocator::GetNotificationDispatcher()->AddBattleNotification(banner, event.Message);
}

void BattlePanels::RemoveBattleNotification(Quarrow::BattleNotificationPanel& banner) {
  const Ref<Quarrow::BattleNotificationPanel> returned = &banner;
  if (std::ranges::count(_freeNotices, returned) == 0) _freeNotices.push_back(returned);
}

}  // namespace KT::BuildMap::Services
