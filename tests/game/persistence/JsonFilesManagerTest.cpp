#include "game/persistence/JsonFilesManager.h"

#include <gmock/gmock.h>
#include <unistd.h>

namespace KT::Model::Persistence {
namespace {

TEST(JsonFilesManager, KeepsAWritableCopyOfTheFirstPlayerData) {
  const std::filesystem::path root =
      std::filesystem::temp_directory_path() / ("json_files_" + std::to_string(getpid()));
  std::filesystem::create_directories(root / "shipped/json");
  std::filesystem::create_directories(root / "written");
  JsonFilesManager files(root / "shipped", root / "written");
  EXPECT_THAT([&] { files.GetUserDataJsonContents(); },
              testing::ThrowsMessage<std::runtime_error>(
                  "File: " + (root / "shipped/json/userData.json").string() + " not found!"));

  files.SaveJsonFile(root / "shipped/json/userData.json", "first");
  EXPECT_EQ(files.GetUserDataJsonContents(), "first");
  files.SaveUserData("2");
  EXPECT_EQ(files.GetUserDataJsonContents(), "2");
  EXPECT_EQ(files.GetInitialUserDataJsonContents(), "first");

  files.DeleteUserData();
  files.SaveJsonFile("other.json", "other");
  files.UseTestUserDataJsonWithName(root / "written/other.json");
  EXPECT_EQ(files.GetUserDataJsonContents(), "other");
  EXPECT_EQ(files.ReadFileContents(files.GetDefaultUserDataJsonPath()), "first");
  std::filesystem::remove_all(root);
}

}  // namespace
}  // namespace KT::Model::Persistence
