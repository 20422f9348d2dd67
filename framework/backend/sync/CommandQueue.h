#pragma once

#include <optional>

#include "engine/core/Ref.h"
#include "framework/backend/sync/Farewell.h"
#include "framework/core/DateTime.h"
#include "framework/core/scheduling/IUpdateScheduler.h"
#include "framework/sync/ICommandQueue.h"
#include "framework/tracking/IEventTracker.h"

namespace Quarrow::Attributes {
class IAttrStorage;
}
namespace Quarrow::AppEvents {
class IAppEvents;
}
namespace Quarrow::Login {
class ILoginData;
}
namespace Quarrow::Network {
class HttpRequest;
class HttpResponse;
class IHttpClient;
class IHttpConnection;
}  // namespace Quarrow::Network

namespace Quarrow::ServerSync {

class CommandReceiver;

/// Times are in seconds.
struct CommandQueueSettings {
  /// Every reply counts as a success, unread.
  bool IgnoreResponses = false;
  int SendInterval = 20;
  /// How long the backend may stay out of reach before that is an error; 0 for ever.
  int MaxOutOfSyncInterval = 0;
  float Timeout = 60;
  /// The time-out grows by this factor with each failure that may pass.
  float BackoffMultiplier = 1.1f;
  bool PingEnabled = true;
};
BOOST_DESCRIBE_STRUCT(CommandQueueSettings, (),
                      (IgnoreResponses, SendInterval, MaxOutOfSyncInterval, Timeout, BackoffMultiplier,
                       PingEnabled))

/// Sends the packets over HTTP, one request at a time.
///
/// A packet is first the *current* one, which gathers commands. It is then the *sending* one until a request
/// has brought it to the backend, and a *sent* one until each of its commands has been answered. Whatever the
/// backend can't have answered counts as no answer, and the packet goes again. What a callback or a listener
/// throws on the way is logged, and the queue goes on.
class CommandQueue final : public ICommandQueue, public Utils::IUpdateable, public Engine::Watched {
 public:
  static constexpr const char* Uri = "packet";
  static constexpr int StartPacketId = 1;
  static constexpr int FutureTimeStatusCode = 472;
  static constexpr int SessionLostErrorStatusCode = 482;

  /// Without a scheduler it sends on demand only.
  CommandQueue(Utils::IUpdateScheduler* scheduler, Network::IHttpClient& httpClient,
               const CommandQueueSettings& settings = {});

  /// Every reply, before it is read.
  Engine::Event<const Network::HttpResponse&> ResponseReceive;
  // Older names of the interface's events.
  decltype(GeneralError)& ErrorEvent = GeneralError;
  decltype(CommandError)& CommandErrorEvent = CommandError;
  decltype(SyncChange)& ConnectionEvent = SyncChange;

  /// Needed before `Start`.
  void SetLoginData(Login::ILoginData* loginData);
  /// The queue starts when the game has loaded, and sends what waits before a pause and before a restart.
  void SetAppEvents(AppEvents::IAppEvents* appEvents);
  void SetCommandReceiver(CommandReceiver* receiver);
  /// Where it keeps what must outlast the program. Without one, nothing does.
  void SetStorage(Attributes::IAttrStorage* storage) { _farewell.SetStorage(storage); }
  /// Hears of the queue's own failures.
  void SetTrackEvent(ServerEvents::TrackEventDelegate trackEvent) { _trackEvent = std::move(trackEvent); }

  int GetSendInterval() const override { return _settings.SendInterval; }
  void SetSendInterval(int seconds) override { _settings.SendInterval = seconds; }
  bool IsPingEnabled() const override { return _settings.PingEnabled; }
  void SetPingEnabled(bool enabled) override { _settings.PingEnabled = enabled; }
  void SetAutoSync(SyncDelegate autoSync) override { _autoSync = std::move(autoSync); }
  void SetAutoSyncEnabled(bool enabled) override { _autoSyncEnabled = enabled; }
  bool IsSynced() const override { return _synced; }
  std::int64_t GetSyncTimestamp() const override { return _syncTimestamp; }
  Utils::DateTime GetSyncTime() const;

  void Start() override;
  void Stop() override;
  void Reset() override;
  void Dispose() override;

  void Add(const Command& cmd, CommandCallback callback = {}) override;
  int Remove(const Packet::FilterDelegate& filter) override;
  using ICommandQueue::Flush;
  void Flush(Packet::FinishDelegate callback) override;
  void Flush(Action callback) override;
  void Send(Action finish = {}) override;
  void KeepUnanswered() override;
  void SendLeftovers(Base::ErrorDelegate then) override;
  /// The periodic send.
  void Update() override;

 private:
  struct Flight;
  using Actions = std::vector<Action>;

  // Sending.
  Packet& GetCurrentPacket();
  Command GiveKeptId(const Command& cmd);
  void AddAutoSync();
  void BeginSend(Actions finish);
  void SendNextPacket(Actions finish);
  void EndSend(const Actions& finish);
  void ChooseNextPacket();
  void Transmit(Action then);
  std::optional<Network::HttpRequest> MakeRequest(Packet& packet, const std::vector<std::string>& acks);
  Network::HttpRequest MakeRequest(std::string body) const;
  void SendFarewell();

  // Replies.
  void ProcessReply(const Network::HttpResponse& received, const std::shared_ptr<Packet>& packet);
  void CheckSync(bool synced);
  void ValidateReply(const std::shared_ptr<AttrDic>& reply);
  void ValidatePacket(const std::shared_ptr<AttrDic>& reply, std::shared_ptr<Packet> packet);
  void AnswerCommand(const PackedCommand& command, const std::shared_ptr<Attr>& response);
  void ReceivePush(const AttrDic& record);
  void DropSentAcks();

  // Failures.
  void ReportRefusal(const Network::HttpResponse& response);
  void ReportError(CommandQueueErrorType type, Error error, int httpCode = 0);
  void ReportException(const std::exception& exception);
  void ReportClockChange();

  // The app.
  void OnWillGoBackground();
  void OnWasOnBackground();
  void OnGameWillRestart();
  void OnTimeOffsetChanged(Utils::TimeSpan change);

  CommandQueueSettings _settings;
  Engine::Ref<Utils::IUpdateScheduler> _scheduler;
  Engine::Ref<Network::IHttpClient> _httpClient;
  Farewell _farewell;
  Engine::Ref<Login::ILoginData> _loginData;
  Engine::Ref<AppEvents::IAppEvents> _appEvents;
  Engine::Ref<CommandReceiver> _commandReceiver;
  ServerEvents::TrackEventDelegate _trackEvent;

  SyncDelegate _autoSync;
  bool _autoSyncEnabled = true;
  std::int32_t _lastAutoSyncDataHash = 0;

  std::shared_ptr<Packet> _currentPacket;
  bool _currentPacketFlushed = false;
  std::shared_ptr<Packet> _sendingPacket;
  std::vector<std::shared_ptr<Packet>> _sentPackets;
  int _nextPacketId = StartPacketId;
  /// The ids of answered and pushed commands, until a request that carried them has been answered.
  std::vector<std::string> _pendingAcks;
  std::vector<std::string> _sendingAcks;

  bool _running = false;
  bool _isSessionLost = false;
  bool _sending = false;
  /// One for each `Send` that waits for the present one; it may be empty.
  Actions _waitingSends;
  std::shared_ptr<Flight> _flight;
  /// What waits is kept on the device as well, until all of it has been answered.
  bool _isKept = false;
  float _currentTimeout;

  bool _synced = true;
  std::int64_t _syncTimestamp = 0;
  std::int64_t _lastSendTimestamp = 0;
  std::int64_t _goToBackgroundTimestamp = 0;
};

}  // namespace Quarrow::ServerSync
