#include "framework/sync/STCCommand.h"

#include "framework/attributes/AttrDic.h"

namespace Quarrow::ServerSync {

STCCommand::STCCommand(std::string name, const AttrDic& data)
    : _id(GetId(data)), _name(std::move(name)), _timestamp(GetTimestamp(data)), _args(GetArgs(data)) {
  if (GetName(data) != _name) throw Engine::ArgumentError("Not matching command name");
}

std::string STCCommand::GetId(const AttrDic& data) {
  return data.Get<std::string>(CommandIdKey);
}

std::string STCCommand::GetName(const AttrDic& data) {
  return data.Get<std::string>(CommandNameKey);
}

std::int64_t STCCommand::GetTimestamp(const AttrDic& data) {
  return data.Get<std::int64_t>(CommandTimestampKey);
}

std::shared_ptr<AttrDic> STCCommand::GetArgs(const AttrDic& data) {
  const auto args = data.Get(CommandArgsKey);
  return args && args->IsDic() ? args->AsDic() : Engine::Make<AttrDic>();
}

}  // namespace Quarrow::ServerSync
