/*
 * Reads, writes, tests and deletes files, taking web addresses as well as local paths where it
 * reads. `IsUrl` chooses the route: reading goes through `Read` to a download or to the local
 * disk, while writing goes through `Write`, which turns addresses away. Failed checks and failed
 * local reads or writes throw `IOError`; a failed download shows only in its error text, so code
 * that must notice it has to look there.
 */
#include "framework/core/platform/FileUtils.h"

#include <unistd.h>

#include "engine/net/Download.h"
#include "framework/core/Log.h"
#include "framework/core/platform/PathsManager.h"
#include "framework/core/text/StringUtils.h"
#include "framework/core/text/Utf8.h"

namespace Quarrow::Utils::FileUtils {
namespace {

namespace fs = std::filesystem;

std::string ReadLocal(const std::string& path) {
  std::optional<std::string> content = Engine::ReadFile(path);
  if (!content) throw IOError("Could not read the file \"" + path + "\".");
  return *std::move(content);
}

std::string Read(const std::string& path) {
  return IsUrl(path) ? Download(path)->GetContent() : ReadLocal(path);
}

/// From units of two or four bytes each.
std::string Decode(std::string_view bytes, std::size_t unitSize, bool isHighestFirst) {
  std::u32string units;
  // Bytes left over at the end that don't fill a unit are dropped.
  for (; bytes.size() >= unitSize; bytes.remove_prefix(unitSize)) {
    char32_t unit = 0;
    // Builds the number from its highest byte down: 0x41 0x00 with the lowest byte first and 0x00
    // 0x41 with the highest first both give 0x41.
    for (std::size_t i = 0; i < unitSize; i++)
      unit = unit << 8 | static_cast<unsigned char>(bytes[isHighestFirst ? i : unitSize - 1 - i]);
    units += unit <= 0x10FFFF ? unit : Utf8::kReplacement;
  }
  std::string text;
  for (std::size_t i = 0; i < units.size(); i++) {
    // At the last unit, `units[i + 1]` reads the string's terminating zero, which is allowed and
    // is no low surrogate. A pair such as D83D DE00 becomes one character, U+1F600, and uses up
    // both units.
    const bool isPair = Utf8::IsHighSurrogate(units[i]) && Utf8::IsLowSurrogate(units[i + 1]);
    Utf8::Append(text, isPair ? Utf8::Combine(units[i], units[i + 1]) : units[i]);
    if (isPair) i++;
  }
  return text;
}

void Write(const std::string& path, std::string_view content, Engine::Access access) {
  // Refuses addresses and existing files without write permission before the disk is touched.
  CheckWritablePath(path);
  if (!Engine::WriteFile(path, content, access)) throw IOError("Could not write the file \"" + path + "\".");
}

}  // namespace

bool IsUrl(std::string_view path) {
  // Looks anywhere in the text, not just at its start.
  return path.find("://") != std::string_view::npos;
}

std::unique_ptr<Engine::Download> Download(const std::string& path) {
  auto download = std::make_unique<Engine::Download>(path);
  // Waits here, so callers can read the content or the error at once.
  download->Finish();
  return download;
}

bool OpenPath(const std::string& path) {
  return Download(path)->GetError().empty();
}

bool ExistsFile(const std::string& path) {
  std::error_code error;
  // For an address, both existence tests fetch it and give the same answer. For a local path the
  // `error` argument makes failures, such as a folder that can't be entered, count as false
  // instead of throwing.
  return IsUrl(path) ? OpenPath(path) : fs::is_regular_file(path, error);
}

bool ExistsDirectory(const std::string& path) {
  std::error_code error;
  return IsUrl(path) ? OpenPath(path) : fs::is_directory(path, error);
}

std::vector<std::uint8_t> ReadAllBytes(const std::string& path) {
  const std::string content = Read(path);
  return {content.begin(), content.end()};
}

std::string ReadAllText(const std::string& path) {
  using namespace std::string_view_literals;
  std::string text = Read(path);
  // The four-byte marks must come first, because FF FE 00 00 also begins with the two-byte mark FF
  // FE. The `sv` suffix keeps the zeros, at which a plain C string would end.
  for (const auto mark : {"\xFF\xFE\0\0"sv, "\0\0\xFE\xFF"sv, "\xFF\xFE"sv, "\xFE\xFF"sv}) {
    // A mark is exactly one unit long, so its size is the unit size; one that ends with FF has its
    // highest byte first.
    if (text.starts_with(mark)) return Decode(text.substr(mark.size()), mark.size(), mark.ends_with('\xFF'));
  }
  if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);
  return text;
}

bool IsBinary(const std::string& path) {
  // The length 2 is given because the literal would otherwise be taken as empty, and an empty text
  // is found everywhere.
  return std::string_view(Read(path)).substr(0, 512).find(std::string_view("\0\0", 2)) !=
         std::string_view::npos;
}

std::int64_t FileSize(const std::string& path) {
  // Throws for a missing local file, so `CompareFiles` tests existence first.
  return IsUrl(path) ? 0 : static_cast<std::int64_t>(fs::file_size(path));
}

bool IsWritable(const std::string& path) {
  if (IsUrl(path)) return false;
  // A file that doesn't exist yet counts as writable; its folder isn't examined.
  return !ExistsFile(path) || access(path.c_str(), W_OK) == 0;
}

bool IsDirectoryEmpty(const std::string& path) {
  // False for a missing folder too, so false doesn't prove that there are files.
  return ExistsDirectory(path) && fs::is_empty(path);
}

bool IsWildcard(std::string_view path) {
  return StringUtils::IsWildcard(path);
}
bool GlobMatch(std::string_view pattern, std::string_view value) {
  return StringUtils::GlobMatch(pattern, value);
}

std::string Combine(const std::string& basePath, const std::string& relPath) {
  return IsUrl(basePath) ? Engine::ResolveUrl(basePath, relPath) : PathsManager::Combine(basePath, relPath);
}

void CheckLocalPath(const std::string& path) {
  if (IsUrl(path)) throw IOError("Path needs to be local.");
}

void CheckWritablePath(const std::string& path) {
  if (!IsWritable(path)) throw IOError("Path needs to be writable.");
}

void CreateFile(const std::string& path, bool overwrite) {
  if (!overwrite && ExistsFile(path)) throw IOError("File already exists.");
  Write(path, "", Engine::Access::Everyone);
}

void CreateDirectory(const std::string& path) {
  if (ExistsDirectory(path)) return;
  CheckLocalPath(path);
  fs::create_directories(path);
}

void WriteAllBytes(const std::string& path, std::span<const std::uint8_t> bytes, Engine::Access access) {
  Write(path, {reinterpret_cast<const char*>(bytes.data()), bytes.size()}, access);
}

void WriteAllText(const std::string& path, std::string_view text) {
  Write(path, text, Engine::Access::Everyone);
}

bool CopyFile(const std::string& from, const std::string& to, bool overwrite) {
  if (!overwrite && ExistsFile(to)) return false;
  CheckWritablePath(to);
  if (!IsUrl(from)) {
    // The content passes through memory unchanged, marks included, because `ReadLocal` doesn't
    // decode. A missing source throws here, before the target is written.
    WriteAllText(to, ReadLocal(from));
    return true;
  }
  // Keeps the download object rather than calling `Read`, which would hide a failure; the error is
  // checked before the target is overwritten.
  const auto download = Download(from);
  if (!download->GetError().empty()) return false;
  WriteAllText(to, download->GetContent());
  return true;
}

bool DeleteFile(const std::string& path) {
  return !IsUrl(path) && ExistsFile(path) && fs::remove(path);
}

bool DeleteDirectory(const std::string& path) {
  // `remove_all` returns how many entries it removed, the folder itself included, so even an empty
  // folder gives true.
  return !IsUrl(path) && ExistsDirectory(path) && fs::remove_all(path) > 0;
}

std::optional<std::vector<std::string>> GetFilesInDirectory(const std::string& path) {
  // Stands outside the `try`, so an address throws to the caller, while a folder that can't be
  // listed is logged and gives no value.
  CheckLocalPath(path);
  try {
    std::vector<std::string> files;
    // Entries take over the form of the path they're listed from, so the absolute path here makes
    // the results full paths.
    for (const auto& entry : fs::directory_iterator(fs::absolute(path))) {
      if (entry.is_regular_file()) files.push_back(entry.path().string());
    }
    std::sort(files.begin(), files.end());
    return files;
  } catch (const std::exception& error) {
    LOG_X(error);
    return std::nullopt;
  }
}

}  // namespace Quarrow::Utils::FileUtils
