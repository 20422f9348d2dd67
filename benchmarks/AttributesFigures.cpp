#include <malloc.h>
#include <rapidjson/document.h>
#include <rapidjson/writer.h>

#include "benchmarks/Figures.h"
#include "benchmarks/GameDocument.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/attributes/JsonStreamReader.h"
#include "framework/attributes/StreamReaderExtensions.h"

using namespace Quarrow::Attributes;

namespace {

std::size_t BytesInUse() {
  const auto memory = mallinfo2();
  return memory.uordblks + memory.hblkhd;
}

void PrintPair(const char* name, const Figures::Pair& pair) {
  Figures::Print(name, pair.Own * 1e3, "ms", pair.Ratio());
}

}  // namespace

FIGURES(attributes) {
  const std::string text = Figures::GameDocument(2 << 20);
  const auto readRival = [&] {
    rapidjson::Document document;
    document.Parse(text.data(), text.size());
    Figures::Keep(document);
  };
  PrintPair("attributes.skip", Figures::Compare(
                                   [&] {
                                     JsonStreamReader reader(text);
                                     reader.Read();
                                     SkipElement(reader);
                                     Figures::Keep(reader.GetToken());
                                   },
                                   readRival));
  PrintPair("attributes.read",
            Figures::Compare([&] { Figures::Keep(JsonAttrParser().ParseString(text)); }, readRival));

  const std::size_t before = BytesInUse();
  const auto tree = JsonAttrParser().ParseString(text);
  const auto size = static_cast<double>(BytesInUse() - before);

  rapidjson::Document document;
  document.Parse(text.data(), text.size());
  PrintPair("attributes.write",
            Figures::Compare([&] { Figures::Keep(JsonAttrSerializer().SerializeString(tree)); },
                             [&] {
                               rapidjson::StringBuffer buffer;
                               rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
                               document.Accept(writer);
                               Figures::Keep(buffer.GetString());
                             }));
  Figures::Print("attributes.memory", size / static_cast<double>(text.size()), "bytes/byte");
}
