#pragma once

#include <memory>
#include <string>

#include "engine/core/Types.h"

namespace Engine {

/// Something that is loaded by its path and shared by all who use it: a picture, a clip, a record of
/// settings.
///
/// A class of settings lists its fields and registers its name; a file then gives both:
/// `{"type": "KT.Installers", "entries": [ … ]}`. In place of a path, such a record may also stand within
/// another.
class Resource : public Watched {
 public:
  /// Where it was loaded from, without the extension; empty for what was made by the program.
  const std::string& GetPath() const { return _path; }
  /// The last part of the path.
  std::string GetName() const { return _path.substr(_path.rfind('/') + 1); }
  void SetPath(std::string path) { _path = std::move(path); }

  /// Stands for a file that isn't there: whoever shows it tells its name.
  bool IsMissing() const { return _isMissing; }
  void SetIsMissing() { _isMissing = true; }

  /// Once, when all fields are in place.
  virtual void OnLoaded() {}

 private:
  std::string _path;
  bool _isMissing = false;
};

/// A file as it stands, whatever its kind.
class TextResource final : public Resource {
 public:
  explicit TextResource(std::string text) : Text(std::move(text)) {}
  const std::string Text;
};

/// Adds a kind of files that aren't records: `RegisterResource(".png", ReadTexture)`. The reader throws a
/// `FormatError` for content that it can't read.
using ResourceReader = std::shared_ptr<Resource> (*)(const std::string& path, std::string content);
void RegisterResource(std::string extension, ResourceReader reader);

/// Lets templates name files of a kind that aren't there yet, pictures for one: they get an empty resource
/// that is marked as missing.
void RegisterStandIn(std::shared_ptr<Resource> (*make)());
/// Null where the class that is asked for has none.
std::shared_ptr<Resource> MakeStandIn(std::string path, bool (*fits)(Watched&));

}  // namespace Engine
