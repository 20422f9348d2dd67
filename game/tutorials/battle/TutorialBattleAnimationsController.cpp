#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/IBattleHUD.h"
#include "game/events/BattleEvents.h"
#include "game/events/Dispatch.h"
#include "game/tutorials/battle/DeployCardCoreographer.h"

namespace KT {
namespace {

/// Shows the highlights of a training battle and the hand that plays a card, one at a time, as the lesson's
/// events ask. It misses those of the frame in which it is made.
class TutorialBattleAnimationsController final : public Component {
 public:
  void OnStart() override {
    Listen<Events::ActivateAnimDeployCards>({this, &TutorialBattleAnimationsController::ActivateDeploy});
    Listen<Events::ActivateAnimFocusBarMana>({this, [this](const auto&) { Activate(*_focusManaBarObject); }});
    Listen<Events::ActivateAnimFocusCastle>({this, [this](const auto&) { Activate(*_focusCastleObject); }});
    Listen<Events::ActivateAnimFocusDragonMana>(
        {this, [this](const auto&) { Activate(*_focusManaDragonsObject); }});
    Listen<Events::DeactivateAnim>({this, [this](const auto&) { DeactivateAll(); }});
    DeactivateAll();
  }

 private:
  static constexpr float kSlotDistance = 150;
  static constexpr char kPointing[] = "pointing";

  void DeactivateAll() {
    StopRoutines(kPointing);
    for (const auto& object :
         {_deployCardObject, _focusCastleObject, _focusManaDragonsObject, _focusManaBarObject})
      object->SetIsActive(false);
    _deployCardCoreo->StopEverything();
  }

  void Activate(SceneObject& object) {
    DeactivateAll();
    object.SetIsActive(true);
  }

  void ActivateDeploy(const Events::ActivateAnimDeployCards& event) {
    DeactivateAll();
    Run(PointAtCard(event.Index, event.Left), kPointing);
    Run(AnnounceDeploy());
  }

  /// Whoever plays faster than the lesson leaves empty slots, into which the next cards still have to fly.
  Routine PointAtCard(int slot, bool left) {
    while (!IsCardReady(slot)) co_yield NextFrame{};
    _deployCardCoreo->GetTransform().SetLocalPosition({static_cast<float>(slot - 2) * kSlotDistance, 0, 0});
    _deployCardObject->SetIsActive(true);
    _deployCardCoreo->StartAnimation(left);
  }

  static bool IsCardReady(int slot) {
    const IBattleHand* hand = BattleController::GetPlayerHand();
    return hand && hand->IsCardReady(slot);
  }

  static Routine AnnounceDeploy() {
    co_yield Seconds{0.2f};
    Raise(Events::DeployAvailable());
  }

  Ref<SceneObject> _deployCardObject;
  Ref<SceneObject> _focusCastleObject;
  Ref<SceneObject> _focusManaDragonsObject;
  Ref<SceneObject> _focusManaBarObject;
  Ref<DeployCardCoreographer> _deployCardCoreo;

  BOOST_DESCRIBE_CLASS(TutorialBattleAnimationsController, (), (), (),
                       (_deployCardObject, _focusCastleObject, _focusManaDragonsObject, _focusManaBarObject,
                        _deployCardCoreo))
};

ENGINE_REGISTER([] {
  Engine::Register<TutorialBattleAnimationsController>("KT.TutorialBattleAnimationsController");
});

}  // namespace
}  // namespace KT
