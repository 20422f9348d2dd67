/*
 * Reports a stored match to the delegates instead of searching for one, and keeps the stored copy
 * up to date. Start loads from the storage first; with another client behind it, that client
 * searches only if nothing was loaded. What the other client finds comes back through OnMatched,
 * is saved and then passed on.
 */
#include "framework/realtime/matchmaking/StoredMatchmaking.h"

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/storage/AttrStorages.h"

namespace Quarrow::Matchmaking {
namespace {

// The match is reset first, so a caller that gets false never sees fields from an earlier use.
bool Read(const std::shared_ptr<Attributes::Attr>& stored, Match& match) {
  match = {};
  if (Attributes::Attr::IsNullOrEmpty(stored)) return false;
  match.ParseAttrDic(*stored->AsDic());
  return true;
}

}  // namespace

bool AttrMatchStorage::IsStored() const {
  return _storage.Has(_storageKey);
}

bool AttrMatchStorage::Load(Match& match) const {
  return Read(IsStored() ? _storage.Load(_storageKey) : nullptr, match);
}

void AttrMatchStorage::Save(const Match& match) {
  _storage.Save(_storageKey, *match.ToAttrDic());
}

void AttrMatchStorage::Clear() {
  _storage.Remove(_storageKey);
}

bool LogicGenericDataMatchStorage::Load(Match& match) const {
  return Read(_matchData, match);
}

bool AttrMatchmakingClient::ReportStoredMatch() {
  Match match;
  if (!_storage->Load(match)) return false;
  _delegates.Call(&Delegate::OnMatched, match);
  return true;
}

// Saves before the delegates hear of it. A delegate may clear the match while it is called, and
// saving afterwards would bring the cleared match back.
void AttrMatchmakingClient::OnMatched(const Match& match) {
  _storage->Save(match);
  _delegates.Call(&Delegate::OnMatched, match);
}

StoredMatchmakingClient::StoredMatchmakingClient(IMatchmakingClient& client,
                                                 std::unique_ptr<IMatchStorage> storage)
    : AttrMatchmakingClient(std::move(storage)), _client(client) {
  client.AddDelegate(this);
}

void StoredMatchmakingClient::Start() {
  if (!ReportStoredMatch()) _client.Start();
}

// Both have to forget the match: if the stored copy stayed, the next Start would report it again.
void StoredMatchmakingClient::Clear() {
  _client.Clear();
  AttrMatchmakingClient::Clear();
}

}  // namespace Quarrow::Matchmaking
