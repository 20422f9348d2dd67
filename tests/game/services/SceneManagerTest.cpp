#include "game/services/scenes/SceneManager.h"

#include <gmock/gmock.h>

#include "engine/scene/World.h"

namespace KT::Common::Services {
namespace {

using testing::ElementsAre;

class SceneLoads : public testing::Test, public Watched {
 protected:
  SceneLoads() {
    Quarrow::Utils::SingletonState::ResetAll();
    World.GetScenes().SetSource([](const std::string& name) { return std::make_unique<SceneObject>(name); });
    Scenes = SceneManager::GetInstance();
    Scenes->SceneWillLoad.Add(
        {this, [this](const auto& load) { Heard.push_back("will " + load.GetSceneName()); }});
    Scenes->SceneDidLoad.Add(
        {this, [this](const auto& load) { Heard.push_back("did " + load.GetSceneName()); }});
  }

  void RunFrames() {
    for (int i = 0; i < 10; i++) World.RunFrame();
  }

  Engine::ManualClock Clock;
  Engine::World World{Clock};
  SceneManager* Scenes;
  std::vector<std::string> Heard;
};

TEST_F(SceneLoads, ACallbackMayAskForTheNextSceneButARequestDuringALoadIsNotFollowed) {
  Scenes->ChangeSceneTo("map", {this, [this](auto&) { Scenes->AddScenes({"hud", "islands"}); }});
  Scenes->AddScene("stray", {this, [this](auto&) { Heard.push_back("stray"); }});
  RunFrames();
  EXPECT_THAT(Heard, ElementsAre("will map", "will hud", "will islands", "did map", "did islands"));
  EXPECT_THAT(Scenes->GetLoadedScenes(), ElementsAre("map", "hud", "islands"));
}

TEST_F(SceneLoads, ALoadThatWaitsStaysInMemoryUntilItIsActivated) {
  bool isActive = false;
  Scenes->AddSceneAsyncWaitActivation("arena",
                                      {this, [&](auto& load) { isActive = load.IsSceneActivated(); }});
  RunFrames();
  ASSERT_TRUE(Scenes->GetCurrentlyLoadingSceneArgs()->IsSceneInMemory());
  EXPECT_EQ(World.GetScenes().Find("arena"), nullptr);
  Scenes->GetCurrentlyLoadingSceneArgs()->ActivateScene();
  RunFrames();
  EXPECT_TRUE(isActive);
  EXPECT_TRUE(Scenes->IsThisSceneLoaded("arena"));
  EXPECT_NE(World.GetScenes().Find("arena"), nullptr);
}

}  // namespace
}  // namespace KT::Common::Services
