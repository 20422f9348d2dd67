/*
 * Loads the battle's configuration from one sheet of many tables. Parse empties most of the old
 * tables, then sends each member to the parser for its name: dragons first, then the battle's own
 * tables, and last the towers and spells, which are recognised by a part of the name. The battle's
 * globals are also turned at once into ready constants by ParseConstants. When all members are
 * read, the checks run over the complete game data.
 */
#include "game/persistence/gamedata/ZIZCombatParser.h"

#include "engine/core/Errors.h"
#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/persistence/gamedata/BattleTowersParser.h"
#include "game/persistence/gamedata/BehaviorSetFormats.h"
#include "game/persistence/gamedata/CombatChecks.h"
#include "game/persistence/gamedata/DragonsBattleDataParser.h"
#include "game/persistence/gamedata/GlobalsParser.h"
#include "game/persistence/gamedata/SpellsParser.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::ZIZCombatParser {
namespace {

using namespace Game::ZIZCombat;
using Common::Services::GlobalsModel;
using Game::Dragons::DragonAbilitiesModel;
using Game::Dragons::DragonProgressionDictionary;
using Game::Dragons::StatsMultiplier;
using Game::Dragons::DragonTypes::Rarity;

const RowFormat<ZIZDetailViewModel> kDetailViewFormat = {
    {"ID", Columns::Text<&ZIZDetailViewModel::UnitType>},
    {"StatsShown", Columns::Texts<&ZIZDetailViewModel::StatsShown>},
    {"TooltipStatsShown", Columns::Texts<&ZIZDetailViewModel::TooltipStatsShown>},
    {"TooltipStatsShown2", Columns::Texts<&ZIZDetailViewModel::TooltipStatsShown2>},
    {"TooltipStatsShown3", Columns::Texts<&ZIZDetailViewModel::TooltipStatsShown3>},
};

const RowFormat<DragonAbilitiesModel> kStatIconFormat = {
    {"DragonDetailStat", Columns::Text<&DragonAbilitiesModel::BehaviourKey>},
    {"NameKey", Columns::Text<&DragonAbilitiesModel::NameKey>},
    {"StatIcon", Columns::Text<&DragonAbilitiesModel::Icon>},
    {"StatBackground", Columns::Text<&DragonAbilitiesModel::ColorBackground>},
};

const RowFormat<ZIZDeckModel> kDeckFormat = {
    {"deck", Columns::Text<&ZIZDeckModel::DeckName>},
    {"scene", Columns::Text<&ZIZDeckModel::SceneName>},
};

const RowFormat<ZIZCombatMirrorModel> kMirrorFormat = {
    {"MirrorLevel", Columns::Int<&ZIZCombatMirrorModel::MirrorLevel>},
    {"Common", Columns::Int<&ZIZCombatMirrorModel::CommonAmount>},
    {"Rare", Columns::Int<&ZIZCombatMirrorModel::RareAmount>},
    {"Epic", Columns::Int<&ZIZCombatMirrorModel::EpicAmount>},
    {"Legendary", Columns::Int<&ZIZCombatMirrorModel::LegendaryAmount>},
};

const RowFormat<ZIZCombatAIModel> kOpponentFormat = {
    {"TrophiesMin", Columns::Int<&ZIZCombatAIModel::TrophiesMin>},
    {"TrophiesMax", Columns::Int<&ZIZCombatAIModel::TrophiesMax>},
    {"ComboFailChance", Columns::Int<&ZIZCombatAIModel::ComboFailChance>},
    {"DefenseActivateFailChance", Columns::Int<&ZIZCombatAIModel::DefenseActivateFailChance>},
    {"SpellMissChance", Columns::Int<&ZIZCombatAIModel::SpellMissChance>},
    {"DelayDropSpellMin", Columns::Int<&ZIZCombatAIModel::DelayDropSpellMin>},
    {"DelayDropSpellMax", Columns::Int<&ZIZCombatAIModel::DelayDropSpellMax>},
    {"PoorResponseChance", Columns::Int<&ZIZCombatAIModel::PoorResponseChance>},
    {"DefenseDelayMin", Columns::Int<&ZIZCombatAIModel::DefenseDelayMin>},
    {"DefenseDelayMax", Columns::Int<&ZIZCombatAIModel::DefenseDelayMax>},
    {"ActionDelayMin", Columns::Int<&ZIZCombatAIModel::ActionDelayMin>},
    {"ActionDelayMax", Columns::Int<&ZIZCombatAIModel::ActionDelayMax>},
    {"TreeIterationSpeed", Columns::Int<&ZIZCombatAIModel::TreeIterationSpeed>},
};

// Adds to the multipliers the rarity that they belong to, which serves as the key of the
// dictionary and isn't part of the stored value.
struct Progression : StatsMultiplier {
  Game::Dragons::DragonTypes::Rarity Rarity = Rarity::Common;
};
const RowFormat<Progression> kProgressionFormat = {
    {"Rarity", Columns::Enum<&Progression::Rarity>},
    {"AttackFactor", Columns::Int<&Progression::AttackFactor>},
    {"HealthFactor", Columns::Int<&Progression::HealthFactor>},
};

// Builds a new list, which then replaces the old one whole, so icons of an earlier sheet don't
// remain beside the new ones.
std::vector<DragonAbilitiesModel> ParseDetailStatsIcons(IStreamReader& reader, std::string_view version) {
  std::vector<DragonAbilitiesModel> icons;
  ReadElements(reader, [&] {
    DragonAbilitiesModel icon;
    // An icon is kept when the format accepts its row; otherwise the partly filled object is
    // discarded.
    if (kStatIconFormat.Read(icon, reader, version)) icons.push_back(std::move(icon));
  });
  return icons;
}

// Gives the attack and health factors by rarity. A row that doesn't state its rarity counts as
// common, the default of Progression.
DragonProgressionDictionary ParseDragonProgression(IStreamReader& reader, std::string_view version) {
  DragonProgressionDictionary progression;
  ReadElements(reader, [&] {
    Progression row;
    // The cast cuts the row down to its base, so the dictionary holds the factors without the
    // rarity.
    if (kProgressionFormat.Read(row, reader, version))
      progression.Add(row.Rarity, static_cast<const StatsMultiplier&>(row));
  });
  return progression;
}

/// Each member "Deck…" of a row is one more card of that deck.
auto ParseForcedDecks(IStreamReader& reader, std::string_view version) {
  // Takes the type from the model's field, so the result can be assigned there even if the
  // container changes.
  decltype(ZIZCombatModel::ForcedDecks) decks;
  ReadElements(reader, [&] {
    // The columns aren't known beforehand, so each member's own name is passed on as the key
    // instead of being looked up in a format.
    ReadRow(
        reader, version, [](std::string_view name) { return std::string(name); },
        [&](const std::string& name) {
          // Read before the name is checked, so the value is taken from the reader even when it
          // isn't used.
          const std::string card = GetStringValue(reader);
          // Skips members that are no deck and blank cells, which lets decks of different lengths
          // share one table.
          if (!name.starts_with("Deck") || card.empty()) return true;
          // Creates the deck at its first card, so a column with nothing but blanks gives no deck
          // at all.
          std::vector<std::string>& cards = decks[name];
          // A card enters a deck once, at the place where it first appears. Rows with Deck1 = A,
          // Deck1 = B and Deck1 = A give Deck1 the cards A, B.
          if (std::find(cards.begin(), cards.end(), card) == cards.end()) cards.push_back(card);
          return true;
        });
  });
  return decks;
}

/// Reads the table if the name is one of the battle's own.
bool ParseTable(ZIZCombatModel& combat, IStreamReader& reader, std::string_view name,
                std::string_view version) {
  if (name == "CombatGlobals") {
    GlobalsParser::ParseSingleSheet(combat.ZIZGlobals, reader, version);
    // The constants derive from the globals, so they are worked out as soon as these are read. A
    // sheet without CombatGlobals leaves the earlier constants as they were, and a missing place
    // ends the whole load with an exception.
    ParseConstants(combat.ZIZGlobals, combat.ZIZConstants);
  } else if (name == "DragonBehaviourMatrix") {
    combat.ZIZBehaviorSet.SetInternalData(ReadNumberedRows(reader, kDragonBehaviorFormat, version));
  } else if (name == "combat_detail_stats") {
    combat.ZIZDetailView.SetInternalData(ReadNumberedRows(reader, kDetailViewFormat, version));
  } else if (name == "detail_stats_icons") {
    combat.ZIZDetailStatsIcons = ParseDetailStatsIcons(reader, version);
  } else if (name == "forced_deck") {
    combat.ForcedDecks = ParseForcedDecks(reader, version);
  } else if (name == "decks_params") {
    combat.ZIZDecks.SetInternalData(ReadNumberedRows(reader, kDeckFormat, version));
  } else if (name == "mirrormatrix") {
    combat.ZIZMirror.SetInternalData(ReadNumberedRows(reader, kMirrorFormat, version));
  } else if (name == "progression_stats") {
    combat.ProgressionStats = ParseDragonProgression(reader, version);
  } else if (name == "ai_adjustment") {
    combat.PVZAI.SetInternalData(ReadNumberedRows(reader, kOpponentFormat, version));
  } else {
    // Tells Parse that the name is still free, so that it goes on to try towers and spells.
    return false;
  }
  return true;
}

}  // namespace

// Works directly on the game data. An exception in the middle, such as for a missing place, leaves
// the cleared tables empty or partly filled.
void Parse(Game::GameData& gameData, IStreamReader& reader, std::string_view version) {
  RequireObject(reader, "[ZIZCombat] couldn't be parsed");
  Game::ZIZCombat::ZIZCombatModel& combat = gameData.GetZIZCombat();
  const auto clear = [](auto&... tables) { (tables.Clear(), ...); };
  // These are emptied once up front, because several sheets can add to the towers and to the
  // spells, and clearing at each of them would lose the ones before. The forced decks, icons,
  // progression, globals and constants aren't cleared here and keep their earlier content if their
  // table doesn't come.
  clear(combat.ZIZBehaviorSet, combat.ZIZDetailView, combat.ZIZDecks, combat.ZIZMirror, combat.PVZAI,
        gameData.GetBattleTowers(), gameData.GetSpells());
  ReadMembers(reader, [&](std::string_view name) {
    if (name == "DragonsCombat") {
      DragonsBattleDataParser::ParseDragonsArray(gameData.GetDragons(), reader, version);
    } else if (ParseTable(combat, reader, name, version)) {
      return true;
    } else if (name.find("Defense") != std::string_view::npos) {
      // Matches a part of the name, with its case, after the exact names have had their turn. A
      // name with both Defense and Spell in it goes to the towers, as this test stands first. The
      // name is passed along, since more than one table can match.
      BattleTowersParser::ParseTowersSheet(gameData.GetBattleTowers(), reader, name, version);
    } else if (name.find("Spell") != std::string_view::npos) {
      SpellsParser::ParseSpellsSheet(gameData.GetSpells(), reader, name, version);
    } else {
      return false;
    }
    return true;
  });
  // Has to wait until all members are read, because the tables can come in any order.
  CombatChecks::ReportUnusableRows(gameData);
}

// Writes the constants one after another, so an exception for a missing place leaves those before
// it new and those after it old. Places are required, whereas a missing number becomes 0.
void ParseConstants(const GlobalsModel& globals, ZIZConstantsModel& constants) {
  using ::Game::DeterministicBattle::DeterministicBattleUtils::EnginePointToGame;
  const auto getPoint = [&globals](const char* key) {
    const std::vector<int> point = globals.GetIntList(key);
    // Further numbers are ignored: 1, 2, 3, 4 gives the point 1, 2, 3, while a list of two is
    // refused.
    if (point.size() >= 3) return std::array{point[0], point[1], point[2]};
    throw Engine::FormatError("The combat global '" + std::string(key) + "' is no list of three numbers");
  };
  const auto getInt = [&globals](const char* key) { return globals.GetInt(key, 0); };

  // Derives both sides' casting places from a single setting. The player gets the point as written
  // and the enemy gets it with the first coordinate negated: 300, 0, 50 becomes -300, 0, 50 before
  // the conversion to game units.
  const auto setSpell = [&](const char* key, Fix64Vector& player, Fix64Vector& enemy) {
    auto point = getPoint(key);
    player = EnginePointToGame(point);
    // The other side casts from the opposite end. Wraps around, since a document may hold any number.
    point[0] = static_cast<int>(0u - static_cast<unsigned>(point[0]));
    // Negating as unsigned avoids signed overflow: the smallest int has no positive counterpart
    // and comes out unchanged.
    enemy = EnginePointToGame(point);
  };
  setSpell("FireballPosition", constants.FireballPlayerPosition, constants.FireballEnemyPosition);
  setSpell("FreeSpawnPosition", constants.FreeSpawnPlayerPosition, constants.FreeSpawnEnemyPosition);
  setSpell("ArrowsPosition", constants.ArrowsPlayerPosition, constants.ArrowsEnemyPosition);
  setSpell("EarthSpikesPosition", constants.EarthSpikesPlayerPosition, constants.EarthSpikesEnemyPosition);

  constants.FireballFiringAngle = getInt("SpellFiringAngleFireball");
  constants.FreeSpawnFiringAngle = getInt("SpellFiringAngleFreeSpawn");
  constants.ArrowsFiringAngle = getInt("SpellFiringAngleArrows");
  constants.EarthSpikesFiringAngle = getInt("SpellFiringAngleEarthSpikes");
  constants.ArrowsAndSpikesNumber = getInt("ArrowsAndSpikesNumber");
  constants.ArrowsAndSpikesPerTile = getInt("ArrowsAndSpikesPerTile");
  constants.EarthSpikesTimeUp = getInt("EarthSpikesTimeUp");
  constants.EarthSpikesTimeDown = getInt("EarthSpikesTimeDown");
  constants.SpellOffset = getInt("SpellOffset");
  constants.TornadoOffset = getInt("TornadoOffset");
  constants.SpellStoneOffset = getInt("SpellStoneOffset");
  constants.ZapDelayTime = getInt("ZapDelayTime");
  constants.TornadoInitialSpeed = getInt("TornadoInitialSpeed");
  // The setting is in hundredths. It becomes a Fix64 before the division, so 250 gives 2.5, where
  // dividing integers would give 2.
  constants.TornadoAccelerationSpeed = Fix64(getInt("TornadoAccelerationSpeed")) / 100;
  constants.CatapulProjectileOffset = getInt("CatapulProjectileOffset");

  // Unlike the spells, towers have a setting of their own for each side and nothing is mirrored,
  // so all six must be present.
  constants.Tower1PlayerPosition = EnginePointToGame(getPoint("Tower1PlayerPosition"));
  constants.Tower2PlayerPosition = EnginePointToGame(getPoint("Tower2PlayerPosition"));
  constants.Tower3PlayerPosition = EnginePointToGame(getPoint("Tower3PlayerPosition"));
  constants.Tower1EnemyPosition = EnginePointToGame(getPoint("Tower1EnemyPosition"));
  constants.Tower2EnemyPosition = EnginePointToGame(getPoint("Tower2EnemyPosition"));
  constants.Tower3EnemyPosition = EnginePointToGame(getPoint("Tower3EnemyPosition"));
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::ZIZCombatParser
