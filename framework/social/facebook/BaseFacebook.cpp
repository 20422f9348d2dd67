/*
 * Joins the ids of friends into one string and turns a wall post into a Graph query, relying on
 * GetFriends and QueryGraph of the concrete class.
 */
#include "framework/social/facebook/BaseFacebook.h"

#include "framework/attributes/AttrList.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/attributes/MakeDic.h"

namespace Quarrow::Social {

using namespace Attributes;

namespace {

// No actions give an empty string rather than an empty JSON list; one action gives a list with a
// single object.
std::string WriteActions(const std::vector<FacebookWallPostAction>& actions) {
  if (actions.empty()) return {};
  const auto list = Make<AttrList>();
  for (const FacebookWallPostAction& action : actions)
    list->Add(MakeDic({{"name", action.Name}, {"link", action.Link}}));
  return JsonAttrSerializer().SerializeString(*list);
}

}  // namespace

std::string BaseFacebook::GetFriendsIds(const FacebookFriendFilterDelegate& includeFriend) const {
  std::vector<std::string> ids;
  for (const FacebookUser& user : GetFriends()) {
    // An empty filter lets everyone through. Friends with the ids 12 and 34 give "12,34".
    if (!includeFriend || includeFriend(user)) ids.push_back(user.UserId);
  }
  return Utils::StringUtils::Join(ids, ",");
}

// The query takes its values first, because the post is then moved into the reply's callback,
// which keeps it until the answer and hands it back. A post to "me" goes to "me/feed".
void BaseFacebook::PostOnWall(FacebookWallPost post, FacebookWallPostDelegate cbk) {
  FacebookGraphQuery query(post.To + "/feed", FacebookGraphQuery::MethodType::POST);
  SetAll(*query.Params, {{"picture", post.GetPictureText()},
                         {"link", post.GetLinkText()},
                         {"name", post.Name},
                         {"caption", post.Caption},
                         {"message", post.Message},
                         {"description", post.Description},
                         {"actions", WriteActions(post.Actions)}});
  auto onReply = [post = std::move(post), cbk](const FacebookGraphQuery& answered,
                                               const Base::Error& error) mutable {
    post.PostId = answered.Response->Get<std::string>("post_id");
    cbk(post, error);
  };
  QueryGraph(std::move(query), {this, std::move(onReply)});
}

}  // namespace Quarrow::Social
