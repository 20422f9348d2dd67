#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "framework/sync/ICommandQueue.h"
#include "game/social/Forward.h"
#include "game/utils/EngineNames.h"

namespace Quarrow::Social {
struct BaseChatMessage;
}
namespace KT::BuildMap::UI::Alliance::Presenters {
struct MemberItem;
}
namespace KT::Common::Services {
class SocialService;
}
namespace KT::Model::Game::AllianceData {
class AllianceGameData;
}

/// What all that deals with alliances asks.
namespace KT::Utils::AllianceUtils {

using Quarrow::Attributes::AttrDic;
using Quarrow::Base::Error;

/// The rank below the leader's, which is 0.
inline constexpr int kColeader = 1;
/// For a player whose name is missing.
std::string GetUnknownName();

/// The tables' rules for alliances.
const Model::Game::AllianceData::AllianceGameData& GetRules();
Common::Services::SocialService& GetSocial();

/// The local player's, as alliances write it; empty when nobody is logged in.
std::string GetUserId();
/// Whether a kick of this player is the local player's. One that names nobody is.
bool HasBeenKicked(const std::string& userId);

/// Whether it has no room for another member.
bool IsFull(const KTAlliance& alliance);
/// 0 for trophies that nobody has.
int GetSuggestedAllianceLevelForTrophies(int trophies);

inline bool IsColeader(int rank) {
  return rank == kColeader;
}
// Whether the first rank may move the second one up or down.
inline bool CanMakePromoteMembers(int rankWhoPromote, int rankToPromote) {
  return rankWhoPromote < rankToPromote - 1;
}
inline bool CanMakeDemoteMembers(int rankWhoPromote, int rankToPromote) {
  return rankWhoPromote < rankToPromote;
}
/// In the player's language.
std::string GetLocalizedMemberRank(int rank);

// ---- notices to the player

/// For what can't be explained.
void ThrowGenericErrorMessage();
/// Why the backend has refused something, in the player's language: its errors name a text. Others are for
/// engineers, and the player reads the common one.
std::string DescribeRefusal(const std::string& error);
/// How an invitation went.
void ThrowInviteNotificationMessage(const Error& e);
/// What greets a new member: the alliance's own words for the local player, a common text for others.
std::string AllianceWelcomeTextForMessage(const Quarrow::Social::BaseChatMessage& message);

// ---- the times are Unix seconds

bool HasExpiredRequest(std::int64_t timeStampCandidate);
bool HasExpiredGift(std::int64_t timeStampGift);

// ---- replies and notifications. What is missing reads as empty or 0.

struct ChangedMember {
  std::string UserId;
  int NewRank = 0;
};
ChangedMember ParseChangeMember(const AttrDic& dic);
/// Of an alliance that was founded.
std::string ParseAllianceId(const AttrDic& dic);
/// Of the player's own alliance; "0" for none.
std::string ParseAllianceLongId(const AttrDic& dic);
std::string ParseKickMember(const AttrDic& dic);

/// What an edit has changed. Texts that stay are empty, and numbers are `KTAlliance::kInvalidParameter`.
struct AllianceEdit {
  std::string Description;
  std::string Message;
  std::string Location;
  std::string CountryCode;
  int TypeAlliance = -1;
  int RequiredTrophies = -1;
  int Avatar = -1;
};
AllianceEdit ParseEditAlliance(const AttrDic& dic);

// ---- the alliance's chest

/// Seconds until it is handed out; 0 while nothing is known of it.
std::int64_t GetFinalChestTime();
std::string GetFinalChestTimeString();
std::string GetFinalCompactChestTimeFormatted();
/// The flags that the alliance has put into it today.
int GetTotalChestContributionsForAlliance();
/// The members by what they have put into it.
std::vector<BuildMap::UI::Alliance::Presenters::MemberItem> GetAllianceChestMembers();

// ---- the tournament

using TournamentCallback = Callback<void(const TournamentPtr&)>;

/// The last one that was loaded, or null while another is asked for.
const TournamentPtr& GetAllianceTournamentData();
/// Calls back at once with one that is younger than half a minute, unless `forceRequest`. Of several who
/// wait, only the last hears the answer, or that it `failed`. Outside an alliance nothing happens.
void RequestAlliancesTournament(TournamentCallback callback, bool forceRequest, Callback<void()> failed = {});

/// Has the backend end the season. Nothing happens for an empty id.
void RequestForceEndSeasonCommand(const std::string& seasonId,
                                  Quarrow::ServerSync::CommandCallback forceSeasonEnd);

}  // namespace KT::Utils::AllianceUtils

namespace KT {
namespace AllianceUtils = Utils::AllianceUtils;
}
