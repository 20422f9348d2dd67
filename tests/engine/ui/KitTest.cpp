#include "engine/core/Console.h"
#include "engine/core/Palette.h"
#include "engine/resources/Assets.h"
#include "engine/resources/TemplateReader.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Script.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/TextInput.h"
#include "engine/ui/controls/Toggle.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/ScrollView.h"
#include "engine/ui/text/Localize.h"
#include "engine/ui/widgets/Sprite.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class PressReceiver : public Component {
 public:
  void Close() { Calls.push_back("Close"); }
  void OnButton(Button* button) { Calls.push_back("button of " + button->GetObject()->GetName()); }
  void OnTouch(SceneObject* sender, int) { Calls.push_back("object " + sender->GetName()); }

  std::vector<std::string> Calls;
  BOOST_DESCRIBE_CLASS(PressReceiver, (), (Close, OnButton, OnTouch), (), ())
};

class Presenter : public Component {
 public:
  Ref<Button> _button;
  Ref<Label> _caption;
  OptionalRef<SceneObject> _row;
  BOOST_DESCRIBE_CLASS(Presenter, (), (_button, _caption, _row), (), ())
};

/// Without a description of its own it would hear no click, so the engine refuses to compile its use.
class DeafButton : public Button {};
static_assert(!Detail::KeepsInherited<DeafButton>() && Detail::KeepsInherited<Button>());

ENGINE_REGISTER([] {
  Register<PressReceiver>("Tests.PressReceiver");
  Register<Presenter>("Tests.Presenter");
});

/// Templates as screens write them, with the pieces of the kit.
class KitTest : public InterfaceFixture, public Watched {
 protected:
  KitTest() {
    Console::SetIsPrinting(false);
    Console::OnLine().Add({this, [this](const LogLine& line) { logged.push_back(line.Text); }});
  }
  ~KitTest() override { Console::SetIsPrinting(true); }

  SceneObject* Show(std::string_view json, SceneObject* parent = nullptr) {
    const auto original = TemplateReader(Assets::Get()).Read(Data::Parse(json, "a.json"));
    return top = Copy(*original, parent ? parent : root->GetObject());
  }
  template <class T>
  T* Of(std::string_view name) {
    return Require(Require(top->FindBelow(name))->Get<T>());
  }
  Vector2 PlaceOf(std::string_view name) { return FindOnScreen(*top->FindBelow(name)); }
  void Tap(Vector2 point) {
    RunFrames(1);
    Press(point);
    RunFrames(3);
  }
  void Hover(Vector2 point) {
    Input::Get().ReportMouse(point);
    RunFrames(4);
  }

  SceneObject* top = nullptr;
  std::vector<std::string> logged;
};

// ---- the format ----

TEST_F(KitTest, AnIncluderGivesParametersFieldsAndComponents) {
  Show(R"({"template": "ui/button", "text": "Join", "colour": "blue", "width": 300, "scale": [2, 2],
           "Tests.Presenter": {"row": "ui/row"}, "changes": {"caption": {"style": "tag"}}})");
  EXPECT_EQ(top->Get<Sprite>()->GetSprite(), "button_blue");
  EXPECT_EQ(top->Get<Sprite>()->GetKind(), PictureKind::Sliced);
  EXPECT_EQ(top->GetTransform().GetLocalScale(), Vector3(2, 2, 1));
  const Presenter* presenter = top->Get<Presenter>();
  EXPECT_EQ(presenter->_button, top->Get<Button>());
  EXPECT_EQ(presenter->_caption->GetText(), "Join");
  EXPECT_EQ(presenter->_caption->GetFontSize(), 18);
  EXPECT_EQ(presenter->_caption->GetWidth(), 300 - 32);
  EXPECT_EQ(presenter->_row, Assets::Get().LoadTemplate("ui/row"));
  EXPECT_THAT(logged, IsEmpty());
}

TEST_F(KitTest, ParametersAndSlotsReachThroughATemplateInBetween) {
  Show(R"({"template": "ui/grid", "back": "box_night", "cellHeight": 50, "children": [
             {"name": "inner", "template": "ui/grid"}]})");
  EXPECT_EQ(top->Get<Sprite>()->GetSprite(), "box_night");
  EXPECT_EQ(top->FindChild("view/items")->Get<Grid>()->GetCellHeight(), 50);
  EXPECT_EQ(top->FindChild("view/items/inner")->Get<Sprite>()->GetSprite(), "box_sand");
}

TEST_F(KitTest, AnEmptyReferenceIsReportedWithItsPlace) {
  Show("{\"children\": [\n{\"name\": \"lonely\", \"Tests.Presenter\": {\"button\": null}}]}");
  EXPECT_THAT(logged, ElementsAre(testing::AllOf(HasSubstr("a.json, children[0 lonely].Tests.Presenter"),
                                                 HasSubstr("\"caption\""), HasSubstr("line 2"))));
}

TEST_F(KitTest, ControlsLeaveDistantObjectsAlone) {
  Show(R"({"children": [
    {"name": "thumb of dragon", "position": [500, 0]}, {"name": "back", "Widget": {}},
    {"name": "label", "Label": {"text": "Name"}}, {"name": "field", "TextInput": {}}, {"template": "ui/bar"},
    {"name": "a", "Button": {"tinted": "back"}, "children": [{"name": "back", "Widget": {}}]}]})");
  EXPECT_EQ(top->GetChild(0)->GetTransform().GetLocalPosition().X, 500);
  EXPECT_EQ(top->GetChild(2)->Get<Label>()->GetText(), "Name");
  EXPECT_EQ(Of<Button>("a")->GetTinted()->GetObject(), top->FindChild("a/back"));
}

TEST_F(KitTest, ASpriteTakesFromItsPictureWhatIsLeftOut) {
  Show(
      R"({"children": [{"name": "a", "Sprite": {"sprite": "egg"}}, {"name": "b", "Sprite": {"sprite": "egg", "width": 72}},
                        {"name": "c", "Sprite": {"sprite": "button_red", "width": 300}}]})");
  const auto size = [&](const char* name) {
    return std::pair(Of<Sprite>(name)->GetWidth(), Of<Sprite>(name)->GetHeight());
  };
  const auto natural = [&](const char* name) { return Of<Sprite>(name)->GetNaturalSize(); };
  EXPECT_EQ(size("a"), std::pair(int(natural("a").X), int(natural("a").Y)));
  EXPECT_EQ(size("b"), std::pair(72, int(std::lround(72 * natural("b").Y / natural("b").X))));
  EXPECT_EQ(size("c"), std::pair(300, int(natural("c").Y)));
}

TEST_F(KitTest, AKeyIsLookedUpUntilCodeWritesAnotherText) {
  TextTable::Load("KEY,en\nJOIN_KEY,\"Join\"");
  Label* caption = Show(R"({"template": "ui/button", "text": "JOIN_KEY"})")->FindBelow<Label>();
  EXPECT_EQ(caption->GetText(), "Join");
  top->SetIsActive(false);
  caption->SetText("Leave");
  top->SetIsActive(true);
  EXPECT_EQ(caption->GetText(), "Leave");
  TextTable::Load("KEY");
}

TEST_F(KitTest, APatternStandsAroundWhateverCodeWrites) {
  TextTable::Load("KEY,en\nAGO_KEY,\"{0} ago\"");
  auto* time = Show(R"({"Label": {"pattern": "AGO_KEY", "size": [200, 40]}})")->Get<Label>();
  EXPECT_EQ(time->GetShownText(), "") << "without a text there is nothing to say of it";
  time->SetText("3s");
  EXPECT_EQ(time->GetText(), "3s");
  EXPECT_EQ(time->GetShownText(), "3s ago");
  EXPECT_EQ(time->GetLayout().Glyphs.size(), 6u);
  EXPECT_EQ(Show(R"({"Label": {"pattern": "+{0}", "text": "5"}})")->Get<Label>()->GetShownText(), "+5");
  TextTable::Load("KEY");
}

TEST_F(KitTest, DepthsCountFromAboveEvenInCopies) {
  SceneObject* frame =
      Show(R"({"Panel": {"depth": 10}, "Widget": {"depth": 20}, "children": [{"template": "ui/list"}]})");
  const Panel* list = Of<Panel>("view");
  const SceneObject* button =
      Show(R"({"template": "ui/button", "changes": {"caption": {"depth": 2}}})", frame);
  EXPECT_EQ(button->Get<Sprite>()->GetDepth(), 20);
  EXPECT_EQ(Of<Label>("caption")->GetDepth(), 22);
  frame->Get<Panel>()->SetDepth(500);
  RunFrames(1);
  EXPECT_EQ(Panel::GetAll().back(), list);
}

TEST_F(KitTest, AnchoredThingsKeepTheirSizeAndFollowTheScreen) {
  Show(R"({"Panel": {}, "children": [
    {"name": "corner", "position": [-40, -40], "Widget": {"size": [60, 60], "anchor": "TopRight"}},
    {"name": "page", "Widget": {"fill": 20}}]})");
  EXPECT_EQ(top->GetChild(0)->GetTransform().GetLocalPosition(), Vector3(600, 320, 0));
  Screen::SetSize(1600, 720, 200);
  RunFrames(1);
  ExpectNear(top->GetChild(0)->GetTransform().GetLocalPosition(), {760, 320, 0});
  EXPECT_EQ(Of<Widget>("corner")->GetWidth(), 60);
  EXPECT_EQ(Of<Widget>("page")->GetWidth(), 1560);
}

// ---- bound methods ----

TEST_F(KitTest, ACallStopsAtTheNearestReceiverWhichGetsWhatItAsksFor) {
  Show(R"({"Tests.PressReceiver": {}, "children": [{"name": "inner", "Tests.PressReceiver": {}, "children": [
    {"name": "other", "Button": {}},
    {"name": "a", "template": "ui/button",
     "click": ["Close", "OnTouch", {"method": "OnButton", "argument": "other"}, "Clsoe"]}]}]})");
  Tap({640, 360});
  EXPECT_THAT(Of<PressReceiver>("inner")->Calls, ElementsAre("Close", "object a", "button of other"));
  EXPECT_THAT(top->Get<PressReceiver>()->Calls, IsEmpty());
  EXPECT_THAT(logged, ElementsAre(HasSubstr("Clsoe")));
}

TEST_F(KitTest, AButtonElsewhereCanDoWhatAnotherDoes) {
  const PressReceiver* receiver = Show(R"({"Tests.PressReceiver": {}, "children": [
    {"name": "a", "template": "ui/button", "click": "OnButton"}]})")
                                      ->Get<PressReceiver>();
  Button* source = Of<Button>("a");
  int heard = 0;
  source->Clicked.Add({this, [&heard] { heard++; }});
  Button* copy = Copy(*source->GetObject(), root->GetObject())->Get<Button>();
  copy->Clicked.Imitate(source->Clicked, *source);
  copy->Click();
  EXPECT_THAT(receiver->Calls, ElementsAre("button of a"));
  EXPECT_EQ(heard, 1);
}

// ---- before anything is awake or seen ----

TEST_F(KitTest, ListsAreLaidOutWhileInactiveOrOfScaleZero) {
  for (const std::string state : {R"("scale": 1)", R"("scale": 0)", R"("active": false)"}) {
    SCOPED_TRACE(state);
    Show("{" + state +
         R"(, "children": [{"name": "view", "Panel": {"clipping": "Hard"}, "ScrollView": {}, "children": [
      {"name": "table", "Table": {"columns": 1}, "children": [
        {"Widget": {}}, {"Widget": {}, "active": false}, {"Widget": {}}, {"name": "last", "Widget": {}}]}]}]})");
    Of<Table>("table")->Reposition();
    Of<ScrollView>("view")->ResetPosition();
    top->GetTransform().SetLocalScale(Vector3::One());
    top->SetIsActive(true);
    RunFrames(1);
    ExpectNear(PlaceOf("last"), {640 + 50, 360 + 100 - 250, 0});
    EXPECT_EQ(Of<Panel>("view")->GetBoundsIn(top->GetTransform()), (Rect{-150, -100, 300, 200}));
    Destroy(top);
  }
}

TEST_F(KitTest, AnInactiveBarTakesItsValue) {
  ProgressBar* bar = Show(R"({"template": "ui/bar", "active": false})")->Get<ProgressBar>();
  bar->SetValue(0.5f);
  top->SetIsActive(true);
  RunFrames(1);
  EXPECT_EQ(Of<Sprite>("foreground")->GetWidth(), 150);
  bar->SetValue(1);
  EXPECT_EQ(Of<Sprite>("foreground")->GetWidth(), 300);
}

TEST_F(KitTest, ADelayedTweenShowsItsBeginningWhileItWaits) {
  Show(R"({"Widget": {}, "TweenAlpha": {"from": 0, "delay": 0.5}})");
  EXPECT_EQ(top->Get<Widget>()->GetAlpha(), 0);
}

// ---- fingers ----

TEST_F(KitTest, AWheelIsSeenOnlyByWhoWaits) {
  Show(R"({"template": "ui/spinner"})");
  for (int i = 0; i < 2; i++) {
    EXPECT_EQ(top->Get<Sprite>()->GetAlpha(), 0);
    // However long a single frame takes.
    RunFrames(1, 2);
    RunFrames(1);
    EXPECT_EQ(top->Get<Sprite>()->GetAlpha(), 0);
    RunFrames(4);
    EXPECT_FLOAT_EQ(top->Get<Sprite>()->GetAlpha(), 1);
    // One wait follows the other.
    top->SetIsActive(false);
    top->SetIsActive(true);
    EXPECT_FLOAT_EQ(top->Get<Sprite>()->GetAlpha(), 1);
    // The next time it begins anew.
    top->SetIsActive(false);
    RunFrames(1);
    top->SetIsActive(true);
  }
}

TEST_F(KitTest, AButtonTintsItsWidgetAndKeepsItsColourAndAlpha) {
  Widget* widget =
      Show(R"({"Widget": {"color": "ink 50%"}, "Button": {"hoverColor": "#808080"}})")->Get<Widget>();
  Hover({640, 360});
  EXPECT_EQ(widget->GetColor(), Palette::GetColor("ink 50%") * *Color::Parse("808080"));
  Hover({0, 0});
  EXPECT_EQ(widget->GetColor(), Palette::GetColor("ink 50%"));
  widget->SetColor(Palette::GetColor("leaf"));
  Hover({640, 360});
  Hover({0, 0});
  EXPECT_EQ(widget->GetColor(), Palette::GetColor("leaf"));
  EXPECT_EQ(Show(R"({"Widget": {}, "Button": {"normalColor": "sky"}})")->Get<Widget>()->GetColor(),
            Palette::GetColor("sky"));
}

TEST_F(KitTest, ADisabledButtonLooksSoUntilCodeEndsIt) {
  Button* button = Show(R"({"Widget": {}, "Button": {"enabled": false}})")->Get<Button>();
  const Widget* widget = top->Get<Widget>();
  EXPECT_EQ(widget->GetColor(), button->GetDisabledColor());
  button->SetIsEnabled(true);
  EXPECT_EQ(widget->GetColor(), Color::White());
  button->SetState(ButtonState::Disabled, true);
  Hover({640, 360});
  Hover({0, 0});
  top->SetIsActive(false);
  top->SetIsActive(true);
  EXPECT_EQ(widget->GetColor(), button->GetDisabledColor());
}

TEST_F(KitTest, TabsLeaveThoseOfAnotherScreenAlone) {
  Show(R"({"children": [{"children": [{"name": "behind", "template": "ui/tab", "on": true}]},
    {"name": "a", "template": "ui/tab", "on": true}, {"name": "b", "template": "ui/tab"}]})");
  Tap({640, 360});
  EXPECT_FALSE(Of<Toggle>("a")->IsOn());
  EXPECT_TRUE(Of<Toggle>("b")->IsOn() && Of<Toggle>("behind")->IsOn());
}

TEST_F(KitTest, ABareColliderBlocksThePanelsBehindItsOwn) {
  Show(R"({"Tests.PressReceiver": {}, "children": [
    {"Panel": {"depth": 1000}, "children": [{"name": "blocker", "BoxCollider": {"size": [2000, 2000, 0]}}]},
    {"template": "ui/button", "click": "Close"}]})");
  Tap({640, 360});
  EXPECT_THAT(top->Get<PressReceiver>()->Calls, IsEmpty());
}

TEST_F(KitTest, AClickSurvivesAMoveThatNobodyTakes) {
  const PressReceiver* receiver =
      Show(R"({"template": "ui/button", "click": "Close", "Tests.PressReceiver": {}})")->Get<PressReceiver>();
  RunFrames(1);
  Drag({600, 360}, {680, 360});
  RunFrames(8);
  EXPECT_EQ(receiver->Calls.size(), 1u);
  Drag({600, 360}, {900, 360});
  RunFrames(8);
  EXPECT_EQ(receiver->Calls.size(), 1u) << "it left the button";
}

TEST_F(KitTest, AThumbMayLandBesideASmallButton) {
  const PressReceiver* receiver =
      Show(R"({"template": "ui/close", "click": "Close", "Tests.PressReceiver": {}})")->Get<PressReceiver>();
  Tap({640 + 42, 360 + 42});
  EXPECT_EQ(receiver->Calls.size(), 1u);
}

TEST_F(KitTest, AListTakesTheDragsAndWheelTurnsOfItsButtons) {
  Show(R"({"template": "ui/list", "Tests.PressReceiver": {}, "children": [
    {"name": "a", "template": "ui/button", "click": "Close", "height": 900, "EventTrigger": {}}]})");
  RunFrames(1);
  const float before = PlaceOf("a").Y;
  Hover({640, 360});
  Input::Get().ReportWheel(-1);
  RunFrames(1);
  const float turned = PlaceOf("a").Y;
  EXPECT_GT(turned, before + 50);
  Drag({640, 300}, {640, 400});
  RunFrames(8);
  EXPECT_GT(PlaceOf("a").Y, turned + 80);
  EXPECT_THAT(top->Get<PressReceiver>()->Calls, IsEmpty());
}

TEST_F(KitTest, AFieldShowsItsCaretKeepsWhatItHasWhenFullAndRepeatsKeys) {
  const TextInput* field =
      Show(R"({"template": "ui/input", "limit": 6, "value": "abcdef"})")->Get<TextInput>();
  EXPECT_FALSE(Of<Sprite>("caret")->IsEnabled());
  Tap({640, 360});
  EXPECT_TRUE(Of<Sprite>("caret")->IsEnabled());
  const float end = PlaceOf("caret").X;
  Input::Get().ReportKey(Key::Home, true);
  Type("X");
  RunFrames(1);
  EXPECT_EQ(field->GetValue(), "abcdef");
  EXPECT_NEAR(end - PlaceOf("caret").X, field->GetLabel()->GetTextSize().X, 1);
  Input::Get().ReportKey(Key::End, true);
  for (int i = 0; i < 3; i++) Input::Get().ReportKey(Key::Backspace, true);
  RunFrames(1);
  EXPECT_EQ(field->GetValue(), "abc");
}

TEST_F(KitTest, AWordIsWrittenInOneTypeface) {
  auto* label = Show(R"({"Label": {"style": "title"}})")->Get<Label>();
  const auto findFaces = [label](const char* text) {
    label->SetText(text);
    std::set<const FontFace*> faces;
    for (const Glyph& glyph : label->GetLayout().Glyphs) faces.insert(glyph.Face);
    return faces;
  };
  const std::set<const FontFace*> round = findFaces("12");
  const float base = label->GetLayout().Glyphs[0].Position.Y;
  ASSERT_EQ(round.size(), 1);
  for (const char* text : {"Łężćčřů ßœÆ ğışİő", "Dis\u2011leur\u00A0: 12\u202F000"})
    EXPECT_EQ(findFaces(text), round) << text;
  // Pictures change nothing about the letters.
  for (const char* text : {"Ann ⚑", "Ann ❤\uFE0F", "👩\u200D🚀 Ann", "👍🏽 Ann"})
    EXPECT_TRUE(findFaces(text).contains(*round.begin())) << text;
  // Other scripts, letters that are missing, and accents of their own.
  for (const char* text :
       {"レベル 12", "1д 12ч", "Δράκος 7", "Nguyễn", "Ẋx\u0302", "e\u0301 Ann", "Ann דרקון"})
    EXPECT_FALSE(findFaces(text).contains(*round.begin())) << text;
  EXPECT_FLOAT_EQ(label->GetLayout().Glyphs[0].Position.Y, base) << "they stand on the same line";
}

}  // namespace
}  // namespace Engine
