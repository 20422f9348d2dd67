#pragma once

namespace Quarrow::Network {

class HttpResponse;

/// The response, or a failed connection in its place where the backend can't have sent it.
///
/// A hotel's sign-in page, a proxy's refusal and half a reply arrive as responses too. All that the backend
/// writes is JSON, and a refusal has an "error" with its reason, or is nothing but a status that HTTP leaves
/// free. Whatever asks the backend to do something goes by this, so that it asks again instead of taking such
/// a page for an answer.
const HttpResponse& FromBackend(const HttpResponse& response);

}  // namespace Quarrow::Network
