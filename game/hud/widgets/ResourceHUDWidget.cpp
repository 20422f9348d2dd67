#include "game/hud/widgets/ResourceHUDWidget.h"

#include "game/events/Dispatch.h"
#include "game/events/ProgressEvents.h"
#include "game/hud/bars/BarEffects.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/ui/helpers/Extensions.h"

namespace KT::BuildMap::UI::HUD {
namespace Presenters {
namespace {

constexpr float kRaisedScale = 1.2f;

ENGINE_REGISTER([] {
  Engine::Register<ResourceHUDWidgetViewPresenter>(
      "KT.BuildMap.UI.HUD.Presenters.ResourceHUDWidgetViewPresenter");
});

}  // namespace

void ResourceHUDWidgetViewPresenter::SetInitialResources(int curResource, int maxResource) {
  if (!_resourceProgressBar) return _resourceLabelValueIncreaser->Init(curResource);
  const float share = BarEffects::GetShare(curResource, maxResource);
  _resourceProgressBar->InitIncreasers(1, share, share, Color::White());
  _resourceProgressBar->SetLabelValue(curResource, false);
}

void ResourceHUDWidgetViewPresenter::SetResource(int curResource, int maxResource, bool isCollectCategory) {
  if (!_resourceProgressBar) return _resourceLabelValueIncreaser->SetValue(curResource);
  const float share = BarEffects::GetShare(curResource, maxResource);
  _resourceProgressBar->SetLabelValue(curResource, true);
  _resourceProgressBar->SetProgress(share);
  _resourceProgressBar->SetProgress2(share);
  Label* label = _resourceProgressBar->GetLabelIncreaser()->GetLabel();
  if (curResource >= maxResource && isCollectCategory) {
    Run(BarEffects::WarnFull(label, kRaisedScale));
  } else {
    label->SetColor(Color::White());
  }
}

void ResourceHUDWidgetViewPresenter::SetIsPlusButtonVisible(bool isVisible) {
  SetActiveIfThere(_plusButton, isVisible);
}

void ResourceHUDWidgetViewPresenter::CollectEffect(Callback<void()> finishedCallback) {
  if (_resourceSprite) BarEffects::Bounce(*_resourceSprite->GetObject(), std::move(finishedCallback));
}

}  // namespace Presenters

namespace Controllers {

void ResourceHUDWidgetViewController::InitViewData() {
  using Type = Model::Game::Resource::Type;
  CleanViewData();
  auto* view = CreateView<Presenters::ResourceHUDWidgetViewPresenter>(
      _resourceType == Type::GEMS ? "BuildMap/GUI/HUD/GemsHUDWidget" : "BuildMap/GUI/HUD/GoldHUDWidget");
  _viewPresenter = view;
  view->ShowWithoutTransition();
  view->GetObject()->SetParent(_container->GetObject(), false);
  view->GetTransform().SetLocalPosition({});
  view->TooltipButtonClicked.Add({this, [this] { TooltipButtonClicked(); }});
  view->ObtainMoreResourcesButtonClicked.Add({this, [this] { ObtainMoreResourcesButtonClicked(); }});

  const Model::User::City& city = _userData.GetCity();
  const int capacity = city.GetMaxCapacityForResource(_resourceType);
  view->SetInitialResources(std::max(city.GetCurrentCapacityForResource(_resourceType), 0), capacity);
  view->SetIsPlusButtonVisible(_userData.IsMainTutorialCompleted() &&
                               (_resourceType == Type::GOLD || _resourceType == Type::GEMS));
  const auto follow = [view, type = _resourceType, capacity](const Events::ResourceUpdateEvent& e) {
    if (e.ResourceType == type)
      view->SetResource(e.Amount, capacity, e.Category == Presenters::BarEffects::kCollectCategory);
  };
  Listen<Events::ResourceUpdateEvent>({view, follow});
}

void ResourceHUDWidgetViewController::CleanViewData() {
  if (_viewPresenter) Engine::Destroy(_viewPresenter->GetObject());
}

}  // namespace Controllers
}  // namespace KT::BuildMap::UI::HUD
