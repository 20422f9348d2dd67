#pragma once

#include <gmock/gmock.h>

#include "engine/core/Files.h"
#include "engine/render/PackedTexture.h"
#include "engine/resources/Bundles.h"
#include "engine/resources/Project.h"
#include "engine/scene/World.h"
#include "game/model/GameData.h"

namespace KT {

/// A test with the practice configuration and the bundles that the build has packed.
class BundledAssets : public testing::Test {
 protected:
  using Names = std::vector<std::string>;

  BundledAssets() {
    Engine::SetUpProject(_world, Engine::Assets::Get());
    config.Load(Engine::ReadFile(Engine::Folders::Get().Assets / "practice/gamedata.json").value(), "1.0.0");
  }

  Engine::Bundle& Open(const std::string& name) {
    std::shared_ptr<Engine::Bundle>& bundle = _bundles[name];
    if (!bundle)
      bundle = Engine::OpenBundle(Engine::Folders::Get().Assets / "android_etc" / (name + ".assetBundle"));
    if (!bundle) throw Engine::ArgumentError("There is no bundle " + name);
    return *bundle;
  }

  Engine::SceneObject& Place(const std::string& name) {
    return *Engine::Copy(*Engine::Require(Open(name).LoadTemplate(name)));
  }

  static void ExpectChildren(Engine::SceneObject& figure, const Names& names) {
    for (const std::string& name : names) EXPECT_TRUE(figure.FindBelow(name)) << name;
  }

  void ExpectPortrait(const std::string& name) {
    const auto picture = Open(name).Load<Engine::PackedTexture>(name);
    const std::vector<std::uint8_t> pixels = Engine::Require(picture.get())->Unpack();
    EXPECT_LT(std::ranges::count(pixels, 0), std::ssize(pixels) * 9 / 10) << name << " is all but empty";
  }

  void Play(float seconds) {
    constexpr float kFrame = 0.02f;
    for (; seconds > 0; seconds -= kFrame) {
      _clock.Advance(kFrame);
      _world.RunFrame();
    }
  }

  Model::Game::GameData config;

 private:
  Engine::ManualClock _clock;
  Engine::World _world{_clock};
  std::map<std::string, std::shared_ptr<Engine::Bundle>> _bundles;
};

}  // namespace KT
