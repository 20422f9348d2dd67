#pragma once

#include <memory>

#include "engine/scene/SceneObject.h"
#include "game/creatures/IShownModel.h"

namespace Engine {
class Animator;
}
namespace KT::Model::User::Dragons {
class EggInstance;
}

namespace KT {

/// A dragon's egg: a plain one at first, and its own once that has been downloaded.
class Egg3DView final : public Component, public IShownModel {
 public:
  using Egg = std::shared_ptr<Model::User::Dragons::EggInstance>;
  /// Named as the states of the models' animators.
  enum class EggState : int { idle, spawn, ready, fade_out };
  BOOST_DESCRIBE_NESTED_ENUM(EggState, idle, spawn, ready, fade_out)

  /// On a new object at the top of the scene. The callback runs when the egg's own model has arrived.
  static Egg3DView* CreateFromEggInstance(Egg eggInstance, bool showFx, EggState state = EggState::spawn,
                                          Callback<void()> assetCallback = {});
  void Init(Egg eggInstance, std::string name, bool showFx, EggState state);
  void LoadEggAsset();

  EggState GetState() const { return _state; }
  /// `fade_out` ends with the object destroyed.
  void SetState(EggState state);
  void Show(bool show) { _eggGameObject->SetIsActive(show); }
  /// Puts it into the nest.
  void RepositionEggInHatcheryBuilding(SceneObject& parent, SceneObject* eggRelative,
                                       SceneObject* doorRelative);
  void SetEggPosition(bool isInNest);

  const std::string& GetName() const { return _name; }
  /// For good where the download has failed.
  bool IsLoading() const { return _isLoading; }
  SceneObject* GetEggGameObject() const { return _eggGameObject.Get(); }
  Engine::Animator* GetAnimator() const;

 private:
  Kind GetShownKind() const override { return Kind::Egg; }
  std::string GetShownName() const override { return _name; }
  SceneObject* GetShownObject() const override { return _eggGameObject.Get(); }

  Routine Download();
  void ShowModel(const SceneObject& original);

  Egg _eggInstance;
  Callback<void()> _arrived;
  std::string _name;
  EggState _state = EggState::spawn;
  bool _isLoading = false;
  Ref<SceneObject> _eggGameObject;
  Ref<SceneObject> _fxWip;
  Ref<SceneObject> _eggRelative;
  Ref<SceneObject> _doorRelative;
};

}  // namespace KT
