#include "game/social/screen/AllianceViewContentPresenter.h"

#include "game/services/ServiceLocator.h"
#include "game/social/screen/AllianceContentController.h"
#include "game/social/service/SocialService.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<AllianceViewContentPresenter>(
      "KT.BuildMap.UI.Alliance.Presenters.AllianceViewContentPresenter");
});

}  // namespace

void AllianceViewContentPresenter::Show(AllianceContentController& controller, Callback<void()> callback) {
  _allianceContentController = &controller;
  Init(ServiceLocator::GetSocialService()->GetAllianceData());
  Show(std::move(callback));
}

void AllianceViewContentPresenter::Hide(Callback<void()> endAnimationCallback) {
  Leave();
  BaseViewPresenter::Hide(std::move(endAnimationCallback));
}

}  // namespace KT::BuildMap::UI::Alliance::Presenters
