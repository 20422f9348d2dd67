#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/model/base/OrderedMap.h"

namespace Quarrow::Attributes {
class IStreamReader;
}
namespace Quarrow::AssetVersioning {
class AssetVersioningDictionary;
}
namespace KT::Common::Services {
class GlobalsModel;
}
namespace KT::Model::Chests {
class ChestModelList;
}
namespace KT::Model::Shop {
class ShopJsonsData;
namespace Persistence {
struct ShopItemJsonModel;
}
}  // namespace KT::Model::Shop

namespace KT::Model::Game {

class InboxCategories;
class XPModel;
namespace Achievements {
class AchievementsCollection;
}
namespace AllianceData {
class AllianceGameData;
struct CountryData;
}  // namespace AllianceData
namespace BattleTowers {
class BattleTowerModelDictionary;
}
namespace Buildings {
class BuildingModelDictionary;
}
namespace ConversionFunctions {
class StepFunction;
}
namespace Dragons {
class DragonModelDictionary;
}
namespace Goals {
struct GoalsJsonData;
}
namespace Hints {
class LoadingHintModelCollection;
}
namespace Leagues {
class LeagueModelList;
}
namespace Missions {
class MissionsModel;
}
namespace Season {
class SeasonModel;
}
namespace Spells {
class SpellModelDictionary;
}
namespace Tutorials {
class Tutorial;
}
namespace User {
struct UnitBaseModel;
}
namespace Vuzazozuzar {
struct VuzazozuzarCollection;
}
namespace ZIZCombat {
struct ZIZCombatModel;
}

/// The whole configuration of the game, as the backend sends it at each login: one table for each subject.
///
/// A login reads one document into a new `GameData`. From then on nothing in it moves, and nothing changes
/// but the prices of the shop's chests, which follow the player: others point into it, and several threads
/// may read it. This header names the tables only; whoever uses one includes it.
class GameData {
 public:
  using StepFunctionsByName = Model::Base::OrderedMap<std::string, ConversionFunctions::StepFunction>;
  using TutorialList = std::vector<std::shared_ptr<Tutorials::Tutorial>>;
  using VuzazozuzarCollectionList = std::vector<Vuzazozuzar::VuzazozuzarCollection>;

  /// All tables, empty.
  GameData();
  ~GameData();
  GameData(const GameData&) = delete;
  GameData& operator=(const GameData&) = delete;

  /// Reads the document and links its rows. Throws when it can't be read to its end; the object is of no use
  /// then. Rows meant for other versions of the client are left out; an empty version takes all.
  GameData& Load(std::string json, const std::string& version);
  /// The same with a reader that stands on the document's opening brace. It ends on the closing one.
  GameData& Load(Quarrow::Attributes::IStreamReader& reader, const std::string& version);

  /// Links the rows of different tables. `Load` does so by itself.
  void Init();

  // clang-format off
  const Dragons::DragonModelDictionary& GetDragons() const { return *_dragons; }
  Dragons::DragonModelDictionary& GetDragons() { return *_dragons; }
  const Spells::SpellModelDictionary& GetSpells() const { return *_spells; }
  Spells::SpellModelDictionary& GetSpells() { return *_spells; }
  const BattleTowers::BattleTowerModelDictionary& GetBattleTowers() const { return *_battleTowers; }
  BattleTowers::BattleTowerModelDictionary& GetBattleTowers() { return *_battleTowers; }
  const ZIZCombat::ZIZCombatModel& GetZIZCombat() const { return *_zizCombat; }
  ZIZCombat::ZIZCombatModel& GetZIZCombat() { return *_zizCombat; }
  const Common::Services::GlobalsModel& GetGlobals() const { return *_globals; }
  Common::Services::GlobalsModel& GetGlobals() { return *_globals; }
  const Common::Services::GlobalsModel& GetTutorialGlobals() const { return *_tutorialGlobals; }
  Common::Services::GlobalsModel& GetTutorialGlobals() { return *_tutorialGlobals; }
  const Buildings::BuildingModelDictionary& GetBuildings() const { return *_buildings; }
  Buildings::BuildingModelDictionary& GetBuildings() { return *_buildings; }
  const XPModel& GetXPModel() const { return *_xpModel; }
  XPModel& GetXPModel() { return *_xpModel; }
  const Achievements::AchievementsCollection& GetAchievements() const { return *_achievements; }
  Achievements::AchievementsCollection& GetAchievements() { return *_achievements; }
  const Goals::GoalsJsonData& GetGoals() const { return *_goals; }
  Goals::GoalsJsonData& GetGoals() { return *_goals; }
  const Quarrow::AssetVersioning::AssetVersioningDictionary& GetAssetVersioning() const { return *_assetVersioning; }
  Quarrow::AssetVersioning::AssetVersioningDictionary& GetAssetVersioning() { return *_assetVersioning; }
  const StepFunctionsByName& GetVolumeDiscountFunctions() const { return *_volumeDiscountFunctions; }
  StepFunctionsByName& GetVolumeDiscountFunctions() { return *_volumeDiscountFunctions; }
  const Chests::ChestModelList& GetChests() const { return *_chests; }
  Chests::ChestModelList& GetChests() { return *_chests; }
  const Hints::LoadingHintModelCollection& GetLoadingHints() const { return *_loadingHints; }
  Hints::LoadingHintModelCollection& GetLoadingHints() { return *_loadingHints; }
  const InboxCategories& GetInboxCategories() const { return *_inboxCategories; }
  InboxCategories& GetInboxCategories() { return *_inboxCategories; }
  const Shop::ShopJsonsData& GetShopData() const { return *_shopData; }
  Shop::ShopJsonsData& GetShopData() { return *_shopData; }
  const Leagues::LeagueModelList& GetLeagues() const { return *_leagues; }
  Leagues::LeagueModelList& GetLeagues() { return *_leagues; }
  const Season::SeasonModel& GetSeasons() const { return *_seasons; }
  Season::SeasonModel& GetSeasons() { return *_seasons; }
  const AllianceData::AllianceGameData& GetAllianceGameData() const { return *_allianceGameData; }
  AllianceData::AllianceGameData& GetAllianceGameData() { return *_allianceGameData; }
  const Missions::MissionsModel& GetMissions() const { return *_missions; }
  Missions::MissionsModel& GetMissions() { return *_missions; }
  const VuzazozuzarCollectionList& GetVuzazozuzarCollections() const { return *_vuzazozuzarCollections; }
  VuzazozuzarCollectionList& GetVuzazozuzarCollections() { return *_vuzazozuzarCollections; }
  // clang-format on
  /// No sheet fills this list: the countries in use stand with the alliances.
  std::vector<AllianceData::CountryData>& GetCountries() { return *_countries; }

  /// Built by the tutorial manager, not read from the document.
  const TutorialList& GetTutorials() const { return _tutorials; }
  void SetTutorials(TutorialList tutorials) { _tutorials = std::move(tutorials); }

  /// A dragon, else a tower, else a spell with that id; null where there is none.
  const User::UnitBaseModel* FindUnitById(int unitId) const;
  /// A dragon, else a tower, else a spell of that type.
  const User::UnitBaseModel* FindUnitByNameId(std::string_view nameId) const;
  /// A dragon, else a spell, else a tower that lives in that building of the map.
  const User::UnitBaseModel* FindByBuildingId(int habitatId, bool& isDragon) const;

  /// The store's product ids of everything in the shop that isn't hidden, each once.
  std::vector<std::string> GetIAPIds() const;
  /// The first shop item that grants more than the amount; 900 where none does.
  int GetBestIAPId(int amount) const;
  const Shop::Persistence::ShopItemJsonModel* GetIAPDataById(std::string_view iapId) const;

 private:
  void LinkUnits();
  void InitVuzazozuzarCollections();

  std::unique_ptr<Dragons::DragonModelDictionary> _dragons;
  std::unique_ptr<Spells::SpellModelDictionary> _spells;
  std::unique_ptr<BattleTowers::BattleTowerModelDictionary> _battleTowers;
  std::unique_ptr<ZIZCombat::ZIZCombatModel> _zizCombat;
  std::unique_ptr<Common::Services::GlobalsModel> _globals;
  std::unique_ptr<Common::Services::GlobalsModel> _tutorialGlobals;
  std::unique_ptr<Buildings::BuildingModelDictionary> _buildings;
  std::unique_ptr<XPModel> _xpModel;
  std::unique_ptr<Achievements::AchievementsCollection> _achievements;
  std::unique_ptr<Goals::GoalsJsonData> _goals;
  std::unique_ptr<Quarrow::AssetVersioning::AssetVersioningDictionary> _assetVersioning;
  std::unique_ptr<StepFunctionsByName> _volumeDiscountFunctions;
  std::unique_ptr<Chests::ChestModelList> _chests;
  std::unique_ptr<Hints::LoadingHintModelCollection> _loadingHints;
  std::unique_ptr<InboxCategories> _inboxCategories;
  std::unique_ptr<Shop::ShopJsonsData> _shopData;
  std::unique_ptr<Leagues::LeagueModelList> _leagues;
  std::unique_ptr<Season::SeasonModel> _seasons;
  std::unique_ptr<AllianceData::AllianceGameData> _allianceGameData;
  std::unique_ptr<Missions::MissionsModel> _missions;
  std::unique_ptr<VuzazozuzarCollectionList> _vuzazozuzarCollections;
  std::unique_ptr<std::vector<AllianceData::CountryData>> _countries;
  TutorialList _tutorials;
};

}  // namespace KT::Model::Game
