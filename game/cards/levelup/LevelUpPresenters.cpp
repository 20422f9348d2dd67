#include "game/cards/levelup/LevelUpPresenters.h"

#include "engine/tween/Tween.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/layout/Grid.h"
#include "framework/core/text/Format.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Presenters {
namespace {

using Quarrow::Utils::Format;
using StatRow = VuzazozuzarDetailViewStatLevelUpPresenter;
using LevelUpScreen = VuzazozuzarDetailViewLevelUpPresenter;

ENGINE_REGISTER([] {
  const std::string name = "KT.BuildMap.UI.Vuzazozuzar.Presenters.VuzazozuzarDetailView";
  Engine::Register<StatRow>(name + "StatLevelUpPresenter");
  Engine::Register<VuzazozuzarDetailViewResourceLevelUpPresenter>(name + "ResourceLevelUpPresenter");
  Engine::Register<LevelUpScreen>(name + "LevelUpPresenter");
});

constexpr char kRestingFormat[] = "{0:0.#}";
constexpr char kCountingFormat[] = "{0:#.#}";

Engine::TweenPosition& GetSlide(const Ref<StatRow>& row) {
  return *Engine::Require(row->Get<Engine::TweenPosition>());
}

void JumpToEnd(SceneObject& object) {
  object.SetIsActive(true);
  for (Engine::TweenPlayer* tween : object.GetAll<Engine::TweenPlayer>()) {
    tween->SetIsEnabled(false);
    tween->Show(1);
  }
}

}  // namespace

void FlashAndPulse::Play(SceneObject& flash, SceneObject& shape) const {
  const auto pulse = [effect = *this, light = Ref(&flash), &shape] {
    if (light) light->SetIsActive(false);
    SceneObject* ghost = Engine::AddChild(shape, shape);
    Tween::Scale(*ghost, Vector3::One() * effect.ScaleFactor,
                 {.Seconds = effect.PulseTime, .Ease = effect.Ease});
    Tween::Fade(*ghost->Get<Widget>(), 0.f,
                {.Seconds = effect.PulseTime, .Ease = effect.Ease, .Completed = {ghost, [ghost] {
                                                                                   Engine::Destroy(ghost);
                                                                                 }}});
  };
  flash.SetIsActive(true);
  Tween::Fade(*Engine::Require(flash.Get<Widget>()), Engine::Between(1.f, 0.f),
              {.Seconds = FlashTime, .Completed = {&shape, pulse}});
}

void VuzazozuzarDetailViewResourceLevelUpPresenter::InitRuneInfo(std::shared_ptr<Engine::Texture> runeTexture,
                                                                 std::string label, int amount) {
  _runeTexture->SetTexture(std::move(runeTexture));
  _label->SetText(std::move(label));
  _amountResource = amount;
}

// ---- a stat ----

void StatRow::InitStat(const VuzazozuzarDetailStatPresenter& stat, float timeCounter) {
  if (const Sprite* background = stat.GetSpriteSkillBackground()) {
    _backgroundStat->SetSprite(background->GetSprite());
    _backgroundStat->SetColor(background->GetColor());
  }
  if (stat.GetSpriteSkill()) _iconStat->SetSprite(stat.GetSpriteSkill()->GetSprite());
  if (stat.GetTitle()) _titleStat->SetText(stat.GetTitle()->GetText());

  _isInteger = !stat.IsTime();
  const auto read = [this](Fix64 value) {
    return static_cast<float>(_isInteger ? Fix64::Round(value) : value);
  };
  _value = {read(stat.StatValue), read(stat.IncrementStat)};
  _value2 = {read(stat.StatValue2), read(stat.IncrementStat2)};
  _maxTime = timeCounter;

  ShowValue(0, kRestingFormat);
  std::string increment = (_value.Increment > 0 ? "+" : "") + Write(_value.Increment, kRestingFormat);
  if (_value2.Increment != 0) increment += "-" + Write(_value2.Increment, kRestingFormat);
  _incrementStat->SetText(increment);
}

std::string StatRow::Write(float value, const char* fractionFormat) const {
  return _isInteger ? std::to_string(std::lrint(value)) : LocalizeDecimals(Format(fractionFormat, value));
}

void StatRow::ShowValue(float share, const char* fractionFormat) {
  std::string text = Write(_value.From + _value.Increment * share, fractionFormat);
  if (_value2.From != 0) text += "-" + Write(_value2.From + _value2.Increment * share, fractionFormat);
  _currentStatPoints->SetText(text);
}

void StatRow::InitAnimation(Callback<void()> callbackEnd) {
  StopRoutines();
  Run(CountUp(std::move(callbackEnd)));
}

Routine StatRow::CountUp(Callback<void()> callbackEnd) {
  for (float elapsed = 0; elapsed < _maxTime; elapsed += GetFrameTime()) {
    ShowValue(elapsed / _maxTime, kCountingFormat);
    co_yield NextFrame{};
  }
  ShowValue(1, kCountingFormat);
  callbackEnd();
}

void StatRow::Skip() {
  StopRoutines();
  ShowValue(1, kCountingFormat);
}

// ---- the screen ----

void LevelUpScreen::SetStats(const std::vector<VuzazozuzarDetailStatPresenter*>& stats,
                             const StatTiming& timing, std::string nameCard, std::string levelUpLabel) {
  LevelDragon->SetText(std::move(levelUpLabel));
  _nameDragonLabel->SetText(std::move(nameCard));
  _offsetMovementStat = timing.Offset;
  _statTitleTween->SetDuration(timing.Movement);
  int place = timing.TitleAppearsWithFirstStat ? 0 : 1;
  for (const VuzazozuzarDetailStatPresenter* stat : stats) {
    const float delay = static_cast<float>(place++) * timing.DelayBetween;
    if (stat->IncrementStat == 0) continue;
    const Ref<Row>& row =
        _rows.emplace_back(Engine::AddChild(*_gridStats.Get(), *_rowTemplate.Get())->Get<Row>());
    row->InitStat(*stat, timing.Counting);
    GetSlide(row).SetDuration(timing.Movement);
    GetSlide(row).SetDelay(delay);
  }
}

void LevelUpScreen::ShowScreenDragon(int cardsForNextLevel, bool isDefense) {
  _screenLevelUp->SetIsActive(true);
  LevelDragon->SetAlpha(0);
  LevelUpLabel->SetAlpha(0);
  _cardsForNextLevel = cardsForNextLevel;
  ShowCardsLeft(cardsForNextLevel);
  _cardsSprite->SetIsActive(!isDefense);
  _cardsDefenseSprite->SetIsActive(isDefense);
  Engine::LayOut(*_gridStats.Get());
  for (const Ref<Row>& row : _rows) {
    Engine::TweenPosition& slide = GetSlide(row);
    slide.SetTo(slide.GetValue());
    slide.SetFrom(slide.GetValue() + Vector3(_offsetMovementStat, 0, 0));
    slide.Show(0);
  }
}

void LevelUpScreen::ShowCardsLeft(int cards) {
  LabelProgressBar->SetText(Format("{0}/{1}", cards, _cardsForNextLevel));
}

void LevelUpScreen::HideScreen() {
  for (SceneObject* part :
       {_screenLevelUp.Get(), LevelDragon->GetObject(), LevelUpLabel->GetObject(), BarContainer->GetObject()})
    part->SetIsActive(false);
}

void LevelUpScreen::Fade(float timeFade, Callback<void()> callback, Callback<void()> callbackFinish) {
  _fadeScreen->GetObject()->SetIsActive(true);
  _fadeScreen->StartFade(std::move(callback), timeFade, std::move(callbackFinish));
}

void LevelUpScreen::EnableTweens(Callback<void()> callbackEnd) {
  if (_rows.empty()) return;
  _statTitleTween->PlayForward();
  for (const Ref<Row>& row : _rows) {
    const Callback<void()> counted = row == _rows.back() ? callbackEnd : Callback<void()>();
    GetSlide(row).Finished.Add({row.Get(), [row, counted] { row->InitAnimation(counted); }});
    GetSlide(row).PlayForward();
  }
}

void LevelUpScreen::SkipAnimation() {
  ShowCardsLeft(0);
  BarContainer->GetObject()->SetIsActive(false);
  for (SceneObject* part : {LevelDragon->GetObject(), LevelUpLabel->GetObject(), Bar->GetObject()})
    JumpToEnd(*part);
  if (!_rows.empty()) JumpToEnd(*_statTitleTween->GetObject());
  for (const Ref<Row>& row : std::exchange(_rows, {})) {
    JumpToEnd(*row->GetObject());
    row->Skip();
  }
  ShowTapToContinue();
}

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Presenters
