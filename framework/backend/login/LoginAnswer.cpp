// How `QuarrowLogin` reads the answer to a login. It goes token by token, so that the game's data, which is
// nearly all of it, never stands in a tree.

#include "framework/attributes/JsonStreamReader.h"
#include "framework/attributes/MakeDic.h"
#include "framework/attributes/StreamReaderExtensions.h"
#include "framework/backend/login/GenericData.h"
#include "framework/backend/login/LoginProtocol.h"
#include "framework/backend/login/QuarrowLogin.h"
#include "framework/core/TimeUtils.h"

namespace Quarrow::Login {

using namespace Attributes;
using Base::Error;

namespace {

constexpr const char* kNoUser = "Could not load the user.";

}  // namespace

Error QuarrowLogin::OnNewLocalUser(const Network::HttpResponse& response) {
  _user = nullptr;
  ErrorType type = ErrorType::UserParse;
  Error error;
  try {
    JsonStreamReader reader(response.GetBodyBytes());
    error = ReadNewLocalUser(reader, type);
  } catch (const std::exception& exception) {
    error = Error(*exception.what() ? exception.what() : kNoUser);
  }

  if (error.HasError()) {
    const bool showsBody = type != ErrorType::GameDataParse;
    _errors.NotifyError(type, error,
                        showsBody ? MakeDic({{"data", LoginProtocol::TryReadBody(response)}}) : nullptr);
  } else if (const auto user = _user) {
    for (ILink* link : _links.GetAll()) LinkExtensions::OnNewLocalUser(*link, *user);
  }
  return error;
}

Error QuarrowLogin::ReadNewLocalUser(IStreamReader& reader, ErrorType& errType) {
  if (!reader.Read() || reader.GetToken() != StreamToken::ObjectStart) return Error("Empty login response");

  std::shared_ptr<Attr> gameData;
  bool changed = false;
  while (reader.Read() && reader.GetToken() != StreamToken::ObjectEnd) {
    if (reader.GetToken() != StreamToken::PropertyName)
      return Error("Trying to parse object without property name.");
    const std::string name = GetStringValue(reader);
    reader.Read();

    if (name == "login_data") {
      const auto data = ParseElement(reader);
      // The first digits of an id that is cut off would replace the device's account with a stranger's.
      if (reader.GetToken() == StreamToken::ObjectEnd) _user = LoginProtocol::LoadLocalUser(*data);
      if (!_user) return Error(kNoUser);
      changed = GetUserId() != _user->GetId();
      if (!IsImpersonating()) SetUserId(_user->GetId());
    } else if (name == "generic_data") {
      LoadGenericData(reader);
      if (const UpgradeData& upgrade = _data->Upgrade; upgrade.Type != UpgradeType::None) {
        errType = ErrorType::Upgrade;
        // An error without words would read as a success.
        return Error(upgrade.Message.empty() ? LoginProtocol::kUpgradeNeeded : upgrade.Message);
      }
    } else if (name == "game_data" && NewUserStreamEvent.HasListeners()) {
      if (!NewUserStreamEvent(reader)) {
        errType = ErrorType::GameDataParse;
        return Error("Could not load Game Data");
      }
    } else if (name == "game_data" && NewUserEvent.HasListeners()) {
      gameData = ParseElement(reader);
    } else {
      SkipElement(reader);
    }
  }
  if (!_user) return Error(kNoUser);
  if (reader.GetToken() != StreamToken::ObjectEnd) return Error("The login response is cut off.");

  NewUserEvent(gameData, changed);
  NewUserChangeEvent(changed);
  return {};
}

void QuarrowLogin::LoadGenericData(IStreamReader& reader) {
  if (NewGenericDataEvent.HasListeners()) return LoadGenericData(ParseElement(reader));
  if (!_data) _data = std::make_shared<GenericData>();
  _data->Load(reader);
  Utils::TimeUtils::SetOffset(_data->DeltaTime);
}

void QuarrowLogin::LoadGenericData(const std::shared_ptr<Attr>& genericData) {
  const std::shared_ptr<Attr> tree = Attr::IsNullOrEmpty(genericData) ? MakeDic() : genericData;
  if (!_data) _data = std::make_shared<GenericData>();
  NewGenericDataEvent(tree);
  _data->Load(*tree);
  Utils::TimeUtils::SetOffset(_data->DeltaTime);
}

}  // namespace Quarrow::Login
