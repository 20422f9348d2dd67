#pragma once

#include <memory>
#include <vector>

#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"
#include "framework/gui/control/UIViewAnimation.h"

namespace Engine {
class Material;
}

namespace Quarrow::GUIControl {

class UILayersController;
class UIViewControllerFactory;

/// A screen of the framework: a component on the root of its template, which shows and hides it and tells of
/// each change of its state. The game's own screens are `BaseViewController`s; the two kinds never mix.
///
/// `Show` and `Hide` don't stop each other: whoever needs a clean change waits until `IsStable`, as the
/// screen stack does. A subclass that overrides a hook calls the base to keep the change of state and its
/// event.
class UIViewController : public Engine::Component {
 public:
  enum class ViewState : int {
    Initial = 0,
    Shown = 1,
    Hidden = 2,
    Appearing = 3,
    Disappearing = 4,
    Destroying = 5,
    Destroyed = 6
  };
  using RoutineHandle = std::shared_ptr<Engine::RunningRoutine>;

  /// Makes children, and destroys every controller whose hide asks for it.
  static UIViewControllerFactory& GetFactory();
  /// Serves the controllers that have no layers controller in their chain of parents.
  static inline Engine::Ref<UILayersController> DefaultLayersController;
  /// Raised by each controller as it wakes, before its `OnAwake`.
  static inline Engine::Event<UIViewController&> AwakeEvent;

  /// After each change of the state.
  Engine::Event<UIViewController&, ViewState> ViewEvent;
  Engine::Event<UIViewController&, Engine::SceneObject&> InstantiateEvent;

  // Without an animation these end inside the call. One that is asked for while the same is under way joins
  // it.
  bool Show();
  /// `destroy` counts only for a controller that has something to hide.
  bool Hide(bool destroy = false);
  // The same for a routine, which goes on when the change has ended.
  Engine::Routine ShowCoroutine();
  Engine::Routine HideCoroutine(bool destroy = false);
  // Without the animation. Here `destroy` counts in every state.
  void ShowImmediate();
  void HideImmediate(bool destroy = false);
  /// Every change begins with this. True the first time, when it calls `OnLoad`.
  bool Load();

  ViewState GetState() const { return _viewState; }
  /// False while it is appearing, disappearing or being destroyed.
  bool IsStable() const;
  /// Whether the next hide ends in destruction. Being shown takes the request back.
  bool GetDestroyOnHide() const { return _destroyOnHide; }
  void SetDestroyOnHide(bool value) { _destroyOnHide = value; }
  const std::shared_ptr<UIViewAnimation>& GetAnimation() const { return _animation; }
  void SetAnimation(std::shared_ptr<UIViewAnimation> animation);

  /// Where none is set, loading takes the nearest controller above.
  UIViewController* GetParentController() const { return _parentController.Get(); }
  void SetParentController(UIViewController* parent) { _parentController = parent; }
  /// Moves its object, which keeps its local placement.
  void SetParent(Engine::SceneObject* parent);
  /// Copies a template, and raises `InstantiateEvent`.
  Engine::SceneObject* Instantiate(const Engine::SceneObject& prototype);

  // ---- cameras for a screen on canvases, in UIViewControllerCanvas.cpp

  /// Its own, else a parent's, else the default one, else any in the scenes; or null.
  UILayersController* GetLayersController();
  void SetLayersController(UILayersController* layers);
  /// Whether a canvas in the world is scaled to fill its camera's view.
  bool IsWorldSpaceFullScreen() const { return _worldSpaceFullScreen; }
  void SetIsWorldSpaceFullScreen(bool value) { _worldSpaceFullScreen = value; }
  /// A screen that wants cameras calls this itself. Every hide takes them back.
  void AddLayers();
  void RemoveLayers();
  /// An object with models or particles that belong to the screen.
  void Add3DContainer(Engine::SceneObject& container);
  void On3dContainerDestroyed(Engine::SceneObject& container);

  // ---- such a screen as a whole: the direct children of its canvases, and the materials of its containers

  std::vector<Engine::Material*> GetMaterials3d() const;
  float GetAlpha() const;
  void SetAlpha(float alpha);
  // In the units of the canvas.
  Engine::Vector2 GetPosition() const;
  void SetPosition(const Engine::Vector2& position);
  Engine::Vector2 GetSize() const;
  void SetSize(const Engine::Vector2& size);
  /// In pixels.
  Engine::Vector2 GetScreenPosition() const;
  void SetScreenPosition(const Engine::Vector2& position);
  /// In shares of the canvas.
  Engine::Vector2 GetScreenSizeFactor() const;
  void SetScreenSizeFactor(const Engine::Vector2& factor);
  /// A width or height of 0 becomes that of the screen.
  static Engine::Vector2 FixSize(Engine::Vector2 size);

 protected:
  virtual void OnAwake() {}
  /// A controller without a parent shows itself in its first frame, unless somebody has asked it to before.
  void OnStart() override;
  /// Only for one that was loaded.
  virtual void OnDestroyed() {}
  virtual void OnLoad() {}
  virtual void OnAppearing();
  virtual Engine::Routine Appear();
  virtual void OnAppeared();
  virtual void OnDisappearing();
  virtual Engine::Routine Disappear();
  /// Stops showing and hiding, and resets the animation.
  virtual void Reset();
  virtual void Disable() { GetObject()->SetIsActive(false); }
  virtual void OnDisappeared();

  void NotifyViewEvent() { ViewEvent(*this, _viewState); }
  void StartShowCoroutine(Engine::Routine routine) { _showCoroutine = Activate(std::move(routine)); }
  void StartHideCoroutine(Engine::Routine routine) { _hideCoroutine = Activate(std::move(routine)); }
  Engine::Routine FullAppear();
  Engine::Routine FullDisappear(bool destroy);
  void CheckDestroyOnHide(bool force);

 private:
  void OnWake() final;
  void OnDestroy() final;
  void ChangeState(ViewState state);
  RoutineHandle Activate(Engine::Routine routine);
  Engine::Routine DoShowCoroutine();
  Engine::Routine DoHideCoroutine(bool destroy);

  bool _loaded = false;
  /// Its last hide is heard from inside its destruction, when its object can't move any more.
  bool _isBeingDestroyed = false;
  ViewState _viewState = ViewState::Initial;
  /// Those that were started last. They may have ended.
  RoutineHandle _showCoroutine;
  RoutineHandle _hideCoroutine;
  /// Held by a full appear or disappear, and so expired when that has ended or was cut short.
  std::weak_ptr<void> _fullAppear;
  std::weak_ptr<void> _fullDisappear;
  std::shared_ptr<UIViewAnimation> _animation;
  Engine::OptionalRef<UIViewController> _parentController;
  bool _destroyOnHide = false;

  Engine::Ref<UILayersController> _layersController;
  std::vector<Engine::Ref<Engine::SceneObject>> _containers3d;
  bool _worldSpaceFullScreen = true;

  BOOST_DESCRIBE_CLASS(UIViewController, (), (Show), (),
                       (_parentController, _destroyOnHide, _worldSpaceFullScreen))
};

}  // namespace Quarrow::GUIControl
