#pragma once

#include "engine/tween/Tween.h"
#include "engine/ui/widgets/Area.h"
#include "game/utils/EngineNames.h"

namespace KT::Model::Game::Base {
struct BaseModel;
}

namespace KT::BuildMap::UI {

/// The visible half of a screen, a row or a button: the component on the root of its template.
///
/// Every presenter begins hidden, nested ones too, and is seen only after its own `Show`. Its buttons are
/// off from the beginning of a hide to the end of the next show. It needs a panel or a widget to fade.
class BaseViewPresenter : public Component {
 public:
  enum class EViewState : int { Hidden, ShowTransition, Shown, HideTransition };

  Event<> ViewWillShow;
  Event<> ViewDidShow;
  Event<> ViewWillHide;
  Event<> ViewDidHide;

  /// The callback runs after `ViewDidShow`. It is dropped when the view is shown already, and when a hide
  /// cuts the transition short. An inactive view is shown within the call.
  virtual void Show(Callback<void()> endAnimationCallback = {});
  /// The same the other way round.
  virtual void Hide(Callback<void()> endAnimationCallback = {});
  virtual void ShowWithoutTransition();
  virtual void HideWithoutTransition();

  /// During a transition the view counts as what it is becoming.
  bool IsShown() const { return _viewState == EViewState::ShowTransition || _viewState == EViewState::Shown; }
  bool IsHidden() const { return !IsShown(); }
  EViewState GetViewState() const { return _viewState; }
  void SetViewState(EViewState state) { _viewState = state; }

  /// Whether the root draws. The state stays as it is.
  virtual void Enable();
  virtual void Disable();

  virtual void ActivateButtons() { SetButtonsActive(true); }
  virtual void DisableButtons() { SetButtonsActive(false); }
  virtual void SetButtonsActive(bool doActivateColliders);
  virtual void SetCollidersActive(bool value);

  /// For presenters that explain their parts. The model is null for a plain text.
  virtual void OpenTooltip(SceneObject* /*target*/, const std::string& /*text*/, bool /*forceShowTooltip*/,
                           const Vector3& /*spikeDisplacement*/,
                           const Model::Game::Base::BaseModel* /*model*/) {}

  /// The panel or widget that the transitions fade: that on the presenter's object, unless another is named.
  Engine::Area* GetViewRoot() const;
  void SetViewRoot(Engine::Area* root) { _viewRoot = root; }
  void SetAlpha(float value);
  /// Of the root panel; 0 where the root is a widget.
  int GetBaseViewDepth() const;
  void SetBaseViewDepth(int depth);
  void SetLayer(std::string_view layerName);
  /// A shipped texture, by its path, or one that has to be downloaded. An empty name leaves the picture as it
  /// is.
  static void LoadTextureWithName(Picture& texture, const std::string& thumbName, bool downloadThumbnail);
  /// The scale that a show grows to, for owners that resize a view after making it.
  void SetOriginalGameObjectScale(const Vector3& scale) { _restingScale = scale; }

  bool IsAnimated() const { return _isAnimated; }
  void SetIsAnimated(bool isAnimated) { _isAnimated = isAnimated; }
  bool IsScaleAnimated() const { return _isScaleAnimated; }
  void SetIsScaleAnimated(bool isAnimated) { _isScaleAnimated = isAnimated; }
  float GetShowTransitionTimeSecs() const { return _showTransitionTimeSecs; }
  float GetHideTransitionTimeSecs() const { return _hideTransitionTimeSecs; }
  void SetShowTransitionDelayTime(float seconds) { _showTransitionDelayTime = seconds; }

  /// Those that were active below it when it woke, at any depth.
  const std::vector<Ref<BaseViewPresenter>>& GetChildPresenters() const { return _childPresenters; }
  void FindChildPresenters();

  /// Of the item that it shows; set and read by the owner of a list.
  int GetId() const { return _id; }
  void SetId(int id) { _id = id; }
  const std::string& GetHumanId() const { return _humanId; }
  void SetHumanId(std::string id) { _humanId = std::move(id); }

  /// A table for `Engine::RunTween` that moves in local coordinates and in real time.
  static Engine::TweenTable CreateHashTransition(std::string mainKey, Engine::TweenValue mainValue,
                                                 Engine::Ease ease, float time, float delayTime = 0);

  // Subclasses override the `…EngineMsg` hooks in place of these.
  void OnWake() final;
  void OnStart() final { StartEngineMsg(); }
  void OnDestroy() final { OnDestroyEngineMsg(); }

 protected:
  virtual void AwakeEngineMsg() {}
  virtual void StartEngineMsg() {}
  virtual void OnDestroyEngineMsg() {}

  virtual void OnViewWillShow();
  virtual void OnViewDidShow(Callback<void()> endAnimationCallback);
  virtual void OnViewWillHide();
  virtual void OnViewDidHide(Callback<void()> endAnimationCallback);
  /// Starts the tweens, and gives the real seconds after which the transition is over.
  virtual float PlayShowTransition();
  virtual float PlayHideTransition();

  /// The template's times, in real time: views come and go while the game is paused.
  Engine::TweenTiming GetShowTiming(Engine::Ease ease = Engine::Ease::OutQuad) const;
  Engine::TweenTiming GetHideTiming(Engine::Ease ease = Engine::Ease::OutQuad) const;

  bool _isAnimated = true;
  bool _isScaleAnimated = true;
  float _showTransitionTimeSecs = 0.3f;
  float _hideTransitionTimeSecs = 0.3f;
  float _showTransitionDelayTime = 0;
  float _hideTransitionDelayTime = 0;

 private:
  Routine RunShow(Callback<void()> endAnimationCallback);
  Routine RunHide(Callback<void()> endAnimationCallback);
  void StopTransition();
  bool CanAnimate() const { return _isAnimated && GetObject()->IsActiveInHierarchy(); }

  OptionalRef<Engine::Area> _viewRoot;
  EViewState _viewState = EViewState::Hidden;
  std::vector<Ref<BaseViewPresenter>> _childPresenters;
  int _id = 0;
  std::string _humanId;
  std::shared_ptr<RunningRoutine> _transition;
  std::optional<Vector3> _restingScale;  // none before the wake

  BOOST_DESCRIBE_CLASS(BaseViewPresenter, (), (),
                       (_isAnimated, _isScaleAnimated, _showTransitionTimeSecs, _hideTransitionTimeSecs,
                        _showTransitionDelayTime, _hideTransitionDelayTime),
                       (_viewRoot))
};

}  // namespace KT::BuildMap::UI

namespace KT {
using BuildMap::UI::BaseViewPresenter;
}
