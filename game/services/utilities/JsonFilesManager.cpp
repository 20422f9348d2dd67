#include "game/services/utilities/JsonFilesManager.h"

#include "engine/core/Files.h"
#include "engine/net/Download.h"

namespace KT::Model::Persistence {

JsonFilesManager::JsonFilesManager()
    : _defaultUserDataJsonPath(Engine::Folders::Get().Persistent / DefaultUserDataJsonFileName),
      _userDataJsonPath(_defaultUserDataJsonPath) {}

JsonFilesManager& JsonFilesManager::UseTestUserDataJsonWithName(Path testUserDataPath) {
  _userDataJsonPath = std::move(testUserDataPath);
  return *this;
}

JsonFilesManager::Path JsonFilesManager::GetJsonDataPath() const {
  return Engine::Folders::Get().Assets / "json";
}

JsonFilesManager::Path JsonFilesManager::GetGameDataJsonPath() const {
  return Engine::Folders::Get().Assets / "practice" / DefaultGameDataJsonFileName;
}

std::string JsonFilesManager::GetUserDataJsonContents() const {
  CreateDefaultUserDataFileIfNeeded();
  return ReadFileContents(_userDataJsonPath.string());
}

void JsonFilesManager::CreateDefaultUserDataFileIfNeeded() const {
  if (std::filesystem::exists(_defaultUserDataJsonPath)) return;
  SaveJsonFile(_defaultUserDataJsonPath, GetInitialUserDataJsonContents());
}

void JsonFilesManager::SaveJsonFile(const Path& jsonFileName, const std::string& contents) const {
  // An absolute name replaces the folder.
  const Path path = Engine::Folders::Get().Persistent / jsonFileName;
  if (!Engine::WriteFile(path, contents))
    throw std::runtime_error("File: " + path.string() + " can't be written!");
}

std::string JsonFilesManager::ReadFileContents(const std::string& filePath) {
  if (filePath.find("://") != std::string::npos) {
    const Engine::Download download(filePath);
    download.Finish();
    if (!download.GetError().empty())
      throw std::runtime_error("File: " + filePath + ": " + download.GetError());
    return download.GetContent();
  }
  if (auto contents = Engine::ReadFile(filePath)) return *std::move(contents);
  throw std::runtime_error("File: " + filePath + " not found!");
}

}  // namespace KT::Model::Persistence
