#pragma once

#include <string>
#include <string_view>

#include "game/utils/EngineNames.h"

namespace Engine {
class World;
}
namespace Quarrow::AppEvents {
class AppSource;
class IAppEvents;
}  // namespace Quarrow::AppEvents

namespace KT {

/// Remembers the place of the home map to which the app's opening link leads, until that can be shown. It
/// outlasts restarts.
class DeepLink final : public Watched {
 public:
  /// The places to which a link may lead.
  enum class GameView : int { NONE, VUZAZOZUZAR, CASTLE };

  static constexpr char EVENT_TYPE[] = "event_type";
  static constexpr char VUZAZOZUZAR_ID[] = "vuzazozuzar";
  static constexpr char TOWNHALL_ID[] = "townhall";

  static DeepLink& GetInstance();
  explicit DeepLink(Engine::World&) {}

  /// Only the first call does anything, or every restart would open the launch link again.
  void RegisterEventOpenedFromSource(Quarrow::AppEvents::IAppEvents& appEvents);
  /// An unknown text leaves the pending link as it is.
  void PrepareDeepLink(std::string_view deepLink);
  /// A link has arrived.
  Event<> ForceTouchReceivedEvent;

  bool IsThereDeepLink() const { return _deepLinkView != GameView::NONE; }
  /// Never during a tutorial; from the background only on one's own idle map, with no screen open.
  bool CanExecuteDeepLink(bool isComingFromBackground) const;
  /// The link stays pending unless it can be opened now.
  GameView GetViewDeepLink();
  /// Opens the link if it can, and drops it either way.
  void ForceExecuteDeepLink(bool isComingFromBackground);
  /// At the end of the frame, if the map is free then.
  static void OpenView(GameView view);

  void NoteBackground() { _hasBeenInBackground = true; }
  /// Forces the link once the app has been in the background; until then it waits for the map's intro.
  void OpenAfterBackground();

  /// Shows the text of a key as a notice, when the map's intro is over.
  void ShowNotificationWhenCityLoaded(std::string text);

  /// Answered by whoever runs the tutorials.
  Callback<bool()> IsTutorialRunning;

 private:
  void OnOpenedFromSource(const Quarrow::AppEvents::AppSource& source);

  GameView _deepLinkView = GameView::NONE;
  bool _isRegistered = false;
  bool _hasBeenInBackground = false;
};

}  // namespace KT
