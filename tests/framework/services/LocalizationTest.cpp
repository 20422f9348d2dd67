/*
 * Follows translated texts from the shipped files, the server and the cache to labels and screen
 * members. The table test covers lookups alone, while the fixture sets up an installer, a backend
 * and a shipped English table for the manager. Install creates the manager, Serve answers a
 * waiting download and TakeSteps reads the ids tracked on the way. Settings and files that should
 * count from the start are therefore prepared before Install. Texts missing from one table are
 * taken from a fallback, which many expectations rely on.
 */
#include "engine/ui/text/Label.h"
#include "engine/ui/text/Localize.h"
#include "framework/backend/http/Secrets.h"
#include "framework/gui/control/UIViewController.h"
#include "framework/scripts/ScriptEventsInstaller.h"
#include "framework/services/locale/LocaleInstaller.h"
#include "framework/services/locale/LocalizeAttribute.h"
#include "tests/framework/services/PhoneFixture.h"

namespace Quarrow::Locale {
namespace {

TEST(LocalizationTableTest, AnswersEveryLookup) {
  Localization table;
  table.SetLanguage("es");
  table.Set("YES", "Sí");
  table.SetFallback(std::make_shared<Localization>());
  table.GetFallback()->Set("NO", "No");
  std::vector<std::string> missing;
  // Collects the reported keys. The braced arrays below evaluate their lookups from left to right,
  // so the order of the reports is fixed.
  table.OnLocalizationError.Add({&table, [&missing](const std::string& key) { missing.push_back(key); }});
  Base::Error error;
  error.ClientLocalize = "BUSY";
  error.ClientMsg = "Try later";

  // Without debug, a lookup goes from the table to its fallback, then to the given text and at
  // last to the key itself. An error whose key is unknown shows its ClientMsg. Of these misses
  // only B is reported.
  table.SetIsDebug(false);
  EXPECT_THAT((std::array{table.Get("YES"), table.Get("NO"), table.Get("A", "given"), table.Get("B"),
                          table.Get(error)}),
              ElementsAre("Sí", "No", "given", "B", "Try later"));
  // In debug mode a missing key shows as the language and the key, as in es<C>, even when a text
  // is given. Passing true as the third argument keeps the given text and suppresses the report,
  // so D is absent from the list.
  table.SetIsDebug(true);
  EXPECT_THAT((std::array{table.Get("C", "given"), table.Get("D", "given", true), table.Get(error)}),
              ElementsAre("es<C>", "given", "es<BUSY>"));
  EXPECT_THAT(missing, ElementsAre("B", "C", "BUSY"));
}

class LocalizationTest : public PhoneFixture {
 protected:
  LocalizationTest() {
    // The raw string writes two backslashes, so JSON yields a backslash and an n. A label must
    // show them as a real line break.
    Engine::WriteFile(Folder / "shipped/en.json", R"({"HELLO": "Hello", "BYE": "Bye,\\n\"you\""})");
    Device.AppInfo->Language = "en";
    Settings.ServerUrl = "/";
    Settings.SecretKeyProd = "0123456789abcdef";
    Settings.BundleDir = (Folder / "shipped").string();
    BindNeighbours();
    Bind<Base::IBackendEnvironment>(Container).ToInstance(&_backend);
  }
  // The text table is static and outlives the fixture, so one test's texts could otherwise reach
  // the labels of the next.
  ~LocalizationTest() override { Engine::TextTable::Load(""); }

  LocalizationManager& Install() {
    Container.Install(_installer);
    // Casting to a reference throws std::bad_cast if the container binds another class, so a test
    // cannot go on with the wrong manager.
    return dynamic_cast<LocalizationManager&>(*Resolve<ILocalizationManager>(Container));
  }
  // Entity tags travel in quotes, which are added here. An empty etag sends no header at all.
  void Serve(std::string table, const std::string& etag, int status = 200) {
    Network::HttpResponse response = Http.MakeResponse(status, std::move(table));
    if (!etag.empty()) response.AddHeader("etag", '"' + etag + '"');
    Http.Answer(response);
  }
  // Takes all tracked events but returns just the step ids, in the order they were sent. Other
  // events are dropped, so a test that needs them must look first.
  std::vector<int> TakeSteps() {
    std::vector<int> steps;
    for (const auto& event : std::exchange(Tracker.Events, {})) {
      if (event.Name == "localization.steps")
        steps.push_back(event.Data->Get("step")->AsDic()->Get<int>("id"));
    }
    return steps;
  }

  // The order of these members matters: Settings refers into the installer, and the backend is
  // built with the selection, so both must be initialized earlier.
  const std::shared_ptr<LocaleInstaller> _installer = Engine::Make<LocaleInstaller>();
  LocaleInstaller::LocalizationSettings& Settings = _installer->Settings.Localization;
  Base::DefaultBackendEnvironmentStorage _selection{"live", "live"};
  Base::BackendEnvironment _backend{{{"live", "http://backend.test/api/v3/"}}, _selection};
};

TEST_F(LocalizationTest, ChoosesTheNearestLanguage) {
  LocalizationManager manager;
  // A region is dropped where the language is known, so es-MX becomes es, while ca-ES goes to es
  // and the unsupported nl-NL to en. Chinese depends on script or region: zh-SG gives zh, but
  // zh-HK and a bare zh give tw. The selected language stays as asked throughout.
  for (const auto& [asked, chosen, culture] : {std::array{"es-MX", "es", "es-ES"},
                                               {"pt-BR", "br", "pt-BR"},
                                               {"ca-ES", "es", "es-ES"},
                                               {"zh-CN", "zh", "zh-CN"},
                                               {"zh-Hans-SG", "zh", "zh-CN"},
                                               {"zh-SG", "zh", "zh-CN"},
                                               {"zh-HK", "tw", "zh-CN"},
                                               {"zh", "tw", "zh-CN"},
                                               {"nl-NL", "en", "en-US"}}) {
    manager.SetCurrentLanguage(asked);
    manager.UpdateDefaultLanguage();
    EXPECT_EQ(manager.GetCurrentLanguage(), chosen) << asked;
    EXPECT_EQ(manager.GetSelectedLanguage(), asked);
    EXPECT_EQ(manager.GetCurrentCultureInfo(), culture) << asked;
  }
}

TEST_F(LocalizationTest, ShowsADownloadedTableInAnotherScriptOnALabel) {
  Device.AppInfo->Language = "ru";
  Device.AppInfo->Country = "RU";
  Install();
  const auto makeLabel = [](const char* key) {
    auto* label = Engine::Create("label")->Add<Engine::Label>();
    label->GetObject()->Add<Engine::Localize>()->SetKey(key);
    return label;
  };
  // The labels exist before the table arrives, so the download has to refresh texts that are
  // already on display.
  const Engine::Label* hello = makeLabel("HELLO");
  const Engine::Label* bye = makeLabel("BYE");

  Events->TriggerGameWasLoaded();
  const Engine::Uri& url = *Http.Requests.at(0).GetUrl();
  EXPECT_EQ(url.ToString(), "http://backend.test/deploy/ebl/ios/prod/ebl_ios_ru_prod_0123456789abcdef.json");
  // The download address contains the secret key, and blanking must remove it.
  EXPECT_THAT(Network::Secrets::Blank(url), Not(HasSubstr("0123")));
  // Tables in an array are merged in order and the later one wins, so the question mark is
  // replaced.
  Serve(R"([{"HELLO": "?"}, {"HELLO": "Привет"}])", "v1");
  EXPECT_EQ(hello->GetText(), "Привет");
  // A width above zero shows that the label could lay out the Cyrillic letters.
  EXPECT_GT(hello->GetTextSize().X, 0);
  EXPECT_EQ(bye->GetText(), "Bye,\n\"you\"") << "what it lacks falls back";
  EXPECT_EQ(Resolve<Localization>(Container)->Get("HELLO"), "Привет");
}

// A screen with both kinds of marked member: a label whose text is replaced, and a plain string
// that is overwritten.
struct Greeting : GUIControl::UIViewController {
  Engine::Ref<Engine::Label> Title;
  std::string Farewell = "whatever the view says";
  BOOST_DESCRIBE_CLASS(Greeting, (UIViewController), (), (), ())
};
ENGINE_REGISTER([] {
  // Without a key the member's own text serves as the key, so a title of HELLO becomes Hello.
  // Farewell names its key, and its earlier content does not matter.
  Utils::MemberAttributes<LocalizeAttribute>::Add(&Greeting::Title, {});
  Utils::MemberAttributes<LocalizeAttribute>::Add(&Greeting::Farewell, {"BYE"});
});

TEST_F(LocalizationTest, FillsTheMarkedMembersOfAScreenThatShows) {
  Dependency::Install<ScriptEvents::ScriptEventsInstaller>(Container);
  Install().GetLocalization().SetIsDebug(false);
  // The services are initialized by hand before the screen is shown, so that whichever of them
  // reacts to screens is already running.
  for (auto* service : Container.ResolveList<Dependency::IInitializable>()) service->Initialize();
  auto* screen = Engine::Create("screen")->Add<Greeting>();
  screen->Title = screen->GetObject()->Add<Engine::Label>();
  screen->Title->SetText("HELLO");
  screen->Show();
  EXPECT_EQ(screen->Title->GetText(), "Hello");
  EXPECT_THAT(screen->Farewell, testing::StartsWith("Bye"));
}

TEST_F(LocalizationTest, KeepsTheNewestTableInItsCache) {
  LocalizationManager& manager = Install();
  EXPECT_THAT(TakeSteps(), ElementsAre(1001, 1001));
  manager.Load();
  // The second Load comes while the download of the first is still waiting, and ids 1000 and 2010
  // are tracked once, not twice.
  manager.Load();
  Serve(R"({"HELLO": "One"})", "a_1");
  EXPECT_THAT(TakeSteps(), ElementsAre(1000, 1001, 1001, 2010, 2012, 2017, 2020, 2020));

  // The rows build on each other: SentEtag is the tag kept before that row's answer. The tag a_1
  // served above goes back as "1", without the part before the underscore. The 408, the empty body
  // and the empty tables leave both text and tag b as they were, while a filled table replaces the
  // old one even under the same tag.
  const struct {
    int Status;
    std::string Body, Etag, SentEtag;
    std::vector<int> Steps;
    std::string Text;
  } answers[] = {
      {200, R"({"HELLO": "Two"})", "b", "\"1\"", {2017, 2018}, "Two"},
      {304, "", "b", "\"b\"", {2013}, "Two"},
      {408, "", "", "\"b\"", {2014}, "Two"},
      {200, "", "c", "\"b\"", {2015}, "Two"},
      {200, "{}", "", "\"b\"", {2016}, "Two"},
      {200, "{}", "../../c", "\"b\"", {2016}, "Two"},
      {200, R"({"HELLO": "Three"})", "b", "\"b\"", {2017}, "Three"},
  };
  for (const auto& answer : answers) {
    manager.DownloadLocalization("en", {});
    EXPECT_EQ(Http.Requests.back().GetHeader("If-None-Match"), answer.SentEtag);
    // Drops the steps of the request itself, so the comparison below sees those of the answer
    // alone.
    TakeSteps();
    Serve(answer.Body, answer.Etag, answer.Status);
    EXPECT_EQ(TakeSteps(), answer.Steps);
    // Loading again checks what was kept for later and not just what the answer brought.
    manager.LoadCurrentLanguage(false);
    EXPECT_EQ(manager.GetLocalization().Get("HELLO"), answer.Text);
    EXPECT_THAT(manager.GetLocalization().Get("BYE"), testing::StartsWith("Bye")) << "an older one lacks it";
  }
}

TEST_F(LocalizationTest, RepeatsAFailedDownloadAndStoresWhatAPackingServerSends) {
  LocalizationManager& manager = Install();
  manager.Load();
  // Lets two retry intervals pass, enough for a repeat to be sent if one is due.
  const auto pass = [this] {
    for (int i = 0; i < 2; i++) Wait(LocalizationManager::RetryInterval);
  };
  // A page that is not a table counts as a failure despite its status of 200, and so does status
  // 475. Each Serve that follows needs the repeated request to answer.
  Serve("<html>Welcome to our hotel", "page");
  pass();
  Serve("", "", 475);
  pass();
  Network::HttpResponse packed = Http.MakeResponse(200, R"({"HELLO": "Hi"})");
  // The weak marker and the quotes are stripped, so W/"v1" is stored as v1.
  packed.AddHeader("ETag", R"(W/"v1")");
  Http.Answer(packed);
  EXPECT_EQ(manager.GetLocalization().Get("HELLO"), "Hi");
  EXPECT_EQ(manager.FindLanguageEtag("en"), "v1");
  pass();
  EXPECT_EQ(Http.CountWaiting(), 0);
}

TEST_F(LocalizationTest, AsksOnceForATableThatTheServerRefuses) {
  LocalizationManager& manager = Install();
  for (const int status : {403, 404, 410}) {
    manager.Load();
    while (Http.CountWaiting() > 0) Serve("<html>Not here", "", status);
    // These statuses are final: unlike the failures in the test before, they must not lead to
    // another request after the retry intervals.
    for (int i = 0; i < 2; i++) Wait(LocalizationManager::RetryInterval);
    EXPECT_EQ(Http.CountWaiting(), 0) << status;
  }
}

TEST_F(LocalizationTest, DropsADamagedCacheFile) {
  const std::filesystem::path file = GetStored("localization/ebl_localization_ios_prod_en_v1.json");
  LocalizationManager& manager = Install();
  // Covers a web page, an empty file, an object cut off after a comma and an array that is never
  // closed. A partly readable table must not be used either.
  for (const char* damaged : {"<html>", "", R"({"BYE": "Bye",)", R"([{"BYE": "Bye"})"}) {
    Engine::WriteFile(file, damaged);
    manager.LoadCurrentLanguage(true);
    EXPECT_THAT(std::exchange(Logged, {}), ElementsAre(HasSubstr("damaged"))) << damaged;
    // Left in place, the file would fail again at the next load.
    EXPECT_FALSE(std::filesystem::exists(file)) << damaged;
    EXPECT_EQ(manager.GetLocalization().Get("HELLO"), "Hello") << damaged;
  }
}

TEST_F(LocalizationTest, LabelsHaveTheShippedTextsWhereTheDownloadIsDamaged) {
  Device.AppInfo->Language = "es";
  Engine::WriteFile(Folder / "shipped/es.json", R"({"HELLO": "Hola"})");
  // The text is cut off in the middle. Hola and not Hello on the label shows that the shipped
  // table of the same language comes before the English one.
  Engine::WriteFile(GetStored("localization/ebl_localization_ios_prod_es_v1.json"), R"({"HELLO": "Ho)");
  Install();
  auto* label = Engine::Create("label")->Add<Engine::Label>();
  label->GetObject()->Add<Engine::Localize>()->SetKey("HELLO");
  EXPECT_EQ(label->GetText(), "Hola");
  EXPECT_THAT(std::exchange(Logged, {}), ElementsAre(HasSubstr("damaged")));
}

TEST_F(LocalizationTest, KeepsItsTextsWithoutAServerAndAfterItsDisposal) {
  Settings.ServerUrl = "";
  LocalizationManager& manager = Install();
  manager.Dispose();
  // Load after Dispose must neither throw nor send a request. It tracks 2014, the same id as the
  // 408 answer above.
  manager.Load();
  // TakeSteps also clears the tracker, so the last check sees just the event for the unknown key.
  EXPECT_THAT(TakeSteps(), Contains(2014));
  EXPECT_THAT(Http.Requests, IsEmpty());
  EXPECT_EQ(manager.GetLocalization().Get("HELLO"), "Hello");
  manager.GetLocalization().Get("NOBODY");
  EXPECT_THAT(TakeTracked(), ElementsAre(R"(errors.localization {"localization":{"key":"NOBODY"}})"));
}

TEST_F(LocalizationTest, FetchesTheFallbackForALanguageWithoutATable) {
  Settings.SupportedLanguages = {"en", "de"};
  LocalizationManager& manager = Install();
  manager.Load();
  Serve("", "", 304);
  manager.SetCurrentLanguage("de");
  // The refused German table makes the manager ask for the English one, which the next Serve
  // answers. Hi is thus shown while the language remains de.
  Serve("", "", 404);
  Serve(R"({"HELLO": "Hi"})", "v2");
  EXPECT_EQ(manager.GetLocalization().Get("HELLO"), "Hi");

  std::string csv;
  manager.Loaded.Add(
      {this, [&csv](const Localizations& tables) { csv = LocalizationManager::LocalizationsToCsv(tables); }});
  manager.DownloadSupportedLanguages();
  // English is unchanged, so its column comes from the table kept earlier, while German is new.
  Serve("", "", 304);
  // JSON turns this into a real line break, and the CSV writes it back as a backslash and an n to
  // keep the entry on one line.
  Serve(R"({"HELLO": "Guten\nTag"})", "v1");
  EXPECT_THAT(csv, testing::StartsWith("KEY,en,de\nHELLO,\"Hi\",\"Guten\\nTag\"\n"));
}

}  // namespace
}  // namespace Quarrow::Locale
