/*
 * Looks up the version of a bundle and lists the names with a copy on the device. The two list
 * methods split the names by `IsThumb`, so no name is in both, and they ask `hasCopy` only about
 * names of their own kind.
 */
#include "game/model/assets/AssetVersioningDictionary.h"

namespace Quarrow::AssetVersioning {

AssetVersioningData AssetVersioningDictionary::operator[](std::string_view name) const {
  const AssetVersioningData* data = Find(name);
  return data ? *data : AssetVersioningData{.Client = defaultClient, .Version = 1};
}

std::vector<std::string> AssetVersioningDictionary::GetLocalBundles(const HasCopy& hasCopy) const {
  std::vector<std::string> names;
  for (const auto& [name, data] : _data) {
    if (!IsThumb(name) && hasCopy(name, data)) names.push_back(name);
  }
  return names;
}

std::vector<std::string> AssetVersioningDictionary::GetLocalTextureNames(const HasCopy& hasCopy) const {
  static constexpr std::string_view folder = "/GUI/Thumbnails/";
  std::vector<std::string> names;
  for (const auto& [name, data] : _data) {
    if (!IsThumb(name) || !hasCopy(name, data)) continue;
    std::string& texture = names.emplace_back(name);
    // Both slashes go with the folder, so "a/GUI/Thumbnails/b_thumb" becomes "ab_thumb". Each
    // search starts from the front again, which also catches a match that an erasure has just
    // joined together.
    for (std::size_t place; (place = texture.find(folder)) != std::string::npos;)
      texture.erase(place, folder.size());
  }
  return names;
}

std::string AssetVersioningDictionary::ToString() const {
  std::string text = "EntityDictionary: AssetVersioningDictionary\n";
  for (const auto& [name, data] : _data) {
    const std::string row = name + " " + std::to_string(data.Version);
    text += "\tId: " + row + "\n\t" + row + "\n";
  }
  return text;
}

}  // namespace Quarrow::AssetVersioning
