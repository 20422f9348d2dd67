#include "framework/services/hardware/EmptyDeviceInfo.h"
#include "game/assets/DownloadsQueue.h"
#include "game/model/GameData.h"
#include "tests/game/assets/BundlesFixture.h"
#include "tests/support/LoopbackServer.h"

namespace KT {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Testing::LoopbackServer;
using testing::StartsWith;

class DownloadManagerTest : public BundlesFixture {
 protected:
  /// Asks for a bundle and waits for the answer.
  std::string Fetch(const std::string& name) {
    DownloadManager::GetInstance().StartDownload(name, Note());
    EXPECT_TRUE(Testing::PollUntil([this] { RunFrames(1); }, [this] { return !journal.empty(); }));
    return TakeJournal().at(0);
  }
};

TEST_F(DownloadManagerTest, ThreeStartAtATimeByPriorityAndTheNewestFirst) {
  for (const char* name : {"a", "b", "c", "d"}) Ship(name);
  DownloadManager& downloads = Start();
  downloads.StartDownload("a", 5, Note());
  downloads.StartDownload("b", Note());
  downloads.StartDownload("c", 5, Note());
  downloads.StartDownload("d", Note());
  downloads.StartDownload("b", 9, Note("joined "));
  RunFrames(2);
  EXPECT_THAT(TakeJournal(), ElementsAre("c", "a", "d"));
  RunFrames(1);
  downloads.StartDownload("a", Note("again "));
  EXPECT_THAT(TakeJournal(), ElementsAre("joined b", "b", "again a"));
  EXPECT_EQ(DownloadManager::GetGOWithLinkedBehaviours(downloads.GetWWW("a"), "a")->GetName(), "a");
  EXPECT_EQ(BundleCatalog::Versions::GetDefaultClient(), "2.0");
}

TEST_F(DownloadManagerTest, ParentsArriveFirstAndTheirFailureIsTheirChildrens) {
  List("middle", "root");
  List("child", "middle");
  List("absent");
  List("orphan", "absent");
  for (const char* name : {"root", "middle", "child", "orphan"}) Ship(name);
  DownloadManager& downloads = Start();
  EXPECT_TRUE(downloads.IsCachedOrLocal("child"));
  EXPECT_FALSE(downloads.IsCachedOrLocal("orphan"));

  downloads.StartDownload("child", Note());
  downloads.StartDownload("root", Note("root, for "));
  RunFrames(3);
  EXPECT_TRUE(downloads.GetWWW("middle") && !downloads.GetWWW("child"));
  RunFrames(1);
  EXPECT_THAT(TakeJournal(), ElementsAre("root, for child", "child"));

  EXPECT_THAT(Fetch("orphan"),
              StartsWith("Download android_etc/v1_10_b/12/absent.assetBundle failed for 3 times.\nError: "));
  EXPECT_FALSE(downloads.IsDownloadingWWW("orphan"));
}

TEST_F(DownloadManagerTest, SomeNamesFailAtOnce) {
  List("hen", "egg");
  List("egg", "hen");
  DownloadManager& downloads = Start();
  for (const char* name : {"hen", "unlisted"}) downloads.StartDownload(name, Note());
  for (const char* name : {"http://elsewhere.test/icon", "/etc/icon", "../icon"}) {
    EXPECT_FALSE(downloads.WaitDownloadWithoutVersioning(name, 0, Note()).Step());
  }
  EXPECT_THAT(journal, AllOf(testing::SizeIs(5), Each(StartsWith("Error: Cannot download bundle ["))));
}

TEST_F(DownloadManagerTest, AServersBundleHasThreeAttemptsAndIsThenCached) {
  Ship("arena");
  versions.Set("arena", {.Client = "1.10,b", .Version = 13});
  const std::string archive = Pack("arena");
  int attempts = 0;
  const LoopbackServer server([&](const LoopbackServer::Request&) {
    attempts++;
    return LoopbackServer::Answer(attempts == 1 ? 500 : 200, attempts < 6 ? "Please log in" : archive);
  });
  DownloadManager& downloads = Start(server.GetUrl("statics/"));
  EXPECT_TRUE(DownloadManager::IsError(Fetch("arena")));
  EXPECT_FALSE(downloads.GetWWW("arena") || downloads.IsCachedOrLocal("arena"));
  EXPECT_EQ(Fetch("arena"), "arena");
  EXPECT_EQ(server.GetRequests().back().Target, "/statics/android_etc/v1_10_b/13/arena.assetBundle");

  const Engine::Ref arena = DownloadManager::GetGOWithLinkedBehaviours(downloads.GetWWW("arena"), "arena");
  downloads.DisposeAll();
  EXPECT_FALSE(arena || downloads.GetWWW("arena"));
  EXPECT_EQ(Fetch("arena"), "arena");
  EXPECT_EQ(server.GetRequests().size(), 6u);
}

TEST_F(DownloadManagerTest, ACallbackFindsItsBundleAndMayStopTheOthers) {
  for (const char* name : {"a", "b"}) Ship(name);
  DownloadManager& downloads = Start();
  downloads.StartDownload("a", Note());
  downloads.StartDownload("b", {this, [&](const std::string& name) {
                                  if (downloads.GetWWW(name)) downloads.StopAll();
                                }});
  RunFrames(4);
  EXPECT_THAT(journal, IsEmpty());
  EXPECT_FALSE(downloads.GetWWW("a"));
}

TEST_F(DownloadManagerTest, NothingStartsOnAFullDevice) {
  Ship("a");
  Quarrow::Hardware::EmptyDeviceInfo device;
  Start().Initialize("", versions, &device, 1, {this, [this] { journal.push_back("full"); }});
  DownloadManager::GetInstance().StartDownload("a", Note());
  RunFrames(3);
  device.StorageInfo->FreeStorage = 1;
  DownloadManager::GetInstance().SetIsLowStorageConditionMet(false);
  RunFrames(2);
  EXPECT_THAT(journal, ElementsAre("full", "a"));
}

TEST_F(DownloadManagerTest, EachListHearsOfItsOwnEnd) {
  for (const char* name : {"a", "b"}) Ship(name);
  List("absent");
  List("absent too");
  Start();
  const auto queue = [this](std::string list, const std::vector<std::string>& names) {
    DownloadsQueue::GetInstance().StartDownloadQueue(
        names, {this, [this, list] { journal.push_back(list + " done"); }},
        {this, [this, list](const std::string&) { journal.push_back(list + " failed"); }});
  };
  queue("first", {"a", "", "b", "a"});
  queue("second", {"b", "absent", "absent too"});
  RunFrames(10);
  queue("third", {"a"});
  EXPECT_THAT(journal, testing::UnorderedElementsAre("first done", "second failed", "third done"));
}

TEST_F(DownloadManagerTest, WhatTheBuildShipsIsFoundWithoutAServerOrACache) {
  Engine::Folders::Set({realFolders.Assets, folder / "data", "/dev/null/no folder"});
  DownloadManager& downloads = DownloadManager::GetInstance();
  Model::Game::GameData practice;
  practice.Load(Engine::ReadFile(realFolders.Assets / "practice/gamedata.json").value(), "1.0.0");
  downloads.Initialize("", practice.GetAssetVersioning(), nullptr);
  for (const auto& file : std::filesystem::directory_iterator(realFolders.Assets / "android_etc")) {
    EXPECT_TRUE(downloads.IsCachedOrLocal(file.path().stem().string())) << file.path();
  }
  EXPECT_EQ(Fetch("DRG_Emberling_01"), "DRG_Emberling_01");
}

TEST(BundleBuildRecordsTest, PlaceholdersAreFilledIn) {
  EXPECT_EQ(BMUtility::InterpretPath("$(Platform)_$(TextureFmt)/$(Other)$(", BuildPlatform::Android,
                                     BMUrls::StandarizeTextureFormat("S3TC")),
            "Android_DXT/$(Other)$(");
}

}  // namespace
}  // namespace KT
