#include "tests/battles/ViewWatcher.h"

#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "game/battle/sim/TeamController.h"
#include "game/battle/units/dragons/HinderingBehaviours.h"
#include "game/battle/view/bars/BattleProgressBar.h"
#include "game/battle/view/bars/HealthbarView.h"
#include "tests/battles/RandomBattle.h"
#include "tests/game/battle/view/ViewsFixture.h"

namespace Game::DeterministicBattle::Scripted {

using namespace Controller;
using Engine::SceneObject;
using View::BattleDragonView;

namespace {

template <class Visitor>
void VisitTopObjects(const Visitor& visitor) {
  for (const Engine::Scene* scene : Engine::World::Get().GetScenes().GetLoaded()) {
    for (const SceneObject* object : scene->GetObjects()) {
      if (object->IsActive()) visitor(*object);
    }
  }
}

/// All that a user of the copy may have changed. Clips may have moved it a little by now.
std::string Describe(const SceneObject& object) {
  const Engine::Vector3& scale = object.GetTransform().GetLocalScale();
  std::string text = object.GetName() + (object.IsActive() ? " " : " hidden ");
  for (const float size : {scale.X, scale.Y, scale.Z}) text += std::to_string(std::lround(std::abs(size)));
  for (const SceneObject* child = object.GetFirstChild(); child; child = child->GetNextSibling()) {
    // What it carries comes from another pool.
    if (!child->GetName().ends_with("(Clone)")) text += '\n' + Describe(*child);
  }
  return text;
}

bool IsWalking(const Engine::Animator& animator) {
  const std::string state = (animator.IsInTransition() ? animator.GetNextState() : animator.GetState()).Name;
  return state == "Walk" || state == "Run";
}

}  // namespace

ViewWatcher::ViewWatcher(const MapController& map, int seed, Findings& findings)
    : _map(map), _seed(seed), _findings(findings) {}

void ViewWatcher::Doubt(const BattleDragonView& view, bool isWrong, std::string_view what, int seconds) {
  static constexpr int kSecond = 30;
  if (_dragons[view.GetObject()->GetId()].Doubts.HasLasted(what, isWrong, seconds * kSecond))
    _findings.Add(view.GetDataModel().Type, std::string(what), _seed, _step);
}

void ViewWatcher::Look() {
  ++_step;
  for (const BattleDragonView* view : Engine::FindAll<BattleDragonView>())
    Doubt(*view, view->IsDead(), "is dead and still seen");
  for (BattleLaneController* lane : _map.GetLanes()) {
    for (const BattleDragonController* dragon : lane->GetDragons()) {
      BattleDragonView* view = dragon->GetView().Get();
      if (!view || !view->IsLoaded()) continue;
      LookAtCopy(*view->GetDragonObject());
      if (dragon->IsAlive()) Look(*dragon, *view);
    }
  }
  VisitTopObjects([this](const SceneObject& object) {
    if (object.GetName().ends_with("(Clone)")) LookAtCopy(object);
  });
}

void ViewWatcher::Look(const BattleDragonController& dragon, BattleDragonView& view) {
  const BattleDragonModel& unit = *dragon.GetModel();
  Fix64Vector& place = _dragons[view.GetObject()->GetId()].Place;
  const Fix64 way = Fix64Vector::Distance(std::exchange(place, dragon.GetPosition()), dragon.GetPosition());
  const Fix64 ownStep = unit.GetSpeed() * kStep / 1000;
  const bool isWalking = IsWalking(*view.GetMotion().GetAnimator());
  const bool isCarried = unit.IsPropertyOverridden(BehaviourProperty::Movement);
  const SceneObject& figure = *view.GetDragonObject();
  // An armadillo is rolled up, and its shell is another effect.
  const bool isSeen = figure.IsActive();
  Doubt(view, way == 0 && isWalking && !dragon.IsStunOrFrozen(), "walks on the spot");
  Doubt(view, isSeen && way > ownStep / 2 && !isWalking && !isCarried && View::IsWalk(dragon.GetState()),
        "glides");

  // Crowds push figures aside, and throw units over half the board. Their figures are back in a moment.
  static constexpr float kTwoTiles = 8;
  const Engine::Vector3 aside = View::GetPlace(view.GetSpot()) - View::ToScene(dragon.GetPosition());
  Doubt(view, aside.GetLength() > kTwoTiles, "is seen where it isn't", 2);
  const float ahead = figure.GetTransform().GetForward().X;
  Doubt(view, (view.IsPlayer() ? ahead : -ahead) < 0.9f, "looks the wrong way");

  const Engine::Material& skin = *view.GetSkin().GetFirst()->GetSharedMaterials().at(0);
  Doubt(view, skin.GetFloat("_Overbright") > 1, "keeps glowing");
  const bool isIced = unit.FindBehaviour<SlowMovementBehaviourController>();
  Doubt(view, view.GetSkin().CountCovers() > 0 && !isIced && !isCarried, "keeps its ice");
  if (const auto* bar = view.GetHealthBarView().GetProgressBar(); bar && !bar->IsArmored()) {
    const float health = View::GetShare(unit.GetCurrentHealth(), unit.GetMaxHealth());
    Doubt(view, std::abs(bar->GetValueIncreaser()->GetValue() - health) > 0.1f, "has a wrong bar");
  }
}

void ViewWatcher::LookAtCopy(const SceneObject& copy) {
  if (std::exchange(_lastSeen[copy.GetId()], _step) == _step - 1) return;
  const std::string look = Describe(copy);
  if (_looks.try_emplace(copy.GetName(), look).first->second != look)
    _findings.Add(copy.GetName(), "comes back from its pool changed", _seed, _step);
}

void ViewWatcher::LookBack() {
  const auto& teams = _map.GetTeams();
  const int lead = teams[0]->GetObtainedBanners() - teams[1]->GetObtainedBanners();
  const bool hasPlayerWon = View::IsLocal(*teams[lead > 0 ? 0 : 1]->GetModel());
  for (const BattleDragonView* view : Engine::FindAll<BattleDragonView>()) {
    if (lead == 0 || view->IsPlayer() != hasPlayerWon)
      _findings.Add(view->GetDataModel().Type, "stays after its defeat", _seed, _step);
  }
  VisitTopObjects([this](const SceneObject& object) {
    // A castle's ice stays with the battle's time.
    if (object.GetName().starts_with("PFX_") && !object.GetName().starts_with("PFX_FreezingCastle"))
      _findings.Add(object.GetName(), "never ends", _seed, _step);
  });
  for (const auto& sound : Engine::AudioPlayer::Get()->GetSounds())
    _findings.Add("The sound " + sound->GetName(), "never ends", _seed, _step);
}

// ---- a battle ----

namespace {

class Theatre final : public View::ViewsFixture {
 public:
  Theatre(int seed, Findings& findings) : _seed(seed), _findings(findings) {
    AllowsErrors = true;
    Engine::Console::OnLine().Add({this, [this](const Engine::LogLine& line) {
                                     if (line.Kind != Engine::LogKind::Message)
                                       _findings.Add("The log says:", line.Text, _seed, _step);
                                   }});
    Engine::Create("loudspeaker")->Add<Engine::AudioPlayer>();
    IsLeft = seed % 3 != 0;
  }

  void Play() {
    RandomBattle unseen(GetPractice(), _seed);
    std::vector<std::string> types;
    for (const Side& side : unseen.GetSides()) {
      types.insert(types.end(), side.Cards.begin(), side.Cards.end());
      types.insert(types.end(), side.Towers.begin(), side.Towers.end());
    }
    Preload(types);
    RandomBattle seen(GetPractice(), _seed, GetCreator());
    ViewWatcher watcher(seen.GetMap(), _seed, _findings);
    while (!unseen.GetMap().IsBattleEnded()) {
      ++_step;
      unseen.Step();
      seen.Step();
      if (seen.GetMap().GetHashCode() != unseen.GetMap().GetHashCode())
        return _findings.Add("The battle", "goes another way when it is seen", _seed, _step);
      RunFrames(1);
      watcher.Look();
    }
    RunSeconds(8);
    watcher.LookBack();
  }

 private:
  void TestBody() override {}

  int _seed;
  int _step = 0;
  Findings& _findings;
};

}  // namespace

void WatchViews(int seed, Findings& findings) {
  Theatre(seed, findings).Play();
}

}  // namespace Game::DeterministicBattle::Scripted
