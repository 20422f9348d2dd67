/*
 * Chat notifications, which arrive as a type and a dictionary, become entries of a chat room here,
 * and an entry becomes the dictionary that is published. ParseMessage picks a parser by type; the
 * parser reads its fields, makes the entry through Create or one of its variants, and then adds
 * the timestamp and further data. Create gives null for a filtered type, so the callers that go on
 * to fill an entry test it first. SerializeMessage writes the keys that ParseText demands, so the
 * two must change together.
 */
#include "framework/social/chat/FactoryChatMessages.h"

#include <algorithm>
#include <initializer_list>

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/Log.h"
#include "framework/realtime/connection/NotificationType.h"
#include "framework/services/locale/Localization.h"
#include "framework/social/members/Ranks.h"

namespace Quarrow::Social {

using namespace Connection::NotificationType;

namespace {

/// Whether all keys are there, and none is null.
bool Validate(const AttrDic& dic, std::initializer_list<const char*> requiredValues) {
  return std::ranges::all_of(requiredValues, [&](const char* key) { return dic.Has(key); });
}

void LogMissingFields([[maybe_unused]] const std::string& kind) {
  LOG_E("SocialFramework",
        "Received chat message of " + kind + " type does not contain all the mandatory fields");
}

}  // namespace

// ---- entries ----

const Locale::Localization& IFactoryChatMessages::GetLocalization() const {
  // Without a localization of its own the factory falls back on the default one, so texts can be
  // made before SetLocalization is called.
  return _localization ? *_localization : Locale::Localization::GetDefault();
}

// The other Create methods and the parsers of the known types end up here, so this one test of the
// filter holds for them all. The caller has built the text beforehand, even when it is then
// dropped.
IFactoryChatMessages::Entry IFactoryChatMessages::Create(int type, std::string text) const {
  if (FilteredMessageTypes.contains(type)) return nullptr;
  Entry message = CreateEntry();
  message->Type = type;
  message->Text = std::move(text);
  return message;
}

IFactoryChatMessages::Entry IFactoryChatMessages::CreateLocalized(int type, const std::string& tid) const {
  return Create(type, GetLocalization().Get(tid));
}

// Null from Create is passed on, so callers have to test the result here too.
IFactoryChatMessages::Entry IFactoryChatMessages::CreateWarning(int type, std::string text) const {
  Entry message = Create(type, std::move(text));
  if (message) message->IsWarning = true;
  return message;
}

IFactoryChatMessages::Entry IFactoryChatMessages::CreateLocalizedWarning(int type,
                                                                         const std::string& tid) const {
  return CreateWarning(type, GetLocalization().Get(tid));
}

// ---- what comes in ----

std::vector<IFactoryChatMessages::Entry> IFactoryChatMessages::ParseMessage(int type,
                                                                            const AttrDic& dic) const {
  Entry message;
  switch (type) {
    case TextMessage:
      message = ParseText(dic);
      break;
    case NotificationAllianceJoinRequest:
      message = ParseJoinRequest(dic);
      break;
    // The third key, user_id, must be present but stays out of the text, which uses two values. It
    // goes into RequestJoinData, which ParseJoinRequest fills from the same key.
    case BroadcastAllianceMemberAccept:
      message = ParseAnnouncement(type, dic, {"user_name", "accepted_user_name", "user_id"},
                                  "player accepted message", "socialFramework.ChatAcceptedPlayer");
      if (message) message->RequestJoinData = {dic.Get<std::string>("user_id")};
      break;
    case BroadcastAllianceJoin:
      message =
          ParseAnnouncement(type, dic, {"user_name"}, "player joined", "socialFramework.ChatPlayerJoined");
      break;
    case BroadcastAllianceMemberKickoff:
      message = ParseAnnouncement(type, dic, {"kicked_user_name", "admin_user_name"}, "player kicked",
                                  "socialFramework.ChatPlayerKicked");
      break;
    case BroadcastAllianceMemberLeave:
      message = ParseAnnouncement(type, dic, {"user_name"}, "player left", "socialFramework.ChatPlayerLeft");
      break;
    case BroadcastAllianceMemberPromote:
      message = ParsePromotion(dic);
      break;
    // These types are known but give no entry. Listing them keeps them away from the default
    // branch; a type taken out of the list would reach the game's parser instead.
    case NotificationAllianceMemberAccept:
    case NotificationAllianceMemberKickoff:
    case NotificationAllianceMemberPromote:
    case BroadcastAllianceEdit:
    case NotificationAlliancePlayerAutoPromote:
    case NotificationAlliancePlayerAutoDemote:
    case NotificationUserChatBan:
    case BroadcastAllianceOnlineMember:
      break;
    // What the game's parser makes is returned as it is, without a test of FilteredMessageTypes
    // here.
    default:
      return ParseUnknown(dic);
  }
  return message ? std::vector{message} : std::vector<Entry>();
}

IFactoryChatMessages::Entry IFactoryChatMessages::ParseText(const AttrDic& dic) const {
  // The fields of a text lie in this nested dictionary, and the game's hook gets the nested one as
  // well.
  const auto info = dic.Get("message_info")->AsDic();
  // All nine keys are needed, so a sender without an alliance must still bring the ally_ keys, or
  // the whole text is dropped.
  if (!Validate(*info,
                {"uid", "uname", "ts", "msg", "lvl", "ally_name", "ally_id", "ally_avatar", "ally_role"})) {
    LogMissingFields("text");
    return nullptr;
  }
  Entry message = Create(TextMessage, info->Get<std::string>("msg"));
  if (!message) return nullptr;
  message->Timestamp = info->Get<std::int64_t>("ts");
  MessageData& sender = message->MessageData.emplace();
  sender.PlayerId = info->Get<std::string>("uid");
  sender.PlayerName = info->Get<std::string>("uname");
  sender.PlayerLevel = info->Get<int>("lvl");
  sender.AllianceName = info->Get<std::string>("ally_name");
  sender.AllianceId = info->Get<std::string>("ally_id");
  sender.AllianceAvatarId = info->Get<int>("ally_avatar");
  sender.RankInAlliance = info->Get<int>("ally_role");
  // The hook runs last, so the game finds the framework's fields filled in and can still change
  // them.
  ParseExtra(*message, *info);
  return message;
}

IFactoryChatMessages::Entry IFactoryChatMessages::ParseJoinRequest(const AttrDic& dic) const {
  Entry message = CreateLocalizedWarning(NotificationAllianceJoinRequest, "socialFramework.ChatJoinRequest");
  if (!message) return nullptr;
  message->RequestJoinData = {dic.Get<std::string>("user_id")};
  message->Timestamp = dic.Get<std::int64_t>("ts");
  ParseExtra(*message, dic);
  return message;
}

IFactoryChatMessages::Entry IFactoryChatMessages::ParseAnnouncement(int type, const AttrDic& dic,
                                                                    std::initializer_list<const char*> keys,
                                                                    const char* kind, const char* tid) const {
  if (!Validate(dic, keys)) {
    LogMissingFields(kind);
    return nullptr;
  }
  std::vector<std::string> values;
  for (const char* key : keys) values.push_back(dic.Get<std::string>(key));
  // The text takes two values, so the list is brought to that length. One key, as when a player
  // joins, leaves the second value an empty string; three, as when a player is accepted, lose the
  // third. Without this, values[1] would be out of range for a single key.
  values.resize(2);
  Entry message = CreateWarning(type, GetLocalization().GetWithParams(tid, values[0], values[1]));
  if (message) message->Timestamp = dic.Get<std::int64_t>("ts");
  return message;
}

IFactoryChatMessages::Entry IFactoryChatMessages::ParsePromotion(const AttrDic& dic) const {
  // Read before the check, but used only once the check below has passed.
  const MemberPromotionData promotion{dic.Get<std::string>("user_name"), dic.Get<int>("old_role"),
                                      dic.Get<int>("new_role")};
  // A rank manager must have been set before a promotion arrives; the other types do without one.
  const IRankManager& ranks = *Engine::Require(_rankManager);
  // The order counts: ranks are looked up only when the keys are known to be there. A role that
  // the rank manager doesn't know is logged just like a missing field.
  if (!Validate(dic, {"user_name", "old_role", "new_role"}) || !ranks.Exists(promotion.OldRank) ||
      !ranks.Exists(promotion.NewRank)) {
    LogMissingFields("member promoted");
    return nullptr;
  }
  // An empty id means that there is no message for this change of rank, so the notification is
  // dropped without a log entry.
  const std::string tid = ranks.GetRankChangeMessageTid(promotion.OldRank, promotion.NewRank);
  if (tid.empty()) return nullptr;
  const Locale::Localization& texts = GetLocalization();
  // The names of ranks are texts too, so each is localized first and then put into the message, in
  // the order player, old rank, new rank.
  Entry message = CreateWarning(
      BroadcastAllianceMemberPromote,
      texts.GetWithParams(tid, promotion.PlayerName, texts.Get(ranks.GetRankNameTid(promotion.OldRank)),
                          texts.Get(ranks.GetRankNameTid(promotion.NewRank))));
  if (!message) return nullptr;
  message->Timestamp = dic.Get<std::int64_t>("ts");
  // The roles are kept as numbers, since the text holds only their localized names.
  message->MemberPromotionData = promotion;
  return message;
}

// ---- what goes out ----

std::shared_ptr<AttrDic> IFactoryChatMessages::SerializeMessage(const BaseChatMessage& message) const {
  auto info = Attributes::MakeDic();
  // The game's values go in first and the framework's follow, so a game should not use a key from
  // the list below for its own data.
  SerializeExtra(message, *info);
  // An entry without a sender, such as an announcement, is written with the values of a default
  // MessageData.
  const MessageData sender = message.MessageData.value_or(MessageData());
  Attributes::SetAll(*info, {{"id", message.Uuid},
                             {"uid", sender.PlayerId},
                             {"uname", sender.PlayerName},
                             {"ts", message.Timestamp},
                             {"msg", message.Text},
                             {"lvl", sender.PlayerLevel},
                             {"ally_name", sender.AllianceName},
                             {"ally_id", sender.AllianceId},
                             {"ally_avatar", sender.AllianceAvatarId},
                             {"ally_role", sender.RankInAlliance}});
  return info;
}

}  // namespace Quarrow::Social
