#pragma once

#include <cstdint>
#include <optional>
#include <string>

/// The entries of chat rooms and what they may carry.
namespace Quarrow::Social {

/// Who wrote an entry.
struct MessageData {
  bool HasAlliance() const { return !AllianceId.empty(); }

  std::string PlayerId;
  std::string PlayerName;
  std::string AllianceName;
  std::string AllianceId;
  int RankInAlliance = 0;
  int PlayerLevel = 0;
  int AllianceAvatarId = 0;
};

struct MemberPromotionData {
  std::string PlayerName;
  int OldRank = 0;
  int NewRank = 0;
};

struct RequestJoinData {
  /// Who asked to join, or was accepted.
  std::string PlayerId;
};

/// An entry of a chat room. Games derive their own from it.
struct BaseChatMessage {
  virtual ~BaseChatMessage() = default;

  /// Of an entry that the local player sent; otherwise empty.
  std::string Uuid;
  /// One of `Connection::NotificationType`. An entry that the local player wrote has 0 here.
  int Type = 0;
  /// It comes from the system, not from a player.
  bool IsWarning = false;
  bool IsSending = false;
  /// The backend didn't take it, so nobody else reads it.
  bool IsRefused = false;
  /// A player's own words stand here as they were written: show them with tags off.
  std::string Text;
  /// In seconds since 1970.
  std::int64_t Timestamp = 0;
  std::optional<Social::MessageData> MessageData;
  std::optional<Social::MemberPromotionData> MemberPromotionData;
  std::optional<Social::RequestJoinData> RequestJoinData;
};

}  // namespace Quarrow::Social
