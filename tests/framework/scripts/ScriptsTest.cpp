#include "framework/scripts/ScriptBridge.h"
#include "framework/scripts/ScriptEventsInstaller.h"
#include "framework/services/alert/AlertBridge.h"
#include "framework/services/alert/IAlertView.h"
#include "framework/services/appevents/AppEventsBridge.h"
#include "tests/framework/backend/sync/BackendFixture.h"

namespace Quarrow::ScriptEvents {
namespace {

using namespace Dependency::DependencyContainerExtensions;
using testing::ElementsAre;
using Testing::FromJson;
using testing::IsEmpty;
using ArgumentsListener = IScriptEventDispatcher::ArgumentsListener;
using NamedListener = IScriptEventDispatcher::NamedListener;

/// It is its own clone, so that the test sees what is shown.
struct OneAlert final : Alert::IAlertView, std::enable_shared_from_this<OneAlert>, Engine::Watched {
  void SetMessage(Text message) override { Message = *message; }
  void SetTitle(Text) override {}
  void SetSignature(Text) override {}
  void SetButtons(std::vector<std::string>) override {}
  void SetInput(bool) override {}
  std::string GetInputText() const override { return {}; }
  void Show(Alert::ResultDelegate callback) override { Press = std::move(callback); }
  std::shared_ptr<IAlertView> Clone() const override {
    return std::const_pointer_cast<OneAlert>(shared_from_this());
  }
  void Dispose() override { Message.clear(); }

  std::string Message;
  Alert::ResultDelegate Press;
};

class ScriptsTest : public Testing::BackendFixture {
 protected:
  ScriptsTest() {
    Bind<Utils::ICoroutineRunner>(container).ToInstance(dynamic_cast<Utils::ICoroutineRunner*>(&app));
    Bind<AppEvents::IAppEvents>(container).ToInstance(&app);
    Bind<Alert::IAlertView>(container).ToInstance(alert);
    BindBridge<AppEventsBridge, AppEvents::IAppEvents>(container);
    BindBridge<AlertBridge, Alert::IAlertView>(container);
    Install<ScriptEventsInstaller>(container);
    Resolve<Dependency::IInitializable>(container)->Initialize();
    typed = Resolve<IEventDispatcher>(container);
    named = Resolve<IScriptEventDispatcher>(container);
    named->AddListener(note);
  }
  void Raise(const std::string& name, const std::string& json = "") { named->Raise(name, FromJson(json)); }

  const NamedListener note{
      this, [this](const std::string& name, const std::shared_ptr<Attr>& args) {
        journal.push_back(name + (Attr::IsNullOrEmpty(args) ? "" : Testing::ToJson(args)));
      }};
  std::shared_ptr<OneAlert> alert = Engine::Make<OneAlert>();
  Dependency::DependencyContainer container;
  IEventDispatcher* typed;
  IScriptEventDispatcher* named;
};

TEST_F(ScriptsTest, ANamedEventReachesItsListenersInOrder) {
  const ArgumentsListener byName(this, [this](const auto&) { journal.push_back("by name"); });
  AddListener<ScriptEventAction>(
      *typed, {this, [this](const auto& event) { journal.push_back("typed " + event.Name); }});
  named->AddListener(std::make_shared<NameCondition>("A*"), note);
  named->AddListener("a", byName);
  named->AddListener("a", byName);
  named->AddListener("A", ArgumentsListener([](const auto&) { ADD_FAILURE(); }));
  Raise("a", "1");
  EXPECT_THAT(TakeJournal(), ElementsAre("a1", "by name", "by name", "a1", "typed a"));

  EXPECT_TRUE(named->RemoveListener(byName));
  EXPECT_TRUE(named->RemoveListener(note));
  EXPECT_FALSE(named->RemoveListener(note));
  Raise("a");
  EXPECT_THAT(TakeJournal(), ElementsAre("by name", "typed a"));
}

TEST_F(ScriptsTest, TheLastParserCountsButTheFirstSerializer) {
  struct Early {};
  struct Late {};
  named->AddConverter(std::make_shared<ScriptEventConverter<Early>>("asked"));
  named->AddParser(std::make_shared<ScriptEventParser<Late>>("asked"));
  named->AddSerializer(std::make_shared<ScriptEventSerializer<Late>>("first"));
  named->AddSerializer(std::make_shared<ScriptEventSerializer<Late>>("second"));
  Raise("asked");
  typed->Raise(Early());
  EXPECT_THAT(journal, ElementsAre("first", "asked"));
}

TEST(ScriptConditionsTest, MatchAsTheirDocumentsSay) {
  const std::pair<const char*, bool> cases[] = {
      {R"({"type": "fixed", "value": true})", true},
      {R"({"type": "none"})", false},
      {R"({"type": "name", "value": "Event.*.qui?"})", true},
      {R"({"type": "args", "value": {"b": 2, "a": 1}})", true},
      {R"({"type": "args", "value": {"a": 1, "b": "2"}})", false},
      {R"({"type": "and", "value": []})", true},
      {R"({"type": "or", "value": []})", false},
      {R"({"type": "and", "value": [{"type": "all"}, {"type": "not", "value": {"type": "all"}}]})", false},
      {R"({"type": "or", "value": [{"type": "none"}, {"type": "all"}, null]})", true}};
  const auto parser = ScriptConditions::BaseParser();
  for (const auto& [document, matches] : cases) {
    EXPECT_EQ(parser->Parse(FromJson(document))->Matches("event.app.quit", FromJson(R"({"a": 1, "b": 2})")),
              matches)
        << document;
  }
  EXPECT_THROW(parser->Parse(FromJson(R"({"type": "not"})"))->Matches("", nullptr),
               Engine::NullReferenceError);
}

TEST_F(ScriptsTest, AScriptGoesForwardAndBackward) {
  Script script(named, ScriptModelParser().Parse(FromJson(R"([
      {"name": "one", "forward": {"type": "name", "value": "next"}, "backward": {"type": "all"}},
      {"name": "two", "forward": {"type": "name", "value": "next"}, "backward": {"type": "name", "value": "back"}},
      {"name": "three", "args": 3, "forward": {"type": "name", "value": "three"}},
      {"name": "four"}])")));
  script.Run({this, [this] { journal.push_back("finished"); }});
  EXPECT_THROW(script.Run(), Engine::InvalidOperationError);
  for (const char* event : {"back", "next", "back", "next", "next"}) Raise(event);
  EXPECT_THAT(journal, ElementsAre("one", "back", "one", "next", "two", "back", "one", "next", "two", "next",
                                   "three3", "four", "finished"));
  EXPECT_TRUE(script.IsFinished());
}

TEST_F(ScriptsTest, AScriptShowsAnAlertWaitsAndEnds) {
  Engine::Console::OnLine().Add(
      {this, [this](const Engine::LogLine& line) { journal.push_back(line.Text); }});
  Raise("action.base.run_script", R"([
      {"name": "action.alert", "forward": {"type": "name", "value": "yes"},
       "args": {"message": "Fly?", "buttons": ["Yes", "No"], "actions": [["yes", 1]]}},
      {"name": "action.log", "args": "unheard"},
      {"name": "action.wait", "args": {"secs": 0.15, "action": {"name": "later"}},
       "forward": {"type": "name", "value": "later"}},
      {"name": "action.log", "args": {"type": "error", "msg": "landed"}},
      {"name": "end", "forward": {"type": "fixed", "value": true}}])");
  EXPECT_EQ(alert->Message, "Fly?");
  alert->Press(1);
  EXPECT_EQ(alert->Message, "");
  alert->Press(0);
  for (int frame = 0; frame < 3; frame++) {
    clock.Advance(0.1);
    world.RunFrame();
    if (frame == 0) {
      EXPECT_THAT(TakeJournal(), ElementsAre("yes1"));
    }
  }
  EXPECT_THAT(TakeJournal(), ElementsAre("later", "landed - ", "end"));

  EXPECT_THROW(Raise("action.base.run_script", R"([{"forward": {"type": "all"}}])"),
               Engine::InvalidOperationError);
  Resolve<ScriptBridge>(container)->Dispose();
  Raise("action.base.run_script", R"([{"name": "never"}])");
  EXPECT_THAT(journal, IsEmpty());
}

TEST_F(ScriptsTest, TheAppsMomentsHaveNames) {
  for (const int priority : {0, 10})
    app.GetWillGoBackground().Add(priority, {this, [this] { journal.push_back("action"); }});
  app.TriggerWillGoBackground();
  app.TriggerWasOnBackground();
  app.OpenedFromSource(AppEvents::AppSource("game://open/shop?tab=2"));
  EXPECT_THAT(TakeJournal(),
              ElementsAre("event.app.will_go_background10", "action", "event.app.will_go_background0",
                          "action", "event.app.was_on_background",
                          R"(event.app.opened_from_source{"uri":"game://open/shop?tab=2","scheme":"game",)"
                          R"("params":{"tab":"2"}})"));
  for (int i = 0; i < 2; i++) Resolve<AppEventsBridge>(container)->Dispose();
  app.TriggerWasOnBackground();
  app.TriggerMemoryWarning();
  EXPECT_THAT(journal, IsEmpty());
}

}  // namespace
}  // namespace Quarrow::ScriptEvents
