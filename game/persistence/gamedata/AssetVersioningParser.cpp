/*
 * Replaces the known asset bundles with the rows of "asset_versioning". The old entries are
 * cleared before reading, so a document without the table leaves none.
 */
#include <optional>

#include "game/model/GameData.h"
#include "game/model/assets/AssetVersioningDictionary.h"
#include "game/persistence/gamedata/RowFormat.h"
#include "game/persistence/gamedata/SheetParsers.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::AssetVersioningParser {

using Quarrow::AssetVersioning::AssetVersioningData;
using Quarrow::AssetVersioning::AssetVersioningDictionary;

namespace {

// Adds the name, which becomes the dictionary's key and is no part of the stored data. It is
// optional so that a row without one can be told apart and dropped.
struct Row : AssetVersioningData {
  std::optional<std::string> Name;
};

const RowFormat<Row> kBundleFormat = {
    {"name", Columns::Text<&Row::Name>},       {"client", Columns::Text<&Row::Client>},
    {"parent", Columns::Text<&Row::Parent>},   {"version", Columns::Int<&Row::Version>},
    {"isLocal", Columns::Bool<&Row::IsLocal>},
};

}  // namespace

void Parse(GameData& gameData, IStreamReader& reader, std::string_view version) {
  AssetVersioningDictionary& bundles = gameData.GetAssetVersioning();
  bundles.Clear();
  ReadMembers(reader, [&](std::string_view table) {
    if (table != "asset_versioning") return false;
    ReadRows(reader, kBundleFormat, version, [&](Row bundle) {
      if (!bundle.Name) return;
      // Filled in before storing, so that no entry is added with an empty client.
      if (bundle.Client.empty()) bundle.Client = AssetVersioningDictionary::GetDefaultClient();
      // Refers to the base part alone, so moving it and moving the name in one call don't touch
      // each other.
      AssetVersioningData& data = bundle;
      bundles.Add(std::move(*bundle.Name), std::move(data));
    });
    return true;
  });
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::AssetVersioningParser
