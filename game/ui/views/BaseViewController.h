#pragma once

#include <memory>

#include "game/ui/views/UIElementType.h"
#include "game/ui/views/Views.h"
#include "game/utils/Service.h"

namespace Quarrow::Attributes {
class AttrDic;
}
namespace KT::BuildMap::Services {
class GUIController;
}

namespace KT::BuildMap::UI::Common::Controllers {

/// The deciding half of a screen: it makes the view, fills it and hears its buttons.
///
///     Make<OptionsViewController>()->ShowView();
///
/// Always made with `Make`. The stack of visible views holds it while it is shown, and the view that
/// `CreateView` makes holds it until that is destroyed, so whoever opens a screen needn't keep it.
class BaseViewController : public Watched, public std::enable_shared_from_this<BaseViewController> {
 public:
  Event<> ViewShown;
  Event<> ViewHidden;

  /// Neither guards against a second call: subclasses that need to, ask `IsShown` first.
  virtual void ShowView();
  virtual void HideView();
  virtual bool IsShown() const { return _isShown; }
  virtual void SetIsShown(bool isShown) { _isShown = isShown; }

  /// A screen that this one opened has closed, with the whole chain of screens if `hideAllViews`.
  virtual void Recover(bool /*updateElements*/, bool /*hideAllViews*/) {}
  // Told by the stack of visible views.
  virtual void OnViewGetFocus() {}
  virtual void OnViewLoseFocus() {}

  /// What a tutorial's arrow points at; null when this screen has no such element now.
  virtual SceneObject* GetViewElement(UIElementType /*type*/, const Quarrow::Attributes::AttrDic* /*data*/) {
    return nullptr;
  }
  /// Whether it covers the map, which then takes no touches and can't be pointed at.
  virtual bool IsBlocking3dView() const { return false; }
  /// Such a view, a part of the HUD say, stays in its scene and never counts as open.
  bool IsPersistentInScene() const { return _isPersistentInScene; }
  void SetIsPersistentInScene(bool isPersistent) { _isPersistentInScene = isPersistent; }

 protected:
  /// Binds the view to its data and its listeners, before it is shown.
  virtual void InitViewData() = 0;
  virtual void CleanViewData() = 0;
  virtual void ShowViewPresenters() {}
  virtual void HideViewPresenters() {}
  virtual void OnViewShown() { ViewShown(); }
  virtual void OnViewHidden() { ViewHidden(); }

  /// Copies a template under the interface root, and gives the presenter on it. Not for constructors.
  template <class Presenter>
  Presenter* CreateView(const std::string& path) {
    SceneObject& view = Views::Create(path);
    Views::KeepAlive(view, shared_from_this());
    return &Views::GetPresenter<Presenter>(view);
  }

  // Both do nothing once a restart has taken the interface away.
  void EnterViewStack();
  void LeaveViewStack();

  /// That of the present start-up.
  static constexpr Service<Services::GUIController> _guiController{};

 private:
  bool _isShown = false;
  bool _isPersistentInScene = false;
};

}  // namespace KT::BuildMap::UI::Common::Controllers

namespace KT {
using BuildMap::UI::Common::Controllers::BaseViewController;
}
