#pragma once

#include "engine/core/Callback.h"
#include "game/events/GameEvent.h"

/// Screens, popups and the way between them.
namespace KT::Common::Events {

struct BackButtonClicked : GameEvent {};
struct OkButtonClicked : GameEvent {};
struct LockBackButton : GameEvent {};
struct UnlockBackButton : GameEvent {};
struct PopupOpenedEvent : GameEvent {};
struct PopupClosedEvent : GameEvent {};
struct HideBuildmapView : GameEvent {};
struct ShowBuildmapView : GameEvent {};
struct InboxClosedEvent : GameEvent {};
struct ExpiredCalendarEvent : GameEvent {};
struct NotificationsBattleWonEvent : GameEvent {};
struct OpenInfoPopupEvent : GameEvent {};
struct OpenRebuildPopupEvent : GameEvent {};
struct OpenNewElementViewEvent : GameEvent {};
struct OpenUpgradePopup : GameEvent {};
struct UpgradePressed : GameEvent {};
struct AlliancePressed : GameEvent {};
struct PressPlaceEvent : GameEvent {};

struct OpenScreenEvent : GameEvent {
  explicit OpenScreenEvent(Engine::Callback<void()> callback = {}, const void* screen = nullptr)
      : CallbackBackButton(std::move(callback)), Screen(screen) {}
  /// What the back key does while the screen is on top.
  Engine::Callback<void()> CallbackBackButton;
  /// Tells the screens apart; `CloseScreenEvent` names the same.
  const void* Screen;
};
struct CloseScreenEvent : GameEvent {
  explicit CloseScreenEvent(bool removeAll = false) : RemoveAll(removeAll) {}
  explicit CloseScreenEvent(const void* screen) : Screen(screen) {}
  bool RemoveAll = false;
  /// Need not be on top: a screen may open another before it closes.
  const void* Screen = nullptr;
};

struct HUDIconClickedEvent : GameEvent {
  explicit HUDIconClickedEvent(std::string iconName = {}) : IconName(std::move(iconName)) {}
  bool MatchesWithData(const AttrDic* data) const override { return IsMatching(data, "IconName", IconName); }
  std::string IconName;
};

// The bar that shows the player's resources moves in front of a screen and back.
struct ChangeDepthResourceBarEvent : GameEvent {
  explicit ChangeDepthResourceBarEvent(int depth = 0) : Depth(depth) {}
  int Depth;
};
struct RestoreDepthResourceBarEvent : GameEvent {
  explicit RestoreDepthResourceBarEvent(int forceDepthToRestore = 0) : Depth(forceDepthToRestore) {}
  int Depth;
};
struct ChangeLayerResourceBarEvent : GameEvent {
  explicit ChangeLayerResourceBarEvent(int layer = 0) : Layer(layer) {}
  int Layer;
};
struct RestoreLayerResourceBarEvent : GameEvent {
  explicit RestoreLayerResourceBarEvent(int forceLayerToRestore = 0) : Layer(forceLayerToRestore) {}
  int Layer;
};

/// Shows a notice on the map. Raise what `Create` returns at once: it is the same object every time.
struct NotificationEvent : GameEvent {
  static const NotificationEvent& Create(std::string message);
  std::string Message;
};

}  // namespace KT::Common::Events
