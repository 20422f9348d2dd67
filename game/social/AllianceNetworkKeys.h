#pragma once

/// What the game's own notifications of an alliance say under "type". The others are the framework's, in
/// `Quarrow::Connection::NotificationType`.
namespace KT::Utils::AllianceUtils::AllianceNetworkKeys {

inline constexpr int NotificationTypeRejectUser = 107;
/// The alliance's chest has come, and a gift has.
inline constexpr int NotificationTypeChest = 402;
inline constexpr int NotificationTypeGift = 403;
inline constexpr int NotificationTypeRequestedCard = 404;
inline constexpr int NotificationTypePerformedCard = 405;
inline constexpr int NotificationTypeRequestedMana = 406;
inline constexpr int NotificationTypePerformedMana = 407;
inline constexpr int NotificationTypeWelcomeMessage = 420;
inline constexpr int NotificationTypeFlagsWon = 421;
inline constexpr int NotificationTypeSeasonEnd = 500;

/// No type but an error's code: the candidate is in another alliance by now.
inline constexpr int NotificationErrorAcceptingRequest = 1005;

}  // namespace KT::Utils::AllianceUtils::AllianceNetworkKeys

namespace KT {
namespace AllianceNetworkKeys = Utils::AllianceUtils::AllianceNetworkKeys;
}
