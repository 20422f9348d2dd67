#include "framework/gui/control/GUIControlBridge.h"

#include "tests/framework/backend/sync/BackendFixture.h"

namespace Quarrow::ScriptEvents {
namespace {

struct Lobby final : UIViewController {
  BOOST_DESCRIBE_CLASS(Lobby, (UIViewController), (), (), ())
};
ENGINE_REGISTER([] { Engine::Register<Lobby>("Tests.Lobby"); });

using GUIControlBridgeTest = Testing::BackendFixture;

TEST_F(GUIControlBridgeTest, AScreenIsFollowedFromItsWakingToItsEnd) {
  GUIControlBridge bridge;
  EventDispatcher typed;
  ScriptEventDispatcher named(typed);
  typed.AddBridge(&bridge);
  named.AddBridge(&bridge);
  named.AddListener({&named, [this](const std::string& name, const std::shared_ptr<Attr>& args) {
                       journal.push_back(name + Testing::ToJson(args));
                     }});

  Lobby* lobby = Engine::Create("lobby")->Add<Lobby>();
  bridge.Dispose();
  Engine::Create("unheard")->Add<Lobby>();
  lobby->Instantiate(*Engine::Create("row"));
  EXPECT_THAT(TakeJournal(),
              testing::ElementsAre(
                  R"(event.gui.controller_awake"Tests.Lobby")",
                  testing::StartsWith(R"(event.gui.controller_instantiate{"controller":"Tests.Lobby",)"
                                      R"("object":"row)")));
  lobby->Show();
  Engine::Destroy(lobby->GetObject());
  for (const std::string state : {"Shown", "Hidden"}) {
    EXPECT_THAT(journal, testing::Contains(
                             R"(event.gui.controller_state_change{"controller":"Tests.Lobby","state":")" +
                             state + "\"}"));
  }
}

}  // namespace
}  // namespace Quarrow::ScriptEvents
