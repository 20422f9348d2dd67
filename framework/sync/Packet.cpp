#include "framework/sync/Packet.h"

#include <algorithm>

#include "framework/attributes/AttrList.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/TimeUtils.h"

namespace Quarrow::ServerSync {

using Attributes::AttrList;
using Attributes::MakeDic;

Packet::Packet() : _timestamp(Utils::TimeUtils::GetTimestamp()) {}

bool Packet::Add(const Command& cmd, CommandCallback callback) {
  PackedCommand added{cmd, {}};
  if (callback) added.Finished.push_back(std::move(callback));
  if (cmd.IsUnique()) {
    const auto isReplaced = [&](const PackedCommand& other) {
      return other.Command.GetName() == cmd.GetName();
    };
    // Nothing is taken out before it is certain that the new command takes over.
    for (auto other = _commands.rbegin(); other != _commands.rend(); ++other) {
      if (!isReplaced(*other)) continue;
      if (other->Command.GetTimestamp() > cmd.GetTimestamp()) return false;
      added.Finished.insert(added.Finished.end(), other->Finished.begin(), other->Finished.end());
    }
    std::erase_if(_commands, isReplaced);
  }
  _commands.push_back(std::move(added));
  return true;
}

void Packet::Append(const Packet& later) {
  for (const PackedCommand& item : later) _commands.push_back({item.Command, {}});
}

bool Packet::Remove(const PackedCommand& pcmd) {
  const PackedCommand* found = GetCommand(pcmd.Command.GetId());
  if (found) _commands.erase(_commands.begin() + (found - _commands.data()));
  return found != nullptr;
}

int Packet::Remove(const FilterDelegate& filter) {
  const int before = GetCount();
  for (int index = before - 1; index >= 0; index--) {
    if (filter(Engine::At(_commands, index))) _commands.erase(_commands.begin() + index);
  }
  return before - GetCount();
}

const PackedCommand* Packet::GetCommand(std::string_view id) const {
  const auto found =
      std::ranges::find_if(_commands, [id](const PackedCommand& item) { return item.Command.GetId() == id; });
  return found == _commands.end() ? nullptr : &*found;
}

bool Packet::IsAtomic() const {
  return std::ranges::all_of(_commands, [](const PackedCommand& item) { return item.Command.IsAtomic(); });
}

std::shared_ptr<AttrDic> Packet::ToRequestAttr() const {
  const auto commands = Engine::Make<AttrList>();
  for (const PackedCommand& item : _commands) commands->Add(item.Command.ToRequestAttr());
  auto data = MakeDic();
  if (!_commands.empty()) data->Set(CommandsKey, commands);
  SetAll(*data, {{IdKey, _id}, {TimestampKey, _timestamp}});
  return data;
}

std::shared_ptr<AttrDic> Packet::ToAttr() const {
  const auto commands = Engine::Make<AttrList>();
  for (const PackedCommand& item : _commands) commands->Add(item.Command.ToAttr());
  return MakeDic({{CommandsKey, commands}, {IdKey, _id}, {TimestampKey, _timestamp}});
}

void Packet::FromAttr(const Attr& data) {
  const auto stored = data.AssertDic();
  _id = stored->Get<int>(IdKey);
  _timestamp = stored->Get<std::int64_t>(TimestampKey);
  for (const auto& command : Engine::Require(stored->Get(CommandsKey))->AsList()->GetElements()) {
    Add(Command(*Engine::Require(command)));
  }
}

}  // namespace Quarrow::ServerSync
