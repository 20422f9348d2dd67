#include <numeric>

#include "engine/core/Data.h"
#include "engine/core/Files.h"
#include "engine/resources/Assets.h"

namespace Engine {
namespace {

namespace fs = std::filesystem;

class FolderSource final : public AssetSource {
 public:
  explicit FolderSource(fs::path folder) : _folder(std::move(folder)) {}

  std::vector<std::string> GetFiles() const override {
    std::vector<std::string> files;
    std::error_code error;
    for (auto entry = fs::recursive_directory_iterator(_folder, error);
         entry != fs::recursive_directory_iterator(); entry.increment(error)) {
      if (error) break;
      if (entry->is_regular_file(error))
        files.push_back(entry->path().lexically_relative(_folder).generic_string());
    }
    std::sort(files.begin(), files.end());
    return files;
  }
  std::optional<std::string> Read(const std::string& file) const override { return ReadFile(_folder / file); }

 private:
  fs::path _folder;
};

/// One line of JSON, the names and sizes of the files, and then their content one after another.
class ArchiveSource final : public AssetSource {
 public:
  explicit ArchiveSource(std::string content) : _content(std::move(content)) {
    const std::size_t end = _content.find('\n');
    if (end == std::string::npos) throw FormatError("This is no archive");
    const Data index = Data::Parse(std::string_view(_content).substr(0, end), "archive");
    std::size_t place = end + 1;
    for (std::size_t i = 0; i < index.GetCount(); i++) {
      const std::string name = index.GetName(i);
      const std::int64_t size = index[i].AsLong();
      if (!IsSafePath(name)) throw FormatError("An archive names a file outside itself");
      if (size < 0 || static_cast<std::uint64_t>(size) > _content.size() - place) {
        throw FormatError("An archive ends before its file " + name);
      }
      _files.push_back({name, place, static_cast<std::size_t>(size)});
      place += static_cast<std::size_t>(size);
    }
  }

  std::vector<std::string> GetFiles() const override {
    std::vector<std::string> names;
    for (const File& file : _files) names.push_back(file.Name);
    return names;
  }
  std::optional<std::string> Read(const std::string& name) const override {
    for (const File& file : _files) {
      if (file.Name == name) return _content.substr(file.Place, file.Size);
    }
    return std::nullopt;
  }

 private:
  struct File {
    std::string Name;
    std::size_t Place;
    std::size_t Size;
  };
  std::string _content;
  std::vector<File> _files;
};

}  // namespace

std::unique_ptr<AssetSource> OpenFolder(const fs::path& folder) {
  return std::make_unique<FolderSource>(folder);
}

std::unique_ptr<AssetSource> OpenArchive(std::string content) {
  return std::make_unique<ArchiveSource>(std::move(content));
}

std::string PackArchive(const AssetSource& files) {
  std::string index;
  std::string contents;
  for (const std::string& name : files.GetFiles()) {
    const std::string content = files.Read(name).value_or("");
    index += (index.empty() ? "" : ", ") + QuoteJson(name) + ": " + std::to_string(content.size());
    contents += content;
  }
  return "{" + index + "}\n" + contents;
}

}  // namespace Engine
