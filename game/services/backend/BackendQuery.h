#pragma once

#include <memory>
#include <string_view>

#include "framework/backend/http/IHttpClient.h"

namespace Quarrow::Attributes {
class Attr;
}

/// What the client asks the backend without changing anything there:
///
///     auto query = BackendQuery::Make("query/leaderboard.local");
///     query.AddQueryParam("country_code", country);
///     ServiceLocator::GetHttpClient()->Send(std::move(query), {this, &Boards::OnReply});
namespace KT::BackendQuery {

Quarrow::Network::HttpRequest Make(std::string_view path);

/// The answer's JSON; null where the query has failed, or the answer can't be read.
std::shared_ptr<Quarrow::Attributes::Attr> Read(const Quarrow::Network::HttpResponse& response);
/// The same, and the player is told when it is null.
std::shared_ptr<Quarrow::Attributes::Attr> ReadOrNotify(const Quarrow::Network::HttpResponse& response);

}  // namespace KT::BackendQuery
