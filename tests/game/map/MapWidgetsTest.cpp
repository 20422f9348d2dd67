/*
 * Builds small widget trees from JSON templates, sends them the messages or calls that the game
 * would, plays time forward and checks what the widgets then show. Add puts a template into the
 * world and returns the object or the wanted component; Play moves the clock by seconds. Results
 * are read from the child objects by name, so the names in a template have to match those that the
 * component looks for. Note records a text in Heard when a callback runs.
 */
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/ui/TweenPlayer.h"
#include "engine/ui/controls/Toggle.h"
#include "engine/ui/layout/ScreenAnchor.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/map/buildings/BuildingGUI.h"
#include "game/map/dragons/DragonOrbit.h"
#include "game/map/ui/AnchorsController.h"
#include "game/map/ui/TooltipPanel.h"
#include "game/ui/root/GUIController.h"
#include "game/ui/root/ScreenCameras.h"
#include "game/utils/Service.h"
#include "tests/game/ui/WidgetFixture.h"

namespace KT {
namespace {

/// What templates of the map may carry, and no screen does yet.
using MapWidgets = WidgetFixture;

TEST_F(MapWidgets, AScenePickerFadesBetweenItsPicturesAndLoadsTheLastChoice) {
  SceneObject& picker = Add(R"({
    "SceneSelectionPanel": {"sceneA": "nowhere", "sceneB": "LoadingScene", "textureA": "island", "textureB": "arena"},
    "children": [
      {"name": "preview", "TextureSwitcher": {"textureAName": "island", "speed": 4}, "children": [
        {"name": "textureA", "Picture": {"size": [10, 10]}}, {"name": "textureB", "Picture": {"size": [10, 10]}}]},
      {"name": "progressBarObject", "children": [
        {"name": "progressBar", "template": "ui/bar"}, {"name": "percentLabel", "Label": {}}]}]})");
  // Searches the whole tree below the picker, because the pictures sit one level down, inside the
  // preview.
  const auto alphaOf = [&](const char* name) { return picker.FindBelow(name)->Get<Picture>()->GetAlpha(); };
  Play(2);
  EXPECT_NEAR(alphaOf("textureA"), 1, 0.01);
  EXPECT_EQ(alphaOf("textureB"), 0);
  picker.Send("OnHoverB");
  Play(2);
  EXPECT_EQ(alphaOf("textureA"), 0);
  picker.Send("OnMouseOut");
  Play(2);
  // Once the pointer has left, the picture hovered last stays faintly visible at 0.15 instead of
  // vanishing.
  EXPECT_NEAR(alphaOf("textureB"), 0.15, 0.01);

  const SceneObject& progress = *picker.FindChild("progressBarObject");
  EXPECT_FALSE(progress.IsActive());
  // Two choices in a row: the later one counts, so the scene of B is the one that gets loaded. The
  // progress bar shows up with the click and before any time has passed.
  picker.Send("OnClickA");
  picker.Send("OnClickB");
  EXPECT_TRUE(progress.IsActive());
  Play(1);
  EXPECT_TRUE(World.GetScenes().Find("LoadingScene"));
}

TEST_F(MapWidgets, ARowOfUnitsMarksOneAndClosesUpWhenItIsPlaced) {
  SceneObject& row = Add(R"({
    "ScreenAnchor": {}, "Grid": {"cellWidth": 100},
    "UnitBuilderPanel": {
      "dragon": {"button": "dragons", "selectedSprite": "dragons/mark", "count": "dragons/count"},
      "mage": {"button": "mages", "selectedSprite": "mages/mark", "count": "mages/count"},
      "soldier": {"button": "soldiers", "selectedSprite": "soldiers/mark", "count": "soldiers/count"}},
    "children": [
      {"name": "dragons", "Widget": {}, "Toggle": {"changed": "OnDragonChange"}, "children": [{"name": "mark", "Sprite": {"sprite": "white"}}, {"name": "count", "Label": {}}]},
      {"name": "mages", "Widget": {}, "Toggle": {"changed": "OnMageChange"}, "children": [{"name": "mark", "Sprite": {"sprite": "white"}}, {"name": "count", "Label": {}}]},
      {"name": "soldiers", "Widget": {}, "Toggle": {"changed": "OnSoldierChange"}, "children": [{"name": "mark", "Sprite": {"sprite": "white"}}, {"name": "count", "Label": {}}]}]})");
  const SceneObject& dragons = *row.FindChild("dragons");
  const SceneObject& mages = *row.FindChild("mages");
  // The row is shifted by -0.05 for each visible unit to stay centred: three give -0.15, and the
  // two left after a placement give -0.1.
  EXPECT_FLOAT_EQ(row.Get<Engine::ScreenAnchor>()->GetRelativeOffset().X, -0.15f);
  EXPECT_EQ(dragons.FindChild("count")->Get<Label>()->GetText(), "x1");
  EXPECT_EQ(mages.FindChild("count")->Get<Label>()->GetText(), "x20");

  dragons.Get<Engine::Toggle>()->SetIsOn(true);
  // Choosing a second unit has to switch the first one off along with its mark, so that a single
  // unit is chosen at a time.
  mages.Get<Engine::Toggle>()->SetIsOn(true);
  EXPECT_FALSE(dragons.Get<Engine::Toggle>()->IsOn());
  EXPECT_FALSE(dragons.FindChild("mark")->IsActive());
  EXPECT_TRUE(mages.FindChild("mark")->IsActive());
  // Names no unit: the panel hides the one chosen at the moment, here the mages.
  row.Send("OnCreatedUnit");
  EXPECT_FALSE(mages.IsActive());
  EXPECT_FLOAT_EQ(row.Get<Engine::ScreenAnchor>()->GetRelativeOffset().X, -0.1f);
}

TEST_F(MapWidgets, EachSlideOfAnchorsStartsWhereTheLastEnded) {
  auto& slide = Add<AnchorsController>(
      R"({"AnchorsController": {"yoffsetValue": 0.2}, "children": [{"name": "part", "ScreenAnchor": {}}]})");
  slide.MovePanelEvent.Add(Note("arrived"));
  // The second round starts from the offset that the first one left, so two slides of 0.2 add up
  // to 0.4. A slide that began from zero each time would end at 0.2.
  for (int i = 0; i < 2; i++) {
    slide.StartInitState(AnchorsController::MoveDirection::UP);
    Play(1);
  }
  const auto* anchor = slide.GetObject()->FindBelow<Engine::ScreenAnchor>();
  EXPECT_NEAR(anchor->GetRelativeOffset().Y, 0.4, 1e-5);
  EXPECT_EQ(Heard.size(), 2u);
}

TEST_F(MapWidgets, AFootprintIsMarkedWithAnArrowAtEachSide) {
  // The tail of a child object, from the comma after its name to the closing brace. Each use below
  // supplies the opening brace and the name, so the pieces form valid JSON only in this order.
  const std::string arrow = R"(, "TweenPosition": {"enabled": false}})";
  auto& mark = Add<BuildMap::TileMap::SelectionIndicator>(
      R"({"SelectionIndicator": {}, "children": [{"name": "marker", "template": "models/placeholder"},
          {"name": "arrowUp")" +
      arrow + R"(, {"name": "arrowDown")" + arrow + R"(, {"name": "arrowLeft")" + arrow +
      R"(, {"name": "arrowRight")" + arrow + "]}");
  mark.Show({1, 1});
  const auto* up = mark.GetObject()->FindChild("arrowUp")->Get<Engine::TweenPosition>();
  // The arrow swings between 2.06 and 1.82, a stroke of 0.24 towards the marker. The tween is
  // disabled in the template, so its two ends are what can be checked here.
  EXPECT_NEAR(up->GetFrom().Z, 2.06, 1e-4);
  EXPECT_NEAR(up->GetTo().Z, 1.82, 1e-4);
  // A footprint of {1, 1} makes the marker 2 wide on both axes, while its third axis keeps a scale
  // of 1.
  EXPECT_EQ(mark.GetObject()->FindChild("marker")->GetTransform().GetLocalScale(), Vector3(2, 2, 1));
  mark.ChangeColor(BuildMap::TileMap::BuildingGUI::BuildingSelectionColor::TILE_BUSY);
  EXPECT_EQ(mark.GetObject()->FindBelow<Engine::Renderer>()->GetMaterial().GetColor("_TintColor"),
            Color(1, 0, 0, 1));
}

TEST_F(MapWidgets, AFigureCameraDrawsOnlyWithinItsWidget) {
  const Engine::Camera* camera =
      UICamerasController::GetInstance()->GetCamera(UICamerasController::EUICameraType::UI_3D_BACK);
  // Read before the window is added, because the window moves this camera as soon as it exists.
  const float away = camera->GetTransform().GetPosition().Z;
  auto& window = Add<CameraRenderingRect>(
      R"({"position": [320, 0], "layer": "UI 2D Back", "Widget": {"size": [640, 720]}, "CameraRenderingRect": {}})");
  const auto isNear = [](float a, float b) { return std::abs(a - b) < 0.01f; };
  // A widget 640 wide and centred at 320 covers 0 to 640 from the middle, the right half of a
  // screen 1280 wide. The viewport therefore starts at 0.5 and is 0.5 wide.
  EXPECT_TRUE(isNear(camera->GetViewport().X, 0.5f) && isNear(camera->GetViewport().Width, 0.5f) &&
              isNear(camera->GetViewport().Height, 1));
  EXPECT_NEAR(camera->GetTransform().GetPosition().Z, 0.75f * away, 0.01);

  window.GetTransform().SetLocalPosition({-320, 0, 0});
  // The new place is taken over during 0.2 seconds, hence the same time played next.
  window.UpdateRect(0.2f);
  Play(0.2);
  EXPECT_TRUE(isNear(camera->GetViewport().X, 0));
  // Switching the component off gives the camera its full viewport back, so other users of this
  // shared camera are not left with half a screen.
  window.SetIsEnabled(false);
  EXPECT_TRUE(isNear(camera->GetViewport().Width, 1));
}

TEST_F(MapWidgets, AStrayingObjectIsPulledBackAgainAndAgain) {
  const auto& stray = Add<RandMove>(R"({"position": [3, 0, 5], "RandMove": {}})");
  const Vector3 home = stray.GetTransform().GetPosition();
  float farthest = 0;
  int returns = 0;
  bool wasFar = false;
  for (int i = 0; i < 1200; i++) {
    Play(0.05);
    const float distance = (stray.GetTransform().GetPosition() - home).GetLength();
    farthest = std::max(farthest, distance);
    // Works as a latch: a return counts only after the object has been more than 2 away. The
    // exchange runs only when the object is within 0.5 and clears the latch, so lingering near
    // home is not counted twice.
    if (distance > 2) wasFar = true;
    if (distance < 0.5f && std::exchange(wasFar, false)) returns++;
  }
  EXPECT_GT(returns, 0);
  EXPECT_GT(farthest, 2);
}

TEST_F(MapWidgets, ATapIsMarkedWhereItWasOnTheScreen) {
  auto& gui = *Engine::Create("services")->Add<GUIController>();
  // The panel works with the controller as a service, so it is provided and has found its UI
  // before the panel is added.
  const Provided<GUIController> provided(&gui);
  gui.FindUI();
  auto& mark = Add<PointClickPanel>(
      R"({"layer": "UI 2D Back", "PointClickPanel": {}, "children": [{"name": "targetSprite", "Sprite": {"sprite": "white"}}]})");
  const Sprite& sprite = *mark.GetObject()->FindBelow<Sprite>();
  mark.ShowPointClick({2000, 360}, true);
  Play(0.5);
  // The mark fades over time. After half a second it is about half gone, and the wide tolerance
  // allows for the length of a step.
  EXPECT_NEAR(sprite.GetAlpha(), 0.5, 0.06);
  EXPECT_EQ(sprite.GetColor().G, 0);
  Play(2);
  EXPECT_EQ(sprite.GetAlpha(), 0);
}

}  // namespace
}  // namespace KT
