#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/Error.h"
#include "framework/core/collections/OrderedMap.h"

namespace Engine {
class Texture;
}
namespace Quarrow::Attributes {
class AttrDic;
}

namespace Quarrow::Login {

/// An account at a provider, such as "fb", "gp" or "gc".
struct UserMapping {
  std::string Id;
  std::string Provider;

  std::string ToString() const;
  friend bool operator==(const UserMapping&, const UserMapping&) = default;
};

/// A person whom the login knows: by the backend's id when they play, and by their accounts elsewhere.
/// Names and photos are kept for each provider; the empty provider holds the general one.
class User {
 public:
  using ByProvider = Utils::OrderedMap<std::string, std::string>;

  explicit User(std::uint64_t userId = 0, std::vector<UserMapping> links = {},
                std::shared_ptr<Attributes::AttrDic> info = nullptr);
  /// The copy shares the names with `other`, and nothing else.
  User(const User& other);
  User& operator=(const User&) = delete;
  virtual ~User() = default;

  /// 0 for somebody who doesn't play.
  std::uint64_t GetId() const { return _id; }
  /// Finds a person again who has no id.
  const std::string& GetTempId() const { return _tempId; }
  bool IsAppInstalled() const { return _id != 0; }
  bool UsesApp() const { return IsAppInstalled(); }
  /// Whatever the links attach.
  const std::shared_ptr<Attributes::AttrDic>& GetInfo() const { return _info; }

  const ByProvider& GetNames() const { return *_names; }
  /// The first that isn't empty.
  std::string GetName() const;
  std::string GetName(std::string_view provider) const;
  void AddName(std::string name, std::string_view provider = "") { (*_names)[provider] = std::move(name); }

  const ByProvider& GetPhotoPaths() const { return _photoPaths; }
  /// The first that isn't empty.
  std::string GetPhotoPath() const;
  std::string GetPhotoPath(std::string_view provider) const;
  void AddPhotoPath(std::string path, std::string_view provider = "") {
    _photoPaths[provider] = std::move(path);
  }
  /// Read once. Null while there is no readable picture at the path.
  std::shared_ptr<Engine::Texture> GetPhotoTexture() const;

  const std::vector<UserMapping>& GetLinks() const { return _links; }
  /// False when the account is there already.
  bool AddLink(const std::string& externalId, const std::string& provider);
  bool HasLink(std::string_view provider, std::optional<std::string_view> externalId = {}) const;
  /// Of the first account at the provider; empty without one.
  std::string GetExternalId(std::string_view provider) const;
  std::vector<std::string> GetExternalIds(std::string_view provider) const;
  /// The backend's id without a provider, else the first account, else an empty mapping.
  UserMapping GetAppRequestRecipient() const;

  /// Becomes a copy of `other` and says so, unless the two are the same person.
  bool Combine(const User& other);

  /// The same id, or an account in common. Somebody without either equals nobody.
  friend bool operator==(const User& a, const User& b);
  std::int32_t GetHashCode() const { return static_cast<std::int32_t>(_id); }
  virtual std::string ToString() const;

 private:
  std::uint64_t _id;
  std::shared_ptr<ByProvider> _names;
  ByProvider _photoPaths;
  std::vector<UserMapping> _links;
  std::shared_ptr<Attributes::AttrDic> _info;
  std::string _tempId;
  mutable std::shared_ptr<Engine::Texture> _photoTexture;
};

/// The player of this device.
class LocalUser final : public User {
 public:
  LocalUser() = default;
  LocalUser(std::uint64_t userId, std::string sessionId, std::vector<UserMapping> links = {})
      : User(userId, std::move(links)), _sessionId(std::move(sessionId)) {}

  const std::string& GetSessionId() const { return _sessionId; }
  /// Leaves the session id blank.
  std::string ToString() const override;

 private:
  std::string _sessionId;
};

using UserList = std::vector<std::shared_ptr<User>>;
using UsersDelegate = Engine::Callback<void(const UserList&, const Base::Error&)>;

}  // namespace Quarrow::Login
