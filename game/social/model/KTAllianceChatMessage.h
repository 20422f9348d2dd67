#pragma once

#include "framework/social/chat/ChatMessage.h"

namespace KT::Social::Alliances {

/// Actions on an entry; the game offers none.
struct CustomNotificationMessage {
  std::string UserAction;
  std::string UserCanMakeAction;
};

/// The alliance's chest, or a gift.
struct CustomNotificationGiftMessage {
  bool IsChestNotification = false;
  /// The gift's id in the inbox.
  std::string IdNotificationMessage;
  std::string GiftType;
  std::string IconName;
};

/// A request for a card or mana, or a donation.
struct CustomNotificationDonation {
  /// The card that is asked for; 0 for mana, and of a donation.
  int CardId = 0;
  // Of a donation.
  std::string RequesterUserId;
  std::string RequestId;
  /// See `CreditedDonation`.
  int Number = 0;
};

/// An entry of the game's chat rooms.
struct KTAllianceChatMessage final : Quarrow::Social::BaseChatMessage {
  /// When the player asked to join, in Unix seconds.
  std::int64_t RequestedAtTimeStamp = 0;
  std::optional<Alliances::CustomNotificationMessage> CustomNotificationMessage;
  std::optional<Alliances::CustomNotificationGiftMessage> CustomNotificationGiftMessage;
  std::optional<Alliances::CustomNotificationDonation> CustomNotificationDonation;
};

}  // namespace KT::Social::Alliances
