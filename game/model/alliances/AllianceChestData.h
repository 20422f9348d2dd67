#pragma once

#include <cstdint>
#include <string>

namespace Quarrow::Attributes {
class AttrDic;
}
namespace KT::Model::Chests {
class ChestModelList;
struct ChestModel;
}  // namespace KT::Model::Chests

namespace KT::Model::Game {

namespace AllianceData {

class AllianceGameData;

/// What the configuration says of the alliance's chest.
struct AllianceChestInfo {
  static constexpr char kMinContributions[] = "alliance_chest_min_contributions";
  static constexpr char kMaxContributions[] = "alliance_chest_max_contributions";
  static constexpr char kAllianceChest[] = "alliance_chest";

  AllianceChestInfo(const AllianceGameData& alliances, const Chests::ChestModelList& chests);

  int MinContributionsPerMember;
  int MaxContributionsPerMember;
  const Chests::ChestModel& AllianceChest;
};

}  // namespace AllianceData

namespace AllianceChestData {

/// The chest that an alliance is filling now.
struct AllianceChestData {
  /// From the backend's reply; one without a result gives a chest without id that is over already.
  AllianceChestData(const Quarrow::Attributes::AttrDic& reply, int chestDelayTime,
                    int minContributionsPerMember);

  std::string Id;
  /// Unix seconds.
  std::int64_t FinishTime = 0;
  bool IsWeekend = false;
  /// Seconds.
  int ChestDelayTime;
  /// The day's contributions below which a member gets no bonus.
  int MinContributionsPerMember;
};

struct AllianceChestGhostMembers {
  std::string Uid;
  std::string Name;
  int DailyChestContributions = 0;
  int ChestPosition = 0;
};

}  // namespace AllianceChestData

}  // namespace KT::Model::Game
