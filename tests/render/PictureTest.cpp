#include "engine/render/Renderer.h"
#include "engine/resources/Assets.h"
#include "engine/resources/TemplateReader.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "engine/window/Display.h"
#include "engine/window/Gl.h"
#include "engine/window/Offscreen.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Engine {
namespace {

constexpr int kInterfaceLayer = 5;

const Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1}, kGrey{0.5f, 0.5f, 0.5f, 1};

/// An interface of 320 × 180 units, drawn offscreen onto grey.
class PictureTest : public testing::Test {
 protected:
  PictureTest() {
    Screen::SetSize(320, 180, 200);
    offscreen.emplace();
    display.emplace(world, offscreen->GetFramebuffer());
    root = Create("root");
    root->SetLayer(kInterfaceLayer);
    root->Add<UIRoot>()->SetScaling(Scaling::Constrained, 320, 180, false, true);
    camera = AddCamera(1u << kInterfaceLayer);
    camera->SetBackground(kGrey);
  }

  Camera* AddCamera(unsigned mask) {
    Camera* one = Create("camera")->Add<Camera>();
    one->GetTransform().SetPosition({0, 0, -10});
    one->SetProjection(Projection::Orthographic);
    one->SetOrthographicSize(1);
    one->SetMask(mask);
    return one;
  }

  Panel* AddPanel(int depth, SceneObject* parent = nullptr) {
    SceneObject* object = Create("panel", parent ? parent : root);
    object->SetLayer(kInterfaceLayer);
    Panel* panel = object->Add<Panel>();
    panel->SetDepth(depth);
    return panel;
  }

  Picture* AddPicture(Panel& panel, const Color& color, Vector2 position, int width, int height,
                      int depth = 0) {
    Picture* picture = Create("picture", panel.GetObject())->Add<Picture>();
    picture->GetTransform().SetLocalPosition(position);
    picture->SetTexture(white);
    picture->SetColor(color);
    picture->SetSize(width, height);
    picture->SetDepth(depth);
    return picture;
  }

  /// In the unit of the interface.
  ModelRenderer* AddFigure(Joint root, const std::string& shader) {
    auto* figure = Create("figure", this->root)->Add<ModelRenderer>();
    figure->SetModel(Make<Model>(std::move(root)));
    figure->SetMaterial(Make<Material>(shader));
    return figure;
  }

  void Draw() {
    clock.Advance(0.1);
    world.RunFrame();
    seen = offscreen->Read();
  }

  /// At a point of the interface, from its middle.
  Color At(float x, float y) const {
    const auto column = static_cast<std::size_t>(160 + x), row = static_cast<std::size_t>(90 - y);
    const std::uint8_t* pixel = seen->GetPixels().data() + (row * 320 + column) * 4;
    return {static_cast<float>(pixel[0]) / 255, static_cast<float>(pixel[1]) / 255,
            static_cast<float>(pixel[2]) / 255, 1};
  }
  void ExpectColor(float x, float y, const Color& expected) const {
    const Color found = At(x, y);
    const float away = std::max(
        {std::abs(found.R - expected.R), std::abs(found.G - expected.G), std::abs(found.B - expected.B)});
    EXPECT_LT(away, 0.03f) << "at " << x << ", " << y << " is " << found.ToText();
  }
  /// The part of an area that isn't grey.
  float GetFilledShare(const Rect& area) const {
    int filled = 0;
    for (float y = area.Y; y < area.Y + area.Height; y++) {
      for (float x = area.X; x < area.X + area.Width; x++) filled += std::abs(At(x, y).G - kGrey.G) > 0.1f;
    }
    return static_cast<float>(filled) / (area.Width * area.Height);
  }

  ManualClock clock;
  std::optional<Offscreen> offscreen;
  World world{clock};
  std::optional<Display> display;
  SceneObject* root;
  Camera* camera;
  std::shared_ptr<Texture> white = Make<Texture>(4, 4);
  std::shared_ptr<Texture> seen;
};

TEST_F(PictureTest, DepthsOfPanelsComeBeforeThoseOfWidgets) {
  Panel* front = AddPanel(2);
  Panel* back = AddPanel(1);
  AddPicture(*back, kRed, {0, 0}, 100, 100, 50);
  AddPicture(*front, kBlue, {20, 0}, 40, 40, 2);
  Picture* middle = AddPicture(*front, kGreen, {0, 0}, 60, 60, 1);
  Draw();
  ExpectColor(-45, 0, kRed);
  ExpectColor(-25, 0, kGreen);
  ExpectColor(20, 0, kBlue);
  ExpectColor(60, 0, kGrey);
  EXPECT_EQ(display->GetDrawCalls(), 2);  // one for each panel

  middle->SetDepth(3);
  front->SetAlpha(0.5f);
  Draw();
  ExpectColor(10, 0, {0.25f, 0.5f, 0.25f, 1});
}

TEST_F(PictureTest, WindowsCutWhatPanelsShow) {
  Panel* outer = AddPanel(1);
  outer->SetClipping(Clipping::Hard);
  outer->SetWindow({-50, -40, 100, 80});
  Panel* inner = AddPanel(2, outer->GetObject());
  inner->SetClipping(Clipping::Soft);
  inner->SetWindow({0, -80, 80, 160});
  inner->SetSoftness({20, 1});
  AddPicture(*inner, kRed, {0, 0}, 300, 170);
  Draw();
  ExpectColor(-5, 0, kGrey);
  ExpectColor(45, 0, kRed);
  ExpectColor(55, 0, kGrey);
  ExpectColor(45, 45, kGrey);
  ExpectColor(10, 0, {0.76f, 0.24f, 0.24f, 1});  // halfway into the soft edge
}

TEST_F(PictureTest, ACircleFillsClockwiseFromTheTop) {
  Picture* picture = AddPicture(*AddPanel(1), kRed, {0, 0}, 100, 100);
  picture->SetKind(PictureKind::Filled);
  picture->SetFillDirection(FillDirection::Circle);
  picture->SetFillAmount(0.3f);
  Draw();
  ExpectColor(40, 40, kRed);
  ExpectColor(45, -5, kRed);
  ExpectColor(40, -40, kGrey);
  ExpectColor(-10, 40, kGrey);
}

TEST_F(PictureTest, MaterialsTakeColoursAndCutShapes) {
  Picture* picture = AddPicture(*AddPanel(1), kRed, {0, 0}, 100, 100);
  std::vector<std::uint8_t> halves(4 * 4 * 4, 255);
  std::fill(halves.begin() + 32, halves.end(), std::uint8_t{0});  // the lower half
  picture->TakeOwnMaterial().SetFloat("_Greyscale", 1);
  picture->TakeOwnMaterial().SetTexture("_Mask", Make<Texture>(4, 4, halves));
  Draw();
  ExpectColor(0, 25, {0.3f, 0.3f, 0.3f, 1});
  ExpectColor(0, -25, kGrey);
}

TEST_F(PictureTest, TextsAreReadable) {
  Panel* panel = AddPanel(1);
  Label* label = Create("label", panel->GetObject())->Add<Label>();
  label->SetSize(300, 60);
  label->SetFontSize(40);
  label->SetAlignment(Alignment::Left);
  label->SetText("[FF0000]I[-]__龙");
  Draw();
  const float size = label->GetTextSize().X;
  EXPECT_GT(GetFilledShare({-149, -20, 14, 40}), 0.1f);               // the I
  EXPECT_GT(GetFilledShare({-150 + size - 38, -18, 36, 34}), 0.25f);  // many strokes
  EXPECT_LT(GetFilledShare({-150 + size - 70, -5, 24, 20}), 0.01f);   // nothing above a low line
  EXPECT_EQ(GetFilledShare({-150 + size + 4, -30, 100, 60}), 0);
  label->SetText("");
  Draw();
  EXPECT_EQ(GetFilledShare({-150, -30, 300, 60}), 0);
}

TEST_F(PictureTest, TextsAreSharpOnceTheWindowHasGrown) {
  Label* label = Create("label", AddPanel(1)->GetObject())->Add<Label>();
  label->SetSize(300, 60);
  label->SetFontSize(40);
  label->SetText("Sharp");
  Screen::SetSize(80, 45, 200);
  Draw();
  Screen::SetSize(320, 180, 200);
  Draw();
  const std::shared_ptr<Texture> grown = seen;
  label->SetText("");
  Draw();
  label->SetText("Sharp");
  Draw();
  EXPECT_TRUE(grown->GetPixels() == seen->GetPixels());
}

TEST_F(PictureTest, AFigureStandsBetweenTwoPanels) {
  Panel* back = AddPanel(1);
  Panel* front = AddPanel(2);
  AddPicture(*back, kRed, {0, 0}, 200, 160);
  AddPicture(*front, kBlue, {30, 0}, 60, 20);
  SceneObject* object = Create("figure", root);
  object->SetLayer(kInterfaceLayer);
  object->GetTransform().SetLocalScale({80, 80, 80});
  object->GetTransform().SetLocalPosition({0, 0, 400});  // behind both, for whoever goes by the distance
  auto* figure = object->Add<ModelRenderer>();
  figure->SetModel(Make<Model>(Joint{.Solids = {{.Color = kGreen}}}));
  const auto material = Make<Material>("Unlit");
  figure->SetMaterial(material);
  Draw();
  material->SetQueue(back->GetQueue() + 5);
  Draw();
  ExpectColor(-60, 0, kRed);
  ExpectColor(-20, 0, kGreen);
  ExpectColor(20, 0, kBlue);
  ExpectColor(20, 20, kGreen);

  // Below a panel it needs no queue of its own.
  material->SetQueue(2000);
  object->SetParent(back->GetObject(), false);
  Draw();
  ExpectColor(-20, 0, kGreen);
  ExpectColor(20, 0, kBlue);
}

TEST_F(PictureTest, TheGamesShadersShowAFigureAsItIsAtRest) {
  ModelRenderer* figure =
      AddFigure({.Solids = {{.Size = 80, .Color = Color{0.2f, 0.4f, 0.2f, 1}}}}, "Figure");
  Draw();
  const Color usual = At(30, 30);
  for (const auto& [shader, overbright] :
       {std::pair("Unlit/Texture", 1.f), std::pair("Custom/UnlitShadows", 1.f), std::pair("Castle", 2.f)}) {
    SCOPED_TRACE(shader);
    figure->GetMaterial().SetShader(shader);
    figure->GetMaterial().SetFloat("_Overbright", overbright);
    Draw();
    ExpectColor(30, 30, usual);
    figure->GetMaterial().SetFloat("_Overbright", overbright * 1.5f);
    Draw();
    ExpectColor(30, 30, usual * Color{1.5f, 1.5f, 1.5f, 1});
  }
}

TEST_F(PictureTest, FiguresMayBeMirroredHideJointsAndHoldGlass) {
  const Solid glass{.Position = {40, 0, -100}, .Size = 40, .Color = kBlue.WithAlpha(0.5f)};
  const Solid back{.Position = {0, 0, 20}, .Size = {160, 60, 100}, .Color = kRed};
  const Joint gem{.Name = "Gem", .Solids = {{.Position = {-40, 0, -20}, .Size = 40, .Color = kGreen}}};
  ModelRenderer* figure = AddFigure({.Solids = {glass, back}, .Joints = {gem}}, "Unlit");
  figure->GetTransform().SetLocalScale({-1, 1, 1});
  Draw();
  ExpectColor(-40, 0, {0.5f, 0, 0.5f, 1});
  ExpectColor(40, 0, kGreen);
  figure->GetObject()->FindChild("Gem")->SetIsActive(false);
  Draw();
  ExpectColor(40, 0, kRed);
}

TEST_F(PictureTest, ALineGoesAllAroundARoundFigure) {
  const Solid ball{.Shape = SolidShape::Ball, .Size = 120, .Color = kRed, .Sides = 40};
  ModelRenderer* figure = AddFigure({.Solids = {ball}}, "Unlit");
  figure->GetMaterial().SetFloat("_Line", 16);  // four pixels on this screen
  figure->GetMaterial().SetColor("_LineColor", kBlue);
  Draw();
  for (float angle = 0; angle < 2 * std::numbers::pi_v<float>; angle += 0.05f) {
    const Vector2 way{std::cos(angle), std::sin(angle)};
    ExpectColor(way.X * 62, way.Y * 62, kBlue);
    ExpectColor(way.X * 66, way.Y * 66, kGrey);
  }
}

TEST_F(PictureTest, ADisplayMayRestAndDrawOn) {
  Picture* picture = AddPicture(*AddPanel(1), kRed, {0, 0}, 100, 100);
  Draw();
  display->SetIsDrawing(false);
  picture->SetColor(kBlue);
  Draw();
  ExpectColor(0, 0, kRed);
  picture->SetColor(kGreen);
  display->SetIsDrawing(true);
  Draw();
  ExpectColor(0, 0, kGreen);
}

TEST_F(PictureTest, CamerasKeepToTheirPartOfTheScreenAndTheirLayers) {
  AddPicture(*AddPanel(1), kRed, {0, 0}, 320, 180);
  Camera* second = AddCamera(1);
  second->SetDepth(1);
  second->SetBackground(kBlue);
  second->SetViewport({0.5f, 0.5f, 0.5f, 0.5f});
  Draw();
  ExpectColor(-80, 45, kRed);
  ExpectColor(80, 45, kBlue);
  ExpectColor(80, -45, kRed);
}

TEST_F(PictureTest, OnlyTheProcessorIsHandedAFrameInParts) {
  static int flushes;
  const GlFunctions real = std::exchange(gl, GlFunctions::MakeSilent());
  gl.Flush = [] { flushes++; };
  for (const bool isSoftware : {false, true}) {
    gl.IsSoftware = isSoftware;
    flushes = 0;
    DrawTriangles(0, 100000);
    EXPECT_EQ(flushes, isSoftware ? 1 : 0);
  }
  gl = real;
}

TEST_F(PictureTest, OnlyWhatAPageHidesIsLeftOut) {
  constexpr int kMapLayer = kInterfaceLayer + 1;
  Camera* mapCamera = AddCamera(1u << kMapLayer);
  mapCamera->SetDepth(-1);
  camera->SetClearMode(ClearMode::Depth);
  Panel* map = AddPanel(1);
  map->GetObject()->SetLayer(kMapLayer);
  AddPicture(*map, kRed, {}, 320, 180);
  Panel* page = AddPanel(1);
  page->SetIsOpaque(true);
  Picture* backdrop = AddPicture(*page, kBlue, {}, 320, 180);
  AddPicture(*page, kGreen, {}, 20, 20, 1);

  const auto expect = [this](int drawCalls, const Color& atTheEdge) {
    Draw();
    EXPECT_EQ(display->GetDrawCalls(), drawCalls);
    ExpectColor(-158, 0, atTheEdge);
  };
  expect(1, kBlue);
  page->SetAlpha(0.5f);
  expect(2, {0.5f, 0, 0.5f, 1});
  page->SetAlpha(1);
  backdrop->GetTransform().SetLocalPosition({5, 0, 0});
  expect(2, kRed);
  backdrop->GetTransform().SetLocalPosition({});
  camera->SetViewport({0.5f, 0, 0.5f, 1});
  expect(2, kRed);
  camera->SetViewport({0, 0, 1, 1});
  expect(1, kBlue);
  mapCamera->SetDepth(1);
  mapCamera->SetClearMode(ClearMode::Depth);
  expect(2, kRed);
  mapCamera->SetDepth(-1);
  page->GetObject()->SetIsActive(false);
  expect(1, kRed);
}

TEST_F(PictureTest, WhatACameraDrawsIntoATextureStandsUpright) {
  const auto image = Make<RenderTexture>(64, 64);
  AddPicture(*AddPanel(1), kRed, {0, 45}, 320, 90);  // the upper half
  camera->SetTarget(image);
  camera->SetDepth(-1);
  SceneObject* shown = Create("shown");
  shown->SetLayer(1);
  shown->Add<Panel>();
  auto* picture = shown->Add<Picture>();
  shown->GetTransform().SetLocalScale({0.01f, 0.01f, 1});
  picture->SetTexture(image);
  AddCamera(2);
  Draw();
  ExpectColor(0, 20, kRed);
  ExpectColor(0, -20, kGrey);
  EXPECT_EQ(ReadImage(image)->GetPixels().at(0), 255) << "red comes first when it is read back";
}

TEST_F(PictureTest, MissingPicturesShow) {
  Sprite* sprite = Create("sprite", AddPanel(1)->GetObject())->Add<Sprite>();
  sprite->SetSprite("lost");
  Draw();
  EXPECT_GT(GetFilledShare({-48, -48, 96, 96}), 0.9f);

  const auto original = TemplateReader(Assets::Get())
                            .Read(Data::Parse(R"({"layer": 5, "components": {
      "Panel": {"depth": 9}, "Picture": {"texture": "not/painted/yet", "width": 300, "height": 170}}})",
                                              "test"));
  Copy(*original, root);
  Draw();
  EXPECT_GT(GetFilledShare({-148, -83, 40, 166}), 0.9f);
}

}  // namespace
}  // namespace Engine
