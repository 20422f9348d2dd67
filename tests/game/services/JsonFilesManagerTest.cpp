#include "game/services/utilities/JsonFilesManager.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include "engine/core/Files.h"

namespace KT::Model::Persistence {
namespace {

TEST(JsonFilesManager, KeepsAWritableCopyOfTheFirstPlayerData) {
  const Engine::Folders before = Engine::Folders::Get();
  const std::filesystem::path root =
      std::filesystem::temp_directory_path() / ("json_files_" + std::to_string(getpid()));
  Engine::Folders::Set({root / "shipped", root / "lasting", root / "cache"});
  const std::string shipped = (root / "shipped/json/userData.json").string();

  JsonFilesManager files;
  EXPECT_THAT([&] { files.GetUserDataJsonContents(); },
              testing::ThrowsMessage<std::runtime_error>("File: " + shipped + " not found!"));
  files.SaveJsonFile(shipped, "first");
  EXPECT_EQ(files.GetUserDataJsonContents(), "first");
  files.SaveUserData("2");
  EXPECT_EQ(files.GetUserDataJsonContents(), "2");
  EXPECT_EQ(files.GetInitialUserDataJsonContents(), "first");
  EXPECT_EQ(files.ReadFileContents("file://" + shipped), "first");
  EXPECT_THROW(files.ReadFileContents("file://" + shipped + ".old"), std::runtime_error);

  files.DeleteUserData();
  files.SaveJsonFile("other.json", "other");
  files.UseTestUserDataJsonWithName(root / "lasting/other.json");
  EXPECT_EQ(files.GetUserDataJsonContents(), "other");
  EXPECT_EQ(files.ReadFileContents(files.GetDefaultUserDataJsonPath().string()), "first");

  std::filesystem::remove_all(root);
  Engine::Folders::Set(before);
}

}  // namespace
}  // namespace KT::Model::Persistence
