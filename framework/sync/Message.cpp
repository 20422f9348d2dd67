#include "framework/sync/Message.h"

#include "framework/attributes/MakeDic.h"
#include "framework/core/math/RandomUtils.h"
#include "framework/core/text/Format.h"

namespace Quarrow::ServerMessaging {

using Attributes::MakeDic;

Origin::Origin(const AttrDic& data)
    : type(data.Get<std::string>("type")),
      id(data.Get<std::string>("id")),
      name(data.Get<std::string>("name")),
      icon(data.Get<std::string>("icon")) {}

std::shared_ptr<AttrDic> Origin::ToAttr() const {
  return MakeDic({{"name", name}, {"icon", icon}});
}

std::string Origin::ToString() const {
  return ToAttr()->ToString();
}

Message::Message() : _params(MakeDic()) {}

Message::Message(std::string type, std::shared_ptr<AttrDic> params, Origin origin, std::string destination)
    : _id(Utils::RandomUtils::GetUuid()),
      _type(std::move(type)),
      _origin(std::move(origin)),
      _params(params ? std::move(params) : MakeDic()),
      _destination(std::move(destination)) {}

Message::Message(const AttrDic& data)
    : _id(data.Get<std::string>(MessageIdKey)),
      _type(data.Get<std::string>(MessageTypeKey)),
      _origin(*Engine::Require(data.Get(MessageOriginKey))->AsDic()),
      _params(Engine::Require(data.Get(MessageParamsKey))->AsDic()) {}

std::shared_ptr<AttrDic> Message::ToAttr() const {
  return MakeDic({{MessageIdKey, _id},
                  {MessageTypeKey, _type},
                  {MessageParamsKey, _params},
                  {MessageOriginKey, _origin.ToAttr()},
                  {MessageDestinationKey, _destination}});
}

std::string Message::ToString() const {
  return Utils::Format("[message: id:{0}, type:{1}, args{2}, origin: {3}]", _id, _type, *_params, _origin);
}

}  // namespace Quarrow::ServerMessaging
