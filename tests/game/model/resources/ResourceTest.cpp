#include "game/model/resources/Resource.h"

#include <gtest/gtest.h>

#include "game/model/resources/ResourceList.h"
#include "game/model/shop/ShopEnums.h"
#include "game/utils/LocalizationUtils.h"

namespace KT::Model::Game {
namespace {

using Type = Resource::Type;

Resource Chest(const char* name, int amount) {
  Resource chest(Type::CHEST, amount);
  chest.ChestName = name;
  return chest;
}

TEST(Resource, GroupsDigitsFromTheRight) {
  const std::pair<int, const char*> cases[] = {{-5, ""},
                                               {0, ""},
                                               {7, "7"},
                                               {999, "999"},
                                               {1234, "1 234"},
                                               {100000, "100 000"},
                                               {1234567, "1 234 567"}};
  for (const auto& [quantity, text] : cases) EXPECT_EQ(Resource::ConvertQuantityWithSpaces(quantity), text);
}

TEST(Resource, KindsWithoutNamesOfTheirOwnLookLikeGems) {
  EXPECT_EQ(Resource::GetResourceTypeSprite(Type::CARD), "ic-gem");
  EXPECT_EQ(Resource::ToShopResourceType(Type::CARD), Shop::EShopResourceType::Cash);
  EXPECT_EQ(Resource(Type::CARD, 5).GetLocalizedResourceType(), "");
  EXPECT_EQ(Resource(Type::CARD, 5).ToString(), "5 ");
  EXPECT_EQ(Resource(Type::GOLD, 250).ToString(), "250 gold");
}

TEST(Resource, ShowsWhatIsMissingInRed) {
  using Lookup = Quarrow::Locale::LocalizationUtils::Lookup;
  Quarrow::Locale::LocalizationUtils::SetLookup(
      Lookup([](const std::string& key, const std::string&, bool) { return key + " {0}/{1}"; }));
  EXPECT_EQ(Resource(Type::CASTLE, 5).GetAmountWeHaveAndWeNeed(3),
            "HUD_RESOURCE_COST_CASTLE_KEY [FF0000FF]3[-]/5");
  EXPECT_EQ(Resource(Type::GOLD, 5).GetAmountWeHaveAndWeNeed(7), "HUD_RESOURCE_COST_KEY 7/5");
  Quarrow::Locale::LocalizationUtils::SetLookup({});
}

TEST(Resource, SpeaksOfOneAndOfMany) {
  using Lookup = Quarrow::Locale::LocalizationUtils::Lookup;
  static std::string forms = "gem|gems";
  Quarrow::Locale::LocalizationUtils::SetLookup(Lookup([](const std::string& key, const std::string&, bool) {
    return key == "HUD_RESOURCE_GEMS_FORMS_KEY" ? forms : std::string("{0} {1}");
  }));
  EXPECT_EQ(Resource(Type::GEMS, 1).Describe(), "1 gem");
  EXPECT_EQ(Resource(Type::GEMS, 2).Describe(), "2 gems");
  forms = "алмаз|алмаза|алмазов";
  for (const char* text : {"1 алмаз", "3 алмаза", "5 алмазов", "11 алмазов", "21 алмаз", "112 алмазов"})
    EXPECT_EQ(Resource(Type::GEMS, std::atoi(text)).Describe(), text);
  Quarrow::Locale::LocalizationUtils::SetLookup({});
}

TEST(ResourceAmount, TakesTheLargerPositiveAmount) {
  struct {
    int Gold, Gems;
    Type Kind;
    int Amount;
  } const cases[] = {{5, 5, Type::GOLD, 5}, {0, 3, Type::GEMS, 3}, {-1, 0, Type::NONE, 0}};
  for (const auto& [gold, gems, type, amount] : cases) {
    const ResourceAmount result = ResourceAmount::CreateResourceAmount(gold, gems);
    EXPECT_EQ(result.Type, type);
    EXPECT_EQ(result.Amount, amount);
  }
}

TEST(ResourceList, MergesOnlyTheSameThing) {
  ResourceList list;
  list.Add(Chest("chest_gold", 1));
  list.Add(Chest("chest_silver", 1));
  list.Add(Chest("chest_gold", 2));
  list.Add(Resource(Type::GOLD, 2'000'000'000));
  ResourceList copy = list;
  copy.Add(Resource(Type::GOLD, 2'000'000'000));

  ASSERT_EQ(list.GetCount(), 3);
  EXPECT_EQ(list[0].Amount, 3);
  EXPECT_EQ(list.GetResourceAmountByType(Type::CHEST), 4);
  EXPECT_EQ(list[2].Amount, 2'000'000'000) << "a copy has amounts of its own";
  EXPECT_EQ(copy[2].Amount, 2'147'483'647);
}

TEST(ResourceList, RemovesOneUnitAtATime) {
  ResourceList list({Resource(Type::GEMS, 2), Resource(Type::GEMS, 5)});
  EXPECT_FALSE(list.Remove(Resource(Type::GEMS, 100)));
  EXPECT_EQ(list[0].Amount, 1);
  EXPECT_TRUE(list.Remove(Resource(Type::GEMS)));
  EXPECT_EQ(list.ToString(), "5 gems");
  EXPECT_FALSE(list.Remove(Resource(Type::GOLD)));
}

}  // namespace
}  // namespace KT::Model::Game
