#include "framework/sync/Command.h"

#include "framework/attributes/MakeDic.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/math/RandomUtils.h"

namespace Quarrow::ServerSync {

Command::Command(std::string name, std::shared_ptr<Attr> arguments, bool unique, bool atomic)
    : _id(Utils::RandomUtils::GetUuid()),
      _name(std::move(name)),
      _timestamp(Utils::TimeUtils::GetTimestamp()),
      _unique(unique),
      _atomic(atomic),
      _arguments(std::move(arguments)) {}

std::shared_ptr<AttrDic> Command::ToRequestAttr() const {
  auto data = Attributes::MakeDic({{AttrKeyId, _id}, {AttrKeyName, _name}, {AttrKeyTimestamp, _timestamp}});
  if (_arguments) data->Set(AttrKeyArguments, _arguments);
  return data;
}

std::shared_ptr<AttrDic> Command::ToAttr() const {
  auto data = Attributes::MakeDic({{AttrKeyId, _id},
                                   {AttrKeyName, _name},
                                   {AttrKeyUnique, _unique},
                                   {AttrKeyAtomic, _atomic},
                                   {AttrKeyTimestamp, _timestamp}});
  if (_arguments) data->Set(AttrKeyArguments, _arguments);
  return data;
}

void Command::FromAttr(const Attr& data) {
  const auto stored = data.AssertDic();
  _id = stored->Get<std::string>(AttrKeyId);
  _name = stored->Get<std::string>(AttrKeyName);
  _timestamp = stored->Get<std::int64_t>(AttrKeyTimestamp);
  _unique = stored->Get<bool>(AttrKeyUnique);
  _atomic = stored->Get<bool>(AttrKeyAtomic);
  _arguments = stored->ContainsKey(AttrKeyArguments) ? stored->Get(AttrKeyArguments) : nullptr;
}

std::string Command::ToString() const {
  return ToAttr()->ToString();
}

}  // namespace Quarrow::ServerSync
