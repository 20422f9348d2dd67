/*
 * Plays the timed introduction of both players. Waking switches off the lines and the "VS";
 * `Initialize` fills both sides from the user data and starts two independent routines, one for
 * the backdrop and camera, one for the lines. The second brings the lines in pair by pair, and
 * each wait is the length of the clips just started plus a delay, which keeps the two sides in
 * step. The sides must be filled before the routines run, since `HasExtraMana` decides which lines
 * play.
 */
#include "game/battle/popups/PopupBattleIntroPresenter.h"

#include "engine/platform/Device.h"
#include "engine/scene/Routines.h"
#include "engine/ui/widgets/Picture.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/services/audio/Sounds.h"
#include "game/ui/cards/BattleLooks.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

using Clip = AnimationPlayer::AnimationType;
using Side = BattleIntroSide;

// Walked to switch the lines off at the start and to send them out at the end, so a new line must
// be added here as well.
constexpr std::array kLines{&Side::Name, &Side::Alliance, &Side::Trophies, &Side::Level, &Side::ExtraMana};

ENGINE_REGISTER([] {
  Engine::Register<BattleIntroSide>("KT.Common.UI.Popups.Presenters.BattleIntroSide");
  Engine::Register<PopupBattleIntroPresenter>("KT.Common.UI.Popups.Presenters.PopupBattleIntroPresenter");
});

Label& GetLabel(const AnimationPlayer& line) {
  return *Engine::Require(line.GetObject()->FindBelow<Label>(Engine::Search::Everything));
}

std::optional<int> ShownIf(bool isShown, int value) {
  return isShown ? std::optional(value) : std::nullopt;
}

}  // namespace

void BattleIntroSide::Fill(const ::Game::DeterministicBattle::Info::PlayerInfo& player,
                           std::optional<int> extraMana, bool showsAlliance) {
  GetLabel(*Name).SetText(player.Name);
  GetLabel(*Trophies).SetText(std::to_string(player.Trophies));
  GetLabel(*Level).SetText(std::to_string(player.Level));
  HasExtraMana = extraMana.has_value();
  if (extraMana) GetLabel(*ExtraMana).SetText("+" + std::to_string(*extraMana));
  GetLabel(*Alliance).SetText(BattleLooks::DescribeAlliance(player.AllianceName));
  // Switches the label's object rather than the line's, because `Play` activates the line later
  // whatever is decided here.
  GetLabel(*Alliance).GetObject()->SetIsActive(showsAlliance);
  AllianceIcon->GetObject()->SetIsActive(showsAlliance);
  BattleLooks::ShowAllianceBadge(*AllianceIcon, player.AllianceIcon);
}

void PopupBattleIntroPresenter::AwakeEngineMsg() {
  PopupViewPresenter::AwakeEngineMsg();
  for (const Side* side : {_player.Get(), _enemy.Get()}) {
    for (const Line line : kLines) (side->*line)->GetObject()->SetIsActive(false);
  }
  _vsAnimation->GetObject()->SetIsActive(false);
}

void PopupBattleIntroPresenter::Initialize(Callback<void()> finishedCallback,
                                           Callback<void()> playAudioCallback,
                                           Callback<void()> moveCameraCallback) {
  const auto& user = *ServiceLocator::GetUserData();
  const bool isLeague = !user.IsBattleInTrainingCamp();
  // Against a league opponent, 2 extra mana shows as "+2"; 0, or a battle in the training camp,
  // gives none and the line stays out.
  _player->Fill(user.Player, ShownIf(isLeague && user.Player.ExtraMana > 0, user.Player.ExtraMana),
                user.IsMainTutorialCompleted());
  _enemy->Fill(user.Opponent, ShownIf(isLeague && user.Opponent.ExtraMana > 0, user.Opponent.ExtraMana),
               user.IsMainTutorialCompleted());
  Run(PlayMoveCamera(std::move(moveCameraCallback)));
  Run(PlayIntroSequence(std::move(playAudioCallback), std::move(finishedCallback)));
  RaiseSound(Sounds::PreBattleJingle);
  Engine::Device::Get().Vibrate();
}

Routine PopupBattleIntroPresenter::PlayMoveCamera(Callback<void()> moveCameraCallback) {
  // Counts from `Initialize`, not from any step of the other routine. The camera is called when
  // the backdrop starts to fade, not when it has gone.
  co_yield Seconds{_timeToMoveCamera};
  Tween::Fade(*Engine::Require(_backGroundAnimation->Get<Widget>()), 0.f, {_timeToFadeOutBackGround});
  moveCameraCallback();
}

float PopupBattleIntroPresenter::Play(Line line, Clip clip) const {
  float longest = 0;
  for (const Side* side : {_player.Get(), _enemy.Get()}) {
    // The side's line stays inactive and adds nothing to the length; if neither side has extra
    // mana, the result is 0.
    if (line == &Side::ExtraMana && !side->HasExtraMana) continue;
    (side->*line)->GetObject()->SetIsActive(true);
    longest = std::max(longest, (side->*line)->PlayAnimation(clip));
  }
  return longest;
}

// Sounds once for the pair, not once for each side.
float PopupBattleIntroPresenter::Introduce(Line line) const {
  RaiseSound(Sounds::BattleUserInfo);
  return Play(line, Clip::In);
}

Routine PopupBattleIntroPresenter::PlayIntroSequence(Callback<void()> playAudioCallback,
                                                     Callback<void()> finishedCallback) {
  co_yield Seconds{_backGroundAnimation->PlayAnimation(Clip::In) + _delayToShowNames};
  float length = Introduce(&Side::Name);
  // The alliances come in together with the names, so they make no sound of their own, and the
  // wait covers the longer of the two.
  length = std::max(length, Play(&Side::Alliance, Clip::In));
  co_yield Seconds{length + _delayToShowTrophies};
  co_yield Seconds{Introduce(&Side::Trophies) + _delayToShowLevels};
  length = Introduce(&Side::Level);
  // With no extra mana on either side the whole step falls away, its delay included.
  if (_player->HasExtraMana || _enemy->HasExtraMana) {
    co_yield Seconds{length + _delayToShowExtraMana};
    const float manasLength = Introduce(&Side::ExtraMana);
    length = _player->HasExtraMana ? manasLength : std::max(length, manasLength);
  }
  co_yield Seconds{length + _delayToShowVSImage};

  _vsAnimation->GetObject()->SetIsActive(true);
  const float vsLength = _vsAnimation->PlayAnimationWithSound(Clip::In, Sounds::BattleVsMessage);
  const Tween::Handle flash = Tween::Fade(*_vsBackGround, 1.f, {_timeToFadeOutBackGround});
  co_yield Seconds{_delayToShowVSExplosion};
  // Where the explosion's delay is shorter than the fade, the flash is still brightening, and two
  // tweens would pull at the same alpha.
  flash->Stop();
  Tween::Fade(*_vsBackGround, 0.f, {_timeToFadeOutBackGround});
  // The rest of the idle time, so that the lines leave `_idleTime` after the "VS" came in.
  co_yield Seconds{_idleTime - _delayToShowVSExplosion};

  length = 0;
  for (const Line line : kLines) length = std::max(length, Play(line, Clip::Out));
  // The idle time has already passed of the "VS" clip. With leaving clips of 0.4 s, a "VS" of 2 s
  // and 0.5 s idle this waits 1.9 s, that is, until 0.4 s after the "VS" clip ends.
  co_yield Seconds{length + vsLength - _idleTime};
  // Comes before the finish, which makes the controller hide this view.
  playAudioCallback();
  finishedCallback();
}

}  // namespace KT::Common::UI::Popups::Presenters
