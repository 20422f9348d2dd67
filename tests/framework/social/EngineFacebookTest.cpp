/*
 * Runs EngineFacebook against the engine's social network, whose answers are set as text under the
 * path that is asked for. A test makes its calls, then Settle runs the frames in which they end
 * and takes the texts heard so far. State changes and callbacks write to the same list, so their
 * order is part of what is expected.
 */
#include "framework/social/facebook/EngineFacebook.h"

#include "framework/core/scheduling/ICoroutineRunner.h"
#include "tests/framework/social/PlatformFixture.h"

namespace Quarrow::Social {
namespace {

using Base::Error;

class EngineFacebookTest : public PlatformFixture {
 protected:
  EngineFacebookTest() {
    network.ClosesLogin = false;
    network.Answers = {
        {"me", R"({"id": "1", "name": "Me", "picture": {"data": {"is_silhouette": true, "url": "x"}}})"},
        {"/me/friends", R"({"data": [{"id": "2", "name": "Pal", "installed": true}, {"name": "nobody"}]})"},
        {"/me/invitable_friends", R"({"data": [{"id": "2"}, {"id": "3"}]})"}};
    facebook.GetLoginPermissions() = {"public_profile"};
    facebook.StateChangeEvent.Add({this, [this] { outcomes.push_back("changed"); }});
  }

  // Declared before the client, which is constructed with it and is therefore destroyed first.
  Utils::ImmediateCoroutineRunner runner;
  EngineFacebook facebook{runner};
};

// The two friend lists share id 2, and one entry has no id, so 2,3 is what remains. The picture is
// a silhouette, so its url x is not taken and the name stands alone as Me.
TEST_F(EngineFacebookTest, ALoginBringsThePlayerAndEachFriendOnce) {
  facebook.Login({this, Record()}, false);
  EXPECT_EQ(Settle(), Texts{"Login needs ui."});
  facebook.Login({this, Record()});
  EXPECT_EQ(Settle(), (Texts{"changed", ""}));
  EXPECT_TRUE(facebook.IsConnected());
  EXPECT_EQ(facebook.GetUser()->Name + facebook.GetUser()->PhotoUrl, "Me");
  EXPECT_EQ(facebook.GetFriendsIds(), "2,3");
  EXPECT_TRUE(facebook.HasPermissions({"public_profile"}));
  EXPECT_FALSE(facebook.HasPermissions({"public_profile", "mail"}));

  // The stored token needs no dialog.
  facebook.Login({this, Record()}, false);
  EXPECT_EQ(Settle(), (Texts{"changed", ""}));

  facebook.Logout({this, Record()});
  EXPECT_EQ(Settle(), (Texts{"changed", ""}));
  EXPECT_EQ(facebook.GetUser()->UserId, "");
  EXPECT_EQ(facebook.GetFriendsIds(), "");
}

TEST_F(EngineFacebookTest, AFailedLoginIsTriedThreeTimesInARun) {
  int attempts = 0;
  struct Refusing final : Engine::SocialNetwork {
    explicit Refusing(int& count) : Attempts(count) {}
    void LogIn(const std::vector<std::string>& permissions,
               Engine::Callback<void(const std::string&)> done) override {
      Attempts++;
      SocialNetwork::LogIn(permissions, std::move(done));
    }
    int& Attempts;
  };
  const auto refusing = std::make_shared<Refusing>(attempts);
  refusing->Error = "no";
  Engine::Supplied<Engine::SocialNetwork>::Set(refusing);
  EngineFacebook refused(runner);
  // Both logins use one client: the first makes one attempt and three more, the second stops after
  // one. The exchange sets the count back to zero, so that each login is counted by itself.
  for (const int expected : {4, 1}) {
    refused.Login({this, Record()});
    EXPECT_EQ(Settle(), Texts{"no"});
    EXPECT_EQ(std::exchange(attempts, 0), expected);
  }
  refusing->Error.clear();
  // The constructor switched ClosesLogin off for the fixture's own network only. This object keeps
  // the default, so a login without an error ends as cancelled.
  refused.Login({this, Record()});
  EXPECT_EQ(Settle(), Texts{"Login cancelled."});
}

TEST_F(EngineFacebookTest, AnswersThatMakeNoSenseAreErrors) {
  network.Answers["me"] = R"({"name": "Nobody"})";
  facebook.Login({this, Record()});
  EXPECT_EQ(Settle(), (Texts{"changed", "Could not read the user json"}));
  network.Answers["me"] = "<html>";
  facebook.Login({this, Record()});
  facebook.QueryGraph(FacebookGraphQuery("me"), {this, Record()});
  facebook.LoadPhoto("9", {this, Record()});
  network.Answers["9/picture"] = "no picture";
  facebook.LoadPhoto("9", {this, Record()});
  const Texts heard = Settle();
  // One state change and four callbacks make five. The loop leaves the wording open and only needs
  // every callback to carry an error.
  ASSERT_EQ(heard.size(), 5u);
  for (const std::string& text : heard) EXPECT_NE(text, "");
}

TEST_F(EngineFacebookTest, RequestsAndPostsGoThroughTheDialogs) {
  FacebookAppRequest request("Play with me");
  facebook.SendAppRequest(request, {this, Record()});
  facebook.PostOnWallWithDialog({"name", "message"}, {this, Record()});
  EXPECT_EQ(Settle(), (Texts{"Facebook is not logged in", "Facebook is not logged in"}));
  facebook.Login();
  Settle();

  request.Filter = FacebookAppRequest::FilterType::AppUsers;
  request.FilterGroups = {{"pals", {"2"}}};
  std::string id;
  facebook.SendAppRequest(request,
                          {this, [&](const FacebookAppRequest& sent, const Error&) { id = sent.RequestId; }});
  FacebookWallPost post("name", "message");
  post.To = "me";
  facebook.PostOnWallWithDialog(
      post, {this, [&](const FacebookWallPost& sent, const Error&) { id += sent.PostId; }});
  Settle();
  // The request's callback assigns and the post's appends, so this text also shows that the
  // request was answered first.
  EXPECT_EQ(id, "1post-1");
  // A post to "me" reaches the network without a recipient.
  EXPECT_EQ(network.Posts.at(0).To, "");
  const auto& filters = network.Requests.at(0).Filters;
  ASSERT_EQ(filters.size(), 2u);
  EXPECT_EQ(std::get<std::string>(filters[0]), "app_users");
  EXPECT_EQ(std::get<Engine::SocialNetwork::FilterGroup>(filters[1]).Name, "pals");
}

}  // namespace
}  // namespace Quarrow::Social
