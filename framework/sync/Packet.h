#pragma once

#include <string_view>
#include <vector>

#include "framework/core/Error.h"
#include "framework/sync/Command.h"

namespace Quarrow::ServerSync {

using Base::Error;

/// Hears the backend's reply to a command, and its error, which is empty on success.
using CommandCallback = Engine::Callback<void(const std::shared_ptr<Attr>& response, const Error& error)>;

/// A command that waits in a packet.
struct PackedCommand {
  ServerSync::Command Command;
  /// Its own callback, then those of the unique commands that it has replaced.
  std::vector<CommandCallback> Finished;
};

/// The commands that travel in one request, in the order in which they were added.
class Packet {
 public:
  using FinishDelegate = Base::ErrorDelegate;
  using FilterDelegate = Engine::Callback<bool(const PackedCommand&)>;

  static constexpr int NoId = -1;
  static constexpr const char* CommandsKey = "commands";
  static constexpr const char* IdKey = "pid";
  static constexpr const char* TimestampKey = "ts";

  Packet();
  /// From what `ToAttr` wrote.
  explicit Packet(const Attr& data) { FromAttr(data); }

  /// Called when every command has been answered, or the whole packet has failed.
  std::vector<FinishDelegate> Finished;

  /// The queue numbers a packet when it first sends it.
  int GetId() const { return _id; }
  void SetId(int id) { _id = id; }
  bool HasId() const { return _id != NoId; }
  std::int64_t GetTimestamp() const { return _timestamp; }

  /// Refuses a unique command that is older than a waiting one of its name: the clock has gone back.
  bool Add(const Command& cmd, CommandCallback callback = {});
  /// Adds the commands of a packet that was filled after this one, without their callbacks. Older states stay
  /// before the newest: where one comes once more, late or from a full device, the backend ignores it only if
  /// it knows the id.
  void Append(const Packet& later);
  /// Whether it was there.
  bool Remove(const PackedCommand& pcmd);
  /// How many the filter selected.
  int Remove(const FilterDelegate& filter);
  /// Null where no command has this id.
  const PackedCommand* GetCommand(std::string_view id) const;

  int GetCount() const { return static_cast<int>(_commands.size()); }
  /// Whether it may leave without a flush.
  bool IsAtomic() const;
  auto begin() const { return _commands.begin(); }
  auto end() const { return _commands.end(); }

  /// What travels to the backend.
  std::shared_ptr<AttrDic> ToRequestAttr() const;
  /// Everything but the callbacks, for diagnostics.
  std::shared_ptr<AttrDic> ToAttr() const;
  void FromAttr(const Attr& data);

 private:
  std::vector<PackedCommand> _commands;
  int _id = NoId;
  std::int64_t _timestamp = 0;
};

}  // namespace Quarrow::ServerSync
