#include "engine/resources/Assets.h"

#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "engine/core/Text.h"
#include "engine/resources/TemplateReader.h"

namespace Engine {
namespace {

std::map<std::string, ResourceReader>& Readers() {
  static std::map<std::string, ResourceReader> readers;
  return readers;
}

/// The extension counts from the last dot of the file's own name.
std::size_t FindExtension(std::string_view file) {
  const std::size_t dot = file.rfind('.');
  const std::size_t slash = file.rfind('/');
  return dot == std::string_view::npos || (slash != std::string_view::npos && dot < slash) ? file.size()
                                                                                           : dot;
}

}  // namespace

using StandInMaker = std::shared_ptr<Resource> (*)();
static std::vector<StandInMaker>& StandIns() {
  static std::vector<StandInMaker> makers;
  return makers;
}

void RegisterStandIn(StandInMaker make) {
  StandIns().push_back(make);
}

std::shared_ptr<Resource> MakeStandIn(std::string path, bool (*fits)(Watched&)) {
  std::shared_ptr<Resource> fitting;
  for (const StandInMaker make : StandIns()) {
    std::shared_ptr<Resource> made = make();
    if (!fits(*made)) continue;
    if (fitting) return nullptr;  // any resource would do: this isn't about pictures
    fitting = std::move(made);
  }
  if (!fitting) return nullptr;
  Console::Write(LogKind::Error, "There is no file " + path);
  fitting->SetPath(std::move(path));
  fitting->SetIsMissing();
  return fitting;
}

void RegisterResource(std::string extension, ResourceReader reader) {
  Readers()[std::move(extension)] = reader;
}

Assets& Assets::Get() {
  static Assets assets(OpenFolder(Folders::Get().Assets));
  return assets;
}

Assets::Assets(std::unique_ptr<AssetSource> source, Assets* fallback)
    : _source(std::move(source)), _fallback(fallback) {
  for (const std::string& file : _source->GetFiles()) {
    _files.emplace(ToLower(std::string_view(file).substr(0, FindExtension(file))), file);
  }
}

Assets::~Assets() = default;

std::vector<std::string> Assets::FindFiles(std::string_view path) const {
  std::vector<std::string> files;
  if (!IsSafePath(path)) return files;
  const auto [first, last] = _files.equal_range(ToLower(path));
  for (auto file = first; file != last; ++file) files.push_back(file->second);
  return files;
}

bool Assets::Has(std::string_view path) const {
  return !FindFiles(path).empty();
}

std::vector<std::string> Assets::GetPaths() const {
  std::vector<std::string> paths;
  for (const std::string& file : _source->GetFiles()) paths.push_back(file.substr(0, FindExtension(file)));
  paths.erase(std::unique(paths.begin(), paths.end()), paths.end());
  return paths;
}

std::shared_ptr<Resource> Assets::LoadFile(const std::string& file) {
  const auto present = _resources.find(file);
  if (present != _resources.end()) return present->second;
  // A resource that leads back to itself meets this empty place, and is a fault. A faulty file stays one.
  _resources[file] = nullptr;
  std::shared_ptr<Resource> resource;
  Guarded(file, [&] {
    const std::size_t extension = FindExtension(file);
    const auto reader = Readers().find(ToLower(file.substr(extension)));
    if (reader != Readers().end()) {
      resource = reader->second(file, _source->Read(file).value_or(""));
    } else if (file.ends_with(".json")) {
      const Data data = Data::Parse(_source->Read(file).value_or(""), file);
      if (data.Find("type")) resource = ReadRecord(*this, data);
    }
    if (resource) resource->SetPath(file.substr(0, extension));
  });
  return _resources[file] = resource;
}

std::shared_ptr<Resource> Assets::LoadFitting(std::string_view path, bool (*fits)(Watched&)) {
  if (_fallback && !Has(path)) return _fallback->LoadFitting(path, fits);
  for (const std::string& file : FindFiles(path)) {
    if (auto resource = LoadFile(file); resource && fits(*resource)) return resource;
  }
  return nullptr;
}

std::shared_ptr<TextResource> Assets::LoadText(std::string_view path) {
  if (_fallback && !Has(path)) return _fallback->LoadText(path);
  for (const std::string& file : FindFiles(path)) {
    if (std::optional<std::string> content = _source->Read(file)) {
      auto text = std::make_shared<TextResource>(*std::move(content));
      text->SetPath(file.substr(0, FindExtension(file)));
      return text;
    }
  }
  return nullptr;
}

Data Assets::ReadTemplate(std::string_view path) {
  if (_fallback && !Has(path)) return _fallback->ReadTemplate(path);
  for (const std::string& file : FindFiles(path)) {
    if (!file.ends_with(".json")) continue;
    Data& data = _templateFiles[file];
    if (!data) data = Data::Parse(_source->Read(file).value_or(""), file);
    if (!data.Find("type")) return data;
  }
  return {};
}

std::unique_ptr<SceneObject> Assets::Build(std::string_view path) {
  std::unique_ptr<SceneObject> built;
  Guarded("a view template", [&] {
    if (const Data data = ReadTemplate(path)) built = TemplateReader(*this).Read(data);
  });
  return built;
}

SceneObject* Assets::LoadTemplate(std::string_view path) {
  const std::string key = ToLower(path);
  const auto present = _templates.find(key);
  if (present != _templates.end()) return present->second.get();
  if (!Has(path)) return _fallback ? _fallback->LoadTemplate(path) : nullptr;
  // A template that contains itself meets this empty place, and is a fault.
  _templates[key] = nullptr;
  _templates[key] = Build(path);
  // Few templates are included by others as well, and all of their files together take much memory.
  for (const std::string& file : FindFiles(path)) _templateFiles.erase(file);
  return _templates[key].get();
}

void Assets::UnloadUnused() {
  std::erase_if(_resources, [](const auto& entry) { return entry.second.use_count() == 1; });
}

void Assets::UnloadAll() {
  for (const auto& [file, resource] : _resources) {
    if (resource) resource->MarkGone();
  }
  _resources.clear();
  _templates.clear();
  _templateFiles.clear();
}

}  // namespace Engine
