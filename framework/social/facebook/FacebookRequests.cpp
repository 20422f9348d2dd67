/*
 * Turns Facebook requests into text and lists for the network, and reads a dialog's answer back
 * into the request. JSON text or bytes become a dictionary, and SetResult copies the id and the
 * cancelled state from it and merges the chosen people into To through AddTo. The recipients that
 * were set before the dialog therefore stay, and a second result only adds to them.
 */
#include "framework/social/facebook/FacebookRequests.h"

#include <algorithm>

#include "engine/core/Enums.h"
#include "framework/attributes/AttrList.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/attributes/UrlQueryAttrSerializer.h"

namespace Quarrow::Social {

using namespace Attributes;
using namespace Utils::StringUtils;
using Utils::Format;

std::string FacebookRequest::AdditionalDataJson() const {
  return JsonAttrSerializer().SerializeString(AdditionalData);
}

// Copies the list, so later changes to To don't reach what was handed out.
std::optional<FacebookAppRequest::Ids> FacebookAppRequest::GetArrayTo() const {
  return To.empty() ? std::nullopt : std::optional(To);
}

std::optional<FacebookAppRequest::Ids> FacebookAppRequest::GetArrayExcludeIds() const {
  return ExcludeIds.empty() ? std::nullopt : std::optional(ExcludeIds);
}

// The view gets its length of 1 explicitly, because a single char has no terminating zero.
std::string FacebookAppRequest::GetTo() const {
  return Join(To, {&ToSeparator, 1});
}

// Replaces the list, unlike AddTo. An empty text bypasses Split and leaves no recipients, so
// GetArrayTo then gives none.
void FacebookAppRequest::SetTo(std::string_view ids) {
  To = ids.empty() ? Ids() : Split(ids, ToSeparator);
}

// Compares with To after each insertion, so repeats within the same text are dropped too. With To
// holding "7", the text "7,8,8" adds one "8"; the size grows from 1 to 2 and the result is true.
bool FacebookAppRequest::AddTo(std::string_view ids) {
  const std::size_t before = To.size();
  for (std::string& id : Split(ids, ToSeparator)) {
    if (!id.empty() && std::ranges::count(To, id) == 0) To.push_back(std::move(id));
  }
  return To.size() > before;
}

void FacebookAppRequest::SetSendObject(std::string objectId) {
  ActionType = ActionTypeSend;
  ObjectId = std::move(objectId);
}

void FacebookAppRequest::SetAskForObject(std::string objectId) {
  ActionType = ActionTypeAskFor;
  ObjectId = std::move(objectId);
}

void FacebookAppRequest::SetResult(std::shared_ptr<AttrDic> result) {
  ResultParams = std::move(Engine::Require(result));
  RequestId = ResultParams->Get<std::string>(RequestIdResultParam);
  // Either sign is enough: the flag itself, or the error code 4201 without it.
  RequestCancelled = ResultParams->Get<bool>(RequestCancelledParam) ||
                     ResultParams->Get<int>(RequestErrorMesageParam) == DialogButtonCancelled;

  if (const auto to = ResultParams->Get(RequestToParam); to && to->IsList()) {
    for (const std::string& ids : to->AsList()->ToList<std::string>()) AddTo(ids);
  } else {
    AddTo(ResultParams->Get<std::string>(RequestToParam));
  }
  // Recipients may also come one per key, such as "to[0]" and "to[1]". The plain "to" lacks the
  // bracket and isn't read twice.
  for (const auto& [key, ids] : ResultParams->ToDictionary<std::string>()) {
    if (key.starts_with(RequestToParamPrefix)) AddTo(ids);
  }
}

// JSON that parses to something other than a dictionary is replaced by InvalidDic, so SetResult
// still runs.
void FacebookAppRequest::SetResultUrl(std::string json) {
  const auto result = JsonAttrParser().ParseString(std::move(json));
  SetResult(result->IsDic() ? result->AsDic() : Attr::InvalidDic());
}

void FacebookAppRequest::SetResultData(std::span<const std::uint8_t> json) {
  SetResultUrl({json.begin(), json.end()});
}

std::string FacebookAppRequest::ToString() const {
  return Format(
      "[FacebookAppRequest: RequestId={0}, Cancelled={1}, To={2} ({3}), Message={4}, Title={5}, "
      "ResultParams={6}, FrictionLess={7}, ActionType={8}, ObjectId={9}, ExcludeIds={10}, Filter={11}]",
      RequestId, RequestCancelled, GetTo(), To.size(), Message, Title,
      ResultParams ? ResultParams->ToString() : "", FrictionLess, ActionType, ObjectId, Join(ExcludeIds),
      Engine::GetEnumName(Filter));
}

std::string FacebookWallPostAction::ToString() const {
  return Format("[FacebookWallPostAction: Name={0}, Link={1}]", Name, Link);
}

std::string FacebookWallPost::ToString() const {
  return Format(
      "[FacebookWallPost: To={0}, Picture={1}, Link={2}, Name={3}, Caption={4}, Message={5}, "
      "Description={6}, "
      "PostId={7}, Actions={8}]",
      To, GetPictureText(), GetLinkText(), Name, Caption, Message, Description, PostId, Join(Actions));
}

// Goes through the query text and parses it again, so the serializer decides how nested values are
// flattened.
Dictionary FacebookGraphQuery::GetFlatParams() const {
  return QueryToDictionary(UrlQueryAttrSerializer().SerializeString(*Params));
}

std::string FacebookGraphQuery::ToString() const {
  return Format("[FacebookGraphQuery: Path={0}, Method={1}, Response={2},Params={3}]", Path,
                Engine::GetEnumName(Method), *Response, *Params);
}

}  // namespace Quarrow::Social
