#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/stat.h>

#include <fstream>
#include <random>

#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "engine/resources/Bundles.h"
#include "engine/resources/Preferences.h"
#include "engine/resources/Project.h"
#include "engine/resources/TemplateReader.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

/// Files that a test writes down; gone with it.
class FolderTest : public testing::Test {
 protected:
  FolderTest() {
    char name[] = "/tmp/engine-test-XXXXXX";
    folder = mkdtemp(name);
    Console::SetIsPrinting(false);
    Console::OnLine().Add({&lines, &Lines::Hear});
  }
  ~FolderTest() override {
    Console::SetIsPrinting(true);
    std::filesystem::remove_all(folder);
  }
  void Write(const std::string& file, std::string_view content) {
    ASSERT_TRUE(WriteFile(folder / file, content));
  }

  struct Lines : Watched {
    void Hear(const LogLine& line) { All.push_back(line.Text); }
    std::vector<std::string> All;
  } lines;
  std::filesystem::path folder;
};

class Page : public Component {
 public:
  Ref<Component> Title;
  Ref<SceneObject> Exit;
  std::vector<Ref<SceneObject>> Rows;
  int Size = 5;
  BOOST_DESCRIBE_CLASS(Page, (), (Title, Exit, Rows, Size), (), ())
};
class Line : public Component {
 public:
  std::string Value;
  BOOST_DESCRIBE_CLASS(Line, (), (Value), (), ())
};
struct Tune {
  std::string Name;
  float Volume = 1;
};
BOOST_DESCRIBE_STRUCT(Tune, (), (Name, Volume))
class TuneList : public Resource {
 public:
  std::vector<Tune> Sounds;
  std::vector<std::shared_ptr<TuneList>> Others;
  bool IsLoaded = false;
  void OnLoaded() override { IsLoaded = true; }
  BOOST_DESCRIBE_CLASS(TuneList, (), (Sounds, Others), (), ())
};
ENGINE_REGISTER([] {
  Register<Page>("Tests.Page");
  Register<Line>("Tests.Line");
  Register<TuneList>("Tests.TuneList");
});

class TemplateTest : public FolderTest {
 protected:
  Assets& Open() { return *(assets = std::make_unique<Assets>(OpenFolder(folder))); }
  void Build(const std::string& json) { TemplateReader(*assets).Read(Data::Parse(json, "damaged")); }
  ManualClock clock;
  World world{clock};
  std::unique_ptr<Assets> assets;
};

TEST_F(TemplateTest, AreBuiltWithAllTheirReferences) {
  Write("ui/Row.json",
        R"({"name": "row", "children": [{"name": "label", "components": {"Line": {"Value": "?"}}}]})");
  Write("ui/Screen.json", R"({
    "name": "screen", "layer": 3, "components": {"Tests.Page": {"Rows": ["list/a", "b"], "Size": 7}},
    "children": [
      {"name": "Title big", "components": {"Line": {"Value": "Hello"}}},
      {"name": "Exit", "active": false, "position": [1, 2, 3]},
      {"name": "list", "children": [
        {"template": "ui/row", "name": "a", "changes": {"label": {"components": {"Line": {"Value": "A"}}}}},
        {"template": "ui/row", "name": "b"}]}]})");
  SceneObject* original = Open().LoadTemplate("UI/screen");
  ASSERT_TRUE(original) << testing::PrintToString(lines.All);
  EXPECT_EQ(original, assets->LoadTemplate("ui/Screen"));
  EXPECT_FALSE(original->IsActiveInHierarchy());

  SceneObject* copy = Copy(*original);
  const Page* screen = copy->Get<Page>();
  EXPECT_EQ(screen->Title, copy->GetChild(0)->Get<Line>());
  EXPECT_EQ(screen->Exit, copy->GetChild(1));
  ASSERT_EQ(screen->Rows.size(), 2u);
  EXPECT_EQ(screen->Rows[1], copy->FindBelow("b"));
  EXPECT_EQ(screen->Size, 7);
  EXPECT_EQ(copy->GetLayer(), 3);
  EXPECT_EQ(screen->Rows[0]->FindBelow<Line>()->Value, "A");
  EXPECT_EQ(screen->Rows[1]->FindBelow<Line>()->Value, "?");
}

TEST_F(TemplateTest, FindLeftOutReferencesByName) {
  Write("list.json", R"({"children": [
    {"name": "a", "components": {"Page": {}}, "children": [{"name": "Title", "components": {"Line": {}}}]},
    {"name": "b", "components": {"Page": {"Exit": null}}, "children": [
      {"name": "Title big", "components": {"Line": {}}}, {"name": "Exit"}]},
    {"name": "c", "components": {"Page": {"enabled": false}}}]})");
  SceneObject* list = Open().LoadTemplate("list");
  ASSERT_TRUE(list) << testing::PrintToString(lines.All);
  const SceneObject* copy = Copy(*list);
  const auto screen = [copy](int row) { return copy->GetChild(row)->Get<Page>(); };
  EXPECT_EQ(screen(1)->Title->GetObject(), copy->FindChild("b/Title big")) << "the nearest one";
  EXPECT_EQ(screen(1)->Exit, nullptr) << "null is not left out";
  EXPECT_EQ(screen(2)->Title->GetObject(), copy->FindChild("a/Title")) << "the first in the file";
  EXPECT_EQ(screen(2)->Exit, copy->FindChild("b/Exit"));
  EXPECT_TRUE(screen(1)->IsEnabled());
  EXPECT_FALSE(screen(2)->IsEnabled());
}

TEST_F(TemplateTest, AreOnlyFoundBelowTheirFolder) {
  Write("in/a.json", "{}");
  Write("b.json", "{}");
  Assets inner(OpenFolder(folder / "in"));
  EXPECT_TRUE(inner.LoadTemplate("A"));
  for (const std::string& path : {std::string("../b"), std::string("x/../a"), std::string("file:a"),
                                  "/" + (folder / "in/a").string(), (folder / "in/a").string()}) {
    EXPECT_EQ(inner.LoadTemplate(path), nullptr) << path;
  }
}

TEST_F(TemplateTest, ReportFaultsAndGiveNothing) {
  const struct {
    const char* Json;
    const char* Message;
  } cases[] = {
      {R"({"components": {"Tests.Nothing": {}}})", "a.json, components.Tests.Nothing: there is no class"},
      {R"({"components": {"Line": {"valeu": "x"}}})",
       "components.Line.valeu: there is no member of this name to fill; there are Value"},
      {R"({"components": {"Line": {"Value": 1}}})", "a.json, components.Line.Value: expected a text"},
      {R"({"children": [{}, {"components": {"Page": {"Title": "none"}}}]})",
       "children[1].components.Page.Title"},
      {"{\"children\": [\n{},\n{\"name\": \"exit\",\n\"tag\": 3}]}",
       "children[1 exit].tag: expected a text (line 4)"},
      {R"({"nmae": "x"})", "a.json, nmae: an object has nothing"},
      {R"({"template": "a"})", "a.json, template: expected the path of a template"},
      {R"({"template": "../a"})", "a.json, template: expected the path of a template"},
      {R"({"name": )", "a.json, line 1"},
  };
  for (const auto& [json, message] : cases) {
    lines.All.clear();
    Write("a.json", json);
    EXPECT_EQ(Open().LoadTemplate("a"), nullptr) << json;
    EXPECT_THAT(lines.All, testing::Contains(HasSubstr(message))) << json;
  }
  EXPECT_EQ(assets->LoadTemplate("missing"), nullptr);
}

TEST_F(TemplateTest, RecordsOfSettingsNest) {
  Write("main.json", R"({"type": "Tests.TuneList", "Sounds": [{"Name": "a"}, ["b", 0.5]],
                         "Others": ["More", null, {"type": "TuneList", "Sounds": [["c"]]}]})");
  Write("more.json", R"({"type": "Tests.TuneList"})");
  Write("note.txt", "plain");
  const auto main = Open().Load<TuneList>("Main");
  ASSERT_TRUE(main) << testing::PrintToString(lines.All);
  EXPECT_TRUE(main->IsLoaded);
  EXPECT_EQ(main->GetName(), "main");
  EXPECT_EQ(main->Sounds[1].Volume, 0.5f);
  ASSERT_EQ(main->Others.size(), 3u);
  EXPECT_EQ(main->Others[0], assets->Load<TuneList>("more"));
  EXPECT_EQ(main->Others[1], nullptr);
  EXPECT_EQ(main->Others[2]->Sounds[0].Name, "c");
  EXPECT_EQ(assets->Load<TuneList>("note"), nullptr) << "another type counts as missing";
  EXPECT_EQ(assets->Load<TextResource>("note")->Text, "plain");
  EXPECT_EQ(assets->LoadTemplate("main"), nullptr);

  const Ref<TuneList> held = main;
  assets->UnloadUnused();
  EXPECT_EQ(assets->Load<TuneList>("main"), main);
  assets->UnloadAll();
  EXPECT_EQ(held, nullptr);

  Write("circle.json", R"({"type": "Tests.TuneList", "Others": ["circle"]})");
  EXPECT_EQ(Open().Load<TuneList>("circle"), nullptr) << "it would hold itself";
}

TEST_F(TemplateTest, BundlesComeFromArchivesAndStayInTheirCache) {
  Write("in/creatures/Dragon.json", R"({"name": "dragon"})");
  const std::string archive = PackArchive(*OpenFolder(folder / "in"));
  BundleCache cache(folder / "cache");
  EXPECT_FALSE(cache.Has("../dragons", 1));
  EXPECT_TRUE(cache.Put("../dragons", 1, archive));
  EXPECT_TRUE(cache.Put("../dragons", 2, archive));
  EXPECT_FALSE(cache.Put("other", 1, "<html>not found</html>"));
  EXPECT_FALSE(cache.Has("../dragons", 1)) << "replaced by the newer version";
  const auto bundle = cache.Open("../dragons", 2);
  ASSERT_TRUE(bundle);
  ASSERT_TRUE(bundle->LoadTemplate("dragon"));
  EXPECT_THAT(bundle->GetAssets().GetPaths(), ElementsAre("creatures/Dragon"));
  EXPECT_TRUE(cache.Clear());
  EXPECT_EQ(cache.Open("../dragons", 2), nullptr);

  for (const char* bad : {"{\"../x\": 1}\na", "{\"a\": 5}\nabcd", "{\"a\": -1}\n", "[", "{\"a\": 1e30}\n"}) {
    EXPECT_THROW(OpenArchive(bad), std::exception) << bad;
  }
}

TEST_F(FolderTest, ABundleLooksInItselfFirstAndThenInTheShippedAssets) {
  Write("shipped/project.json", R"({"scenes": [], "layers": ["Default"]})");
  Write("shipped/wing.json", R"({"name": "shipped wing"})");
  Write("shipped/tail.json", R"({"name": "shipped tail"})");
  Write("own/tail.json", R"({"name": "own tail"})");
  Write("own/Arena.json", R"({"children": [{"template": "wing"}, {"template": "tail"}]})");
  Assets shipped(OpenFolder(folder / "shipped"));
  std::optional<Bundle> bundle(std::in_place, "Arena", OpenFolder(folder / "own"), shipped);
  EXPECT_EQ(bundle->LoadTemplate("arena")->GetName(), "Arena");
  EXPECT_EQ(bundle->LoadTemplate("wing"), nullptr) << "it isn't the bundle's own";

  ManualClock clock;
  World world(clock);
  SetUpProject(world, shipped);
  world.GetScenes().Load("Arena");
  world.RunFrame();
  EXPECT_TRUE(FindObject("shipped wing"));
  EXPECT_TRUE(FindObject("own tail"));
  bundle.reset();
  world.GetScenes().Load("Arena");
  world.RunFrame();
  EXPECT_THAT(lines.All, ElementsAre(HasSubstr("There is no scene")));
}

TEST_F(FolderTest, PreferencesLastAndKeepTheirKind) {
  const std::string path = folder / "below" / "preferences.json";
  {
    Preferences preferences(path);
    preferences.SetInt("int", -3);
    preferences.SetFloat("float", 0.1f);
    preferences.SetText("text", "line\n\"quoted\" \\ ü");
    preferences.SetText("empty", "");
    preferences.SetInt("gone", 1);
    preferences.Delete("gone");
    EXPECT_TRUE(preferences.Save());
  }
  struct stat status = {};
  ASSERT_EQ(stat(path.c_str(), &status), 0);
  EXPECT_EQ(status.st_mode & 0777, 0600u);
  const Preferences read(path);
  EXPECT_EQ(read.GetInt("int"), -3);
  EXPECT_EQ(read.GetFloat("float"), 0.1f);
  EXPECT_EQ(read.GetText("text"), "line\n\"quoted\" \\ ü");
  EXPECT_TRUE(read.Has("empty"));
  EXPECT_FALSE(read.Has("gone"));
  EXPECT_EQ(read.GetInt("text", 9), 9);
}

TEST_F(FolderTest, SavedPreferencesOutlastTheProgramBeforeTheDiskHasThem) {
  const std::string path = folder / "preferences.json", draft = path + ".draft";
  const auto save = [](const std::string& file, int value) {
    Preferences preferences(file);
    preferences.SetInt("value", value);
  };
  save(path, 1);
  EXPECT_FALSE(std::filesystem::exists(draft));
  // As a kill leaves them, and then a power cut.
  save(draft, 2);
  EXPECT_EQ(Preferences(path).GetInt("value"), 2);
  EXPECT_FALSE(std::filesystem::exists(draft)) << "it has been brought to the disk";
  Write("preferences.json.draft", ReadFile(path)->substr(0, 20));
  EXPECT_EQ(Preferences(path).GetInt("value"), 2);
  std::filesystem::remove(draft);
  // Reading it fails as on a damaged disk.
  std::filesystem::create_symlink("/proc/self/mem", draft);
  EXPECT_EQ(Preferences(path).GetInt("value"), 2);
}

TEST_F(FolderTest, DamagedPreferencesAreKeptBesideTheNewOnes) {
  const std::string path = folder / "preferences.json";
  const std::string cutOff = R"({"int": {}, "float": {}, "text": {"token": "secr)";
  for (const std::string& damaged : {cutOff, std::string(), std::string(80, '\0')}) {
    Write("preferences.json", damaged);
    {
      Preferences preferences(path);
      EXPECT_FALSE(preferences.Has("token"));
      preferences.SetInt("new", 1);
    }
    EXPECT_EQ(Preferences(path).GetInt("new"), 1);
  }
  EXPECT_EQ(ReadFile(path + ".damaged"), cutOff);
  EXPECT_EQ(ReadFile(path + ".damaged-3"), std::string(80, '\0'));
  ASSERT_EQ(lines.All.size(), 3u);
  EXPECT_THAT(lines.All[0], HasSubstr(path + ".damaged"));
}

TEST(FilesTest, AFailureOfTheDiskIsNotTakenForAMissingFile) {
  EXPECT_EQ(ReadFile("/proc/self/missing"), std::nullopt);
  // Nothing lies at the beginning of a process's memory.
  EXPECT_THROW(ReadFile("/proc/self/mem"), std::ios::failure);
}

/// Files damaged in every way: whatever they hold, reading them ends, and gives something or nothing.
TEST_F(TemplateTest, DamagedFilesDoNoHarm) {
  const std::string good =
      R"({"name": "o", "layer": 3, "components": [{"Tests.Page": {"Rows": ["c"], "Size": 1}}],
                               "children": [{"name": "c", "position": [1, 2, 3], "components": {"Line": {"Value": "x"}}}]})";
  const std::string preferences = R"({"int": {"a": 1}, "float": {"b": 0.5}, "text": {"c": "x"}})";
  std::mt19937 random(1);
  const auto pick = [&random](std::size_t count) {
    return std::uniform_int_distribution<std::size_t>(0, count - 1)(random);
  };
  const std::string pieces[] = {"{",  "}",     "[",       "]",    "\"", ",", ":", "null", "1e999",
                                "-1", "\"c\"", "\\u0000", "\xff", " ",  "x", "7", "8"};
  int built = 0;
  Open();
  for (int i = 0; i < 3000; i++) {
    std::string damaged = i % 2 ? good : preferences;
    for (std::size_t changes = pick(4); changes > 0; changes--) {
      damaged.replace(pick(damaged.size()), pick(2), pieces[pick(std::size(pieces))]);
    }
    if (pick(4) == 0) damaged.resize(pick(damaged.size()));
    if (i % 2) {
      Guarded("template", [&] {
        Build(damaged);
        built++;
      });
    } else {
      std::ofstream(folder / "preferences.json") << damaged;
      EXPECT_LE(Preferences(folder / "preferences.json").GetInt("a"), 1'000'000'000);
    }
  }
  EXPECT_GT(built, 10) << "some changes leave a sound file";
}

}  // namespace
}  // namespace Engine
