#include "framework/core/scheduling/EngineCoroutineRunnerExtensions.h"

#include "engine/net/Download.h"
#include "engine/render/Texture.h"
#include "engine/scene/World.h"

namespace Quarrow::Utils::EngineCoroutineRunnerExtensions {

using Engine::SceneLoad;
using Engine::SceneMode;

std::shared_ptr<Engine::RunningRoutine> DownloadTexture(ICoroutineRunner& runner, std::string url,
                                                        TextureCallback cbk) {
  return runner.StartCoroutine(DownloadTextureCoroutine(std::move(url), std::move(cbk)));
}

Engine::Routine DownloadTextureCoroutine(std::string url, TextureCallback cbk) {
  const auto download = std::make_shared<Engine::Download>(url);
  co_yield download;
  if (!cbk) co_return;
  std::shared_ptr<Engine::Texture> texture;
  Base::Error error(download->GetError());
  if (!error.HasError()) {
    try {
      texture = Engine::Texture::Decode(download->GetContent());
    } catch (const Engine::FormatError&) {
      error.Msg = "Could not load texture.";
    }
  }
  cbk(texture, error);
}

Engine::Routine OpenBundleCoroutine(std::string url, int version, BundleCallback cbk) {
  Engine::BundleCache cache = Engine::BundleCache::Get();
  std::shared_ptr<Engine::Bundle> bundle = cache.Open(url, version);
  if (!bundle) {
    const auto download = std::make_shared<Engine::Download>(url);
    co_yield download;
    if (!download->GetError().empty()) {
      if (cbk) cbk(nullptr, Base::Error(download->GetError()));
      co_return;
    }
    // A cache that can't be written only costs the next download.
    cache.Put(url, version, download->GetContent());
    bundle = Engine::OpenBundle(url, download->GetContent());
  }
  if (cbk) cbk(bundle.get(), bundle ? Base::Error() : Base::Error("Could not load asset bundle."));
}

std::shared_ptr<SceneLoad> LoadSceneAsync(ICoroutineRunner& runner, const SceneKey& scene, bool progress,
                                          SceneMode mode, SceneCallback finished) {
  Engine::Scenes& scenes = Engine::World::Get().GetScenes();
  const auto op =
      scene.Name.empty() ? scenes.LoadAsync(scene.Index, mode) : scenes.LoadAsync(scene.Name, mode);
  runner.StartCoroutine(CheckAsyncOp(op, progress, std::move(finished)));
  return op;
}

std::shared_ptr<SceneLoad> LoadSceneAsync(ICoroutineRunner& runner, const SceneKey& scene,
                                          SceneCallback finished) {
  return LoadSceneAsync(runner, scene, false, SceneMode::Replace, std::move(finished));
}

std::shared_ptr<SceneLoad> LoadSceneAsync(ICoroutineRunner& runner, const SceneKey& scene, SceneMode mode,
                                          SceneCallback finished) {
  return LoadSceneAsync(runner, scene, false, mode, std::move(finished));
}

std::shared_ptr<SceneLoad> LoadSceneAsyncProgress(ICoroutineRunner& runner, const SceneKey& scene,
                                                  SceneCallback finished) {
  return LoadSceneAsync(runner, scene, false, SceneMode::Replace, std::move(finished));
}

std::shared_ptr<SceneLoad> LoadSceneAsyncProgress(ICoroutineRunner& runner, const SceneKey& scene,
                                                  SceneMode mode, SceneCallback finished) {
  return LoadSceneAsync(runner, scene, true, mode, std::move(finished));
}

Engine::Routine CheckAsyncOp(std::shared_ptr<SceneLoad> op, bool progress, SceneCallback finished) {
  while (!op->IsDone()) {
    if (progress) finished(*op);
    co_yield Engine::NextFrame{};
  }
  finished(*op);
}

}  // namespace Quarrow::Utils::EngineCoroutineRunnerExtensions
