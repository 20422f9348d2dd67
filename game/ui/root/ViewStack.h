#pragma once

#include <memory>
#include <vector>

#include "game/ui/views/BaseViewController.h"

namespace KT::BuildMap::Services {

/// The controllers that are shown, in the order in which they came; the last one has the focus.
class ViewStack {
 public:
  void RegisterViewController(BaseViewController& vc);
  void UnregisterViewController(BaseViewController& vc);

  /// Parts of the HUD and other persistent views don't count.
  bool IsAnyViewOpen() const;
  /// Whether a screen of this class is shown, perhaps behind others.
  template <class Controller>
  bool IsOpen() const {
    return std::ranges::any_of(_visibleViewControllers, [](const auto& controller) {
      return dynamic_cast<const Controller*>(controller.get()) != nullptr;
    });
  }
  /// The screen or popup in front, whatever bubbles lie over it; null on the bare map.
  BaseViewController* GetFrontScreen() const;
  bool IsUIBlocking3dView() const { return GetFrontScreen(); }

 protected:
  /// Without a word to the controllers.
  void ClearViews();
  /// From the top down, and no further than a view that covers the others.
  SceneObject* FindViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) const;

 private:
  std::vector<std::shared_ptr<BaseViewController>> _visibleViewControllers;
};

}  // namespace KT::BuildMap::Services
