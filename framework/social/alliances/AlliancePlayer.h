#pragma once

#include <cstdint>
#include <deque>

#include "framework/social/players/SocialPlayer.h"

/// What a player's alliances mean to that player: components of `SocialPlayer`.
namespace Quarrow::Social {

/// The alliance to which a player belongs.
struct AlliancePlayerBasic final : SocialPlayer::IComponent {
  std::string ToString() const override;
  bool IsInAlliance() const { return !Id.empty(); }
  void ClearInfo() { *this = {}; }

  /// Empty for a player without an alliance.
  std::string Id;
  std::string Name;
  int Avatar = 0;
  /// One of the `IRankManager`'s.
  int Rank = 0;
};

/// What only the local player knows of the own membership.
struct AlliancePlayerPrivate final : SocialPlayer::IComponent {
  std::string ToString() const override;
  /// Applications stay.
  void ClearInfo() { TotalMembers = 0, JoinTimestamp = 0; }

  /// Whether the player has applied to the alliance.
  bool HasRequest(const std::string& id) const;
  /// Keeps the newest ones: as many as `MaxRequests`, and one more.
  void AddRequest(std::string id);
  void ClearRequests() { Requests.clear(); }

  int TotalMembers = 0;
  /// In seconds since 1970.
  std::int64_t JoinTimestamp = 0;
  int MaxRequests = 20;
  /// Ids of alliances, the oldest first.
  std::deque<std::string> Requests;
};

struct AlliancePlayerBasicFactory final : SocialPlayerFactory::IFactory {
  std::shared_ptr<SocialPlayer::IComponent> CreateElement(const AttrDic& dic) const override;
};

struct AlliancePlayerPrivateFactory final : SocialPlayerFactory::IFactory {
  std::shared_ptr<SocialPlayer::IComponent> CreateElement(const AttrDic& dic) const override;
};

}  // namespace Quarrow::Social
