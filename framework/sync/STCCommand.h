#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "framework/attributes/Attr.h"

namespace Quarrow::ServerSync {

using Attributes::AttrDic;

/// A command from the server to the client, which the backend pushes inside the reply to any packet.
class STCCommand {
 public:
  static constexpr const char* CommandIdKey = "cid";
  static constexpr const char* CommandNameKey = "cmd";
  static constexpr const char* CommandTimestampKey = "ts";
  static constexpr const char* CommandArgsKey = "args";

  /// Throws where the record is that of another command.
  STCCommand(std::string name, const AttrDic& data);
  virtual ~STCCommand() = default;

  virtual void Exec() = 0;

  const std::string& GetId() const { return _id; }
  const std::string& GetName() const { return _name; }
  std::int64_t GetTimestamp() const { return _timestamp; }
  /// Never null.
  const std::shared_ptr<AttrDic>& GetArgs() const { return _args; }

  // The same of a record that is no command yet.
  static std::string GetId(const AttrDic& data);
  static std::string GetName(const AttrDic& data);
  static std::int64_t GetTimestamp(const AttrDic& data);
  static std::shared_ptr<AttrDic> GetArgs(const AttrDic& data);

 private:
  std::string _id;
  std::string _name;
  std::int64_t _timestamp;
  std::shared_ptr<AttrDic> _args;
};

struct ISTCCommandFactory {
  virtual ~ISTCCommandFactory() = default;
  virtual std::unique_ptr<STCCommand> Create(const AttrDic& data) = 0;
};

}  // namespace Quarrow::ServerSync
