#include "game/tutorials/view/TutorialViewController.h"

#include "framework/attributes/MakeDic.h"
#include "game/hud/particles/ResourceParticles.h"
#include "game/player/PlayerServices.h"
#include "game/player/UserData.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/tutorials/model/TutorialSteps.h"
#include "game/tutorials/view/TutorialViewPresenter.h"
#include "game/ui/notifications/NotificationDispatcher.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Tutorial::Controllers {
namespace {

using Presenters::TutorialViewPresenter;

SceneObject* CreateUnderTheRoot(const std::string& name) {
  const auto gui = ServiceLocator::GetGUIController();
  return gui ? gui->InstantiatePrefabInsideRetainedHierarchy(
                   Views::LoadTemplate("BuildMap/GUI/Tutorial/" + name))
             : nullptr;
}

std::string InsertNames(const std::string& text, const Quarrow::Attributes::AttrDic& data) {
  if (data.Get<bool>("FormatWithPVPPlayerName"))
    return Quarrow::Utils::FormatSentence(text, ServiceLocator::GetUserData()->GetName());
  const Service<Model::User::IAllianceMembership> alliance;
  if (data.Get<bool>("FormatWithAllianceName") && alliance && !alliance->GetAllianceName().empty())
    return Quarrow::Utils::FormatSentence(text, alliance->GetAllianceName());
  return text;
}

}  // namespace

// ---- the view ----

void TutorialViewController::ShowView() {
  if (!_viewPresenter) {
    const SceneObject* view = CreateUnderTheRoot("KTTutorialView");
    if (!view) return;
    _viewPresenter = &Views::GetPresenter<TutorialViewPresenter>(*view);
    _viewPresenter->ShowWithoutTransition();
    _viewPresenter->ViewClicked.Add({this, [this] { ViewClicked(); }});
    _viewPresenter->ConfirmButtonClicked.Add({this, &TutorialViewController::OnConfirmTextInputClicked});
    _viewPresenter->ClaimButtonClicked.Add({this, &TutorialViewController::OnClaimButtonClicked});
  }
  if (!_animations && ServiceLocator::GetBattleController() &&
      !ServiceLocator::GetUserData()->IsMainTutorialCompleted())
    _animations = CreateUnderTheRoot("TutorialAnimations");
}

TutorialViewPresenter* TutorialViewController::FindOrShowView() {
  ShowView();
  return _viewPresenter.Get();
}

void TutorialViewController::HideAndDestroy() {
  if (!_viewPresenter) return;
  _viewPresenter->HideWithoutTransition();
  Engine::Destroy(_viewPresenter->GetObject());
}

// ---- texts ----

void TutorialViewController::ApplyConfiguration(const Model::Game::Tutorials::TutorialStepShowText& step) {
  TutorialViewPresenter* view = FindOrShowView();
  if (!view) return;
  const auto data = step.Data ? step.Data : Quarrow::Attributes::MakeDic();
  if (data->Get<bool>("ShowClaim")) {
    _globalKeyReward = data->Get<std::string>("GlobalKeyReward");
    _categoryKeyReward = data->Get<std::string>("CategoryKey");
  }
  view->ApplyConfiguration({.IconTexturePath = step.IconTexturePath,
                            .IsCharacterInTheLeftSide = step.IsCharacterInTheLeftSide,
                            .TutorialViewOffsetX = step.TutorialViewOffsetX,
                            .ForcedWidthLabel = step.ForcedWidthLabel,
                            .Text = InsertNames(step.GetText(), *data),
                            .Title = step.GetTitle(),
                            .IsBackgroundVisible = step.IsBackgroundVisible,
                            .ShowGoalGivers = data->Get<bool>("ShowGoalGivers"),
                            .ShowTextEdit = data->Get<bool>("ShowTextEdit"),
                            .ShowClaim = data->Get<bool>("ShowClaim"),
                            .IsUpgradeTutorial = data->Get<bool>("IsUpgradeTutorial"),
                            .IsChestTutorial = data->Get<bool>("IsChestTutorial")});
}

void TutorialViewController::UnapplyConfiguration() {
  if (_viewPresenter) _viewPresenter->UnapplyConfiguration();
}

void TutorialViewController::OnConfirmTextInputClicked() {
  const std::string name = _viewPresenter->GetPlayerInputText();
  if (name.empty()) return _viewPresenter->FocusPlayerInput();
  if (!Presenters::IsLongEnoughForAName(name)) {
    return Notify(LocalizeOr(Keys::TUT_SHORT_PLAYER_NAME_ERROR_KEY, "Please, choose a longer name"));
  }
  ServiceLocator::GetNotificationDispatcher()->MakeWay();
  ServiceLocator::GetUserData()->ChangeName(name);
  // The lesson's own save comes some pages later.
  ServiceLocator::GetUserData()->SaveState();
  ViewClicked();
}

void TutorialViewController::OnClaimButtonClicked() {
  // The click shows the next text, with a reward of its own, or destroys the view.
  const SceneObject& button = *_viewPresenter->GetClaimButtonViewPresenter().GetObject();
  const Vector3 origin = button.GetTransform().GetPosition();
  const int layer = button.GetLayer();
  const std::string reward = _globalKeyReward;
  const std::string category = _categoryKeyReward;

  ViewClicked();
  ServiceLocator::GetUserData()->ClaimRewards(reward, category, false);
  ResourceParticles::CollectParticlesFromUI(Model::Game::Resource::Type::GEMS, origin, 5, layer);
}

// ---- pointing and blocking ----

void TutorialViewController::ShowArrow(SceneObject& target, const Vector3& offset, bool stablePositionNeeded,
                                       float rotation) {
  if (auto* view = FindOrShowView())
    view->GetPointer().ShowArrow(target, offset, stablePositionNeeded, rotation);
}

void TutorialViewController::RefreshArrowTarget(SceneObject& target) {
  if (_viewPresenter) _viewPresenter->GetPointer().RefreshArrowTarget(target);
}

void TutorialViewController::HideArrow() {
  if (_viewPresenter) _viewPresenter->GetPointer().HideArrow();
}

void TutorialViewController::ApplyBlockPanel() {
  if (auto* view = FindOrShowView()) view->SetIsBlocking(true);
}

void TutorialViewController::CopyButton(SceneObject& element, bool dims) {
  TutorialViewPresenter* view = FindOrShowView();
  if (!view) return;
  if (dims) {
    view->Dim();
  } else {
    view->SetIsBlocking(true);
  }
  view->GetPointer().CopyButton(element);
}

void TutorialViewController::Light(SceneObject* element) {
  if (!_viewPresenter) return;
  Presenters::TutorialPointer& pointer = _viewPresenter->GetPointer();
  if (element) {
    pointer.CopyLook(*element);
  } else {
    pointer.DestroyCopy();
  }
}

void TutorialViewController::DestroyRemaining() {
  if (!_viewPresenter) return;
  _viewPresenter->GetPointer().DestroyCopy();
  _viewPresenter->SetIsBlocking(false);
}

}  // namespace KT::BuildMap::UI::Tutorial::Controllers
