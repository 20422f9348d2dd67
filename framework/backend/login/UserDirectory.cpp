/*
 * Finds users and friends through the backend, has the links add their photos, and remembers the
 * people it has met. A question becomes a `Lookup` whose blocks go out one after another, each
 * answer being merged into a list before the next block is sent. The result may then pass through
 * a `PhotoRound`, which asks each link about each user in turn. Both end by adding people to the
 * cache, which later questions by id consult before the backend. Control runs through callbacks,
 * so the shared state of a lookup or round is what carries it from one answer to the next.
 */
#include "framework/backend/login/UserDirectory.h"

#include <algorithm>

#include "framework/attributes/AttrList.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/backend/login/LoginProtocol.h"
#include "framework/backend/login/QuarrowLogin.h"

namespace Quarrow::Login {

using Base::Error;
using Base::ErrorDelegate;
using Network::HttpResponse;

/// A question about many accounts, which goes out block by block.
struct UserDirectory::Lookup {
  std::vector<UserMapping> Mappings;
  ErrorType Type;
  /// Takes the answers. `Done` keeps it alive.
  UserList* Users;
  // Called when no mapping is left, or with the first error, which ends the lookup.
  Base::ErrorDelegate Done;
  // Mappings before this index have been sent.
  std::size_t Asked = 0;
};

// One pass over the users and links, shared by the loop in `FetchPhotos` and by the answers that
// resume it.
struct UserDirectory::PhotoRound {
  UserList Users;
  std::vector<ILink*> Links;
  std::uint32_t Size;
  UsersDelegate Done;
  /// Counts the pairs of a user and a link.
  std::size_t Asked = 0;
  std::size_t Answered = 0;
  // True during the call to a link, which tells an answer whether the loop is still running
  // beneath it.
  bool IsAsking = false;
  Error LastError;
};

void UserDirectory::Clear() {
  ClearUsersCache();
  _friends.clear();
}

// ---- friends

void UserDirectory::UpdateFriends(UsersDelegate cbk) {
  std::vector<UserMapping> mappings;
  for (ILink* link : _login.GetLinks().GetAll()) link->GetFriendsData(mappings);
  UpdateFriends(mappings, std::move(cbk));
}

void UserDirectory::UpdateFriends(const std::vector<UserMapping>& mappings, UsersDelegate cbk) {
  // Without a backend the answer is an empty list. With a backend but no mappings, it is the
  // friends already known.
  if (_login.IsFakeEnvironment()) return cbk({}, {});
  if (mappings.empty()) return cbk(_friends, {});
  const auto done = [this, mappings, cbk](const Error& error) { OnUpdateFriendsEnd(mappings, error, cbk); };
  // Answers are merged straight into `_friends`, so what earlier blocks brought stays there when a
  // later one fails.
  AskNextBlock(std::make_shared<Lookup>(Lookup{mappings, ErrorType::Friends, &_friends, {this, done}}));
}

void UserDirectory::OnUpdateFriendsEnd(const std::vector<UserMapping>& mappings, const Error& error,
                                       const UsersDelegate& cbk) {
  UserList found;
  std::ranges::copy_if(_friends, std::back_inserter(found), [&](const auto& user) {
    // Id and provider must both match, so friends known from earlier updates are left out unless
    // they were asked for now.
    return std::ranges::find_first_of(user->GetLinks(), mappings) != user->GetLinks().end();
  });
  if (_autoUpdateFriendsPhotosSize != 0 && !found.empty()) {
    // Photos that arrive don't make up for a block that has failed.
    const auto done = [cbk, error](const UserList& users, const Error& photoError) {
      cbk(users, error.HasError() ? error : photoError);
    };
    GetUsersPhotos(std::move(found), _autoUpdateFriendsPhotosSize, {this, done});
  } else if (cbk) {
    // This branch hands over the whole friend list, the photo branch only the friends found.
    // There, `FetchPhotos` fills the cache instead.
    UpdateUsersCache(found);
    cbk(_friends, error);
  }
}

void UserDirectory::CleanOldFriends() {
  const std::vector<ILink*> links = _login.GetLinks().GetAll();
  // A friend stays while at least one link claims them. With no links at all, the list is emptied.
  std::erase_if(_friends, [&](const auto& user) {
    return std::ranges::none_of(links, [&](ILink* link) { return link->IsFriend(*user); });
  });
}

void UserDirectory::GetFriendsByTempId(const TempIds& userIds, UserList& users) const {
  std::ranges::copy_if(_friends, std::back_inserter(users),
                       [&](const auto& user) { return std::ranges::count(userIds, user->GetTempId()) > 0; });
}

// ---- asking the backend

void UserDirectory::GetUsersById(const Ids& userIds, std::uint32_t photoSize, UsersDelegate cbk) {
  const auto users = std::make_shared<UserList>();
  std::vector<UserMapping> missing;
  for (const std::uint64_t id : userIds) {
    // A new record has no id and no accounts, so it equals nobody and `Combine` copies the cached
    // person into it.
    if (const auto user = std::make_shared<User>(); GetCachedUserById(id, *user)) {
      users->push_back(user);
    } else {
      missing.push_back({std::to_string(id), LoginProtocol::kBackendProvider});
    }
  }
  const auto done = [this, users, photoSize, cbk](const Error& error) {
    // Runs after a failure too, so users from the blocks that did arrive are remembered. Cached
    // users come first in the list, not in the order of the ids asked for.
    UpdateUsersCache(*users);
    if (photoSize != 0 && !error.HasError()) return GetUsersPhotos(*users, photoSize, cbk);
    cbk(*users, error);
  };
  // When the cache knew everybody, `missing` is empty and `done` runs at once without a request.
  AskNextBlock(
      std::make_shared<Lookup>(Lookup{std::move(missing), ErrorType::Users, users.get(), {this, done}}));
}

void UserDirectory::AskNextBlock(const std::shared_ptr<Lookup>& lookup) {
  const std::size_t left = lookup->Mappings.size() - lookup->Asked;
  if (left == 0) return lookup->Done({});
  // A block size of 0 sends everything together. With 250 mappings and a size of 100, the requests
  // carry 100, 100 and 50.
  const std::size_t count = _userMappingsBlock == 0 ? left : std::min<std::size_t>(left, _userMappingsBlock);
  const auto block = std::span(lookup->Mappings).subspan(lookup->Asked, count);
  // Moved on before sending, so that the call made from the answer starts at the next block.
  lookup->Asked += count;

  Network::HttpRequest request = _login.MakeRequest("user/link/mapping");
  const auto ids = LoginProtocol::GroupByProvider({block.begin(), block.end()});
  request.AddParam("ids", Attributes::JsonAttrSerializer().SerializeString(*ids));
  const auto onResponse = [this, lookup](const HttpResponse& response) {
    Error error = _login._errors.HandleResponseErrors(response, lookup->Type);
    if (!error.HasError()) error = ParseUsersResponse(response, *lookup->Users);
    if (error.HasError()) return lookup->Done(error);
    AskNextBlock(lookup);
  };
  _login.Send(std::move(request), {this, onResponse});
}

Error UserDirectory::ParseUsersResponse(const HttpResponse& response, UserList& users) {
  std::shared_ptr<Attributes::Attr> body;
  try {
    body = LoginProtocol::ReadBody(response);
  } catch (const Engine::FormatError& failure) {
    const Error error(failure.what());
    _login._errors.NotifyError(ErrorType::UsersParse, error);
    return error;
  }
  // An answer without a body adds nobody and counts as a success, so the lookup goes on.
  if (!body) return {};

  for (const auto& element : body->AsList()->GetElements()) {
    const auto user = element ? LoginProtocol::LoadUser(*element) : nullptr;
    if (!user) continue;
    // The links see the user before the comparison below, so an account that one of them adds
    // counts in it.
    for (ILink* link : _login.GetLinks().GetAll()) link->UpdateUser(*user);
    // The newer record replaces those of the same person and goes to the end of the list.
    std::erase_if(users, [&](const auto& other) { return *other == *user; });
    users.push_back(user);
  }
  return {};
}

// ---- photos

void UserDirectory::GetUsersPhotosByTempId(const TempIds& userIds, std::uint32_t photoSize,
                                           UsersDelegate cbk) {
  UserList users;
  // Temporary ids that nobody in the cache has are dropped, since the backend can't be asked about
  // them.
  GetCachedUsersByTempId(userIds, users);
  GetUsersPhotos(std::move(users), photoSize, std::move(cbk));
}

void UserDirectory::GetUsersPhotos(UserList users, std::uint32_t photoSize, UsersDelegate cbk) {
  for (const auto& user : users) {
    if (user->GetId() != 0) GetCachedUserById(user->GetId(), *user);
  }
  FetchPhotos(std::make_shared<PhotoRound>(
      PhotoRound{std::move(users), _login.GetLinks().GetAll(), photoSize, std::move(cbk)}));
}

/// Most links answer inside the call. The loop goes on after those, since thousands of friends would
/// otherwise nest as many calls.
void UserDirectory::FetchPhotos(const std::shared_ptr<PhotoRound>& round) {
  const ErrorDelegate onPhoto(this, [this, round](const Error& error) {
    round->LastError = error;
    round->Answered++;
    // An answer inside the call only counts itself, and the loop carries on. A later one finds the
    // loop gone and has to start it again.
    if (!round->IsAsking) FetchPhotos(round);
  });
  const std::size_t links = round->Links.size();
  // Without links the product is 0, so the division below isn't reached and the round ends at
  // once.
  while (round->Asked < round->Users.size() * links) {
    const std::size_t pair = round->Asked++;
    round->IsAsking = true;
    // Goes through all links of one user before the next user: with 3 links, pair 7 is link 1 of
    // user 2.
    round->Links[pair % links]->UpdateUserPhoto(round->Users[pair / links], round->Size, onPhoto);
    round->IsAsking = false;
    // The link hasn't answered yet. Its answer resumes the round, so no two pairs are ever waiting
    // together.
    if (round->Answered < round->Asked) return;
  }
  UpdateUsersCache(round->Users);
  round->Done(round->Users, round->LastError);
}

// ---- the cache

template <class Predicate>
bool UserDirectory::FillFromCache(User& user, Predicate matches) const {
  // The local user is tried first, since they needn't be in `_users`.
  std::shared_ptr<User> known = _login.GetUser();
  if (!known || !matches(*known)) {
    const auto found = std::ranges::find_if(_users, [&](const auto& other) { return matches(*other); });
    known = found == _users.end() ? nullptr : *found;
  }
  if (known) user.Combine(*known);
  // Tells whether somebody matched, not whether `user` changed: `Combine` leaves it as it was when
  // it already is that person.
  return known != nullptr;
}

bool UserDirectory::GetCachedUserById(std::uint64_t userId, User& user) const {
  return FillFromCache(user, [&](const User& other) { return other.GetId() == userId; });
}

bool UserDirectory::GetCachedUserByTempId(const std::string& tempId, User& user) const {
  return FillFromCache(user, [&](const User& other) { return other.GetTempId() == tempId; });
}

void UserDirectory::GetCachedUsersById(const Ids& userIds, UserList& users) const {
  for (const std::uint64_t id : userIds) {
    if (const auto user = std::make_shared<User>(); GetCachedUserById(id, *user)) users.push_back(user);
  }
}

void UserDirectory::GetCachedUsersByTempId(const TempIds& userIds, UserList& users) const {
  for (const std::string& id : userIds) {
    if (const auto user = std::make_shared<User>(); GetCachedUserByTempId(id, *user)) users.push_back(user);
  }
}

void UserDirectory::UpdateUsersCache(const UserList& users) {
  for (const auto& user : users) {
    // The first record of a person stays and later ones are ignored. The cache holds the same
    // object as the caller's list, so changes to it show in both.
    if (std::ranges::none_of(_users, [&](const auto& cached) { return *cached == *user; }))
      _users.push_back(user);
  }
}

}  // namespace Quarrow::Login
