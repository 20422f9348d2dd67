#pragma once

#include "game/cards/detail/DetailPresenters.h"
#include "game/cards/detail/Planet3DPresenter.h"
#include "game/hud/Forward.h"
#include "game/map/cameras/CameraOrbit.h"
#include "game/ui/tooltips/ArrowRequest.h"
#include "game/ui/views/BackAction.h"
#include "game/ui/views/BaseViewController.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Controllers {

/// The details of one card, with its figure on a stage, and the way to its next level. It is opened through
/// the HUD. Dragons, spells and towers each have a subclass, which loads the figure.
class VuzazozuzarDragonDetailViewController : public BaseViewController {
 public:
  /// How a tower is turned at first, in degrees.
  static constexpr float kTowerYaw = 315;

  /// Of the first card's kind. The player may browse the others. `baseController` is the screen to return
  /// to, and null on the map.
  static std::shared_ptr<VuzazozuzarDragonDetailViewController> Create(SharedCards allUnits,
                                                                       BaseViewController* baseController,
                                                                       OpenedDetailViewFrom openSummonFrom);

  void ShowView() override;
  /// Harmless a second time.
  void HideView() override;
  /// Closes the screen below as well.
  void HideAll();
  void BackButton();
  /// A level-up that is played on the screen's own stage. Only dragons have one.
  virtual void EvolveUnit() {}

  const SharedCard& GetCurrentUnitElementData() const {
    return _filteredUnitList.at(_currentUnitIndexInList);
  }
  OpenedDetailViewFrom GetOpenSummonFrom() const { return _openSummonFrom; }
  bool IsBlocking3dView() const override { return true; }
  SceneObject* GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) override;
  void ShowArrow(SceneObject& pointedObject);

 protected:
  /// What is fixed for a kind of card.
  struct Kind {
    TypeCard Type;
    /// In breadcrumbs.
    const char* Name;
    const char* TemplateSuffix;
    const char* CameraName;
    const char* ParticleEvolveName;
    Vector3 WorldPosition;
    float WorldYaw = 0;
    /// Of the stage's scene within the world.
    Vector3 FeedPosition = {};
    /// Whether a finger may turn the stage.
    bool Rotates = true;
  };

  explicit VuzazozuzarDragonDetailViewController(const Kind& kind) : _kind(kind) {}

  /// The types of the dragons that the card brings. Nothing for a card that can't be shown.
  virtual std::optional<std::vector<std::string>> GetChildTypes() const = 0;
  virtual void AimCamera() = 0;
  /// In place of the present figure, once the stage is there.
  virtual void LoadUnit() = 0;

  const Model::User::UnitBaseModel& GetModel() const { return *GetCurrentUnitElementData()->UnitModel; }
  /// Fetches the model of a spell or a tower, and puts it on the stage.
  void LoadUnitModel(bool withAnimation, Callback<void()> onLoaded);

  Ref<VuzazozuzarDragonDetailViewPresenter> _viewPresenter;
  Ref<Planet3DPresenter> _stage;
  Ref<SceneObject> _world3dParent;
  Ref<Cameras::CameraOrbitSmoothFeed> _cameraOrbit;

 private:
  void InitViewData() override;
  void CleanViewData() override { _listening = nullptr; }
  void RegisterListeners();
  void ListenForResourceBar(Watched& guard);
  void LeaveBreadcrumb(const std::string& what) const;

  void TakeCamera();
  /// The chests' rewards use the same one.
  void ReleaseCamera();
  void LoadAndShowUnit();
  void Load3DScreen();
  Routine LoadWorld(std::string path);
  Routine LoadModel(std::string name, bool withAnimation, Callback<void()> onLoaded);
  /// On the registry's object, since a chest may switch the view and the stage off meanwhile.
  void StartLoading(Routine routine);
  void StopLoading();
  void ShowUnit();

  void Browse(int step);
  void UpgradeUnit();
  void OnEvolveSuccess();
  void OpenShop(KT::Common::Events::ShopOpenedEvent::OpenSource source);
  void OnCollectChest(bool showsScreen, bool destroysView);
  void ShowNewCopies();
  void RefreshCard();

  const Kind _kind;
  SharedCards _filteredUnitList;
  std::size_t _currentUnitIndexInList = 0;
  Ref<BaseViewController> _baseController;
  OpenedDetailViewFrom _openSummonFrom = OpenedDetailViewFrom::MAP;
  std::vector<std::shared_ptr<RunningRoutine>> _loading;
  bool _isWorldLoaded = false;
  float _usualCameraDepth = 0;
  int _layerPanelResources = 0;
  ArrowRequest _arrow;
  BackAction _backAction;
  std::unique_ptr<Watched> _listening;
};

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Controllers

namespace KT {
using BuildMap::UI::Vuzazozuzar::Controllers::VuzazozuzarDragonDetailViewController;
}
