/*
 * Turns a path, folder or wildcard into a sorted list of files and works on that list. `Find` also
 * returns the folder where the search began, and `Mirror` swaps that folder for another root,
 * which is how copying and comparing pair up two trees. Renaming walks the folders itself, since
 * paths change under it as it goes. The filters passed in are asked before a file is copied or
 * renamed, and they decide which pairs a comparison keeps.
 */
#include "framework/core/platform/FileTree.h"

#include <regex>

#include "engine/core/Enums.h"

#include "framework/core/platform/FileUtils.h"
#include "framework/core/text/StringUtils.h"

namespace Quarrow::Utils::FileUtils {
namespace {

namespace fs = std::filesystem;

constexpr char kSeparator = fs::path::preferred_separator;

std::vector<std::string> Search(const std::string& folder, const std::string& pattern, bool isDeep) {
  std::vector<std::string> files;
  // The pattern is held against the bare file name, so folder names on the way down play no part
  // in the match.
  const auto take = [&](const fs::directory_entry& entry) {
    if (entry.is_regular_file() && GlobMatch(pattern, entry.path().filename().string())) {
      files.push_back(entry.path().string());
    }
  };
  if (isDeep) {
    for (const auto& entry : fs::recursive_directory_iterator(folder)) take(entry);
  } else {
    for (const auto& entry : fs::directory_iterator(folder)) take(entry);
  }
  // Directory iterators promise no order; sorting makes results repeatable.
  std::sort(files.begin(), files.end());
  return files;
}

/// Where a found file stands in the other tree.
std::string Mirror(const std::string& file, const std::string& from, const std::string& to) {
  // `from` has to end with a separator, so that the rest is relative: "/a/b/c.txt" from "/a/" to
  // "/x" combines "/x" with "b/c.txt". An empty `from` means a single file, and then `to` is
  // already the full destination.
  const bool isBelow = !from.empty() && file.starts_with(from);
  return isBelow ? Combine(to, file.substr(from.size())) : to;
}

std::string Rename(std::string name, const std::vector<std::pair<std::regex, std::string>>& replacements) {
  // Each expression works on what the one before it produced, so their order matters.
  for (const auto& [pattern, replacement] : replacements)
    name = std::regex_replace(name, pattern, replacement);
  return name;
}

void RenameBelow(const std::string& path, const std::string& pattern,
                 const std::vector<std::pair<std::regex, std::string>>& replacements,
                 const OperationFilter& dlg) {
  // All entries are listed before the first rename, because an iterator may or may not see changes
  // made to its folder meanwhile.
  std::vector<fs::path> files, folders;
  for (const auto& entry : fs::directory_iterator(path)) {
    (entry.is_directory() ? folders : files).push_back(entry.path());
  }
  const auto move = [&](const fs::path& old) {
    const fs::path renamed = old.parent_path() / Rename(old.filename().string(), replacements);
    if (renamed == old) return old;
    // An empty path tells the loop over folders that the filter refused; an unchanged name returns
    // the old path and never asks the filter.
    if (dlg && !dlg(old.string(), renamed.string())) return fs::path();
    fs::rename(old, renamed);
    return renamed;
  };
  for (const fs::path& file : files) {
    if (GlobMatch(pattern, file.filename().string())) move(file);
  }
  // Folders are renamed before their contents, so the descent has to go on from the path that
  // `move` returned; the old one no longer exists.
  for (const fs::path& folder : folders) {
    // A folder that was refused its new name stays as it is, with all below it.
    const fs::path present = GlobMatch(pattern, folder.filename().string()) ? move(folder) : folder;
    if (!present.empty()) RenameBelow(present.string(), pattern, replacements, dlg);
  }
}

OrderedMap<std::string, std::string> Compare(const std::string& src, std::string dst, bool checkDst,
                                             const OperationFilter& filter) {
  // The filter says which pairs to keep, so the default is true for files that differ.
  const auto op =
      filter ? filter : [](const std::string& a, const std::string& b) { return !CompareFiles(a, b); };
  OrderedMap<std::string, std::string> pairs;
  const Found sources = Find(src);
  for (const std::string& file : sources.Files) {
    const std::string destination = Mirror(file, sources.Folder, dst);
    if (op(file, destination)) pairs[file] = destination;
  }
  // Without a source folder, as with a single file, there is no root to map destination files back
  // to, so the second pass is left out.
  if (sources.Folder.empty() || !checkDst) return pairs;

  if (ExistsDirectory(dst) && IsWildcard(src)) {
    dst = Combine(dst, src.substr(std::min(src.size(), GetWildcardBasePath(src).size() + 1)));
  }
  const Found destinations = Find(dst);
  for (const std::string& file : destinations.Files) {
    const std::string source = Mirror(file, destinations.Folder, sources.Folder);
    // A file on both sides can reach the filter in both passes; pairs are stored by source, so the
    // same source path holds one entry.
    if (op(source, file)) pairs[source] = file;
  }
  return pairs;
}

std::vector<std::string> SplitPath(const std::string& path) {
  std::vector<std::string> parts(1);
  for (const char c : path) {
    if (c == '/' || c == '\\') {
      parts.emplace_back();
    } else {
      parts.back() += c;
    }
  }
  // Only "." parts go. Empty parts stay, so "/a/./b" gives "", "a", "b", and the leading "" stands
  // for the root.
  std::erase(parts, ".");
  return parts;
}

}  // namespace

// Takes off every separator at the end, so the root "/" alone becomes an empty string.
std::string CleanPath(std::string path) {
  while (path.ends_with(kSeparator)) path.pop_back();
  return path;
}

std::string GetWildcardBasePath(const std::string& path) {
  const std::string clean = CleanPath(path);
  const std::size_t wildcard = clean.find_first_of("?*");
  if (wildcard == std::string::npos) return clean;
  const std::size_t separator = clean.rfind(kSeparator, wildcard);
  return separator == std::string::npos ? "" : clean.substr(0, separator);
}

Found Find(const std::string& src) {
  CheckLocalPath(src);
  if (ExistsFile(src)) return {{src}, {}};
  std::string folder = src, pattern = "*";
  bool isDeep = true;
  if (!ExistsDirectory(src)) {
    isDeep = src.find("**") != std::string::npos;
    folder = GetWildcardBasePath(src);
    pattern = src.substr(std::min(src.size(), folder.size() + 1));
    // Removes one star at a time until no two stand together, so "***" also ends as "*".
    for (std::size_t at; (at = pattern.find("**")) != std::string::npos;) pattern.erase(at, 1);
    if (pattern.empty()) pattern = "*";
  }
  // A missing folder is no error: the list is empty, and the folder comes back without a separator
  // added.
  if (folder.empty() || !ExistsDirectory(folder)) return {{}, folder};
  return {Search(folder, pattern, isDeep), CleanPath(folder) + kSeparator};
}

void Copy(const std::string& src, const std::string& dst, const OperationFilter& each) {
  CheckLocalPath(dst);
  const Found found = Find(src);
  for (const std::string& file : found.Files) {
    // For a single file `dst` is the target file itself; for a folder or wildcard it is the root
    // of the copied tree.
    const std::string target = Mirror(file, found.Folder, dst);
    if (!each || each(file, target)) CopyFile(file, target, true);
  }
}

OrderedMap<std::string, std::string> Compare(const std::string& src, const std::string& dst,
                                             const OperationFilter& op) {
  return Compare(src, dst, true, op);
}

OrderedMap<std::string, std::string> CompareSource(const std::string& src, const std::string& dst,
                                                   const OperationFilter& op) {
  return Compare(src, dst, false, op);
}

bool CompareFiles(const std::string& path1, const std::string& path2) {
  CheckLocalPath(path1);
  CheckLocalPath(path2);
  const bool exists = ExistsFile(path1);
  if (!exists || !ExistsFile(path2)) return exists == ExistsFile(path2);
  // Sizes are compared first, so files of different length are never read.
  return path1 == path2 || (FileSize(path1) == FileSize(path2) && ReadAllBytes(path1) == ReadAllBytes(path2));
}

std::string SetDefaultFileName(const std::string& path, const std::string& filename) {
  // A separator at the end marks a folder even if it doesn't exist yet.
  return ExistsDirectory(path) || path.ends_with(kSeparator) ? Combine(path, filename) : path;
}

std::string MakeRelativePath(const std::string& startFile, const std::string& targetFile) {
  if (startFile.empty() || targetFile.empty()) return {};
  if (startFile == targetFile) return fs::path(targetFile).filename().string();
  const std::vector<std::string> start = SplitPath(startFile), target = SplitPath(targetFile);
  // The last part of the shorter path is never compared, so at least the target's file name
  // remains. The lower bound of 1 keeps the subtraction from wrapping when a path has no parts
  // left.
  const std::size_t comparable = std::max<std::size_t>(1, std::min(start.size(), target.size())) - 1;
  std::size_t shared = 0;
  while (shared < comparable && Engine::EqualIgnoringCase(start[shared], target[shared])) shared++;
  if (shared == 0 && fs::path(targetFile).is_absolute()) return targetFile;
  std::string relative;
  // One ".." for each folder of the start beyond the shared ones; its file name doesn't count.
  // From "/a/b/c.txt" to "/a/d/e.txt", "" and "a" are shared, "b" costs one step up, and the
  // result is "../d/e.txt".
  for (std::size_t i = shared; i + 1 < start.size(); i++) relative += std::string("..") + kSeparator;
  for (std::size_t i = shared; i < target.size(); i++)
    relative += (i > shared ? std::string(1, kSeparator) : "") + target[i];
  return relative;
}

void ReplaceTextInFile(const std::string& path, const Replacements& repls) {
  std::string text = ReadAllText(path);
  for (const auto& [pattern, replacement] : repls)
    text = std::regex_replace(text, std::regex(pattern), replacement);
  // Writes even if nothing matched, and a byte order mark that `ReadAllText` dropped is not put
  // back.
  WriteAllText(path, text);
}

void ReplaceFileNames(const std::string& path, const std::string& pattern, const Replacements& repls,
                      const OperationFilter& dlg) {
  CheckLocalPath(path);
  // Compiling the expressions once serves the whole tree, and a malformed one throws before
  // anything has been renamed.
  std::vector<std::pair<std::regex, std::string>> replacements;
  for (const auto& [key, value] : repls) replacements.emplace_back(std::regex(key), value);
  RenameBelow(path, pattern, replacements, dlg);
}

}  // namespace Quarrow::Utils::FileUtils
