#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "framework/core/toolkit/GenericFactory.h"
#include "framework/core/toolkit/MemberAttributeConfiguration.h"

namespace Quarrow::Utils {
namespace {

using testing::ElementsAre;

struct NumberFactory : IGenericFactory<int, std::string> {
  NumberFactory(std::string name, int limit) : Name(std::move(name)), Limit(limit) {}
  bool SupportsModel(const int& model) const override { return model < Limit; }
  std::string Create(const int& model) override { return Name + std::to_string(model); }
  std::string Name;
  int Limit;
};

TEST(FamilyGenericFactory, FirstMemberThatFitsBuilds) {
  FamilyGenericFactory<int, std::string> family;
  EXPECT_FALSE(family.SupportsModel(1));
  EXPECT_THROW(family.Create(1), Engine::InvalidOperationError);
  EXPECT_THROW(family.Add(nullptr), Engine::ArgumentError);
  family.Add(std::make_shared<NumberFactory>("small", 10));
  family.Add(std::make_shared<NumberFactory>("large", 100));
  EXPECT_THAT(GenericFactoryExtensions::CreateMultiple(family, std::vector{5, 50}),
              ElementsAre("small5", "large50"));
  EXPECT_FALSE(family.SupportsModel(500));
}

struct Label {
  std::string Key;
};

struct Page {
  virtual ~Page() = default;
  std::string Title = "old";
};
struct ShopScreen : Page {
  std::string Offer = "old";
  std::string Both = "x";
  int Price = 0;
};

struct TextObserver : BaseMemberAttributeObserver<std::string, Label> {
  explicit TextObserver(std::string name) : Name(std::move(name)) {}
  std::string ApplyType(const std::string& value, const Label& label) override {
    return value + Name + label.Key;
  }
  std::unique_ptr<IMemberAttributeObserver<Label>> Clone() const override {
    return std::make_unique<TextObserver>(Name + "'");
  }
  std::string Name;
};

TEST(MemberAttributeConfiguration, FillsTheAnnotatedMembersOfTheObjectsOwnClass) {
  MemberAttributes<Label>::Add(&Page::Title, {"TITLE"});
  MemberAttributes<Label>::Add(&ShopScreen::Offer, {"OFFER"});
  MemberAttributes<Label>::Add(&ShopScreen::Both, {"1"});
  MemberAttributes<Label>::Add(&ShopScreen::Both, {"2"});

  MemberAttributeConfiguration<Label> configuration;
  ShopScreen shop;
  Page* screen = &shop;
  EXPECT_THROW(configuration.Apply(screen), Engine::InvalidOperationError);
  configuration.AddObserver(std::make_shared<TextObserver>(":"));
  configuration.AddObserver(std::make_shared<TextObserver>("never"));
  configuration.Apply(screen);
  EXPECT_EQ(shop.Title, "old");
  EXPECT_EQ(shop.Offer, "old:'OFFER");
  EXPECT_EQ(shop.Both, "x:'1:'2");
  configuration.Apply(static_cast<Page*>(nullptr));

  MemberAttributes<Label>::Add(&ShopScreen::Price, {"PRICE"});
  EXPECT_THROW(configuration.Apply(screen), Engine::InvalidOperationError);
  configuration.Dispose();
  EXPECT_THROW(configuration.Apply(screen), Engine::InvalidOperationError);
}

}  // namespace
}  // namespace Quarrow::Utils
