/*
 * Checks the containers that hold the game's models, along with the observable property and the
 * string hashes. The container tests put Rows in by shared pointer and mostly compare the ids that
 * Ids reads back in iteration order. Entities are shared and not copied, so some checks compare
 * addresses to show that an entry outlived a move, a copy or a sort. The steps of a test build on
 * each other, so an expected list reflects the calls above it.
 */
#include <gtest/gtest.h>

#include "game/model/GameData.h"
#include "game/model/base/BaseModel.h"
#include "game/model/base/EntityCollection.h"
#include "game/model/base/EntityDictionary.h"
#include "game/model/base/ObservableProperty.h"
#include "game/model/base/StringHashingExtensions.h"

namespace KT::Model::Base {
namespace {

struct Row : Game::Base::BaseModel {
  // NOLINTNEXTLINE(clang-analyzer-optin.cplusplus.UninitializedObject): the id is what the base begins with.
  explicit Row(int id, int value = 0) : BaseModel{id}, Value(value) {}
  bool operator<(const Row& other) const { return Value < other.Value; }
  std::string ToString() const { return std::to_string(Value); }
  int Value;
};

template <class Rows>
std::vector<int> Ids(const Rows& rows) {
  std::vector<int> ids;
  for (const Row& row : rows) ids.push_back(row.Id);
  return ids;
}

TEST(EntityDictionary, MakesTheKeyTheIdAndKeepsTheOrder) {
  EntityDictionary<Row> rows;
  const Row& first = rows.Add(5, std::make_shared<Row>(7));
  EXPECT_EQ(first.Id, 5);
  // The order goes 5, 9, 1, 3 and then 5, 1, 3 without 9. Set replaces 1 in its place but appends
  // 9, as that key is gone by then.
  for (int id : {9, 1, 3}) rows.Add(id, std::make_shared<Row>(0, id));
  EXPECT_THROW(rows.Add(9, std::make_shared<Row>(0)), Engine::DuplicateKeyError);
  EXPECT_TRUE(rows.Remove(9));
  EXPECT_FALSE(rows.Remove(9));
  rows.Set(1, std::make_shared<Row>(0, 100));
  rows.Set(9, std::make_shared<Row>(0));
  EXPECT_EQ(Ids(rows), (std::vector{5, 1, 3, 9}));
  EXPECT_EQ(rows.FindById(1)->Value, 100);
  EXPECT_EQ(&rows[5], &first);
  EXPECT_EQ(rows.FindById(2), nullptr);
  EXPECT_THROW(rows[2], Engine::KeyNotFoundError);

  EntityDictionary<Row> others;
  // Only the pointers change hands, so first still refers to a live entity and is found in others.
  others.SetInternalData(std::move(rows));
  EXPECT_EQ(others.FindById(5), &first);
  EXPECT_TRUE(rows.IsEmpty());  // NOLINT(bugprone-use-after-move): nothing is left behind.
  EXPECT_EQ(rows.FindById(5), nullptr);
}

TEST(EntityCollection, ListsEntitiesAndIgnoresNull) {
  EntityCollection<Row> rows;
  // The count is read before each Add, so the values 3, 1, 2, 1 get the ids 10 to 13.
  for (int value : {3, 1, 2, 1}) rows.Add(std::make_shared<Row>(10 + rows.GetCount(), value));
  rows.Add(nullptr);
  rows.Insert(0, nullptr);
  const EntityCollection<Row> copy = rows;
  rows.Sort();
  // Rows 11 and 13 tie with the value 1 and keep the order in which they were added.
  EXPECT_EQ(Ids(rows), (std::vector{11, 13, 12, 10}));
  EXPECT_EQ(Ids(copy), (std::vector{10, 11, 12, 13}));
  EXPECT_EQ(&rows[0], &copy[1]);

  // Entities are matched by id: this Row has another address and another value than the listed 12,
  // yet stands for it.
  const Row alike(12);
  EXPECT_EQ(rows.IndexOf(&alike), 2);
  EXPECT_FALSE(rows.Contains(nullptr));
  EXPECT_TRUE(rows.Remove(&alike));
  EXPECT_FALSE(rows.Remove(&alike));
  EXPECT_THROW(rows.RemoveAt(3), std::out_of_range);
  EXPECT_THROW(rows[-1], std::out_of_range);
  // Unlike Add and Insert, Set does store null, and walking over the entries then throws.
  rows.Set(1, nullptr);
  EXPECT_THROW(Ids(rows), Engine::NullReferenceError);
}

TEST(Repositories, GiveEachSearchItsOwnResult) {
  EntityCollection<Row> rows;
  for (int value = 0; value < 4; value++) rows.Add(std::make_shared<Row>(value, value));
  const auto even = rows.FilterBy([](const Row& row) { return row.Value % 2 == 0; });
  const auto odd = rows.FilterBy([](const Row& row) { return row.Value % 2 == 1; });
  EXPECT_EQ(even, (std::vector{&rows[0], &rows[2]}));
  EXPECT_EQ(odd, (std::vector{&rows[1], &rows[3]}));
}

TEST(Repositories, DrawAnyEntityAndGiveUpAfterTenTries) {
  EntityDictionary<Row> rows;
  const auto count = [&rows](bool accepts) {
    int asked = 0;
    // The first half of the condition holds on each call and is there to count it, so the answer
    // is simply accepts.
    const Row* found = rows.FindRandomIf([&](const Row&) { return ++asked > 0 && accepts; });
    EXPECT_EQ(found != nullptr, accepts && !rows.IsEmpty());
    return asked;
  };
  EXPECT_EQ(rows.GetRandomId(), 0);
  EXPECT_EQ(rows.FindRandom(), nullptr);
  EXPECT_EQ(count(true), 0);
  for (int id : {4, 5}) rows.Add(id, std::make_shared<Row>(0));
  EXPECT_EQ(count(true), 1);
  EXPECT_EQ(count(false), 10);
  std::set<int> drawn;
  for (int i = 0; i < 200; i++) drawn.insert(rows.GetRandomId());
  EXPECT_EQ(drawn, (std::set{4, 5}));
}

TEST(Repositories, DescribeTheirEntities) {
  EntityDictionary<Row> dictionary;
  dictionary.Add(7, std::make_shared<Row>(0, 3));
  EXPECT_TRUE(dictionary.ToString().ends_with("\n\tId: 7\n\t3\n")) << dictionary.ToString();
  EXPECT_TRUE(dictionary.ToString().starts_with("EntityDictionary: "));
}

TEST(OrderedMap, KeepsTheOrderOfItsKeys) {
  OrderedMap<std::string, int> map;
  // The right side is evaluated first, so each key gets the count from before its own insertion: b
  // 0, a 1, c 2.
  for (const char* key : {"b", "a", "c"}) map[key] = map.GetCount();
  map.Remove("a");
  int* c = map.Find("c");
  // A key that was removed comes back at the end, not in its old place.
  map["a"] = 9;
  EXPECT_THROW(map.Add("b", 1), Engine::DuplicateKeyError);
  OrderedMap<std::string, int> copy = map;
  map.Clear();
  map = std::move(copy);
  std::string text;
  for (const auto& [key, value] : map) text += key + std::to_string(value);
  EXPECT_EQ(text, "b0c2a9");
  EXPECT_NE(c, map.Find("c"));
  EXPECT_EQ(map.Find("x"), nullptr);
}

TEST(ObservableProperty, TellsOfChangesOnly) {
  struct Listener : Engine::Watched {
    void Hear(ObservableProperty<int>& sender, const ObservableProperty<int>::EventArgs& change) {
      Heard.push_back({change.PreviousValue, change.CurrentValue, sender.GetValue()});
    }
    std::vector<std::vector<int>> Heard;
  } listener;
  ObservableProperty<int> property(3);
  property.ValueChanged.Add({&listener, &Listener::Hear});
  property.SetValue(3);
  property.SetValue(4);
  // The third number is read from the sender, so the property already holds 4 when its listener
  // hears of the change.
  EXPECT_EQ(listener.Heard, (std::vector<std::vector<int>>{{3, 4, 4}}));
}

TEST(StringHashingExtensions, GiveTheIdsThatStoredDataUses) {
  using namespace Game::Base;
  // The CRC of "abc" is 0x352441C2; its bytes in reverse order, 0xC2412435, read as a signed int
  // give this number.
  EXPECT_EQ(StringHashingExtensions::CRC32("abc"), -1035918283);
  // Spelled as single bytes, since a string literal would add its closing zero to the input.
  const std::uint8_t digits[] = {'1', '2', '3', '4', '5', '6', '7', '8', '9'};
  EXPECT_EQ(Crc32::Compute(0x82F63B78, Crc32::DefaultSeed, digits), 0xE3069283)
      << "the check value of CRC-32C";
  EXPECT_EQ(StringHashingExtensions::CRC32(""), 0);
  EXPECT_EQ(StringHashingExtensions::MD5("abc"), -1739587184);
  EXPECT_EQ(StringHashingExtensions::SHA1("abc"), 910072233);
}

}  // namespace
}  // namespace KT::Model::Base
