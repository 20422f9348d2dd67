#pragma once

#include "game/ui/popups/PopupViewPresenter.h"
#include "game/ui/root/ScreenCameras.h"

namespace Engine {
class ModelRenderer;
class ScrollView;
}  // namespace Engine

namespace KT::Common::UI::Popups::Presenters {

/// A popup with a list of rows, which its controller makes. A row is a presenter on a widget whose pivot is
/// at its top.
class PopupScrollListViewPresenter : public PopupViewPresenter {
 public:
  /// The list fades in once the popup stands.
  void Show(Callback<void()> endAnimationCallback = {}) override;
  void Hide(Callback<void()> endAnimationCallback = {}) override;

  /// It has its place after the next `RepositionItems`.
  void AddRow(BaseViewPresenter& viewPresenter);
  void AddRows(const std::vector<BaseViewPresenter*>& viewPresenters);
  void ClearAllRows();
  /// The upper one of that id, or null. One that is being removed isn't found.
  BaseViewPresenter* FindRowByPresenterId(int id) const;
  /// The row hides, and then those below slide up. False where there is no such row.
  bool RemoveRowByPresenterId(int id, Callback<void()> onFinished = {});

  void RepositionItems();
  void RepositionItemsWithAnim();

 private:
  /// Not while it leaves.
  bool IsListed(const BaseViewPresenter& row) const;
  /// Calls with each row and the height at which it belongs.
  template <class Place>
  void LayOutRows(Place place);

  Ref<Engine::ScrollView> _scrollView;
  /// The parent of the rows, at the top of the list.
  Ref<SceneObject> _items;
  /// Keeps the view of a figure fitted to the popup while that grows and shrinks.
  OptionalRef<CameraRenderingRect> _cameraRect;
  int _spaceBetweenItems = 10;
  /// In units a second.
  float _animationSpeed = 1;
  std::vector<Ref<BaseViewPresenter>> _rows;

  BOOST_DESCRIBE_CLASS(PopupScrollListViewPresenter, (PopupViewPresenter), (), (),
                       (_scrollView, _items, _cameraRect, _spaceBetweenItems, _animationSpeed))
};

/// The list of goals, with the mentor's figure beside it.
class MultiGoalViewPresenter final : public PopupScrollListViewPresenter {
 public:
  /// The path is a model's; without one there is no figure.
  void LoadMentorMesh(const std::string& mentorMeshPath);
  void Hide(Callback<void()> endAnimationCallback = {}) override;

 private:
  Ref<Engine::ModelRenderer> _mentor;

  BOOST_DESCRIBE_CLASS(MultiGoalViewPresenter, (PopupScrollListViewPresenter), (), (), (_mentor))
};

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT {
using Common::UI::Popups::Presenters::MultiGoalViewPresenter;
using Common::UI::Popups::Presenters::PopupScrollListViewPresenter;
}  // namespace KT
