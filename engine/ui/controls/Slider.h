#pragma once

#include "engine/ui/controls/ProgressBar.h"

namespace Engine {

/// A bar whose value a finger can set. The collider and a widget of the full length are on its own object.
class Slider : public ProgressBar {
 public:
  /// When the finger leaves it.
  BoundEvent DragFinished;

  virtual void OnPress(bool isPressed);
  void OnDrag();
  void OnBuilt(const GivenFields&) override { BringCollider(*this); }

 protected:
  /// The value that a place on the bar stands for.
  virtual float GetValueAt(float share) const { return share; }

 private:
  void Follow();

  BOOST_DESCRIBE_CLASS(Slider, (ProgressBar), (DragFinished, OnPress, OnDrag), (), ())
};

/// Shows which part of a content is in view, and moves it.
class ScrollBar : public Slider {
 public:
  /// The share of the content that is in view.
  void SetViewShare(float share);

 protected:
  std::pair<float, float> GetFilled() const override;
  float GetValueAt(float share) const override;

 private:
  float _viewShare = 1;

  BOOST_DESCRIBE_CLASS(ScrollBar, (Slider), (), (), (_viewShare))
};

}  // namespace Engine
