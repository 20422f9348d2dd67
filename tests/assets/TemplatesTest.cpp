#include <gmock/gmock.h>

#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "engine/physics/Collider.h"
#include "engine/render/Screen.h"
#include "engine/resources/Bundles.h"
#include "engine/resources/Project.h"
#include "engine/resources/TemplateReader.h"
#include "engine/scene/World.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/controls/BoundEvent.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/text/Localize.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Sprite.h"

namespace Engine {
namespace {

using testing::HasSubstr;

/// Other JSON files, texts and tables for example, have none of these keys at their top.
bool IsTemplate(const Data& file) {
  return file.Find("children") || file.Find("components") || file.Find("template") || file.Find("name");
}

std::string GetPath(const SceneObject& object) {
  return object.GetParent() ? GetPath(*object.GetParent()) + "/" + object.GetName() : object.GetName();
}

unsigned GetTouchedLayers(const SceneObject& top) {
  unsigned mask = 0;
  for (const UICamera* camera : top.FindAllBelow<UICamera>(Search::Everything)) {
    if (camera->GetCamera()) mask |= camera->GetCamera()->GetMask();
  }
  return mask;
}

/// Finds what would otherwise show only when a player gets there.
class Templates : public testing::Test, public Watched {
 protected:
  Templates() {
    SetUpProject(_world, Assets::Get());
    Console::OnLine().Add({this, &Templates::Hear});
    if (const auto texts = Assets::Get().LoadText("localization/en"))
      _texts = Data::Parse(texts->Text, "en.json");
  }

  void CheckAll(Assets& assets) {
    for (const std::string& path : assets.GetPaths()) {
      Guarded(path, [&] {
        if (!IsTemplate(assets.ReadTemplate(path))) return;
        if (const SceneObject* top = assets.LoadTemplate(path)) Check(*top, path);
      });
    }
  }

  void Check(const SceneObject& top, const std::string& file) {
    for (Component* component : top.FindAllBelow<Component>(Search::Everything)) {
      const auto report = [&](const std::string& finding) {
        if (!finding.empty())
          findings += file + ", " + GetPath(*component->GetObject()) + ": " + finding + "\n";
      };
      report(CheckCalls(*component));
      if (const auto* sprite = dynamic_cast<Sprite*>(component)) report(CheckSprite(*sprite));
      if (const auto* text = dynamic_cast<Localize*>(component)) report(CheckKey(*text));
      if (const auto* collider = dynamic_cast<Collider*>(component)) report(CheckLayer(*collider, top));
    }
  }

  std::string findings;

 private:
  void Hear(const LogLine& line) {
    if (line.Kind != LogKind::Message) findings += line.Text + "\n";
  }

  static std::string CheckCalls(Component& sender) {
    const TypeInfo& type = *FindType(sender);
    for (const Field& field : type.Fields) {
      if (field.Kind != &KindOf<BoundEvent>()) continue;
      for (const BoundCall& call : static_cast<BoundEvent*>(field.In(type.Whole(sender)))->GetCalls()) {
        // A row may call the screen in which it will be put.
        const auto hasIt = [&](const TypeInfo* other) { return other->FindMethod(call.Method) != nullptr; };
        if (FindReceiver(call, sender) || (!call.Target && std::ranges::any_of(GetRegisteredTypes(), hasIt)))
          continue;
        return "nobody takes the call of \"" + call.Method + "\"";
      }
    }
    return {};
  }

  static std::string CheckSprite(const Sprite& sprite) {
    return sprite.GetSprite().empty() || sprite.GetEntry()
               ? ""
               : "there is no sprite \"" + sprite.GetSprite() + "\"";
  }

  std::string CheckKey(const Localize& text) const {
    const Label* label = text.Get<Label>();
    const std::string key = text.GetKey().empty() && label ? label->GetText() : text.GetKey();
    return key.empty() || _texts.Find(key) ? "" : "there is no English text for \"" + key + "\"";
  }

  static std::string CheckLayer(const Collider& collider, const SceneObject& top) {
    const SceneObject* named = collider.GetObject();
    if (!named->FindAbove<Panel>()) return {};
    while (named && !named->HasOwnLayer()) named = named->GetParent();
    unsigned touched = GetTouchedLayers(top);
    // Without cameras of its own it is put into an interface, whose layer it takes unless it names one.
    if (touched == 0 && !named) return {};
    if (touched == 0) touched = GetTouchedLayers(*Require(Assets::Get().LoadTemplate("ui/interface")));
    return touched & Layers::MaskOf(collider.GetObject()->GetLayer()) ? ""
                                                                      : "no camera lets fingers reach it";
  }

  ManualClock _clock;
  World _world{_clock};
  Data _texts;
};

TEST_F(Templates, ThatShipAreSound) {
  CheckAll(Assets::Get());
  EXPECT_TRUE(findings.empty()) << findings;
}

TEST_F(Templates, OfAllBundlesAreSound) {
  for (const auto& file : std::filesystem::recursive_directory_iterator(Folders::Get().Assets)) {
    if (file.path().extension() != ".assetBundle") continue;
    if (const auto bundle = OpenBundle(file.path())) CheckAll(bundle->GetAssets());
  }
  EXPECT_TRUE(findings.empty()) << findings;
}

/// With another widget behind its backdrop, a page would have the whole map drawn behind it again.
TEST_F(Templates, OfPagesHideTheMapOnEveryScreen) {
  SceneObject* root = Copy(*Require(Assets::Get().LoadTemplate("ui/interface")));
  std::vector<std::string> pages;
  for (const std::string& path : Assets::Get().GetPaths()) {
    const Data look = Assets::Get().ReadTemplate(path).Find("template");
    if (!look || look.AsText() != "ui/screen") continue;
    pages.push_back(path);

    // Only its looks: the scripts of a page need a player.
    SceneObject* holder = Create("holder", root);
    holder->SetIsActive(false);
    const SceneObject* page = Copy(*Assets::Get().LoadTemplate(path), holder);
    for (Component* component : page->FindAllBelow<Component>(Search::Everything)) {
      if (!dynamic_cast<Area*>(component)) Destroy(component);
    }
    holder->SetIsActive(true);
    const auto fills = [page](const Camera* camera) { return page->Get<Panel>()->Fills(*camera); };
    for (const auto& [width, height] : {std::pair(1280, 720), {1024, 768}, {1600, 720}}) {
      Screen::SetSize(width, height, 200);
      World::Get().RunFrame();
      EXPECT_TRUE(std::ranges::any_of(Camera::GetAll(), fills)) << path << " at " << width << " x " << height;
    }
    Destroy(holder);
  }
  EXPECT_THAT(pages, testing::Contains("BuildMap/GUI/Shop/KTShopView"));
}

TEST_F(Templates, AreCheckedForWhatAuthorsGetWrong) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"template": "ui/button", "click": "Clsoe"})", "nobody takes the call of \"Clsoe\""},
      {R"({"template": "ui/button", "colour": "gold", "sprite": "buton"})", "there is no sprite \"buton\""},
      {R"({"template": "ui/title", "text": "NO_SUCH_KEY"})", "banner/title: there is no English text"},
      {R"({"template": "ui/popup", "layer": "Lane"})", "Popup/dim: no camera lets fingers reach it"},
  };
  for (const auto& [json, finding] : cases) {
    findings.clear();
    Check(*TemplateReader(Assets::Get()).Read(Data::Parse(json, "a.json")), "a");
    EXPECT_THAT(findings, HasSubstr(finding));
  }
}

}  // namespace
}  // namespace Engine
