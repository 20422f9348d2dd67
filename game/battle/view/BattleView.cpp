#include "game/battle/view/BattleView.h"

#include "engine/audio/Audio.h"
#include "engine/scene/World.h"
#include "game/battle/sim/BattleEntityController.h"
#include "game/battle/sim/BattlePositionsConverter.h"
#include "game/creatures/stage/BattleStage.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/events/AudioEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/services/audio/AudioManager.h"
#include "game/services/audio/Sounds.h"

namespace Game::DeterministicBattle::View {
namespace {

namespace Audio = KT::Common::Services;

bool IsHeard(const std::string& group) {
  return !group.empty() && !DeterministicBattleViewsManager::IsViewCreationDisabled();
}

template <class Event>
void RaiseIfHeard(const std::string& group) {
  if (IsHeard(group)) KT::Raise(Event(group));
}

}  // namespace

bool IsAttached(const BaseBehaviorController& behaviour, BattleUnitModel& unit) {
  return std::ranges::count(unit.GetBehaviours(), &behaviour) > 0 ||
         std::ranges::count(unit.GetBehavioursToAdd(), &behaviour) > 0;
}

Vector3 ToScene(const Fix64Vector& gamePoint) {
  const auto [x, y, z] =
      BattlePositionsConverter::GamePointToEngine(gamePoint, GetStage().IsLeftsidePlayer());
  return {x, y, z};
}

bool IsLocal(const TeamModel& team) {
  return team.IsLeftsidePlayer() == GetStage().IsLeftsidePlayer();
}

Vector3 GetImpactPlace(const BattleEntityController& obstacle, float z) {
  // From the end of the lane to the castle's wall.
  static constexpr float kToWall = 2.2f;
  const float x = ToScene(obstacle.GetPosition()).X;
  return {obstacle.Is(EntityKind::AttackPoint) ? x + std::copysign(kToWall, x) : x, 1, z};
}

Color GetSideColor(bool isPlayer) {
  static const Color player = Color::Parse("2F8CFF").value(), enemy = Color::Parse("FF3B30").value();
  return isPlayer ? player : enemy;
}

float GetDelta() {
  return Engine::World::Get().GetTime().GetDelta();
}

float EaseTowards(float shown, float value, float speed) {
  static constexpr float kUnseen = 0.002f;
  const float eased = Engine::Lerp(shown, value, GetFollowShare(speed));
  return std::abs(eased - value) < kUnseen ? value : eased;
}

float GetShare(Fix64 part, Fix64 whole) {
  return whole > Fix64::Zero ? static_cast<float>(part) / static_cast<float>(whole) : 0;
}

float GetEffectSpeed(int rageFactor, int slowFactor) {
  const float byRage = rageFactor > 0 ? 100.f / static_cast<float>(rageFactor) : 1;
  const float bySlow = slowFactor > 0 ? static_cast<float>(slowFactor) / 100 : 1;
  return byRage * bySlow;
}

int GetBeamStage(int currentIncrease, int maxIncreases) {
  return maxIncreases > 0 ? 2 * currentIncrease / maxIncreases + 1 : 1;
}

const std::string& GetEntry(const std::vector<std::string>& names, int index) {
  static const std::string none;
  return static_cast<std::size_t>(index) < names.size() ? Engine::At(names, index) : none;
}

void RaiseAttackSound(const std::string& group) {
  RaiseIfHeard<Audio::AudioDragonAttackEvent>(group);
}

void RaiseImpactSound(const std::string& group) {
  RaiseIfHeard<Audio::AudioDragonAttackImpactEvent>(group);
}

void RaiseSpawnSound(const std::string& group) {
  RaiseIfHeard<Audio::AudioDragonSpawnEvent>(group);
}

void RaiseDeathSound() {
  RaiseIfHeard<Audio::AudioSoundEvent>(KT::Sounds::DragonDeath);
}

void RaiseBlowSounds(const KT::Model::Game::User::UnitBaseModel& card) {
  RaiseAttackSound(card.AttackSound);
  RaiseImpactSound(card.AttackImpactSound);
}

void KeptSound::Start(const std::string& group) {
  if (IsHeard(group) && (!_sound || _sound->IsDone())) _sound = Audio::AudioManager::PlaySound(group);
}

void KeptSound::Stop() {
  if (const auto sound = std::exchange(_sound, {})) sound->Stop();
}

void HealGlow::Show(const Vector3& position) {
  static constexpr float kAfterglow = 0.5f;
  if (DeterministicBattleViewsManager::IsViewCreationDisabled()) return;
  if (!_effect) _effect = ShowParticleFX(kHealFX, position);
  _effect.SetPosition(position);
  _remaining = kAfterglow;
}

void HealGlow::Update() {
  if (_effect && (_remaining -= GetDelta()) <= 0) Recycle();
}

}  // namespace Game::DeterministicBattle::View
