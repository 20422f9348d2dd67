#include "game/ui/question/QuestionDialogViewController.h"

#include "engine/ui/UIRoot.h"
#include "game/ui/root/UICamerasController.h"
#include "game/ui/tooltips/TooltipRequests.h"
#include "game/ui/views/Views.h"
#include "game/utils/Paths.h"

namespace KT::BuildMap::UI::QuestionDialog::Controllers {
namespace {

using Presenters::QuestionDialogViewPresenter;

constexpr int kTopDepth = 100000;

ENGINE_REGISTER([] {
  Engine::Register<QuestionDialogViewPresenter>(
      "KT.BuildMap.UI.QuestionDialog.Presenters.QuestionDialogViewPresenter");
});

}  // namespace

QuestionDialogViewController::QuestionDialogViewController(const std::string& loadCustom)
    : _templatePath(Paths::BuildMap::Gui::Folder +
                    (loadCustom.empty() ? "KTQuestionDialogView" : loadCustom)) {}

QuestionDialogViewController& QuestionDialogViewController::Init(std::string title, std::string description) {
  InstantiateView();
  RegisterEvents();
  _presenter->SetTitle(std::move(title));
  if (!description.empty()) _presenter->SetDescription(std::move(description));
  return *this;
}

QuestionDialogViewController& QuestionDialogViewController::Init(std::string title, std::string description,
                                                                 std::string okButtonText,
                                                                 std::string cancelButtonText) {
  Init(std::move(title), std::move(description));
  _presenter->SetOkText(std::move(okButtonText));
  _presenter->SetCancelText(std::move(cancelButtonText));
  return *this;
}

void QuestionDialogViewController::InstantiateView() {
  if (_presenter) Engine::Destroy(_presenter->GetObject());
  SceneObject& root = *Engine::Require(UICamerasController::GetRoot())->GetObject();
  SceneObject& view = *Engine::AddChild(root, Views::LoadTemplate(_templatePath));
  Views::KeepAlive(view, shared_from_this());
  const auto* camera =
      UICamerasController::GetInstance()->GetCamera(UICamerasController::EUICameraType::UI_2D_FRONT);
  view.SetLayerBelow(camera->GetObject()->GetLayer());
  _presenter = &Views::GetPresenter<QuestionDialogViewPresenter>(view);
}

void QuestionDialogViewController::RegisterEvents() {
  _presenter->OkButtonClicked.Add({this, [this] { Answer(_okCallback); }});
  _presenter->CancelButtonClicked.Add({this, [this] { Answer(_cancelCallback); }});
}

QuestionDialogViewController& QuestionDialogViewController::OnOkButtonClicked(Callback<void()> okCallback) {
  _okCallback = std::move(okCallback);
  return *this;
}

QuestionDialogViewController& QuestionDialogViewController::OnCancelButtonClicked(
    Callback<void()> cancelCallback) {
  _cancelCallback = std::move(cancelCallback);
  return *this;
}

QuestionDialogViewController& QuestionDialogViewController::SetBaseViewDepth(int depth) {
  _presenter->SetBaseViewDepth(depth);
  return *this;
}

void QuestionDialogViewController::PutToTopDepth() {
  SetBaseViewDepth(kTopDepth);
  Engine::Transform& place = _presenter->GetTransform();
  place.SetPosition(place.GetPosition() - Vector3::Forward());
}

void QuestionDialogViewController::ShowView() {
  _backAction.Take({this, [this] { Answer(_cancelCallback); }});
  _presenter->Show();
}

void QuestionDialogViewController::Answer(Callback<void()> action) {
  if (!_presenter || _presenter->IsHidden()) return;
  action();
  HideView();
}

void QuestionDialogViewController::HideView() {
  if (!_presenter) return;
  _backAction.Release();
  CloseTooltip();
  SceneObject* view = _presenter->GetObject();
  _presenter->Hide({view, [view] { Engine::Destroy(view); }});
}

}  // namespace KT::BuildMap::UI::QuestionDialog::Controllers
