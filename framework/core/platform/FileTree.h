#pragma once

#include <string>
#include <utility>
#include <vector>

#include "framework/core/collections/OrderedMap.h"

/// Whole folders of local files, for tools: found by wildcard, copied, compared, renamed.
namespace Quarrow::Utils::FileUtils {

/// Whether to go ahead with a source and its destination.
using OperationFilter = std::function<bool(const std::string& source, const std::string& destination)>;
/// Regular expressions and what replaces their matches, in this order.
using Replacements = std::vector<std::pair<std::string, std::string>>;

std::string CleanPath(std::string path);
/// The folder before the first "?" or "*".
std::string GetWildcardBasePath(const std::string& path);

struct Found {
  std::vector<std::string> Files;
  /// Where the search began, with a separator at its end; empty for a single file.
  std::string Folder;
};
/// What a file, a folder with all below it, or a wildcard means: "*" matches within a name, "**" in all
/// folders below as well.
Found Find(const std::string& src);

void Copy(const std::string& src, const std::string& dst, const OperationFilter& each = {});

/// The pairs, by source, that the filter takes: by default those whose files differ or that miss one.
OrderedMap<std::string, std::string> Compare(const std::string& src, const std::string& dst,
                                             const OperationFilter& op = {});
/// The same, leaving out what only the destination has.
OrderedMap<std::string, std::string> CompareSource(const std::string& src, const std::string& dst,
                                                   const OperationFilter& op = {});
/// Equal content; two missing files are equal.
bool CompareFiles(const std::string& path1, const std::string& path2);

std::string SetDefaultFileName(const std::string& path, const std::string& filename);
/// How `targetFile` is reached from the folder of `startFile`.
std::string MakeRelativePath(const std::string& startFile, const std::string& targetFile);

void ReplaceTextInFile(const std::string& path, const Replacements& repls);
/// Renames the files and folders below one whose names match the pattern.
void ReplaceFileNames(const std::string& path, const std::string& pattern, const Replacements& repls,
                      const OperationFilter& dlg = {});

}  // namespace Quarrow::Utils::FileUtils
