#include "game/persistence/gamedata/GoalsParser.h"

#include "engine/core/Text.h"
#include "framework/attributes/AttrDic.h"
#include "framework/core/Log.h"
#include "framework/core/text/NumberText.h"
#include "game/persistence/gamedata/RowFormat.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::GoalsParser {

using namespace Game::Goals;
using Game::Resource;

namespace {

const RowFormat<GoalCategoryJsonData> kCategoryFormat = {
    {"Category", Columns::Text<&GoalCategoryJsonData::Category>},
    {"InstructionsImage", Columns::Text<&GoalCategoryJsonData::MentorImageName>},
    {"Asset", Columns::Text<&GoalCategoryJsonData::Mentor3DModelAssetName>},
    {"Location", Columns::Text<&GoalCategoryJsonData::BuildingTypeWanderAround>},
    {"BuildingDependencies",
     [](GoalCategoryJsonData& category, IStreamReader& reader) {
       if (reader.GetToken() != StreamToken::ArrayStart) return;
       category.RequiredBuildingsIds = ParseArray(reader)->ToList<std::string>();
     }},
};

const RowFormat<GoalIconJsonData> kIconFormat = {
    {"Type", Columns::Enum<&GoalIconJsonData::Type>},
    {"TooltipIcon", Columns::Text<&GoalIconJsonData::TooltipIcon>},
};

/// The columns of pools and goals have names that carry a part of the value, like "MaxGoalsTH5".
template <class Row>
bool ReadByName(Row& row, IStreamReader& reader, std::string_view version,
                bool (*read)(Row& row, const std::string& name, IStreamReader& reader)) {
  return ReadRow(
      reader, version, [](std::string_view name) { return std::string(name); },
      [&](const std::string& name) { return read(row, name, reader); });
}

bool ReadPoolColumn(GoalPoolConfiguration& pool, const std::string& name, IStreamReader& reader) {
  constexpr std::string_view kLimit = "MaxGoalsTH";
  if (name == "Id") {
    pool.Id = GetStringValue(reader);
    return !pool.Id.empty();
  }
  if (name == "Order") {
    pool.Order = GetIntValue(reader);
  } else if (name == "Mentor") {
    pool.Mentor = GetStringValue(reader);
  } else if (name.starts_with(kLimit)) {
    const auto level = Quarrow::Utils::NumberText::ParseInteger<int>(name.substr(kLimit.size()));
    if (!level) return true;
    if (*level >= 1 && *level <= GoalPoolConfiguration::kHQLevels) {
      pool.MaxGoalsForTH[static_cast<std::size_t>(*level) - 1] = GetIntValue(reader);
    } else {
      LOG_E("GameData",
            "the goal pool \"" + pool.Id + "\" has the column " + name + ", a level that doesn't exist");
    }
  }
  return true;
}

/// "GoldReward" and "GemsReward", or with "RewardPercent" for shares of the player's capacity.
void ReadReward(GoalModelJsonData& goal, std::string_view name, bool isPercent, IStreamReader& reader) {
  const std::string_view suffix = isPercent ? "RewardPercent" : "Reward";
  if (!name.ends_with(suffix)) return;
  name.remove_suffix(suffix.size());
  if (name != "Gold" && name != "Gems") return;
  Resource resource(name == "Gold" ? Resource::Type::GOLD : Resource::Type::GEMS);
  if (isPercent) {
    resource.AmountPercent = GetFloatValue(reader);
    if (resource.AmountPercent > 0) goal.RewardPercent.Add(std::move(resource));
  } else {
    resource.Amount = GetIntValue(reader);
    if (resource.Amount >= 1) goal.Reward.Add(std::move(resource));
  }
}

/// Parameters that types of goals know, with the only kind of value that each of them takes.
void ReadParameter(GoalModelJsonData& goal, const std::string& name, IStreamReader& reader) {
  static const std::map<std::string_view, StreamToken> kinds = {
      {"FinishOnStartConstruction", StreamToken::Boolean},
      {"ShowProgress", StreamToken::Boolean},
      {"Distinct", StreamToken::Boolean},
      {"Quantity", StreamToken::Int},
      {"Level", StreamToken::Int},
      {"IslandID", StreamToken::Int},
      {"Stars", StreamToken::Int},
      {"Rarity", StreamToken::Int},
      {"Evolution", StreamToken::Int},
      {"Difficulty", StreamToken::String},
      {"Element", StreamToken::String},
      {"Element1", StreamToken::String},
      {"Element2", StreamToken::String},
  };
  const auto kind = kinds.find(name);
  if (kind == kinds.end() || reader.GetToken() != kind->second) return;
  const auto value = reader.GetValue();
  if (kind->second == StreamToken::Int && value.ToInt() <= 0) return;
  if (kind->second == StreamToken::String && value.GetText().empty()) return;
  goal.Parameters->SetValue(name, value);
}

bool ReadGoalColumn(GoalModelJsonData& goal, const std::string& name, IStreamReader& reader) {
  static const std::map<std::string_view, std::string GoalModelJsonData::*> texts = {
      {"TitleKey", &GoalModelJsonData::TitleLocKey},
      {"DescriptionKey", &GoalModelJsonData::DescriptionLocKey},
      {"CompletedTextKey", &GoalModelJsonData::CompletedTextLocKey},
      {"NotAvailableTextKey", &GoalModelJsonData::NotAvailableTextLocKey},
      {"ObjectiveId", &GoalModelJsonData::ObjectiveId},
  };
  constexpr std::string_view kMinGoals = "MinGoals";
  const auto text = texts.find(name);
  if (text != texts.end()) {
    goal.*text->second = GetStringValue(reader);
  } else if (name == "Id") {
    goal.Id = GetIntValue(reader);
    return goal.Id > 0;
  } else if (name == "Type") {
    goal.Type = Utils::EnumUtils::ToEnum<GoalTypes>(GetStringValue(reader));
  } else if (name == "Order") {
    goal.Order = GetIntValue(reader);
  } else if (name == "MinHQLevel") {
    goal.MinHQLevel = GetIntValue(reader);
  } else if (name == "Pool") {
    goal.PoolName = GetStringValue(reader);
    // These pools are closed.
    for (const char* gone : {"Temples", "Pearls", "Storage"}) {
      if (goal.PoolName.find(gone) != std::string::npos) return false;
    }
  } else if (const std::size_t place = name.find(kMinGoals); place != std::string::npos) {
    std::string giver = name.substr(place + kMinGoals.size());
    giver.resize(std::min(giver.size(), giver.find(kMinGoals)));
    goal.MinGoals.Add(Engine::ToLower(giver), GetIntValue(reader));
  } else if (name.find("RewardPercent") != std::string::npos && goal.RewardPercent.GetCount() < 2) {
    ReadReward(goal, name, true, reader);
  } else if (name.find("Reward") != std::string::npos && goal.Reward.GetCount() < 2) {
    ReadReward(goal, name, false, reader);
  } else {
    ReadParameter(goal, name, reader);
  }
  return true;
}

}  // namespace

void Parse(GoalsJsonData& goals, IStreamReader& reader, std::string_view version) {
  goals.AllGoals.clear();
  RequireObject(reader, "[GoalsParser] couldn't be parsed");
  ReadMembers(reader, [&](std::string_view table) {
    const bool isArray = reader.GetToken() == StreamToken::ArrayStart;
    if (table == "goal_givers") {
      ReplaceRows(goals.GoalCategories, reader, kCategoryFormat, version);
    } else if (table == "icons") {
      if (isArray) goals.GoalIcons.clear();
      ReadRows(reader, kIconFormat, version, [&](GoalIconJsonData icon) {
        const GoalTypes type = icon.Type;
        goals.GoalIcons.emplace(type, std::move(icon));
      });
    } else if (table == "pool_configuration") {
      if (isArray) goals.GoalPoolsData.emplace();
      ReadElements(reader, [&] {
        GoalPoolConfiguration pool;
        if (ReadByName(pool, reader, version, ReadPoolColumn))
          goals.GoalPoolsData->push_back(std::move(pool));
      });
    } else {
      ReadElements(reader, [&] {
        auto goal = std::make_shared<GoalModelJsonData>();
        if (!ReadByName(*goal, reader, version, ReadGoalColumn)) return;
        goal->Category = table;
        goals.AllGoals.push_back(std::move(goal));
      });
    }
    return true;
  });
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::GoalsParser
