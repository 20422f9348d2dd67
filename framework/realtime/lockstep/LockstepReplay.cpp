/*
 * Keeps the turns with commands that a client applies in a map sorted by turn number, along with
 * the config and game params they were played with. OnTurnApplied fills it during a recording;
 * Deserialize, AddTurn and AddCommand fill it directly. Replay hands it all back to the client,
 * with the gaps between kept turns put back in as empty turns.
 */
#include "framework/realtime/lockstep/LockstepReplay.h"

namespace Quarrow::Lockstep {

int LockstepReplay::GetCommandCount() const {
  int count = 0;
  for (const auto& [num, turn] : _turns) count += turn.GetCommandCount();
  return count;
}

void LockstepReplay::Record() {
  Clear();
  // Drops an earlier subscription first, so that calling this twice leaves just one.
  Dispose();
  _client->TurnApplied.Add({this, &LockstepReplay::OnTurnApplied});
}

void LockstepReplay::Dispose() {
  if (_client) _client->TurnApplied.Remove({this, &LockstepReplay::OnTurnApplied});
}

void LockstepReplay::OnTurnApplied(const ClientTurnData& turn, int) {
  // Taken ahead of the command check, so that a match of nothing but empty turns still has the
  // config and game params without which Serialize writes nothing.
  if (!_config) _config = _client->GetConfig();
  if (!_gameParams) _gameParams = _client->GetGameParams();
  if (turn.GetCommandCount() > 0) AddTurn(_client->GetCurrentTurnNumber(), turn);
}

void LockstepReplay::Replay() {
  if (!_config) _config.emplace();
  if (!_gameParams) _gameParams.emplace();
  _client->SetConfig(*_config);
  _client->SetGameParams(*_gameParams);
  for (const ClientTurnData* turn : GetTurnsEnumerator()) _client->AddConfirmedTurn(*turn);
}

void LockstepReplay::Clear() {
  Reset();
  _gameParams.reset();
}

void LockstepReplay::Reset() {
  _turns.clear();
  _config.reset();
}

void LockstepReplay::AddTurn(int num, ClientTurnData turn) {
  if (num < 0 || num >= kMaxTurns) throw Engine::ArgumentError("No battle has a turn " + std::to_string(num));
  _turns.insert_or_assign(num, std::move(turn));
}

void LockstepReplay::AddCommand(int turnNum, std::shared_ptr<const ClientCommandData> data) {
  // AddTurn checks the range; the index operator alone would create an entry under an invalid
  // number.
  if (!_turns.contains(turnNum)) AddTurn(turnNum, {});
  _turns[turnNum].AddCommand(std::move(data));
}

std::vector<const ClientTurnData*> LockstepReplay::GetTurnsEnumerator() const {
  std::vector<const ClientTurnData*> turns;
  for (const auto& [num, turn] : _turns) {
    // Keys rise, so this only pads: kept turns 0 and 3 give turn 0, two empty ones and turn 3.
    turns.resize(static_cast<std::size_t>(num), &ClientTurnData::Empty);
    turns.push_back(&turn);
  }
  return turns;
}

void LockstepReplay::Deserialize(IO::IReader& reader) {
  _config = IO::Read<LockstepConfig>(reader);
  _gameParams = IO::Read<LockstepGameParams>(reader);
  for (std::int32_t count = reader.ReadInt32(); count > 0; --count) {
    const std::int32_t num = reader.ReadInt32();
    ClientTurnData turn;
    turn.Deserialize(_commandFactory, reader);
    AddTurn(num, std::move(turn));
  }
}

void LockstepReplay::Serialize(IO::IWriter& writer) const {
  if (!_config || !_gameParams) return;
  _config->Serialize(writer);
  _gameParams->Serialize(writer);
  IO::WriteArray(writer, _turns, [this](const auto& entry, IO::IWriter& to) {
    to.Write(std::int32_t{entry.first});
    entry.second.Serialize(_commandFactory, to);
  });
}

}  // namespace Quarrow::Lockstep
