#include "game/social/tabs/gifts/AllianceGiftsController.h"

#include "game/hud/particles/ResourceParticles.h"
#include "game/player/UserData.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/gifts/AllianceMessage.h"
#include "game/social/gifts/AlliancesMessageCenter.h"
#include "game/social/inbox/InboxAllianceBasePresenter.h"
#include "game/social/screen/AllianceViewController.h"
#include "game/social/service/SocialService.h"
#include "game/social/tabs/gifts/AllianceGiftsPresenter.h"
#include "game/social/tabs/gifts/AllianceViewGiftsPresenter.h"
#include "game/social/tabs/gifts/GiftChest.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Alliance::Controllers {
namespace {

/// What one flying piece of a prize stands for.
constexpr int kAmountOfPiece = 10;

AlliancesMessageCenter& GetInbox() {
  return ServiceLocator::GetSocialService()->GetAllianceMessageCenter();
}

Ref<Model::User::UserData> GetPlayer() {
  return Ref(ServiceLocator::GetUserData().Get());
}

/// Runs the action once the inbox has answered for the gift. The event keeps it until then, so that a gift is
/// paid out whatever becomes of the tab. Marking the result as gone gives it up.
template <class Answer, class Action>
std::shared_ptr<Watched> Await(Event<const Answer&>& event, const GiftPtr& gift, Action action) {
  const auto awaiting = Make<Watched>();
  event.Add({awaiting.get(), [awaiting, gift, action](const Answer& answer) {
               if (std::ranges::count(answer.messages, gift) == 0) return;
               awaiting->MarkGone();
               action(answer);
             }});
  return awaiting;
}

}  // namespace

AllianceGiftsController::AllianceGiftsController(AllianceViewController& screen,
                                                 AllianceViewGiftsPresenter& allianceGiftViewPresenter,
                                                 AllianceGiftsPresenter& allianceGiftsPresenter)
    : AllianceContentController(screen, allianceGiftViewPresenter), _gifts(allianceGiftViewPresenter) {
  _gifts.ClaimGift.Add({this, [this](const auto& e) { OnClaimGift(e.message); }});
  _gifts.ClearGift.Add({this, [](const auto& e) { GetInbox().DeleteMessages({e.message}); }});
  _gifts.ClaimChest.Add({this, [this](const auto& e) { OnClaimPrize(e.message); }});
  _gifts.ClaimMilestone.Add({this, [this](const auto& e) { OnClaimPrize(e.message); }});
  allianceGiftsPresenter.EventClearAllGifts.Add(
      {this, [] {
         if (std::ranges::none_of(GetInbox().GetGifts(), &AllianceMessage::CanBeCleaned))
           return Notify(Localize("HUD_ALLIANCE_GIFTS_NOTHING_TO_CLEAR_KEY"));
         GetInbox().DeleteAllMessages();
       }});
}

void AllianceGiftsController::ReloadData() {
  AllianceContentController::ReloadData();
  // What is known already stays in sight until the inbox has answered.
  _gifts.IsFilled() ? _gifts.ShowMessages(GetInbox().GetGifts()) : _gifts.ShowLoading();
  GetInbox().UpdateMessages();
}

void AllianceGiftsController::RegisterListeners() {
  _listening = std::make_unique<Watched>();
  Watched* guard = _listening.get();
  GetInbox().GetAllianceMessages.Add({guard, [this] { _gifts.ShowMessages(GetInbox().GetGifts()); }});
  // After a refusal the inbox is loaded again.
  GetInbox().DeleteAllianceMessages.Add({guard, [this](const DeleteAllianceMessageOK& answer) {
                                           if (!answer.error.HasError())
                                             _gifts.RemoveMessages(answer.messages);
                                         }});
}

void AllianceGiftsController::UnregisterListeners() {
  if (std::exchange(_listening, nullptr)) GetInbox().DeleteAllMessages();
}

void AllianceGiftsController::OnClaimGift(const GiftPtr& gift) {
  const Ref<AllianceGiftsController> tab(this);
  // Another island may be visited by the time of the answer.
  const auto pay = [tab, gift, player = GetPlayer()](const ClaimAllianceMessageOK&) {
    if (!player) return;
    player->ReceivedGifts.push_back(gift->GetId());
    // A row pays whoever's island is shown.
    const bool isAtHome = ServiceLocator::GetUserData().Get() == player.Get();
    if (auto* row = isAtHome && tab ? tab->_gifts.FindRow(gift) : nullptr) {
      row->ReloadPresenter(gift, true);
    } else {
      player->AddResources(*gift->GetResources().Resources, {"gift", gift->GetId()});
    }
    player->SaveState();
  };
  const auto awaiting = Await(GetInbox().ClaimAllianceMessages, gift, pay);
  const auto giveUp = [tab, gift, awaiting](const Quarrow::Base::Error&) {
    awaiting->MarkGone();
    AllianceUtils::ThrowGenericErrorMessage();
    if (tab) tab->_gifts.RefreshRow(gift);
  };
  GetInbox().ReadMessages({gift}, {awaiting.get(), giveUp});
}

void AllianceGiftsController::OnClaimPrize(const GiftPtr& gift) {
  const std::string chest = GetChestName(*gift);
  if (gift->IsClaimed() || (!chest.empty() && !std::exchange(_canOpenChest, false))) return;
  gift->SetIsClaimed(true);
  _gifts.RefreshRow(gift);

  const Ref<AllianceGiftsController> tab(this);
  const Ref<AllianceViewController> screen(&GetScreen());
  const auto* row = _gifts.FindRow(gift);
  const Vector3 place = row ? row->GetTransform().GetPosition() : Vector3();
  const Callback<void()> allowNext{this, [this] { _canOpenChest = true; }};
  const auto pay = [tab, screen, gift, chest, place, allowNext,
                    player = GetPlayer()](const DeleteAllianceMessageOK& answer) {
    if (answer.error.HasError()) {
      AllianceUtils::ThrowGenericErrorMessage();
      gift->SetIsClaimed(false);
      if (tab) tab->_gifts.RefreshRow(gift);
      return allowNext();
    }
    if (!player) return;
    for (const auto& reward : gift->MilestonesRewards) {
      if (!reward.Resource) continue;
      player->AddResource(*reward.Resource, {gift->GetType(), std::to_string(gift->Level)});
      if (tab && tab->_listening) {
        ResourceParticles::CollectParticlesFromUI(reward.Resource->ResourceType, place,
                                                  reward.Resource->Amount / kAmountOfPiece,
                                                  tab->_gifts.GetObject()->GetLayer());
      }
    }
    // A chest notes the gift together with its contents, and saves the player.
    if (!chest.empty()) return OpenGiftChest(*player, screen, gift, allowNext);
    player->ReceivedGifts.push_back(gift->GetId());
    player->SaveState();
  };
  Await(GetInbox().DeleteAllianceMessages, gift, pay);
  const bool isMilestone = gift->GetMessageGift() == AllianceMessage::MessageGift::MilestoneReward;
  isMilestone ? GetInbox().ReadAndDeleteMessages(gift) : GetInbox().DeleteMessages({gift});
}

}  // namespace KT::BuildMap::UI::Alliance::Controllers
