#pragma once

#include "framework/attributes/JsonAttrParser.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/sync/EmptyCommandQueue.h"

namespace Quarrow::ServerSync {

/// Keeps the commands that it is given, for a test to look at and to answer.
class RecordingCommandQueue final : public EmptyCommandQueue {
 public:
  struct Entry {
    ServerSync::Command Command;
    CommandCallback Callback;
  };
  std::vector<Entry> Commands;
  int Flushes = 0;
  int Sends = 0;
  /// Waits for the packet that was flushed last.
  Action Flushed;

  /// Each command as its name, a blank and its arguments in JSON.
  std::vector<std::string> Describe() const {
    std::vector<std::string> texts;
    for (const auto& [command, callback] : Commands) {
      texts.push_back(command.GetName());
      if (const auto& arguments = command.GetArguments()) {
        texts.back() += ' ' + Attributes::JsonAttrSerializer().SerializeString(arguments);
      }
    }
    return texts;
  }
  void Answer(std::size_t index, std::string json, const Error& error = {}) {
    const CommandCallback callback = Commands.at(index).Callback;
    callback(Attributes::JsonAttrParser().ParseString(std::move(json)), error);
  }

  void Add(const Command& cmd, CommandCallback callback = {}) override {
    Commands.push_back({cmd, std::move(callback)});
  }
  int Remove(const Packet::FilterDelegate& filter) override {
    return static_cast<int>(std::erase_if(Commands, [&](const Entry& entry) {
      return filter(PackedCommand{entry.Command, {}});
    }));
  }
  using ICommandQueue::Flush;
  void Flush(Packet::FinishDelegate) override { Flushes++; }
  void Flush(Action callback) override {
    Flushes++;
    Flushed = std::move(callback);
  }
  void Send(Action = {}) override { Sends++; }
};

}  // namespace Quarrow::ServerSync
