#pragma once

#include "game/social/Forward.h"

/// What the buttons of the alliance's gifts ask for.
namespace KT::BuildMap::UI {

class InboxAllianceGiftPresenter;

struct ClaimGiftsArgs {
  InboxAllianceGiftPresenter& presenter;
  GiftPtr message;
};
struct ClearGiftsArgs {
  GiftPtr message;
};
struct ClaimAllianceChestArgs {
  GiftPtr message;
};
struct ClaimMilestoneRewardArgs {
  GiftPtr message;
};

}  // namespace KT::BuildMap::UI
