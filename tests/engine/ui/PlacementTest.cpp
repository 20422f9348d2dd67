#include "engine/ui/layout/FollowTarget.h"
#include "engine/ui/layout/ScreenAnchor.h"
#include "engine/ui/layout/Viewport.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/text/Localize.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Engine {
namespace {

using testing::ElementsAre;

TEST_F(InterfaceFixture, MarksFollowTheScene) {
  Camera* scene = Create("scene camera")->Add<Camera>();
  scene->GetObject()->SetTag("MainCamera");
  SceneObject* dragon = Create("dragon");
  dragon->GetTransform().SetPosition({0, 0, 10});
  SceneObject* mark = Create("mark", root->GetObject());
  SceneObject* picture = Create("picture", mark);
  FollowTarget* follow = mark->Add<FollowTarget>();
  follow->SetTarget(dragon);
  follow->SetOffsets({0, 1, 0}, {5, 0});
  RunFrames(1);
  // One unit up, ten ahead, seen under 60 degrees.
  ExpectNear(mark->GetTransform().GetLocalPosition(), {5, 360 / (10 * std::tan(0.5236f)), 0}, 0.1f);
  dragon->GetTransform().SetPosition({0, 0, -10});
  RunFrames(1);
  EXPECT_FALSE(picture->IsActive());
}

TEST_F(InterfaceFixture, CamerasAndObjectsKeepToTheirPartOfTheScreen) {
  Camera* stage = Create("stage")->Add<Camera>();
  stage->GetObject()->Add<Viewport>()->Set(UICamera::GetAll()[0]->GetCamera(),
                                           Add("a", {-320, 180}, 1, 1)->GetObject(),
                                           Add("b", {0, -360}, 1, 1)->GetObject());
  ScreenAnchor* anchor = Create("corner", root->GetObject())->Add<ScreenAnchor>();
  anchor->SetSide(Pivot::BottomRight);
  anchor->SetRelativeOffset({-0.25f, 0});
  anchor->SetOffset({0, 10});
  RunFrames(1);
  const Rect view = stage->GetViewport();
  ExpectNear({view.X, view.Y, 0}, {0.25f, 0, 0});
  ExpectNear({view.Width, view.Height, 0}, {0.25f, 0.75f, 0});
  ExpectNear(anchor->GetTransform().GetLocalPosition(), {320, -350, 0});
}

TEST_F(InterfaceFixture, SpritesTakeTheirSizesFromTheAtlas) {
  const auto atlas = Make<Atlas>();
  atlas->SetEntries({{"frame", {0, 0, 30, 20}, {8, 8, 5, 5}, {1, 1, 0, 0}}});
  Sprite* sprite = Add<Sprite>("sprite", {}, 100, 50);
  sprite->SetAtlas(atlas);
  sprite->TakeNaturalSize();
  EXPECT_EQ(sprite->GetWidth(), 100) << "no picture, no size";
  sprite->SetSprite("frame");
  sprite->TakeNaturalSize();
  EXPECT_EQ(sprite->GetWidth(), 32);
  sprite->SetKind(PictureKind::Sliced);
  sprite->SetSize(0, 100);
  EXPECT_EQ(sprite->GetWidth(), 16) << "its edges need as much";

  Picture* picture = Add<Picture>("picture", {}, 100, 50);
  const auto shared = Make<Material>("Unlit");
  picture->SetMaterial(shared);
  picture->TakeOwnMaterial().SetFloat("_Greyscale", 0.5f);
  EXPECT_FALSE(shared->Has("_Greyscale"));
  EXPECT_EQ(picture->GetMaterial()->GetFloat("_Greyscale"), 0.5f);
  EXPECT_EQ(picture->GetMaterial()->GetShader(), "Unlit");
}

TEST_F(InterfaceFixture, LocalisedLabelsChangeWithTheLanguage) {
  TextTable::Load("KEY,es,en\nHELLO,\"Hola, \"tú\"\\n\",\"Hello\"\nBYE,\"Adiós\",\"Bye\"\n");
  Label* label = Add<Label>("label", {}, 100, 50);
  label->SetText("HELLO");
  Localize* localize = label->GetObject()->Add<Localize>();
  EXPECT_EQ(label->GetText(), "Hola, \"tú\"\n");
  TextTable::SetLanguage("en");
  EXPECT_EQ(label->GetText(), "Hello");
  EXPECT_THAT(TextTable::GetLanguages(), ElementsAre("en", "es"));
  localize->SetKey("NOTHING");
  EXPECT_EQ(label->GetText(), "NOTHING");
  localize->SetIsEnabled(false);
  label->SetText("Mine");
  TextTable::Load("KEY,de\nNOTHING,\"a \",\" b\"");
  EXPECT_EQ(label->GetText(), "Mine");
  EXPECT_EQ(TextTable::Find("NOTHING"), "a \",\" b") << "one language, one text";
  TextTable::Load("KEY\nHELLO,\"Hello\"\n");
  EXPECT_EQ(TextTable::Find("HELLO"), "HELLO") << "no language, no text";
}

TEST_F(InterfaceFixture, WhatScreensHaveWrittenFollowsANewTable) {
  TextTable::Load("KEY,en\nHELLO,\"Hello\"\nFIRE,\"Fire\"\nSHOOT,\"Fire\"\n");
  const auto add = [this](const char* text, bool readsTags = true) {
    Label* label = Add<Label>(text, {}, 100, 50);
    label->SetReadsTags(readsTags);
    label->SetText(text);
    return label;
  };
  Label* written = add("Hello");
  Label* missing = add("LEAGUE");
  Label* ambiguous = add("Fire");
  Label* said = add("Hello", /*readsTags=*/false);
  TextTable::Load("KEY,en\nHELLO,\"Hi\"\nLEAGUE,\"Cove\"\nFIRE,\"Flames\"\nSHOOT,\"Fire\"\n");
  EXPECT_THAT((std::array{written->GetText(), missing->GetText(), ambiguous->GetText(), said->GetText()}),
              ElementsAre("Hi", "Cove", "Fire", "Hello"));
  TextTable::Load("KEY");
}

}  // namespace
}  // namespace Engine
