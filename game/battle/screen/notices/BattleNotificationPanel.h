#pragma once

#include "game/battle/driver/Forward.h"
#include "game/ui/notifications/NotificationPanel.h"

namespace Quarrow {

/// A notice during a battle, with a title in the colour of a side. These don't stack: each waits until the
/// older ones are over, and all vanish when the battle ends.
class BattleNotificationPanel final : public NotificationPanel {
 public:
  void Initialize(KT::ETeamType teamType, std::string title, std::string message,
                  Engine::SceneObject* parentObject = nullptr);
  void RemoveNotification() override;

 private:
  void UpdateTextLabelPostion() override {}
  void UpdatePanel() override;
  void SetLabelsActive(bool areActive) const;

  Engine::Ref<Engine::Label> _titleLabel;
  Engine::Color _playerTeam;
  Engine::Color _enemyTeam;
  bool _isShown = false;

  BOOST_DESCRIBE_CLASS(BattleNotificationPanel, (NotificationPanel), (), (),
                       (_titleLabel, _playerTeam, _enemyTeam))
};

}  // namespace Quarrow
