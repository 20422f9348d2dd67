#pragma once

#include "engine/core/Callback.h"
#include "engine/resources/Bundles.h"
#include "engine/scene/Scenes.h"
#include "framework/core/Error.h"
#include "framework/core/scheduling/ICoroutineRunner.h"

namespace Engine {
class Texture;
}

namespace Quarrow::Utils {

/// Assets to take from a downloaded bundle.
struct AssetBundleDef {
  std::string Url;
  int Version = 0;
  /// Of one asset; empty for all of them.
  std::string Name;
  /// Gives every asset asked for, not just the first.
  bool All = false;
};

/// A scene by name, or by its place in the client's list.
struct SceneKey {
  SceneKey(const char* name) : Name(name) {}
  SceneKey(std::string name) : Name(std::move(name)) {}
  SceneKey(int index) : Index(index) {}
  std::string Name;
  int Index = -1;
};

/// Asynchronous work that a runner carries on.
namespace EngineCoroutineRunnerExtensions {

using TextureCallback = Engine::Callback<void(const std::shared_ptr<Engine::Texture>&, const Base::Error&)>;

/// Gives a picture, or none and what went wrong.
std::shared_ptr<Engine::RunningRoutine> DownloadTexture(ICoroutineRunner& runner, std::string url,
                                                        TextureCallback cbk);
Engine::Routine DownloadTextureCoroutine(std::string url, TextureCallback cbk);

template <class T>
using AssetsCallback = Engine::Callback<void(const std::vector<std::shared_ptr<T>>&, const Base::Error&)>;
using BundleCallback = std::function<void(Engine::Bundle* bundle, const Base::Error& error)>;

/// Takes a bundle from the cache, or downloads it into the cache. The bundle is closed after the callback;
/// what was loaded from it stays.
Engine::Routine OpenBundleCoroutine(std::string url, int version, BundleCallback cbk);

/// Gives an asset that is missing or of another type as null. Without a callback the bundle is only
/// downloaded.
template <class T>
Engine::Routine DownloadBundleCoroutine(AssetBundleDef def, AssetsCallback<T> cbk) {
  BundleCallback load;
  if (cbk) {
    load = [def, cbk](Engine::Bundle* bundle, const Base::Error& error) {
      std::vector<std::shared_ptr<T>> loaded;
      if (bundle) {
        std::vector<std::string> names{def.Name};
        if (def.Name.empty()) names = bundle->GetAssets().GetPaths();
        if (!def.All) names.resize(1);
        for (const std::string& name : names) loaded.push_back(bundle->Load<T>(name));
      }
      cbk(loaded, error);
    };
  }
  return OpenBundleCoroutine(def.Url, def.Version, std::move(load));
}
template <class T>
std::shared_ptr<Engine::RunningRoutine> DownloadBundle(ICoroutineRunner& runner, AssetBundleDef def,
                                                       AssetsCallback<T> cbk) {
  return runner.StartCoroutine(DownloadBundleCoroutine<T>(std::move(def), std::move(cbk)));
}

using SceneCallback = Engine::Callback<void(Engine::SceneLoad&)>;

/// Calls `finished` once the scene is there; with `progress` also in every frame on the way.
std::shared_ptr<Engine::SceneLoad> LoadSceneAsync(ICoroutineRunner& runner, const SceneKey& scene,
                                                  bool progress, Engine::SceneMode mode,
                                                  SceneCallback finished);
std::shared_ptr<Engine::SceneLoad> LoadSceneAsync(ICoroutineRunner& runner, const SceneKey& scene,
                                                  SceneCallback finished);
std::shared_ptr<Engine::SceneLoad> LoadSceneAsync(ICoroutineRunner& runner, const SceneKey& scene,
                                                  Engine::SceneMode mode, SceneCallback finished);
/// Without a mode it tells of no progress.
std::shared_ptr<Engine::SceneLoad> LoadSceneAsyncProgress(ICoroutineRunner& runner, const SceneKey& scene,
                                                          SceneCallback finished);
std::shared_ptr<Engine::SceneLoad> LoadSceneAsyncProgress(ICoroutineRunner& runner, const SceneKey& scene,
                                                          Engine::SceneMode mode, SceneCallback finished);
Engine::Routine CheckAsyncOp(std::shared_ptr<Engine::SceneLoad> op, bool progress, SceneCallback finished);

}  // namespace EngineCoroutineRunnerExtensions

}  // namespace Quarrow::Utils
