/*
 * Keeps what is known of one person and decides when two records mean the same one. Names and
 * photo paths are stored by provider, and reading them without a provider falls back to the first
 * filled entry. Equality rests on backend ids and linked accounts, and `Combine` uses it to leave
 * a record of the same person alone and to overwrite one of somebody else. The temporary id
 * travels with copies, so a person without a backend id can still be found.
 */
#include "framework/backend/login/User.h"

#include <algorithm>

#include "engine/core/Files.h"
#include "engine/render/Texture.h"
#include "framework/attributes/AttrDic.h"
#include "framework/core/Log.h"
#include "framework/core/math/RandomUtils.h"
#include "framework/core/text/StringUtils.h"

namespace Quarrow::Login {

using Utils::Format;

namespace {

std::string GetFirst(const User::ByProvider& texts) {
  for (const auto& [provider, text] : texts) {
    if (!text.empty()) return text;
  }
  return {};
}

std::string Get(const User::ByProvider& texts, std::string_view provider) {
  const std::string* text = texts.Find(provider);
  return text ? *text : std::string();
}

}  // namespace

std::string UserMapping::ToString() const {
  return Format("[UserMapping: Id={0}, Provider={1}]", Id, Provider);
}

// Missing info becomes an empty dictionary, because copying and printing dereference it unchecked.
// Each newly built record draws its own temporary id.
User::User(std::uint64_t userId, std::vector<UserMapping> links, std::shared_ptr<Attributes::AttrDic> info)
    : _id(userId),
      _names(std::make_shared<ByProvider>()),
      _links(std::move(links)),
      _info(info ? std::move(info) : Engine::Make<Attributes::AttrDic>()),
      _tempId(Utils::RandomUtils::GenerateSecurityToken()) {}

// The info is cloned, so changing one record's attributes leaves the other's alone. The decoded
// picture isn't taken over; the copy reads it again when asked.
User::User(const User& other)
    : _id(other._id),
      _names(other._names),
      _photoPaths(other._photoPaths),
      _links(other._links),
      _info(other._info->Clone()),
      _tempId(other._tempId) {}

std::string User::GetName() const {
  return GetFirst(*_names);
}

std::string User::GetName(std::string_view provider) const {
  return Get(*_names, provider);
}

std::string User::GetPhotoPath() const {
  return GetFirst(_photoPaths);
}

std::string User::GetPhotoPath(std::string_view provider) const {
  return Get(_photoPaths, provider);
}

std::shared_ptr<Engine::Texture> User::GetPhotoTexture() const {
  if (_photoTexture) return _photoTexture;
  try {
    // Only a success is stored. After a missing or malformed file the next call tries again, so a
    // photo that arrives later is still picked up.
    if (const auto file = Engine::ReadFile(GetPhotoPath())) _photoTexture = Engine::Texture::Decode(*file);
  } catch (const Engine::FormatError& error) {
    LOG_X(error);
  }
  return _photoTexture;
}

bool User::AddLink(const std::string& externalId, const std::string& provider) {
  if (HasLink(provider, externalId)) return false;
  _links.push_back({externalId, provider});
  return true;
}

bool User::HasLink(std::string_view provider, std::optional<std::string_view> externalId) const {
  return std::ranges::any_of(_links, [&](const UserMapping& link) {
    return link.Provider == provider && (!externalId || link.Id == *externalId);
  });
}

std::string User::GetExternalId(std::string_view provider) const {
  const auto link = std::ranges::find(_links, provider, &UserMapping::Provider);
  return link == _links.end() ? std::string() : link->Id;
}

std::vector<std::string> User::GetExternalIds(std::string_view provider) const {
  std::vector<std::string> ids;
  for (const UserMapping& link : _links) {
    if (link.Provider == provider) ids.push_back(link.Id);
  }
  return ids;
}

UserMapping User::GetAppRequestRecipient() const {
  // A player with id 42 gives "42" and an empty provider, even when accounts are linked.
  if (_id != 0) return {std::to_string(_id), {}};
  return _links.empty() ? UserMapping() : _links.front();
}

bool User::Combine(const User& other) {
  if (*this == other) return false;
  _id = other._id;
  _tempId = other._tempId;
  _links = other._links;
  _info = other._info->Clone();
  _photoPaths = other._photoPaths;
  // The old map may be shared with a copy of this record, and writing into it would change the
  // copy's names too.
  _names = std::make_shared<ByProvider>(*other._names);
  return true;
}

bool operator==(const User& a, const User& b) {
  // Two ids of 0 don't count as a match. A shared account is enough even when the ids differ: id 0
  // with account 12 at "fb" equals id 7 with that same account.
  return (a._id != 0 && a._id == b._id) || std::ranges::any_of(a._links, [&](const UserMapping& link) {
           return b.HasLink(link.Provider, link.Id);
         });
}

std::string User::ToString() const {
  return Format("[User: Id={0}, Names={1}, PhotoPaths={2}, Links={3}, Info={4}, TempId={5}]", _id, GetName(),
                GetPhotoPath(), Utils::StringUtils::Join(_links), *_info, _tempId);
}

std::string LocalUser::ToString() const {
  return User::ToString() + " // [LocalUser: SessionId=]";
}

}  // namespace Quarrow::Login
