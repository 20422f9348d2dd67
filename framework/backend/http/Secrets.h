#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace Engine {
class Uri;
}
namespace Quarrow::Attributes {
class Attr;
}

/// Whatever is logged or tracked passes through here first: the values with which somebody could act as the
/// player (session id, security token, the tokens and signatures of account links) become empty.
namespace Quarrow::Network::Secrets {

/// Whether a parameter or a member of this name holds a secret.
bool IsSecret(std::string_view name);

/// For a key that stands in the path of addresses, where it has no name: from now on it is blanked there.
void AddKey(const std::string& key);
/// For a path, or an address without its query.
std::string BlankKeys(std::string path);
/// For the query of an address and for a form.
std::string BlankQuery(std::string_view query);
std::string Blank(const Engine::Uri& uri);
/// A copy of the tree; null for null.
std::shared_ptr<Attributes::Attr> Blank(const std::shared_ptr<Attributes::Attr>& data);

}  // namespace Quarrow::Network::Secrets
