#include "game/battle/screen/notices/BattleNotificationPanel.h"

#include "engine/ui/text/Label.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/screen/hud/BattlePanels.h"
#include "game/events/BattleEvents.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/notifications/NotificationDispatcher.h"

namespace Quarrow {
namespace {

using KT::ServiceLocator;

ENGINE_REGISTER([] { Engine::Register<BattleNotificationPanel>("Quarrow.BattleNotificationPanel"); });

}  // namespace

void BattleNotificationPanel::Initialize(KT::ETeamType teamType, std::string title, std::string message,
                                         Engine::SceneObject* parentObject) {
  _state = State::NONE;
  _guiAlpha = 0;
  _titleLabel->SetText(std::move(title));
  _titleLabel->SetColor((teamType == KT::ETeamType::ENEMY ? _enemyTeam : _playerTeam).WithAlpha(0));
  SetLabelsActive(false);
  NotificationPanel::Initialize(std::move(message), parentObject);
  _isShown = true;
}

void BattleNotificationPanel::SetLabelsActive(bool areActive) const {
  _titleLabel->GetObject()->SetIsActive(areActive);
  _textLabel->GetObject()->SetIsActive(areActive);
}

void BattleNotificationPanel::UpdatePanel() {
  if (!_isShown) return;
  if (const auto battle = ServiceLocator::GetBattleController(); battle && battle->IsBattleEnded())
    return RemoveNotification();
  if (_state != State::NONE) {
    UpdateAlpha();
    _titleLabel->SetAlpha(_guiAlpha);
    return;
  }
  const auto& notices = ServiceLocator::GetNotificationDispatcher()->GetBattleNotificationMessages();
  if (notices.empty() || notices.front().Panel.Get() != this) return;
  SetLabelsActive(true);
  PopIn(1.5f);
}

void BattleNotificationPanel::RemoveNotification() {
  _isShown = false;
  _state = State::NONE;
  ServiceLocator::GetNotificationDispatcher()->RemoveBattleNotification(*this);
  KT::Service<KT::BattlePanels>()->RemoveBattleNotification(*this);
  GetObject()->SetIsActive(false);
}

}  // namespace Quarrow
