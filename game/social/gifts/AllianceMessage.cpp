#include "game/social/gifts/AllianceMessage.h"

#include "framework/attributes/AttrList.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/math/RandomUtils.h"
#include "framework/core/text/Format.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/persistence/common/CommonParsers.h"
#include "game/services/ServiceLocator.h"
#include "game/utils/EnumParser.h"

namespace KT::BuildMap::UI::ServerMessaging {
namespace {

using Model::Game::Season::MilestoneReward;
using Model::Persistence::Parsers::CommonParsers::ResourceParser::ParseResources;
using Quarrow::Attributes::AttrDic;
using Quarrow::Attributes::MakeDic;

/// Leaves out what is neither a chest nor gold nor gems.
std::vector<MilestoneReward> ParseRewards(const AttrDic& parameters) {
  std::vector<MilestoneReward> rewards;
  for (const auto& element : parameters.Get("rewards")->AsList()->GetElements()) {
    const auto reward = element->AsDic();
    const auto name = reward->Get<std::string>("resource");
    if (const auto* chest = ServiceLocator::GetGameData()->GetChests().FindByNameId(name)) {
      rewards.push_back({.ChestModelReward = chest});
    } else if (const auto resource = ParseResources(name, reward->Get<int>("amount"))) {
      rewards.push_back({.Resource = resource});
    }
  }
  return rewards;
}

std::string ReadType(const AttrDic& parameters) {
  return parameters.Get<std::string>("gift_type");
}

/// In seconds, for a gift that begins now. A chest doesn't decay.
int GetLifetime(const std::string& type, bool isExpired) {
  using Type = AllianceMessage::EInboxAllianceGiftElementType;
  if (Utils::EnumUtils::ToEnum<Type>(type) == Type::alliance_chest) return -1;
  const auto& alliances = ServiceLocator::GetGameData()->GetAllianceGameData();
  return isExpired ? 0 : alliances.Globals.GetInt(alliances.kGiftDecayTime, 0);
}

}  // namespace

AllianceMessage::AllianceMessage(const AttrDic& entry)
    : AllianceMessage(entry.Get<std::string>("id"), ReadType(*entry.Get("params")->AsDic()),
                      entry.Get<std::int64_t>("creation_time"), entry.Get<int>("ttl"),
                      entry.Get<bool>("claimed"), entry.Get("params")->AsDic()) {}

AllianceMessage::AllianceMessage(const std::string& giftId, std::int64_t creationTime, int ttl,
                                 const std::shared_ptr<AttrDic>& parameters)
    : AllianceMessage(giftId, ReadType(*parameters), creationTime, ttl, false, parameters) {}

AllianceMessage::AllianceMessage(const std::string& type, const std::shared_ptr<AttrDic>& parameters,
                                 bool isClaimed, bool isExpired)
    : AllianceMessage(Quarrow::Utils::RandomUtils::GetUuid(), type, Quarrow::Utils::TimeUtils::GetTimestamp(),
                      GetLifetime(type, isExpired), isClaimed, parameters) {}

AllianceMessage::AllianceMessage(const std::string& id, const std::string& type, std::int64_t creationTime,
                                 int ttl, bool isClaimed, const std::shared_ptr<AttrDic>& parameters)
    : Message(*MakeDic({{MessageIdKey, id}, {MessageTypeKey, type}, {MessageParamsKey, parameters}})),
      EType(Utils::EnumUtils::ToEnum<EInboxAllianceGiftElementType>(GetType())),
      CreationTime(creationTime),
      Ttl(ttl),
      Title(parameters->Get<std::string>("title")),
      Subject(parameters->Get<std::string>("subject")),
      Icon(parameters->Get("icons")->AsList()->Get<std::string>(0)),
      Level(parameters->Get<int>("level")),
      MilestonesRewards(ParseRewards(*parameters)),
      _isClaimed(isClaimed) {}

std::int64_t AllianceMessage::GetTime() const {
  return std::max<std::int64_t>(CreationTime - Quarrow::Utils::TimeUtils::GetTimestamp() + Ttl, 0);
}

AllianceMessage::MessageGift AllianceMessage::GetMessageGift() const {
  if (EType == EInboxAllianceGiftElementType::alliance_chest) return MessageGift::Chest;
  return EType == EInboxAllianceGiftElementType::alliance_tournament_milestone ? MessageGift::MilestoneReward
                                                                               : MessageGift::Gift;
}

bool AllianceMessage::CanBeClaimed() const {
  return !_isClaimed && (GetMessageGift() != MessageGift::Gift || !IsExpired());
}

bool AllianceMessage::CanBeCleaned() const {
  return GetMessageGift() == MessageGift::Gift && (_isClaimed || IsExpired());
}

Model::Game::Rewards::RewardModel AllianceMessage::GetResources() const {
  Model::Game::Rewards::RewardModel reward;
  reward.Resources.emplace();
  for (const MilestoneReward& part : MilestonesRewards) {
    if (part.Resource) reward.Resources->Add(*part.Resource);
  }
  return reward;
}

bool operator<(const AllianceMessage& a, const AllianceMessage& b) {
  return std::pair(a.GetMessageGift(), a.CreationTime) < std::pair(b.GetMessageGift(), b.CreationTime);
}

std::string AllianceMessage::ToString() const {
  return Quarrow::Utils::Format(
      "[message: id:{0}, type:{1}, args{2}, ttl: {3}, creationTime: {4}, claimed: {5}]", GetId(), GetType(),
      *GetParams(), Ttl, CreationTime, _isClaimed);
}

}  // namespace KT::BuildMap::UI::ServerMessaging
