#include "game/hud/widgets/NewDragonFxPresenter.h"

#include "framework/core/math/RandomUtils.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/cards/UnitCardViewPresenter.h"

namespace KT::BuildMap::UI::HUD::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<NewDragonFxPresenter>("KT.BuildMap.UI.HUD.Presenters.NewDragonFxPresenter");
});

}  // namespace

void NewDragonFxPresenter::OnWake() {
  _fxTex->GetTransform().SetLocalEuler({0, 0, Quarrow::Utils::RandomUtils::Range(0.f, 360.f)});
  _fxTex->GetTransform().SetLocalScale({});
}

void NewDragonFxPresenter::Show(std::shared_ptr<Model::User::UnitCardData> dragon, float delay,
                                const Vector3& moveToPos, SceneObject& dragonCardThumb,
                                Callback<void()> callback) {
  UnitCardViewPresenter::Create(*_dragonThumb, std::move(dragon), ShowType::Normal).SetIgnoreInput(true);
  Run(Fly(delay, moveToPos, &dragonCardThumb, std::move(callback)));
}

Routine NewDragonFxPresenter::Fly(float delay, Vector3 moveToPos, Ref<SceneObject> thumb,
                                  Callback<void()> callback) {
  auto link = Tween::Move(*GetObject(), moveToPos, {_moveTime, delay - _moveTime, Engine::Ease::InOutCubic});
  co_yield link;
  RaiseSound("NewDragonStamp");
  if (thumb)
    Tween::Move(*GetObject(), thumb->GetTransform().GetPosition(), {_moveTime, 0, Engine::Ease::InOutCubic});
  link = Tween::Scale(*_dragonThumb, Vector3::One(), {_moveTime});
  co_yield link;
  link = Tween::Scale(*_fxTex->GetObject(), Vector3::One(), {_animTime, 0, Engine::Ease::OutQuart});
  co_yield link;
  Tween::Tint(*_fxTex, Color::White(), {_animTime});
  callback();
}

}  // namespace KT::BuildMap::UI::HUD::Presenters
