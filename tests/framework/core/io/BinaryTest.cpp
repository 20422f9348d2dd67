#include <gtest/gtest.h>

#include <sstream>

#include "framework/attributes/AttrReader.h"
#include "framework/attributes/AttrWriter.h"
#include "framework/core/io/SystemBinaryReader.h"
#include "framework/core/io/SystemBinaryWriter.h"

namespace Quarrow::IO {
namespace {

using Bytes = std::vector<std::uint8_t>;

template <class... Values>
Bytes BytesOf(const Values&... values) {
  SystemBinaryWriter writer;
  (writer.Write(values), ...);
  return writer.GetBytes();
}

TEST(SystemBinaryWriter, WritesEachTypeInItsForm) {
  EXPECT_EQ(BytesOf(true, false, 1, "abc"), (Bytes{1, 0, 1, 0, 0, 0, 3, 'a', 'b', 'c'}));
  EXPECT_EQ(BytesOf(std::int16_t{0x1234}, std::uint16_t{0xFFFE}), (Bytes{0x34, 0x12, 0xFE, 0xFF}));
  EXPECT_EQ(BytesOf(std::int8_t{-1}, std::uint8_t{2}), (Bytes{255, 2}));
  EXPECT_EQ(BytesOf(1LL, std::uint64_t{2}), (Bytes{1, 0, 0, 0, 0, 0, 0, 0, 2, 0, 0, 0, 0, 0, 0, 0}));
  EXPECT_EQ(BytesOf(1.0f, 1.0), (Bytes{0, 0, 0x80, 0x3F, 0, 0, 0, 0, 0, 0, 0xF0, 0x3F}));
  EXPECT_EQ(BytesOf(std::string("\u00E9"), u'\u20AC', ""), (Bytes{2, 0xC3, 0xA9, 0xE2, 0x82, 0xAC, 0}));
  const Bytes longText = BytesOf(std::string(300, 'x'));
  EXPECT_EQ(longText.size(), 302u);
  EXPECT_EQ((Bytes{longText[0], longText[1]}), (Bytes{0xAC, 2}));
  EXPECT_THROW(BytesOf(static_cast<const char*>(nullptr)), Engine::ArgumentError);
}

template <class Writer>
void WriteAll(Writer& writer) {
  writer.Write(true);
  writer.Write(std::uint8_t{200});
  writer.Write(Bytes{9, 1, 2, 9}, 1, 2);
  writer.Write(0.1);
  writer.Write(std::int16_t{-5});
  writer.Write(-70000);
  writer.Write(std::int64_t{1} << 40);
  writer.Write(0.1f);
  writer.Write(std::string(200, 'z'));
  writer.Write(std::uint16_t{65535});
  writer.Write(4000000000u);
  writer.Write(~std::uint64_t{0});
  WriteInt32Array(writer, std::vector<std::int32_t>{7, -7});
  WriteInt32Array(writer, {});
}

void ReadAll(IReader& reader) {
  EXPECT_TRUE(reader.ReadBoolean());
  EXPECT_EQ(reader.ReadByte(), 200);
  EXPECT_EQ(reader.ReadBytes(2), (Bytes{1, 2}));
  EXPECT_EQ(reader.ReadDouble(), 0.1);
  EXPECT_EQ(reader.ReadInt16(), -5);
  EXPECT_EQ(reader.ReadInt32(), -70000);
  EXPECT_EQ(reader.ReadInt64(), std::int64_t{1} << 40);
  EXPECT_EQ(reader.ReadSingle(), 0.1f);
  EXPECT_EQ(reader.ReadString(), std::string(200, 'z'));
  EXPECT_EQ(reader.ReadUInt16(), 65535);
  EXPECT_EQ(reader.ReadUInt32(), 4000000000u);
  EXPECT_EQ(reader.ReadUInt64(), ~std::uint64_t{0});
  EXPECT_EQ(ReadInt32Array(reader), (std::vector<std::int32_t>{7, -7}));
  EXPECT_TRUE(ReadInt32Array(reader).empty());
}

TEST(SystemBinaryReader, ReadsBackFromMemoryAndStreams) {
  SystemBinaryWriter inMemory;
  WriteAll(inMemory);
  SystemBinaryReader fromMemory(inMemory.GetBytes());
  ReadAll(fromMemory);
  EXPECT_TRUE(fromMemory.IsEof());

  std::stringstream stream;
  SystemBinaryWriter toStream(stream);
  WriteAll(toStream);
  toStream.Flush();
  SystemBinaryReader fromStream(stream);
  EXPECT_FALSE(fromStream.IsEof());
  ReadAll(fromStream);

  stream.setstate(std::ios::badbit);
  EXPECT_THROW(toStream.Flush(), std::ios_base::failure);
}

TEST(AttrReader, ReadsBackFromAList) {
  const auto list = Attributes::Make<Attributes::AttrList>();
  AttrWriter writer(list);
  WriteAll(writer);
  AttrReader reader(list);
  ReadAll(reader);
  EXPECT_THROW(reader.ReadByte(), std::out_of_range);
  EXPECT_THROW(writer.Write(Bytes(4), 2, 3), Engine::ArgumentError);
}

TEST(SystemBinaryReader, TrustsNoLength) {
  const auto reading = [](Bytes bytes, auto read) {
    SystemBinaryReader reader(std::move(bytes));
    return read(reader);
  };
  const auto text = [](IReader& reader) { return reader.ReadString(); };
  const auto numbers = [](IReader& reader) { return ReadInt32Array(reader); };
  EXPECT_THROW(reading({0xFF, 0xFF, 0xFF, 0xFF, 0x07, 'a'}, text), Engine::FormatError);
  EXPECT_THROW(reading({0xFF, 0xFF, 0xFF, 0xFF, 0x0F}, text), Engine::FormatError);
  EXPECT_THROW(reading({0x80, 0x80, 0x80, 0x80, 0x80, 0}, text), Engine::FormatError);
  EXPECT_THROW(reading({0xFF, 0xFF, 0xFF, 0x7F, 1, 2, 3, 4}, numbers), Engine::FormatError);
  EXPECT_THROW(reading({0xFF, 0xFF, 0xFF, 0xFF}, numbers), Engine::FormatError);
  EXPECT_THROW(reading({1, 2}, [](IReader& reader) { return reader.ReadInt32(); }), Engine::FormatError);
  EXPECT_EQ(reading({1, 2}, [](IReader& reader) { return reader.ReadBytes(2000000000); }), (Bytes{1, 2}));
  EXPECT_THROW(reading({1}, [](IReader& reader) { return reader.ReadBytes(-1); }), Engine::ArgumentError);
  EXPECT_TRUE(reading({2}, [](IReader& reader) { return reader.ReadBoolean(); }));
}

}  // namespace
}  // namespace Quarrow::IO
