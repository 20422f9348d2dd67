#pragma once

#include "game/model/resources/Resource.h"
#include "game/player/Forward.h"
#include "game/ui/bars/ProgressBar.h"
#include "game/ui/views/BaseViewController.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::HUD {
namespace Presenters {

/// A counter with a bar or with a plain number.
class ResourceHUDWidgetViewPresenter final : public BaseViewPresenter {
 public:
  Event<> TooltipButtonClicked;
  Event<> ObtainMoreResourcesButtonClicked;

  void SetInitialResources(int curResource, int maxResource);
  void SetResource(int curResource, int maxResource, bool isCollectCategory);
  bool IsPlusButtonVisible() const { return !_plusButton || _plusButton->IsActive(); }
  void SetIsPlusButtonVisible(bool isVisible);
  Vector3 GetIconPosition() const { return _resourceSprite->GetTransform().GetPosition(); }
  /// Without an icon nothing happens, and nobody is called.
  void CollectEffect(Callback<void()> finishedCallback = {});

 private:
  void OnTooltipButtonClicked() { TooltipButtonClicked(); }
  void OnObtainMoreResourcesButtonClicked() { ObtainMoreResourcesButtonClicked(); }

  OptionalRef<Sprite> _resourceSprite;
  OptionalRef<UILabelValueIncreaser> _resourceLabelValueIncreaser;
  OptionalRef<ProgressBar> _resourceProgressBar;
  OptionalRef<SceneObject> _plusButton;

  BOOST_DESCRIBE_CLASS(ResourceHUDWidgetViewPresenter, (BaseViewPresenter), (), (),
                       (_resourceSprite, _resourceLabelValueIncreaser, _resourceProgressBar, _plusButton,
                        OnTooltipButtonClicked, OnObtainMoreResourcesButtonClicked))
};

}  // namespace Presenters

namespace Controllers {

/// The player's gold or gems, for a screen that shows them in a place of its own.
class ResourceHUDWidgetViewController final : public BaseViewController {
 public:
  Event<> TooltipButtonClicked;
  Event<> ObtainMoreResourcesButtonClicked;

  ResourceHUDWidgetViewController(const Model::User::UserData& userData, Model::Game::Resource::Type resource,
                                  Widget& container)
      : _userData(userData), _resourceType(resource), _container(&container) {}

  /// Null while it is hidden.
  Presenters::ResourceHUDWidgetViewPresenter* GetViewPresenter() const { return _viewPresenter.Get(); }

 private:
  void InitViewData() override;
  void CleanViewData() override;

  const Model::User::UserData& _userData;
  Model::Game::Resource::Type _resourceType;
  Ref<Widget> _container;
  Ref<Presenters::ResourceHUDWidgetViewPresenter> _viewPresenter;
};

}  // namespace Controllers
}  // namespace KT::BuildMap::UI::HUD
