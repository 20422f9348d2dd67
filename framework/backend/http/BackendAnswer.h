#pragma once

#include <memory>

namespace Quarrow::Attributes {
class AttrDic;
}

namespace Quarrow::Network {

class HttpResponse;

/// The response, or a failed connection in its place where the backend can't have sent it.
///
/// A hotel's sign-in page, a proxy's refusal and half a reply arrive as responses too. All that the backend
/// writes is JSON, and a refusal has an "error" with its reason, or is nothing but a status that HTTP leaves
/// free. Whatever asks the backend to do something goes by this, so that it asks again instead of taking such
/// a page for an answer.
const HttpResponse& FromBackend(const HttpResponse& response);

/// What the backend has answered to a packet. Null for what it can't have written: half a reply, or one that
/// says nothing of the packet's commands.
std::shared_ptr<Attributes::AttrDic> ReadReply(const HttpResponse& response, bool hasCommands);

}  // namespace Quarrow::Network
