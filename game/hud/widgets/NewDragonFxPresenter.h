#pragma once

#include "engine/ui/widgets/Widget.h"
#include "game/player/Forward.h"
#include "game/utils/EngineNames.h"

namespace KT::BuildMap::UI::HUD::Presenters {

/// A new dragon's card that flies to its place in a list, and is stamped there.
class NewDragonFxPresenter final : public Component {
 public:
  /// It is at `moveToPos` after `delay` seconds, and goes on from there to the thumbnail.
  void Show(std::shared_ptr<Model::User::UnitCardData> dragon, float delay, const Vector3& moveToPos,
            SceneObject& dragonCardThumb, Callback<void()> callback);
  void OnWake() override;

 private:
  Routine Fly(float delay, Vector3 moveToPos, Ref<SceneObject> thumb, Callback<void()> callback);

  Ref<Widget> _fxTex;
  /// Holds the card.
  Ref<SceneObject> _dragonThumb;
  float _moveTime = 0.5f;
  float _animTime = 0.2f;

  BOOST_DESCRIBE_CLASS(NewDragonFxPresenter, (), (), (), (_fxTex, _dragonThumb, _moveTime, _animTime))
};

}  // namespace KT::BuildMap::UI::HUD::Presenters
