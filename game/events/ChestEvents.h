#pragma once

#include <memory>

#include "game/events/GameEvent.h"

namespace KT::Model::User::Chests {
class ChestInstance;
}

namespace KT::Common::Events {

struct OpenChest : GameEvent {};
struct UnlockChest : GameEvent {};
struct OpenPopupChest : GameEvent {};
struct ChestCollectClosed : GameEvent {};
struct FinishChestEvent : GameEvent {};
struct FreeChestOpenEvent : GameEvent {};
struct ChestButtonAnimationFinishedEvent : GameEvent {};
struct ClaimedChestClickedEvent : GameEvent {};
struct ClearTreasureChestsEvent : GameEvent {};
struct CloseCardRewardsEvent : GameEvent {};
struct EmptySlotClickedEvent : GameEvent {};
struct DragonFlagWon : GameEvent {};
struct UpdateChestForTutorialEvent : GameEvent {};
/// A victory's chest, when the screen that would have brought it in has opened already.
struct LateChestEvent : GameEvent {};

struct ChestEvent : GameEvent {
  std::shared_ptr<Model::User::Chests::ChestInstance> ChestInstance;
  std::string Category;
};
struct ChestConsumptionStartedEvent : ChestEvent {};
struct ChestRewardConsumedEvent : ChestEvent {
  std::string Type;
  std::string Subtype;
  int Quantity = 0;
  int Stars = 0;
};

struct SpeedUpConsumedEvent : GameEvent {
  std::string Category;
  std::string Subcategory;
  int OperationAmount = 0;
  std::string ChestUniqueId;
  std::string ChestSource;
};
/// Makes the screens that show chests give way to an opening, and come back. It may be raised while it is
/// handled.
///
///     flag         chest bar        chest popup      leagues screen
///     none         switched off     switched off     switched off, its prizes dropped
///     ShowScreen   switched on      switched on      switched on and refreshed
///     DestroyView  as without it    closed           as without it, then its view destroyed
///     HideView     view destroyed   as without it    closed
struct CollectChestEvent : GameEvent {
  bool ShowScreen = false;
  bool DestroyView = false;
  bool HideView = false;
};
/// Shows the opening of a chest whose rewards are given.
struct OpenFakeChest : GameEvent {
  std::shared_ptr<AttrDic> Rewards;
  std::string ChestID;
  std::string Source;
  std::string ChestType;
  bool TrackObtain = false;
};

}  // namespace KT::Common::Events
