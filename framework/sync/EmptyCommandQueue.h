#pragma once

#include "framework/sync/ICommandQueue.h"

namespace Quarrow::ServerSync {

/// Drops every command and never calls back, so no screen that waits for a reply can work with it.
class EmptyCommandQueue : public ICommandQueue, public Engine::Watched {
 public:
  int GetSendInterval() const override { return _sendInterval; }
  void SetSendInterval(int seconds) override { _sendInterval = seconds; }
  bool IsPingEnabled() const override { return _pingEnabled; }
  void SetPingEnabled(bool enabled) override { _pingEnabled = enabled; }
  const SyncDelegate& GetAutoSync() const { return _autoSync; }
  void SetAutoSync(SyncDelegate autoSync) override { _autoSync = std::move(autoSync); }
  void SetAutoSyncEnabled(bool) override {}
  bool IsSynced() const override { return true; }
  std::int64_t GetSyncTimestamp() const override { return 0; }

  void Start() override {}
  void Stop() override {}
  void Reset() override {}
  void Dispose() override {}

  void Add(const Command&, CommandCallback = {}) override {}
  int Remove(const Packet::FilterDelegate&) override { return 0; }
  using ICommandQueue::Flush;
  void Flush(Packet::FinishDelegate) override {}
  void Flush(Action) override {}
  void Send(Action = {}) override {}
  void KeepUnanswered() override {}
  void SendLeftovers(Base::ErrorDelegate then) override { then({}); }

 private:
  int _sendInterval = 0;
  bool _pingEnabled = false;
  SyncDelegate _autoSync;
};

}  // namespace Quarrow::ServerSync
