#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "game/model/base/OrderedMap.h"

/// Which version of each downloadable asset bundle is the present one.
namespace Quarrow::AssetVersioning {

struct AssetVersioningData {
  /// The version of the app that the bundle was built for; part of its address.
  std::string Client;
  int Version = 0;
  bool IsLocal = false;
  /// The bundle that is loaded before this one; empty for none.
  std::string Parent;
  /// Only known for bundles that came with the app.
  std::uint32_t CRC = 0;
};

/// The bundles by name. Names are compared exactly.
class AssetVersioningDictionary {
 public:
  using Data = KT::Model::Base::OrderedMap<std::string, AssetVersioningData>;
  /// Whether the device has a copy of that version of a bundle.
  using HasCopy = std::function<bool(const std::string& name, const AssetVersioningData& data)>;

  static constexpr char kPortraitSuffix[] = "_portrait";
  static constexpr char kThumbSuffix[] = "_thumb";

  /// What counts for bundles whose row names no app version. Set once, before the first login.
  static void SetDefaultClient(std::string client) { defaultClient = std::move(client); }
  static const std::string& GetDefaultClient() { return defaultClient; }

  /// A name that isn't there reads as version 1 for the default client.
  AssetVersioningData operator[](std::string_view name) const;
  const AssetVersioningData* Find(std::string_view name) const { return _data.Find(name); }
  bool ContainsKey(std::string_view name) const { return _data.ContainsKey(name); }
  int GetCount() const { return _data.GetCount(); }
  auto begin() const { return _data.begin(); }
  auto end() const { return _data.end(); }

  /// A name that is there already throws; `Set` replaces it.
  void Add(std::string name, AssetVersioningData data) { _data.Add(std::move(name), std::move(data)); }
  void Set(std::string_view name, AssetVersioningData data) { _data[name] = std::move(data); }
  bool Remove(std::string_view name) { return _data.Remove(name); }
  void Clear() { _data.Clear(); }
  void SetInternalData(Data data) { _data = std::move(data); }

  static bool IsThumb(std::string_view name) {
    return name.ends_with(kPortraitSuffix) || name.ends_with(kThumbSuffix);
  }
  /// The bundles that are on the device, thumbnails left out.
  std::vector<std::string> GetLocalBundles(const HasCopy& hasCopy) const;
  /// The thumbnails that are on the device, without their folder.
  std::vector<std::string> GetLocalTextureNames(const HasCopy& hasCopy) const;
  /// For debugging.
  std::string ToString() const;

 private:
  static inline std::string defaultClient;

  Data _data;
};

}  // namespace Quarrow::AssetVersioning
