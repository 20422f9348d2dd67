#include "engine/resources/Assets.h"
#include "engine/resources/TemplateReader.h"
#include "engine/ui/Script.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/text/Label.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Engine {
namespace {

/// Fades out when its exit is pressed, and tells whoever opened it.
class Popup : public Component {
 public:
  Event<> Closed;

  void Close() { Run(Leave()); }

 private:
  Routine Leave() {
    while (_frame->GetAlpha() > 0) {
      _frame->SetAlpha(std::max(0.f, _frame->GetAlpha() - World::Get().GetTime().GetUnscaledDelta()));
      co_yield NextFrame{};
    }
    Closed();
  }

  Ref<Panel> _frame;  // filled by its name
  BOOST_DESCRIBE_CLASS(Popup, (), (Close), (), (_frame))
};
ENGINE_REGISTER([] { Register<Popup>("Tests.Popup"); });

constexpr std::string_view kPopup = R"({
  "name": "frame", "components": {"Panel": {"depth": 20}, "Tests.Popup": {}},
  "children": [
    {"name": "title", "position": [0, 100, 0], "components": {"Label": {"text": "Paused", "width": 300}}},
    {"name": "Exit", "position": [120, -80, 0], "components": {
      "Widget": {"width": 100, "height": 40, "depth": 2, "fitsCollider": true}, "BoxCollider": {},
      "Button": {"Clicked": ["Close"]}}}]})";

TEST_F(InterfaceFixture, APopupFromATemplateFadesWhenItsButtonIsPressed) {
  const auto original = TemplateReader(Assets::Get()).Read(Data::Parse(kPopup, "popup"));
  const Ref<SceneObject> popup = Copy(*original, root->GetObject());
  auto* component = popup->Get<Popup>();
  component->Closed.Add({root, [popup] { Destroy(popup); }});
  component->Closed.Add({component, [] { ADD_FAILURE() << "what is destroyed hears nothing more"; }});
  Press({640 + 120, 360 - 80});
  RunFrames(2);
  EXPECT_FLOAT_EQ(popup->Get<Panel>()->GetAlpha(), 0.9f);
  RunFrames(1);
  EXPECT_FLOAT_EQ(popup->FindBelow<Label>()->GetAppearance().Alpha, 0.8f);
  RunFrames(12);
  EXPECT_EQ(popup, nullptr);
}

}  // namespace
}  // namespace Engine
