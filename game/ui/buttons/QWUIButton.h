#pragma once

#include "engine/ui/controls/Button.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// A button that code can press, and that tells of every click, even while it is switched off.
class QWUIButton final : public Button {
 public:
  void OnClick() override { Clicked.Raise(*this); }
  void QWOnPress() { GetObject()->Send("OnPress", true); }
  void QWOnRelease() { GetObject()->Send("OnPress", false); }
  /// Clicks once its scale tweens have had the time to go there and back.
  Routine ClickDelayed();

  BOOST_DESCRIBE_CLASS(QWUIButton, (Button), (QWOnPress, QWOnRelease), (), ())
};

}  // namespace KT
