#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "game/battle/driver/BattleTeamController.h"
#include "game/battle/net/BattleNetworkEvents.h"
#include "game/battle/screen/hand/PVZHUDCardsPresenter.h"
#include "game/battle/screen/hand/PVZHUDDefensesPresenter.h"
#include "game/battle/screen/hand/PVZHUDPlayerPresenter.h"
#include "game/battle/screen/hand/PassingCard.h"
#include "game/battle/sim/TeamController.h"
#include "game/events/AudioEvents.h"
#include "game/model/GameData.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/ui/root/GUIController.h"
#include "tests/client/battle/RunningBattle.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

using Card = ZIZPlayerDragonCardPresenter;

const Vector2 kOnTheBoard{430, 360};
const Vector2 kOverTheHand{430, 640};
const Vector2 kOnATowersButton{97, 282};

class Hand : public RunningBattle {
 protected:
  Hand() {
    Start(Server::Progress::Trained);
    Fight();
  }

  static PVZHUDPlayerPresenter& GetHand() {
    return static_cast<PVZHUDPlayerPresenter&>(*GetHUD().GetHand(0));
  }
  static Card& CardAt(int slot) { return *Engine::Require(GetHand().GetDragonCardPositionFromList(slot)); }
  static void SetMana(int mana) { GetBattle().GetPlayerTeam().GetTeamController().GetModel()->SetMana(mana); }

  /// One more card beside the real ones.
  static Card& AddCard(const Model::User::UnitBaseModel& model) {
    GetHand().GetCardsPresenter().CreateNextCard(MakePassingCard(model), false, 7);
    return CardAt(7);
  }
};

TEST_F(Hand, TheNextCardTakesThePlayedOnesSlotAndTheOthersStay) {
  SetMana(10);
  const std::array<Ref<Card>, 5> before{&CardAt(0), &CardAt(1), &CardAt(2), &CardAt(3),
                                        &CardAt(Card::kNoSlot)};
  Hold("slot2/Card/body");
  Move(kOnTheBoard);
  EXPECT_EQ(before[1]->GetTransform().GetLocalScale().X, 0) << "the preview takes over";
  Release();
  PlayUntil([&] { return !before[1]; });

  EXPECT_EQ(&CardAt(1), before[4].Get());
  for (const int slot : {0, 2, 3}) EXPECT_EQ(&CardAt(slot), Engine::At(before, slot).Get());
  Play(0.8);
  EXPECT_FALSE(CardAt(1).CanBeClicked());
  Play(0.3);
  EXPECT_TRUE(CardAt(1).CanBeClicked());
  GetHand().GetCardsPresenter().SetCardColliders(true, nullptr);
  EXPECT_FALSE(CardAt(Card::kNoSlot).CanBeClicked());

  // Picking it in the middle of its flight doesn't leave it there.
  GetHand().SelectCard(CardAt(1));
  Play(1);
  EXPECT_EQ(CardAt(1).GetTransform().GetLocalPosition(), Vector3());
}

TEST_F(Hand, ACardThatIsBroughtBackIsNotPlayed) {
  Hold("slot1/Card/body");
  Move(kOnTheBoard);
  ASSERT_TRUE(GetBattle().IsAnyController());
  Move(kOverTheHand);
  EXPECT_FALSE(GetBattle().IsAnyController());
  Release();
  Play(1);
  EXPECT_EQ(GetBattle().GetPlayerTeam().PendingManaSpent, 0);
  EXPECT_LT(CardAt(0).GetTransform().GetLocalPosition().Flat().GetLength(), 1);
  EXPECT_TRUE(CardAt(0).IsSelected());

  Press("slot3/Card/body");
  EXPECT_FALSE(CardAt(0).IsSelected());
  EXPECT_EQ(GetHand().GetCurrentCardActive(), &CardAt(2));
}

TEST_F(Hand, ATutorialForcesOneCardOrTakesThemAllAway) {
  Events::ForceBattleDeploy force;
  force.ID = CardAt(2).GetModel().Type;
  std::ranges::transform(force.ID, force.ID.begin(), ::toupper);
  Raise(force);
  Press("slot3/Card/body");
  Hold("slot3/Card/body");
  Move(kOverTheHand);
  Release();
  for (const int slot : {0, 1, 3}) EXPECT_FALSE(CardAt(slot).CanBeClicked());
  EXPECT_EQ(GetHand().GetCurrentCardActive(), &CardAt(2));

  Raise(Events::ForceBattleDeploy());
  EXPECT_TRUE(CardAt(0).CanBeClicked());
  Raise(Events::DisableBattleDeploy());
  GetHand().OnForceDraggingIn({});
  Play(0.1);
  EXPECT_FALSE(CardAt(0).CanBeClicked());
  Raise(Events::EnableBattleDeploy());
  EXPECT_TRUE(CardAt(0).CanBeClicked());
}

TEST_F(Hand, ACardIsGreyUntilItAndTheWaitingOneCanBePaid) {
  Card& card = CardAt(0);
  const auto cost = static_cast<float>(card.GetEnergyCost());
  for (const auto& [mana, waiting, isGrey] : {std::tuple{cost - 0.1f, 0.f, true},
                                              {cost, 0.f, false},
                                              {cost + 1, 2.f, true},
                                              {cost + 2, 2.f, false}}) {
    card.SetEnergy(mana, waiting);
    card.OnFrame();
    EXPECT_EQ(card.IsGrey(), isGrey) << mana << " with " << waiting << " waiting";
  }

  // So is one that comes back from a drop that was cancelled.
  card.WaitForDeploy();
  GetHand().RestoreCards();
  card.SetEnergy(0, 0);
  card.OnFrame();
  EXPECT_TRUE(card.IsShown() && card.CanBeClicked() && card.IsGrey());

  SetMana(10);
  EXPECT_FALSE(AddCard(card.GetModel()).IsGrey()) << "in its first frame";
}

TEST_F(Hand, ASpellForTheCastleDoesNotWaitForTheOneBefore) {
  const auto& sent = Record<::Game::Network::Events::SendDroppedSpellCardEvent>();
  SetMana(10);
  for (int slot = 0; const char* type : {"EmberRain", "Thunderclap"}) {
    const auto* model = GetPlayer().GetGameDataRef().FindUnitByNameId(type);
    GetHand().GetCardsPresenter().RemoveCard(CardAt(slot));
    GetHand().GetCardsPresenter().CreateNextCard(MakePassingCard(*Engine::Require(model)), false, slot);
    GetHand().SelectCard(CardAt(slot++));
    Press("EnemyCastle");
  }
  EXPECT_EQ(sent.size(), 2u);
}

TEST_F(Hand, AWallIsNotDroppedOntoAnotherFromBesideTheBoard) {
  const Vector2 onFirstLane{430, 460}, below{430, 505}, fartherOn{330, 460};
  const auto& sent = Record<::Game::Network::Events::SendDroppedSpellCardEvent>();
  const auto* wall = GetPlayer().GetGameDataRef().FindUnitByNameId("FallingMenhir");
  for (const Vector2& place : {onFirstLane, fartherOn}) {
    SetMana(10);
    GetHand().GetCardsPresenter().RemoveCard(CardAt(0));
    GetHand().GetCardsPresenter().CreateNextCard(MakePassingCard(*Engine::Require(wall)), false, 0);
    GetHand().GetCardsPresenter().MoveNewCardToDestination(CardAt(0), 0, true);
    Play(2);
    Hold("slot1/Card/body");
    Move(place);
    Move(below);
    Release();
    Play(3);
  }
  ASSERT_EQ(sent.size(), 2u);
  EXPECT_GT(sent[0].droppedCard.PosX, sent[1].droppedCard.PosX);
}

TEST_F(Hand, NoCardCanBeTakenUpAfterTheBattle) {
  Hold("slot1/Card/body");
  Move(kOnTheBoard);
  GetBattle().ForceVictory();
  PlayUntil([] { return GetBattle().IsBattleEnded(); });
  Play(0.5);
  for (const int slot : {1, 2, 3}) EXPECT_FALSE(CardAt(slot).CanBeClicked()) << slot;
}

TEST_F(Hand, ASpellForTheOwnCastleFallsThroughTheTowersButtons) {
  const auto& sent = Record<::Game::Network::Events::SendDroppedSpellCardEvent>();
  SetMana(10);
  See("tower2/Tower");
  GetHand().GetCardsPresenter().RemoveCard(CardAt(0));
  GetHand().GetCardsPresenter().CreateNextCard(
      MakePassingCard(*GetPlayer().GetGameDataRef().FindUnitByNameId("WarDrums")), false, 0);
  GetHand().GetCardsPresenter().MoveNewCardToDestination(CardAt(0), 0, true);
  Play(2);
  Hold("slot1/Card/body");
  Move(kOnTheBoard);
  Move(kOnATowersButton);
  Release();
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_TRUE(sent.front().droppedCard.TargetingCastle);
  Play(0.5);
  Press("tower2/Tower");
}

TEST_F(Hand, TheTowersButtonsAnswerAfterALessonHasTakenACardOutOfThePlayersHand) {
  See("tower2/Tower");
  Hold("slot1/Card/body");
  Move(kOnTheBoard);
  Raise(Events::DisableBattleDeploy());
  Play(0.1);
  Release();
  Play(0.1);
  Raise(Events::EnableBattleDeploy());
  Play(0.5);
  Press("tower2/Tower");
}

TEST_F(Hand, EachTowersButtonLiesOnItsPlatform) {
  const Vector2 usual = Engine::Screen::GetSize();
  const auto resize = [this](const Vector2& size) {
    Engine::Screen::SetSize(static_cast<int>(size.X), static_cast<int>(size.Y));
    Play(0.1);
  };
  for (const Vector2& size : {Vector2(1024, 768), Vector2(1280, 720), Vector2(1600, 720)}) {
    resize(size);
    // A battle may begin on such a screen, too.
    GetHand().GetDefensesPresenter().HideWithoutTransition();
    GetHand().GetDefensesPresenter().ShowWithoutTransition();
    for (const char* number : {"1", "2", "3"}) {
      const auto see = [&](const Engine::Camera* camera, const std::string& name) {
        return Engine::Require(camera)->WorldToScreen(Get(name + number).GetTransform().GetPosition());
      };
      const Vector3 platform = see(Engine::Camera::GetMain(), "PlayerSlot");
      const Vector3 button = see(ServiceLocator::GetGUIController()->GetCamera2D(), "tower");
      EXPECT_LT((platform - button).Flat().GetLength(), 5) << number << " on a screen " << size.X << " wide";
    }
  }
  resize(usual);
}

TEST_F(Hand, TheMirrorCopiesTheLastCardForOneMoreMana) {
  const auto* model = GetPlayer().GetGameDataRef().GetSpells().Find(
      [](const auto& spell) { return spell.BehaviorSet == "Mirror"; });
  Card& mirror = AddCard(*Engine::Require(model));
  SetMana(10);
  Play(0.2);
  EXPECT_EQ(GetHand().GetMirrorCard(), &mirror);
  EXPECT_TRUE(mirror.IsGrey() && Sees("?"));

  GetHand().UpdateMirrorCard(CardAt(1));
  GetHand().UpdateMirrorCard(mirror);
  Play(0.2);
  EXPECT_EQ(mirror.GetUnitInstance()->MirrorAsDragon->BaseModelRef, &CardAt(1).GetModel());
  EXPECT_EQ(mirror.GetEnergyCost(), CardAt(1).GetModel().ManaCost + 1);
  EXPECT_FALSE(mirror.IsGrey());

  // Of two cards that are on their way, the second one stays the last, also when the first one arrives.
  const Ref<Card> first = &CardAt(0);
  const auto* last = &CardAt(2).GetModel();
  for (const char* card : {"slot1/Card/body", "slot3/Card/body"}) {
    SetMana(10);
    Hold(card);
    Move(kOnTheBoard);
    Release();
  }
  PlayUntil([&] { return !first; });
  EXPECT_EQ(mirror.GetUnitInstance()->MirrorAsDragon->BaseModelRef, last);
}

TEST_F(Hand, TheManaBarShowsWholePointsAndSoundsOnceWhenFull) {
  const auto& sounds = Record<KT::Common::Services::AudioSoundEvent>();
  for (const auto& [share, points] :
       {std::pair{0.05f, 0}, {0.35f, 3}, {1.f, 10}, {1.f, 10}, {0.59f, 5}, {1.f, 10}}) {
    GetHand().UpdateEnergyBar(share * 10, share, 0);
    EXPECT_EQ(Read("mana/points"), std::to_string(points));
    for (int i = 1; i <= 10; i++)
      EXPECT_EQ(Get("mana/bar").FindChild("point" + std::to_string(i))->IsActive(), i <= points) << share;
  }
  EXPECT_EQ(std::ranges::count(sounds, "BattleFullMana", [](const auto& sound) { return sound.SoundName; }),
            2);
}

TEST_F(Hand, ACancelledTowerBringsBackOnlyTheButtonsThatOfferOne) {
  PVZHUDDefensesPresenter& towers = GetHand().GetDefensesPresenter();
  towers.HideDefenseButtons();
  DefenseSlots slots;
  slots.fill(
      {.NameID = "tower", .ImageName = CardAt(0).GetModel().GetThumbnailName(), .Cost = 2, .Active = true});
  towers.ShowDefenseButtons(slots, 0, false, false);
  towers.ForceClearPressedAnActivatedDefense(2);

  towers.HighlightDefense(1, false);
  Play(0.3);
  EXPECT_TRUE(towers.WePressedAnActivatedDefense(1));
  EXPECT_FALSE(Sees("tower1/Tower"));
  towers.DisableDefenseHighlight(1);
  Play(1);
  EXPECT_FALSE(towers.WePressedAnActivatedDefense(1));
  EXPECT_TRUE(Sees("tower1/Tower") && Sees("tower2/Tower"));
  EXPECT_FALSE(Sees("tower3/Tower"));
}

}  // namespace
}  // namespace KT::BuildMap::UI::ZIZ
