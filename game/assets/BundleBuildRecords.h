#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

/// The records that describe how bundles are built. The running game uses only the platforms and the name of
/// the texture format.
namespace KT {

enum class BuildPlatform : int { WebPlayer = 0, Standalones = 1, IOS = 2, Android = 3, WP8 = 4 };
BOOST_DESCRIBE_ENUM(BuildPlatform, WebPlayer, Standalones, IOS, Android, WP8)

struct BMConfiger {
  bool compress = true;
  bool deterministicBundle = true;
  std::string bundleSuffix = "assetBundle";
  std::string buildOutputPath;
  bool useCache = true;
  bool useCRC = true;
  int downloadThreadsCount = 3;
  int downloadRetryTime = 2;
  int bmVersion = 1;
  bool useCustomBuildBundleProcedures = false;
  std::vector<std::string> buildBundleClasses;
};

/// Where the bundles of each platform are written and fetched, as templates for `BMUtility::InterpretPath`.
struct BMUrls {
  BMUrls();

  /// "ETC" for "etc1", whatever its case; empty for an unknown format.
  static std::string StandarizeTextureFormat(std::string_view word);
  static std::string GetBestTextureFormatSupport() { return StandarizeTextureFormat("etc"); }

  std::string GetInterpretedDownloadUrl(BuildPlatform platform, std::string_view texfmt) const;
  std::string GetInterpretedOutputPath(BuildPlatform platform, std::string_view texfmt) const;
  /// As JSON.
  std::string SerializeToString() const;

  /// By the name of the platform.
  std::map<std::string, std::string> downloadUrls;
  std::map<std::string, std::string> outputs;
  BuildPlatform bundleTarget = BuildPlatform::Standalones;
  bool useEditorTarget = true;
  bool downloadFromOutput = false;
  bool offlineCache = false;
  int androidSubTarget = 0;
};

namespace BMUtility {

/// Fills in "$(TextureFmt)", "$(Platform)", "$(DataPath)", "$(PersistentDataPath)" and
/// "$(StreamingAssetsPath)". Any other placeholder stays.
std::string InterpretPath(std::string_view path, BuildPlatform platform, std::string_view texfmt);

}  // namespace BMUtility

struct BundleData {
  std::string name;
  std::vector<std::string> includs;
  std::vector<std::string> dependAssets;
  std::vector<std::string> includeGUIDs;
  std::vector<std::string> dependGUIDs;
  std::vector<std::string> jsonDataAssetsGUIDS;
  bool sceneBundle = false;
  int priority = 0;
  std::string parent;
  std::vector<std::string> children;
};

struct BundleBuildState {
  bool PackageContainsLocalFile() const { return version == -1; }

  std::string bundleName;
  int version = -1;
  std::uint32_t crc = 0;
  std::int64_t size = -1;
  std::int64_t changeTime = -1;
  std::vector<std::string> lastBuildDependencies;
  int platform = -1;
  int androidSubTarget = -1;
};

}  // namespace KT
