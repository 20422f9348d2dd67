#include "engine/core/Files.h"
#include "engine/render/Texture.h"
#include "engine/scene/World.h"
#include "engine/ui/TweenPlayer.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Sprite.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/core/platform/PathsManager.h"
#include "framework/map/camera/CameraManager.h"
#include "framework/services/support/IHelpshift.h"
#include "game/creatures/CreatureController.h"
#include "game/events/CardEvents.h"
#include "game/events/ChestEvents.h"
#include "game/events/HudEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/hud/MapHud.h"
#include "game/hud/bottom/BottomPanelButtons.h"
#include "game/hud/bottom/BottomPanelViewController.h"
#include "game/hud/crosspromotion/KTCrossPromotionManager.h"
#include "game/hud/particles/CollectParticle.h"
#include "game/hud/particles/ResourceParticles.h"
#include "game/hud/widgets/ResourceHUDWidget.h"
#include "game/map/buildings/BuildingController.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/map/popups/BuildingInfoPopups.h"
#include "game/map/popups/PopupRebuildViewController.h"
#include "game/map/popups/PopupUpgradeHabitatViewController.h"
#include "game/map/popups/PopupUpgradeHeadquarterViewController.h"
#include "game/map/scene/BuildMapController.h"
#include "game/map/sequences/DiscoverUnitManager.h"
#include "game/map/sequences/UnlockLeagueManager.h"
#include "game/model/GameData.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/economy/CurrencyConverter.h"
#include "game/model/levels/XPModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/UnitCardData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/City.h"
#include "game/player/city/MapBuildings.h"
#include "game/player/progress/DonationsModel.h"
#include "game/popups/resources/ResourcePopups.h"
#include "game/services/GameFunctionalityConfiguration.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/input/ButtonManager.h"
#include "game/ui/root/GUIController.h"
#include "tests/client/RunningClient.h"

namespace KT {
namespace {

using Type = Model::Game::Resource::Type;

class HomeHud : public RunningClient {
 protected:
  HomeHud() {
    Start(Server::Progress::Veteran);
    See("ZIZButton", 60);
  }

  static GUIController& Gui() { return *ServiceLocator::GetGUIController(); }
  static Model::User::UserData& Player() { return *ServiceLocator::GetUserData(); }
  static Model::User::City& Home() { return Player().GetCity(); }
  static void PressBack() { ServiceLocator::GetButtonManager()->ExecuteCallback(); }

  void ExpectTheMapBack() {
    See("ZIZButton");
    Play(0.5);
    EXPECT_FALSE(Gui().IsAnyViewOpen());
    EXPECT_FALSE(ServiceLocator::GetBuildMapController()->IsInputDisabled());
    EXPECT_FALSE(ServiceLocator::GetButtonManager()->IsBackButtonLocked());
  }
};

TEST_F(HomeHud, ABuildingsRowTakesThePlaceOfTheRestingButtons) {
  std::string pressed;
  const auto button = [&](std::string name, int order) {
    const auto data = std::make_shared<ActionButtonData>();
    data->ActionText = name;
    data->SpriteName = "ic-info";
    data->Order = order;
    data->ClickCallback = {this, [&pressed, name] { pressed = name; }};
    return data;
  };
  BottomPanelViewController& bar = *ServiceLocator::GetMapHud()->GetBottomPanelController();
  bar.ShowButtons({button("Old", 0)}, {"First", nullptr});
  Play(0.2);
  bar.ShowButtons({button("Right", 10), button("Left", -100)}, {"Second", nullptr});
  Play(1);
  EXPECT_TRUE(Sees("Second"));
  EXPECT_FALSE(Sees("Old") || Sees("ZIZButton"));
  EXPECT_EQ(Gui().FindUIElement(UIElementType::ShopButton, nullptr), nullptr);
  bar.ShowButtons({button("Right", 10), button("Left", -100)}, {"Third", nullptr});
  EXPECT_EQ(Get("BuildingDescriptionLabel").Get<Label>()->GetAlpha(), 1) << "its words change in place";
  Play(1);
  Press("ActionButton");
  EXPECT_EQ(pressed, "Left");

  // A free place among dragons has no kind of its own.
  using BuildMap::UI::HUD::Presenters::BottomPanelButtonViewPresenter;
  BottomPanelButtonViewPresenter::CreateDragonEmpty(button("Free", 0), *Get("ActionButton").GetParent())
      .ShowWithoutTransition();
  Press("DragonEmptyButton/hollow");
  EXPECT_EQ(pressed, "Free");
  Engine::Destroy(&Get("DragonEmptyButton"));

  bar.HideButtons();
  Play(1);
  EXPECT_FALSE(Sees("ActionButton") || Sees("Third"));
  ExpectTheMapBack();
}

TEST_F(HomeHud, TheLeaguesLetGoOfTheBuildingThatIsSelected) {
  // After a battle, a quick tap finds one before they come up.
  ServiceLocator::GetBuildMapController()->GetHeadquarterController()->Select();
  ServiceLocator::GetMapHud()->GetBottomPanelController()->OpenLeagues();
  See("battleBtn");
  Play(1);
  PressBack();
  ExpectTheMapBack();
}

TEST_F(HomeHud, BadgesTellOfFullManaAndOfAnswersFromSupport) {
  EXPECT_FALSE(Sees("containerExtraMana") || Sees("csBadge"));
  Service<Model::User::DonationsModel>()->SetManaBonus(50);
  See("containerExtraMana");
  EXPECT_EQ(Read("containerExtraMana"), "+3");
  struct Support : Quarrow::Helpshift::EmptyHelpshift {
    int GetPendingNotificationsCount() const override { return 2; }
  } support;
  const Provided<Quarrow::Helpshift::IHelpshift> provided(&support);
  for (const bool isFirst : {true, false}) {
    Raise(Events::UpdateCustomerSupportBadgeEvent());
    See("csBadge");
    EXPECT_EQ(Sees("csTooltip/bubble"), isFirst);
    Play(5);
  }
}

TEST_F(HomeHud, ALockedChestIsGreenWhileNoOtherIsUnlockingOrReady) {
  const auto getLook = [] { return Get("Slot3/lockedButtonSprite").Get<Engine::Sprite>()->GetSprite(); };
  EXPECT_EQ(getLook(), "bt-brown");
  auto& chests = Player().GetChests();
  std::erase_if(chests, [](const auto& chest) { return chest->SlotId == 1; });
  Raise(Events::LateChestEvent());
  EXPECT_EQ(getLook(), "bt-green");
  std::ranges::find(chests, 2, [](const auto& chest) { return chest->SlotId; })->get()->UnlockChest();
  Raise(Events::LateChestEvent());
  EXPECT_EQ(getLook(), "bt-brown");
}

TEST_F(HomeHud, ACampaignsIconOpensItsBannersAndOutlastsOtherScreens) {
  namespace PathsManager = Quarrow::Utils::PathsManager;
  // It has been downloaded before.
  const std::string picture = Engine::Texture(2, 1, std::vector<std::uint8_t>(8)).EncodePng();
  ASSERT_TRUE(Engine::WriteFile(
      PathsManager::Combine(PathsManager::TemporaryDataPath(), "xpromo/picture.png"), picture));
  const auto campaign = Quarrow::Attributes::JsonAttrParser().ParseString(R"({
    "show_icon": true, "icon_src": "http://ads.test/picture.png", "popup_title": "http://ads.test/picture.png",
    "aspect_ratio": 2, "popup_height_factor": 1.5, "banners": {}})");
  ServiceLocator::GetCrossPromotionManager()->Init(*campaign->AsDic());
  ServiceLocator::GetCrossPromotionManager()->Start();
  Press("CrossPromoBtn");
  Play(0.5);
  Press("PopupCrossPromo/Close");
  ExpectTheMapBack();
  Press("DeckBtn");
  Press("DeckView/Close");
  See("CrossPromoBtn");
}

TEST_F(HomeHud, AScreensOwnCounterFollowsThePurseWhileItIsShown) {
  using Counter = BuildMap::UI::HUD::Controllers::ResourceHUDWidgetViewController;
  SceneObject& place = *Engine::Create("place", Engine::FindObject("UI Root"));
  place.Add<Panel>()->SetDepth(900);
  const auto gold = Make<Counter>(Player(), Type::GOLD, *place.Add<Widget>());
  int presses = 0;
  gold->ObtainMoreResourcesButtonClicked.Add({this, [&] { presses++; }});
  for (const int purse : {20500, 21000}) {
    gold->ShowView();
    Home().AddResources(Type::GOLD, 500, {"Collect"});
    Play(1.5);
    EXPECT_EQ(Read("GoldHUDWidget"), std::to_string(purse));
    Press("GoldHUDWidget/plus");
    gold->HideView();
    EXPECT_FALSE(Sees("GoldHUDWidget"));
  }
  EXPECT_EQ(presses, 2);
}

TEST_F(HomeHud, FlyingPiecesAreLimitedAndAllCountedOff) {
  ResourceParticles::CollectParticlesFromWorld(Type::GOLD, {}, 30);
  EXPECT_EQ(CollectParticle::GetCount(), 2);
  for (const Type type : {Type::GEMS, Type::CARD, Type::XP, Type::HAMMER})
    ResourceParticles::CollectParticlesFromUI(type, {}, 1000, 0);
  EXPECT_EQ(CollectParticle::GetCount(), 30);
  // These never arrive.
  Engine::Destroy(Engine::FindObject("UI Root/HUD/Top/Particles container"));
  Play(2.1);
  EXPECT_EQ(CollectParticle::GetCount(), 0);
}

TEST_F(HomeHud, MissingGoldIsBoughtForGemsAndTheHabitatIsUpgraded) {
  const auto habitat =
      Home().GetBuildings().FindByType(Model::Game::Buildings::BuildingType::Habitat)[0]->shared_from_this();
  auto& next = const_cast<Model::User::BuildingModel&>(*habitat->ModelRef->UpgradesTo);
  next.GoldCost = Model::Game::Resource(Type::GOLD, Home().GetGold() + 350);
  Home().PayEconomicResource(Type::HAMMER, Home().GetHammer(), {});
  int upgrades = 0;
  const auto popup = Make<PopupUpgradeHabitatViewController>(habitat);
  popup->OnGoldUpgrade.Add({this, [&] { upgrades++; }});
  popup->ShowView();
  Press("UpgradeButton");
  See("Not enough hammers*");

  Home().AddResources(Type::HAMMER, next.GetHammersPrice(), {});
  const int gems = Model::User::City::GetCurrencyConversion().ResourceToGems(Type::GOLD, 350);
  Home().PayEconomicResource(Type::GEMS, Home().GetGems() - gems, {});
  Press("UpgradeButton");
  See("350 ?");
  Press("GemsButton");
  EXPECT_EQ(upgrades, 1);
  EXPECT_EQ(Home().GetGems(), 0);
  ExpectTheMapBack();
  Play(1.5);
  EXPECT_EQ(Read("gold/Label"), std::to_string(next.GetGoldPrice()));

  popup->ShowView();
  Press("UpgradeButton");
  EXPECT_EQ(upgrades, 2) << "exactly the price is enough";
}

TEST_F(HomeHud, AWorkIsFinishedForItsGemsOrNotAtAll) {
  BuildMap::Services::BuildingManager& map = *ServiceLocator::GetBuildingManager();
  const int id = Home().GetBuildings().FindByType(Model::Game::Buildings::BuildingType::Habitat)[0]->Id;
  // The first levels are free to finish.
  while (map.GetMapBuildingById(id)->GetModel().Level < 3)
    map.GetMapBuildingById(id)->DirectUpgradeBuilding(0);
  Home().AddResources(Type::HAMMER, 1000, {});
  map.GetMapBuildingById(id)->OnConfirmUpgradeButtonPressed("");
  const int cost = map.GetMapBuildingById(id)->GetBuildingInstance().GetCostSpeedUpUpgrading();
  ASSERT_GT(cost, 0);
  for (const int gems : {cost - 1, cost}) {
    Home().PayEconomicResource(Type::GEMS, Home().GetGems(), {});
    Home().AddResources(Type::GEMS, gems, {});
    ShortagePrompts::ShowSpeedUpPanel(*map.GetMapBuildingById(id));
    Play(0.5);
    Press("PopupOutOfResources/GemsButton");
    Play(0.5);
    EXPECT_EQ(Home().GetGems(), gems == cost ? 0 : gems);
    EXPECT_EQ(map.GetMapBuildingById(id)->GetModel().Level, gems == cost ? 4 : 3);
    if (gems == cost) break;
    See("KTShopView");
    PressBack();
    Play(1);
  }
  ExpectTheMapBack();
}

TEST_F(HomeHud, TheBackKeyClosesEachPopupAndOnlyThat) {
  const auto castle = Home().GetBuildings().Headquarter;
  const auto habitat =
      Home().GetBuildings().FindByType(Model::Game::Buildings::BuildingType::Habitat)[0]->shared_from_this();
  const std::shared_ptr<BaseViewController> popups[] = {
      Make<PopupInfoNoBarsViewController>(castle),
      Make<PopupInfoViewController>(habitat),
      Make<PopupUpgradeViewController>(habitat, PopupUpgradeViewController::Choices()),
      Make<PopupRebuildViewController>(habitat, Player()),
      Make<PopupOutOfWorkersViewController>(5, Callback<void()>()),
      Make<PopupConfirmResourcesViewController>(5, Callback<void()>()),
      Make<PopupBuyResourcesController>(ResourceDeal{Type::GOLD, Type::GEMS, 1000, 50, "ic-offer-01"},
                                        "HUD_SHOP_TAB_GOLD_KEY", Callback<void()>()),
      Make<PopupUpgradeHeadquarterViewController>(castle)};
  for (const auto& popup : popups) popup->ShowView();

  // One that a tutorial keeps open keeps its place too.
  const auto features = ServiceLocator::GetGameFunctionalityConfiguration();
  features->SetFunctionalityEnabled(GameFunctionalityType::CloseButton, false);
  PressBack();
  features->SetFunctionalityEnabled(GameFunctionalityType::CloseButton, true);
  for (auto popup = std::rbegin(popups); popup != std::rend(popups); ++popup) {
    EXPECT_TRUE((*popup)->IsShown());
    PressBack();
    EXPECT_FALSE((*popup)->IsShown());
  }
  ExpectTheMapBack();
}

TEST_F(HomeHud, AScreenThatOpensAnotherBeforeItClosesLeavesTheBackKeyToIt) {
  std::string heard;
  BackAction profile;
  BackAction alliance;
  profile.Take({this, [&] { heard += "profile "; }});
  alliance.Take({this, [&] { heard += "alliance "; }});
  profile.Release();
  PressBack();
  alliance.Release();
  EXPECT_EQ(heard, "alliance ");
  ExpectTheMapBack();
}

TEST_F(HomeHud, ANewLevelWaitsForTheLeaguesSequence) {
  const auto& ends = Record<Events::LeagueUnlockedEvent>();
  Service<AnimationManager>()->GetBuilder<UnlockLeagueManager>().PutUnitsInMap({});
  const int level = Player().GetLevel();
  Player().AddExp(200, {}, true);
  See("LeagueUnlocked");
  EXPECT_FALSE(Sees("PopupUpgradeCastle"));
  See("PopupUpgradeCastle/Continue");
  EXPECT_EQ(ends.size(), 1u);
  EXPECT_EQ(Read("level/number"), std::to_string(level + 1));
  Press("PopupUpgradeCastle/Continue");
  Press("LeagueUnlocked/Continue");
  ExpectTheMapBack();
  EXPECT_EQ(Read("levelLabel"), std::to_string(level + 1));
}

TEST_F(HomeHud, ANewLevelEndsWithoutItsPopupWhichARestartCloses) {
  const auto& levels = ServiceLocator::GetGameData()->GetXPModel().XPLevels;
  // Before the fireworks, before the elements, before the health counts, and before the button.
  for (const double moment : {0., 0.55, 2., 3.4}) {
    Player().AddExp(levels.GetExperienceToNextLevel(Player().GetLevel()), {}, true);
    See("PopupUpgradeCastle");
    Play(moment);
    Engine::Destroy(&Get("PopupUpgradeCastle"));
    PlayUntil([] { return !Service<AnimationManager>()->IsAnyAnimationActivated(); });
  }
}

TEST_F(HomeHud, NewLevelsThatAreCelebratedOverTheShopGiveTheMapBack) {
  const auto& levels = ServiceLocator::GetGameData()->GetXPModel().XPLevels;
  Press("ShopButton");
  for (int i = 0; i < 2; i++) {
    Player().AddExp(levels.GetExperienceToNextLevel(Player().GetLevel()), {}, true);
    Press("PopupUpgradeCastle/Continue");
    Play(1);
  }
  Press("KTShopView/Close");
  ExpectTheMapBack();
}

TEST_F(HomeHud, TheTitlesOfOtherLeaguesHangStraight) {
  Press("ZIZButton");
  Play(1);
  int resting = 0;
  for (const auto* swing : Get("LeagueNRewardsView").FindAllBelow<Engine::TweenRotation>()) {
    if (swing->IsEnabled()) continue;
    EXPECT_NEAR(swing->GetValue().Z, 0, 0.01f);
    resting++;
  }
  EXPECT_GT(resting, 0);
}

TEST_F(HomeHud, ANewLevelThatIsCelebratedOverTheSearchLeavesTheBackKeyToIt) {
  Press("ZIZButton");
  Press("battleBtn");
  See("About *");
  // The search would be over before the celebration.
  IsBackendStalled = true;
  Player().AddExp(200, {}, true);
  Press("PopupUpgradeCastle/Continue");
  EXPECT_TRUE(ServiceLocator::GetButtonManager()->IsBackButtonLocked());
  Press("SearchOpponent/Cancel");
  IsBackendStalled = false;
  Press("LeagueNRewardsView/Close");
  ExpectTheMapBack();
}

TEST_F(HomeHud, ANewDragonIsSeenFromTheMeteorsImpactOnAndEndsInTheDeck) {
  Model::User::UserData::CardDataList cards;
  Player().GetUnitsCardData(cards, {.GetNotOwned = true});
  const auto& model = *(*std::ranges::find_if(cards, &Model::User::UnitCardData::IsDragonCard))->UnitModel;
  Player().DiscoverUnit(model.Id, 1, {}, true, true);
  const auto& handOvers = Record<Events::DiscoverUnitAnimationFinishEvent>();
  const auto& ends = Record<Events::OnCardDisoveredShown>();
  Service<AnimationManager>()->GetBuilder<DiscoverUnitManager>().InitAnimationUnit(
      {Player().GetUnitCardData(model)}, true);
  const auto getSize = [&] {
    const auto& dragons =
        ServiceLocator::GetBuildingManager()->GetMapBuildingById(model.BuildingId)->GetDragons();
    return dragons.front()->GetDragonGameObject()->GetTransform().GetLocalScale().X;
  };
  Play(2);
  EXPECT_EQ(getSize(), 0);
  EXPECT_TRUE(ServiceLocator::GetBuildMapController()->IsInputDisabled());
  PlayUntil([&] { return !handOvers.empty(); });
  EXPECT_GT(getSize(), 0);
  EXPECT_TRUE(ServiceLocator::GetButtonManager()->IsBackButtonLocked());
  PlayUntil([&] { return !ends.empty(); });
  EXPECT_FALSE(ServiceLocator::GetButtonManager()->IsBackButtonLocked());
  EXPECT_FALSE(Service<AnimationManager>()->IsAnyAnimationActivated());
}

TEST_F(HomeHud, ANewCardThatLivesUnderACloudLeavesTheCameraWhereItIs) {
  const auto& tower = *ServiceLocator::GetGameData()->FindUnitByNameId("Sniper");
  Player().DiscoverUnit(tower.Id, 1, {}, true, true);
  const auto& camera = Quarrow::TileMap::Camera::CameraManager::GetEnabledCamera()->GetTransform();
  const Vector3 before = camera.GetPosition();
  const auto& ends = Record<Events::OnCardDisoveredShown>();
  Service<AnimationManager>()->GetBuilder<DiscoverUnitManager>().InitAnimationUnit(
      {Player().GetUnitCardData(tower)}, true);
  PlayUntil([&] { return !ends.empty(); });
  EXPECT_TRUE(Sees("DeckView"));
  EXPECT_EQ((camera.GetPosition() - before).GetLength(), 0);
}

}  // namespace
}  // namespace KT
