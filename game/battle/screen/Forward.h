#pragma once

#include "game/battle/driver/Forward.h"

namespace Engine {
class Grid;
}
namespace KT::Common {
class AnimationPlayer;
}

/// The classes of the battle's interface, by name only.
namespace KT::BuildMap::UI {
class ProgressBarExtended;

namespace ZIZ {
class PVZHUDCardsPresenter;
class PVZHUDController;
class PVZHUDDefensesPresenter;
class PVZHUDManaPresenter;
class PVZHUDPlayerPresenter;
class PVZHUDPresenter;
class ZIZDefenseSlotUIView;
class ZIZDragDropCard;
class ZIZEmotesViewPresenter;
class ZIZNotificationsViewPresenter;
class ZIZPlayerDragonCardPresenter;
class ZIZReplayController;
class ZIZTeamHUDPresenter;
class ZIZVictoryDefeatPresenter;

/// What the clock announces towards the end of a battle.
enum class BattleUIMessage : int { SecondsLeft, ExtraTime, SuddenDeath, DoubleMana };
}  // namespace ZIZ
}  // namespace KT::BuildMap::UI

namespace KT {
using Common::AnimationPlayer;
}
