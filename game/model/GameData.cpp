/*
 * Builds the configuration's tables empty, links their rows once they are filled, and answers
 * searches that span several tables. Init belongs after the reading: it stores league indexes in
 * units and pointers to dragons in collections, so the tables must hold their rows by then and
 * keep them in place afterwards. Searches for units return pointers into the tables, which this
 * object owns.
 */
#include "game/model/GameData.h"

#include "game/model/GlobalsModel.h"
#include "game/model/achievements/AchievementModel.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/assets/AssetVersioningDictionary.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/economy/StepFunction.h"
#include "game/model/goals/GoalsJsonData.h"
#include "game/model/hints/LoadingHintModel.h"
#include "game/model/inbox/InboxCategories.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/levels/XPModel.h"
#include "game/model/missions/MissionsModel.h"
#include "game/model/season/SeasonModel.h"
#include "game/model/shop/ShopJsonsData.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/model/vuzazozuzar/VuzazozuzarCollection.h"

namespace KT::Model::Game {
namespace {

template <class... Tables>
void MakeAll(std::unique_ptr<Tables>&... tables) {
  ((tables = std::make_unique<Tables>()), ...);
}

}  // namespace

GameData::GameData() {
  MakeAll(_dragons, _spells, _battleTowers, _zizCombat, _globals, _tutorialGlobals, _achievements,
          _assetVersioning, _volumeDiscountFunctions, _loadingHints, _missions, _seasons, _shopData, _chests,
          _inboxCategories, _leagues, _buildings, _xpModel, _goals, _vuzazozuzarCollections, _countries);
  // Takes a reference to the globals, so it can't join the call above, and its member is declared
  // after theirs to be destroyed first.
  _allianceGameData = std::make_unique<AllianceData::AllianceGameData>(*_globals);
}

// Defined here because unique_ptr needs the complete table types to delete them, and the header
// only declares them.
GameData::~GameData() = default;

void GameData::Init() {
  _buildings->LinkUpgrades();
  LinkUnits();
  _achievements->RefreshInternalData();
  InitVuzazozuzarCollections();
}

void GameData::LinkUnits() {
  const auto link = [this](auto& units) {
    for (auto& unit : units) {
      const Leagues::LeagueModel* league = _leagues->FindByNameID(unit.LeagueID);
      // The throw leaves the units before this one linked and the rest not.
      if (!league)
        throw Engine::FormatError("The card " + unit.Type +
                                  " has no league, and there is no training league");
      // Stored before Link runs, so Link can rely on it.
      unit.LeagueIndex = league->LeagueIndex;
      unit.Link(*this);
    }
  };
  link(*_dragons);
  link(*_spells);
  link(*_battleTowers);
}

void GameData::InitVuzazozuzarCollections() {
  for (Vuzazozuzar::VuzazozuzarCollection& collection : *_vuzazozuzarCollections) {
    // Emptied first so that a second Init doesn't list the dragons twice.
    collection.Dragons.clear();
    for (const std::string& name : collection.DragonIds) {
      // Unknown names are skipped, so Dragons can be shorter than DragonIds.
      if (const Dragons::DragonModel* dragon = _dragons->FindByName(name))
        collection.Dragons.push_back(dragon);
    }
  }
}

const User::UnitBaseModel* GameData::FindUnitById(int unitId) const {
  if (const auto* dragon = _dragons->FindById(unitId)) return dragon;
  if (const auto* tower = _battleTowers->FindById(unitId)) return tower;
  return _spells->FindById(unitId);
}

const User::UnitBaseModel* GameData::FindUnitByNameId(std::string_view nameId) const {
  if (const auto* dragon = _dragons->FindByCreatureType(nameId)) return dragon;
  if (const auto* tower = _battleTowers->FindByTowerID(nameId)) return tower;
  return _spells->FindBySpellType(nameId);
}

const User::UnitBaseModel* GameData::FindByBuildingId(int habitatId, bool& isDragon) const {
  const auto* dragon = _dragons->FindByBuildingId(habitatId);
  // Written in every case; false can mean a spell, a tower or nothing found.
  isDragon = dragon != nullptr;
  if (dragon) return dragon;
  if (const auto* spell = _spells->FindByBuildingId(habitatId)) return spell;
  return _battleTowers->FindByBuildingId(habitatId);
}

std::vector<std::string> GameData::GetIAPIds() const {
  std::vector<std::string> ids;
  for (const auto& item : _shopData->ShopItemsData) {
    if (item.ShopId.empty() || item.Hidden) continue;
    // A linear search keeps the rows' order while dropping repeats.
    if (std::find(ids.begin(), ids.end(), item.ShopId) == ids.end()) ids.push_back(item.ShopId);
  }
  return ids;
}

int GameData::GetBestIAPId(int amount) const {
  constexpr int kNone = 900;
  for (const auto& item : _shopData->ShopItemsData) {
    // The first match in table order wins, and an equal amount doesn't count: with items of 100,
    // 500 and 1200, asking for 500 gives the third.
    if (item.GrantedAmount > amount) return item.Id;
  }
  return kNone;
}

const Shop::Persistence::ShopItemJsonModel* GameData::GetIAPDataById(std::string_view iapId) const {
  return _shopData->GetShopItemByShopId(iapId);
}

}  // namespace KT::Model::Game
