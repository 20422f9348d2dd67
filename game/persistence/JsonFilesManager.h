#pragma once

#include <filesystem>
#include <string>

namespace KT::Model::Persistence {

/// The documents that ship with the client, for tools that play without a backend: the configuration, and the
/// data of a new player with a copy that can be changed. What can't be read or written throws.
class JsonFilesManager {
 public:
  using Path = std::filesystem::path;

  static constexpr char DefaultGameDataJsonFileName[] = "gamedata.json";
  static constexpr char DefaultUserDataJsonFileName[] = "userData.json";

  /// The folder of shipped files, whose "json" folder is read, and the one for files that the client writes.
  JsonFilesManager(Path streamingAssetsPath, Path persistentDataPath);

  /// Changes the file in use for the player's data.
  JsonFilesManager& UseTestUserDataJsonWithName(Path testUserDataPath);

  Path GetJsonDataPath() const { return _streamingAssetsPath / "json"; }
  Path GetGameDataJsonPath() const { return GetJsonDataPath() / DefaultGameDataJsonFileName; }
  Path GetInitialUserDataJsonPath() const { return GetJsonDataPath() / DefaultUserDataJsonFileName; }
  Path GetDefaultUserDataJsonPath() const { return _persistentDataPath / DefaultUserDataJsonFileName; }
  const Path& GetUserDataJsonPath() const { return _userDataJsonPath; }

  std::string GetGameDataJsonContents() const { return ReadFileContents(GetGameDataJsonPath()); }
  std::string GetInitialUserDataJsonContents() const {
    return ReadFileContents(GetInitialUserDataJsonPath());
  }
  /// Makes the default copy first, where there is none.
  std::string GetUserDataJsonContents() const;

  void CreateDefaultUserDataFileIfNeeded() const;
  void SaveUserData(const std::string& userDataContent) const {
    SaveJsonFile(_userDataJsonPath, userDataContent);
  }
  /// A relative name stands in the folder for files that the client writes.
  void SaveJsonFile(const Path& jsonFileName, const std::string& contents) const;
  void DeleteUserData() const { DeleteJsonFile(_userDataJsonPath); }
  static void DeleteJsonFile(const Path& jsonFilePath) { std::filesystem::remove(jsonFilePath); }

  static std::string ReadFileContents(const Path& filePath);

 private:
  Path _streamingAssetsPath;
  Path _persistentDataPath;
  Path _userDataJsonPath;
};

}  // namespace KT::Model::Persistence
