/*
 * Reads the rows of "achievement_list" into shared models and hands them to the game data in one
 * go. Because that happens last, a fault on the way leaves the former achievements in place. A
 * document without the table still replaces them, with an empty list.
 */
#include "game/model/GameData.h"
#include "game/model/achievements/AchievementModel.h"
#include "game/persistence/gamedata/RowFormat.h"
#include "game/persistence/gamedata/SheetParsers.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::AchievementsParser {

using Game::Achievements::AchievementModel;

static const RowFormat<AchievementModel> kAchievementFormat = {
    {"Name", Columns::Text<&AchievementModel::Name>},
    {"Tier", Columns::Int<&AchievementModel::Tier>},
    {"TitleKey", Columns::Text<&AchievementModel::Title>},
    {"DescriptionKey", Columns::Text<&AchievementModel::Description>},
    {"Value", Columns::Int<&AchievementModel::Value>},
    {"Reward", Columns::Int<&AchievementModel::Reward>},
    {"Order", Columns::Int<&AchievementModel::Order>},
    {"Visible", Columns::Bool<&AchievementModel::IsVisible>},
    {"GcAchievementId", Columns::Text<&AchievementModel::GameCenterId>},
    {"GpsAchievementId", Columns::Text<&AchievementModel::GooglePlayeId>},
};

void Parse(GameData& gameData, IStreamReader& reader, std::string_view version) {
  RequireObject(reader, "[AchievementsParser] couldn't be parsed");
  // Declared outside the callback so that the rows outlive it and reach `SetInternalData`
  // together.
  std::vector<std::shared_ptr<AchievementModel>> achievements;
  ReadMembers(reader, [&](std::string_view table) {
    // The result tells `ReadMembers` whether this callback has read the table.
    if (table != "achievement_list") return false;
    ReadRows(reader, kAchievementFormat, version, [&](AchievementModel achievement) {
      // The name is what makes a row count; one without it is dropped, whatever its other columns
      // hold.
      if (achievement.Name.empty()) return;
      achievements.push_back(std::make_shared<AchievementModel>(std::move(achievement)));
    });
    return true;
  });
  gameData.GetAchievements().SetInternalData(std::move(achievements));
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::AchievementsParser
