#pragma once

#include "engine/ui/layout/ScreenAnchor.h"
#include "engine/ui/text/Label.h"
#include "game/ui/notifications/NotificationDispatcher.h"

namespace Quarrow {

/// A short message over the map. It fades in, pushes the older ones up, stays for some seconds, and returns
/// to the interface root's pool by itself.
class NotificationPanel : public Engine::Component {
 public:
  enum class State : int { NONE, HIDE, STAY, SHOW };

  /// With a parent, it stands there until it is over.
  void Initialize(std::string message, Engine::SceneObject* parentObject = nullptr);
  /// Over the map, so far to the right of its middle, or less where the screen ends, and so far below its
  /// usual place.
  void StandOverMap(float shift, float drop);
  /// At the foot of a screen, where it lies on no title and no tab.
  void StandOverScreen();
  /// Makes room for a newer message whose label is so high.
  void IncrementPosition(float sizeY);
  /// What newer ones have pushed it up.
  float GetRise() const { return _rise; }
  virtual void RemoveNotification();
  /// Fades out now.
  void MakeWay() { _state = State::HIDE; }

  void OnFrame() override { UpdatePanel(); }

 protected:
  virtual void UpdateTextLabelPostion();
  virtual void UpdatePanel();
  virtual void UpdateAlpha();
  /// Shrinks to its own size, and begins to fade in.
  void PopIn(float fromScale);

  State _state = State::HIDE;
  float _guiAlpha = 0;
  Engine::Ref<Engine::Label> _textLabel;

 private:
  void Finish();

  Engine::OptionalRef<Engine::Widget> _backgroundSprite;
  float _fadeInSpeed = 10;
  float _fadeOutSpeed = 5;
  float _stayTime = 5;
  /// In shares of the screen's height.
  float _initAnchorY = 0.25f;
  float _offsetBetweenLines = 0.075f;
  int _initBackgroundHeightY = 56;
  float _time = 0;
  float _rise = 0;
  Engine::Ref<Engine::SceneObject> _lastParent;

  BOOST_DESCRIBE_CLASS(NotificationPanel, (), (), (_textLabel),
                       (_backgroundSprite, _fadeInSpeed, _fadeOutSpeed, _stayTime, _initAnchorY,
                        _offsetBetweenLines, _initBackgroundHeightY))
};

}  // namespace Quarrow
