#include "game/social/inbox/InboxAllianceBasePresenter.h"

#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/social/gifts/AllianceMessage.h"

namespace KT::BuildMap::UI {
namespace {

using Kind = AllianceMessage::MessageGift;

constexpr char kCategoryGift[] = "gift";

ENGINE_REGISTER([] {
  Engine::Register<InboxAllianceBasePresenter>("KT.BuildMap.UI.InboxAllianceBasePresenter");
});

template <class Presenter>
void ShowFor(const GiftPtr& message, Kind kind, Presenter& presenter) {
  const bool isShown = message->GetMessageGift() == kind;
  presenter.GetObject()->SetIsActive(isShown);
  if (!isShown) return;
  presenter.Init(message);
  presenter.ShowWithoutTransition();
}

}  // namespace

void InboxAllianceBasePresenter::Init(const GiftPtr& message,
                                      Handler<ClaimAllianceChestArgs> onClaimChestAction,
                                      Handler<ClaimGiftsArgs> onClaimGiftAction,
                                      Handler<ClearGiftsArgs> onClearGiftAction,
                                      Handler<ClaimMilestoneRewardArgs> onClaimMilestoneAction) {
  _allianceChestMessage->ClaimButtonTouch = std::move(onClaimChestAction);
  _giftMessage->ClaimButtonTouch = std::move(onClaimGiftAction);
  _giftMessage->ClearButtonTouch = std::move(onClearGiftAction);
  _milestoneReward->ClaimButtonTouch = std::move(onClaimMilestoneAction);
  message->GO = GetObject();
  ShowFor(message, Kind::Gift, *_giftMessage);
  ShowFor(message, Kind::Chest, *_allianceChestMessage);
  ShowFor(message, Kind::MilestoneReward, *_milestoneReward);
}

void InboxAllianceBasePresenter::ReloadPresenter(const GiftPtr& message, bool canPressButton) {
  if (message->GetMessageGift() != Kind::Gift) return;
  _giftMessage->SpawnParticle();
  _giftMessage->ReloadData(canPressButton);
  ServiceLocator::GetUserData()->AddResources(*message->GetResources().Resources,
                                              {kCategoryGift, message->GetId()});
  _giftMessage->MoveResourcesToHUD();
}

}  // namespace KT::BuildMap::UI
