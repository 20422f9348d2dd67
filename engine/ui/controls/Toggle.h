#pragma once

#include "engine/ui/controls/BoundEvent.h"
#include "engine/ui/widgets/Widget.h"

namespace Engine {

/// A switch: on or off, alone or as the one that is on among those of its group.
class Toggle : public Component {
 public:
  BoundEvent Changed;
  /// The toggle whose change is being told, or null.
  static Toggle* GetCurrent();

  bool IsOn() const { return _isOn; }
  void SetIsOn(bool isOn);
  /// Of all running toggles with the same number one at most is on; 0 is no group. A negative number
  /// joins only those that have the same parent.
  int GetGroup() const { return _group; }
  void SetGroup(int group) { _group = group; }

  void OnClick();
  void OnBuilt(const GivenFields&) override { BringCollider(*this); }
  void OnWake() override;

 private:
  void ShowMark();

  bool _isOn = false;
  int _group = 0;
  bool _canAllBeOff = false;
  /// Shown while it is on.
  OptionalRef<Widget> _mark;

  BOOST_DESCRIBE_CLASS(Toggle, (), (Changed, OnClick), (), (_isOn, _group, _canAllBeOff, _mark))
};

}  // namespace Engine
