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

  JsonFilesManager();

  /// Changes the file in use for the player's data.
  JsonFilesManager& UseTestUserDataJsonWithName(Path testUserDataPath);

  Path GetJsonDataPath() const;
  /// The client ships one configuration, which the practice backend hands out too.
  Path GetGameDataJsonPath() const;
  Path GetInitialUserDataJsonPath() const { return GetJsonDataPath() / DefaultUserDataJsonFileName; }
  const Path& GetDefaultUserDataJsonPath() const { return _defaultUserDataJsonPath; }
  const Path& GetUserDataJsonPath() const { return _userDataJsonPath; }

  std::string GetGameDataJsonContents() const { return ReadFileContents(GetGameDataJsonPath().string()); }
  std::string GetInitialUserDataJsonContents() const {
    return ReadFileContents(GetInitialUserDataJsonPath().string());
  }
  /// Makes the default copy first, where there is none.
  std::string GetUserDataJsonContents() const;

  void CreateDefaultUserDataFileIfNeeded() const;
  void SaveUserData(const std::string& userDataContent) const {
    SaveJsonFile(_userDataJsonPath, userDataContent);
  }
  /// A relative name stands in the folder for files that last.
  void SaveJsonFile(const Path& jsonFileName, const std::string& contents) const;
  void DeleteUserData() const { DeleteJsonFile(_userDataJsonPath); }
  static void DeleteJsonFile(const Path& jsonFilePath) { std::filesystem::remove(jsonFilePath); }

  /// From a file or an address; the latter blocks until it is fetched.
  static std::string ReadFileContents(const std::string& filePath);

 private:
  Path _defaultUserDataJsonPath;
  Path _userDataJsonPath;
};

}  // namespace KT::Model::Persistence
