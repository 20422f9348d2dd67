#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"

namespace Quarrow::Attributes {
namespace {

std::vector<std::string> KeysOf(const AttrDic& dictionary) {
  return dictionary.GetKeys();
}
using Keys = std::vector<std::string>;

TEST(AttrValue, ConvertsIntoEveryKind) {
  const std::int64_t tooLong = std::int64_t{1} << 32;
  const struct {
    PlainValue Value;
    std::int32_t Int;
    std::int64_t Long;
    float Float;
    double Double;
    bool Bool;
    std::string Text, Json;
  } cases[] = {
      {{}, 0, 0, 0, 0, false, "", "\"\""},
      {"12.5", 0, 0, 12.5f, 12.5, false, "12.5", "\"12.5\""},
      {" 01 ", 1, 1, 1, 1, false, " 01 ", "\" 01 \""},
      {" TRUE ", 0, 0, 0, 0, true, " TRUE ", "\" TRUE \""},
      {"3000000000", 0, 3000000000, 3e9f, 3e9, false, "3000000000", "\"3000000000\""},
      {true, 1, 1, 1, 1, true, "True", "\"true\""},
      {-7, -7, -7, -7, -7, true, "-7", "-7"},
      {(1 << 24) + 1, (1 << 24) + 1, (1 << 24) + 1, 16777216.f, 16777216., true, "16777217", "16777217"},
      {tooLong, 0, tooLong, 4294967296.f, 4294967296., false, "4294967296", "4294967296"},
      {tooLong + 5, 5, tooLong + 5, 4294967301.f, 4294967301., true, "4294967301", "4294967301"},
      {0.5f, 0, 0, 0.5f, 0.5, false, "0.5", "0.5"},
      {-1.5f, -1, -1, -1.5f, -1.5, true, "-1.5", "-1.5"},
      {0.9, 0, 0, 0.9f, 0.9, false, "0.9", "0.9"},
  };
  for (const auto& [plain, asInt, asLong, asFloat, asDouble, asBool, text, json] : cases) {
    const auto value = MakeValue(plain);
    SCOPED_TRACE(text);
    EXPECT_EQ(value->GetAttrValueType(), plain.GetType());
    EXPECT_EQ(value->ToInt(), asInt);
    EXPECT_EQ(value->ToLong(), asLong);
    EXPECT_EQ(value->ToFloat(), asFloat);
    EXPECT_EQ(value->ToDouble(), asDouble);
    EXPECT_EQ(value->ToBool(), asBool);
    EXPECT_EQ(value->ToString(), text);
    EXPECT_EQ(value->ToJsonString(), json);
    EXPECT_TRUE(Attr::Equals(value, value->Clone()));
    EXPECT_EQ(value->GetHashCode(), value->Clone()->GetHashCode());
  }
}

TEST(AttrValue, KeepsItsKindWhateverIsStored) {
  const auto stored = [](const std::shared_ptr<AttrValue>& value, auto set, auto argument) {
    (value.get()->*set)(argument);
    return value->ToString();
  };
  const auto text = [] { return MakeValue("x"); };
  const auto flag = [] { return MakeValue(false); };
  const auto number = [] { return MakeValue(9); };
  EXPECT_EQ(stored(MakeValue({}), &AttrValue::SetInt, 5), "");
  EXPECT_EQ(stored(text(), &AttrValue::SetBool, false), "False");
  EXPECT_EQ(stored(text(), &AttrValue::SetFloat, 0.1f), "0.1");
  EXPECT_EQ(stored(text(), &AttrValue::SetDouble, 1e15), "1E+15");
  EXPECT_EQ(stored(flag(), &AttrValue::SetFloat, 0.5f), "True");
  EXPECT_EQ(stored(flag(), &AttrValue::SetDouble, 1e-60), "False");  // nothing is left of it in a float
  EXPECT_EQ(stored(flag(), &AttrValue::SetLong, std::int64_t{1} << 32), "False");
  for (const char* isFalse : {"", " ", "0", " false "}) {
    EXPECT_EQ(stored(MakeValue(true), &AttrValue::SetString, isFalse), "False") << isFalse;
  }
  for (const char* isTrue : {"False", "no", "00"}) {
    EXPECT_EQ(stored(flag(), &AttrValue::SetString, isTrue), "True") << isTrue;
  }
  EXPECT_EQ(stored(number(), &AttrValue::SetString, "12.5"), "0");
  EXPECT_EQ(stored(number(), &AttrValue::SetDouble, 16777217.0), "16777216");
  EXPECT_EQ(stored(MakeValue(0.0), &AttrValue::SetInt, 16777217), "16777217");
}

TEST(AttrValue, ReadsAndWritesNumbersAsTheDataHasThem) {
  const struct {
    const char* Text;
    double Value;
  } texts[] = {{"1,000.5", 1000.5},
               {"(2)", -2},
               {"5-", -5},
               {"+.5", 0.5},
               {"7.", 7},
               {"1e3", 1000},
               {"1e-400", 0},
               {"1e400", 0},
               {"1.2.3", 0},
               {"--1", 0},
               {"(2", 0},
               {"1,5e2,1", 0},
               {",5", 0},
               {"0x10", 0},
               {"inf", 0},
               {"\u00A4 3", 3},
               {"0e999999999999999999999", 0},
               {"1e99999999999999999999", 0},
               {"-", 0},
               {"Infinity", std::numeric_limits<double>::infinity()}};
  for (const auto& [text, value] : texts) EXPECT_EQ(PlainValue(text).ToDouble(), value) << text;

  const std::pair<double, const char*> doubles[] = {{0.1, "0.1"},
                                                    {1e14, "100000000000000"},
                                                    {1e15, "1E+15"},
                                                    {0.0001, "0.0001"},
                                                    {0.00001, "1E-05"},
                                                    {1.0 / 3, "0.333333333333333"},
                                                    {5e-324, "4.94065645841247E-324"},
                                                    {1e20, "1E+20"},
                                                    {123456789.25, "123456789.25"},
                                                    {0.1f, "0.100000001490116"},
                                                    {-2.5e-300, "-2.5E-300"},
                                                    {999999999999999.9, "1E+15"}};
  for (const auto& [value, text] : doubles) EXPECT_EQ(PlainValue(value).ToString(), text);
  const std::pair<float, const char*> floats[] = {{16777216.f, "1.677722E+07"},
                                                  {8590399488.f, "8.590399E+09"},
                                                  {0.1f, "0.1"},
                                                  {1234567.f, "1234567"},
                                                  {3.4028235e38f, "3.402823E+38"}};
  for (const auto& [value, text] : floats) EXPECT_EQ(PlainValue(value).ToString(), text);
}

TEST(AttrValue, IsStrictAmongNodesAndLenientWithPlainValues) {
  const auto one = MakeValue(1);
  EXPECT_FALSE(Attr::Equals(one, MakeValue(std::int64_t{1})));
  EXPECT_TRUE(*one == std::int64_t{1});
  EXPECT_TRUE(*one == "1");
  EXPECT_TRUE(*one == true);
  EXPECT_TRUE(*MakeValue("01") == 1);
  EXPECT_FALSE(*MakeValue("01") == "1");
  EXPECT_FALSE(*MakeValue("1") == true);
  const auto none = MakeValue(std::numeric_limits<double>::quiet_NaN());
  EXPECT_TRUE(Attr::Equals(none, none));
  EXPECT_FALSE(Attr::Equals(none, none->Clone()));
  EXPECT_FALSE(Attr::Equals(one, nullptr));
  EXPECT_TRUE(Attr::Equals(nullptr, nullptr));
  EXPECT_TRUE(Attr::IsNullOrEmpty(nullptr) && Attr::IsNullOrEmpty(Attr::Invalid()));
  EXPECT_FALSE(Attr::IsNullOrEmpty(MakeValue("")) || Attr::IsNullOrEmpty(Attr::InvalidDic()));
}

TEST(AttrValue, ConvertsToOtherNumbersOrSaysThatItCant) {
  EXPECT_EQ(MakeValue("200")->ToValue<std::uint8_t>(), 200);
  EXPECT_EQ(MakeValue(2.5)->ToValue<std::int16_t>(), 2);
  for (const PlainValue& bad : {PlainValue(), PlainValue("x"), PlainValue(70000), PlainValue(-1)}) {
    EXPECT_THROW(MakeValue(bad)->ToValue<std::uint16_t>(), Engine::FormatError);
  }
}

TEST(AttrDic, FillsThePlaceFreedLastFirst) {
  AttrDic dictionary;
  for (const char* key : {"a", "b", "c", "b"}) dictionary.SetValue(key, key);
  EXPECT_EQ(KeysOf(dictionary), (Keys{"a", "b", "c"}));
  EXPECT_TRUE(dictionary.Remove("a"));
  EXPECT_TRUE(dictionary.Remove("c"));
  EXPECT_FALSE(dictionary.Remove("c"));
  EXPECT_EQ(KeysOf(dictionary), Keys{"b"});
  const auto copy = dictionary.Clone();
  copy->SetValue("x", 1);
  copy->SetValue("y", 1);
  EXPECT_EQ(KeysOf(*copy), (Keys{"b", "x", "y"})) << "a copy has freed nothing";
  for (const char* key : {"x", "y", "z"}) dictionary.SetValue(key, key);
  EXPECT_EQ(KeysOf(dictionary), (Keys{"y", "b", "x", "z"}));
  EXPECT_EQ(dictionary.Get<std::string>("z"), "z");
  dictionary.Clear();
  for (const char* key : {"2", "1"}) dictionary.SetValue(key, key);
  EXPECT_EQ(KeysOf(dictionary), (Keys{"2", "1"}));
}

TEST(AttrDic, FindsEachOfManyKeys) {
  AttrDic dictionary;
  for (int i = 0; i < 1000; i++) dictionary.SetValue("key" + std::to_string(i), i);
  for (int i = 0; i < 1000; i += 2) dictionary.Remove("key" + std::to_string(i));
  for (int i = 0; i < 1000; i++) EXPECT_EQ(dictionary.Get<int>("key" + std::to_string(i)), i % 2 ? i : 0);
  EXPECT_EQ(dictionary.GetCount(), 500);
}

TEST(AttrDic, HandsOutItsOwnNodes) {
  const auto data = Make<AttrDic>();
  data->SetValue("level", 3);
  data->Set("list", Make<AttrList>());
  data->Set("none", nullptr);
  data->GetValue("level")->SetInt(4);
  data->Get("list")->AsList()->AddValue("x");
  EXPECT_EQ(data->Get("level"), data->Get("level"));
  EXPECT_EQ(data->ToString(), "{level = 4, list = [x], none = }");
  EXPECT_EQ(data->Get("none"), nullptr);
  EXPECT_EQ(data->AsDic(), data);

  // What isn't there is empty, and stands in no tree.
  data->Get("missing")->AsDic()->SetValue("a", 1);
  for (const char* key : {"missing", "none", "list"}) {
    EXPECT_EQ(data->GetValue(key)->GetAttrValueType(), AttrValueType::EMPTY);
  }
  EXPECT_EQ(data->GetCount(), 3);

  const auto copy = data->Clone();
  EXPECT_EQ(*copy, *data);
  copy->Get("list")->AsList()->AddValue("y");
  copy->SetValue("new", true);
  EXPECT_EQ(data->ToString(), "{level = 4, list = [x], none = }");
}

TEST(AttrDic, HasWhatIsntNull) {
  AttrDic dictionary;
  dictionary.Set("absent", nullptr);
  dictionary.Set("null", Attr::Invalid());
  dictionary.Set("node", MakeValue(0));
  dictionary.SetValue("text", "");
  dictionary.Set("dictionary", Attr::InvalidDic());
  dictionary.Set("list", Attr::InvalidList());
  for (const auto& [key, has] : {std::pair("missing", false),
                                 {"absent", false},
                                 {"null", false},
                                 {"node", true},
                                 {"text", true},
                                 {"dictionary", true},
                                 {"list", true}}) {
    EXPECT_EQ(dictionary.Has(key), has) << key;
    EXPECT_EQ(Attr::IsNullOrEmpty(dictionary.Get(key)), !has) << key;
  }
}

TEST(AttrDic, StoresEachArgumentInItsOwnKind) {
  AttrDic data;
  data.SetValue("literal", "text longer than what lies inside a dictionary");
  data.SetValue("string", std::string("short"));
  data.SetValue("view", std::string_view("a\0b", 3));
  data.SetValue("absent", static_cast<const char*>(nullptr));
  data.SetValue("bool", true);
  data.SetValue("short", std::int16_t{-1});
  data.SetValue("int", 1);
  data.SetValue("long", std::int64_t{1});
  data.SetValue("long long", 1LL);
  data.SetValue("float", 1.5f);
  data.SetValue("double", 1.5);
  std::string kinds;
  for (const auto& [key, child] : data.GetEntries()) {
    kinds += std::to_string(static_cast<int>(child->AsValue()->GetAttrValueType()));
  }
  EXPECT_EQ(kinds, "11112334456");
  EXPECT_EQ(data.Get<std::string>("literal"), "text longer than what lies inside a dictionary");
  EXPECT_EQ(data.GetValue("view")->ToString().size(), 3u);
  EXPECT_TRUE(data.ContainsValue("short"));
  EXPECT_FALSE(data.ContainsValue("1"));
}

TEST(AttrDic, EndsALoopThatChangesIt) {
  AttrDic data;
  data.SetValue("a", 1);
  data.SetValue("b", 1);
  const auto rename = [&] {
    for (const auto& [key, child] : data.GetEntries()) {
      data.Clear();
      EXPECT_EQ(key, "a");
    }
  };
  EXPECT_THROW(rename(), Engine::InvalidOperationError);
}

TEST(AttrRange, KeepsWhatNobodyElseHolds) {
  std::string seen;
  for (const auto& [key, child] :
       Make<AttrDic>(std::map<std::string, std::string>{{"a", "1"}})->GetEntries()) {
    for (const auto& element : Make<AttrDic>()->Get("missing")->AsList()->GetElements())
      seen += element->ToString();
    seen += key + child->ToString();
  }
  EXPECT_EQ(seen, "a1");
}

TEST(AttrDic, ComparesWithoutRegardToOrder) {
  AttrDic one(std::map<std::string, std::string>{{"a", "1"}, {"b", "2"}});
  AttrDic other;
  for (const char* key : {"b", "a"}) other.Set(key, one.Get(key));
  EXPECT_EQ(one, other);
  other.SetValue("b", 2);
  EXPECT_NE(one, other);
  EXPECT_EQ(one.Clone()->GetHashCode(), one.GetHashCode());
  EXPECT_NE(one.GetHashCode(), other.GetHashCode());
}

TEST(AttrList, KeepsToItsBounds) {
  const auto list = Make<AttrList>(std::vector<std::string>{"1", "x"});
  EXPECT_EQ(list->ToList<int>(), (std::vector<int>{1, 0}));
  EXPECT_TRUE(Attr::IsNullOrEmpty(list->Get(2)));
  EXPECT_EQ(list->Get<int>(5), 0);
  EXPECT_THROW(list->Get(-1), std::out_of_range);
  EXPECT_THROW(list->GetValue(2), std::out_of_range);
  EXPECT_THROW(list->SetValue(2, 0), std::out_of_range);
  EXPECT_THROW(list->RemoveAt(2), std::out_of_range);
  EXPECT_FALSE(list->InsertValue(3, 0) || list->InsertValue(-1, 0));
  EXPECT_TRUE(list->InsertValue(2, 7) && list->InsertValue(0, true));
  EXPECT_TRUE(list->Remove(MakeValue("x")));
  EXPECT_EQ(list->ToString(), "[True,1,7]");
  EXPECT_EQ(list->AsDic()->ToString(), "{0 = True, 1 = 1, 2 = 7}");
  EXPECT_EQ(list->AsDic()->AsList()->ToString(), list->ToString());
}

TEST(AttrList, RefusesDuplicatesWhereItIsTold) {
  AttrList list;
  list.SetAllowDuplicates(false);
  EXPECT_TRUE(list.AddValue(1) && list.AddValue(std::int64_t{1}) && list.Add(nullptr));
  EXPECT_FALSE(list.AddValue(1) || list.SetValue(0, 1) || list.InsertValue(0, 1) || list.Add(nullptr));
  EXPECT_EQ(list.GetCount(), 3);
  EXPECT_TRUE(list.Clone()->AddValue(1));
}

TEST(Attr, PrintsForPeople) {
  AttrDic data;
  data.SetValue("a", 1);
  const auto list = Make<AttrList>();
  list->AddValue("x");
  list->AddValue(true);
  data.Set("b", list);
  EXPECT_EQ(data.ToString(), "{a = 1, b = [x,True]}");
  EXPECT_EQ(data.ToJsonString(), R"({"a" : 1, "b" : ["x","true"]})");
}

}  // namespace
}  // namespace Quarrow::Attributes
