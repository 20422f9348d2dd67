#include <gmock/gmock.h>

#include "engine/animation/Animator.h"
#include "engine/core/Files.h"
#include "engine/render/Texture.h"
#include "engine/resources/Bundles.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

std::shared_ptr<Bundle> Open(const std::string& name) {
  std::shared_ptr<Bundle> bundle =
      OpenBundle(Folders::Get().Assets / "android_etc" / (name + ".assetBundle"));
  if (!bundle) throw ArgumentError("There is no bundle " + name);
  return bundle;
}

/// Of the list that the build writes for the client.
std::vector<std::string> FindDragons() {
  const Data list =
      Data::Parse(Assets::Get().LoadText("json/localBundlesJsonKiva")->Text, "list").Find("bundles");
  std::vector<std::string> names;
  for (std::size_t i = 0; i < list.GetCount(); i++) {
    const std::string name = list[i].Find("bundleName").AsText();
    if (name.starts_with("DRG_") && name.ends_with("_01")) names.push_back(name);
  }
  return names;
}

TEST(DragonBundlesTest, EveryDragonHasTheJointsStatesAndPortraitThatTheGameLooksUp) {
  const std::vector<const char*> shown{"Idle", "Idle2", "Eat",   "LevelUp", "Walk",   "Run",    "Fly",
                                       "Swim", "Hurt",  "Death", "Dodge",   "Attack", "Special"};
  const std::map<std::string, std::vector<const char*>> states{
      {"_map", shown},
      {"_ui", shown},
      {"_radazezora", {"Idle", "Walk", "Attack", "Die", "DieHigh", "DieLow"}}};
  ManualClock clock;
  World world(clock);
  ASSERT_THAT(FindDragons(), testing::Contains("DRG_Emberling_01"));
  for (const std::string& name : FindDragons()) {
    SCOPED_TRACE(name);
    SceneObject* dragon = Copy(*Require(Open(name)->LoadTemplate(name)));
    for (const char* joint : {"BHead", "BHips", "EmitFXDummy", "ImpactFXDummy", "SpecialFXDummy"})
      EXPECT_TRUE(dragon->FindBelow(joint)) << joint;
    Animator* animator = Require(dragon->FindBelow<Animator>());
    for (const auto& [suffix, names] : states) {
      animator->SetMachine(Open(name + "_Animators")->Load<StateMachine>(name + suffix));
      EXPECT_TRUE(animator->HasParameter("speed")) << suffix;
      for (const char* state : names) EXPECT_TRUE(animator->Hold(state)) << suffix << ' ' << state;
    }
    const auto portrait = Open(name + "_portrait")->Load<Texture>(name + "_portrait");
    ASSERT_TRUE(portrait);
    const std::vector<std::uint8_t>& pixels = portrait->GetPixels();
    EXPECT_LT(std::ranges::count(pixels, 0), std::ssize(pixels) * 9 / 10) << "the portrait is all but empty";
  }
}

}  // namespace
}  // namespace Engine
