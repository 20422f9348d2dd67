#pragma once

#include "engine/core/Callback.h"
#include "game/events/GameEvent.h"

/// Alliances and their chat.
namespace KT::Common::Events {

struct ForceCloseAlliance : GameEvent {};
struct OpenAllianceFromProfile : GameEvent {};
struct OnAlliancesShown : GameEvent {};
struct OnAlliancesInfoShown : GameEvent {};
struct OnAllianceJoined : GameEvent {};
struct OnAllianceClosed : GameEvent {};
struct OnChatShown : GameEvent {};
struct CloseChatEvent : GameEvent {};
struct OnManaRequested : GameEvent {};
struct LockDonations : GameEvent {};
struct UnlockDonations : GameEvent {};
struct GetAllianceTutorialReward : GameEvent {};

struct OpenAlliancesEvent : GameEvent {
  Engine::Callback<void()> OnCloseCallback;
};
struct OpenAllianceFromInboxEvent : GameEvent {
  std::string AlliaceID;
};
struct AllianceGiftsBadge : GameEvent {
  int Number = 0;
};
struct AllianceLockScreenEvent : GameEvent {
  bool Locked = false;
};
struct OnCardRequested : GameEvent {
  int ID = 0;
};

}  // namespace KT::Common::Events
