#include "game/ui/presenters/SmallPresenters.h"

#include "framework/core/scene/GameObjectExtension.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT::BuildMap::UI::Common::Presenters {
namespace {

ENGINE_REGISTER([] {
  const std::string space = "KT.BuildMap.UI.Common.Presenters.";
  Engine::Register<BlockingViewPresenter>(space + "BlockingViewPresenter");
  Engine::Register<UpdatableLabelViewPresenter>(space + "UpdatableLabelViewPresenter");
  Engine::Register<ThreeStarsViewPresenter>(space + "ThreeStarsViewPresenter");
  Engine::Register<ChildListViewPresenter>(space + "ChildListViewPresenter");
});

}  // namespace

void BlockingViewPresenter::OnFrame() {
  if (_loadingIcon) TurnThisFrame(*_loadingIcon->GetObject(), Vector3::Forward(), -50);
}

void UpdatableLabelViewPresenter::AwakeEngineMsg() {
  Quarrow::Base::BreakIfNull(
      GetLabel(), "TimeLabel is not set in UpdatableLabelViewPresenter for GO " + GetObject()->GetName());
}

void UpdatableLabelViewPresenter::StartUpdating(float tickTime, Tick tickCallback) {
  StopUpdating();
  if (tickTime > 0) Run(KeepTicking(tickTime, std::move(tickCallback)));
}

void UpdatableLabelViewPresenter::StopUpdating() {
  _run++;
}

Routine UpdatableLabelViewPresenter::KeepTicking(float tickTime, Tick tickCallback) {
  // No handle could stop it from within its first tick.
  for (const int run = _run; run == _run;) {
    tickCallback(*this);
    co_yield Seconds{tickTime};
  }
}

void ThreeStarsViewPresenter::SetStars(int num) {
  for (const Ref<Widget>& star : _starsFilled) star->SetAlpha(num-- > 0 ? 1 : 0);
}

void ChildListViewPresenter::OnBuilt(const Engine::GivenFields&) {
  const std::vector<SceneObject*> children = GetObject()->GetChildren();
  _childElements.assign(children.begin(), children.end());
}

void ChildListViewPresenter::ShowNChilds(int value) {
  for (const Ref<SceneObject>& child : _childElements) child->SetIsActive(value-- > 0);
}

}  // namespace KT::BuildMap::UI::Common::Presenters
