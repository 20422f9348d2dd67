#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/ui/text/Label.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// A banner of the battle that pops in, stays a moment, pops out and switches its object off.
class ZIZGenericMessage final : public Component {
 public:
  /// A show that comes during another one takes its place, and only the later callback runs.
  void Show(Callback<void()> callbackEnd = {});
  /// The texts are shown as they are.
  void Show(std::string time, std::string message, const Color& colorTime, Callback<void()> callbackEnd = {});

  Label* GetLabelTime() const { return _labelTime.Get(); }
  Label* GetLabelMessage() const { return _labelMessage.Get(); }

 private:
  Routine Play();

  OptionalRef<Label> _labelTime;
  OptionalRef<Label> _labelMessage;
  /// With the clips "AnimIn" and "AnimOut", in place of the banner's own tweens.
  OptionalRef<Engine::ClipPlayer> _baseAnimation;
  float _timeAnimIn = 0.2f;
  /// From the beginning of the show to that of the hide.
  float _timeToWait = 2;
  float _timeAnimOut = 0.2f;
  Callback<void()> _callbackEnd;

  BOOST_DESCRIBE_CLASS(ZIZGenericMessage, (), (), (),
                       (_labelTime, _labelMessage, _baseAnimation, _timeAnimIn, _timeToWait, _timeAnimOut))
};

}  // namespace KT
