/*
 * Checks how a card looks and behaves as a widget. The first test reads CardLook directly, without
 * building anything. The others build presenters in the scene and drive them with Setup, clicks
 * and Hide, while a recorded list of CardSelected events shows which taps got through. Setup can
 * be called again and again on one widget, so several checks depend on what the previous Setup
 * left behind.
 */
#include "framework/attributes/AttrValue.h"
#include "game/model/GlobalsModel.h"
#include "game/ui/cards/UnitCardViewPresenter.h"
#include "tests/game/cards/CardsFixture.h"

namespace KT {
namespace {

using BuildMap::UI::DragonCard::Presenters::CardLook;
using CardWidget = CardsFixture;

// Each expected string has one group for Owned, NotDiscovered and Locked, in that order. Within a
// group the four places stand for grey, rarity, mana and lock, with a dot where the element is
// absent. For Normal, "..m. .rm. grml" means that an owned card shows only its mana, while a
// locked one shows all four.
TEST_F(CardWidget, EachPlaceShowsItsOwnOfACard) {
  // Grey, rarity, mana and lock, for a card that is owned, still to be found, and locked.
  const std::pair<ShowType, const char*> cases[] = {
      {ShowType::Normal, "..m. .rm. grml"},       {ShowType::Spells, ".... .r.. gr.l"},
      {ShowType::Leagues, ".... .... g..."},      {ShowType::Unlocked, ".r.. .r.. gr.l"},
      {ShowType::Deck, "..m. gr.. gr.l"},         {ShowType::Shop, ".r.. .r.. gr.l"},
      {ShowType::DisabledMode, "gr.. gr.. gr.l"}, {ShowType::DisabledModeNoTxt, "g... g... g..."},
      {ShowType::DovuzoVA, ".... .... ...."},     {ShowType::Profile, "..m. .... ...."}};
  for (const auto& [type, expected] : cases) {
    std::string looks;
    for (const ElementState state :
         {ElementState::Owned, ElementState::NotDiscovered, ElementState::Locked}) {
      // The card is copied, so changing its state and dropping its instance doesn't touch the
      // shared card.
      UnitCardData card = *GetCards({.GetOwned = true}).at(0);
      card.State = state;
      if (state != ElementState::Owned) card.UnitInstance = nullptr;
      const bool asksForMana =
          type == ShowType::Normal || type == ShowType::Deck || type == ShowType::Profile;
      const CardLook look = CardLook::Of(card, type, asksForMana);
      looks += {look.IsGrey ? 'g' : '.', look.HasRarity ? 'r' : '.', look.HasMana ? 'm' : '.',
                look.HasLock ? 'l' : '.', ' '};
    }
    // The loop ends each group with a space, the last one too, hence the extra space on the
    // expected side.
    EXPECT_EQ(looks, expected + std::string(" ")) << static_cast<int>(type);
  }
}

TEST_F(CardWidget, KeepsItsBodyWithinAFamilyAndTellsOfTaps) {
  const auto& taps = Record<Events::CardSelected>();
  const SharedCard dragon = GetCards({.GetOwned = true}).at(0);
  dragon->UnitInstance->IsNew = true;
  UnitCardViewPresenter& widget = UnitCardViewPresenter::Create(*Root, dragon, ShowType::Deck, true);
  // The Ref turns false once the body is destroyed, which the check after the tower card relies
  // on.
  const Ref body(widget.GetPresenter());
  body->GetButton()->Click();
  EXPECT_EQ(taps.size(), 1u);
  EXPECT_FALSE(dragon->UnitInstance->IsNew);

  // Going from a dragon to a spell reuses the body; going to a tower replaces it.
  widget.Setup(FindCard(TypeCard::SpellCard), ShowType::Deck, true);
  EXPECT_EQ(widget.GetPresenter(), body.Get());
  widget.Setup(FindCard(TypeCard::TowerDefenseCard), ShowType::Deck, true);
  EXPECT_FALSE(body);
  widget.SetIgnoreInput(true);
  widget.OnElementClicked();

  const auto filler = Make<ExtraCardData>();
  filler->TypeCard = TypeCard::MoreCards;
  widget.Setup(filler, ShowType::Deck, true);
  widget.OnElementClicked();
  EXPECT_EQ(taps.size(), 1u);

  // An empty place does report its tap, together with the index 5 given to Setup.
  filler->TypeCard = TypeCard::EmptyCard;
  widget.Setup(filler, ShowType::Deck, true, 5, DeckSlotType::Card);
  widget.OnElementClicked();
  ASSERT_EQ(taps.size(), 2u);
  EXPECT_EQ(taps[1].Index, 5);
  EXPECT_EQ(taps[1].TypeCard, TypeCard::EmptyCard);
}

TEST_F(CardWidget, ACardThatIsOnlyAnnouncedSaysSoAndTakesNoTaps) {
  Common::Services::GlobalsModel::Table globals;
  globals.Add("EnableComingSoon", Quarrow::Attributes::MakeValue(true));
  Config.GetGlobals().SetGlobalsData(std::move(globals));
  const auto& taps = Record<Events::CardSelected>();
  for (const TypeCard type : {TypeCard::SpellCard, TypeCard::TowerDefenseCard}) {
    const SharedCard card = FindCard(type);
    UnitCardViewPresenter& widget = UnitCardViewPresenter::Create(*Root, card, ShowType::Deck, true);
    EXPECT_FALSE(widget.GetObject()->FindBelow("ribbon"));
    // The card gives only const access to its model, hence the cast. The flag is read in Setup, so
    // the ribbon appears only after the second call.
    const_cast<Model::User::UnitBaseModel*>(card->UnitModel)->IsComingSoon = true;
    widget.Setup(card, ShowType::Deck, true);
    EXPECT_TRUE(widget.GetObject()->FindBelow("ribbon"));
    widget.GetPresenter()->GetButton()->Click();
  }
  EXPECT_TRUE(taps.empty());
}

TEST_F(CardWidget, ASquareFrameShowsAnOwnedDragonUntilItIsHidden) {
  using namespace BuildMap::UI::DragonCard::Presenters;
  auto& square =
      Add<DragonSquareCardViewPresenter>(R"({"template": "BuildMap/GUI/DragonCard/KTDragonSquareCard"})");
  const SharedCard card = GetCards({.GetOwned = true}).at(0);
  card->UnitInstance->Level = 3;
  square.SetupDragon(0, card->UnitInstance);
  const auto& face = *square.GetObject()->FindBelow<DragonCardDragonViewPresenter>();
  EXPECT_TRUE(face.IsShown() && face.GetLevelLabel()->GetObject()->IsActive());
  EXPECT_EQ(face.GetLevel(), 3);
  square.Hide(Note("hidden"));
  // Hiding takes time; its callback has been heard once this second is over.
  Play(1);
  EXPECT_THAT(Heard, testing::ElementsAre("hidden"));
  EXPECT_TRUE(square.IsHidden());
}

}  // namespace
}  // namespace KT
