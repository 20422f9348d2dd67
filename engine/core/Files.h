#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// Where files live. All of it can be pointed elsewhere, for a test or a second player on one machine.
struct Folders {
  /// What ships with the program, read-only: found beside the program or above it.
  std::filesystem::path Assets;
  /// What must last: preferences, the player's storage.
  std::filesystem::path Persistent;
  /// What may be deleted at any time, downloads above all.
  std::filesystem::path Cache;

  static const Folders& Get();
  static void Set(Folders folders);
  /// All folders below one, for tests; the assets stay where they are.
  static void SetBelow(const std::filesystem::path& folder);
};

/// No value when there is no such file or it can't be opened. Throws when the disk fails while it is read,
/// since whoever took it for a missing file would replace it.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

enum class Access : int { Everyone, OwnerOnly };

/// Replaces the file as a whole: whoever reads it, even after a crash in the middle, finds the old content or
/// the new. Creates missing folders. False when it can't be written; the old file is then as it was.
bool WriteFile(const std::filesystem::path& path, std::string_view content, Access access = Access::Everyone);
/// The same without waiting for the disk: it outlasts the program, but a power cut may damage it.
bool WriteFileQuickly(const std::filesystem::path& path, std::string_view content, Access access);

/// Whether a name given by data stays below the folder it is looked up in: no "..", no scheme, not absolute.
bool IsSafePath(std::string_view path);

}  // namespace Engine
