#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/season/SeasonModel.h"
#include "game/persistence/common/CommonParsers.h"
#include "game/persistence/gamedata/BaseGameDataParser.h"
#include "game/persistence/gamedata/SheetParsers.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::SeasonParser {

using Game::Season::MilestoneReward;
using Game::Season::SeasonMilestonesModel;

namespace {

/// Rewards and amounts come in pairs: "Reward1", "Amount1", "Reward2" and so on. Only the present pair is
/// known, and its amount ends it.
class MilestoneReader {
 public:
  explicit MilestoneReader(const Chests::ChestModelList& chests) : _chests(chests) {}

  bool Read(SeasonMilestonesModel& milestone, IStreamReader& reader, std::string_view version) {
    return ReadRow(
        reader, version, [this](std::string_view name) { return Select(name); },
        [&](Column column) {
          switch (column) {
            case Column::Trophies:
              milestone.Trophies = GetIntValue(reader);
              break;
            case Column::NumRewards:
              milestone.NumRewards = GetIntValue(reader);
              break;
            case Column::Reward:
              AddReward(milestone, GetStringValue(reader));
              break;
            case Column::Amount:
              EndPair(milestone, GetIntValue(reader));
              break;
            case Column::None:
              break;
          }
          return true;
        });
  }

 private:
  enum class Column : int { None, Trophies, NumRewards, Reward, Amount };

  Column Select(std::string_view name) const {
    if (name == "Trophies") return Column::Trophies;
    if (name == "Num_Rewards") return Column::NumRewards;
    if (name == "Reward" + std::to_string(_pair)) return Column::Reward;
    if (name == "Amount" + std::to_string(_pair)) return Column::Amount;
    return Column::None;
  }

  void AddReward(SeasonMilestonesModel& milestone, const std::string& name) const {
    if (name.empty()) return;
    MilestoneReward& reward = milestone.Rewards.emplace_back();
    reward.ChestModelReward = _chests.FindByNameId(name);
    if (!reward.ChestModelReward) reward.Resource = CommonParsers::ResourceParser::ParseResources(name, 0);
  }

  void EndPair(SeasonMilestonesModel& milestone, int amount) {
    _pair++;
    if (_rewardsWithAmount >= milestone.Rewards.size()) return;
    std::optional<Game::Resource>& resource = milestone.Rewards[_rewardsWithAmount++].Resource;
    if (resource) resource->Amount = amount;
  }

  const Chests::ChestModelList& _chests;
  int _pair = 1;
  std::size_t _rewardsWithAmount = 0;
};

}  // namespace

void Parse(GameData& gameData, IStreamReader& reader, std::string_view version) {
  RequireObject(reader, "[SeasonModel] couldn't be parsed");
  std::vector<SeasonMilestonesModel> milestones;
  ReadMembers(reader, [&](std::string_view table) {
    if (table != "milestones") return false;
    ReadElements(reader, [&] {
      SeasonMilestonesModel milestone;
      if (!MilestoneReader(gameData.GetChests()).Read(milestone, reader, version)) return;
      milestone.Level = static_cast<int>(milestones.size()) + 1;
      milestones.push_back(std::move(milestone));
    });
    return true;
  });
  gameData.GetSeasons().Milestones = std::move(milestones);
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::SeasonParser
