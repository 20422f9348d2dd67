#pragma once

#include <unistd.h>

#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "engine/core/Palette.h"
#include "engine/resources/Assets.h"
#include "game/assets/DownloadManager.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace KT {

/// An app of its own in a temporary folder, with the bundles that a test ships.
class BundlesFixture : public Engine::InterfaceFixture, public Engine::Watched {
 protected:
  BundlesFixture() {
    // The built-in templates and the palette stay those of the real app.
    Engine::Assets::Get();
    Engine::Palette::FindColor("ink");
    Engine::Folders::Set({folder / "app", folder / "data", folder / "cache"});
    Engine::Console::SetIsPrinting(false);
  }
  ~BundlesFixture() override {
    Engine::Console::SetIsPrinting(true);
    Engine::Folders::Set(realFolders);
    BundleCatalog::Versions::SetDefaultClient(realClient);
    std::filesystem::remove_all(folder);
  }

  /// An archive with one file; by default a template of the bundle's name.
  std::string Pack(const std::string& name, std::string file = {}, std::string content = {}) const {
    const std::filesystem::path source = folder / "sources" / name;
    if (file.empty()) file = name + ".json", content = R"({"name": ")" + name + "\"}";
    Engine::WriteFile(source / file, content);
    return Engine::PackArchive(*Engine::OpenFolder(source));
  }
  /// Lists a bundle in the game data.
  void List(const std::string& name, const std::string& parent = {}) {
    versions.Set(name, {.Client = "1.10,b", .Version = 12, .Parent = parent});
  }
  void Ship(const std::string& name, const std::string& archive) {
    if (!versions.ContainsKey(name)) List(name);
    Engine::WriteFile(folder / "app/android_etc" / (name + ".assetBundle"), archive);
    shipped += (shipped.empty() ? "" : ",") + std::string(R"({"bundleName": ")") + name +
               R"(", "bundleVersion": 12, "bundleCRC": "4000000000", "bundleClient": "1.10,b"})";
  }
  void Ship(const std::string& name) { Ship(name, Pack(name)); }

  /// After all bundles have been listed.
  DownloadManager& Start(const std::string& baseUrl = {}) {
    Engine::WriteFile(folder / "app/json/localBundlesJsonKiva.json", R"({"bundles": [)" + shipped + "]}");
    Engine::WriteFile(folder / "app/json/kivaData.json", R"({"client": "2.0"})");
    DownloadManager::GetInstance().Initialize(baseUrl, versions, nullptr);
    return DownloadManager::GetInstance();
  }
  DownloadManager::Callback Note(std::string prefix = {}) {
    return {this, [this, prefix](const std::string& text) { journal.push_back(prefix + text); }};
  }
  std::vector<std::string> TakeJournal() { return std::exchange(journal, {}); }

  const Engine::Folders realFolders = Engine::Folders::Get();
  const std::string realClient = BundleCatalog::Versions::GetDefaultClient();
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("bundles " + std::to_string(getpid()));
  BundleCatalog::Versions versions;
  std::string shipped;
  std::vector<std::string> journal;
};

}  // namespace KT
