#pragma once

/// The home map behind a popup, with its HUD still in sight.
namespace KT::MapBehind {

/// It takes no touches, and the selected building is let go.
void Rest();
/// Its HUD is whole again. It takes touches unless another view is open.
void Wake();
/// When a popup closes that may stand over another screen.
void WakeUnlessCovered();

}  // namespace KT::MapBehind
