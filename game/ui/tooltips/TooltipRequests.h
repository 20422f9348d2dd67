#pragma once

#include <memory>
#include <vector>

#include "game/events/Dispatch.h"
#include "game/player/Forward.h"
#include "game/utils/EngineNames.h"

/// Raised on the game's dispatcher, each of these closes the open tooltip and opens another:
///
///     ShowTooltipBasic request;
///     request.Text = Localize(Keys::HUD_SOME_HINT_KEY);
///     request.ParentTransform = _infoButton->GetObject();
///     Raise(request);
namespace KT::Common::UI::Popups::Presenters {

struct ShowTooltip : Quarrow::ScriptEvents::EventObject {
  /// What the tooltip points at.
  Ref<SceneObject> ParentTransform;
  /// Moves the whole tooltip, and its bubble against its spike.
  Vector3 OffsetParent;
  Vector3 SpikeDisplacement;
  /// It stays until a touch or the next request, unless it closes by time and isn't forced.
  bool ForceShowTooltip = false;
  bool CloseByTime = false;
};

struct ShowTooltipBasic : ShowTooltip {
  std::string Text;
  /// Below its target instead of above. It is turned around for that, and so is its `SpikeDisplacement`.
  bool IsInverse = false;
};

struct ShowTooltipUnitStats : ShowTooltip {
  /// While this card can be upgraded, the stats show what the next level adds.
  std::shared_ptr<Model::User::UnitCardData> ParentDragonCardData;
  /// One or two.
  std::vector<std::shared_ptr<Model::User::UnitCardData>> DragonCardData;
  int Level = 0;
  /// False for levels that aren't the player's own.
  bool ShowsIncrement = true;
};

struct ShowTooltipAllianceChest : ShowTooltip {
  /// That which the chest has reached; 0 for none.
  int Level = 0;
};

struct ShowTooltipTournamentLevelCards : ShowTooltip {};

/// A touch has begun somewhere on the screen while a tooltip was open.
struct TouchEvent : Quarrow::ScriptEvents::EventObject {};

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT {
using Common::UI::Popups::Presenters::ShowTooltipAllianceChest;
using Common::UI::Popups::Presenters::ShowTooltipBasic;
using Common::UI::Popups::Presenters::ShowTooltipTournamentLevelCards;
using Common::UI::Popups::Presenters::ShowTooltipUnitStats;
using Common::UI::Popups::Presenters::TouchEvent;

/// For a screen that closes: the back key leaves its tooltip open, where a touch would have closed it.
inline void CloseTooltip() {
  Raise(TouchEvent());
}

}  // namespace KT
