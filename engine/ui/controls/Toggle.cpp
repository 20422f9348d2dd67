/*
 * Switches a mark on and off and keeps the rest of a group off when one toggle goes on.
 */
#include "engine/ui/controls/Toggle.h"

#include "engine/scene/World.h"
#include "engine/ui/controls/Current.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<Toggle>("Toggle"); });

}  // namespace

Toggle* Toggle::GetCurrent() {
  return Current<Toggle>::Get();
}

void Toggle::OnWake() {
  ShowMark();
}

void Toggle::OnClick() {
  // A click can't turn off the lit toggle of a group, unless all may be off.
  if (!IsRunning() || (_isOn && _group != 0 && !_canAllBeOff)) return;
  SetIsOn(!_isOn);
}

void Toggle::SetIsOn(bool isOn) {
  if (_isOn == isOn) return;
  _isOn = isOn;
  ShowMark();
  if (isOn && _group != 0) {
    for (Toggle* other : FindAll<Toggle>()) {
      const bool isNear = _group > 0 || other->GetObject()->GetParent() == GetObject()->GetParent();
      // This call raises the other's `Changed` before our own, and goes no further, since
      // switching off skips the group.
      if (other != this && other->_group == _group && isNear) other->SetIsOn(false);
    }
  }
  const Current<Toggle> current(this);
  Changed.Raise(*this);
}

void Toggle::ShowMark() {
  if (_mark) _mark->SetAlpha(_isOn ? 1 : 0);
}

}  // namespace Engine
