#pragma once

#include "game/player/progress/DonationsModel.h"
#include "game/social/Forward.h"

namespace Quarrow::Social {
class SocialPlayer;
}
namespace KT::Model::Game::AllianceData {
struct AllianceDonationData;
}

/// What the chat's entries mean while the alliance changes.
namespace KT::BuildMap::UI::Chat {

using AllianceDonationData = Model::Game::AllianceData::AllianceDonationData;
using TypeDonation = Model::User::DonationsModel::TypeDonation;
/// Rows share them with the alliance's room, whose history may be replaced meanwhile.
using ChatEntry = std::shared_ptr<const KTAllianceChatMessage>;

namespace ChatUtils {

/// The own alliance as it was last loaded, or null.
AlliancePtr GetAlliance();

/// Who asks to join in this entry, while the alliance still lists that player; otherwise null.
std::shared_ptr<Quarrow::Social::SocialPlayer> GetCandidateInfo(const KTAllianceChatMessage& chatMessage);
/// Whether it can't be decided any more: it was turned down, has expired, or was made anew.
bool InvalidRequest(const KTAllianceChatMessage& chatMessage, const Quarrow::Social::SocialPlayer* member);

/// Whether an entry of this type asks for a card or for mana.
bool IsDonationRequest(int type);
TypeDonation ConvertNotificationToTypeDonation(int type);
/// Null where the alliance has no such request.
std::shared_ptr<RequestDonation> GetDonation(const std::string& userIdRequester, int idCard,
                                             TypeDonation typeDonation);
/// That of an entry which asks; null once it is completed or has expired.
std::shared_ptr<RequestDonation> GetOpenRequest(const KTAllianceChatMessage& chatMessage);

// What the player has to give, and what the leagues allow. The rules are null where the configuration has
// none.

const AllianceDonationData* FindOwnRules();
/// For mana those of the league of the member who asks count, where it is known.
const AllianceDonationData* FindManaRules(const std::string& userIdRequester);
/// Of a card that the player may lack.
int CountCopies(const Model::User::UnitBaseModel& card);
/// To one request; 0 for no limit.
int GetMostCards(const Model::User::UnitBaseModel& card);
// Whether the player has given all that may go to this member's request.
bool HasGivenAllCards(const std::string& userIdRequester, const Model::User::UnitBaseModel& card);
bool HasGivenAllMana(const std::string& userIdRequester, const AllianceDonationData* manaRules);
/// Whether one more such card would pass the limit of the day, which may be over.
bool HasReachedDailyLimit(const Model::User::UnitBaseModel& card);

/// Whether an entry asked for something, and doesn't any more. It is open while the alliance hasn't heard of
/// the request.
bool IsSettled(const KTAllianceChatMessage& chatMessage);

/// Unknown notifications give entries that say nothing, and a card may be unknown: those are never shown.
bool SaysSomething(const KTAllianceChatMessage& chatMessage);
/// Whether it comes from the player. A welcome bears the name of the one whom it greets.
bool IsOwn(const KTAllianceChatMessage& chatMessage);
/// Whether an entry counts as unread.
bool IsValidMessage(const KTAllianceChatMessage& chatMessage);
/// All that the room holds.
void MarkAsRead();

}  // namespace ChatUtils

}  // namespace KT::BuildMap::UI::Chat
