#include "engine/audio/Audio.h"

#include <gmock/gmock.h>

#include "engine/core/Console.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

using testing::ElementsAre;

class AudioTest : public testing::Test {
 protected:
  AudioTest() {
    audio->SetBank(Make<SoundBank>(
        std::vector<SoundGroup>{{"hit", {{"a"}, {"b"}}, 0.5f, false, 2}, {"wind", {{"w"}}, 1, true}},
        std::vector<Playlist>{{"map", {{"first", "", 2}, {"second", "", 2}}},
                              {"encore", {{"first", "", 2}, {"first", "", 2}, {"second", "", 2}}},
                              {"one", {{"first", "", 2}}}}));
  }
  std::vector<std::string> GetSounding() const {
    std::vector<std::string> names;
    for (const auto& sound : audio->GetSounds()) names.push_back(sound->GetClip().Name);
    return names;
  }
  void Run(double seconds) {
    clock.Advance(seconds);
    world.RunFrame();
  }

  ManualClock clock;
  World world{clock};
  AudioPlayer* audio = Create("audio")->Add<AudioPlayer>();
};

TEST_F(AudioTest, PlaysGroupsByNameAndTurn) {
  std::string logged;
  Console::OnLine().Add({audio, [&logged](const LogLine& line) { logged += line.Text; }});
  EXPECT_FALSE(audio->HasGroup("nothing"));
  EXPECT_EQ(audio->Play(""), nullptr);
  EXPECT_EQ(audio->Play("nothing"), nullptr);
  EXPECT_EQ(logged, "There is no sound \"nothing\"");
  EXPECT_EQ(audio->Play("hit")->GetVolume(), 0.5f);
  const auto late = audio->Play("hit", {.Delay = 1});
  EXPECT_TRUE(late->IsScheduled());
  EXPECT_EQ(audio->Play("hit"), nullptr) << "two sound already";
  const auto wind = audio->Play("wind");
  EXPECT_THAT(GetSounding(), ElementsAre("a", "b", "w"));
  world.GetTime().SetScale(0);
  Run(1.5);
  EXPECT_THAT(GetSounding(), ElementsAre("b", "w"));
  EXPECT_FALSE(late->IsScheduled());
  Run(1);
  EXPECT_THAT(GetSounding(), ElementsAre("w"));
  wind->Stop();
  Run(0);
  EXPECT_THAT(GetSounding(), ElementsAre());
}

TEST_F(AudioTest, CountsFromTheFrameInWhichASoundBegins) {
  world.OnTouches.Add({audio, [this] { audio->Play("hit"); }});
  Run(5);
  EXPECT_THAT(GetSounding(), ElementsAre("a")) << "it would be over if the long frame before it counted";
  Run(5);
  EXPECT_THAT(GetSounding(), ElementsAre("b"));
}

TEST_F(AudioTest, PlaysATuneThatFollowsItselfAsOneSound) {
  audio->StartPlaylist("encore");
  for (int round = 0; round < 2; round++) {
    EXPECT_EQ(audio->GetSounds()[0]->GetTimes(), 2);
    Run(3);
    EXPECT_THAT(GetSounding(), ElementsAre("first"));
    Run(1);
    EXPECT_THAT(GetSounding(), ElementsAre("second"));
    Run(2);
  }
  audio->StartPlaylist("one");
  const auto tune = audio->GetSounds().back();
  Run(100);
  EXPECT_FALSE(tune->IsDone());
}

TEST_F(AudioTest, PlaysMusicInOrder) {
  EXPECT_FALSE(audio->StartPlaylist("none"));
  EXPECT_TRUE(audio->StartPlaylist("map"));
  audio->StopSounds();
  Run(2);
  EXPECT_THAT(GetSounding(), ElementsAre("second"));
  audio->StartPlaylist("map");
  Run(1);
  EXPECT_THAT(GetSounding(), ElementsAre("first"));
  audio->StopPlaylists();
  Run(1);
  EXPECT_THAT(GetSounding(), ElementsAre());
  EXPECT_EQ(AudioPlayer::Get(), audio);
  Destroy(audio);
  EXPECT_EQ(AudioPlayer::Get(), nullptr);
}

}  // namespace
}  // namespace Engine
