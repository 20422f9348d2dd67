#pragma once

#include "game/events/ChestEvents.h"
#include "game/events/Dispatch.h"

namespace KT {

/// What the screens that show chests are told; `CollectChestEvent` has what each of them does.
enum class ChestScreens : int { StepAside, ComeBack, Destroy, Close };

inline void RaiseCollectChest(ChestScreens order) {
  Events::CollectChestEvent event;
  event.ShowScreen = order == ChestScreens::ComeBack;
  event.DestroyView = order == ChestScreens::Destroy;
  event.HideView = order == ChestScreens::Close;
  Raise(event);
}

}  // namespace KT
