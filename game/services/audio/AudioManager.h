#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "game/services/Forward.h"
#include "game/services/audio/Sounds.h"
#include "game/utils/EngineNames.h"

namespace Engine {
class Sound;
}
namespace Quarrow::ScriptEvents {
class AnyEvent;
}

namespace KT::Common::Services {

/// Turns the game's events into sounds and music. Besides the audio events, every event plays the group that
/// has its name without "Event", where the sound bank has one, and a button whose click sets off no sound has
/// the usual one.
class AudioManager final : public Watched {
 public:
  explicit AudioManager(Quarrow::ScriptEvents::EventDispatcher& eventDispatcher)
      : _eventDispatcher(eventDispatcher) {}

  /// While there is one, the game's events are silent, since the player sees later what they tell.
  class Silence {
   public:
    Silence() { s_count++; }
    ~Silence() { s_count--; }
    Silence(const Silence&) = delete;
    Silence& operator=(const Silence&) = delete;
    static bool IsKept() { return s_count > 0; }

   private:
    static inline int s_count = 0;
  };

  /// Without a player there is music only.
  void Init(const Model::User::UserData* userData);
  void Uninitialize();
  /// Those of the local player, for music and for sounds.
  static void ApplySwitches();

  /// Whatever the player's switch says. For those who stop a sound again; null where nothing sounds.
  static std::shared_ptr<Engine::Sound> PlaySound(std::string_view name);
  static void StopSound(std::string_view name);

 private:
  void StartListening();
  void StopListening();
  void OnEvent(const Quarrow::ScriptEvents::AnyEvent& e);
  void OnButtonClicked();

  Quarrow::ScriptEvents::EventDispatcher& _eventDispatcher;
  const Model::User::UserData* _userData = nullptr;
  /// In which a finger last set off a sound.
  std::int64_t _frameOfFinger = -1;
  /// In which each of the game's events was last heard, by its sound.
  std::unordered_map<std::string, std::int64_t> _framesOfEvents;
  /// In which a button's sound last began.
  std::int64_t _frameOfButton = -1;
  std::shared_ptr<Engine::Sound> _buttonSound;
};

}  // namespace KT::Common::Services

namespace KT {

// Short forms of raising the audio events.
void RaiseSound(std::string soundName);
void RaiseButtonSound(std::string soundName = "Default");
void RaiseMusic(std::string musicName);

}  // namespace KT
