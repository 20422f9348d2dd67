#include "engine/core/Types.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Console.h"

namespace Engine {
namespace {

enum class Colour : int { Red = 1, Green = 5 };
BOOST_DESCRIBE_ENUM(Colour, Red, Green)

struct Point {
  int X = 0;
  float Y = 0;
};
BOOST_DESCRIBE_STRUCT(Point, (), (X, Y))

class Thing : public Watched {
 public:
  int Grown = 0;

 private:
  void Grow() { Grown++; }
  bool GrowBy(int amount) { return (Grown += amount) > 10; }
  void Rename(const std::string& name) { _name = name; }
  double GetSize() const { return 2.5; }

  std::string _name = "none";
  Colour _colour = Colour::Red;
  std::vector<Point> _points;
  std::array<Ref<Thing>, 1> _other;
  std::shared_ptr<Point> _anchor;
  BOOST_DESCRIBE_CLASS(Thing, (), (Grown), (),
                       (_name, _colour, _points, _other, _anchor, Grow, GrowBy, Rename, GetSize))
};

struct OneThing : FieldReader, References {
  Watched* FindReference(const Data& data, bool (*fits)(Watched&)) override {
    if (data.AsText() != "that" || !fits(*That)) data.Fail("that thing");
    return That;
  }
  std::shared_ptr<Watched> FindResource(const Data& data, bool (*)(Watched&)) override {
    data.Fail("no resource");
  }
  Watched* Follow(Watched* original) const override { return original == That ? Copy : original; }
  Watched* That = nullptr;
  Watched* Copy = nullptr;
};

ENGINE_REGISTER([] { Register<Thing>("Tests.Things.Thing"); });

TEST(Types, AreMadeAndCalledByEitherName) {
  for (const char* name : {"Thing", "Tests.Things.Thing"}) {
    const auto thing = MakeByName<Thing>(name);
    ASSERT_TRUE(thing);
    EXPECT_EQ(GetTypeName(*thing), "Thing");
    EXPECT_TRUE(CallByName(*thing, "Grow"));
    EXPECT_EQ(std::get<bool>(*CallByName(*thing, "GrowBy", std::int64_t{10})), true);
    EXPECT_EQ(std::get<double>(*CallByName(*thing, "GetSize")), 2.5);
    EXPECT_EQ(thing->Grown, 11);
    EXPECT_FALSE(CallByName(*thing, "Rename", true));
    EXPECT_FALSE(CallByName(*thing, "Shrink"));
  }
  EXPECT_FALSE(MakeByName("Nothing"));
}

TEST(Types, AFullNameWinsOverAnotherClassesShortOne) {
  struct OfGame : Watched {};
  struct OfEngine : Watched {};
  const TypeInfo& game = Register<OfGame>("Tests.Game.Gauge");
  const TypeInfo& engine = Register<OfEngine>("Gauge");
  EXPECT_EQ(FindType("Gauge"), &engine);
  EXPECT_EQ(FindType("Tests.Game.Gauge"), &game);
}

TEST(Fields, AreReadAndCopied) {
  Thing thing, copy, other, otherCopy;
  OneThing source;
  source.That = &other;
  source.Copy = &otherCopy;
  const auto data = Data::Parse(
      R"({"name": "a", "colour": "Green", "points": [[1, 2.5], {"Y": 3}], "other": ["that"], "anchor": {"X": 7}})",
      "thing.json");
  const auto fields = FieldsOf<Thing>();
  ReadFields(fields, &thing, data, source);
  CopyFields(fields, &copy, &thing, source);

  const auto value = [&]<class T>(Thing& from, const char* name, T*) -> T& {
    return *static_cast<T*>(TypeOf<Thing>().FindField(name)->In(&from));
  };
  for (Thing* read : {&thing, &copy}) {
    EXPECT_EQ(value(*read, "name", static_cast<std::string*>(nullptr)), "a");
    EXPECT_EQ(value(*read, "colour", static_cast<Colour*>(nullptr)), Colour::Green);
    const auto& points = value(*read, "points", static_cast<std::vector<Point>*>(nullptr));
    ASSERT_EQ(points.size(), 2u);
    EXPECT_EQ(points[0].Y, 2.5f);
    EXPECT_EQ(points[1].Y, 3.f);
  }
  using Others = std::array<Ref<Thing>, 1>;
  EXPECT_EQ(value(thing, "other", static_cast<Others*>(nullptr))[0].Get(), &other);
  EXPECT_EQ(value(copy, "other", static_cast<Others*>(nullptr))[0].Get(), &otherCopy);
}

TEST(Fields, FaultsNameTheirPlace) {
  const struct {
    const char* Json;
    const char* Message;
  } cases[] = {
      {R"({"points": [[1], [1, "x"]]})", "thing.json, points[1][1]: expected a number"},
      {R"({"colour": "Blue"})", "thing.json, colour: expected one of the names Red Green"},
      {R"({"size": 1})", "thing.json, size: there is no member"},
      {"{\n\"name\": }", "thing.json, line 2"},
  };
  for (const auto& [json, message] : cases) {
    Thing thing;
    OneThing source;
    try {
      ReadFields(FieldsOf<Thing>(), &thing, Data::Parse(json, "thing.json"), source);
      ADD_FAILURE() << json << " was taken";
    } catch (const DataFault& fault) {
      EXPECT_THAT(fault.what(), testing::HasSubstr(message));
    }
  }
  // The quote in the comment begins no text.
  EXPECT_THROW(Data::Parse("/* \" */" + std::string(1'000'000, '['), "deep.json"), DataFault);
  for (const char* json : {"[1.00000000000000000001e-330]", "[10e308]"}) {
    EXPECT_THROW(Data::Parse(json, "numbers.json"), DataFault) << json;
  }
}

TEST(Console, RaisesOnceForEachLineEvenIfListenersWrite) {
  struct Listener : Watched {
    void Hear(const LogLine& line) {
      Lines.push_back(line.Text);
      Console::Write(LogKind::Message, "heard");
    }
    std::vector<std::string> Lines;
  } listener;
  Console::SetIsPrinting(false);
  Console::OnLine().Add({&listener, &Listener::Hear});
  Guarded("here", [] { throw FormatError("bad"); });
  Console::SetIsPrinting(true);
  EXPECT_THAT(listener.Lines, testing::ElementsAre("Engine::FormatError: bad"));
}

}  // namespace
}  // namespace Engine
