/*
 * Keeps the state that the controller compares before it shows a sign, next to the links to the
 * signs themselves.
 */
#pragma once

#include "engine/animation/ClipPlayer.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::NoConnection::Presenters {

/// The two signs in a corner of the screen: the connection is lost, and it is back.
class NoConnectionPresenter final : public BaseViewPresenter {
 public:
  enum class IconViewState : int { None, NotConnected, Connected };

  IconViewState GetCurrentViewState() const { return _currentViewState; }
  // Changes only what is remembered, not what is seen; the signs have to be switched separately.
  void SetCurrentViewState(IconViewState state) { _currentViewState = state; }

  void Connected();
  void NotConnected();
  void HideConnected();
  void HideNotConnected();

 private:
  OptionalRef<BaseViewPresenter> _noConnectionIcon;
  OptionalRef<BaseViewPresenter> _connectionIcon;
  OptionalRef<Engine::ClipPlayer> _noConnectionAnimation;
  // Left out of the description below, so reflection doesn't see it and each presenter begins with
  // None.
  IconViewState _currentViewState = IconViewState::None;

  BOOST_DESCRIBE_CLASS(NoConnectionPresenter, (BaseViewPresenter), (), (),
                       (_noConnectionIcon, _connectionIcon, _noConnectionAnimation))
};

}  // namespace KT::BuildMap::UI::NoConnection::Presenters
