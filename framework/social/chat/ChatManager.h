#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "framework/core/IDisposable.h"

namespace Quarrow::Attributes {
class AttrDic;
class AttrList;
}  // namespace Quarrow::Attributes
namespace Quarrow::Connection {
class ConnectionManager;
}

namespace Quarrow::Social {

using Attributes::AttrDic;

class IChatRoom;
class SocialManager;
struct BaseChatMessage;

/// A complaint of the local player about a chat entry.
struct ChatReport {
  static ChatReport Parse(const AttrDic& dic);
  std::shared_ptr<AttrDic> Serialize() const;
  std::string ToString() const;

  std::string ReportedUid;
  /// In seconds since 1970.
  std::int64_t Ts = 0;
  std::string MessageId;
  std::string MessageText;
  /// May be null.
  std::shared_ptr<AttrDic> ExtraData;
};

/// Connects the chat rooms to the realtime connection. A room hears its topic from the moment when the
/// backend names the topic, at the beginning of a session or when the player joins an alliance, until the
/// session ends.
class ChatManager final : public virtual IDisposable, public Engine::Watched {
 public:
  static constexpr char AllianceRoomType[] = "alliance";
  static constexpr std::int64_t DefaultReportCooldown = 86400;

  /// Both outlive the manager, or its `Dispose`.
  ChatManager(Connection::ConnectionManager& connection, SocialManager& socialManager);
  void Dispose() override;

  /// The player may not write until then.
  Engine::Event<std::int64_t> OnChatBanReceived;
  /// In seconds since 1970; 0 without a ban. Whoever lets the player write asks for it.
  std::int64_t GetChatBanEndTimestamp() const { return _chatBanEndTimestamp; }

  /// Rooms are their owners'. Throws where there is a room for its type already.
  void Register(IChatRoom& room);
  void Register(const std::vector<IChatRoom*>& rooms);
  void Unregister(const std::string& type);
  /// Forgets the reports as well.
  void UnregisterAll();
  std::vector<IChatRoom*> GetRooms() const;
  /// Null when none is registered.
  IChatRoom* GetAllianceRoom() const { return GetRoom(AllianceRoomType); }
  bool IsAllianceChat(const IChatRoom& room) const { return GetAllianceRoom() == &room; }

  bool IsSubscribedToChat(const IChatRoom& room) const;
  /// The room hears nothing more, and the backend isn't told.
  void DeleteSubscription(const IChatRoom& room);

  void ReportChatMessage(const BaseChatMessage& message, std::shared_ptr<AttrDic> extraData);
  /// Not again before the cooldown is over.
  bool CanReportUser(const std::string& userId) const;
  const std::vector<ChatReport>& GetReports() const { return _reports; }
  std::int64_t GetReportUserCooldown() const { return _reportUserCooldown; }
  void SetReportUserCooldown(std::int64_t seconds) { _reportUserCooldown = seconds; }

  /// Takes the "services" of a welcome, or of the reply to a join.
  void ProcessChatServices(const AttrDic& servicesDic);

  Connection::ConnectionManager& GetConnection() const { return _connection; }
  SocialManager& GetSocialManager() const { return _socialManager; }

 private:
  struct Registered {
    Engine::Ref<IChatRoom> Room;
    /// The id by which the backend knows the subscription.
    std::optional<std::int64_t> Subscription;
  };

  IChatRoom* GetRoom(const std::string& type) const;
  void OnProcessServices(const std::shared_ptr<AttrDic>& services) { ProcessChatServices(*services); }
  void OnNotificationReceived(int type, const std::string& topic, const std::shared_ptr<AttrDic>& dic);
  void OnConnectionClosed();
  void ProcessChatTopic(const AttrDic& dic);
  void DropSubscription(Registered& registered);

  Connection::ConnectionManager& _connection;
  SocialManager& _socialManager;
  std::map<std::string, Registered> _rooms;
  std::vector<ChatReport> _reports;
  std::int64_t _reportUserCooldown = DefaultReportCooldown;
  std::int64_t _chatBanEndTimestamp = 0;
};

}  // namespace Quarrow::Social
