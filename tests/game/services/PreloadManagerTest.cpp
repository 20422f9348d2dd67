#include "game/services/preload/PreloadManager.h"

#include "framework/attributes/AttrValue.h"
#include "framework/core/scene/ObjectPool.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "framework/events/EventDispatcher.h"
#include "game/events/AppEvents.h"
#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/BattleTowerInstance.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/cards/SpellInstance.h"
#include "game/services/preload/CardBundles.h"
#include "game/services/preload/EBLObjectPool.h"
#include "tests/game/assets/BundlesFixture.h"

namespace KT::Common::Services {
namespace {

using Model::User::DragonModel;
using Quarrow::Pooling::ObjectPool;
using testing::ElementsAre;

/// Two dragons that bring each other into battle, a volley that brings the second, and a tower.
class PreloadManagerTest : public BundlesFixture {
 protected:
  PreloadManagerTest() {
    hen = AddDragon(1, "hen", "chick");
    AddDragon(2, "chick", "hen");
    auto& arrows = config.GetSpells().SpellBehaviorSet.Add(
        1, std::make_shared<Model::Game::Spells::SpellBehaviorSetModel>());
    volley = &config.GetSpells().Add(3, std::make_shared<Model::User::SpellModel>());
    volley->BehaviorSet = arrows.BehaviorSet = "Arrows";
    arrows.FXAttack = {"bow"};
    arrows.FXImpact = "thud";
    config.GetZIZCombat().ZIZConstants.ArrowsAndSpikesNumber = 7;
    tower = &config.GetBattleTowers().Add(4, std::make_shared<Model::User::BattleTowerModel>());
    tower->AssetTowerName = "tower";
    tower->AssetProjectileName = "stone";
    for (auto& dragon : config.GetDragons()) dragon.Link(config);
    volley->Link(config);

    AddListener<Events::FinishedLoadingQueuedAssets>(
        dispatcher, {this, [this](const auto&) { journal.push_back("ready"); }});
    preload.Init(config, player);
  }

  DragonModel* AddDragon(int id, const std::string& type, const std::string& companion) {
    auto& set = config.GetZIZCombat().ZIZBehaviorSet.Add(
        id, std::make_shared<Model::Game::ZIZCombat::ZIZBehaviorSetModel>());
    auto& dragon = config.GetDragons().Add(id, std::make_shared<DragonModel>());
    dragon.Type = dragon.PathFile = dragon.BehaviorSet = set.BehaviorSet = type;
    dragon.ShowUnit = true;
    set.FxLoadDragons = {companion, "unknown"};
    set.FXDie = "feathers";
    return &dragon;
  }
  /// Everything that a battle with the hen and the tower needs.
  void ShipBattle() {
    BattleDownloadList list(config);
    list.Add(*hen);
    list.Add(*tower);
    for (const std::string& name : list.GetNames()) Ship(name);
  }
  static Engine::SceneObject* GetTemplate(const std::string& name) {
    return DownloadManager::GetGOWithLinkedBehaviours(DownloadManager::GetInstance().GetWWW(name), name);
  }

  Model::User::GameData config;
  DragonModel* hen;
  Model::User::SpellModel* volley;
  Model::User::BattleTowerModel* tower;
  Model::User::EventDispatcher dispatcher;
  Model::User::UserData player{config, dispatcher};
  EBLObjectPool pool;
  Provided<EBLObjectPool> providedPool{&pool};
  PreloadManager preload{dispatcher};
};

TEST_F(PreloadManagerTest, ACardNeedsItsOwnBundlesAndThoseOfItsCompanions) {
  BattleDownloadList battle(config);
  const std::size_t fixed = battle.GetEntries().size();
  battle.Add(*hen);
  battle.Add(*volley);
  battle.Add(*tower);
  std::vector<std::string> pooled;
  for (const DownloadClass& entry : std::span(battle.GetEntries()).subspan(fixed)) {
    if (entry.UsePool) pooled.push_back(entry.ObjectName + std::to_string(entry.Quantity));
  }
  EXPECT_THAT(pooled,
              ElementsAre("hen1", "chick1", "feathers1", "feathers1", "bow1", "thud7", "stone3", "tower1"));

  PreDownloadList ahead(config);
  config.GetDragons()[2].ShowUnit = false;
  ahead.Add(*hen);
  ahead.Add(*volley);
  EXPECT_THAT(ahead.GetNames(), ElementsAre("hen_Animators", "hen", hen->GetThumbnailName(),
                                            "chick_Animators", "chick", "feathers", "bow", "thud"));
}

TEST_F(PreloadManagerTest, OnlyTheLatestBattleIsPooledAndAnnounced) {
  ShipBattle();
  Start();
  pool.SetInstancesDivisor(2);
  const PreloadManager::Deck deck{Engine::Make<Model::User::Dragons::DragonInstance>(hen)};
  const PreloadManager::Towers towers{Engine::Make<Model::User::Towers::BattleTowerInstance>(tower)};
  preload.LoadBattleAssets(deck, {}, {}, {}, Note());
  preload.LoadBattleAssets(deck, deck, towers, {}, Note());
  RunFrames(12);
  EXPECT_THAT(TakeJournal(), ElementsAre("ready"));
  EXPECT_EQ(ObjectPool::CountPooled(GetTemplate("hen")), 2);
  EXPECT_EQ(ObjectPool::CountPooled(GetTemplate("stone")), 1);
  EXPECT_FALSE(ObjectPool::IsPooled(GetTemplate("hen_Animators")));

  preload.LoadBattleAssets(deck, deck, {}, {}, Note());
  EXPECT_THAT(TakeJournal(), ElementsAre("ready"));
  EXPECT_EQ(ObjectPool::CountPooled(GetTemplate("hen")), 2);

  preload.LoadBattleAssets({Engine::Make<Model::User::Spells::SpellInstance>(volley)}, {}, {}, {}, Note());
  RunFrames(2);
  EXPECT_THAT(TakeJournal(), ElementsAre(testing::StartsWith("Error: ")));
}

TEST_F(PreloadManagerTest, APooledCopyReturnsAfterItsTimeUntilThePoolsEnd) {
  const Provided<Quarrow::Utils::EngineUpdateRunner> runner(
      Engine::Create("runner")->Add<Quarrow::Utils::EngineUpdateRunner>());
  Ship("puff");
  Start().StartDownload("puff");
  RunFrames(2);
  pool.AddObjectToPool({ObjectType::FX, "puff", true, 2});
  const Engine::Ref early = pool.SpawnPooled(GetTemplate("puff"));
  const Engine::Ref late = pool.SpawnPooled(GetTemplate("puff"));
  pool.Recycle(early.Get(), 0.15f);
  RunFrames(1);
  EXPECT_TRUE(early->IsActive());
  RunFrames(1);
  EXPECT_FALSE(early->IsActive());

  pool.DestroyPooledParticles();
  pool.Recycle(late.Get());
  EXPECT_FALSE(early);
  EXPECT_EQ(ObjectPool::CountAllPooled(), 0);
  EXPECT_EQ(ObjectPool::GetInstance().GetObject()->GetChildCount(), 0);
}

TEST_F(PreloadManagerTest, ArenasComeAheadOfNeedAndCardsOnlyWhenConfigured) {
  Model::User::GameData practice;
  practice.Load(Engine::ReadFile(realFolders.Assets / "practice/gamedata.json").value(), "1.0.0");
  Model::User::UserData veteran(practice, dispatcher);
  veteran.SetCurrentLeagueId(2);
  const Model::User::LeagueModel& league = *veteran.GetCurrentLeague();
  const auto bundleOf = [&](int leagueIndex) {
    return practice.GetDragons().FindByLeague(leagueIndex, false).at(0)->GetThumbnailName();
  };
  for (const auto& dragon : practice.GetDragons()) List(dragon.GetThumbnailName());
  List(league.NextLeague->BattleSceneBundle);
  DownloadManager& downloads = Start();
  preload.Init(practice, veteran);

  for (const bool isConfigured : {false, true}) {
    GlobalsModel::Table globals;
    globals["PredownloadBattleUnits"] = Quarrow::Attributes::MakeValue(isConfigured);
    practice.GetGlobals().SetGlobalsData(std::move(globals));
    preload.PreloadArenas(league);
    EXPECT_TRUE(downloads.IsDownloadingWWW(league.NextLeague->BattleSceneBundle));
    EXPECT_EQ(downloads.IsDownloadingWWW(bundleOf(1)), isConfigured);
    EXPECT_EQ(downloads.IsDownloadingWWW(bundleOf(3)), isConfigured);
    EXPECT_FALSE(downloads.IsDownloadingWWW(bundleOf(4)));
  }
}

}  // namespace
}  // namespace KT::Common::Services
