/*
 * Follows thumbnails from a request to the widget that shows them. Bundles are shipped into a
 * temporary app, AssetManager asks DownloadManager for them, and RunFrames lets downloads and
 * fades advance. The journal holds the texts of the callbacks, so it also shows which requests
 * were never answered.
 */
#include "game/assets/AssetManager.h"

#include "engine/ui/widgets/Picture.h"
#include "game/assets/LoadingController.h"
#include "tests/game/assets/BundlesFixture.h"

namespace KT {
namespace {

using Engine::Picture;
using testing::ElementsAre;

class AssetManagerTest : public BundlesFixture {
 protected:
  AssetManagerTest() {
    for (const std::string name : {"red", "blue"})
      Ship(name, Pack(name, name + ".png", Engine::Texture(2, 2).EncodePng()));
    // This bundle holds a template instead of a texture, and "absent" is listed but never shipped,
    // which gives two different ways to fail.
    Ship("no picture");
    List("absent");
    Start();
  }
  Picture* AddPicture() { return Add<Picture>("picture", {}, 32, 48); }
  static int CountSpinners() { return static_cast<int>(Engine::FindAll<LoadingController>().size()); }

  AssetManager& assets = AssetManager::GetInstance();
};

TEST_F(AssetManagerTest, WidgetsThatStillWaitFadeIn) {
  Picture *first = AddPicture(), *second = AddPicture(), *removed = AddPicture(), *destroyed = AddPicture();
  assets.DownloadThumbnail(first, "red", Note(), /*showSpinner=*/true);
  for (Picture* picture : {second, removed, destroyed})
    assets.DownloadThumbnail(picture, "red", Note("joined "));
  // Two of the waiting widgets drop out before the download ends: one gives up its texture and one
  // no longer exists when the picture arrives.
  assets.RemoveUITexture(removed);
  Engine::Destroy(destroyed->GetObject());
  EXPECT_EQ(first->GetAlpha(), 0);
  ASSERT_EQ(CountSpinners(), 1);
  EXPECT_FLOAT_EQ(Engine::Find<LoadingController>()->GetTransform().GetLocalScale().X, 0.5f);

  RunFrames(5);
  EXPECT_TRUE(first->GetTexture() && second->GetTexture() && !removed->GetTexture());
  EXPECT_EQ(second->GetAlpha(), 1);
  EXPECT_EQ(CountSpinners(), 0);
  assets.DownloadThumbnail(removed, "red", Note());
  EXPECT_EQ(removed->GetAlpha(), 1);
  // Nothing starts with "joined ", so widgets that join a running download get the picture but no
  // callback. The plain "red" comes from the later request, which the cache answers.
  EXPECT_THAT(journal, ElementsAre("Downloaded red", "red"));
}

TEST_F(AssetManagerTest, AWidgetShowsWhatItAskedForLast) {
  assets.PreDownloadThumbnail("red", Note());
  RunFrames(3);
  // Downloading ahead fetches the bundle but does not make a thumbnail of it.
  EXPECT_FALSE(assets.IsThumbnailCached("red"));
  Picture* picture = AddPicture();
  assets.DownloadThumbnail(picture, "blue");
  assets.DownloadThumbnail(picture, "red");
  RunFrames(5);
  EXPECT_TRUE(assets.IsThumbnailCached("blue"));
  EXPECT_EQ(picture->GetTexture(), assets.GetDownloadedTexture("red"));

  // An alpha that the screen has chosen stays.
  picture->SetAlpha(0.5f);
  assets.DownloadThumbnail(picture, "blue");
  EXPECT_EQ(picture->GetAlpha(), 0.5f);
}

TEST_F(AssetManagerTest, AWidgetThatIsUsedAgainWhileItFadesInHidesItsLastPicture) {
  Picture* picture = AddPicture();
  assets.DownloadThumbnail(picture, "red");
  // Stops at the first frame with a texture, so that the fade has begun but is not over.
  for (int i = 0; i < 5 && !picture->GetTexture(); i++) RunFrames(1);
  ASSERT_TRUE(picture->GetTexture());
  assets.DownloadThumbnail(picture, "blue");
  RunFrames(1);
  // If blue were ready already, the alpha below would say nothing about the waiting time.
  ASSERT_FALSE(assets.IsThumbnailCached("blue"));
  EXPECT_EQ(picture->GetAlpha(), 0);
}

TEST_F(AssetManagerTest, AFailedOrStoppedPictureCanBeAskedForAgain) {
  Picture* picture = AddPicture();
  assets.DownloadThumbnail(picture, "absent", Note(), /*showSpinner=*/true);
  RunFrames(6);
  EXPECT_EQ(CountSpinners(), 0);
  assets.DownloadThumbnail(picture, "absent");
  EXPECT_TRUE(DownloadManager::GetInstance().IsDownloadingWWW("absent"));

  assets.DownloadThumbnail(picture, "red", Note("stopped "));
  DownloadManager::GetInstance().StopAll();
  assets.DownloadThumbnail(picture, "red", Note());
  RunFrames(3);
  // Neither the failed request nor the stopped one calls back, and neither blocks the next request
  // for its picture.
  EXPECT_THAT(journal, ElementsAre("Downloaded red"));
}

TEST_F(AssetManagerTest, ABundleWithoutItsTextureIsAnErrorOnce) {
  for (int i = 0; i < 2; i++) {
    assets.DownloadThumbnail(AddPicture(), "no picture", Note(), /*showSpinner=*/true);
    RunFrames(3);
  }
  // The second round adds no text, but its spinner has to go as well.
  EXPECT_THAT(journal, ElementsAre(testing::StartsWith("Error: Asset  Name: no pictureURL :")));
  EXPECT_EQ(CountSpinners(), 0);
}

}  // namespace
}  // namespace KT
