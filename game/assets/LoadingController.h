#pragma once

#include "engine/ui/widgets/Widget.h"

namespace KT {

/// The spinner that stands in for a picture on its way.
class LoadingController final : public Engine::Component {
 public:
  /// Makes the spinner as high as the picture.
  void Init(const Engine::Widget& picture);
  /// Shrinks the spinner for a picture that is smaller; it never grows.
  void SetupSize(const Engine::Widget& picture);

 private:
  Engine::Ref<Engine::Widget> _widget;

  BOOST_DESCRIBE_CLASS(LoadingController, (), (), (), (_widget))
};

}  // namespace KT
