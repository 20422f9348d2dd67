#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "framework/backend/login/User.h"

namespace Quarrow::Network {
class HttpResponse;
}

namespace Quarrow::Login {

class QuarrowLogin;

/// The other people whom the login knows. It asks the backend which users stand behind accounts and ids, has
/// the links fetch their photos, and remembers everybody it has seen.
class UserDirectory final : public Engine::Watched {
 public:
  using Ids = std::vector<std::uint64_t>;
  using TempIds = std::vector<std::string>;

  explicit UserDirectory(QuarrowLogin& login) : _login(login) {}

  /// Whether the friends are fetched when a link connects.
  bool GetAutoUpdateFriends() const { return _autoUpdateFriends; }
  void SetAutoUpdateFriends(bool value) { _autoUpdateFriends = value; }
  /// In pixels; 0 for no photos.
  std::uint32_t GetAutoUpdateFriendsPhotosSize() const { return _autoUpdateFriendsPhotosSize; }
  void SetAutoUpdateFriendsPhotosSize(std::uint32_t size) { _autoUpdateFriendsPhotosSize = size; }
  /// How many accounts one request asks about; 0 for all. The backend refuses more than 300.
  std::uint32_t GetUserMappingsBlock() const { return _userMappingsBlock; }
  void SetUserMappingsBlock(std::uint32_t count) { _userMappingsBlock = count; }

  const UserList& GetFriends() const { return _friends; }
  /// From the friends of every link.
  void UpdateFriends(UsersDelegate cbk = {});
  /// A failure keeps the friends that were read before it.
  void UpdateFriends(const std::vector<UserMapping>& mappings, UsersDelegate cbk = {});
  /// Drops those whom no link calls a friend any more.
  void CleanOldFriends();
  void GetFriendsByTempId(const TempIds& userIds, UserList& users) const;

  /// Asks the backend only about those who aren't cached. A `photoSize` of 0 fetches no photos.
  void GetUsersById(const Ids& userIds, std::uint32_t photoSize, UsersDelegate cbk);
  void GetUsersById(const Ids& userIds, UsersDelegate cbk) { GetUsersById(userIds, 0, std::move(cbk)); }
  void GetUsersPhotosById(const Ids& userIds, std::uint32_t photoSize, UsersDelegate cbk) {
    GetUsersById(userIds, photoSize, std::move(cbk));
  }
  /// Asks each link for each user, one after the other. The callback hears the error of the last.
  void GetUsersPhotos(UserList users, std::uint32_t photoSize, UsersDelegate cbk);
  void GetUsersPhotosByTempId(const TempIds& userIds, std::uint32_t photoSize, UsersDelegate cbk);

  // These fill `user` from the player or the cache, and say whether they found anybody.
  bool GetCachedUserById(std::uint64_t userId, User& user) const;
  bool GetCachedUserByTempId(const std::string& tempId, User& user) const;
  // These append copies.
  void GetCachedUsersById(const Ids& userIds, UserList& users) const;
  void GetCachedUsersByTempId(const TempIds& userIds, UserList& users) const;
  void ClearUsersCache() { _users.clear(); }
  /// The friends too.
  void Clear();

 private:
  struct Lookup;
  struct PhotoRound;

  void AskNextBlock(const std::shared_ptr<Lookup>& lookup);
  Base::Error ParseUsersResponse(const Network::HttpResponse& response, UserList& users);
  void OnUpdateFriendsEnd(const std::vector<UserMapping>& mappings, const Base::Error& error,
                          const UsersDelegate& cbk);
  void FetchPhotos(const std::shared_ptr<PhotoRound>& round);
  template <class Predicate>
  bool FillFromCache(User& user, Predicate matches) const;
  void UpdateUsersCache(const UserList& users);

  QuarrowLogin& _login;
  UserList _friends;
  UserList _users;
  bool _autoUpdateFriends = true;
  std::uint32_t _autoUpdateFriendsPhotosSize = 0;
  std::uint32_t _userMappingsBlock = 50;
};

}  // namespace Quarrow::Login
