#include "game/persistence/gamedata/GlobalsParser.h"

#include "game/persistence/gamedata/RowFormat.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::GlobalsParser {
namespace {

struct Global {
  std::string Key;
  std::shared_ptr<Quarrow::Attributes::Attr> Value;
};

const RowFormat<Global> kGlobalFormat = {
    {"Key",
     [](Global& global, IStreamReader& reader) {
       global.Key = GetStringValue(reader);
       return global.Key != "AppVersion";
     }},
    {"Value", Columns::Element<&Global::Value>},
};

}  // namespace

void ParseGlobal(GlobalsModel::Table& globals, IStreamReader& reader, std::string_view version) {
  Global global;
  if (!kGlobalFormat.Read(global, reader, version) || !global.Value || global.Key.empty()) return;
  if (!globals.ContainsKey(global.Key)) globals.Add(std::move(global.Key), std::move(global.Value));
}

void Parse(GlobalsModel& globals, IStreamReader& reader, std::string_view version) {
  GlobalsModel::Table table;
  ReadMembers(reader, [&](std::string_view) {
    ReadElements(reader, [&] { ParseGlobal(table, reader, version); });
    return true;
  });
  globals.SetGlobalsData(std::move(table));
}

void ParseSingleSheet(GlobalsModel& globals, IStreamReader& reader, std::string_view version) {
  GlobalsModel::Table table;
  ReadElements(reader, [&] { ParseGlobal(table, reader, version); });
  globals.SetGlobalsData(std::move(table));
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::GlobalsParser
