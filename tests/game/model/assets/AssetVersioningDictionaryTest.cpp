/*
 * Fills a dictionary with asset names and checks how it sorts those with a local copy into bundles
 * and textures.
 */
#include "game/model/assets/AssetVersioningDictionary.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Quarrow::AssetVersioning {
namespace {

TEST(AssetVersioningDictionary, ListsWhatIsOnTheDevice) {
  AssetVersioningDictionary bundles;
  for (const char* name :
       {"tower", "/GUI/Thumbnails/tower_thumb", "dragon_portrait", "dragon_thumbs", "far"}) {
    bundles.Add(name, {});
  }
  const auto hasCopy = [](const std::string& name, const AssetVersioningData&) { return name != "far"; };
  // Endings decide: "_thumb" and "_portrait" mark textures, but "_thumbs" does not. Texture names
  // lose their folder, and both lists keep the order of adding.
  EXPECT_THAT(bundles.GetLocalBundles(hasCopy), testing::ElementsAre("tower", "dragon_thumbs"));
  EXPECT_THAT(bundles.GetLocalTextureNames(hasCopy), testing::ElementsAre("tower_thumb", "dragon_portrait"));
  // Reading an unknown name yields version 1 without adding an entry, so the count stays at 5.
  EXPECT_EQ(bundles["nothing"].Version, 1);
  EXPECT_EQ(bundles.GetCount(), 5);
}

}  // namespace
}  // namespace Quarrow::AssetVersioning
