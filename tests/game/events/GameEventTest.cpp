/*
 * Tests game events as plain objects, without raising them: matching against a dictionary of
 * conditions, creation by type name, shared instances, and what constructors store. The matching
 * test is a table in which each row pairs an event with conditions and the expected answer.
 */
#include "game/events/GameEvent.h"

#include <gtest/gtest.h>

#include "engine/core/Types.h"
#include "framework/attributes/AttrDic.h"
#include "game/events/AudioEvents.h"
#include "game/events/BattleEvents.h"
#include "game/events/CardEvents.h"
#include "game/events/MapEvents.h"
#include "game/events/ScreenEvents.h"
#include "game/events/ShopEvents.h"
#include "game/model/cards/DragonTypes.h"

namespace KT::Common::Events {
namespace {

using Entries = std::initializer_list<std::pair<const char*, Quarrow::Attributes::PlainValue>>;

std::unique_ptr<AttrDic> Conditions(Entries all) {
  auto data = std::make_unique<AttrDic>();
  for (const auto& [key, value] : all) data->SetValue(key, value);
  return data;
}

TEST(GameEvent, FulfilsTheConditionsOnItsFields) {
  CardDeployed card;
  card.amountDeploys = 2;
  card.cardDeployedId = 7;
  OpenHatchPopupEvent hatch;
  hatch.DragonType = "fire";
  CloseVuzazozuzarEvent fireworks;
  fireworks.DragonHatched = true;
  const HUDIconClickedEvent icon("PlayButton");
  const HUDIconClickedEvent nameless;

  // The table refers to the events, because copying them into a GameEvent would cut off their own
  // fields. No conditions, null or empty, fit anything. For a deployed card, an amount of -1
  // leaves the decision to the id: 7 fits and 8 doesn't. With an amount of 2, even the wrong id 8
  // passes. Text is compared without regard to case, a condition on an unknown field is ignored,
  // and an empty name doesn't fit even an icon without a name.
  const struct {
    const GameEvent& Event;
    std::unique_ptr<AttrDic> Data;
    bool Fulfils;
  } cases[] = {
      {card, nullptr, true},
      {card, Conditions({}), true},
      {card, Conditions({{"amountDeploys", 2}}), true},
      {card, Conditions({{"id", 7}}), true},
      {card, Conditions({{"amountDeploys", 2}, {"id", 8}}), true},
      {card, Conditions({{"amountDeploys", 3}}), true},
      {card, Conditions({{"amountDeploys", -1}, {"id", 7}}), true},
      {card, Conditions({{"amountDeploys", -1}, {"id", 8}}), false},
      {hatch, Conditions({{"DragonType", "FIRE"}}), true},
      {hatch, Conditions({{"DragonType", "FIRE"}, {"IsOwnedDragon", true}}), false},
      {fireworks, Conditions({{"LaunchFireworks", true}}), true},
      {icon, Conditions({{"IconName", "playbutton"}}), true},
      {nameless, Conditions({{"IconName", ""}}), false},
      {nameless, Conditions({{"Number", 5}}), true},
  };
  for (const auto& [event, data, fulfils] : cases) {
    // Null conditions can't be turned into JSON, so the message says "nothing" for them.
    EXPECT_EQ(event.MatchesWithData(data.get()), fulfils) << (data ? data->ToJsonString() : "nothing");
  }
}

TEST(GameEvent, IsKnownByItsName) {
  EXPECT_EQ(Engine::GetTypeName(MatckmakerStateChangedEvent()), "MatckmakerStateChangedEvent");
  // A type is found by its bare name as well as by its full one.
  for (const char* name : {"ButtonClickedEvent", "KT.Common.Services.ButtonClickedEvent"}) {
    EXPECT_NE(Engine::MakeByName<Services::ButtonClickedEvent>(name), nullptr) << name;
  }
  const auto card = Engine::MakeByName<GameEvent>("KT.Common.Events.CardDeployed");
  // Asserted, because the next line dereferences it. A card made by name starts with the id -1.
  ASSERT_NE(card, nullptr);
  EXPECT_EQ(static_cast<CardDeployed&>(*card).cardDeployedId, -1);
  EXPECT_EQ(Engine::MakeByName<GameEvent>("LevelUpEvent"), nullptr) << "a plain record is no game event";
}

TEST(GameEvent, IsSharedWhereItSaysSo) {
  const NotificationEvent& first = NotificationEvent::Create("one");
  // Create hands out the same object each time and overwrites its message, so a reference from an
  // earlier call now reads "two".
  EXPECT_EQ(&NotificationEvent::Create("two"), &first);
  EXPECT_EQ(first.Message, "two");
  EXPECT_TRUE(ChangeBuildmapInputStateEvent::DisableBuildmapInput.ShouldIgnoreInput);
}

TEST(GameEvent, KeepsWhatItWasMadeWith) {
  // The rarity goes in as an enum value and is kept as its name.
  const ShopCardOpenedEvent opened(ShopOpenedEvent::OpenSource::PlusCards, 5,
                                   Model::Game::Dragons::DragonTypes::Rarity::Epic, 1, "cards");
  EXPECT_EQ(opened.RarityName, "Epic");
  // The new name comes first, the old one second.
  EXPECT_EQ(DragonRenamedEvent("new", "old").OldName, "old");
}

}  // namespace
}  // namespace KT::Common::Events
