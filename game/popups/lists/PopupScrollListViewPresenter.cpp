#include "game/popups/lists/PopupScrollListViewPresenter.h"

#include "engine/render/Renderer.h"
#include "engine/resources/Assets.h"
#include "engine/ui/layout/ScrollView.h"
#include "engine/ui/widgets/Panel.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

constexpr float kListFadeTime = 0.1f;
constexpr float kMentorFadeTime = 0.2f;
constexpr char kSlide[] = "slide";

ENGINE_REGISTER([] {
  Engine::Register<PopupScrollListViewPresenter>(
      "KT.Common.UI.Popups.Presenters.PopupScrollListViewPresenter");
  Engine::Register<MultiGoalViewPresenter>("KT.Common.UI.Popups.Presenters.MultiGoalViewPresenter");
});

}  // namespace

void PopupScrollListViewPresenter::Show(Callback<void()> endAnimationCallback) {
  if (IsShown()) return;
  _scrollView->GetPanel().SetAlpha(0);
  PopupViewPresenter::Show({this, [this, endAnimationCallback] {
                              Tween::Fade(_scrollView->GetPanel(), 1.f,
                                          {.Seconds = kListFadeTime, .IgnoresTimeScale = true});
                              for (const auto& row : _rows) {
                                if (row) row->ShowWithoutTransition();
                              }
                              if (_cameraRect) _cameraRect->UpdateRect(_showTransitionTimeSecs);
                              endAnimationCallback();
                            }});
}

void PopupScrollListViewPresenter::Hide(Callback<void()> endAnimationCallback) {
  if (_cameraRect) _cameraRect->UpdateRect(_hideTransitionTimeSecs);
  PopupViewPresenter::Hide(std::move(endAnimationCallback));
}

void PopupScrollListViewPresenter::AddRow(BaseViewPresenter& viewPresenter) {
  viewPresenter.GetObject()->SetParent(_items.Get(), false);
  _rows.emplace_back(&viewPresenter);
}

void PopupScrollListViewPresenter::AddRows(const std::vector<BaseViewPresenter*>& viewPresenters) {
  for (BaseViewPresenter* row : viewPresenters) AddRow(*row);
}

void PopupScrollListViewPresenter::ClearAllRows() {
  for (const auto& row : std::exchange(_rows, {})) {
    if (!row) continue;
    row->HideWithoutTransition();
    if (row) Engine::Destroy(row->GetObject());
  }
}

bool PopupScrollListViewPresenter::IsListed(const BaseViewPresenter& row) const {
  return row.GetObject()->GetParent() == _items.Get();
}

BaseViewPresenter* PopupScrollListViewPresenter::FindRowByPresenterId(int id) const {
  const auto found = std::ranges::find_if(
      _rows, [this, id](const auto& row) { return row && row->GetId() == id && IsListed(*row); });
  return found == _rows.end() ? nullptr : found->Get();
}

bool PopupScrollListViewPresenter::RemoveRowByPresenterId(int id, Callback<void()> onFinished) {
  const Ref<BaseViewPresenter> row = FindRowByPresenterId(id);
  if (!row) return false;
  // By the object, since ids may change while it hides.
  const Callback<void()> finish{this, [this, row, onFinished] {
                                  Engine::Destroy(row->GetObject());
                                  RepositionItemsWithAnim();
                                  onFinished();
                                }};
  row->GetObject()->SetParent(GetWidgetPopup()->GetObject());
  row->IsShown() ? row->Hide(finish) : finish();
  return true;
}

template <class Place>
void PopupScrollListViewPresenter::LayOutRows(Place place) {
  std::erase(_rows, nullptr);
  int y = 0;
  for (const auto& row : _rows) {
    y -= _spaceBetweenItems;
    Tween::StopAll(*row->GetObject(), kSlide);
    if (IsListed(*row)) place(*row->GetObject(), static_cast<float>(y));
    y -= Engine::Require(row->Get<Widget>())->GetHeight();
  }
}

void PopupScrollListViewPresenter::RepositionItems() {
  LayOutRows([](SceneObject& row, float y) { row.GetTransform().SetLocalPosition({0, y, 0}); });
  _scrollView->ResetPosition();
}

void PopupScrollListViewPresenter::RepositionItemsWithAnim() {
  LayOutRows([this](SceneObject& row, float y) {
    const float rise = std::max(0.f, y - row.GetTransform().GetLocalPosition().Y);
    Tween::MoveLocal(row, Vector3{0, y, 0},
                     {.Seconds = rise / _animationSpeed, .Ease = Engine::Ease::Linear, .Name = kSlide});
  });
}

void MultiGoalViewPresenter::LoadMentorMesh(const std::string& mentorMeshPath) {
  _mentor->GetObject()->SetIsActive(!mentorMeshPath.empty());
  if (mentorMeshPath.empty()) return;
  _mentor->SetModel(Engine::Assets::Get().Load<Engine::Model>(mentorMeshPath));
  Tween::StopAll(*_mentor);
  _mentor->SetAlpha(1);
}

void MultiGoalViewPresenter::Hide(Callback<void()> endAnimationCallback) {
  Tween::Fade(*_mentor, 0.f, {.Seconds = kMentorFadeTime, .IgnoresTimeScale = true});
  PopupScrollListViewPresenter::Hide(std::move(endAnimationCallback));
}

}  // namespace KT::Common::UI::Popups::Presenters
