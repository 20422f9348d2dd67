#include "engine/window/Speakers.h"

#include <SDL_mixer.h>

#include "engine/audio/Audio.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

class SpeakersTest : public testing::Test {
 protected:
  ~SpeakersTest() override { unsetenv("SDL_AUDIODRIVER"); }

  ManualClock clock;
  World world{clock};
  AudioPlayer* player = Create("audio")->Add<AudioPlayer>();
};

TEST_F(SpeakersTest, PlayTheShippedSoundsAsThePlayerBeginsAndEndsThem) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Speakers speakers;
  player->StartPlaylist("main");
  const auto first = player->Play("VictoryJingle");
  player->Play("FireAttack", {.Delay = 5});
  speakers.Follow(false);
  EXPECT_TRUE(Mix_PlayingMusic());
  EXPECT_EQ(Mix_Playing(-1), 1);
  EXPECT_NEAR(Mix_GetChunk(0)->alen / 4 / 44100.0, first->GetClip().Seconds, 0.01);

  player->SetAreSoundsMuted(true);
  speakers.Follow(false);
  EXPECT_EQ(Mix_Volume(0, -1), 0);
  EXPECT_GT(Mix_VolumeMusic(-1), 0);
  speakers.Follow(true);
  EXPECT_TRUE(Mix_PausedMusic());

  player->StopSounds();
  player->StopPlaylists();
  speakers.Follow(false);
  EXPECT_EQ(Mix_FadingMusic(), MIX_FADING_OUT);
  EXPECT_EQ(Mix_Playing(-1), 0);
}

TEST_F(SpeakersTest, CutNothingOff) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Speakers speakers;
  player->StartPlaylist("main");
  const auto jingle = player->Play("VictoryJingle");
  speakers.Follow(false);
  player->StartPlaylist("Battle");
  clock.Advance(10);
  world.RunFrame();
  speakers.Follow(false);
  EXPECT_TRUE(jingle->IsDone());
  EXPECT_EQ(Mix_Playing(-1), 1) << "the frame took long, and the mixer has just begun";
  EXPECT_NE(Mix_FadingMusic(), MIX_FADING_IN) << "the new tune waits until the old one has faded away";
}

TEST_F(SpeakersTest, LeaveTheGameAloneWithoutASoundCard) {
  setenv("SDL_AUDIODRIVER", "none", 1);
  Speakers speakers;
  const auto sound = player->Play("FireAttack");
  speakers.Follow(false);
  EXPECT_FALSE(sound->IsDone());
}

}  // namespace
}  // namespace Engine
