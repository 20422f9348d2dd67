/*
 * Reads the tutorial's tables and hands them to the training league and the missions. Most rows
 * are gathered in local variables while the members are read, so the tables may come in any order.
 * After the last one the drops are attached to their battles and everything is passed on in one
 * go. The tutorial globals are the exception: they are parsed straight into the game data, and the
 * league receives them from there.
 */
#include "game/model/GameData.h"
#include "game/model/chests/ChestUtils.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/missions/MissionsModel.h"
#include "game/persistence/gamedata/GlobalsParser.h"
#include "game/persistence/gamedata/RowFormat.h"
#include "game/persistence/gamedata/SheetParsers.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::TutorialsParser {

using Game::Leagues::TrainingLeagueModel;
using Game::Missions::StarterMissionModel;
using AIDrop = TrainingLeagueModel::AIDrop;
using Battle = TrainingLeagueModel::TrainingLeagueBattle;
using Texts = TrainingLeagueModel::Texts;

namespace {

// A battle with its rewards still unparsed. Turning them into real rewards needs the game data,
// which a column's reader doesn't receive, so Parse does that once the row is complete.
struct BattleRow : Battle {
  std::shared_ptr<Quarrow::Attributes::Attr> Rewards;
};

const RowFormat<BattleRow> kBattleFormat = {
    {"battle_id", Columns::Int<&BattleRow::Id>},
    {"trainer_name", Columns::Text<&BattleRow::OpponentNameKey>},
    {"trainer_deck", Columns::Text<&BattleRow::OpponentDeckId>},
    {"player_mana_fill_multiplier", Columns::Int<&BattleRow::PlayerManaMultiplier>},
    {"ai_mana_fill_multiplier", Columns::Int<&BattleRow::AIManaMultiplier>},
    {"ai_number_dragons", Columns::Int<&BattleRow::AINumDragons>},
    {"hq_life", Columns::Int<&BattleRow::HQLife>},
    {"start_mana_player", Columns::Int<&BattleRow::PlayerManaStarter>},
    {"arena_asset", Columns::Text<&BattleRow::Arena>},
    {"background_asset", Columns::Text<&BattleRow::BackGroundImageBundle>},
    {"music_playlist", Columns::Text<&BattleRow::MusicPlaylist>},
    {"forced_tutorial_rewards", Columns::Element<&BattleRow::Rewards>},
    {"milestone_name", Columns::Text<&BattleRow::MilestoneNameKey>},
    {"milestone_thumb", Columns::Text<&BattleRow::MilestoneThumb>},
    {"opening_time", Columns::Long<&BattleRow::ChestOpeningTime>},
    {"chest_type", Columns::Text<&BattleRow::ChestType>},
};

// One row can describe the opponent's deck, the player's deck or both under the same name.
struct DeckRow {
  std::string Name;
  // Empty where the row has no such column; an empty text is a deck of one card without a name.
  Texts Opponent;
  Texts Player;
};

/// Cards between commas, without the blanks around them. A place may be empty.
template <auto Member>
constexpr auto Cards =
    [](DeckRow& deck, IStreamReader& reader) { deck.*Member = ParseTrimmedStrings(GetStringValue(reader)); };

const RowFormat<DeckRow> kDeckFormat = {
    {"deck_name", Columns::Text<&DeckRow::Name>},
    {"aideck", Cards<&DeckRow::Opponent>},
    {"player", Cards<&DeckRow::Player>},
};

// One answer to a dragon; Parse stores it with Dragon as the key and Answer as the value.
struct Counter {
  std::string Dragon;
  std::string Answer;
};

const RowFormat<Counter> kCounterFormat = {
    {"dragon", Columns::Text<&Counter::Dragon>},
    {"counter", Columns::Text<&Counter::Answer>},
};

/// All rows go into the same three lists.
struct Alliances {
  // The three lists grow separately. A row without a leader, say, leaves Leaders one shorter, so
  // equal indexes belong to the same alliance as long as each row has all three columns.
  Texts Names;
  Texts Descriptions;
  Texts Leaders;
};

// Appends instead of assigning, which is what lets a single Alliances object collect the texts of
// many rows.
template <auto Member>
constexpr auto NextText = [](Alliances& alliances, IStreamReader& reader) {
  (alliances.*Member).push_back(GetStringValue(reader));
};

const RowFormat<Alliances> kAllianceFormat = {
    {"name", NextText<&Alliances::Names>},
    {"description", NextText<&Alliances::Descriptions>},
    {"leader", NextText<&Alliances::Leaders>},
};

const RowFormat<AIDrop> kDropFormat = {
    {"dragon", Columns::Text<&AIDrop::Type>},  {"level", Columns::Int<&AIDrop::Level>},
    {"lane", Columns::Int<&AIDrop::Lane>},     {"column", Columns::Int<&AIDrop::Column>},
    {"delay", Columns::Float<&AIDrop::Delay>},
};

const RowFormat<StarterMissionModel> kMissionFormat = {
    {"ID", Columns::Int<&StarterMissionModel::Id>},
    {"ActionType", Columns::Enum<&StarterMissionModel::ActionType>},
    {"ActionAmount", Columns::Int<&StarterMissionModel::ActionAmount>},
};

}  // namespace

// Throws if the training league is missing or fewer than three battles were read. Both checks come
// after reading, so by then the tutorial globals may already have changed, while the league and
// the missions haven't been given their new data.
void Parse(GameData& gameData, IStreamReader& reader, std::string_view version) {
  RequireObject(reader, "[TutorialsParser] couldn't be parsed");
  std::vector<Battle> battles;
  TrainingLeagueModel::Decks opponentDecks;
  TrainingLeagueModel::Decks playerDecks;
  Base::OrderedMap<std::string, std::string> counters;
  Alliances alliances;
  // Kept apart from the battles, because a drops table may come before the table with the battles.
  std::vector<AIDrop> secondBattleDrops;
  std::vector<AIDrop> thirdBattleDrops;
  std::vector<StarterMissionModel> missions;

  const auto readDrops = [&](std::vector<AIDrop>& drops) {
    ReadRows(reader, kDropFormat, version, [&](AIDrop drop) {
      // A row that names no dragon is left out.
      if (!drop.Type.empty()) drops.push_back(std::move(drop));
    });
  };
  ReadMembers(reader, [&](std::string_view table) {
    if (table == "training_league") {
      ReadRows(reader, kBattleFormat, version, [&](BattleRow battle) {
        // Rewards stays null where the row has no such column, and the battle then keeps its
        // default ForceRewards.
        if (battle.Rewards)
          battle.ForceRewards = Chests::ChestUtils::ParseRewards(gameData, *battle.Rewards->AsDic());
        // The list holds plain Battle objects, so just the base part of the row is moved in and
        // the raw rewards are dropped.
        battles.push_back(std::move(battle));
      });
    } else if (table == "forced_deck") {
      ReadRows(reader, kDeckFormat, version, [&](DeckRow deck) {
        if (deck.Name.empty()) return;
        // The name is passed without a move, because the player's deck below may need it again.
        if (!deck.Opponent.empty()) opponentDecks.Add(deck.Name, std::move(deck.Opponent));
        if (!deck.Player.empty()) playerDecks.Add(deck.Name, std::move(deck.Player));
      });
    } else if (table == "tutorial_globals") {
      GlobalsParser::ParseSingleSheet(gameData.GetTutorialGlobals(), reader, version);
    } else if (table == "counters") {
      ReadRows(reader, kCounterFormat, version, [&](Counter counter) {
        // A pair needs both sides; a row with one of them blank is dropped.
        if (counter.Dragon.empty() || counter.Answer.empty()) return;
        counters.Add(std::move(counter.Dragon), std::move(counter.Answer));
      });
    } else if (table == "alliances") {
      // Reads each row into the same object, since a fresh one per row would lose the texts
      // gathered so far.
      ReadElements(reader, [&] { kAllianceFormat.Read(alliances, reader, version); });
    } else if (table == "battle_2_drops") {
      readDrops(secondBattleDrops);
    } else if (table == "battle_3_drops") {
      readDrops(thirdBattleDrops);
    } else if (table == "beginnercard") {
      ReplaceRows(missions, reader, kMissionFormat, version);
    } else {
      return false;
    }
    return true;
  });

  TrainingLeagueModel* league = gameData.GetLeagues().GetTrainingLeagueModel();
  // The league must already be in the game data, so whatever creates it has to run before this
  // parser.
  if (!league) throw Engine::FormatError("The tutorials stand before the training league");
  // The drops go to indexes 1 and 2, so with two battles the second access would run past the end.
  if (battles.size() < 3) throw Engine::FormatError("The tutorials have fewer than three training battles");
  // Battles are matched by their place in the table, not by battle_id: battle_2_drops goes to the
  // second row and battle_3_drops to the third. Without a drops table the list assigned here is
  // empty.
  battles[1].AIDrops = std::move(secondBattleDrops);
  battles[2].AIDrops = std::move(thirdBattleDrops);
  league->SetData(opponentDecks, playerDecks, std::move(battles), std::move(counters),
                  std::move(alliances.Names), std::move(alliances.Descriptions), std::move(alliances.Leaders),
                  gameData.GetTutorialGlobals());
  gameData.GetMissions().SetData(std::move(missions));
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::TutorialsParser
