#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Data.h"
#include "engine/resources/Resource.h"

namespace Engine {

class SceneObject;

/// Where assets are read from.
class AssetSource {
 public:
  virtual ~AssetSource() = default;
  /// Names of all files, extensions included, in a fixed order.
  virtual std::vector<std::string> GetFiles() const = 0;
  virtual std::optional<std::string> Read(const std::string& file) const = 0;
};

/// The files of a folder, read when they are asked for.
std::unique_ptr<AssetSource> OpenFolder(const std::filesystem::path& folder);
/// The files of an archive that `PackArchive` made. Throws a `FormatError` for anything else.
std::unique_ptr<AssetSource> OpenArchive(std::string content);
std::string PackArchive(const AssetSource& files);

/// View templates and resources by path: no extension, any case, "ui/popups/pause".
///
/// The same path gives the same object as long as anyone holds it; a template for as long as the assets are
/// open. What is missing or of another type gives null. A faulty file gives null too, and a line in the log
/// that names the file, the place in it and what was expected there.
class Assets {
 public:
  /// What ships with the program.
  static Assets& Get();

  /// A path that the source lacks is looked for in the fallback, which must outlive these assets.
  explicit Assets(std::unique_ptr<AssetSource> source, Assets* fallback = nullptr);
  ~Assets();

  template <class T>
  std::shared_ptr<T> Load(std::string_view path) {
    static_assert(std::is_base_of_v<Resource, T>);
    if constexpr (std::is_same_v<T, TextResource>) return LoadText(path);
    const auto fits = [](Watched& resource) { return dynamic_cast<T*>(&resource) != nullptr; };
    return std::dynamic_pointer_cast<T>(LoadFitting(path, fits));
  }
  std::shared_ptr<Resource> LoadFitting(std::string_view path, bool (*fits)(Watched&));
  std::shared_ptr<TextResource> LoadText(std::string_view path);

  /// A template belongs to no scene: `Copy` makes something of it.
  SceneObject* LoadTemplate(std::string_view path);
  /// A fresh tree from a template's file, for a scene.
  std::unique_ptr<SceneObject> Build(std::string_view path);
  /// What a template's file says, for another one that includes it; null data when there is none.
  Data ReadTemplate(std::string_view path);

  /// Without regard to the fallback, as are the paths.
  bool Has(std::string_view path) const;
  /// All paths in a fixed order, without extensions.
  std::vector<std::string> GetPaths() const;

  /// Forgets the resources that nobody holds.
  void UnloadUnused();
  /// Ends all that was loaded, for whoever holds it: references to it read as null.
  void UnloadAll();

 private:
  /// The files with this path, whatever their extension.
  std::vector<std::string> FindFiles(std::string_view path) const;
  std::shared_ptr<Resource> LoadFile(const std::string& file);

  std::unique_ptr<AssetSource> _source;
  Assets* _fallback;
  std::multimap<std::string, std::string> _files;  // by path in small letters
  std::map<std::string, std::shared_ptr<Resource>> _resources;
  std::map<std::string, std::unique_ptr<SceneObject>> _templates;
  std::map<std::string, Data> _templateFiles;
};

}  // namespace Engine
