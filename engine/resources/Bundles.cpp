#include "engine/resources/Bundles.h"

#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "engine/core/Text.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

namespace fs = std::filesystem;

namespace {

std::vector<Bundle*>& GetOpenBundles() {
  static std::vector<Bundle*> open;
  return open;
}

}  // namespace

Bundle::Bundle(std::string name, std::unique_ptr<AssetSource> source, Assets& shipped)
    : _name(std::move(name)), _assets(std::move(source), &shipped) {
  GetOpenBundles().push_back(this);
}

Bundle::~Bundle() {
  std::erase(GetOpenBundles(), this);
}

SceneObject* Bundle::LoadTemplate(std::string_view name) {
  const std::string path = FindPath(name);
  SceneObject* top = _assets.LoadTemplate(path);
  if (top) top->SetName(path.substr(path.rfind('/') + 1));
  return top;
}

std::unique_ptr<SceneObject> Bundle::BuildScene(std::string_view name) {
  for (Bundle* bundle : GetOpenBundles()) {
    if (const std::string path = bundle->FindPath(name); !path.empty()) return bundle->_assets.Build(path);
  }
  return nullptr;
}

std::string Bundle::FindPath(std::string_view name) const {
  const std::vector<std::string> paths = _assets.GetPaths();
  for (const std::string& path : paths) {
    if (EqualIgnoringCase(path, name)) return path;
  }
  for (const std::string& path : paths) {
    const std::string_view own = std::string_view(path).substr(path.rfind('/') + 1);
    if (EqualIgnoringCase(own, name)) return path;
  }
  return {};
}

std::shared_ptr<Bundle> OpenBundle(std::string name, std::string content) {
  std::shared_ptr<Bundle> bundle;
  Guarded("the bundle " + name, [&] { bundle = Make<Bundle>(name, OpenArchive(std::move(content))); });
  return bundle;
}

std::shared_ptr<Bundle> OpenBundle(const fs::path& path) {
  std::error_code error;
  const std::string name = path.stem().string();
  if (fs::is_directory(path, error)) return Make<Bundle>(name, OpenFolder(path));
  std::optional<std::string> content = ReadFile(path);
  return content ? OpenBundle(name, *std::move(content)) : nullptr;
}

BundleCache BundleCache::Get() {
  return BundleCache(Folders::Get().Cache / "bundles");
}

fs::path BundleCache::GetFile(const std::string& name, int version) const {
  // Names come from data: what can't be part of a file's name is written as a number.
  std::string safe;
  for (const char c : name) {
    const bool isPlain = IsLetterOrDigit(c) || c == '_' || c == '-';
    safe += isPlain ? std::string(1, c) : "%" + std::to_string(static_cast<unsigned char>(c));
  }
  return _folder / (safe + "." + std::to_string(version) + ".bundle");
}

bool BundleCache::Has(const std::string& name, int version) const {
  std::error_code error;
  return fs::is_regular_file(GetFile(name, version), error);
}

bool BundleCache::Put(const std::string& name, int version, const std::string& content) {
  if (!OpenBundle(name, content) || !WriteFile(GetFile(name, version), content)) return false;
  const std::string kept = GetFile(name, version).filename().string();
  const std::string stem = kept.substr(0, kept.find('.') + 1);
  std::error_code error;
  for (const auto& entry : fs::directory_iterator(_folder, error)) {
    const std::string file = entry.path().filename().string();
    if (file.starts_with(stem) && file != kept) fs::remove(entry.path(), error);
  }
  return true;
}

std::shared_ptr<Bundle> BundleCache::Open(const std::string& name, int version) const {
  std::optional<std::string> content;
  // Where the disk fails, the bundle is still where it came from.
  Guarded("the bundle " + name, [&] { content = ReadFile(GetFile(name, version)); });
  return content ? OpenBundle(name, *std::move(content)) : nullptr;
}

std::int64_t BundleCache::GetOccupiedSize() const {
  std::uintmax_t total = 0;
  std::error_code error;
  for (const auto& entry : fs::directory_iterator(_folder, error)) {
    const std::uintmax_t size = entry.file_size(error);
    if (!error) total += size;
  }
  return static_cast<std::int64_t>(total);
}

bool BundleCache::Clear() {
  std::error_code error;
  fs::remove_all(_folder, error);
  return !error;
}

}  // namespace Engine
