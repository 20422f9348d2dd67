#pragma once

#include <memory>
#include <string>

#include "engine/resources/Assets.h"

namespace Engine {

/// Assets that came by download or lie in a file of their own: data, never code. What its files name is
/// looked for in the bundle first, then in the shipped assets.
class Bundle final : public Watched {
 public:
  Bundle(std::string name, std::unique_ptr<AssetSource> source, Assets& shipped = Assets::Get());
  ~Bundle() override;
  Bundle(const Bundle&) = delete;
  Bundle& operator=(const Bundle&) = delete;

  const std::string& GetName() const { return _name; }
  Assets& GetAssets() { return _assets; }

  /// One of its own, by name alone, without the folders that lead there. The top object bears that name.
  SceneObject* LoadTemplate(std::string_view name);
  template <class T>
  std::shared_ptr<T> Load(std::string_view name) {
    return _assets.Load<T>(FindPath(name));
  }

  /// The objects of a scene from whichever open bundle has it, or null.
  static std::unique_ptr<SceneObject> BuildScene(std::string_view name);

 private:
  /// Empty where it has nothing of this name.
  std::string FindPath(std::string_view name) const;

  std::string _name;
  Assets _assets;
};

/// Opens an archive or a folder; null, and a line in the log, when it is neither.
std::shared_ptr<Bundle> OpenBundle(const std::filesystem::path& path);
std::shared_ptr<Bundle> OpenBundle(std::string name, std::string content);

/// Downloaded bundles, kept by name and version. A newer version replaces the older one.
class BundleCache {
 public:
  /// That of the cache folder.
  static BundleCache Get();
  explicit BundleCache(std::filesystem::path folder) : _folder(std::move(folder)) {}

  bool Has(const std::string& name, int version) const;
  /// Keeps a download. False when it is no archive or can't be written.
  bool Put(const std::string& name, int version, const std::string& content);
  /// Null when it isn't there.
  std::shared_ptr<Bundle> Open(const std::string& name, int version) const;
  /// In bytes.
  std::int64_t GetOccupiedSize() const;
  bool Clear();

 private:
  std::filesystem::path GetFile(const std::string& name, int version) const;

  std::filesystem::path _folder;
};

}  // namespace Engine
