#include "engine/core/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <cstdlib>
#include <fstream>

namespace Engine {
namespace {

namespace fs = std::filesystem;

constexpr const char* kApplication = "four-lanes";

fs::path FindAssets() {
  std::error_code error;
  for (fs::path folder = fs::read_symlink("/proc/self/exe", error).parent_path(); folder.has_relative_path();
       folder = folder.parent_path()) {
    if (fs::is_directory(folder / "assets", error)) return folder / "assets";
  }
  return "assets";
}

fs::path UserFolder(const char* variable, const char* belowHome) {
  if (const char* set = std::getenv(variable); set && *set) return fs::path(set) / kApplication;
  const char* home = std::getenv("HOME");
  return fs::path(home && *home ? home : ".") / belowHome / kApplication;
}

Folders& Present() {
  static Folders folders{FindAssets(), UserFolder("XDG_DATA_HOME", ".local/share"),
                         UserFolder("XDG_CACHE_HOME", ".cache")};
  return folders;
}

bool WriteAll(int file, std::string_view content) {
  while (!content.empty()) {
    const ssize_t written = write(file, content.data(), content.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    content.remove_prefix(static_cast<std::size_t>(written));
  }
  return true;
}

bool Replace(const fs::path& path, std::string_view content, Access access, bool isSynced) {
  std::error_code error;
  fs::create_directories(path.parent_path(), error);
  std::string temporary = path.string() + ".XXXXXX";
  const int file = mkstemp(temporary.data());  // readable by its owner only
  if (file < 0) return false;
  bool isWritten = WriteAll(file, content) && (!isSynced || fsync(file) == 0);
  if (access == Access::Everyone) isWritten = fchmod(file, 0644) == 0 && isWritten;
  isWritten = close(file) == 0 && isWritten;
  if (isWritten && rename(temporary.c_str(), path.c_str()) == 0) return true;
  unlink(temporary.c_str());
  return false;
}

}  // namespace

const Folders& Folders::Get() {
  return Present();
}
void Folders::Set(Folders folders) {
  Present() = std::move(folders);
}
void Folders::SetBelow(const fs::path& folder) {
  Set({Get().Assets, folder / "persistent", folder / "cache"});
}

std::optional<std::string> ReadFile(const fs::path& path) {
  std::error_code error;
  if (!fs::is_regular_file(path, error)) return std::nullopt;
  std::ifstream file(path, std::ios::binary);
  if (!file) return std::nullopt;
  std::string content;
  std::array<char, 65536> piece;
  while (file.read(piece.data(), piece.size()) || file.gcount() > 0)
    content.append(piece.data(), static_cast<std::size_t>(file.gcount()));
  if (file.bad())
    throw std::ios::failure(path.string() + " can't be read", std::make_error_code(std::errc::io_error));
  return content;
}

bool WriteFile(const fs::path& path, std::string_view content, Access access) {
  return Replace(path, content, access, true);
}

bool WriteFileQuickly(const fs::path& path, std::string_view content, Access access) {
  return Replace(path, content, access, false);
}

bool IsSafePath(std::string_view path) {
  if (path.starts_with('/') || path.find(':') != std::string_view::npos ||
      path.find('\\') != std::string_view::npos || path.find('\0') != std::string_view::npos) {
    return false;
  }
  for (const fs::path& part : fs::path(path)) {
    if (part == "..") return false;
  }
  return true;
}

}  // namespace Engine
