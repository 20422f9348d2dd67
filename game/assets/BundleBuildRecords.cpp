#include "game/assets/BundleBuildRecords.h"

#include "engine/core/Enums.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/platform/PathsManager.h"

namespace KT {

using namespace Quarrow::Attributes;
namespace PathsManager = Quarrow::Utils::PathsManager;

namespace {

std::optional<std::string> FindValue(std::string_view name, BuildPlatform platform, std::string_view texfmt) {
  if (name == "TextureFmt") return std::string(texfmt);
  if (name == "Platform") return Engine::GetEnumName(platform);
  if (name == "DataPath") return PathsManager::DataPath();
  if (name == "PersistentDataPath") return PathsManager::PersistentDataPath();
  if (name == "StreamingAssetsPath") return PathsManager::StreamingAssetsPath();
  return std::nullopt;
}

}  // namespace

BMUrls::BMUrls() {
  for (const char* platform : {"WebPlayer", "Standalones", "IOS", "Android", "WP8"}) {
    downloadUrls[platform] = "";
    outputs[platform] = "$(DataPath)/../AssetBundle/$(Platform)";
  }
  outputs["Android"] += "_$(TextureFmt)";
}

std::string BMUrls::StandarizeTextureFormat(std::string_view word) {
  static constexpr std::pair<const char*, const char*> kFormats[] = {
      {"atitc", "ATC"}, {"atc", "ATC"},     {"dxt", "DXT"}, {"s3tc", "DXT"}, {"dxtc", "DXT"},
      {"pvr", "PVRTC"}, {"pvrtc", "PVRTC"}, {"etc", "ETC"}, {"etc1", "ETC"}, {"etc2", "ETC2"}};
  for (const auto& [spelling, format] : kFormats) {
    if (Engine::EqualIgnoringCase(word, spelling)) return format;
  }
  return {};
}

std::string BMUrls::GetInterpretedDownloadUrl(BuildPlatform platform, std::string_view texfmt) const {
  return BMUtility::InterpretPath(downloadUrls.at(Engine::GetEnumName(platform)), platform, texfmt);
}

std::string BMUrls::GetInterpretedOutputPath(BuildPlatform platform, std::string_view texfmt) const {
  return BMUtility::InterpretPath(outputs.at(Engine::GetEnumName(platform)), platform, texfmt);
}

std::string BMUrls::SerializeToString() const {
  return JsonAttrSerializer().SerializeString(*MakeDic({{"downloadUrls", Make<AttrDic>(downloadUrls)},
                                                        {"outputs", Make<AttrDic>(outputs)},
                                                        {"bundleTarget", static_cast<int>(bundleTarget)},
                                                        {"useEditorTarget", useEditorTarget},
                                                        {"downloadFromOutput", downloadFromOutput},
                                                        {"offlineCache", offlineCache},
                                                        {"androidSubTarget", androidSubTarget}}));
}

std::string BMUtility::InterpretPath(std::string_view path, BuildPlatform platform, std::string_view texfmt) {
  std::string result;
  while (!path.empty()) {
    const std::size_t close = path.starts_with("$(") ? path.find(')') : path.npos;
    const auto value =
        close == path.npos ? std::nullopt : FindValue(path.substr(2, close - 2), platform, texfmt);
    result += value ? std::string_view(*value) : path.substr(0, 1);
    path.remove_prefix(value ? close + 1 : 1);
  }
  return result;
}

}  // namespace KT
