#pragma once

#include "engine/ui/controls/TextInput.h"
#include "game/tutorials/view/TutorialPointer.h"
#include "game/ui/buttons/ButtonViewPresenter.h"

namespace KT::BuildMap::UI::Tutorial::Presenters {

/// What one bubble shows.
struct TutorialViewConfiguration {
  /// Below "Tutorial/"; empty for no icon.
  std::string IconTexturePath;
  bool IsCharacterInTheLeftSide = false;
  float TutorialViewOffsetX = 0;
  int ForcedWidthLabel = 0;
  std::string Text;
  std::string Title;
  bool IsBackgroundVisible = false;
  bool ShowGoalGivers = false;
  bool ShowTextEdit = false;
  bool ShowClaim = false;
  // These two have a picture, of a cannon and of a chest.
  bool IsUpgradeTutorial = false;
  bool IsChestTutorial = false;
};

/// The layer through which tutorials talk: the mentor, who slides in from a side with her speech bubble, over
/// a background that stops touches. Taps on a text are read from the raw touches, whatever they land on
/// except a question.
class TutorialViewPresenter : public BaseViewPresenter {
 public:
  using Configuration = TutorialViewConfiguration;

  Event<> ViewClicked;
  Event<> ConfirmButtonClicked;
  Event<> ClaimButtonClicked;

  /// Without stopping touches.
  void Show(Callback<void()> endAnimationCallback = {}) override;

  /// The present bubble leaves, and this one enters.
  void ApplyConfiguration(const Configuration& configuration);
  void UnapplyConfiguration();
  /// The background fades away either way.
  void SetIsBlocking(bool isBlocking);
  /// Blocks too, and darkens what can't be pressed: all but the copy of a button.
  void Dim();

  TutorialPointer& GetPointer() const { return *_tutorialPointer; }
  /// Empty unless the name field is shown.
  std::string GetPlayerInputText() const;
  void FocusPlayerInput() { _textBoxInput->SetIsSelected(true); }
  ButtonViewPresenter& GetClaimButtonViewPresenter() const { return *_claimButton; }

  void OnLateFrame() override;

 protected:
  void AwakeEngineMsg() override;
  virtual void UpdateTextConfiguration(const Configuration& configuration);

  void SetTitle(std::string title) { _titleLabel->SetText(std::move(title)); }
  void SetText(const std::string& text);
  /// It stops touches, dark or faint.
  void SetBackground(bool isBackgroundVisible);
  /// It is dark and stops touches, or does neither.
  void UpdateBackground(bool isBackgroundVisible);
  Routine UnapplyPreviousConfiguration(std::optional<Configuration> next);
  Routine ApplyCurrentConfiguration(Configuration configuration);

  std::optional<Configuration> _currentConfiguration;
  /// For how long the text has taken taps.
  float _elapsedTime = 0;

 private:
  Routine ChangeConfiguration(Configuration configuration);
  void FadeBackground(bool isBlocking, float alpha);
  void SetAcceptClicks(bool accepts);
  /// The mentor has spoken of a button, and may only now have made way for it. Whoever has tapped that
  /// needn't tap again.
  Routine PressWhatIsMeant(Vector2 place);
  Vector3 GetCharacterPosition(const Configuration& configuration, bool isOut) const;
  void MoveCharacterIn(const Configuration& configuration, bool changesSide);
  void MoveBubbleIn(const Configuration& configuration);
  Widget& GetBubble(const Configuration& configuration) const;
  Label& GetLabel(const Configuration& configuration) const;
  /// Makes the plain bubble as large as its text. Returns how far its middle comes nearer to the character
  /// and to the ground, so that its spike stays in place.
  Vector2 FitBubble(const Configuration& configuration);
  void ShowGoalGivers();
  // The bubble makes room for a keyboard.
  void OnInputChanged();
  void OnInputSubmitted();
  void LowerBubble();

  Ref<TutorialPointer> _tutorialPointer;
  Ref<Widget> _backgroundSprite;
  Ref<Widget> _character;
  // Where the character rests.
  Ref<Widget> _bottomLeftAnchor;
  Ref<Widget> _bottomRightAnchor;

  // The plain bubble.
  Ref<Widget> _textContainer;
  Ref<Widget> _backgroundContainer;
  Ref<Label> _titleLabel;
  Ref<Label> _textLabel;
  /// Off where more than the text stands in the bubble.
  bool _fitsText = true;
  Ref<Picture> _bubbleIcon;
  Ref<Engine::TextInput> _textBoxInput;
  Ref<ButtonViewPresenter> _confirmButton;
  Ref<ButtonViewPresenter> _claimButton;

  // The bubble with a picture.
  Ref<Widget> _textImageContainer;
  Ref<Label> _imagesPopupText;
  Ref<SceneObject> _cannonObj;
  Ref<SceneObject> _chestObj;

  OptionalRef<Widget> _touchToContinue;
  OptionalRef<Widget> _goalGivers;
  std::vector<Ref<SceneObject>> _goalGiverExclamationMarks;

  // As the template has them.
  Vector3 _baseTextContainerPosition;
  float _characterXScale = 1;
  int _baseFontSize = 0;
  int _baseTextWidth = 0;
  int _baseTextHeight = 0;
  int _baseTopOffset = 0;

  bool _acceptClicks = false;
  /// Where the finger has come down that may tap the text away.
  std::optional<Vector2> _tapPlace;

  BOOST_DESCRIBE_CLASS(TutorialViewPresenter, (BaseViewPresenter), (), (),
                       (_tutorialPointer, _backgroundSprite, _character, _bottomLeftAnchor,
                        _bottomRightAnchor, _textContainer, _backgroundContainer, _titleLabel, _textLabel,
                        _fitsText, _bubbleIcon, _textBoxInput, _confirmButton, _claimButton,
                        _textImageContainer, _imagesPopupText, _cannonObj, _chestObj, _touchToContinue,
                        _goalGivers, _goalGiverExclamationMarks, OnInputChanged, OnInputSubmitted))
};

/// In characters.
inline constexpr std::size_t kShortestPlayerName = 3;
bool IsLongEnoughForAName(std::string_view text);

}  // namespace KT::BuildMap::UI::Tutorial::Presenters
