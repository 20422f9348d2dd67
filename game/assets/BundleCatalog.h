#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/assets/BundleBuildRecords.h"
#include "game/model/assets/AssetVersioningDictionary.h"

namespace KT {

/// What the app says about its own bundles.
struct KivaData {
  /// From "json/kivaData.json"; empty, with a line in the log, where that can't be read.
  static KivaData Load();
  /// "1.4.2" becomes "1_4_2".
  static std::string ClientToPath(std::string client);

  /// The version of the app that a bundle was built for, unless its row names another.
  std::string client;
  std::string project;
};

/// Knows which version of each bundle is wanted, which bundles it needs, and where it is found.
///
/// The game data says what is wanted. A copy that came with the app is taken where it has exactly that
/// version and client; everything else comes from the server.
class BundleCatalog {
 public:
  using Versions = Quarrow::AssetVersioning::AssetVersioningDictionary;

  static constexpr char kBundleSuffix[] = ".assetBundle";

  /// Reads the list of the copies that came with the app. A fault in it is logged, and the rows before it
  /// stay.
  void LoadBundleJsonFile();
  /// `baseUrl` ends with a slash.
  void Initialize(const std::string& baseUrl, Versions versions, BuildPlatform platform);

  const Versions& GetVersions() const { return _versions; }
  /// The folder that holds this platform's bundles, such as "android_etc".
  const std::string& GetKivaPort() const { return _kivaPort; }
  /// An address, or the path of the copy that came with the app.
  std::string FormatUrl(const std::string& bundleName) const;
  /// The bundles that must be there before this one, the topmost first. No value where they form a loop.
  std::optional<std::vector<std::string>> GetDependList(const std::string& bundleName) const;

  bool IsLocalBundleVersion(const std::string& bundleName, int version, const std::string& client) const;
  /// Whether the bundle and its parents can be had without the network.
  bool IsCachedOrLocal(const std::string& bundleName) const;
  bool BundleIsParent(const std::string& bundleName) const;

 private:
  std::string _kivaPort;
  std::string _downloadRootUrl;
  Versions _versions;
  Versions _shipped;
};

}  // namespace KT
