#include "framework/backend/http/Secrets.h"

#include <algorithm>
#include <set>

#include "engine/net/Uri.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"

namespace Quarrow::Network::Secrets {
namespace {

constexpr std::string_view kSecretNames[] = {
    "session_id",           "security_token",  "privileged_session_token", "privilegedToken",
    "confirm_link_token",   "fb_access_token", "gp_access_token",          "gc_verification_signature",
    "gc_verification_salt", "sessionId"};

std::set<std::string> keysInPaths;

void BlankInPlace(Attributes::Attr& node) {
  if (node.IsList()) {
    for (const auto& element : node.AsList()->GetElements()) {
      if (element) BlankInPlace(*element);
    }
  } else if (node.IsDic()) {
    const auto members = node.AsDic();
    for (const std::string& key : members->GetKeys()) {
      if (IsSecret(key)) {
        members->SetValue(key, "");
      } else if (const auto member = members->Get(key)) {
        BlankInPlace(*member);
      }
    }
  }
}

}  // namespace

bool IsSecret(std::string_view name) {
  return std::ranges::count(kSecretNames, name) > 0;
}

void AddKey(const std::string& key) {
  if (!key.empty()) keysInPaths.insert(key);
}

std::string BlankKeys(std::string path) {
  for (const std::string& key : keysInPaths) {
    if (const std::size_t place = path.find(key); place != path.npos) path.erase(place, key.size());
  }
  return path;
}

std::string BlankQuery(std::string_view query) {
  std::string blanked;
  while (true) {
    const std::string_view pair = query.substr(0, query.find('&'));
    const std::size_t assign = pair.find('=');
    blanked += assign != pair.npos && IsSecret(pair.substr(0, assign)) ? pair.substr(0, assign + 1) : pair;
    if (pair.size() == query.size()) return blanked;
    blanked += '&';
    query.remove_prefix(pair.size() + 1);
  }
}

std::string Blank(const Engine::Uri& uri) {
  Engine::Uri blanked = uri;
  blanked.SetQuery(BlankQuery(uri.GetQuery()));
  return BlankKeys(blanked.ToString());
}

std::shared_ptr<Attributes::Attr> Blank(const std::shared_ptr<Attributes::Attr>& data) {
  if (!data) return nullptr;
  auto copy = data->Clone();
  BlankInPlace(*copy);
  return copy;
}

}  // namespace Quarrow::Network::Secrets
