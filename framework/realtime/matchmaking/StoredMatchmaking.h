#pragma once

#include "framework/realtime/matchmaking/MatchmakingClientBase.h"

namespace Quarrow::Attributes {
class IAttrStorage;
}

/// Matchmaking for a match that is known already, to which a player returns.
namespace Quarrow::Matchmaking {

class IMatchStorage {
 public:
  virtual ~IMatchStorage() = default;
  virtual bool IsStored() const = 0;
  /// Leaves an empty match where it gives false.
  virtual bool Load(Match& match) const = 0;
  virtual void Save(const Match& match) = 0;
  virtual void Clear() = 0;
};

class AttrMatchStorage final : public IMatchStorage {
 public:
  /// The storage stays the caller's.
  explicit AttrMatchStorage(Attributes::IAttrStorage& storage, const std::string& storageKey = {})
      : _storage(storage), _storageKey(storageKey.empty() ? "matchmaking" : storageKey) {}

  bool IsStored() const override;
  bool Load(Match& match) const override;
  void Save(const Match& match) override;
  void Clear() override;

 private:
  Attributes::IAttrStorage& _storage;
  std::string _storageKey;
};

/// The unfinished match that a login told of.
class LogicGenericDataMatchStorage final : public IMatchStorage {
 public:
  explicit LogicGenericDataMatchStorage(std::shared_ptr<Attributes::AttrDic> matchData)
      : _matchData(std::move(matchData)) {}

  bool IsStored() const override { return _matchData != nullptr; }
  bool Load(Match& match) const override;
  void Save(const Match&) override {}
  void Clear() override { _matchData = nullptr; }

 private:
  std::shared_ptr<Attributes::AttrDic> _matchData;
};

/// Finds the stored match at once, or nothing. As another client's delegate it stores what that one finds.
class AttrMatchmakingClient : public MatchmakingClientBase, public IMatchmakingClientDelegate {
 public:
  explicit AttrMatchmakingClient(std::unique_ptr<IMatchStorage> storage) : _storage(std::move(storage)) {}

  bool IsStored() const { return _storage->IsStored(); }
  void Start() override { ReportStoredMatch(); }
  void Stop() override {}
  void Clear() override { _storage->Clear(); }

  void OnWaiting(int waitTime) final { _delegates.Call(&Delegate::OnWaiting, waitTime); }
  void OnMatched(const Match& match) final;
  void OnStopped(bool) final {}
  void OnError(const Base::Error& error) final { _delegates.Call(&Delegate::OnError, error); }

 protected:
  /// Whether there was one.
  bool ReportStoredMatch();

 private:
  std::unique_ptr<IMatchStorage> _storage;
};

/// Lets another client search where no match is stored.
class StoredMatchmakingClient final : public AttrMatchmakingClient {
 public:
  /// The client stays the caller's.
  StoredMatchmakingClient(IMatchmakingClient& client, std::unique_ptr<IMatchStorage> storage);

  const std::string& GetRoom() const override { return _client.GetRoom(); }
  void SetRoom(std::string value) override { _client.SetRoom(std::move(value)); }
  void Start() override;
  void Stop() override { _client.Stop(); }
  void Clear() override;

 private:
  IMatchmakingClient& _client;
};

}  // namespace Quarrow::Matchmaking
