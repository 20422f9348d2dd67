#include "game/ui/popups/PopupViewPresenter.h"

#include "engine/scene/World.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/widgets/Panel.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

const Vector3 kScaleHide{0.4f, 0.4f, 0.4f};
constexpr int kExtraHeight = 70;
/// Popups whose depths lie further apart keep their order.
constexpr int kDepthsOfOneKind = 1000;

template <class T>
void FillIfEmpty(Ref<T>& field, const SceneObject& root, std::string_view path) {
  if (const SceneObject* object = field ? nullptr : root.FindChild(path)) field = object->Get<T>();
}

ENGINE_REGISTER([] {
  Engine::Register<PopupViewPresenter>("KT.Common.UI.Popups.Presenters.PopupViewPresenter");
});

}  // namespace

void PopupViewPresenter::OnBuilt(const Engine::GivenFields& /*given*/) {
  FillIfEmpty(_widgetPopup, *GetObject(), "window");
  FillIfEmpty(_titleLabel, *GetObject(), "window/banner/title");
  FillIfEmpty(_backgroundFade, *GetObject(), "dim");
}

void PopupViewPresenter::BringToFront() {
  const int own = GetBaseViewDepth();
  int rise = 0;
  for (const PopupViewPresenter* other : Engine::FindAll<PopupViewPresenter>()) {
    if (other == this || other->GetBaseViewDepth() - own >= kDepthsOfOneKind) continue;
    for (const Panel* panel : other->GetObject()->FindAllBelow<Panel>(Engine::Search::Everything)) {
      // Some depths stay free for the lists that the other popup may still add.
      if (panel->GetDepth() - own < kDepthsOfOneKind) rise = std::max(rise, panel->GetDepth() + 10 - own);
    }
  }
  SetBaseViewDepth(own + rise);
}

void PopupViewPresenter::AwakeEngineMsg() {
  _originalHeight = _widgetPopup->GetHeight();
  if (_backgroundFade) _backgroundFade->SetAlpha(kBackgroundAlpha);
}

float PopupViewPresenter::PlayShowTransition() {
  // Whoever taps twice to open the popup doesn't mean to close it.
  if (Button* outside = _backgroundFade ? _backgroundFade->Get<Button>() : nullptr)
    outside->SetIsEnabled(false);
  SceneObject& body = *_widgetPopup->GetObject();
  Tween::Fade(*GetViewRoot(), Engine::Between(0.f, 1.f), GetShowTiming());
  if (_isScaleAnimated) {
    Tween::StopAll(body);
    Tween::Scale(body, Engine::Between(kScaleHide, Vector3::One()), GetShowTiming());
  }
  body.GetTransform().SetLocalPosition({0, _popupYPositionOffset, 0});
  return _showTransitionTimeSecs + _showTransitionDelayTime;
}

float PopupViewPresenter::PlayHideTransition() {
  if (_isScaleAnimated) {
    SceneObject& body = *_widgetPopup->GetObject();
    Tween::StopAll(body);
    Tween::Scale(body, Vector3(), GetHideTiming());
  }
  Tween::Fade(*GetViewRoot(), 0.f, GetHideTiming());
  return _hideTransitionTimeSecs + _hideTransitionDelayTime;
}

PopupViewPresenter& PopupViewPresenter::MakeItHigher() {
  _widgetPopup->SetHeight(_originalHeight + kExtraHeight);
  return *this;
}

PopupViewPresenter& PopupViewPresenter::RestoreHeight() {
  _widgetPopup->SetHeight(_originalHeight);
  return *this;
}

}  // namespace KT::Common::UI::Popups::Presenters
