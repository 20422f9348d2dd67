#include "tests/walks/runner/Field.h"

#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/World.h"
#include "engine/window/Display.h"
#include "engine/window/Offscreen.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/BattleTeamController.h"
#include "game/battle/sim/DeterministicBattleDataHelper.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/view/dragons/BattleDragonView.h"
#include "game/model/GameData.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/utils/texts/Localize.h"
#include "tests/walks/runner/English.h"

namespace Walks::Field {
namespace {

using Game::DeterministicBattle::Controller::BattleDragonController;
using Game::DeterministicBattle::Controller::BattleLaneController;
using Game::DeterministicBattle::Controller::MapController;
using KT::BattleController;

constexpr int kLevel = 1;

BattleController& GetBattle() {
  BattleController* battle = BattleController::GetInstance();
  if (!battle || !battle->IsRunningBattle()) throw Failure("No battle runs");
  return *battle;
}

KT::BattleTeamController& GetSide(const Act& act) {
  if (act[0] != "own" && act[0] != "enemy") throw Failure("A side is \"own\" or \"enemy\"");
  return act[0] == "own" ? GetBattle().GetPlayerTeam() : GetBattle().GetEnemyTeam();
}

template <class Cards>
auto FindCard(const Cards& cards, const std::string& name) {
  const auto found = std::ranges::find_if(
      cards, [&name](const auto& card) { return English::Matches(KT::Localize(card.FriendlyName), name); });
  return found == cards.end() ? nullptr : &*found;
}

void PutDragon(MapController& map, const Act& act, int id, int x, int team) {
  const int firstNew = *map.GetContext().LastInstanceID;
  map.SpawnDragonFromBehaviour(id, static_cast<int>(act.GetNumber(3)) - 1, 0, x, team, kLevel, false, 0);
  if (act.GetCount() < 5) return;
  for (BattleLaneController* lane : map.GetLanes()) {
    for (const BattleDragonController* dragon : lane->GetDragons()) {
      auto& model = *dragon->GetModel();
      if (model.GetInstanceID() >= firstNew)
        model.SetCurrentHealth(model.GetMaxHealth() * static_cast<int>(act.GetNumber(4)) / 100);
    }
  }
}

/// The pixels that figures fill on the screen, counted by making all others black.
class FigureCounter {
 public:
  using Figure = Game::DeterministicBattle::View::BattleDragonView;

  FigureCounter() {
    _camera.SetTarget(_image);
    _camera.SetMask(1u << Engine::Layers::Find("Characters"));
    _camera.SetBackground(Engine::Color::Black());
    for (Figure* figure : _figures) {
      _groupLines.push_back(figure->GetSkin().GetMaterials().front()->GetFloat(kGroupLine));
      figure->GetSkin().SetFloat(kGroupLine, 0);
    }
  }
  ~FigureCounter() {
    for (std::size_t i = 0; i < _figures.size(); i++) {
      Show(*_figures[i], true, 1);
      _figures[i]->GetSkin().SetFloat(kGroupLine, _groupLines[i]);
    }
    _camera.SetTarget(nullptr);
    _camera.SetMask(_mask);
    _camera.SetBackground(_background);
  }

  const std::vector<Figure*>& GetFigures() const { return _figures; }
  /// Those that nobody covers, or all that it would fill without the others.
  long Count(const Figure& figure, bool isAlone) const {
    for (Figure* other : _figures)
      Show(*other, !isAlone || other == &figure, other == &figure ? kDazzling : 0);
    _camera.Draw();
    const auto picture = Engine::ReadImage(_image);
    const std::vector<std::uint8_t>& pixels = picture->GetPixels();
    long count = 0;
    for (std::size_t i = 0; i < pixels.size(); i += 4)
      count += std::max({pixels[i], pixels[i + 1], pixels[i + 2]}) == 255;
    return count;
  }

 private:
  static constexpr float kDazzling = 1000;
  static constexpr char kGroupLine[] = "_GroupLine";

  static void Show(Figure& figure, bool isShown, float brightness) {
    for (auto* renderer : figure.GetDragonObject()->FindAllBelow<Engine::ModelRenderer>())
      renderer->SetIsEnabled(isShown);
    figure.GetSkin().SetFloat("_Overbright", brightness);
  }

  Engine::Offscreen _screen;
  Engine::Display _display{Engine::World::Get(), _screen.GetFramebuffer()};
  std::shared_ptr<Engine::RenderTexture> _image = Engine::Make<Engine::RenderTexture>(
      static_cast<int>(Engine::Screen::GetSize().X), static_cast<int>(Engine::Screen::GetSize().Y));
  Engine::Camera& _camera = *Engine::Camera::GetMain();
  unsigned _mask = _camera.GetMask();
  Engine::Color _background = _camera.GetBackground();
  std::vector<Figure*> _figures = Engine::FindAll<Figure>();
  std::vector<float> _groupLines;
};

}  // namespace

void Put(const Act& act) {
  namespace Helper = Game::DeterministicBattle::DeterministicBattleDataHelper;
  BattleController& battle = GetBattle();
  MapController& map = *battle.GetMap();
  auto& side = GetSide(act).GetTeamController();
  const int team = side.GetModel()->GetIdx();
  if (const auto* tower = FindCard(map.GetGameData().GetBattleTowers(), act[1])) {
    const int slot = static_cast<int>(act.GetNumber(2)) - 1;
    return side.ActivateDefense(Helper::GetControllerForDefense(tower->Type, kLevel, slot, &side), slot);
  }
  const int fromCastle = static_cast<int>((act.GetNumber(2) - 0.5) * BattleLaneController::kTileSize);
  const int x = battle.IsLeftsidePlayer() ? fromCastle : BattleLaneController::kLength - fromCastle;
  if (const auto* dragon = FindCard(map.GetGameData().GetDragons(), act[1])) {
    PutDragon(map, act, dragon->Id, x, team);
  } else if (const auto* spell = FindCard(map.GetGameData().GetSpells(), act[1])) {
    const int y = static_cast<int>((act.GetNumber(3) - 0.5) * BattleLaneController::kTileSize);
    map.DeploySpellCard(
        {.UnitModelID = spell->Id, .PosX = x, .PosY = y, .TeamIdx = team, .UnitLevel = kLevel});
  } else {
    throw Failure("No card has this name");
  }
}

void StrikeCastle(const Act& act) {
  auto& side = GetSide(act);
  side.GetTeamController().Hit({side.GetHealth() - static_cast<int>(act.GetNumber(1)), -1, {}});
}

void TellOpponent(const Act& act) {
  if (act[0] != "quiet" && act[0] != "awake") throw Failure("The opponent is \"quiet\" or \"awake\"");
  GetBattle().SetActiveAI(act[0] == "awake");
}

void CheckCrowd(const Act& act) {
  GetBattle();
  const FigureCounter counter;
  std::string counts;
  int covered = 0;
  for (const auto* figure : counter.GetFigures()) {
    const long seen = counter.Count(*figure, false), whole = counter.Count(*figure, true);
    covered += static_cast<double>(seen) < 0.75 * static_cast<double>(whole);
    counts +=
        '\n' + figure->GetDataModel().Type + ": " + std::to_string(seen) + " of " + std::to_string(whole);
  }
  if (covered > act.GetNumber(0))
    throw Failure(std::to_string(covered) +
                  " dragons are covered by more than a quarter. Pixels to be seen:" + counts);
}

}  // namespace Walks::Field
