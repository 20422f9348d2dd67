#pragma once

/// What a notification or the event of a topic says under "type". A listener ignores the codes it doesn't
/// know.
namespace Quarrow::Connection::NotificationType {

// For one player.
inline constexpr int NotificationAllianceMemberAccept = 1;
inline constexpr int NotificationAllianceMemberKickoff = 2;
inline constexpr int NotificationAllianceMemberPromote = 3;
inline constexpr int NotificationAllianceJoinRequest = 4;
/// These two are acknowledged with "notification.received", whether they come live or pending.
inline constexpr int NotificationAlliancePlayerAutoPromote = 109;
inline constexpr int NotificationAlliancePlayerAutoDemote = 110;
inline constexpr int NotificationUserChatBan = 307;
inline constexpr int MatchmakingSuccessNotification = 502;
inline constexpr int MatchmakingTimeoutNotification = 503;

// For everybody in a chat room or an alliance.
inline constexpr int ChatWarning = 99;
inline constexpr int TextMessage = 100;
inline constexpr int BroadcastAllianceMemberAccept = 101;
inline constexpr int BroadcastAllianceJoin = 102;
inline constexpr int BroadcastAllianceMemberKickoff = 103;
inline constexpr int BroadcastAllianceMemberLeave = 104;
inline constexpr int BroadcastAllianceEdit = 105;
inline constexpr int BroadcastAllianceMemberPromote = 106;
inline constexpr int BroadcastAllianceMemberRankChange = 111;
inline constexpr int BroadcastAllianceOnlineMember = 308;

inline constexpr int MaxValue = 1000;

}  // namespace Quarrow::Connection::NotificationType
