#pragma once

#include <string>

#include "engine/core/Callback.h"

namespace Quarrow::Utils {

/// The folders that the engine gives the client. Until `Init` has read them, asking for one throws.
namespace PathsManager {

/// May be called again, to read them anew.
void Init();
/// Runs the action when the folders are known: now, or at the first `Init`, in the order of asking.
void CallOnLoaded(Engine::Callback<void()> action);

const std::string& DataPath();
const std::string& AppPersistentDataPath();
/// What ships with the client, read-only.
const std::string& StreamingAssetsPath();
/// The persistent folder again, not one that may be emptied.
const std::string& TemporaryDataPath();
inline const std::string& PersistentDataPath() {
  return AppPersistentDataPath();
}
inline const std::string& TemporaryCachePath() {
  return TemporaryDataPath();
}

std::string Combine(const std::string& path1, const std::string& path2);

}  // namespace PathsManager

}  // namespace Quarrow::Utils
