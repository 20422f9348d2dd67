#pragma once

#include <memory>

#include "game/ui/views/BaseViewPresenter.h"

namespace KT::Common::UI::Popups::Controllers {

/// The player wants an item of the inbox.
template <class T>
struct InboxItemClaimedEventArgs {
  InboxItemClaimedEventArgs(std::shared_ptr<T> item, BaseViewPresenter& buttonPresenter)
      : Item(std::move(item)), ButtonPresenter(buttonPresenter) {
    if (!Item) throw Engine::ArgumentError("item");
  }

  const std::shared_ptr<T> Item;
  /// From which the reward flies.
  BaseViewPresenter& ButtonPresenter;
  /// Set by a listener that refuses: the item stays.
  bool WasNotClaimed = false;
};

}  // namespace KT::Common::UI::Popups::Controllers
