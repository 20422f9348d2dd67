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

/// The resources that come with a chest are seen first.
constexpr float kTimeForResources = 1.5f;

void SetIsLocked(bool isLocked) {
  Events::AllianceLockScreenEvent lock;
  lock.Locked = isLocked;
  Raise(lock);
}

bool CanOpen(const Ref<AllianceViewController>& screen) {
  return (screen && screen->IsShown() && !HomeMap::IsPopupOpen()) || HomeMap::IsFree();
}

ChestUtils::Chest MakeChest(const AllianceMessage& gift) {
  const auto* model = ServiceLocator::GetGameData()->GetChests().FindByNameId(GetChestName(gift));
  const auto chest = Make<Model::User::Chests::ChestInstance>(model);
  chest->Id = gift.GetId();
  chest->Level = gift.Level;
  if (gift.GetMessageGift() != Kind::Chest) {
    ServiceLocator::GetUserData()->ReceivedGifts.push_back(gift.GetId());
    ChestUtils::KeepUntilOpened(chest);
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

Routine OpenWhenPossible(Ref<AllianceViewController> screen, GiftPtr gift, Callback<void()> finished) {
  const auto chest = MakeChest(*gift);
  // A restart takes away what the chest points to. The map opens one that was kept by itself.
  const Ref player(ServiceLocator::GetUserData().Get());
  const Seconds pause{gift->MilestonesRewards.size() > 1 ? kTimeForResources : 0};
  co_yield pause;
  if (player && gift->GetMessageGift() == Kind::Chest && !CanOpen(screen)) {
    // Nobody else remembers its contents, so the player gets them without seeing them.
    ChestUtils::BookAllianceChest(*player, chest, *gift->GetParams());
    SetIsLocked(false);
    finished();
    co_return;
  }
  while (player && !CanOpen(screen)) co_yield Seconds{1};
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

void OpenGiftChest(const Ref<AllianceViewController>& screen, const GiftPtr& gift,
                   Callback<void()> finished) {
  SetIsLocked(true);
  ServiceLocator::GetInstance()->Run(OpenWhenPossible(screen, gift, std::move(finished)));
}

}  // namespace KT
