#include "engine/window/Speakers.h"

#include <SDL_mixer.h>

#include <thread>

#include "engine/audio/Audio.h"
#include "engine/resources/Assets.h"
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

  player->SetIsMusicMuted(true);
  speakers.Follow(false);
  Destroy(player);
  speakers.Follow(false);
  EXPECT_EQ(Mix_FadingMusic(), MIX_FADING_OUT);
  EXPECT_EQ(Mix_VolumeMusic(-1), 0) << "nobody hears muted music fade away";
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

TEST_F(SpeakersTest, PlayTheTunesOfAListInTurn) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Speakers speakers;
  const SoundClip tune = Assets::Get().Load<SoundBank>("audio/bank")->FindGroup("Coins")->Clips[0];
  SoundClip other = tune;
  other.Name = "other";
  player->SetBank(Make<SoundBank>(std::vector<SoundGroup>(),
                                  std::vector<Playlist>{{"two", {tune, other}}, {"one", {tune}}}));
  const auto follow = [&](double seconds) {
    clock.Advance(seconds);
    world.RunFrame();
    speakers.Follow(false);
  };
  const auto listen = [](float seconds) {
    for (; seconds > 0 && Mix_PlayingMusic(); seconds -= 0.01f)
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
  };

  player->StartPlaylist("two");
  follow(0);
  listen(10);
  EXPECT_FALSE(Mix_PlayingMusic()) << "its first note would sound again before the next tune";
  follow(0.01);
  EXPECT_FALSE(Mix_PlayingMusic()) << "its time isn't over yet";
  follow(tune.Seconds);
  EXPECT_TRUE(Mix_PlayingMusic());
  speakers.Follow(true);
  follow(tune.Seconds);
  EXPECT_TRUE(Mix_PlayingMusic());
  EXPECT_EQ(Mix_FadingMusic(), MIX_NO_FADING) << "after a pause, it is heard to its end";

  listen(10);
  player->StartPlaylist("one");
  follow(0);
  listen(2 * tune.Seconds);
  follow(tune.Seconds);
  EXPECT_TRUE(Mix_PlayingMusic()) << "a tune that follows itself has no gap";
}

TEST_F(SpeakersTest, PlayOnOnceALostDeviceIsBack) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Speakers speakers;
  player->StartPlaylist("main");
  speakers.Follow(false);
  EXPECT_TRUE(Mix_PlayingMusic());
  speakers.Lose();
  speakers.Follow(false);
  EXPECT_FALSE(Mix_PlayingMusic());
  for (int i = 0; i < 1000 && !Mix_PlayingMusic(); i++) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    speakers.Follow(false);
  }
  EXPECT_TRUE(Mix_PlayingMusic());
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
