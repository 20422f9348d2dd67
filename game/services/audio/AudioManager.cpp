#include "game/services/audio/AudioManager.h"

#include <typeindex>

#include "engine/audio/Audio.h"
#include "engine/scene/World.h"
#include "engine/ui/Pointer.h"
#include "game/events/AppEvents.h"
#include "game/events/AudioEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/MapEvents.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/BackendGameStateProvider.h"

namespace KT::Common::Services {
namespace {

using Engine::AudioPlayer;
using Quarrow::ScriptEvents::AnyEvent;

/// "CollectGold" for a `CollectGoldEvent`.
const std::string& GetGroupOfEvent(const std::type_info& type) {
  static std::unordered_map<std::type_index, std::string> groups;
  const auto [entry, isNew] = groups.try_emplace(type);
  std::string& group = entry->second;
  if (isNew) {
    constexpr std::string_view kWord = "Event";
    group = Engine::Readable(type.name());
    group.erase(0, group.rfind(':') + 1);
    for (auto place = group.find(kWord); place != group.npos; place = group.find(kWord, place))
      group.erase(place, kWord.size());
  }
  return group;
}

/// Empty for an event without a sound.
std::string FindGroup(const AnyEvent& event, const AudioPlayer& player) {
  if (const auto* click = event.As<ButtonClickedEvent>()) return "Button_" + click->SoundName;
  if (const auto* dragon = event.As<AudioDragonEvent>()) return dragon->AudioDragonGroup;
  if (const auto* sound = event.As<AudioSoundEvent>()) return sound->SoundName;
  if (event.As<AudioBaseEvent>()) return {};
  if (AudioManager::Silence::IsKept() && event.As<Events::GameEvent>()) return {};
  // Nobody builds a dragon's first home: it counts as built when the card is found.
  const auto* built = event.As<Events::BuildingUpgradeEvent>();
  if (built && built->BuildingLevel == 1) return {};
  const std::string& group = GetGroupOfEvent(event.GetType());
  return player.HasGroup(group) ? group : std::string();
}

}  // namespace

void AudioManager::Init(const Model::User::UserData* userData) {
  Uninitialize();
  _userData = userData;
  AudioPlayer::OnCreated().Add({this, &AudioManager::StartListening});
  AudioPlayer::OnDestroyed().Add({this, &AudioManager::StopListening});
  Engine::Pointer::Get().ButtonClicked.Add({this, &AudioManager::OnButtonClicked});
  if (AudioPlayer::Get()) StartListening();
}

void AudioManager::Uninitialize() {
  StopListening();
  AudioPlayer::OnCreated().Remove({this, &AudioManager::StartListening});
  AudioPlayer::OnDestroyed().Remove({this, &AudioManager::StopListening});
  Engine::Pointer::Get().ButtonClicked.Remove({this, &AudioManager::OnButtonClicked});
}

void AudioManager::ApplySwitches() {
  AudioPlayer* player = AudioPlayer::Get();
  if (!player) return;
  const auto& userData = ServiceLocator::GetGameStateManager()->GetUserData();
  player->SetIsMusicMuted(!userData.IsMusicActive());
  player->SetAreSoundsMuted(!userData.IsSoundEffectsActive());
}

void AudioManager::StartListening() {
  _eventDispatcher.AddDefaultListener({this, &AudioManager::OnEvent});
}

void AudioManager::StopListening() {
  _eventDispatcher.RemoveDefaultListener({this, &AudioManager::OnEvent});
}

void AudioManager::OnEvent(const AnyEvent& e) {
  AudioPlayer* player = AudioPlayer::Get();
  if (!player || e.As<Events::EventLog>()) return;
  if (const auto* music = e.As<AudioMusicEvent>()) {
    // A screen may ask for the tune that plays.
    if (player->GetPlaylist() != music->MusicName) player->StartPlaylist(music->MusicName);
  } else if (_userData && _userData->IsSoundEffectsActive()) {
    const std::string group = FindGroup(e, *player);
    if (group.empty()) return;
    const std::int64_t frame = Engine::World::Get().GetTime().GetFrame();
    if (Engine::Pointer::Get().GetCurrent()) _frameOfFinger = frame;
    // What is told twice, or comes with a sound of its own name, is heard once.
    std::int64_t& frameOfEvent = _framesOfEvents[group];
    if (frameOfEvent == frame) return;
    if (!e.As<AudioBaseEvent>()) frameOfEvent = frame;
    // Gems sound like gems, whatever pays them.
    if (!group.starts_with("Button") || group == "Button_Gems") return void(PlaySound(group));
    // A press has one sound: that of the popup that it closes, say, and not the button's as well.
    if (std::exchange(_frameOfButton, frame) == frame && _buttonSound) _buttonSound->Stop();
    _buttonSound = PlaySound(group);
  }
}

void AudioManager::OnButtonClicked() {
  if (_frameOfFinger != Engine::World::Get().GetTime().GetFrame()) RaiseButtonSound();
}

std::shared_ptr<Engine::Sound> AudioManager::PlaySound(std::string_view name) {
  AudioPlayer* player = AudioPlayer::Get();
  return player && !name.empty() ? player->Play(name) : nullptr;
}

void AudioManager::StopSound(std::string_view name) {
  if (AudioPlayer* player = AudioPlayer::Get()) player->StopGroup(name);
}

}  // namespace KT::Common::Services

namespace KT {

void RaiseSound(std::string soundName) {
  Raise(Common::Services::AudioSoundEvent(std::move(soundName)));
}

void RaiseButtonSound(std::string soundName) {
  Common::Services::ButtonClickedEvent click;
  click.SoundName = std::move(soundName);
  Raise(click);
}

void RaiseMusic(std::string musicName) {
  Common::Services::AudioMusicEvent music;
  music.MusicName = std::move(musicName);
  Raise(music);
}

}  // namespace KT
