/*
 * Keeps the engine's folder paths in one static `State`. `Init` fills it and then runs what
 * `CallOnLoaded` has queued; the getters check through `Known` and return references into it, so a
 * later `Init` changes the text behind them.
 */
#include "framework/core/platform/PathsManager.h"

#include <filesystem>

#include "engine/core/Files.h"

namespace Quarrow::Utils::PathsManager {
namespace {

struct State {
  bool IsKnown = false;
  std::string Assets;
  std::string Persistent;
  std::vector<Engine::Callback<void()>> Waiting;
};

State& GetState() {
  static State state;
  return state;
}

const std::string& Known(const std::string& path) {
  if (!GetState().IsKnown) throw Engine::InvalidOperationError("Uninitialized PathsManager");
  return path;
}

}  // namespace

void Init() {
  State& state = GetState();
  state.Assets = Engine::Folders::Get().Assets.string();
  state.Persistent = Engine::Folders::Get().Persistent.string();
  state.IsKnown = true;
  // `IsKnown` is already set, so an action may ask for paths. The list is emptied before the loop,
  // so each action runs once.
  for (const auto& action : std::exchange(state.Waiting, {})) action();
}

void CallOnLoaded(Engine::Callback<void()> action) {
  if (GetState().IsKnown) {
    action();
  } else {
    GetState().Waiting.push_back(std::move(action));
  }
}

const std::string& DataPath() {
  return Known(GetState().Assets);
}
const std::string& AppPersistentDataPath() {
  return Known(GetState().Persistent);
}
const std::string& StreamingAssetsPath() {
  return Known(GetState().Assets);
}
const std::string& TemporaryDataPath() {
  return Known(GetState().Persistent);
}

std::string Combine(const std::string& path1, const std::string& path2) {
  // Appending an empty path would add a separator: "a" would become "a/".
  if (path2.empty()) return path1;
  return (std::filesystem::path(path1) / path2).string();
}

}  // namespace Quarrow::Utils::PathsManager
