#include "game/hud/bars/HUDPanelXPViewPresenter.h"
#include "game/hud/bottom/ButtonData.h"
#include "game/hud/widgets/ChestButtonViewPresenter.h"
#include "game/player/cards/DragonInstance.h"
#include "tests/game/ui/WidgetFixture.h"

namespace KT {
namespace {

using HudParts = WidgetFixture;

TEST_F(HudParts, TutorialsFindABuildingsButtonByItsTypeAndId) {
  HabitatButtonData upgrade;
  upgrade.ActionId = "Upgrade";
  ActionButtonData spells;
  spells.ButtonType = ButtonType::SpellVuzazozuzar;
  spells.ActionId = "OpenSpells";
  DragonButtonData dragon;
  dragon.DragonInstance = std::static_pointer_cast<Model::User::Dragons::DragonInstance>(
      (*Player->GetDragonDictionary().begin()).shared_from_this());
  dragon.DragonInstance->Id = 7;

  const std::pair<const char*, std::array<bool, 3>> cases[] = {
      {"{}", {false, false, true}},
      {R"({"Type": "Habitat", "ActionId": "Upgrade"})", {true, false, false}},
      {R"({"Type": "habitat", "ActionId": "Upgrade"})", {false, false, false}},
      {R"({"Type": "Action", "ActionId": "OpenSpells"})", {false, false, false}},
      {R"({"ActionId": "OpenSpells"})", {false, true, true}},
      {R"({"DragonInstanceId": 7})", {false, false, true}},
      {R"({"DragonInstanceId": 8})", {false, false, false}},
      {R"({"DragonCreatureType": "nobody"})", {false, false, false}}};
  for (const auto& [json, expected] : cases) {
    const auto data = Parse(json)->AsDic();
    const std::array found{upgrade.MatchesWithData(&*data), spells.MatchesWithData(&*data),
                           dragon.MatchesWithData(&*data)};
    EXPECT_EQ(found, expected) << json;
  }
}

TEST_F(HudParts, ABuildingsBarGoesFromItsStartToFull) {
  const BuildingProgress half{"", 1000, 0.5f, 2000};
  EXPECT_FLOAT_EQ(half.GetShare(1500), 0.75f);
  EXPECT_FLOAT_EQ(half.GetShare(9000), 1);
  EXPECT_EQ(BuildingProgress().GetShare(1500), 0);
}

TEST_F(HudParts, TheExperiencePanelFinishesItsBarBeforeItSlidesOut) {
  auto& panel = Add<HUDPanelXPViewPresenter>(R"({"template": "BuildMap/GUI/HUD/Bars"})");
  const Label& text = *panel.GetObject()->FindBelow("experienceLabel")->Get<Label>();
  panel.ShowXP(TypeTransition::ANIMATION_MOVE);
  panel.SetXP(0.5f, 7, 20, 3, true);
  panel.HideXP(TypeTransition::ANIMATION_MOVE);
  Play(1.2);
  EXPECT_TRUE(panel.IsShownCompletely() && panel.IsAnimationActived());
  Play(0.5);
  EXPECT_EQ(text.GetText(), "10/20");
  EXPECT_FALSE(panel.IsShownCompletely());

  // The last level has nothing to divide by.
  panel.InitializeXPPlayer(99, 0, 0);
  EXPECT_EQ(panel.GetObject()->FindBelow("xpBar")->Get<Sprite>()->GetWidth(),
            panel.GetObject()->FindBelow("back")->Get<Sprite>()->GetWidth());
}

TEST_F(HudParts, AChestButtonShakesOnlyWhileItIsReady) {
  auto& chest =
      Add<ChestButtonViewPresenter>(R"({"template": "ui/button", "ChestButtonViewPresenter": {}, "children": [
    {"name": "activeGlowSprite"}, {"name": "buttonSprite", "Picture": {}, "TweenRotation": {"enabled": false, "duration": 0.5}}]})");
  const auto& shake = *chest.GetButtonSprite()->Get<Engine::TweenPlayer>();
  const SceneObject& glow = *chest.GetObject()->FindBelow("activeGlowSprite");
  EXPECT_FALSE(glow.IsActive() || shake.IsEnabled());
  EXPECT_TRUE(chest.SetReadyToCollect(true));
  EXPECT_FALSE(chest.SetReadyToCollect(true));
  EXPECT_TRUE(glow.IsActive() && shake.IsEnabled());
  Play(1);
  chest.GetObject()->SetIsActive(false);
  chest.GetObject()->SetIsActive(true);
  EXPECT_TRUE(shake.IsEnabled());
  Play(1);
  EXPECT_TRUE(chest.SetReadyToCollect(false));
  for (int i = 0; i < 30; i++) {
    Play(0.25);
    ASSERT_FALSE(shake.IsEnabled());
  }
}

}  // namespace
}  // namespace KT
