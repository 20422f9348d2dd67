#include <regex>

#include "engine/audio/Audio.h"
#include "engine/input/Input.h"
#include "engine/render/Renderer.h"
#include "engine/scene/World.h"
#include "framework/attributes/AttrDic.h"
#include "game/cards/deck/DeckSelectObjectController.h"
#include "game/cards/detail/VuzazozuzarDragonDetailViewController.h"
#include "game/cards/levelup/LevelUpManager.h"
#include "game/events/ChestEvents.h"
#include "game/hud/HUDBuildMapController.h"
#include "game/hud/MapHud.h"
#include "game/model/GameData.h"
#include "game/model/cards/UnitUtils.h"
#include "game/model/combat/ZIZBehaviorSetModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/levels/XPModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/player/city/City.h"
#include "game/player/saved/UserDataAttrConverter.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"
#include "tests/client/RunningClient.h"

namespace KT {
namespace {

using Currency = Model::Game::Resource::Type;

class CardScreens : public RunningClient {
 protected:
  void SetUp() override {
    Start(Server::Progress::Veteran);
    See("ZIZButton", 60);
  }

  static Model::User::UserData& Player() { return *ServiceLocator::GetUserData(); }
  static HUDBuildMapController& Hud() { return *ServiceLocator::GetMapHud()->GetHud(); }
  static SharedCard Card(const char* type) {
    return Player().GetUnitCardData(*ServiceLocator::GetGameData()->FindUnitByNameId(type));
  }
  static auto OpenDetail(const SharedCard& card) {
    return Hud().OpenGenericDetailFromSomePlace(card->UnitModel, nullptr, OpenedDetailViewFrom::MAP);
  }
  void CloseCelebration() {
    Engine::Input::Get().ReportTouch(0, Engine::TouchPhase::Began, {});
    RunFrame();
    Release();
    PlayUntil([] { return !Sees("LevelUp"); });
  }
};

TEST_F(CardScreens, EveryCardHasDetailsThatMakeSenseAndAFigure) {
  const auto& opened = Record<Events::OpenVuzazozuzarDragonViewEvent>();
  const std::regex absurd(R"(_KEY|\{\d|^$|^-\d+$|^0(\.0)?( |s?$)|\d{6})");
  const std::regex markUp(R"(\[\w{8}\]|\[-\])");
  SharedCards cards;
  Player().GetUnitsCardData(cards, {});
  for (const SharedCard& card : cards) {
    SCOPED_TRACE(card->UnitModel->Type);
    const auto detail = OpenDetail(card);
    PlayUntil([&] { return !opened.empty() && opened.back().DragonCreatureType == card->UnitModel->Type; });
    for (const Label* label : Get("DetailView/paper").FindAllBelow<Label>())
      EXPECT_FALSE(std::regex_search(std::regex_replace(label->GetText(), markUp, ""), absurd))
          << label->GetObject()->GetName() << ": " << label->GetText();
    const Planet3DPresenter& stage = *Get("FeedScreen").Get<Planet3DPresenter>();
    PlayUntil([&] {
      if (!card->IsDragonCard()) return stage.GetDummyPosition()->GetChildCount() > 1;
      return stage.GetUnitObjects().back()->GetTransform().GetLocalScale().X > 0;
    });
    detail->HideView();
  }
}

TEST_F(CardScreens, TheMapsTuneGoesOnWhileDetailsOpen) {
  const auto tune = Engine::AudioPlayer::Get()->GetSounds().front();
  ASSERT_TRUE(tune->IsMusic());
  OpenDetail(Card("EmberRain"));
  Play(1);
  EXPECT_FALSE(tune->IsDone());
}

TEST_F(CardScreens, MissingGoldIsBoughtForALevelUp) {
  const SharedCard card = Card("fire_01");
  Model::User::City& city = Player().GetCity();
  const int gems = city.GetCurrentCapacityForResource(Currency::GEMS);
  city.PayEconomicResource(Currency::GOLD, city.GetCurrentCapacityForResource(Currency::GOLD) - 1, {});
  OpenDetail(card);
  Press("tryToUpgradeBtn");
  Play(1);
  EXPECT_EQ(card->UnitInstance->Level, card->Level);
  Press("PopupOutOfResources/GemsButton");
  See("tapToContinue");
  EXPECT_EQ(card->UnitInstance->Level, card->Level + 1);
  EXPECT_LT(city.GetCurrentCapacityForResource(Currency::GEMS), gems);
}

TEST_F(CardScreens, ANewLevelsExperienceIsSavedBeforeItsCelebrationEnds) {
  namespace UserDataAttrConverter = Model::Persistence::AttrConverters::UserDataAttrConverter;
  const auto getSaved = [] { return UserDataAttrConverter::ToAttr(Player())->Get<int>("TotalExperience"); };
  const int before = getSaved();
  OpenDetail(Card("Dewdrops"));
  Press("tryToUpgradeBtn");
  See("tapToContinue");
  const int during = getSaved();
  EXPECT_GT(during, before);
  CloseCelebration();
  EXPECT_EQ(getSaved(), during);
  EXPECT_EQ(Player().GetTotalExperience(), during);
}

TEST_F(CardScreens, NoExperienceIsPromisedAtThePlayersLastLevel) {
  OpenDetail(Card("Dewdrops"));
  See("tryToUpgradeBtn");
  EXPECT_TRUE(Sees("containerXP"));
  const auto& levels = ServiceLocator::GetGameData()->GetXPModel().XPLevels;
  Player().SetLevel(levels.GetCount() - 1);
  Player().SetExperience(levels.GetExperienceToNextLevel(Player().GetLevel()) - 1);
  Press("tryToUpgradeBtn");
  See("tapToContinue");
  CloseCelebration();
  EXPECT_EQ(Player().GetLevel(), levels.GetCount());
  EXPECT_TRUE(Sees("tryToUpgradeBtn"));
  EXPECT_FALSE(Sees("containerXP"));
}

TEST_F(CardScreens, ADragonCanGainALevelOnItsOwnStage) {
  const SharedCard card = Card("Dewdrops");
  const auto detail = std::dynamic_pointer_cast<VuzazozuzarDragonDetailViewController>(OpenDetail(card));
  PlayUntil([] {
    return Sees("FeedScreen") && !Get("FeedScreen").Get<Planet3DPresenter>()->GetUnitObjects().empty();
  });
  Play(1);
  card->UnitInstance->Level++;
  detail->EvolveUnit();
  EXPECT_EQ(Read("cardAnchorPoint/levelLabel"), "Level 2");
  EXPECT_EQ(Read("evolveUnitProgressBar"), std::to_string(card->UnitInstance->NumCards) + "/" +
                                               std::to_string(card->UnitInstance->GetCardsForNextLevel()));
  namespace UnitUtils = Model::Game::User::UnitUtils;
  EXPECT_TRUE(Sees(UnitUtils::GetStatStr(UnitUtils::EUnitStatType::HP, *card->UnitModel, 2) + "  +*"));
}

TEST_F(CardScreens, DragonsMayCelebrateInAViewOfTheirOwn) {
  OpenDetail(Card("Dewdrops"));
  See("tryToUpgradeBtn");
  const Engine::Camera& camera = *Engine::Find<BuildMap::Cameras::CameraOrbitSmoothFeed>()->GetCamera();
  const float usual = camera.GetFieldOfView();
  Service<AnimationManager>()->GetBuilder<LevelUpManager>().InitCameraOrbitValues({}, {}, usual / 2, {});
  Press("tryToUpgradeBtn");
  See("tapToContinue");
  EXPECT_EQ(camera.GetFieldOfView(), usual / 2);
  CloseCelebration();
  EXPECT_EQ(camera.GetFieldOfView(), usual);
}

TEST_F(CardScreens, TheTitlesOfANewLevelLeaveTheDragonsFaceFree) {
  OpenDetail(Card("Candlewyrm"));
  See("tryToUpgradeBtn");
  Play(2);
  const Engine::Camera& camera = *Engine::Find<BuildMap::Cameras::CameraOrbitSmoothFeed>()->GetCamera();
  CreatureController& dragon = *Get("FeedScreen").Get<Planet3DPresenter>()->GetUnitObjects().front();
  const auto getFaceHeight = [&] { return camera.WorldToView(dragon.GetHeadPosition()).Y; };
  const float usual = getFaceHeight();
  Press("tryToUpgradeBtn");
  See("tapToContinue");
  const SceneObject& title = Get("LevelUp/levelDragon");
  EXPECT_LT(
      getFaceHeight(),
      GUIController::GetCameraForUIElement(title)->WorldToView(title.GetTransform().GetPosition()).Y - 0.1f);
  CloseCelebration();
  Play(2);
  EXPECT_NEAR(getFaceHeight(), usual, 0.02f);
}

TEST_F(CardScreens, ADragonWithoutAGroupAppearsAlone) {
  const SharedCard card = Card("Tideguards");
  auto& behaviour = const_cast<Model::Game::ZIZCombat::ZIZBehaviorSetModel&>(
      dynamic_cast<const Model::User::DragonModel&>(*card->UnitModel).GetBehaviorSetModel());
  behaviour.Group = behaviour.VerticalGroup = 0;
  OpenDetail(card);
  PlayUntil([] {
    const auto* stage = Engine::Find<Planet3DPresenter>();
    return stage && stage->GetUnitObjects().size() == 1 &&
           stage->GetUnitObjects()[0]->GetTransform().GetLocalScale().X == 1;
  });
}

TEST_F(CardScreens, ATowerIsNoLongerLockedOnceTheAllianceIsKnown) {
  const SharedCard card = Card("MachineGun");
  OpenDetail(card);
  See("containerLockByAlliance");
  // As if the alliance had turned out to have this tier.
  const_cast<Model::User::UnitBaseModel*>(card->UnitModel)->AllianceTier = 1;
  Engine::Find<VuzazozuzarDragonDetailViewPresenter>()->ShowButtons();
  See("containerNotDiscovered");
  EXPECT_FALSE(Sees("containerLockByAlliance"));

  // The ground is as grey as the tower, until that is found.
  const auto getShader = [] {
    const auto* ground = Engine::FindObject("Dais")->Get<Engine::ModelRenderer>();
    return ground->GetSharedMaterials().at(0)->GetShader();
  };
  const std::string grey = getShader();
  Player().AddUnitCards("MachineGun", 1, {});
  Raise(Events::RefreshDragonCardEvent());
  EXPECT_NE(getShader(), grey);
}

TEST_F(CardScreens, ACardThatIsGotWhileItsDetailsAreOpenCanBeUpgraded) {
  OpenDetail(Card("WinterQueen"));
  See("containerNotDiscovered");
  Player().AddUnitCards("WinterQueen", 50, {});
  Raise(Events::RefreshDragonCardEvent());
  Press("tryToUpgradeBtn");
  See("LevelUp/levelDragon");
  EXPECT_EQ(Read("LevelUp/levelDragon"), "Level 2");
}

TEST_F(CardScreens, TheLeaguesShowACardInFullAsSoonAsItIsFound) {
  Press("ZIZButton");
  See("League");
  SharedCards cards;
  Player().GetCardsByLeague(cards, true);
  const auto isPale = [](const SharedCard& card) {
    return Get("cardsGrid/" + card->UnitModel->Type).GetParent()->Get<Widget>()->GetAlpha() < 1;
  };
  const auto missing = std::ranges::find(cards, nullptr, &UnitCardData::UnitInstance);
  ASSERT_NE(missing, cards.end());
  for (const SharedCard& card : cards) EXPECT_EQ(isPale(card), !card->UnitInstance) << card->UnitModel->Type;
  Player().AddUnitCards((*missing)->UnitModel->Type, 1, {"Chest"});
  EXPECT_FALSE(isPale(*missing));
}

TEST_F(CardScreens, ACardFoundInAChestClosesTheDeckBelowItsDetails) {
  Hud().OpenDeckWithDetail(Card("OldMountain")->UnitModel, OpenedDetailViewFrom::DECK);
  See("DetailView");
  Events::CollectChestEvent chest;
  Raise(chest);
  chest.DestroyView = true;
  Raise(chest);
  Play(0.5);
  EXPECT_FALSE(ServiceLocator::GetGUIController()->IsAnyViewOpen());
}

TEST_F(CardScreens, TheDeckStaysOpenUntilNewCardsAreRevealed) {
  const SharedCard card = Card("Worker");
  Hud().OpenDeckSpawnUnits({card});
  Press("DeckView/Close");
  Play(0.5);
  EXPECT_FALSE(Sees("Cards/Worker"));
  ASSERT_TRUE(Hud().GetScreens().Cards->ShowDiscoveredCard(card));
  See("Cards/Worker");
  Hud().GetScreens().Cards->CleanDiscoveredCards();
  Press("DeckView/Close");
  See("ZIZButton");
}

TEST_F(CardScreens, TheFocusCarriesACardToTheDeckAndGivesTheGridBack) {
  const auto& arrivals = Record<Events::DeckWaitAnimation>();
  Hud().OpenDeck();
  See("Cards/Rimekin");
  auto& focus = *Views::Create("BuildMap/GUI/Deck/KTDeckFocus").Get<DeckSelectObjectController>();
  focus.SetInfo(0, *Get("Cards/Rimekin").Get<DeckSelectObjectController::Body>(),
                dynamic_cast<DeckViewController&>(Hud().GetScreens().Cards->GetDeck()));
  Press("DeckFocus/buttonsObj");
  Play(0.8);
  EXPECT_TRUE(arrivals.empty());
  EXPECT_FALSE(Sees("Cards/Dewdrops"));
  Play(0.4);
  EXPECT_EQ(arrivals.size(), 1u);
  focus.OnPlayerCancel();
  See("Cards/Rimekin", 0.5);
}

}  // namespace
}  // namespace KT
