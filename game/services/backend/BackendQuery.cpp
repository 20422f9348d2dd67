#include "game/services/backend/BackendQuery.h"

#include "framework/attributes/JsonAttrParser.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/ILoginService.h"
#include "game/utils/texts/Localize.h"

namespace KT::BackendQuery {

Quarrow::Network::HttpRequest Make(std::string_view path) {
  Quarrow::Network::HttpRequest request;
  ServiceLocator::GetLoginService()->BasicSetupHttpRequest(request, path);
  request.SetMethod(Quarrow::Network::HttpRequest::MethodType::GET);
  return request;
}

std::shared_ptr<Quarrow::Attributes::Attr> Read(const Quarrow::Network::HttpResponse& response) {
  if (response.HasError()) return nullptr;
  try {
    auto answer = Quarrow::Attributes::JsonAttrParser().ParseString(response.GetBody());
    // The backend never says nothing.
    return answer->IsDic() || answer->IsList() ? answer : nullptr;
  } catch (const Engine::FormatError&) {
    return nullptr;
  }
}

std::shared_ptr<Quarrow::Attributes::Attr> ReadOrNotify(const Quarrow::Network::HttpResponse& response) {
  auto answer = Read(response);
  if (!answer) Notify(Localize("NOT_CONNECTIONERROR_KEY"));
  return answer;
}

}  // namespace KT::BackendQuery
