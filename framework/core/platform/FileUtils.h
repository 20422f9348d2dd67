#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Files.h"

namespace Engine {
class Download;
}

namespace Quarrow::Utils {

struct IOError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// Files and folders. Where it reads, a path may also be an address ("…://…"), which is fetched while the
/// caller waits; writing is for local paths.
namespace FileUtils {

bool IsUrl(std::string_view path);
std::unique_ptr<Engine::Download> Download(const std::string& path);
/// Whether an address can be fetched.
bool OpenPath(const std::string& path);

bool ExistsFile(const std::string& path);
bool ExistsDirectory(const std::string& path);
/// A missing file throws; an address that fails gives nothing.
std::vector<std::uint8_t> ReadAllBytes(const std::string& path);
/// Without the mark that some editors put before UTF-8.
std::string ReadAllText(const std::string& path);
/// Two zero bytes in a row among the first 512.
bool IsBinary(const std::string& path);
/// 0 for an address.
std::int64_t FileSize(const std::string& path);
bool IsWritable(const std::string& path);
bool IsDirectoryEmpty(const std::string& path);
bool IsWildcard(std::string_view path);
bool GlobMatch(std::string_view pattern, std::string_view value);
/// An address takes `relPath` as a link on its page.
std::string Combine(const std::string& basePath, const std::string& relPath);

void CheckLocalPath(const std::string& path);
void CheckWritablePath(const std::string& path);
/// An empty file, in a folder that is made if it's missing.
void CreateFile(const std::string& path, bool overwrite);
void CreateDirectory(const std::string& path);
void WriteAllBytes(const std::string& path, std::span<const std::uint8_t> bytes,
                   Engine::Access access = Engine::Access::Everyone);
void WriteAllText(const std::string& path, std::string_view text);
/// False, with the target as it was, when it exists and mustn't be replaced or the source can't be fetched.
bool CopyFile(const std::string& from, const std::string& to, bool overwrite);
bool DeleteFile(const std::string& path);
/// With all that is in it.
bool DeleteDirectory(const std::string& path);
/// Full paths of the files directly in a folder, in the order of their names; no value when it can't be
/// listed.
std::optional<std::vector<std::string>> GetFilesInDirectory(const std::string& path);

}  // namespace FileUtils

}  // namespace Quarrow::Utils
