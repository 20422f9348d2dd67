#pragma once

#include "game/creatures/AnimationPlayer.h"
#include "game/ui/popups/PopupViewPresenter.h"

namespace Game::DeterministicBattle::Info {
struct PlayerInfo;
}

namespace KT::Common::UI::Popups::Presenters {

/// What the intro of a battle says of one player. Each line is a label below an animation.
struct BattleIntroSide final : Component {
  /// `extraMana` is none where it isn't shown.
  void Fill(const ::Game::DeterministicBattle::Info::PlayerInfo& player, std::optional<int> extraMana,
            bool showsAlliance);

  Ref<AnimationPlayer> Name;
  Ref<AnimationPlayer> Alliance;
  Ref<AnimationPlayer> Trophies;
  Ref<AnimationPlayer> Level;
  Ref<AnimationPlayer> ExtraMana;
  Ref<Picture> AllianceIcon;
  bool HasExtraMana = false;

  BOOST_DESCRIBE_CLASS(BattleIntroSide, (), (Name, Alliance, Trophies, Level, ExtraMana, AllianceIcon), (),
                       ())
};

/// The view of a battle's intro: names, trophies, levels and extra mana come in turns, a "VS" flashes, and
/// all leave again. Meanwhile the backdrop fades and the camera moves in.
class PopupBattleIntroPresenter final : public PopupViewPresenter {
 public:
  /// Fills it from the player's state and starts the sequence.
  void Initialize(Callback<void()> finishedCallback, Callback<void()> playAudioCallback,
                  Callback<void()> moveCameraCallback);

 private:
  using Line = Ref<AnimationPlayer> BattleIntroSide::*;

  void AwakeEngineMsg() override;
  Routine PlayMoveCamera(Callback<void()> moveCameraCallback);
  Routine PlayIntroSequence(Callback<void()> playAudioCallback, Callback<void()> finishedCallback);
  /// On both sides, or on those that have extra mana. Returns the length of the longer clip.
  float Play(Line line, AnimationPlayer::AnimationType clip) const;
  float Introduce(Line line) const;

  Ref<BattleIntroSide> _player;
  Ref<BattleIntroSide> _enemy;
  Ref<AnimationPlayer> _backGroundAnimation;
  Ref<AnimationPlayer> _vsAnimation;
  Ref<Widget> _vsBackGround;
  float _delayToShowNames = 0.5f;
  float _delayToShowTrophies = 0.5f;
  float _delayToShowLevels = 0.5f;
  float _delayToShowExtraMana = 0.5f;
  float _delayToShowVSImage = 0.5f;
  float _delayToShowVSExplosion = 0.5f;
  float _idleTime = 0.5f;
  float _timeToMoveCamera = 3;
  float _timeToFadeOutBackGround = 0.5f;

  BOOST_DESCRIBE_CLASS(PopupBattleIntroPresenter, (PopupViewPresenter), (), (),
                       (_player, _enemy, _backGroundAnimation, _vsAnimation, _vsBackGround, _delayToShowNames,
                        _delayToShowTrophies, _delayToShowLevels, _delayToShowExtraMana, _delayToShowVSImage,
                        _delayToShowVSExplosion, _idleTime, _timeToMoveCamera, _timeToFadeOutBackGround))
};

}  // namespace KT::Common::UI::Popups::Presenters
