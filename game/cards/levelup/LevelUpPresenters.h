#pragma once

#include "engine/ui/TweenPlayer.h"
#include "engine/ui/widgets/Picture.h"
#include "game/ui/cards/VuzazozuzarDetailStatPresenter.h"
#include "game/ui/transitions/Fades.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Presenters {

/// Lights the flash up and lets it fade. Then a copy of `shape` swells and vanishes.
struct FlashAndPulse {
  void Play(SceneObject& flash, SceneObject& shape) const;

  float FlashTime = 1;
  float PulseTime = 1;
  float ScaleFactor = 3;
  Engine::Easing Ease = Engine::Ease::OutQuad;
};
BOOST_DESCRIBE_STRUCT(FlashAndPulse, (), (FlashTime, PulseTime, ScaleFactor, Ease))

/// A stat that counts from its old value to the new one.
class VuzazozuzarDetailViewStatLevelUpPresenter final : public Component {
 public:
  /// With the old value and what is added to it.
  void InitStat(const VuzazozuzarDetailStatPresenter& stat, float timeCounter);
  void InitAnimation(Callback<void()> callbackEnd);
  /// To the new value, without the callback.
  void Skip();

 private:
  struct Count {
    float From = 0;
    float Increment = 0;
  };

  Routine CountUp(Callback<void()> callbackEnd);
  /// At a share of the way.
  void ShowValue(float share, const char* fractionFormat);
  std::string Write(float value, const char* fractionFormat) const;

  Ref<Sprite> _backgroundStat;
  Ref<Sprite> _iconStat;
  Ref<Label> _titleStat;
  Ref<Label> _currentStatPoints;
  Ref<Label> _incrementStat;
  Count _value;
  /// The upper end of a range.
  Count _value2;
  bool _isInteger = true;
  float _maxTime = 0;

  BOOST_DESCRIBE_CLASS(VuzazozuzarDetailViewStatLevelUpPresenter, (), (), (),
                       (_backgroundStat, _iconStat, _titleStat, _currentStatPoints, _incrementStat))
};

/// A resource that a level-up takes: the template "BuildMap/GUI/LevelUpResource".
class VuzazozuzarDetailViewResourceLevelUpPresenter final : public Component {
 public:
  void InitRuneInfo(std::shared_ptr<Engine::Texture> runeTexture, std::string label, int amount);
  void Flash(const FlashAndPulse& effect) { effect.Play(*_flash.Get(), *_runeTexture->GetObject()); }
  int GetAmountResource() const { return _amountResource; }

 private:
  Ref<Picture> _runeTexture;
  Ref<Label> _label;
  Ref<SceneObject> _flash;
  int _amountResource = 0;

  BOOST_DESCRIBE_CLASS(VuzazozuzarDetailViewResourceLevelUpPresenter, (), (), (),
                       (_runeTexture, _label, _flash))
};

/// What lies over a card's stage while it gains a level. `LevelUpManager` says when each part moves.
class VuzazozuzarDetailViewLevelUpPresenter final : public Component {
 public:
  /// In seconds.
  struct StatTiming {
    bool TitleAppearsWithFirstStat = false;
    float Movement = 1;
    float DelayBetween = 0;
    float Counting = 1;
    /// How far to the right the rows wait.
    float Offset = 300;
    BOOST_DESCRIBE_CLASS(StatTiming, (),
                         (TitleAppearsWithFirstStat, Movement, DelayBetween, Counting, Offset), (), ())
  };

  /// Makes a row for each stat that changes.
  void SetStats(const std::vector<VuzazozuzarDetailStatPresenter*>& stats, const StatTiming& timing,
                std::string nameCard, std::string levelUpLabel);
  /// With a full bar, and the rest out of sight.
  void ShowScreenDragon(int cardsForNextLevel, bool isDefense);
  void HideScreen();
  /// The first callback runs in the dark, and the second when the screen is clear again.
  void Fade(float timeFade, Callback<void()> callback, Callback<void()> callbackFinish);
  /// Slides the rows in, and lets them count. Without rows the callback never runs.
  void EnableTweens(Callback<void()> callbackEnd);
  /// Puts everything where it ends, without a callback.
  void SkipAnimation();
  void ShowTapToContinue() { _tapToContinue->SetIsActive(true); }

  /// Anywhere, unless a popup lies over it.
  Event<> Tapped;

  // What the sequence moves by itself. The titles have a position tween and an alpha tween.
  Ref<Label> LevelUpLabel;
  Ref<Label> LevelDragon;
  Ref<Label> LabelProgressBar;
  Ref<Engine::TweenPosition> BarContainer;
  Ref<Engine::TweenScale> Bar;
  Ref<SceneObject> Flash;
  Ref<SceneObject> BackgroundCards;
  Ref<SceneObject> DummyParticleBar;
  Ref<SceneObject> DummyStartParticle;
  Ref<Engine::TweenAlpha> Background;

 private:
  using Row = VuzazozuzarDetailViewStatLevelUpPresenter;

  void ShowCardsLeft(int cards);
  void OnTapped() { Tapped(); }

  Ref<Label> _nameDragonLabel;
  Ref<SceneObject> _tapToContinue;
  Ref<SceneObject> _gridStats;
  Ref<SceneObject> _rowTemplate;
  Ref<SceneObject> _screenLevelUp;
  Ref<Engine::TweenPosition> _statTitleTween;
  Ref<SceneObject> _cardsSprite;
  Ref<SceneObject> _cardsDefenseSprite;
  Ref<FadeScreen> _fadeScreen;
  std::vector<Ref<Row>> _rows;
  float _offsetMovementStat = 0;
  int _cardsForNextLevel = 0;

  BOOST_DESCRIBE_CLASS(VuzazozuzarDetailViewLevelUpPresenter, (),
                       (LevelUpLabel, LevelDragon, LabelProgressBar, BarContainer, Bar, Flash,
                        BackgroundCards, DummyParticleBar, DummyStartParticle, Background),
                       (),
                       (OnTapped, _nameDragonLabel, _tapToContinue, _gridStats, _rowTemplate, _screenLevelUp,
                        _statTitleTween, _cardsSprite, _cardsDefenseSprite, _fadeScreen))
};

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Presenters
