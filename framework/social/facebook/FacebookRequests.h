#pragma once

#include <boost/describe.hpp>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <variant>
#include <vector>

#include "engine/net/Uri.h"
#include "engine/platform/Services.h"
#include "framework/attributes/AttrDic.h"
#include "framework/core/text/StringUtils.h"

/// What travels to the social network. A request goes by value, and its callback gets it back with the
/// result.
namespace Quarrow::Social {

struct FacebookRequest {
  std::string AdditionalDataJson() const;

  std::shared_ptr<Attributes::AttrDic> AdditionalData = Engine::Make<Attributes::AttrDic>();
};

using FacebookAppRequestFilterGroup = Engine::SocialNetwork::FilterGroup;

/// An invitation or a gift, sent through the network's own dialog.
struct FacebookAppRequest : FacebookRequest {
  enum class FilterType : int { Everybody = 0, AppUsers = 1, AppNonUsers = 2 };
  BOOST_DESCRIBE_NESTED_ENUM(FilterType, Everybody, AppUsers, AppNonUsers)
  using Ids = std::vector<std::string>;

  static constexpr const char* RequestIdResultParam = "request";
  static constexpr const char* RequestCancelledParam = "cancelled";
  static constexpr const char* RequestErrorMesageParam = "error_code";
  static constexpr const char* RequestToParam = "to";
  static constexpr const char* RequestToParamPrefix = "to[";
  static constexpr char ToSeparator = ',';
  static constexpr const char* ActionTypeSend = "send";
  static constexpr const char* ActionTypeAskFor = "askfor";
  /// The dialog's error code for its cancel button.
  static constexpr int DialogButtonCancelled = 4201;

  explicit FacebookAppRequest(std::string message = {}) : Message(std::move(message)) {}

  // The network tells an absent list from an empty one, so these give none for an empty one.
  std::optional<Ids> GetArrayTo() const;
  std::optional<Ids> GetArrayExcludeIds() const;
  /// The recipients, joined by commas.
  std::string GetTo() const;
  /// Takes every piece of such a text, also empty and repeated ones.
  void SetTo(std::string_view ids);
  /// Takes the pieces that are new and not empty, and says whether there were any.
  bool AddTo(std::string_view ids);
  void SetSendObject(std::string objectId);
  void SetAskForObject(std::string objectId);

  /// Reads what the dialog has answered; those who were chosen there join the recipients.
  void SetResult(std::shared_ptr<Attributes::AttrDic> result);
  // The same from JSON.
  void SetResultUrl(std::string json);
  void SetResultData(std::span<const std::uint8_t> json);

  std::string ToString() const;

  std::string RequestId;
  bool RequestCancelled = false;
  Ids To;
  std::string Message;
  std::string Title;
  /// Null until there is a result.
  std::shared_ptr<Attributes::AttrDic> ResultParams;
  bool FrictionLess = false;
  std::string ActionType;
  std::string ObjectId;
  /// Those whom the dialog doesn't offer.
  Ids ExcludeIds;
  FilterType Filter = FilterType::Everybody;
  std::vector<FacebookAppRequestFilterGroup> FilterGroups;
  /// Handed to the dialog as they are: names of the network's filters, and groups.
  std::vector<std::variant<std::string, FacebookAppRequestFilterGroup>> Filters;
};

struct FacebookWallPostAction {
  std::string ToString() const;

  std::string Name;
  std::string Link;
};

struct FacebookWallPost : FacebookRequest {
  FacebookWallPost(std::string name, std::string message)
      : Name(std::move(name)), Message(std::move(message)) {}

  void AddAction(std::string name, std::string link) {
    Actions.push_back({std::move(name), std::move(link)});
  }
  // Empty without an address.
  std::string GetPictureText() const { return Picture ? Picture->ToString() : ""; }
  std::string GetLinkText() const { return Link ? Link->ToString() : ""; }
  std::string ToString() const;

  /// Whose wall; "me" for the player's.
  std::string To;
  std::optional<Engine::Uri> Picture;
  std::optional<Engine::Uri> Link;
  std::string Name;
  std::string Caption;
  std::string Message;
  std::string Description;
  /// Once it is published.
  std::string PostId;
  std::vector<FacebookWallPostAction> Actions;
};

struct FacebookGraphQuery : FacebookRequest {
  enum class MethodType : int { GET = 0, POST = 1, DELETE = 2 };
  BOOST_DESCRIBE_NESTED_ENUM(MethodType, GET, POST, DELETE)

  explicit FacebookGraphQuery(std::string path = {}, MethodType method = MethodType::GET)
      : Path(std::move(path)), Method(method) {}

  void AddParam(std::string_view key, std::string_view value) { Params->SetValue(key, value); }
  /// The parameters as the fields of a form.
  Utils::StringUtils::Dictionary GetFlatParams() const;
  bool HasResponse() const { return Response->GetCount() > 0; }
  std::string ToString() const;

  std::string Path;
  MethodType Method;
  std::shared_ptr<Attributes::AttrDic> Response = Engine::Make<Attributes::AttrDic>();
  std::shared_ptr<Attributes::AttrDic> Params = Engine::Make<Attributes::AttrDic>();
};

}  // namespace Quarrow::Social
