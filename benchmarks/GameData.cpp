#include "game/model/GameData.h"

#include <rapidjson/document.h>
#include <rapidjson/reader.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include "benchmarks/Figures.h"
#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "game/model/dragons/DragonModel.h"

namespace {

using rapidjson::Document;
using rapidjson::Value;

std::string Write(const Document& document) {
  rapidjson::StringBuffer text;
  rapidjson::Writer writer(text);
  document.Accept(writer);
  return text.GetString();
}

bool IsReadable(const Document& document) {
  try {
    KT::Model::Game::GameData().Load(Write(document), "1.4.2");
    return true;
  } catch (const std::exception&) {
    return false;
  }
}

/// Repeats the rows of a table, with ids of their own.
void Repeat(Value& table, int times, Document& document) {
  const rapidjson::SizeType rows = table.Size();
  for (int copy = 1; copy < times; copy++) {
    for (rapidjson::SizeType row = 0; row < rows; row++) {
      Value next(table[row], document.GetAllocator());
      for (const char* key : {"Id", "id"}) {
        const auto id = next.FindMember(key);
        const int number = id != next.MemberEnd() && id->value.IsInt() ? id->value.GetInt() : 0;
        if (number != 0) id->value = number + copy * 10'000 * static_cast<int>(rows);
      }
      table.PushBack(next, document.GetAllocator());
    }
  }
}

/// The document with more rows of the same kinds, up to the size. Tables in which rows can't be repeated stay
/// as they are.
std::string Grow(const std::string& text, std::size_t size) {
  Document document;
  document.Parse(text.c_str());
  std::vector<Value*> growing;
  for (auto& sheet : document.GetObject()) {
    if (!sheet.value.IsObject()) continue;
    for (auto& table : sheet.value.GetObject()) {
      if (!table.value.IsArray() || table.value.Empty() || !table.value[0].IsObject()) continue;
      Value original(table.value, document.GetAllocator());
      Repeat(table.value, 2, document);
      if (IsReadable(document)) growing.push_back(&table.value);
      table.value.Swap(original);
    }
  }
  const std::size_t single = Write(document).size();
  for (Value* table : growing) Repeat(*table, 2, document);
  const std::size_t doubled = Write(document).size();
  const int times = static_cast<int>((size - single) / (doubled - single)) / 2 + 1;
  for (Value* table : growing) Repeat(*table, times, document);
  return Write(document);
}

}  // namespace

FIGURES(gamedata) {
  using KT::Model::Game::GameData;
  Engine::Console::SetIsPrinting(false);
  const auto practice = Engine::ReadFile(Engine::Folders::Get().Assets / "practice/gamedata.json");
  const std::string text = Grow(*Engine::Require(practice), 5'000'000);
  const auto read = Figures::Compare([&text] { GameData().Load(text, "1.4.2"); },
                                     [&text] {
                                       rapidjson::StringStream stream(text.c_str());
                                       rapidjson::BaseReaderHandler<> handler;
                                       Figures::Keep(rapidjson::Reader().Parse(stream, handler));
                                     });
  Figures::Print("gamedata.size", static_cast<double>(text.size()) / 1e6, "MB");
  Figures::Print("gamedata.read", read.Own * 1e3, "ms", read.Ratio());

  GameData data;
  data.Load(text, "1.4.2");
  const auto& dragons = data.GetDragons();
  const int id = dragons.FindRandom()->Id;
  Figures::Print("gamedata.find", Figures::Time([&] { Figures::Keep(dragons.FindById(id)); }) * 1e9, "ns");
  Engine::Console::SetIsPrinting(true);
}
