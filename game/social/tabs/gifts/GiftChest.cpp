#include "game/social/tabs/gifts/GiftChest.h"

#include "game/events/AllianceEvents.h"
#include "game/events/Dispatch.h"
#include "game/map/HomeMap.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/rewards/CollectChest.h"
#include "game/rewards/opening/ChestOpening.h"
#include "game/services/ServiceLocator.h"
#include "game/social/gifts/AllianceMessage.h"
#include "game/social/screen/AllianceViewController.h"

namespace KT {
namespace {

using Kind = AllianceMessage::MessageGift;
using ChestUtils::OpenedFrom;
using Model::User::UserData;

/// The resources that come with a chest are seen first.
constexpr float kTimeForResources = 1.5f;

void SetIsLocked(bool isLocked) {
  Events::AllianceLockScreenEvent lock;
  lock.Locked = isLocked;
  Raise(lock);
}

/// Not during a visit to another island.
bool CanOpen(const UserData& player, const Ref<AllianceViewController>& screen) {
  if (ServiceLocator::GetUserData().Get() != &player) return false;
  return (screen && screen->IsShown() && !HomeMap::IsPopupOpen()) || HomeMap::IsFree();
}

ChestUtils::Chest MakeChest(UserData& player, const AllianceMessage& gift) {
  const auto* model = player.GetGameDataRef().GetChests().FindByNameId(GetChestName(gift));
  const auto chest = Make<Model::User::Chests::ChestInstance>(model);
  chest->Id = gift.GetId();
  chest->Level = gift.Level;
  if (gift.GetMessageGift() != Kind::Chest) {
    player.ReceivedGifts.push_back(gift.GetId());
    ChestUtils::KeepUntilOpened(player, chest);
  }
  return chest;
}

void Open(const Ref<AllianceViewController>& screen, const AllianceMessage& gift,
          const ChestUtils::Chest& chest, Callback<void()> finished) {
  const bool isOnScreen = screen && screen->IsShown();
  if (isOnScreen) screen->ShowAllUI(false);
  const auto finish = [screen, finished] {
    if (screen) screen->ShowAllUI(true);
    SetIsLocked(false);
    finished();
  };
  const Callback<void()> comeBack{ServiceLocator::GetInstance(), finish};
  const OpenedFrom from = isOnScreen ? OpenedFrom::ALLIANCE_SCREEN : OpenedFrom::BUILDMAP;
  if (gift.GetMessageGift() == Kind::Chest) {
    ChestUtils::OpenAllianceChest(chest, from, gift.GetParams(), comeBack);
  } else {
    ChestUtils::OpenMilestoneChest(chest, from, comeBack);
  }
  // The leagues may be open below.
  RaiseCollectChest(ChestScreens::StepAside);
}

/// A restart takes the player away, and what the chest points to. The map opens one that was kept by itself.
Routine OpenWhenPossible(Ref<UserData> player, Ref<AllianceViewController> screen, GiftPtr gift,
                         Callback<void()> finished) {
  const auto chest = MakeChest(*player, *gift);
  const Seconds pause{gift->MilestonesRewards.size() > 1 ? kTimeForResources : 0};
  co_yield pause;
  if (player && gift->GetMessageGift() == Kind::Chest && !CanOpen(*player, screen)) {
    // Nobody else remembers its contents, so the player gets them without seeing them.
    ChestUtils::BookAllianceChest(*player, chest, *gift->GetParams());
    SetIsLocked(false);
    finished();
    co_return;
  }
  while (player && !CanOpen(*player, screen)) co_yield Seconds{1};
  if (player) Open(screen, *gift, chest, finished);
}

}  // namespace

std::string GetChestName(const AllianceMessage& gift) {
  if (gift.GetMessageGift() == Kind::Chest) return gift.GetType();
  for (const auto& reward : gift.MilestonesRewards) {
    if (reward.ChestModelReward) return reward.ChestModelReward->NameId;
  }
  return {};
}

void OpenGiftChest(UserData& player, const Ref<AllianceViewController>& screen, const GiftPtr& gift,
                   Callback<void()> finished) {
  SetIsLocked(true);
  ServiceLocator::GetInstance()->Run(OpenWhenPossible(Ref(&player), screen, gift, std::move(finished)));
}

}  // namespace KT
