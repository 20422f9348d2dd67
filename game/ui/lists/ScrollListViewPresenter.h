#pragma once

#include "engine/ui/layout/ScrollView.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::Common::Presenters {

/// A scrolling list of other presenters, each with a widget. Some are in the list, below its child
/// "Container"; others are parked, switched off below "DisabledContainer". No template uses it.
class ScrollListViewPresenter : public BaseViewPresenter {
 public:
  using Children = std::vector<Ref<BaseViewPresenter>>;

  Event<BaseViewPresenter&> ViewPresenterAdded;
  Event<BaseViewPresenter&> ViewPresenterRemoved;
  Event<BaseViewPresenter&> ViewPresenterDisabled;
  Event<BaseViewPresenter&> ViewPresenterEnabled;

  // Each says whether it has changed anything.
  bool AddChild(BaseViewPresenter& presenter);
  bool AddChildDisabled(BaseViewPresenter& presenter);
  /// Leaves it at the top of the scene, for its owner to destroy.
  bool RemoveChild(BaseViewPresenter& presenter);
  bool DisableChild(BaseViewPresenter& presenter);
  /// It comes last.
  bool EnableChild(BaseViewPresenter& presenter);

  void AddChilds(const Children& listOfChilds);
  void DisableAll();
  void EnableAll();
  void Clear();
  const Children& GetEnabledChildren() const { return _childViews; }
  const Children& GetDisabledChildren() const { return _disabledChildViews; }

  /// One after the other, to the right or upwards; a grid on the container has the last word.
  void Relayout();
  void CenterPresenter(const BaseViewPresenter& presenter);
  /// The list fills the widget from now on.
  void AddToContainer(const Widget& container);

  /// The children appear when the list has.
  void Show(Callback<void()> endAnimationCallback = {}) override;
  void Hide(Callback<void()> endAnimationCallback = {}) override;
  /// The children appear one by one, except one that does so at once.
  void ShowChildrensWithDelay(float delay, const BaseViewPresenter* avoidTransitionPresenter = nullptr);

 protected:
  void AwakeEngineMsg() override;
  virtual void ShowParent(Callback<void()> endCallback) { BaseViewPresenter::Show(std::move(endCallback)); }

 private:
  OptionalRef<Engine::ScrollView> _scrollView;
  OptionalRef<SceneObject> _container;
  OptionalRef<SceneObject> _disabledContainer;
  float _verticalOffsetBetweenItems = 50;
  float _horizontalOffsetBetweenItems = 50;
  Children _childViews;
  Children _disabledChildViews;

  BOOST_DESCRIBE_CLASS(ScrollListViewPresenter, (BaseViewPresenter), (), (),
                       (_scrollView, _container, _disabledContainer, _verticalOffsetBetweenItems,
                        _horizontalOffsetBetweenItems))
};

}  // namespace KT::BuildMap::UI::Common::Presenters
