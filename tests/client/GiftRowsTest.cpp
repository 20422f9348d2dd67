#include "engine/ui/widgets/Panel.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/TimeUtils.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/services/ServiceLocator.h"
#include "game/social/gifts/AllianceMessage.h"
#include "game/social/inbox/InboxAllianceBasePresenter.h"
#include "game/ui/views/Views.h"
#include "tests/client/RunningClient.h"

namespace KT {
namespace {

class GiftRows : public RunningClient {
 protected:
  static constexpr int kLifetime = 3600;

  GiftRows() {
    Start(Server::Progress::Veteran);
    See("ZIZButton", 60);
    Engine::SceneObject& row = Views::Create("BuildMap/GUI/Alliance/GiftRow");
    row.Add<Engine::Panel>()->SetDepth(5000);
    _row = row.Get<InboxAllianceBasePresenter>();
  }

  static GiftPtr Make(const std::string& params, std::int64_t age = 0) {
    const std::int64_t created = Quarrow::Utils::TimeUtils::GetTimestamp() - age;
    return std::make_shared<AllianceMessage>(*Quarrow::Attributes::MakeDic(
        {{"id", "gift"},
         {"creation_time", created},
         {"ttl", kLifetime},
         {"params", Quarrow::Attributes::JsonAttrParser().ParseString(params)}}));
  }
  void Show(const GiftPtr& gift) {
    const auto hear = [this](const char* what) {
      return [this, what](const auto&) { Heard.push_back(what); };
    };
    _row->Init(gift, {this, hear("chest")}, {this, hear("gift")}, {this, hear("clear")},
               {this, hear("prize")});
    Play(0.5);
  }

  std::vector<std::string> Heard;
  Ref<InboxAllianceBasePresenter> _row;
};

TEST_F(GiftRows, ARowShowsOneKindAfterTheOther) {
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {R"({"gift_type": "castle_upgrade", "from": "{0} [ff0000]Ann", "level": 7})",
       "A gift from {0} [ff0000]Ann", "The castle has grown to level 7."},
      {R"({"gift_type": "alliance_chest", "level": 3})", "Alliance chest, level 3", "Cards for everyone *"},
      {R"({"gift_type": "alliance_tournament_milestone", "level": 2,
           "rewards": [{"resource": "gems", "amount": 5}, {"resource": "gold", "amount": 100}]})",
       "5 gems + 100 gold", "For milestone 2 of the season"},
      {R"({"gift_type": "dragon_evolve", "from": "Ann", "dragon_name": "nobody", "level": 2})",
       "A gift from Ann", "nobody grew to level 2."}};
  for (const auto& [params, title, text] : cases) {
    Show(Make(params));
    EXPECT_TRUE(Sees(std::string("gift/") + title)) << Read("gift/titleLbl");
    EXPECT_TRUE(Sees(std::string("gift/") + text)) << Read("gift/descriptionLbl");
    EXPECT_FALSE(Sees("gift/titleLbl@2"));
  }
}

TEST_F(GiftRows, AGiftIsClaimedOnceAndThenShowsWhatItBrought) {
  const GiftPtr gift =
      Make(R"({"gift_type": "castle_upgrade", "rewards": [{"resource": "gems", "amount": 5}]})");
  Show(gift);
  Press("buttonClaim");
  Press("buttonClaim");
  EXPECT_EQ(std::exchange(Heard, {}), std::vector<std::string>{"gift"});
  Play(0.5);
  EXPECT_TRUE(Sees("loadingSpinner"));
  const auto& home = ServiceLocator::GetUserData()->GetCity();
  const int gems = home.GetGems();
  gift->SetIsClaimed(true);
  _row->ReloadPresenter(gift, true);
  EXPECT_EQ(home.GetGems(), gems + 5);
  Play(0.1);
  EXPECT_TRUE(Sees("gridRewards/x5"));
  EXPECT_FALSE(Sees("loadingSpinner"));
  Press("buttonClear");
  EXPECT_EQ(Heard, std::vector<std::string>{"clear"});
}

TEST_F(GiftRows, AGiftClaimsItselfWhenItsTimeEndsBeforeThePlayersEyes) {
  Show(Make(R"({"gift_type": "castle_upgrade"})", kLifetime - 2));
  Play(3);
  EXPECT_EQ(std::exchange(Heard, {}), std::vector<std::string>{"gift"});
  // One that had expired before waits to be cleared.
  Show(Make(R"({"gift_type": "castle_upgrade"})", kLifetime));
  EXPECT_TRUE(Heard.empty());
  EXPECT_TRUE(Sees("buttonClear"));
}

}  // namespace
}  // namespace KT
