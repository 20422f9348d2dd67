/*
 * Keeps a writable copy of a new player's shipped data and reads or writes whole files at once.
 * Reading the player's data first makes the default copy where it is missing, then reads the file
 * in use, which may be a different one.
 */
#include "game/persistence/JsonFilesManager.h"

#include <fstream>
#include <iterator>

namespace KT::Model::Persistence {

// The default path is built from `_persistentDataPath`, so that member has to stay declared before
// `_userDataJsonPath`.
JsonFilesManager::JsonFilesManager(Path streamingAssetsPath, Path persistentDataPath)
    : _streamingAssetsPath(std::move(streamingAssetsPath)),
      _persistentDataPath(std::move(persistentDataPath)),
      _userDataJsonPath(GetDefaultUserDataJsonPath()) {}

JsonFilesManager& JsonFilesManager::UseTestUserDataJsonWithName(Path testUserDataPath) {
  _userDataJsonPath = std::move(testUserDataPath);
  return *this;
}

std::string JsonFilesManager::GetUserDataJsonContents() const {
  CreateDefaultUserDataFileIfNeeded();
  return ReadFileContents(_userDataJsonPath);
}

// Works on the default path even when another file is in use, and leaves an existing copy as it
// is.
void JsonFilesManager::CreateDefaultUserDataFileIfNeeded() const {
  const Path path = GetDefaultUserDataJsonPath();
  if (!std::filesystem::exists(path)) SaveJsonFile(path, GetInitialUserDataJsonContents());
}

void JsonFilesManager::SaveJsonFile(const Path& jsonFileName, const std::string& contents) const {
  std::ofstream file;
  // Set before opening, so that a failed open throws as well as a failed write.
  file.exceptions(std::ios::failbit | std::ios::badbit);
  // An absolute name replaces the folder.
  file.open(_persistentDataPath / jsonFileName, std::ios::binary | std::ios::trunc);
  file << contents;
  // Closed by hand because the last flush can fail, and the destructor would not report that.
  file.close();
}

std::string JsonFilesManager::ReadFileContents(const Path& filePath) {
  std::ifstream file(filePath, std::ios::binary);
  if (!file) throw std::runtime_error("File: " + filePath.string() + " not found!");
  return {std::istreambuf_iterator<char>(file), {}};
}

}  // namespace KT::Model::Persistence
