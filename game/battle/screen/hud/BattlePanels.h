#pragma once

#include "game/ui/root/SceneHuds.h"
#include "game/utils/EngineNames.h"

namespace KT::BuildMap::UI::ZIZ {
class PVZHUDController;
}
namespace KT::Common::Events {
struct BattleNotificationEvent;
}
namespace Quarrow {
class BattleNotificationPanel;
}

namespace KT::BuildMap::Services {

/// Owns the battle's HUD and the pool of its notices, while the interface belongs to a battle.
class BattlePanels final : public Watched, public IBattlePanels {
 public:
  void CreateZIZPanels() override;
  void ClearZIZPanels() override;
  /// Takes a notice back that is over.
  void RemoveBattleNotification(Quarrow::BattleNotificationPanel& banner);

 private:
  void OnBattleNotification(const KT::Common::Events::BattleNotificationEvent& event);

  std::vector<Ref<Quarrow::BattleNotificationPanel>> _freeNotices;
  std::shared_ptr<UI::ZIZ::PVZHUDController> _hud;
  Provided<IBattlePanels> _forTheRoot{this};
  Provided<BattlePanels> _forItsNotices{this};
};

}  // namespace KT::BuildMap::Services

namespace KT {
using BuildMap::Services::BattlePanels;
}
