#pragma once

#include <memory>

/// The classes of the player's alliance, by name only, and the short names under which the game uses them.

namespace Quarrow::Social {
class AlliancesManager;
class SocialManager;
template <class T>
class ChatRoom;
struct AlliancesSearchResult;
struct AlliancePlayerBasic;
enum class AllianceAction : int;
}  // namespace Quarrow::Social

namespace KT::Social::Alliances {
class DonationsController;
class KTAlliance;
class RequestDonation;
struct KTAllianceBasicData;
struct KTAllianceChatMessage;
struct KTAllianceMemberBasicData;
struct KTAlliancesSearch;
struct MemberProfile;
}  // namespace KT::Social::Alliances

namespace KT::BuildMap::UI::ServerMessaging {
class AllianceMessage;
class AlliancesMessageCenter;
}  // namespace KT::BuildMap::UI::ServerMessaging

namespace KT::Model::Game::AllianceTournamentData {
struct AllianceTournamentData;
}

namespace KT {

using Quarrow::Social::AllianceAction;

using BuildMap::UI::ServerMessaging::AllianceMessage;
using BuildMap::UI::ServerMessaging::AlliancesMessageCenter;
using Social::Alliances::DonationsController;
using Social::Alliances::KTAlliance;
using Social::Alliances::KTAllianceBasicData;
using Social::Alliances::KTAllianceChatMessage;
using Social::Alliances::KTAllianceMemberBasicData;
using Social::Alliances::KTAlliancesSearch;
using Social::Alliances::MemberProfile;
using Social::Alliances::RequestDonation;

// These are changed in place and replaced at each load, while rows still show the old ones.
using AlliancePtr = std::shared_ptr<KTAlliance>;
using GiftPtr = std::shared_ptr<AllianceMessage>;
using TournamentPtr = std::shared_ptr<const Model::Game::AllianceTournamentData::AllianceTournamentData>;

}  // namespace KT
