#include "framework/attributes/AttrUtils.h"

#include "framework/attributes/AttrDic.h"

namespace Quarrow::Attributes::AttrUtils {

std::optional<Base::Error> GetError(const std::shared_ptr<Attr>& data) {
  if (!data || !data->IsDic() || !data->AsDic()->Has("error")) return {};
  const auto source = data->AsDic()->Get("error")->AsDic();
  Base::Error error;
  error.Msg = source->Get<std::string>("message");
  if (source->ContainsKey("context")) {
    const auto context = source->Get("context");
    error.Detail += '\n' + (context ? context->ToString() : "");
  }
  for (const char* key : {"file", "line"}) {
    if (source->ContainsKey(key)) error.Detail += '\n' + source->Get<std::string>(key);
  }
  error.Code = source->Get<int>("code");
  error.ClientMsg = source->Get<std::string>("client_message");
  error.ClientLocalize = source->Get<std::string>("client_localize");
  return error;
}

}  // namespace Quarrow::Attributes::AttrUtils
