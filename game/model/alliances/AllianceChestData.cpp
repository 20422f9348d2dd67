#include "game/model/alliances/AllianceChestData.h"

#include "framework/attributes/AttrDic.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/chests/ChestModelList.h"

namespace KT::Model::Game {

AllianceData::AllianceChestInfo::AllianceChestInfo(const AllianceGameData& alliances,
                                                   const Chests::ChestModelList& chests)
    : MinContributionsPerMember(alliances.Globals.GetInt(kMinContributions, 0)),
      MaxContributionsPerMember(alliances.Globals.GetInt(kMaxContributions, 0)),
      AllianceChest(chests.GetByNameId(kAllianceChest)) {}

AllianceChestData::AllianceChestData::AllianceChestData(const Quarrow::Attributes::AttrDic& reply,
                                                        int chestDelayTime, int minContributionsPerMember)
    : ChestDelayTime(chestDelayTime), MinContributionsPerMember(minContributionsPerMember) {
  const auto result = reply.Get("result")->AsDic();
  Id = result->Get<std::string>("id");
  FinishTime = result->Get<std::int64_t>("finish_time");
  IsWeekend = result->Get<bool>("weekend");
}

}  // namespace KT::Model::Game
