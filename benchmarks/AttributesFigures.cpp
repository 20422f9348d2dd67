#include <malloc.h>
#include <rapidjson/document.h>
#include <rapidjson/writer.h>

#include "benchmarks/Figures.h"
#include "benchmarks/GameDocument.h"
#include "framework/attributes/JsonStreamReader.h"
#include "framework/attributes/StreamReaderExtensions.h"

using namespace Quarrow::Attributes;

namespace {

std::shared_ptr<Attr> ReadTree(const std::string& text) {
  JsonStreamReader reader(text);
  reader.Read();
  return ParseElement(reader);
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
  PrintPair("attributes.read", Figures::Compare([&] { Figures::Keep(ReadTree(text)); }, readRival));

  const std::size_t before = mallinfo2().uordblks;
  const auto tree = ReadTree(text);
  const auto size = static_cast<double>(mallinfo2().uordblks - before);
  Figures::Print("attributes.memory", size / static_cast<double>(text.size()), "bytes/byte");
}
