#include <gtest/gtest.h>

#include "framework/core/io/SystemBinaryReader.h"
#include "framework/core/io/SystemBinaryWriter.h"
#include "framework/core/io/TypedReadParser.h"
#include "framework/core/io/TypedWriteSerializer.h"

namespace Quarrow::IO {
namespace {

using Bytes = std::vector<std::uint8_t>;

struct Move : INetworkShareable {
  std::int16_t Lane = 0;
  void Deserialize(IReader& reader) override { Lane = reader.ReadInt16(); }
  void Serialize(IWriter& writer) const override { writer.Write(Lane); }
};
struct Jump final : Move {
  bool High = false;
  void Deserialize(IReader& reader) override {
    Move::Deserialize(reader);
    High = reader.ReadBoolean();
  }
  void Serialize(IWriter& writer) const override {
    Move::Serialize(writer);
    writer.Write(High);
  }
};
struct Wait final : INetworkShareable {
  void Deserialize(IReader&) override {}
  void Serialize(IWriter&) const override {}
};

TEST(TypedReadParser, ChoosesTheClassByItsCode) {
  TypedReadParser parser;
  parser.Register<Move>(7);
  parser.Register<Jump>(8);
  SystemBinaryReader reader(Bytes{8, 3, 0, 1, 7, 4, 0, 9});
  const auto jump = std::dynamic_pointer_cast<Jump>(parser.Parse(reader));
  ASSERT_TRUE(jump);
  EXPECT_TRUE(jump->Lane == 3 && jump->High);
  EXPECT_EQ(std::dynamic_pointer_cast<Move>(parser.Parse(reader))->Lane, 4);
  EXPECT_THROW(parser.Parse(reader), Engine::InvalidOperationError);
  EXPECT_TRUE(reader.IsEof());

  parser.Unregister<Move>();
  std::shared_ptr<INetworkShareable> none = jump;
  EXPECT_FALSE(parser.TryParse(7, reader, none));
  EXPECT_EQ(none, nullptr);
}

TEST(TypedWriteSerializer, AsksTheFirstClassThatFits) {
  TypedWriteSerializer serializer;
  serializer.Register<Move>(7);
  serializer.Register<Jump>(8);
  SystemBinaryWriter writer;
  serializer.Serialize(Jump(), writer);
  EXPECT_EQ(writer.GetBytes().size(), 3u);  // through the base class, which writes the object's own form
  EXPECT_EQ(serializer.FindCode(Jump()), 8);
  EXPECT_EQ(serializer.FindCode<Wait>(), std::nullopt);
  EXPECT_THROW(serializer.Serialize(Wait(), writer), Engine::InvalidOperationError);
  EXPECT_FALSE(serializer.TrySerialize(nullptr, writer));
  serializer.Unregister<Move>();
  EXPECT_FALSE(serializer.TrySerialize(std::make_unique<Move>().get(), writer));
  EXPECT_EQ(serializer.FindCode<Move>(), 7);
}

Bytes Flags(int count, int set) {
  Bitset flags;
  for (int i = 0; i < count; i++) flags.Set(i == set);
  SystemBinaryWriter writer;
  flags.Write(writer);
  return writer.GetBytes();
}

TEST(Bitset, TakesAsFewBytesAsItsWidthsAllow) {
  EXPECT_EQ(Flags(0, 0), Bytes{});
  EXPECT_EQ(Flags(3, 2), Bytes{4});
  EXPECT_EQ(Flags(9, 8), (Bytes{0, 1}));
  EXPECT_EQ(Flags(17, 0).size(), 4u);
  EXPECT_EQ(Flags(33, 0).size(), 8u);
  for (const int count : {1, 8, 16, 32, 64}) {
    SystemBinaryReader reader(Flags(count, count - 1));
    Bitset flags;
    flags.Read(reader, count);
    for (int i = 0; i < count; i++) EXPECT_EQ(flags.Get(), i == count - 1);
    EXPECT_TRUE(flags.IsFinished() && reader.IsEof());
    EXPECT_THROW(flags.Get(), Engine::InvalidOperationError);
  }
}

TEST(Bitset, KeepsToItsSize) {
  Bitset flags;
  for (int i = 0; i < Bitset::MaxSize; i++) flags.Set(true);
  flags.Reset();
  EXPECT_THROW(flags.Set(true), Engine::InvalidOperationError);
  SystemBinaryWriter writer;
  EXPECT_THROW(flags.Write(writer, 65), Engine::InvalidOperationError);
  SystemBinaryReader reader(Bytes(16));
  EXPECT_THROW(flags.Read(reader, 65), Engine::InvalidOperationError);
}

struct Point {
  int X = 0, Y = 0;
};
struct PointParser final : IDiffReadParser<Point> {
  Point Parse(IReader& reader) override { return Read({}, reader, nullptr); }
  Point Parse(const Point& old, IReader& reader, Bitset& dirty) override { return Read(old, reader, &dirty); }
  int GetDirtyBitsSize(const Point&) override { return 2; }
  static Point Read(Point point, IReader& reader, Bitset* dirty) {
    if (Bitset::NullOrGet(dirty)) point.X = reader.ReadInt32();
    if (Bitset::NullOrGet(dirty)) point.Y = reader.ReadInt32();
    return point;
  }
};
struct PointSerializer final : IDiffWriteSerializer<Point> {
  void Serialize(const Point& point, IWriter& writer) override { Write(point, writer, nullptr); }
  void Compare(const Point& point, const Point& old, Bitset& dirty) override {
    dirty.Set(point.X != old.X);
    dirty.Set(point.Y != old.Y);
  }
  void Serialize(const Point& point, const Point&, IWriter& writer, Bitset& dirty) override {
    Write(point, writer, &dirty);
  }
  static void Write(const Point& point, IWriter& writer, Bitset* dirty) {
    if (Bitset::NullOrGet(dirty)) writer.Write(point.X);
    if (Bitset::NullOrGet(dirty)) writer.Write(point.Y);
  }
};

TEST(DiffReadParser, ReadsOnlyWhatChanged) {
  PointSerializer serializer;
  PointParser parser;
  SystemBinaryWriter writer;
  Serialize(serializer, Point{1, 5}, Point{1, 2}, writer);
  EXPECT_EQ(writer.GetBytes(), (Bytes{2, 5, 0, 0, 0}));
  serializer.Serialize(Point{3, 4}, writer);
  SystemBinaryReader reader(writer.GetBytes());
  const Point changed = Parse(parser, Point{1, 2}, reader);
  const Point whole = parser.Parse(reader);
  EXPECT_TRUE(changed.X == 1 && changed.Y == 5 && whole.X == 3 && whole.Y == 4);
}

}  // namespace
}  // namespace Quarrow::IO
