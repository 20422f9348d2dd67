#pragma once

#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/sim/IDeterministicBattleViewCreator.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/view/BattleViewsHelper.h"
#include "game/battle/view/dragons/BattleDragonView.h"
#include "game/creatures/stage/BattleStage.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/services/preload/CardBundles.h"
#include "game/services/preload/EBLObjectPool.h"
#include "game/ui/root/GUIController.h"
#include "tests/game/creatures/FiguresFixture.h"

namespace Game::DeterministicBattle::View {

/// A board with a camera and an interface, on which battles are shown.
class ViewsFixture : public KT::FiguresFixture, private IBattleStage {
 protected:
  ViewsFixture() {
    Engine::Screen::SetSize(1280, 720, 200);
    Engine::Copy(*Engine::Assets::Get().LoadTemplate("BuildMap/GUI/UIRoot"));
    _gui.Reset(Engine::Create("GUI")->Add<KT::GUIController>());
    SceneObject* eye = Engine::Create("Camera");
    eye->SetTag("MainCamera");
    eye->GetTransform().SetPosition({0, 50, -37.5f});
    eye->GetTransform().SetEuler({55, 0, 0});
    eye->Add<Engine::Camera>();
  }
  static IDeterministicBattleViewCreator* GetCreator() {
    return &BattleViewsHelper::GetDeterministicBattleViewCreator();
  }

  /// Fetches and pools what a battle with these cards does.
  void Preload(const std::vector<std::string>& types) {
    using namespace KT::Model::User;
    KT::Common::Services::BattleDownloadList list(GetPractice());
    for (const std::string& type : types) {
      if (const DragonModel* dragon = GetPractice().GetDragons().FindByCreatureType(type)) list.Add(*dragon);
      if (const SpellModel* spell = GetPractice().GetSpells().FindBySpellType(type)) list.Add(*spell);
      if (const BattleTowerModel* tower = GetPractice().GetBattleTowers().FindByTowerID(type))
        list.Add(*tower);
    }
    std::vector<std::string> names = list.GetNames();
    names.push_back(BattleViewsHelper::kProjectileBundlePlaceholder);
    const auto arrival = std::make_shared<Engine::RunningRoutine>(WaitForBundles(names));
    World.GetRoutines().Start(arrival);
    while (!arrival->IsDone()) RunFrames(1);
    for (const auto& entry : list.GetEntries()) {
      if (entry.UsePool) _pool.AddObjectToPool(entry);
    }
  }

  /// The objects in view whose names begin so.
  static int Count(std::string_view name) {
    int count = 0;
    Visit([&](const SceneObject& object) { count += object.GetName().starts_with(name); });
    return count;
  }
  /// Their names, without the bones of the figures.
  static std::string List() {
    std::set<std::string> names;
    Visit([&names](const SceneObject& object) {
      if (!object.GetParent() || !object.GetParent()->GetParent()) names.insert(object.GetName());
    });
    std::string list;
    for (const std::string& name : names) list += "\n  " + name;
    return list;
  }

  bool IsLeft = true;

 private:
  template <class Visitor>
  static void Visit(const Visitor& visitor) {
    const auto visit = [&](const auto& self, const SceneObject& object) -> void {
      if (!object.IsActive()) return;
      visitor(object);
      for (const SceneObject* child = object.GetFirstChild(); child; child = child->GetNextSibling())
        self(self, *child);
    };
    for (const Engine::Scene* scene : Engine::World::Get().GetScenes().GetLoaded()) {
      for (const SceneObject* object : scene->GetObjects()) visit(visit, *object);
    }
  }

  bool IsLeftsidePlayer() const override { return IsLeft; }
  bool IsReplayMatch() const override { return false; }
  bool IsRecoveringMatch() const override { return false; }
  bool IsBattleEnded() const override { return false; }
  bool IsPlaneRedActive(int /*column*/) const override { return false; }
  Quaternion GetLaneRotation(int laneId) const override {
    return Quaternion::FromEuler({0, 90, 44 - 4.5f * static_cast<float>(laneId)});
  }

  KT::Common::Services::EBLObjectPool _pool;
  KT::Provided<KT::GUIController> _gui;
  KT::Provided<IBattleStage> _stage{this};
  ViewSwitches _switches;
  KT::Provided<ViewSwitches> _providedSwitches{&_switches};
};

}  // namespace Game::DeterministicBattle::View
