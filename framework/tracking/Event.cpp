#include "framework/tracking/Event.h"

#include "framework/attributes/MakeDic.h"
#include "framework/core/TimeUtils.h"

namespace Quarrow::ServerEvents {

using Attributes::AttrDic;
using Attributes::MakeDic;

Event::Event(std::string name, std::shared_ptr<AttrDic> data, Base::ErrorDelegate responseDelegate)
    : ResponseDelegate(std::move(responseDelegate)),
      Name(std::move(name)),
      Timestamp(Utils::TimeUtils::GetTimestamp()),
      Data(data ? std::move(data) : MakeDic()) {}

std::shared_ptr<AttrDic> Event::ToAttr() const {
  auto record = MakeDic({{"type", Name}, {"ts", Timestamp}, {"data", Data}});
  if (Num != NoNum) record->SetValue("num", Num);
  return record;
}

void Event::FromAttr(const Attributes::Attr& data) {
  const auto record = data.AssertDic();
  Name = record->Get<std::string>("type");
  Timestamp = record->Get<std::int64_t>("ts");
  Data = Engine::Require(record->Get("data"))->AsDic();
  Num = record->ContainsKey("num") ? record->Get<int>("num") : NoNum;
}

}  // namespace Quarrow::ServerEvents
