/*
 * Carries a receipt into an attribute dictionary and back. FromAttr and ToAttr must use the same
 * keys, or a field would lose its value on the way.
 */
#include "framework/purchase/PurchaseTypes.h"

#include "engine/core/Enums.h"
#include "framework/attributes/AttrDic.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Purchase {

Receipt Receipt::FromAttr(const Attributes::Attr& data) {
  // Anything but a dictionary gives the default receipt, with empty texts and the state
  // PurchaseStarted.
  if (!data.IsDic()) return {};
  const auto& fields = static_cast<const Attributes::AttrDic&>(data);
  return {.OrderId = fields.Get<std::string>("OrderId"),
          .ProductId = fields.Get<std::string>("ProductId"),
          .State = static_cast<PurchaseState>(fields.Get<int>("PurchaseState")),
          .OriginalJson = fields.Get<std::string>("OriginalJson"),
          .Store = fields.Get<std::string>("Store"),
          .DataSignature = fields.Get<std::string>("DataSignature")};
}

std::shared_ptr<Attributes::AttrDic> Receipt::ToAttr() const {
  auto data = Engine::Make<Attributes::AttrDic>();
  data->SetValue("OrderId", OrderId);
  data->SetValue("ProductId", ProductId);
  // The state is stored as its number, ValidateFailed as 2 for instance, so renumbering the enum
  // would change the meaning of receipts already written.
  data->SetValue("PurchaseState", static_cast<int>(State));
  data->SetValue("OriginalJson", OriginalJson);
  data->SetValue("Store", Store);
  data->SetValue("DataSignature", DataSignature);
  return data;
}

std::string Receipt::ToString() const {
  return Utils::Format("[Receipt details: Id = {0}, Product = {1}, State = {2}, store = {3}]", OrderId,
                       ProductId, Engine::GetEnumName(State), Store);
}

}  // namespace Quarrow::Purchase
