#include "engine/scene/Layers.h"
#include "framework/attributes/AttrDic.h"
#include "framework/core/TimeUtils.h"
#include "framework/map/tilemap/MapTouchController.h"
#include "framework/social/players/SocialPlayer.h"
#include "game/events/AllianceEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/TutorialEvents.h"
#include "game/hud/MapHud.h"
#include "game/hud/bars/HUDBuildMapBarsViewPresenter.h"
#include "game/hud/bars/HUDPanelXPViewPresenter.h"
#include "game/map/scene/BuildMapController.h"
#include "game/model/GameData.h"
#include "game/model/cards/UnitUtils.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/chat/KTChatController.h"
#include "game/social/chat/request/PopupDonateSelectorController.h"
#include "game/social/donations/DonationsController.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/KTAllianceChatMessage.h"
#include "game/social/model/KTAllianceMember.h"
#include "game/social/service/SocialService.h"
#include "game/tutorials/model/Tutorial.h"
#include "game/utils/texts/Localize.h"

// The part of the chat's controller that asks for cards and mana, and gives them.
namespace KT::BuildMap::UI::Chat {
namespace {

using Model::User::DonationsModel;
using Quarrow::Utils::TimeUtils::GetTimestamp;

/// Between the two effects of a card's donation, to each side, in units of the world.
constexpr float kEffectOffset = 0.1f;

DonationsController& GetDonations() {
  return ServiceLocator::GetSocialService()->GetDonationsController();
}

std::string GetCardName(int idCard) {
  const auto* card = ServiceLocator::GetGameData()->FindUnitById(idCard);
  return card ? Model::Game::User::UnitUtils::LocalizedFriendlyName(*card) : std::to_string(idCard);
}

void CompleteChatTutorialIfNeeded() {
  using Model::Game::Tutorials::Tutorial;
  const UserData& player = *ServiceLocator::GetUserData();
  // After this lesson those before it wouldn't come any more.
  if (player.IsChatTutorialCompleted() || !player.IsChestTutorialCompleted()) return;
  Events::CompleteTutorialActionEvent completed;
  completed.ActionData = Make<Quarrow::Attributes::AttrDic>();
  completed.ActionData->SetValue("TutorialId", Tutorial::kTutorialAllianceChatId);
  Raise(completed);
}

}  // namespace

// ---- asking ----

void KTChatController::OnOpenRequestPopup() {
  if (GetDonations().GetDonationsModel().HasActiveCooldownByRequestCard())
    return Notify(Localize(Keys::CHAT_NOTIFICATION_REQUEST_CARD_ENABLED_KEY));
  const auto popup =
      Make<PopupDonateSelectorController>(Callback<void(int)>(this, &KTChatController::RequestCard));
  _requestPopup = popup;
  popup->ShowView();
}

void KTChatController::RequestCard(int id) {
  // A refusal may come within the call, and takes the wait back.
  GetDonations().GetDonationsModel().RequestCard(_timeRequestCardCooldown);
  GetDonations().RequestCard(id);
  CheckRequestCard(GetTimestamp(), false);
  Events::OnCardRequested requested;
  requested.ID = id;
  Raise(requested);
}

void KTChatController::OnPressRequestMana() {
  DonationsModel& model = GetDonations().GetDonationsModel();
  if (model.HasManaCompleted() || model.HasActiveCooldownByRequestMana()) {
    CompleteChatTutorialIfNeeded();
    return Notify(Localize(model.HasManaCompleted() ? Keys::CHAT_NOTIFICATION_MAX_MANA_KEY
                                                    : Keys::CHAT_NOTIFICATION_REQUEST_CARD_ENABLED_KEY));
  }
  model.RequestMana(_timeRequestManaCooldown);
  GetDonations().RequestDonation(TypeDonation::MANA);
  CheckRequestMana(GetTimestamp(), false);
  if (const auto map = ServiceLocator::GetBuildMapController();
      map && !ServiceLocator::GetUserData()->IsChatTutorialCompleted())
    map->GetMapTouchController().SetBlockSelection(false);
  Raise(Events::OnManaRequested());
}

void KTChatController::CheckRequestCard(std::int64_t timeStamp, bool forceCheck) {
  DonationsModel& model = GetDonations().GetDonationsModel();
  if (model.TimeStampRequestCard < timeStamp) model.ResetTimeStampByRequestCard();
  const bool enabled = model.HasActiveCooldownByRequestCard();
  if (std::exchange(_lastRequestCooldownCardActived, enabled) != enabled || forceCheck)
    _chatPresenter->EnableRequestCooldown(enabled, TypeDonation::CARD, false);
  if (enabled)
    _chatPresenter->UpdateRequestCooldown(model.TimeStampRequestCard - timeStamp, TypeDonation::CARD, false);
}

void KTChatController::CheckRequestMana(std::int64_t timeStamp, bool forceCheck) {
  DonationsModel& model = GetDonations().GetDonationsModel();
  if (model.TimeStampRequestMana < timeStamp) model.ResetTimeStampByRequestMana();
  const bool isFull = model.HasManaCompleted();
  const bool enabled = isFull || model.HasActiveCooldownByRequestMana();
  if (std::exchange(_lastRequestCooldownManaActived, enabled) != enabled || forceCheck)
    _chatPresenter->EnableRequestCooldown(enabled, TypeDonation::MANA, isFull);
  if (enabled)
    _chatPresenter->UpdateRequestCooldown(model.TimeStampRequestMana - timeStamp, TypeDonation::MANA, isFull);
}

void KTChatController::CheckMaxMana() {
  if (!GetDonations().GetDonationsModel().HasManaCompleted()) return;
  _chatPresenter->EnableRequestCooldown(true, TypeDonation::MANA, true);
  _lastRequestCooldownManaActived = true;
}

// ---- requests of others ----

bool KTChatController::ProcessRequestDonate(const KTAllianceChatMessage& message) {
  const AlliancePtr alliance = ChatUtils::GetAlliance();
  const std::string& userId = message.MessageData.value().PlayerId;
  // The player may have been dismissed while it was loading.
  const auto member = alliance ? alliance->GetMember(userId) : nullptr;
  // The trophies don't tell it: a league is kept until far below those that led to it.
  const auto* data = member ? member->GetComponent<KTAllianceMemberBasicData>() : nullptr;
  if (!data || data->LeagueID.empty()) return false;
  const TypeDonation type = ChatUtils::ConvertNotificationToTypeDonation(message.Type);
  alliance->AddRequestDonation(userId, data->LeagueID, message.MessageData->PlayerName,
                               message.CustomNotificationDonation.value().CardId, message.Timestamp, type);
  GetDonations().GetDonationsModel().InitDonation(userId, type);
  return true;
}

void KTChatController::CheckMaxDonationsPerDay(std::int64_t timeStamp) {
  DonationsModel& model = GetDonations().GetDonationsModel();
  if (model.TimeStampFirstDonationPerDay == DonationsModel::kInvalidTimeStamp ||
      model.TimeStampFirstDonationPerDay >= timeStamp)
    return;
  model.ResetDonatedCards();
  RefreshDonationCards();
}

void KTChatController::ProcessDonateCard(const std::string& userIdRequester, int idCard,
                                         TypeDonation typeDonation) {
  const auto request = ChatUtils::GetDonation(userIdRequester, idCard, typeDonation);
  if (request && request->IsCompleted() && userIdRequester == AllianceUtils::GetUserId()) {
    const auto member = ChatUtils::GetAlliance()->GetMember(userIdRequester);
    const std::string name = member ? member->GetName() : request->UserName;
    GetDonations().AddToPendingNotification(
        typeDonation == TypeDonation::MANA
            ? Localize(Keys::CHAT_REQUEST_MANA_COMPLETED_KEY, name)
            : Localize(Keys::CHAT_REQUEST_COMPLETED_KEY, GetCardName(idCard), name));
  }
  EventDonateCard(idCard, userIdRequester, typeDonation);
}

// ---- giving ----

void KTChatController::Donate(int idCard, TypeDonation typeDonation, const std::string& userIdRequester,
                              const Widget& widget, int goldCost) {
  _isDonationLocked = true;
  // The row may be gone when the answer comes.
  const Vector3 place = widget.GetTransform().GetPosition();
  const auto answer = [this, place](int card, const std::string&, const std::string& requester,
                                    TypeDonation type, const Error& error, const Reward& reward) {
    _isDonationLocked = false;
    // It may have arrived all the same. The next connection shows it then.
    if (error.Code == Quarrow::WAMP::ErrorCodes::ConnectionClosed) return;
    if (error.HasError()) return OnRefused(card, type, requester);
    ShowReward(type, reward, place);
    EventDonateCard(card, requester, type);
  };
  GetDonations().Donate(userIdRequester, idCard, typeDonation, goldCost, {this, answer});
}

void KTChatController::OnRefused(int idCard, TypeDonation typeDonation, const std::string& userIdRequester) {
  Notify(typeDonation == TypeDonation::MANA
             ? Localize(Keys::CHAT_NOTIFICATION_ERROR_DONATION_MANA_KEY)
             : Localize(Keys::CHAT_NOTIFICATION_ERROR_DONATION_KEY, GetCardName(idCard)));
  if (_chatPresenter) _chatPresenter->GetRows().RemoveChatNotification(typeDonation, userIdRequester);
}

void KTChatController::ShowReward(TypeDonation typeDonation, const Reward& reward, const Vector3& place) {
  if (!_chatPresenter) return;
  const bool standApart = typeDonation == TypeDonation::CARD && reward.Gold > 0;
  const Vector3 offset{standApart ? -kEffectOffset : 0, 0, 0};
  MapHud& hud = *ServiceLocator::GetMapHud();
  if (reward.HasLevelledUp) {
    CloseChat();
  } else if (ServiceLocator::GetUserData()->GetUsefulExperience(reward.Experience) > 0) {
    _chatPresenter->CollectEffect(Model::Game::Resource::Type::XP, place + offset, reward.Experience,
                                  Engine::Layers::Find("UI 2D Front"), false);
    const auto* bars = hud.GetHudBarsPresenter();
    const auto* experience = bars ? bars->GetXPPanelView() : nullptr;
    if (experience && !experience->IsShownCompletely()) hud.ShowXP(TypeTransition::ANIMATION_MOVE_AUTO_CLOSE);
  }
  if (reward.Gold > 0)
    _chatPresenter->CollectEffect(Model::Game::Resource::Type::GOLD, place - offset, reward.Gold,
                                  Engine::Layers::Find("UI 2D Back"), true);
}

}  // namespace KT::BuildMap::UI::Chat
