#include "game/ui/loading/LoadingScreenViewPresenter.h"

#include "engine/scene/World.h"
#include "engine/ui/UIRoot.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/ui/root/UICamerasController.h"

namespace KT::BuildMap::UI::LoadingScreen::Presenters {
namespace {

/// Shares of the remaining way in a second.
constexpr float kCatchUpSpeed = 8;

void ShowText(Label& label, std::string text) {
  label.GetObject()->SetIsActive(!text.empty());
  label.SetText(std::move(text));
}

ENGINE_REGISTER([] {
  Engine::Register<LoadingScreenViewPresenter>(
      "KT.BuildMap.UI.LoadingScreen.Presenters.LoadingScreenViewPresenter");
});

}  // namespace

void LoadingScreenViewPresenter::AwakeEngineMsg() {
  Engine::World::Get().GetScenes().Keep(*GetObject());
  HideHint();
  // Being transparent hides no dragons.
  _scenery->SetIsActive(false);
}

float LoadingScreenViewPresenter::PlayShowTransition() {
  SetAlpha(1);
  _scenery->SetIsActive(true);
  return 0;
}

void LoadingScreenViewPresenter::OnFrame() {
  const float share = std::min(kCatchUpSpeed * GetFrameTime(), 1.f);
  _progressBar->SetValue(std::lerp(_progressBar->GetValue(), _progress, share));
}

void LoadingScreenViewPresenter::SetTitle(std::string text) {
  ShowText(*_titleLabel, std::move(text));
}

void LoadingScreenViewPresenter::SetSubtitle(std::string text) {
  ShowText(*_subtitleLabel, std::move(text));
}

void LoadingScreenViewPresenter::SetDescription(std::string text) {
  ShowText(*_descriptionLabel, std::move(text));
}

void LoadingScreenViewPresenter::SetDescriptionMentor(std::string text) {
  ShowText(*_descriptionMentorLabel, std::move(text));
}

LoadingScreenViewPresenter& LoadingScreenViewPresenter::HideHint() {
  for (const Ref<Label>& label : {_titleLabel, _subtitleLabel, _descriptionLabel, _descriptionMentorLabel})
    ShowText(*label, {});
  _tipImageSmall->SetTexture(nullptr);
  _tipImageLarge->SetTexture(nullptr);
  return *this;
}

void LoadingScreenViewPresenter::Carry(SceneObject& popup) {
  if (popup.GetParent() == GetObject()) return;
  _popups.push_back({&popup, popup.GetParent(), popup.GetLayer()});
  popup.SetParent(GetObject(), false);
  popup.SetLayerBelow(GetObject()->GetLayer());
}

void LoadingScreenViewPresenter::GiveBackPopups() {
  for (const Popup& popup : std::exchange(_popups, {})) {
    // The scene may have changed meanwhile, and its interface with it.
    const Engine::UIRoot* root = UICamerasController::GetRoot();
    SceneObject* parent = popup.Parent ? popup.Parent.Get() : root ? root->GetObject() : nullptr;
    if (!popup.Object || !parent) continue;
    popup.Object->SetParent(parent, false);
    popup.Object->SetLayerBelow(popup.Layer);
  }
}

}  // namespace KT::BuildMap::UI::LoadingScreen::Presenters
