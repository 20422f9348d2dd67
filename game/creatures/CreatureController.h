#pragma once

#include "engine/scene/SceneObject.h"
#include "game/assets/DownloadableGameEntity.h"
#include "game/creatures/IShownModel.h"
#include "game/creatures/Skin.h"
#include "game/model/cards/DragonTypes.h"

namespace Engine {
class Animator;
}
namespace KT::Model::Game::Dragons {
struct DragonModel;
}
namespace KT::Model::User::Dragons {
class DragonInstance;
}
namespace KT::BuildMap::TileMap {
class BuildingController;
}

namespace KT::Battle::Creatures {

class CreatureShadow;

/// Which of a dragon's state machines moves it. `RadaZEzora` is that of the battle.
enum class CreatureAnimatorType : int { None, Map, RadaZEzora, UI };
BOOST_DESCRIBE_ENUM(CreatureAnimatorType, None, Map, RadaZEzora, UI)

using ResourceManagement::EDownloadState;
enum class AnimatorCullingMode : int { AlwaysAnimate, CullCompletely };

/// The figure of one dragon: on the map, on a card's screen, or as the ghost of a card that is being played.
///
/// The model arrives later, in the next frame at the earliest, and a placeholder stands there meanwhile. What
/// is asked of the dragon until then is remembered, unless a method says otherwise. Where its bundles can't
/// be had, it stays loading for good.
class CreatureController final : public Component,
                                 public IShownModel,
                                 public ResourceManagement::IDownloadableGameEntity {
 public:
  using DragonInstance = Model::User::Dragons::DragonInstance;
  using Animation = Model::Game::Dragons::DragonTypes::Animation;
  /// Called once when the loading ends, also when it has failed.
  using LoadCallback = Callback<void(CreatureController*)>;

  // ---- making and ending ----

  /// On a new object of the layer "Characters". `sufix` selects a variant of the state machine.
  static CreatureController* LoadCreatureController(std::shared_ptr<DragonInstance> dragonInstance,
                                                    CreatureAnimatorType animatorType,
                                                    const std::string& sufix, float scaleMultiplier,
                                                    LoadCallback loadCallback = {}, bool useLodGroup = false,
                                                    bool isDebug = false);
  /// With the effect that the dragon carries when it walks in a battle, if asked for.
  static CreatureController* LoadCreatureControllerWithFXCharge(
      std::shared_ptr<DragonInstance> dragonInstance, CreatureAnimatorType animatorType,
      const std::string& sufix, float scaleMultiplier, LoadCallback loadCallback, bool showFxCharge);
  void Init(std::shared_ptr<DragonInstance> dragonInstance, CreatureAnimatorType animatorType,
            const std::string& sufix, float scaleMultiplier, LoadCallback loadCallback, bool useLodGroup,
            bool isDebug);
  /// Another instance of the same dragon; null is ignored.
  void Init(std::shared_ptr<DragonInstance> dragon);
  void SetChargeFX();
  void ClearAssetLoadCallback() { _assetLoadCallback = {}; }
  /// Gives the model back to the pool and destroys the object.
  void ForceDestroyCreature();

  // ---- an attack, for whoever plays one with this figure ----

  Event<> DoDamage;
  Event<> FireProjectile;

  // ---- what it shows ----

  const std::shared_ptr<DragonInstance>& GetDragon() const { return _dragon; }
  /// The placeholder, and then the model.
  SceneObject* GetDragonGameObject() const { return _dragonGameObject.Get(); }
  Engine::Animator* GetMyAnimator() const { return _animator.Get(); }
  Engine::Renderer* GetSkinMesh() const { return _skin.GetFirst(); }
  /// The plain model for a distance; null where there is none.
  Engine::Renderer* GetLODRenderer() const { return _lodRenderer.Get(); }
  CreatureAnimatorType GetCreatureAnimatorType() const { return _creatureAnimatorType; }
  float GetScaleMultiplier() const { return _scaleMultiplier; }

  /// Of a ghost: the card that brings it, and the `Id` of the scene's lane, from 1.
  int GetCardId() const { return _cardId; }
  void SetCardId(int cardId) { _cardId = cardId; }
  int GetLaneToDeploy() const { return _laneToDeploy; }
  void SetLaneToDeploy(int laneId) { _laneToDeploy = laneId; }
  /// The habitat in which it lives.
  const Ref<BuildMap::TileMap::BuildingController>& GetBuildingController() const {
    return _buildingController;
  }
  void SetBuildingController(Ref<BuildMap::TileMap::BuildingController> habitat) {
    _buildingController = std::move(habitat);
  }

  // ---- loading ----

  bool IsLoading() const { return GetDownloadState() != EDownloadState::Downloaded; }
  std::vector<std::string> GetBundleNames() const override;
  /// Changes over to another state machine, a little later.
  void LoadDragonAnimator(CreatureAnimatorType type);
  /// A copy of the effect in the bundle of that name. Null until the bundle is there, which this asks for.
  static SceneObject* GetFX(const std::string& name);

  // ---- moving ----

  void Play(Animation animation);
  void CrossFade(Animation animation, float time);
  bool IsPlayingAnimation(Animation animation) const;
  /// In seconds; 0 where nothing plays.
  float GetCurrentAnimationLength() const;
  float GetNextAnimationLength() const;
  /// The machine's "speed". When the model arrives, a dragon of the map has 1 and one of a screen 0.
  float GetSpeed() const;
  void SetSpeed(float speed);
  // These three are ignored while it loads.
  void SetIsWalking() { Fire("Base Layer.Walk"); }
  void SetIsFlying() { Fire("isFlying"); }
  void SetIsSwimming() { Fire("isSwimming"); }
  void SetAnimatorCullingMode(AnimatorCullingMode mode);
  /// Calls back when the machine has left its present state; at once while the dragon loads.
  void NotifyOnAnimationChanged(Callback<void()> callback);
  /// It eats, or grows a little and cheers.
  void Feed(bool isLevelUp);

  // ---- bones ----

  /// The view's own object while it loads; null for a model without that bone.
  SceneObject* GetTransHead() { return FindPart(_transHead, "Head"); }
  SceneObject* GetTransHips() { return FindPart(_transHips, "Hips"); }
  Vector3 GetHeadPosition();
  SceneObject* SearchBone(std::string_view name) const { return GetObject()->FindBelow(name); }
  void ClearCachedTransforms() { _transHead = nullptr; }

  // ---- showing and hiding ----

  void ShowRenderer(bool active);
  void EnableCreature(const Vector3& scale);
  /// Shrinks the model to nothing, also one that is still to come.
  void DisableCreature();
  /// Shows one level of detail at any distance, until `RestoreLOD`.
  void ForceLOD(int index);
  void RestoreLOD();
  void ShowShadow();
  void HideShadow();
  void ShowPVZSShadow(bool isFlyingDragon, bool isPlayer);

  // ---- looks. Without the model they do nothing and give false; only the dark one is remembered. ----

  /// Grey, for a card that the player doesn't have.
  bool SetDarkMode(bool active);
  bool SetBlueMode();
  /// Brightens the blue look: all renderers at once, or one after the other.
  void ChangeBlueShaderOverBrightToWhite(float time);
  Routine ChangeBlueShaderOverBrightToWhiteAnimated(float time);
  static Routine ChangeShaderFloatProperty(std::shared_ptr<Engine::Material> mat,
                                           Engine::MaterialProperty property, float time, float finalValue);
  /// Half transparent.
  void SetDeployMode();
  bool SetFrozenMode(bool active, bool isCocktail);
  /// A short white flash.
  void OnDamageEffect();
  /// Empty for the usual one.
  void SetAsTargetShader(const std::string& shader);

 private:
  Kind GetShownKind() const override { return Kind::Dragon; }
  std::string GetShownName() const override;
  SceneObject* GetShownObject() const override { return GetObject(); }

  /// For work that goes on while the view's object is inactive.
  static void RunApart(Routine routine);
  const Model::Game::Dragons::DragonModel& GetDragonModel() const;
  bool IsZIZCombat() const { return _creatureAnimatorType == CreatureAnimatorType::RadaZEzora; }

  void ShowPlaceholder(bool isDebug);
  Routine Load();
  Routine ChangeAnimator(CreatureAnimatorType type);
  void Adopt(SceneObject* object);
  void BuildModel(SceneObject& original);
  void BindAnimator();
  void LoadAnimator(CreatureAnimatorType type);
  void BindDetailLevels();
  void ApplyCurrentAnimatorState();
  void SetFlyingDragonHeight();
  void ReturnModel();

  void Fire(const char* trigger);
  Routine WaitForAnimationChange(Callback<void()> callback);
  void OnAnimationEvent(SceneObject* sender, const std::string& name);
  SceneObject* FindPart(Ref<SceneObject>& cached, const std::string& part);
  Routine AddHelmet();

  std::shared_ptr<DragonInstance> _dragon;
  CreatureAnimatorType _creatureAnimatorType = CreatureAnimatorType::None;
  std::string _animatorSufix;
  float _scaleMultiplier = 1;
  bool _useLodGroup = false;
  int _cardId = 0;
  int _laneToDeploy = 1;
  Ref<BuildMap::TileMap::BuildingController> _buildingController;

  LoadCallback _assetLoadCallback;
  std::string _fxCharge;

  Ref<SceneObject> _dragonGameObject;
  Ref<Engine::Animator> _animator;
  Skin _skin;
  Ref<Engine::DetailLevels> _lodGroup;
  std::vector<Engine::DetailLevels::Level> _lods;
  Ref<Engine::Renderer> _lodRenderer;
  Ref<CreatureShadow> _creatureShadow;
  Ref<SceneObject> _transHead;
  Ref<SceneObject> _transHips;
  Ref<SceneObject> _helmetObj;
  float _scaleLevelUp = 1;

  // What was asked for, and holds for a model that is still to come.
  std::optional<Animation> _lastAnimation;
  std::optional<AnimatorCullingMode> _cullingMode;
  float _speed = 0;
  bool _activeRenderer = true;
  bool _isDisabled = false;
  bool _shouldHideShadow = false;
  bool _isDark = false;
  bool _blueMode = false;
};

}  // namespace KT::Battle::Creatures

namespace KT {
using Battle::Creatures::CreatureAnimatorType;
using Battle::Creatures::CreatureController;
}  // namespace KT
