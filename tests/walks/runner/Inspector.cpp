#include "tests/walks/runner/Inspector.h"

#include "engine/core/Console.h"
#include "engine/core/Enums.h"
#include "engine/render/Renderer.h"
#include "engine/scene/World.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Sprite.h"
#include "framework/services/appevents/IAppEvents.h"
#include "game/battle/driver/BattleController.h"
#include "game/boot/GameManager.h"
#include "game/player/UserData.h"
#include "game/player/cards/BattleTowerInstance.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/cards/SpellInstance.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/City.h"
#include "game/player/shop/ShopModel.h"
#include "game/services/ServiceLocator.h"
#include "tests/walks/runner/Act.h"
#include "tests/walks/runner/Sight.h"

namespace Walks {
namespace {

using namespace Engine;
using KT::Model::Game::Resource;
using KT::Model::User::UserData;

constexpr Resource::Type kPurse[] = {Resource::Type::GOLD, Resource::Type::GEMS, Resource::Type::HAMMER};
constexpr char kChests[] = "chests";

std::map<std::string, int> CountPossessions(const UserData& player) {
  std::map<std::string, int> possessions{
      {"experience", player.GetTotalExperience()},
      {kChests, static_cast<int>(player.GetChests().GetTreasureChests().size())}};
  for (const Resource::Type type : kPurse)
    possessions[GetEnumName(type)] = player.GetCity().GetCurrentCapacityForResource(type);
  const auto countCards = [&](const auto& cards) {
    for (const KT::Model::User::UnitBaseInstance& card : cards) {
      possessions["cards"] += card.NumCards;
      possessions["levels of cards"] += card.Level;
    }
  };
  countCards(player.GetDragonDictionary());
  countCards(player.GetSpellDictionary());
  countCards(player.GetTowerDefensesDictionary());
  // Whoever leaves a battle may lose it.
  const KT::BattleController* battle = KT::BattleController::GetInstance();
  if (!battle || battle->IsBattleEnded()) possessions["trophies"] = player.GetTrophies();
  return possessions;
}

/// A placeholder may stand in while its model loads.
constexpr double kLongestLoad = 3;

}  // namespace

Inspector::Inspector() {
  Console::OnLine().Add({this, &Inspector::Hear});
}

void Inspector::Hear(const LogLine& line) {
  if (line.Kind != LogKind::Message && line.Kind != LogKind::Warning) Report("Logged: " + line.Text);
}

void Inspector::Report(const std::string& finding) {
  for (const std::string& allowed : _allowed) {
    if (finding.find(allowed) != finding.npos) return;
  }
  if (_findings.find(finding) == _findings.npos) _findings += (_findings.empty() ? "" : "\n") + finding;
}

void Inspector::CheckLog() {
  if (!_findings.empty()) throw Failure(std::exchange(_findings, {}));
}

void Inspector::CheckScreen(double now) {
  for (const Widget* widget : FindAll<Widget>()) {
    const auto* label = dynamic_cast<const Label*>(widget);
    const auto* sprite = dynamic_cast<const Sprite*>(widget);
    std::string finding;
    // Labels that read no tags hold what players have written, which may look like anything.
    if (label && label->ReadsTags() && LooksUnwritten(label->GetShownText()))
      finding = "The bare text \"" + label->GetShownText() + "\"";
    if (sprite && !sprite->GetSprite().empty() && !sprite->GetEntry())
      finding = "The unknown sprite \"" + sprite->GetSprite() + "\"";
    // NOLINTNEXTLINE(clang-analyzer-core.NonNullParamChecker): none of those found is null.
    if (!finding.empty() && Sight::IsVisible(*widget))
      Report(finding + " is shown by " + Sight::GetPath(*widget->GetObject()));
  }
  FindPlaceholders(now);
  CheckPlayer();
  CheckLog();
}

void Inspector::CheckPlayer() {
  UserData* player = KT::ServiceLocator::GetUserData();
  if (!player) return;
  for (const Resource::Type type : kPurse) {
    const int amount = player->GetCity().GetCurrentCapacityForResource(type);
    if (amount < 0) Report("The purse holds " + std::to_string(amount) + " " + GetEnumName(type));
  }
  CheckProgress(*player);
}

void Inspector::CheckProgress(UserData& player) {
  // A host's progress is another player's, though the walks give both the same id.
  for (const KT::GameManager* game : FindAll<KT::GameManager>()) {
    if (game->IsVisitingOtherPlayers()) return;
  }
  Login& login = _logins[player.GetId()];
  const auto before = std::exchange(login.Possessions, CountPossessions(player));
  const bool wasOwed = std::exchange(login.IsOwed, !player.GetShopDataModel().OpenOrders.empty());
  if (login.State.Get() == &player) return;
  login.State = &player;
  for (const auto& [what, amount] : login.Possessions) {
    const auto had = before.find(what);
    if (had == before.end() || had->second == amount) continue;
    // The chest of a battle may come with the login, and so may what was paid for before.
    if (had->second < amount && (what == kChests || wasOwed)) continue;
    Report("The player had " + std::to_string(had->second) + " " + what + ", and has " +
           std::to_string(amount) + " after a new login");
  }
  // What counts is the last moment before a restart.
  const auto app = KT::ServiceLocator::GetAppEvents();
  if (!app) return;
  auto& restart = app->GetGameWillRestart();
  const Quarrow::AppEvents::Action check{this, &Inspector::CheckPlayer};
  restart.Remove(check);
  restart.Add(std::numeric_limits<int>::max(), check);
}

void Inspector::FindPlaceholders(double now) {
  std::map<int, double> before = std::exchange(_placeholders, {});
  // Nothing loads while the clock jumps.
  if (now - std::exchange(_lookedAt, now) > kLongestLoad) before.clear();
  for (const Renderer* renderer : FindAll<Renderer>()) {
    if (!renderer->IsRunning()) continue;
    const SceneObject* object = renderer->GetObject();
    while (object && object->GetName().find("laceholder") == std::string::npos) object = object->GetParent();
    if (!object) continue;
    const auto seen = before.find(object->GetId());
    const double since = _placeholders[object->GetId()] = seen == before.end() ? now : seen->second;
    if (now - since > kLongestLoad) Report("The placeholder " + Sight::GetPath(*object) + " stays");
  }
}

bool LooksUnwritten(const std::string& text) {
  const auto has = [&](const char* part) { return text.find(part) != text.npos; };
  if (has("{0") || has("{1") || has("{2") || has("en<")) return true;
  // A key is one word that begins with a letter, and whose parts are joined by "_" or ".".
  const auto isLetter = [](char c) { return std::isalpha(static_cast<unsigned char>(c)) != 0; };
  if (text.empty() || has(" ") || !isLetter(text[0])) return false;
  const std::size_t dot = text.find('.');
  return has("_") || (dot != text.npos && isLetter(text[dot + 1]));
}

}  // namespace Walks
