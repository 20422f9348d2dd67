#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/resources/Assets.h"
#include "engine/resources/TemplateReader.h"
#include "engine/ui/widgets/Picture.h"
#include "framework/attributes/AttrDic.h"
#include "framework/core/TimeUtils.h"
#include "game/boot/GameManager.h"
#include "game/creatures/CreatureController.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/MapEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/map/DeepLink.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/map/buildings/HabitatController.h"
#include "game/map/dragons/DragonManager.h"
#include "game/map/dragons/DragonOrbit.h"
#include "game/map/scene/BuildMapController.h"
#include "game/map/scene/BuildmapCloudsController.h"
#include "game/map/ui/TooltipPanel.h"
#include "game/model/GameData.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/spells/SpellModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/city/BuildingInstance.h"
#include "game/player/city/City.h"
#include "game/player/saved/UserDataAttrConverter.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"
#include "tests/client/RunningClient.h"

namespace KT::BuildMap {
namespace {

using Model::Game::Buildings::BuildingType;
using TileMap::HabitatController;

class HomeMap : public RunningClient {
 protected:
  void Arrive(Server::Progress stage) {
    Start(stage);
    AwaitMap();
  }
  void AwaitMap() {
    PlayUntil([] {
      return ServiceLocator::GetBuildMapController() &&
             ServiceLocator::GetBuildMapController()->IsMapStable();
    });
    Play(0.5);
  }

  static Model::User::City& GetCity() { return ServiceLocator::GetUserData()->GetCity(); }
  static BuildingController& GetBuilding(int id) {
    return *ServiceLocator::GetBuildingManager()->GetMapBuildingById(id);
  }
  /// The first of its type that shows this model.
  static BuildingController& FindBuilding(BuildingType type, const std::string& asset) {
    for (BuildingController* building :
         ServiceLocator::GetBuildingManager()->GetBuildingControllersByType(type)) {
      if (building->GetBuildingPresenter()->GetBuildingGO()->GetName() == asset) return *building;
    }
    throw std::runtime_error("No building shows " + asset);
  }
  static BuildingController& FindNest() { return FindBuilding(BuildingType::Habitat, "hab_nest_01"); }
};

TEST_F(HomeMap, WhatDoesNotFitIntoThePurseStaysInTheHabitat) {
  Arrive(Server::Progress::Trained);
  BuildingController& nest = FindNest();
  BuildingInstance& instance = nest.GetBuildingInstance();
  instance.StartProducingTS -= 1'000'000;
  Play(0.2);
  const int capacity = nest.GetModel().GoldCapacity;
  ASSERT_EQ(nest.GetResourceAmount(), capacity);
  EXPECT_EQ(nest.GetStateMachine().GetCurrentStateId(), HabitatController::HabitatState::IDLE);

  GetCity().InitResources(GetCity().GetMaxCapacityForResource(Resource::Type::GOLD) - 10, 0, 0);
  EXPECT_EQ(nest.Collect(), capacity - 10);
  EXPECT_EQ(instance.StartProducingAmount, capacity - 10);
  EXPECT_EQ(nest.GetBuildingPresenter()->GetTooltipPanel(), nullptr);

  GetCity().InitResources(0, 0, 0);
  Press("hab_nest_01");
  Play(0.2);
  EXPECT_EQ(GetCity().GetGold(), capacity - 10);
  EXPECT_FALSE(nest.IsSelected()) << "the tap that collects doesn't select";
  EXPECT_EQ(nest.GetStateMachine().GetCurrentStateId(), HabitatController::HabitatState::PRODUCING);
  Play(0.6);
  Press("hab_nest_01");
  EXPECT_TRUE(nest.IsSelected()) << "and the next calm one isn't swallowed";
}

TEST_F(HomeMap, GoldThatIsMadeWhileABattleLoadsNeedsNoBubble) {
  Arrive(Server::Progress::Trained);
  FindNest().GetBuildingInstance().StartProducingTS -= 1'000'000;
  Play(0.2);
  ServiceLocator::GetGUIController()->Uninitialize();
  Events::ResourceUpdateEvent update;
  update.ResourceType = Model::Game::Resource::Type::GOLD;
  EXPECT_NO_THROW(Raise(update));
}

TEST_F(HomeMap, AnUpgradeEndsOnceAndTakesItsDragonsAlong) {
  Arrive(Server::Progress::Veteran);
  const auto& upgrades = Record<Events::BuildingUpgradeEvent>();
  BuildingController& old = FindNest();
  const int id = old.GetId();
  const BuildingController::Dragons dragons = old.GetDragons();
  old.OnConfirmUpgradeButtonPressed("test");
  old.OnConfirmUpgradeButtonPressed("test");
  EXPECT_EQ(GetCity().GetHammer(), 20 - old.GetModel().UpgradesTo->GetHammersPrice());

  old.FinishConstructOrUpgrade();
  old.SpeedUp();
  old.FinishConstructOrUpgrade();
  old.DirectUpgradeBuilding(0);
  Play(0.2);
  EXPECT_EQ(upgrades.size(), 1u);
  EXPECT_EQ(GetBuilding(id).GetModel().Level, 2);
  EXPECT_EQ(GetBuilding(id).GetDragons(), dragons);
  EXPECT_EQ(GetBuilding(id).GetBuildingPresenter()->GetBuildingGO()->GetName(), "hab_nest_01");
  EXPECT_EQ(FindNest().GetId(), id) << "the first of its name stays the first";

  GetBuilding(id).DirectUpgradeBuilding(GetCity().GetGems() + 1);
  EXPECT_EQ(upgrades.size(), 1u);
  GetBuilding(id).DirectUpgradeBuilding(GetCity().GetGems());
  EXPECT_EQ(GetBuilding(id).GetModel().Level, 3);
  EXPECT_EQ(GetCity().GetGems(), 0);
}

TEST_F(HomeMap, APopupGivesTheMapBackAfterItsBuildingWasReplaced) {
  Arrive(Server::Progress::Veteran);
  FindNest().OnInfoButtonPressed();
  FindNest().DirectUpgradeBuilding(0);
  Play(0.5);
  EXPECT_TRUE(ServiceLocator::GetBuildMapController()->IsInputDisabled());
  Press("Close");
  Play(1);
  EXPECT_FALSE(ServiceLocator::GetBuildMapController()->IsInputDisabled());
}

TEST_F(HomeMap, DiscoveredCardsMoveIn) {
  Arrive(Server::Progress::Trained);
  Press("hab_grotto_locked");
  See("Find this dragon's card*");

  UserData& player = *ServiceLocator::GetUserData();
  const Model::Game::GameData& game = *ServiceLocator::GetGameData();
  const BuildingController& habitat = FindBuilding(BuildingType::Habitat, "hab_grotto_locked");
  player.DiscoverUnit(game.GetDragons().FindByBuildingId(habitat.GetId())->Id, 1, {}, false, false);
  EXPECT_EQ(habitat.GetDragons().size(), 1u);
  EXPECT_TRUE(habitat.GetBuildingPresenter()->GetBuildingGO()->IsActive()) << "until the new model is there";

  const BuildingController& pedestal = FindBuilding(BuildingType::Spell, "bui_spell_rare_locked");
  const UnitBaseModel& spell = *game.GetSpells().FindByBuildingId(pedestal.GetId());
  player.DiscoverUnit(spell.Id, 1, {}, false, false);
  Play(1);
  EXPECT_EQ(habitat.GetBuildingPresenter()->GetBuildingGO()->GetName(), "hab_grotto_01");
  EXPECT_EQ(pedestal.GetBuildingPresenter()->GetBuildingGO()->GetName(), "bui_spell_rare");
  EXPECT_TRUE(pedestal.GetBuildingPresenter()->GetBuildingGO()->FindBelow(spell.GetName()));
}

TEST_F(HomeMap, ATutorialLeavesOneBuildingToTouchAndPointsAtIt) {
  Arrive(Server::Progress::Trained);
  BuildMapController& map = *ServiceLocator::GetBuildMapController();
  BuildingController& nest = FindNest();
  const auto* castle =
      map.GetHeadquarterController()->GetBuildingPresenter()->GetObject()->FindBelow<Engine::Collider>();
  map.DisableBuildingsId(nest.GetId());
  map.BuildingsToPlace.emplace_back(&nest);
  nest.SetIsPlaceEnabled(true);
  See("arrow/picture");
  EXPECT_FALSE(castle->IsEnabled());

  map.EnableBuildings();
  EXPECT_FALSE(Sees("arrow/picture"));
  EXPECT_TRUE(castle->IsEnabled());
}

TEST_F(HomeMap, ABuildingSiteGivesWayToTheModelAgain) {
  Arrive(Server::Progress::Trained);
  BuildingPresenter& view = *FindNest().GetBuildingPresenter();
  const Ref<SceneObject> model = view.GetBuildingGO();
  view.StartConstruction(Quarrow::Utils::TimeUtils::GetTimestamp(), 600, 0);
  See("BuildingProgressBar/Label");
  EXPECT_FALSE(model->GetChild(0)->IsActive());
  view.EndConstruction();
  Play(0.2);
  EXPECT_EQ(view.GetBuildingGO(), model.Get());
  EXPECT_TRUE(model->GetChild(0)->IsActive());
  EXPECT_FALSE(view.GetObject()->FindBelow("fx_construction(Clone)"));
}

TEST_F(HomeMap, ABuildingShowsHowFullItIsInGreyAndUnderAPicture) {
  Arrive(Server::Progress::Trained);
  BuildingPresenter& view = *FindNest().GetBuildingPresenter();
  for (int level = 0; level < 4; level++)
    Engine::Create("hab_nest_01_fill" + std::to_string(level), view.GetBuildingGO());
  view.LinkFillLevels();
  const auto findShown = [&] {
    std::string shown;
    for (const SceneObject* child : view.GetBuildingGO()->GetChildren()) {
      if (child->GetName().starts_with("hab_nest_01_fill") && child->IsActive())
        shown += child->GetName().back();
    }
    return shown;
  };
  for (const auto& [share, shown] : {std::pair(0.f, "0"), {0.5f, "2"}, {1.f, "3"}}) {
    view.UpdateFillLevel(Resource::Type::GOLD, share);
    EXPECT_EQ(findShown(), shown) << share;
  }

  const auto* renderer = view.GetBuildingGO()->FindBelow<Engine::ModelRenderer>();
  const auto own = renderer->GetSharedMaterials().front();
  view.SetLockHabitatMaterials();
  EXPECT_NE(renderer->GetSharedMaterials().front()->GetShader(), own->GetShader());
  view.SetColourHabitatMaterials();
  EXPECT_EQ(renderer->GetSharedMaterials().front(), own);

  BuildingPresenter& castle =
      *ServiceLocator::GetBuildMapController()->GetHeadquarterController()->GetBuildingPresenter();
  castle.ShowTextureTooltip("hab_nest_thumb", TileMap::TooltipState::PRODUCING, true);
  const auto* picture =
      Engine::Require(castle.GetTooltipPanel())->GetObject()->FindBelow<Picture>(Engine::Search::Everything);
  PlayUntil([&] { return Engine::Require(picture)->GetTexture() != nullptr; });
}

TEST_F(HomeMap, AViewerShowsADragonWithItsEggAndThenABuilding) {
  Arrive(Server::Progress::Trained);
  auto& viewer = *Engine::Copy(*Engine::TemplateReader(Engine::Assets::Get())
                                    .Read(Engine::Data::Parse(R"({
    "position": [0, 500, 0], "DragonOrbit": {}, "children": [
      {"name": "CameraDragonOrbit", "Camera": {}, "CameraOrbitSmooth": {}}, {"name": "DragonBase"},
      {"name": "DragonThumb", "Picture": {}}, {"name": "EggThumb", "Picture": {}}]})",
                                                              "viewer")))
                      ->Get<DragonOrbit>();
  const SceneObject& object = *viewer.GetObject();
  const auto& camera = *object.FindBelow<Engine::Camera>();
  EXPECT_FALSE(camera.IsEnabled());

  DragonInstance& dragon = *ServiceLocator::GetUserData()->GetDragonDictionary().begin();
  viewer.Show(std::static_pointer_cast<DragonInstance>(dragon.shared_from_this()));
  EXPECT_TRUE(camera.IsEnabled());
  const auto* figure = object.FindBelow<CreatureController>();
  PlayUntil([&] { return !figure->IsLoading() && object.FindChild("DragonBase")->GetChildCount() == 1; });
  Play(1);
  EXPECT_TRUE(object.FindChild("DragonThumb")->Get<Picture>()->GetTexture());
  EXPECT_TRUE(object.FindChild("EggThumb")->Get<Picture>()->GetTexture());
  EXPECT_EQ(figure->GetTransform().GetLocalPosition(), Vector3());
  viewer.PlayAnimation(CreatureController::Animation::Run);
  EXPECT_EQ(figure->GetSpeed(), 10);

  viewer.Hide();
  Play(0.5);
  EXPECT_FALSE(object.FindBelow<CreatureController>());
  EXPECT_FALSE(camera.IsEnabled());
  viewer.Show(&FindNest().GetBuildingInstance());
  PlayUntil([&] { return object.FindChild("hab_nest_01") != nullptr; });
}

TEST_F(HomeMap, WhatStandsOnTheMapKnowsWhetherItsBundlesAreThere) {
  Arrive(Server::Progress::Trained);
  ResourceManagement::DownloadableGameEntities arriving =
      ServiceLocator::GetDragonManager()->GetDownloadableGameEntities();
  arriving.push_back(&FindNest());
  EXPECT_EQ(FindNest().GetBundleNames(), std::vector<std::string>{"hab_nest_01"});
  PlayUntil([&] {
    return std::ranges::all_of(arriving, [](const auto* entity) {
      return entity->GetDownloadState() == ResourceManagement::EDownloadState::Downloaded;
    });
  });

  struct Entity : ResourceManagement::IDownloadableGameEntity {
    explicit Entity(std::vector<std::string> bundles) : Bundles(std::move(bundles)) {}
    std::vector<std::string> GetBundleNames() const override { return Bundles; }
    std::vector<std::string> Bundles;
  } bare({}), partial({"hab_nest_01", "not_yet_made"});
  ResourceManagement::DownloadableGameEntities present = arriving;
  present.insert(present.begin(), {&bare, &partial});
  ResourceManagement::FilterNotCachedOrLocalDownloadableGameEntities(present);
  EXPECT_EQ(present, arriving);
}

TEST_F(HomeMap, CloudsLieOverTheLeaguesAheadWhateverTheirIds) {
  Arrive(Server::Progress::Trained);
  auto& leagues = ServiceLocator::GetGameData()->GetLeagues();
  for (const auto& league : leagues.GetLeaguesDataList()) const_cast<int&>(league.Id) += 400;
  const auto clouds = Make<BuildmapCloudsController>();
  clouds->InitClouds();
  Play(1);
  for (bool isAhead = false; const auto& cloud : leagues.LeagueCloudsDataList) {
    const auto& [x, y, z] = cloud.PositionCloud;
    EXPECT_EQ(clouds->Hides({float(x), float(y), float(z)}), std::exchange(isAhead, true))
        << cloud.LeagueNameId;
  }
}

TEST_F(HomeMap, ALinkWaitsForATutorialAndOpensOnce) {
  Arrive(Server::Progress::Trained);
  DeepLink& link = DeepLink::GetInstance();
  BuildingController& castle = *ServiceLocator::GetBuildMapController()->GetHeadquarterController();
  link.PrepareDeepLink("townhall");
  link.PrepareDeepLink("elsewhere");
  for (const bool isTutorialRunning : {true, false}) {
    link.IsTutorialRunning = {this, [isTutorialRunning] { return isTutorialRunning; }};
    Raise(Events::IntroFinishedEvent());
    Play(2);
    EXPECT_EQ(castle.IsSelected(), !isTutorialRunning);
    EXPECT_EQ(link.IsThereDeepLink(), isTutorialRunning);
  }

  // From the background, it is dropped while a screen is open.
  castle.OnInfoButtonPressed();
  link.NoteBackground();
  link.PrepareDeepLink("vuzazozuzar");
  EXPECT_FALSE(link.IsThereDeepLink());
}

TEST_F(HomeMap, AVisitorCollectsNothingAndComesBack) {
  Arrive(Server::Progress::Trained);
  FindNest().GetBuildingInstance().StartProducingTS -= 1'000'000;
  const auto visited =
      Model::Persistence::AttrConverters::UserDataAttrConverter::ToAttr(*ServiceLocator::GetUserData());
  const auto& loads = Record<Events::MapLoadedEvent>();
  GameManager::GetInstance()->VisitOtherPlayersIsland(*visited);
  PlayUntil([&] { return loads.size() == 1; });
  AwaitMap();
  EXPECT_FALSE(Sees("TooltipPanel/Background"));
  Press("hab_nest_01");
  EXPECT_TRUE(FindNest().IsSelected());
  EXPECT_EQ(FindNest().GetResourceAmount(), FindNest().GetModel().GoldCapacity);
  EXPECT_EQ(FindNest().GetButtons().size(), 1u);

  GameManager::GetInstance()->ReturnToIsland();
  PlayUntil([&] { return loads.size() == 2; });
  See("TooltipPanel/Background");
}

}  // namespace
}  // namespace KT::BuildMap
