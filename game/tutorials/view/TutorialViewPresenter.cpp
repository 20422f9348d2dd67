#include "game/tutorials/view/TutorialViewPresenter.h"

#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/render/Texture.h"
#include "engine/resources/Assets.h"
#include "engine/scene/World.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/TapSeries.h"
#include "framework/core/text/Utf8.h"
#include "game/services/Notify.h"
#include "game/ui/question/QuestionDialogViewPresenter.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Tutorial::Presenters {
namespace {

using Engine::Ease;
using Engine::Quaternion;
using Engine::Side;

// The background's alphas. Even the lowest stops touches.
constexpr float kUnseen = 0.01f;
constexpr float kFaint = 0.12f;
constexpr float kDim = 0.6f;
constexpr float kDark = 0.75f;

constexpr float kBubbleSeconds = 0.15f;
constexpr float kCharacterSeconds = 0.3f;
/// A tap counts only after so many seconds, and the hint comes after so many.
constexpr float kMinimumShowTime = 0.3f;
constexpr float kTouchToContinueDelay = 5;

constexpr float kTextBubbleYOffset = 30;
/// Above and below the text together.
constexpr int kTextMargins = 52;
constexpr float kAboveTheKeyboard = 180;

ENGINE_REGISTER([] {
  Engine::Register<TutorialViewPresenter>("KT.BuildMap.UI.Tutorial.Presenters.TutorialViewPresenter");
});

/// 1 on the left, and -1 on the right, where everything is mirrored.
float GetSign(const TutorialViewConfiguration& configuration) {
  return configuration.IsCharacterInTheLeftSide ? 1 : -1;
}

bool HasPicture(const TutorialViewConfiguration& configuration) {
  return configuration.IsChestTutorial || configuration.IsUpgradeTutorial;
}

Quaternion GetTilt(const TutorialViewConfiguration& configuration) {
  return Quaternion::FromEuler({0, 0, 30 * GetSign(configuration)});
}

/// Whether the tap is meant for a question that the back key has put over the lesson. That also goes for the
/// second of two taps on its answer, which finds the question gone.
bool IsOnQuestion(const Engine::Touch& touch) {
  const SceneObject* below = Engine::Pointer::Get().Find(touch.Position);
  return (below && below->FindAbove<QuestionDialog::Presenters::QuestionDialogViewPresenter>()) ||
         Engine::TapSeries::Get().IsUnmeant(below, touch.Position);
}

void SetIsOffered(ButtonViewPresenter& button, bool isOffered) {
  button.GetObject()->SetIsActive(isOffered);
  if (isOffered) button.ShowWithoutTransition();
}

void SetLocalY(const Component& part, float y) {
  const Vector3 place = part.GetTransform().GetLocalPosition();
  part.GetTransform().SetLocalPosition({place.X, y, place.Z});
}

}  // namespace

bool IsLongEnoughForAName(std::string_view text) {
  std::size_t characters = 0;
  for (; !text.empty(); characters++) Quarrow::Utils::Utf8::Take(text);
  return characters >= kShortestPlayerName;
}

void TutorialViewPresenter::AwakeEngineMsg() {
  _baseTextContainerPosition = _textContainer->GetTransform().GetLocalPosition();
  _characterXScale = _character->GetTransform().GetLocalScale().X;
  _baseFontSize = _textLabel->GetFontSize();
  _baseTextWidth = _textLabel->GetWidth();
  _baseTextHeight = _textLabel->GetHeight();
  _baseTopOffset = _backgroundContainer->GetAnchor(Side::Top).Offset;

  _backgroundSprite->SetAlpha(kUnseen);
  _textContainer->SetAlpha(0);
  _textImageContainer->SetAlpha(0);
  _character->GetTransform().SetLocalPosition({-2000, 0, 0});
  _textBoxInput->GetObject()->SetIsActive(false);
  SetIsOffered(*_confirmButton, false);
  SetIsOffered(*_claimButton, false);
  _confirmButton->ButtonClicked.Add({this, [this] {
                                       // It stands above the keyboard, where a notice would cover it.
                                       LowerBubble();
                                       ConfirmButtonClicked();
                                     }});
  _claimButton->ButtonClicked.Add({this, [this] { ClaimButtonClicked(); }});
  Engine::Interface::Get().ScreenResized.Add({this, [this] {
                                                if (_currentConfiguration)
                                                  MoveCharacterIn(*_currentConfiguration, false);
                                              }});
}

void TutorialViewPresenter::Show(Callback<void()> endAnimationCallback) {
  BaseViewPresenter::Show(std::move(endAnimationCallback));
  SetIsBlocking(false);
}

// ---- the background ----

void TutorialViewPresenter::SetIsBlocking(bool isBlocking) {
  // Slowly: the next step may darken it again at once.
  FadeBackground(isBlocking, kUnseen);
}

void TutorialViewPresenter::Dim() {
  FadeBackground(true, kDim);
}

void TutorialViewPresenter::SetBackground(bool isBackgroundVisible) {
  FadeBackground(true, isBackgroundVisible ? kDark : kFaint);
}

void TutorialViewPresenter::UpdateBackground(bool isBackgroundVisible) {
  FadeBackground(isBackgroundVisible, isBackgroundVisible ? kDark : kUnseen);
}

void TutorialViewPresenter::FadeBackground(bool isBlocking, float alpha) {
  _backgroundSprite->Get<Engine::Collider>()->SetIsEnabled(isBlocking);
  Tween::StopAll(*_backgroundSprite);
  Tween::Fade(*_backgroundSprite, alpha, {0.5f});
}

// ---- from one text to the next ----

void TutorialViewPresenter::ApplyConfiguration(const Configuration& configuration) {
  StopRoutines();
  Run(ChangeConfiguration(configuration));
}

void TutorialViewPresenter::UnapplyConfiguration() {
  StopRoutines();
  Run(UnapplyPreviousConfiguration(std::nullopt));
  UpdateBackground(false);
  _currentConfiguration.reset();
}

Routine TutorialViewPresenter::ChangeConfiguration(Configuration configuration) {
  _elapsedTime = 0;
  SetBackground(configuration.IsBackgroundVisible);
  Routine leave = UnapplyPreviousConfiguration(configuration);
  co_yield leave;
  Routine enter = ApplyCurrentConfiguration(configuration);
  co_yield enter;
}

Routine TutorialViewPresenter::UnapplyPreviousConfiguration(std::optional<Configuration> next) {
  SetAcceptClicks(false);
  if (!_currentConfiguration) co_return;
  const Configuration current = *_currentConfiguration;

  if (_goalGivers) _goalGivers->GetObject()->SetIsActive(false);
  if (!next || next->IsCharacterInTheLeftSide != current.IsCharacterInTheLeftSide) {
    Tween::MoveLocal(*_character->GetObject(), GetCharacterPosition(current, true),
                     {.Seconds = kCharacterSeconds, .Ease = Ease::InQuad});
  }
  Widget& bubble = GetBubble(current);
  const Engine::TweenTiming timing{.Seconds = kBubbleSeconds, .Ease = Ease::InQuad};
  Tween::Scale(*bubble.GetObject(), Vector3{0.2f * GetSign(current), 0.2f, 0.2f}, timing);
  Tween::RotateLocal(*bubble.GetObject(), GetTilt(current), timing);
  Tween::Fade(bubble, 0.f, timing);
  _textBoxInput->GetObject()->SetIsActive(false);
  SetIsOffered(*_confirmButton, false);
  SetIsOffered(*_claimButton, false);
  co_yield Seconds{kBubbleSeconds};
}

Routine TutorialViewPresenter::ApplyCurrentConfiguration(Configuration configuration) {
  const bool changesSide = !_currentConfiguration || _currentConfiguration->IsCharacterInTheLeftSide !=
                                                         configuration.IsCharacterInTheLeftSide;
  if (changesSide || _currentConfiguration->TutorialViewOffsetX != configuration.TutorialViewOffsetX) {
    MoveCharacterIn(configuration, changesSide);
    co_yield Seconds{0.25f};
  }

  _currentConfiguration = configuration;
  MoveBubbleIn(configuration);
  const bool hasGoalGivers = configuration.ShowGoalGivers && _goalGivers;
  if (hasGoalGivers) ShowGoalGivers();
  co_yield Seconds{kBubbleSeconds};
  SetAcceptClicks(true);

  if (!hasGoalGivers) co_return;
  co_yield Seconds{0.5f};
  for (const Ref<SceneObject>& mark : _goalGiverExclamationMarks) {
    Tween::Scale(*mark, Vector3::One(), {.Seconds = 0.4f, .Ease = Ease::OutBack});
    co_yield Seconds{0.3f};
  }
}

// ---- the character ----

Vector3 TutorialViewPresenter::GetCharacterPosition(const Configuration& configuration, bool isOut) const {
  const Widget& side = configuration.IsCharacterInTheLeftSide ? *_bottomLeftAnchor : *_bottomRightAnchor;
  const float x = side.GetTransform().GetLocalPosition().X + configuration.TutorialViewOffsetX;
  return {isOut ? x * 2.25f : x, _bottomLeftAnchor->GetTransform().GetLocalPosition().Y, 0};
}

void TutorialViewPresenter::MoveCharacterIn(const Configuration& configuration, bool changesSide) {
  SceneObject& character = *_character->GetObject();
  Tween::StopAll(character);
  if (changesSide) {
    const Vector3 scale = character.GetTransform().GetLocalScale();
    character.GetTransform().SetLocalPosition(GetCharacterPosition(configuration, true));
    character.GetTransform().SetLocalScale({_characterXScale * GetSign(configuration), scale.Y, scale.Z});
    _character->SetAlpha(0);
  }
  Tween::Fade(*_character, 1.f, {0.5f});
  Tween::MoveLocal(character,
                   GetCharacterPosition(configuration, false) + Vector3{GetSign(configuration), 0, 0},
                   {.Seconds = kCharacterSeconds, .Ease = Ease::OutBack});
}

void TutorialViewPresenter::ShowGoalGivers() {
  _goalGivers->GetObject()->SetIsActive(true);
  Tween::Fade(*_goalGivers, Engine::Between(0.f, 1.f), {0.3f});
  for (const Ref<SceneObject>& mark : _goalGiverExclamationMarks) mark->GetTransform().SetLocalScale({});
}

// ---- the bubble ----

Widget& TutorialViewPresenter::GetBubble(const Configuration& configuration) const {
  return HasPicture(configuration) ? *_textImageContainer : *_textContainer;
}

Label& TutorialViewPresenter::GetLabel(const Configuration& configuration) const {
  return HasPicture(configuration) ? *_imagesPopupText : *_textLabel;
}

void TutorialViewPresenter::SetText(const std::string& text) {
  _textLabel->SetText(text);
  _imagesPopupText->SetText(text);
}

void TutorialViewPresenter::UpdateTextConfiguration(const Configuration& configuration) {
  _chestObj->SetIsActive(configuration.IsChestTutorial);
  _cannonObj->SetIsActive(configuration.IsUpgradeTutorial);

  // What is mirrored twice reads normally.
  Label& label = GetLabel(configuration);
  const Vector3 mirror{GetSign(configuration), 1, 1};
  for (const Component* part : std::initializer_list<const Component*>{
           &GetBubble(configuration), &label, _titleLabel.Get(), _textBoxInput.Get()})
    part->GetTransform().SetLocalScale(mirror);
  for (ButtonViewPresenter* button : {_confirmButton.Get(), _claimButton.Get()}) {
    button->SetOriginalGameObjectScale(mirror);
    button->GetTransform().SetLocalScale(mirror);
  }

  const bool hasTitle = !configuration.Title.empty();
  _titleLabel->GetObject()->SetIsActive(hasTitle);
  SetTitle(configuration.Title);
  _backgroundContainer->SetAnchor(Side::Top, hasTitle ? _titleLabel->GetObject() : _textLabel->GetObject(), 1,
                                  hasTitle ? static_cast<float>(_baseTopOffset + 100) : 1);
  SetText(configuration.ShowTextEdit ? "\n" + configuration.Text + "\n" : configuration.Text);
  label.SetFontSize(configuration.ShowGoalGivers ? _baseFontSize * 9 / 10 : _baseFontSize);

  const bool hasIcon = !configuration.IconTexturePath.empty();
  _bubbleIcon->GetObject()->SetIsActive(hasIcon);
  if (hasIcon)
    _bubbleIcon->SetTexture(
        Engine::Assets::Get().Load<Engine::Texture>("Tutorial/" + configuration.IconTexturePath));
  SetBackground(configuration.IsBackgroundVisible);
}

Vector2 TutorialViewPresenter::FitBubble(const Configuration& configuration) {
  const bool holdsMore =
      HasPicture(configuration) || configuration.ShowTextEdit || !configuration.Title.empty();
  const bool isShrunk = _textLabel->GetShownFontSize() < static_cast<float>(_textLabel->GetFontSize());
  if (!_fitsText || holdsMore || isShrunk) return {};
  const Vector2 text = _textLabel->GetTextSize();
  const int width = _textLabel->GetWidth(), height = _textLabel->GetHeight();
  _textLabel->SetSize(static_cast<int>(std::ceil(text.X)),
                      static_cast<int>(std::ceil(text.Y)) + kTextMargins);
  return Vector2(static_cast<float>(width - _textLabel->GetWidth()),
                 static_cast<float>(height - _textLabel->GetHeight())) /
         2;
}

void TutorialViewPresenter::MoveBubbleIn(const Configuration& configuration) {
  Widget& bubble = GetBubble(configuration);
  Engine::Transform& place = bubble.GetTransform();
  Tween::StopAll(*bubble.GetObject());
  _textLabel->SetSize(_baseTextWidth, _baseTextHeight);
  UpdateTextConfiguration(configuration);

  // Counted away from the character.
  float x = _baseTextContainerPosition.X;
  if (configuration.ForcedWidthLabel > 0) {
    GetLabel(configuration).SetWidth(configuration.ForcedWidthLabel);
    x -= static_cast<float>(configuration.ForcedWidthLabel) / 2;
  }
  const Vector2 nearer = FitBubble(configuration);
  place.SetLocalPosition({(x - nearer.X) * GetSign(configuration) + configuration.TutorialViewOffsetX,
                          kTextBubbleYOffset + (configuration.ShowGoalGivers ? 100.f : 0.f) - nearer.Y,
                          _baseTextContainerPosition.Z});

  const Engine::TweenTiming timing{.Seconds = kBubbleSeconds, .Ease = Ease::OutBack};
  Tween::Scale(*bubble.GetObject(), Engine::Between(place.GetLocalScale() * 0.1f, place.GetLocalScale()),
               timing);
  Tween::RotateLocal(*bubble.GetObject(), Engine::Between(GetTilt(configuration), Quaternion()), timing);
  Tween::Fade(bubble, Engine::Between(0.f, 1.f), {kBubbleSeconds});

  _textBoxInput->GetObject()->SetIsActive(configuration.ShowTextEdit);
  SetIsOffered(*_confirmButton, configuration.ShowTextEdit);
  SetIsOffered(*_claimButton, configuration.ShowClaim);
}

// ---- the name ----

std::string TutorialViewPresenter::GetPlayerInputText() const {
  if (!_currentConfiguration || !_currentConfiguration->ShowTextEdit) return {};
  return std::string(Quarrow::Utils::Utf8::Trim(_textBoxInput->GetValue()));
}

void TutorialViewPresenter::OnInputChanged() {
  SetLocalY(*_textContainer, kAboveTheKeyboard);
}

void TutorialViewPresenter::OnInputSubmitted() {
  if (const std::string name = GetPlayerInputText(); !IsLongEnoughForAName(name)) {
    if (!name.empty())
      Notify(LocalizeOr(Keys::TUT_SHORT_PLAYER_NAME_ERROR_KEY, "Please, choose a longer name"));
    _textBoxInput->SetValue("");
  }
  LowerBubble();
}

void TutorialViewPresenter::LowerBubble() {
  SetLocalY(*_textContainer, _baseTextContainerPosition.Y);
}

// ---- taps ----

void TutorialViewPresenter::SetAcceptClicks(bool accepts) {
  _acceptClicks = accepts;
  _tapPlace.reset();
}

void TutorialViewPresenter::OnLateFrame() {
  if (!_touchToContinue) return;
  const bool takesTaps = _acceptClicks && _currentConfiguration && !_currentConfiguration->ShowTextEdit &&
                         !_currentConfiguration->ShowClaim;
  if (takesTaps) _elapsedTime += Engine::World::Get().GetTime().GetDelta();
  const float hint = takesTaps && _elapsedTime > kTouchToContinueDelay ? 1 : 0;
  _touchToContinue->SetAlpha(std::lerp(_touchToContinue->GetAlpha(), hint, 0.2f));

  if (!takesTaps) return;
  const Engine::Input& input = Engine::Input::Get();
  if (const Engine::Touch* landed = input.GetLanded())
    _tapPlace = IsOnQuestion(*landed) ? std::nullopt : std::optional(landed->Position);
  const Engine::Touch* lifted = input.GetLifted();
  if (!_tapPlace || _elapsedTime <= kMinimumShowTime || !lifted) return;
  const Vector2 place = *std::exchange(_tapPlace, std::nullopt);
  const bool isSwipe = (lifted->Position - place).GetLength() > Engine::Pointer::Get().GetDragThreshold();
  StopRoutines();
  // This may end the tutorial, and the view with it.
  ViewClicked();
  if (!isSwipe && !IsGone()) Run(PressWhatIsMeant(place));
}

Routine TutorialViewPresenter::PressWhatIsMeant(Vector2 place) {
  co_yield NextFrame{};
  _tutorialPointer->Press(place);
}

}  // namespace KT::BuildMap::UI::Tutorial::Presenters
