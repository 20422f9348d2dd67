/*
 * Covers three parts that need little of each other: reading the result of a Facebook request,
 * posting on a wall by a graph query, and the Game Center client. The client's login needs two
 * sources, a verification that arrives as a native message and the platform's own services. Its
 * tests therefore send that message through the handler as well as running the frames.
 */
#include "framework/core/platform/NativeCallsHandler.h"
#include "framework/social/facebook/EmptyFacebook.h"
#include "framework/social/gamecenter/EngineGameCenter.h"
#include "tests/framework/social/PlatformFixture.h"

namespace Quarrow::Social {
namespace {

using Base::Error;

TEST(FacebookAppRequest, ReadsWhoWasChosenInEveryFormOfTheResult) {
  // The recipient "a" is set beforehand and has to stay first in every case. Indexed keys, a list
  // and a text with commas add to it, numbers are read as text, and the empty piece in "5,,6" is
  // dropped. An object under "to", or a list as the whole result, adds nobody.
  const std::pair<const char*, const char*> cases[] = {{R"({"to[0]": 1, "to[1]": "2"})", "a,1,2"},
                                                       {R"({"to": [3, "a", 4]})", "a,3,4"},
                                                       {R"({"to": "5,,6"})", "a,5,6"},
                                                       {R"({"to": {"b": "c"}})", "a"},
                                                       {R"(["to"])", "a"}};
  for (const auto& [result, recipients] : cases) {
    FacebookAppRequest request;
    request.SetTo("a");
    request.SetResultUrl(result);
    EXPECT_EQ(request.GetTo(), recipients);
    EXPECT_FALSE(request.RequestCancelled);
  }
  for (const char* result : {R"({"error_code": 4201})", R"({"cancelled": true})"}) {
    FacebookAppRequest request;
    request.SetResultUrl(result);
    EXPECT_TRUE(request.RequestCancelled);
  }
}

TEST(BaseFacebook, PostsOnAWallThroughTheGraph) {
  struct Graph final : EmptyFacebook {
    // Answers at once and without a network. The id is written as a number, so the expected "77"
    // shows that it is read back as text.
    void QueryGraph(FacebookGraphQuery query, FacebookGraphQueryDelegate cbk) override {
      Asked = query.Path + ' ' + query.GetFlatParams()["actions"];
      query.Response->SetValue("post_id", 77);
      cbk(query, {});
    }
    std::string Asked, PostId;
  } facebook;
  FacebookWallPost post("name", "message");
  post.To = "me";
  post.AddAction("Play", "game");
  facebook.PostOnWall(
      post, {&facebook, [&](const FacebookWallPost& done, const Error&) { facebook.PostId = done.PostId; }});
  EXPECT_EQ(facebook.Asked, R"(me/feed [{"name":"Play","link":"game"}])");
  EXPECT_EQ(facebook.PostId, "77");
}

class EngineGameCenterTest : public PlatformFixture {
 protected:
  static constexpr const char* kVerified = R"(Notify;{"url": "key", "signature": "YQ==", "timestamp": 5})";

  EngineGameCenterTest() {
    platform.Accepts = true;
    platform.Friends = {{"pal", "Pal"}};
    platform.Achievements = {{.Id = "wins", .Percent = 10}};
  }

  // Declared before the client, which is given a reference to it.
  Utils::NativeCallsHandler& handler = *Engine::Create("handler")->Add<Utils::NativeCallsHandler>();
  EngineGameCenter gameCenter{handler, true};
};

TEST_F(EngineGameCenterTest, LoginWaitsForTheVerification) {
  gameCenter.Login({this, Record()});
  // The platform accepts the player, yet eight frames bring no callback, because the message has
  // not come.
  EXPECT_EQ(Settle(), Texts{});
  EXPECT_FALSE(gameCenter.IsConnected());
  handler.ReceiveNativeMessage(kVerified);
  EXPECT_EQ(Settle(), Texts{""});
  // The signature arrives as YQ== and is stored decoded.
  EXPECT_EQ(gameCenter.GetUser().Verification.Signature, "a");
  EXPECT_EQ(gameCenter.GetFriends().at(0).Alias, "Pal");
}

TEST_F(EngineGameCenterTest, LoginEndsAtItsFirstFailure) {
  const std::pair<const char*, const char*> cases[] = {
      {R"(Notify;{"error": true, "errorMessage": "No"})", "No"},
      {"Notify;<html>", "Error reading data"},
      {kVerified, "Could not load friends."}};
  // The platform is offline in all cases, but the first two end at the verification and never
  // report it. Only the verified one gets as far as the friends.
  platform.IsOffline = true;
  for (const auto& [message, error] : cases) {
    platform.LogOut();
    // The message comes before the login here, so a verification that is early has to be kept
    // until it is needed.
    handler.ReceiveNativeMessage(message);
    gameCenter.Login({this, Record()});
    EXPECT_EQ(Settle(), Texts{error});
  }
}

TEST_F(EngineGameCenterTest, ReportsAnAchievementOnceAndKeepsPhotosInTheirFolder) {
  gameCenter.UpdateScore({"board", 1}, {this, Record()});
  handler.ReceiveNativeMessage(kVerified);
  gameCenter.Login();
  EXPECT_EQ(Settle(), Texts{"GameCenter is not logged in"});

  // The 150 is cut to 100. The 20 that follows is lower, so it succeeds without taking the
  // achievement back.
  gameCenter.UpdateAchievement({"wins", 150});
  gameCenter.UpdateAchievement({"wins", 20}, {this, Record()});
  gameCenter.UpdateAchievement({"other", 20}, {this, Record()});
  // An id becomes part of a file path, so one that would lead out of the folder is refused before
  // any photo is looked for.
  gameCenter.LoadPhoto("../pal", 64, {this, Record()});
  gameCenter.LoadPhoto("pal", 64, {this, Record()});
  EXPECT_EQ(Settle(), (Texts{"", "Achievement not found", "The id ../pal can't name a photo.",
                             "User with id pal does not have an image."}));
  EXPECT_EQ(gameCenter.GetAchievements().at(0).Percent, 100);

  gameCenter.ResetAchievements({this, Record()});
  EXPECT_EQ(Settle(), Texts{""});
  EXPECT_EQ(gameCenter.GetAchievements().at(0).Percent, 0);
}

}  // namespace
}  // namespace Quarrow::Social
