#include <gmock/gmock.h>

#include <fstream>

#include "engine/platform/Platform.h"
#include "engine/resources/Preferences.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/storage/AttrStorages.h"
#include "framework/core/Log.h"
#include "framework/core/platform/BackendEnvironment.h"
#include "framework/core/platform/FileTree.h"
#include "framework/core/platform/FileUtils.h"
#include "framework/core/platform/NativeUtils.h"

namespace Quarrow {
namespace {

namespace fs = std::filesystem;
using namespace Utils;
using testing::ElementsAre;

class FilesTest : public testing::Test {
 protected:
  FilesTest() : before(Engine::Folders::Get()) {
    char name[] = "/tmp/files-test-XXXXXX";
    folder = mkdtemp(name);
    Engine::Folders::SetBelow(folder);
  }
  ~FilesTest() override {
    Engine::Preferences::AwaitDisk();
    Engine::Folders::Set(before);
    fs::remove_all(folder);
  }
  std::string Path(const std::string& name) const { return folder + "/" + name; }

  Engine::Folders before;
  std::string folder;
};

TEST_F(FilesTest, AreWrittenReadAndCopied) {
  FileUtils::WriteAllText(Path("a/b/c.txt"), "\xEF\xBB\xBFtext");
  EXPECT_EQ(FileUtils::ReadAllText(Path("a/b/c.txt")), "text");
  EXPECT_EQ(FileUtils::FileSize(Path("a/b/c.txt")), 7);
  EXPECT_THROW(FileUtils::CreateFile(Path("a/b/c.txt"), false), IOError);
  EXPECT_THROW(FileUtils::WriteAllText("http://localhost/x", ""), IOError);
  EXPECT_FALSE(FileUtils::CopyFile(Path("a/b/c.txt"), Path("a/b/c.txt"), false));
  EXPECT_TRUE(FileUtils::CopyFile("file://" + Path("a/b/c.txt"), Path("copy.txt"), true));
  EXPECT_FALSE(FileUtils::CopyFile("file://" + Path("missing"), Path("copy.txt"), true))
      << "a failed download";
  EXPECT_EQ(FileUtils::ReadAllText(Path("copy.txt")), "text") << "leaves the target alone";
  EXPECT_FALSE(FileUtils::ExistsFile("file://" + Path("missing")));
  EXPECT_FALSE(FileUtils::DeleteDirectory("file://" + folder));
  EXPECT_EQ(FileUtils::Combine("http://host/a/b", "../c"), "http://host/c");

  std::string zeros(600, 'x');
  zeros[511] = zeros[512] = '\0';
  FileUtils::WriteAllText(Path("binary"), zeros);
  EXPECT_FALSE(FileUtils::IsBinary(Path("binary")));
  zeros[510] = '\0';
  FileUtils::WriteAllText(Path("binary"), zeros);
  EXPECT_TRUE(FileUtils::IsBinary(Path("binary")));
}

TEST_F(FilesTest, AreReadInTheEncodingThatTheirMarkNames) {
  using namespace std::string_literals;
  for (const std::string& bytes : {"\xFF\xFE\xE9\0\x3D\xD8\x09\xDC"s, "\xFE\xFF\0\xE9\xD8\x3D\xDC\x09"s,
                                   "\xFF\xFE\0\0\xE9\0\0\0\x09\xF4\x01\0"s}) {
    FileUtils::WriteAllText(Path("wide.txt"), bytes);
    EXPECT_EQ(FileUtils::ReadAllText(Path("wide.txt")), "é\U0001F409");
  }
}

TEST_F(FilesTest, AreFoundComparedAndRenamed) {
  for (const char* name : {"src/a.txt", "src/b.dat", "src/deep/c.txt"})
    FileUtils::WriteAllText(Path(name), name);
  EXPECT_THAT(FileUtils::Find(Path("src/*.txt")).Files, ElementsAre(Path("src/a.txt")));
  EXPECT_THAT(FileUtils::Find(Path("src/**.txt")).Files,
              ElementsAre(Path("src/a.txt"), Path("src/deep/c.txt")));
  EXPECT_THAT(FileUtils::Find("*.txt").Files, ElementsAre());
  EXPECT_EQ(FileUtils::GetWildcardBasePath("dir/sub/*.txt"), "dir/sub");
  EXPECT_EQ(FileUtils::GetWildcardBasePath("*.txt"), "");

  FileUtils::Copy(Path("src"), Path("dst"));
  EXPECT_TRUE(FileUtils::Compare(Path("src"), Path("dst")).IsEmpty());
  FileUtils::WriteAllText(Path("dst/a.txt"), "changed");
  FileUtils::WriteAllText(Path("dst/new"), "");
  const auto different = FileUtils::Compare(Path("src"), Path("dst"));
  EXPECT_EQ(different.GetCount(), 2);
  EXPECT_EQ(*different.Find(Path("src/a.txt")), Path("dst/a.txt"));
  EXPECT_EQ(*different.Find(Path("src/new")), Path("dst/new"));

  FileUtils::ReplaceFileNames(Path("dst"), "*", {{"deep", "far"}, {"\\.txt$", ".text"}});
  EXPECT_TRUE(FileUtils::ExistsFile(Path("dst/far/c.text")));

  EXPECT_EQ(FileUtils::MakeRelativePath("a/b/c.txt", "a/d/e.txt"), "../d/e.txt");
  EXPECT_EQ(FileUtils::MakeRelativePath("a/b", "/x/y"), "/x/y");
}

TEST_F(FilesTest, StoragesKeepTreesAndRepairEachOther) {
  using namespace Attributes;
  const auto tree = Make<AttrDic>();
  tree->SetValue("name", "a \"quoted\" \\ text");

  FileAttrStorage files(Path("storage")), same(Path("storage"));
  EXPECT_THAT(files.GetStoredKeys(), ElementsAre());
  same.Save("x", *tree);
  same.Save("below/y", *tree);
  EXPECT_THAT(files.GetStoredKeys(), ElementsAre("x"));
  EXPECT_TRUE(Attr::Equals(files.Load("x"), tree));
  EXPECT_EQ(fs::status(Path("storage/x")).permissions() & fs::perms::all,
            fs::perms::owner_read | fs::perms::owner_write);
  EXPECT_THROW(files.Load("../x"), Engine::ArgumentError);

  PlayerPrefsAttrStorage volatileStorage("v_");
  const auto persistent = std::make_shared<PersistentAttrStorage>("device", "");
  TransitionAttrStorage both(volatileStorage, persistent);
  EXPECT_TRUE(Attr::IsNullOrEmpty(both.Load("login")));
  both.Save("login", *tree);
  EXPECT_TRUE(Attr::Equals(PersistentAttrStorage("device", "").Load("login"), tree));
  Engine::Preferences::Get().SetText("v_login", "{\"name\": tru");
  EXPECT_TRUE(Attr::Equals(both.Load("login"), tree)) << "a damaged text is read from its copy";
  EXPECT_TRUE(Attr::Equals(volatileStorage.Load("login"), tree)) << "and repaired";

  persistent->Dispose();
  EXPECT_THROW(both.Save("login", *Make<AttrDic>()), Engine::NullReferenceError);
  EXPECT_TRUE(Attr::Equals(both.Load("login"), tree)) << "what one refuses is undone in the other";
}

TEST_F(FilesTest, TheEnvironmentIsSelectedOrTheDefault) {
  using namespace Base;
  if (!DebugUtils::IsDebugBuild()) GTEST_SKIP() << "Players have no choice.";
  const std::vector<Environment> list = {{"Development", "http://dev", EnvironmentType::Development},
                                         {"QA", "http://qa", EnvironmentType::QA}};
  PersistentBackendEnvironmentStorage storage("Production", "Development");
  const BackendEnvironment environment(list, storage);
  EXPECT_EQ(environment.GetUrl(), "http://dev");
  storage.SetSelected("QA");
  EXPECT_EQ(environment.GetEnvironment().Type, EnvironmentType::QA);
  storage.SetSelected("Unknown");
  EXPECT_EQ(environment.GetUrl(), "http://dev");
  EXPECT_EQ(environment.GetUrl("Production"), "");
  EXPECT_THROW(BackendEnvironment({list[0], list[0]}, storage), Engine::DuplicateKeyError);
}

TEST(NativeUtils, OpensOnlyWhatPlayersWouldOpen) {
  std::vector<std::string> opened;
  Engine::SetUrlOpener([&opened](const std::string& url) { return opened.push_back(url), true; });
  NativeUtils::OpenStore("com.example.game");
  NativeUtils::OpenUrl("https://example.com/a b;c");
  NativeUtils::OpenUrl("file:///etc/passwd");
  NativeUtils::OpenApp("com.example.missing");
  Engine::SetUrlOpener({});
  EXPECT_FALSE(NativeUtils::IsInstalled("com.example.missing"));
  EXPECT_THAT(opened, ElementsAre("market://details?id=com.example.game", "https://example.com/a b;c"));
}

}  // namespace
}  // namespace Quarrow
