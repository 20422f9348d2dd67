#include "game/social/chat/ChatUtils.h"

#include "framework/core/TimeUtils.h"
#include "framework/realtime/connection/NotificationType.h"
#include "framework/social/chat/ChatRoom.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceNetworkKeys.h"
#include "game/social/AllianceUtils.h"
#include "game/social/gifts/AlliancesMessageCenter.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/KTAllianceChatMessage.h"
#include "game/social/model/KTAllianceMember.h"
#include "game/social/service/SocialService.h"

namespace KT::BuildMap::UI::Chat::ChatUtils {
namespace {

using namespace AllianceUtils::AllianceNetworkKeys;
using Model::User::DonationsModel;
using Quarrow::Connection::NotificationType::NotificationAllianceJoinRequest;

}  // namespace

AlliancePtr GetAlliance() {
  const auto social = ServiceLocator::GetSocialService();
  return social ? social->GetAllianceData() : nullptr;
}

std::shared_ptr<Quarrow::Social::SocialPlayer> GetCandidateInfo(const KTAllianceChatMessage& chatMessage) {
  const AlliancePtr alliance = GetAlliance();
  return alliance && chatMessage.RequestJoinData
             ? alliance->GetCandidate(chatMessage.RequestJoinData->PlayerId)
             : nullptr;
}

bool InvalidRequest(const KTAllianceChatMessage& chatMessage, const Quarrow::Social::SocialPlayer* member) {
  const auto* application = member ? member->GetComponent<KTAllianceMemberBasicData>() : nullptr;
  return !application || application->IsRejected ||
         application->TimeStampCandidate != chatMessage.RequestedAtTimeStamp ||
         AllianceUtils::HasExpiredRequest(application->TimeStampCandidate);
}

bool IsDonationRequest(int type) {
  return type == NotificationTypeRequestedCard || type == NotificationTypeRequestedMana;
}

TypeDonation ConvertNotificationToTypeDonation(int type) {
  return type == NotificationTypeRequestedMana ? TypeDonation::MANA : TypeDonation::CARD;
}

std::shared_ptr<RequestDonation> GetDonation(const std::string& userIdRequester, int idCard,
                                             TypeDonation typeDonation) {
  const AlliancePtr alliance = GetAlliance();
  if (!alliance) return nullptr;
  if (typeDonation == TypeDonation::CARD) return alliance->GetRequestCard(userIdRequester, idCard);
  return alliance->GetRequestDonation(userIdRequester, typeDonation);
}

std::shared_ptr<RequestDonation> GetOpenRequest(const KTAllianceChatMessage& chatMessage) {
  if (!chatMessage.MessageData || !chatMessage.CustomNotificationDonation) return nullptr;
  auto request =
      GetDonation(chatMessage.MessageData->PlayerId, chatMessage.CustomNotificationDonation->CardId,
                  ConvertNotificationToTypeDonation(chatMessage.Type));
  // The player may have asked anew since.
  const bool isLast = request && chatMessage.Timestamp >= request->TimeStamp;
  return isLast && !request->IsCompleted() && !request->IsExpired() ? request : nullptr;
}

// ---- what the player may give

const AllianceDonationData* FindOwnRules() {
  const auto* league = ServiceLocator::GetUserData()->GetCurrentLeague();
  return league ? AllianceUtils::GetRules().FindByLeagueId(league->LeagueID) : nullptr;
}

const AllianceDonationData* FindManaRules(const std::string& userIdRequester) {
  const AlliancePtr alliance = GetAlliance();
  const auto member = alliance ? alliance->GetMember(userIdRequester) : nullptr;
  const auto* data = member ? member->GetComponent<KTAllianceMemberBasicData>() : nullptr;
  const auto* rules = data ? AllianceUtils::GetRules().FindByLeagueId(data->LeagueID) : nullptr;
  return rules ? rules : FindOwnRules();
}

int CountCopies(const Model::User::UnitBaseModel& card) {
  const auto* own = ServiceLocator::GetUserData()->FindUnitByModelId(card.Id);
  return own ? own->NumCards : 0;
}

int GetMostCards(const Model::User::UnitBaseModel& card) {
  const AllianceDonationData* rules = FindOwnRules();
  return rules ? rules->GetDonationByRarity(card.Rarity) : 0;
}

bool HasGivenAllCards(const std::string& userIdRequester, const Model::User::UnitBaseModel& card) {
  const int most = GetMostCards(card);
  return most > 0 && !Service<DonationsModel>()->CanDonateCard(userIdRequester, most);
}

bool HasGivenAllMana(const std::string& userIdRequester, const AllianceDonationData* manaRules) {
  const int most = manaRules ? manaRules->ManaDonation : 0;
  return most > 0 && !Service<DonationsModel>()->CanDonateMana(userIdRequester, most);
}

bool HasReachedDailyLimit(const Model::User::UnitBaseModel& card) {
  const AllianceDonationData* rules = FindOwnRules();
  return rules && rules->MaxCardsDonation > 0 &&
         Service<DonationsModel>()->HasDonateMaxCardsPerDay(rules->MaxCardsDonation, card.Rarity);
}

bool IsSettled(const KTAllianceChatMessage& chatMessage) {
  if (!IsDonationRequest(chatMessage.Type) || !chatMessage.MessageData) return false;
  const AlliancePtr alliance = GetAlliance();
  return alliance &&
         alliance->GetRequestDonation(chatMessage.MessageData->PlayerId,
                                      ConvertNotificationToTypeDonation(chatMessage.Type)) &&
         !GetOpenRequest(chatMessage);
}

// ---- what the chat shows

bool SaysSomething(const KTAllianceChatMessage& chatMessage) {
  if (chatMessage.Type == NotificationTypeRequestedCard) {
    const auto& donation = chatMessage.CustomNotificationDonation;
    return donation && ServiceLocator::GetGameData()->FindUnitById(donation->CardId);
  }
  return chatMessage.IsWarning || chatMessage.MessageData;
}

bool IsOwn(const KTAllianceChatMessage& chatMessage) {
  return chatMessage.Type != NotificationTypeWelcomeMessage && chatMessage.MessageData &&
         chatMessage.MessageData->PlayerId == AllianceUtils::GetUserId();
}

bool IsValidMessage(const KTAllianceChatMessage& chatMessage) {
  if (!SaysSomething(chatMessage) || IsOwn(chatMessage)) return false;
  switch (chatMessage.Type) {
    case NotificationAllianceJoinRequest:
      return !InvalidRequest(chatMessage, GetCandidateInfo(chatMessage).get());
    case NotificationTypeChest: {
      const auto& gift = chatMessage.CustomNotificationGiftMessage;
      return gift && ServiceLocator::GetSocialService()->GetAllianceMessageCenter().ExistMessage(
                         gift->IdNotificationMessage);
    }
    case NotificationTypeRequestedCard:
    case NotificationTypeRequestedMana:
      return GetOpenRequest(chatMessage) != nullptr;
    case NotificationTypeGift:
    case NotificationTypePerformedCard:
    case NotificationTypePerformedMana:
      return false;
    default:
      return true;
  }
}

void MarkAsRead() {
  const auto& entries = ServiceLocator::GetSocialService()->GetChatRoomAlliance().GetCustomMessages();
  std::int64_t lastRead = Quarrow::Utils::TimeUtils::GetTimestamp();
  // The backend stamps them, and its clock may be ahead of this one.
  for (const auto& entry : entries.GetMessages()) lastRead = std::max(lastRead, entry->Timestamp);
  ServiceLocator::GetUserData()->TimestampLastMessageRead = lastRead;
}

}  // namespace KT::BuildMap::UI::Chat::ChatUtils
