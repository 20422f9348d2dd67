#include "game/battle/view/BattleViewsHelper.h"

#include "engine/ui/TweenPlayer.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Sprite.h"
#include "framework/core/text/Format.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/follow/UIFollowTarget.h"
#include "game/ui/root/GUIController.h"

namespace Game::DeterministicBattle::View::BattleViewsHelper {

Vector3 GetParticlePosition(const Vector3& pos, int laneId, bool forcedTileBased) {
  const auto gameData = KT::ServiceLocator::GetGameData();
  const bool snaps =
      forcedTileBased || (gameData && gameData->GetZIZCombat().ZIZGlobals.GetBool("TileBasedEffect", false));
  if (!snaps) return {pos.X, 0, pos.Z};
  const float column = std::trunc(pos.X / CellSizeX) - (pos.X <= 0 ? 1.f : 0.f);
  return {(column + 0.5f) * CellSizeX, 0, (static_cast<float>(laneId) - 1.5f) * CellSizeY};
}

SceneObject* CreateEffectCollector(SceneObject* parent, float amount, const std::string& spriteName,
                                   Callback<void()> callback) {
  const auto gui = KT::ServiceLocator::GetGUIController();
  if (!gui || DeterministicBattleViewsManager::IsViewCreationDisabled()) return nullptr;
  SceneObject* panel = gui->CreateNewPanel("fx_mana_collector", KT::GUIController::RETAINED_PARENT::NONE);
  if (!panel) return nullptr;

  panel->GetTransform().SetLocalScale(Vector3::One() / 2);
  panel->FindBelow<Engine::Label>(Engine::Search::Everything)->SetText(Quarrow::Utils::ToText(amount));
  panel->FindBelow<Engine::Sprite>(Engine::Search::Everything)->SetSprite(spriteName);
  auto* follower = Engine::Require(panel->Get<KT::UIFollowTarget>());
  follower->SetTarget(parent);
  follower->RemoveTargetAfterVisible();
  Engine::BoundEvent& risen = Engine::Require(panel->GetChild(0)->Get<Engine::TweenPlayer>())->Finished;
  risen.Add(std::move(callback));
  risen.Add({panel, [panel] { Engine::Destroy(panel); }});
  return panel;
}

}  // namespace Game::DeterministicBattle::View::BattleViewsHelper
