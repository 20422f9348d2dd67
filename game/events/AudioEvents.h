#pragma once

#include <string>

#include "framework/events/AnyEvent.h"

/// Music and sounds that any part of the game asks for.
namespace KT::Common::Services {

struct AudioBaseEvent : Quarrow::ScriptEvents::EventObject {};

struct AudioMusicEvent : AudioBaseEvent {
  /// A playlist.
  std::string MusicName;
};
struct AudioSoundEvent : AudioBaseEvent {
  explicit AudioSoundEvent(std::string soundName = {}) : SoundName(std::move(soundName)) {}
  std::string SoundName;
};
struct ButtonClickedEvent : AudioBaseEvent {
  std::string SoundName = "Default";
};

struct AudioDragonEvent : AudioBaseEvent {
  explicit AudioDragonEvent(std::string audioDragonGroup = {})
      : AudioDragonGroup(std::move(audioDragonGroup)) {}
  std::string AudioDragonGroup;
};
struct AudioDragonAttackEvent : AudioDragonEvent {
  using AudioDragonEvent::AudioDragonEvent;
};
struct AudioDragonAttackImpactEvent : AudioDragonEvent {
  using AudioDragonEvent::AudioDragonEvent;
};
struct AudioDragonSpawnEvent : AudioDragonEvent {
  using AudioDragonEvent::AudioDragonEvent;
};

}  // namespace KT::Common::Services
