#include "game/assets/BundleCatalog.h"

#include "engine/core/Enums.h"
#include "engine/core/Files.h"
#include "engine/core/Text.h"
#include "engine/net/Uri.h"
#include "engine/resources/Bundles.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/core/Log.h"
#include "framework/core/text/Format.h"

namespace KT {

using namespace Quarrow::Attributes;
using Quarrow::AssetVersioning::AssetVersioningData;

namespace {

std::filesystem::path GetShippedPath(const std::string& file) {
  return std::filesystem::absolute(Engine::Folders::Get().Assets / file);
}

/// Hands the object in a file of the app to `read`. What goes wrong is logged, and the game goes on without.
template <class Read>
void ReadShippedJson(const std::string& file, Read read) {
  try {
    std::optional<std::string> text = Engine::ReadFile(GetShippedPath(file));
    if (!text) throw Engine::FormatError("It can't be read.");
    read(*JsonAttrParser().ParseString(*std::move(text))->AsDic());
  } catch (const std::exception& exception) {
    Engine::Console::Write(Engine::LogKind::Message, file + ": " + exception.what());
  }
}

std::string GetPlatformFolder(BuildPlatform platform) {
  if (platform == BuildPlatform::IOS) return "ios";
  const std::string folder = "android_" + Engine::ToLower(BMUrls::GetBestTextureFormatSupport());
  if (platform != BuildPlatform::Android) {
    LOG_W(
        Quarrow::Utils::Format("Unsupported targetted platform for asset bundles '{0}'. Defaulting to '{1}'.",
                               Engine::GetEnumName(platform), folder));
  }
  return folder;
}

}  // namespace

KivaData KivaData::Load() {
  KivaData data;
  ReadShippedJson("json/kivaData.json", [&](const AttrDic& file) {
    data = {file.Get<std::string>("client"), file.Get<std::string>("project")};
  });
  return data;
}

std::string KivaData::ClientToPath(std::string client) {
  std::ranges::replace_if(
      client, [](char letter) { return letter == '.' || letter == ','; }, '_');
  return client;
}

void BundleCatalog::LoadBundleJsonFile() {
  _shipped.Clear();
  ReadShippedJson("json/localBundlesJsonKiva.json", [this](const AttrDic& file) {
    for (const auto& element : file.Get("bundles")->AsList()->GetElements()) {
      const auto row = element->AsDic();
      for (const char* key : {"bundleName", "bundleVersion", "bundleCRC", "bundleClient"}) {
        if (!row->ContainsKey(key)) throw Engine::FormatError(std::string("A bundle lacks its ") + key);
      }
      _shipped.Add(row->Get<std::string>("bundleName"), {.Client = row->Get<std::string>("bundleClient"),
                                                         .Version = row->Get<int>("bundleVersion"),
                                                         .CRC = row->Get<std::uint32_t>("bundleCRC")});
    }
  });
}

void BundleCatalog::Initialize(const std::string& baseUrl, Versions versions, BuildPlatform platform) {
  _kivaPort = GetPlatformFolder(platform);
  _downloadRootUrl = baseUrl + _kivaPort;
  _versions = std::move(versions);
}

std::string BundleCatalog::FormatUrl(const std::string& bundleName) const {
  const std::string file = bundleName + kBundleSuffix;
  // The folders in a name belong to the address only.
  const std::string name = bundleName.substr(bundleName.rfind('/') + 1);
  const AssetVersioningData row = _versions[name];
  if (IsLocalBundleVersion(name, row.Version, row.Client))
    return GetShippedPath(_kivaPort + '/' + file).string();

  const std::string url = Quarrow::Utils::Format("{0}/v{1}/{2}/{3}", _downloadRootUrl,
                                                 KivaData::ClientToPath(row.Client), row.Version, file);
  const auto parsed = Engine::Uri::TryParse(url);
  return parsed ? parsed->ToString() : url;
}

std::optional<std::vector<std::string>> BundleCatalog::GetDependList(const std::string& bundleName) const {
  const auto find = [this](const std::string& name) {
    const AssetVersioningData* row = _versions.Find(name);
    if (!row) LOG_E("Cannot find parent bundle [" + name + "], Please check your bundle config.");
    return row;
  };
  std::vector<std::string> parents;
  for (const AssetVersioningData* row = find(bundleName); row && !row->Parent.empty();) {
    const std::string& parent = row->Parent;
    if (std::ranges::count(parents, parent) > 0) return std::nullopt;
    row = find(parent);
    if (row) parents.insert(parents.begin(), parent);
  }
  return parents;
}

bool BundleCatalog::IsLocalBundleVersion(const std::string& bundleName, int version,
                                         const std::string& client) const {
  const AssetVersioningData* copy = _shipped.Find(bundleName);
  return copy && _versions.ContainsKey(bundleName) && copy->Version == version && copy->Client == client;
}

bool BundleCatalog::IsCachedOrLocal(const std::string& bundleName) const {
  const auto isOnDevice = [this](const std::string& name) {
    const AssetVersioningData row = _versions[name];
    return IsLocalBundleVersion(name, row.Version, row.Client) ||
           Engine::BundleCache::Get().Has(name + kBundleSuffix, row.Version);
  };
  const auto parents = GetDependList(bundleName);
  return parents && std::ranges::all_of(*parents, isOnDevice) && isOnDevice(bundleName);
}

bool BundleCatalog::BundleIsParent(const std::string& bundleName) const {
  return std::any_of(_versions.begin(), _versions.end(), [&](const auto& entry) {
    const auto& [name, row] = entry;
    return row.Parent == bundleName;
  });
}

}  // namespace KT
