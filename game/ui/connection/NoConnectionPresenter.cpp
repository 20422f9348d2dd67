/*
 * Switches between the two signs: showing one records the state and hides the other. The two Hide
 * methods leave the state as it is, so a caller that wants it cleared does so with
 * SetCurrentViewState. Both signs and the animation are optional, and the state changes even where
 * they are absent.
 */
#include "game/ui/connection/NoConnectionPresenter.h"

namespace KT::BuildMap::UI::NoConnection::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<NoConnectionPresenter>("KT.BuildMap.UI.NoConnection.Presenters.NoConnectionPresenter");
});

}  // namespace

void NoConnectionPresenter::Connected() {
  _currentViewState = IconViewState::Connected;
  if (_connectionIcon) _connectionIcon->ShowWithoutTransition();
  HideNotConnected();
}

void NoConnectionPresenter::NotConnected() {
  _currentViewState = IconViewState::NotConnected;
  if (_noConnectionIcon) _noConnectionIcon->ShowWithoutTransition();
  if (_noConnectionAnimation) _noConnectionAnimation->Play();
  HideConnected();
}

void NoConnectionPresenter::HideConnected() {
  if (_connectionIcon) _connectionIcon->HideWithoutTransition();
}

void NoConnectionPresenter::HideNotConnected() {
  if (_noConnectionAnimation) _noConnectionAnimation->Stop();
  if (_noConnectionIcon) _noConnectionIcon->HideWithoutTransition();
}

}  // namespace KT::BuildMap::UI::NoConnection::Presenters
