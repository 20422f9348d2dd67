#pragma once

/// The home map behind a popup, with its HUD still in sight.
namespace KT::MapBehind {

/// It takes no touches, and the selected building is let go.
void Rest();
/// Its HUD is whole again. It takes touches unless another view is open.
void Wake();

}  // namespace KT::MapBehind
