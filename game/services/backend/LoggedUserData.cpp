#include "game/services/backend/LoggedUserData.h"

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/backend/login/User.h"

namespace KT::Common::Services {

LoggedUserData::LoggedUserData(std::uint64_t userId, std::string sessionId, Document gameData,
                               Document userData)
    : UserId(userId),
      SessionId(std::move(sessionId)),
      GameData(std::move(gameData)),
      UserData(std::move(userData)) {}

LoggedUserData::LoggedUserData(const Quarrow::Login::LocalUser& localUser,
                               const Quarrow::Attributes::AttrDic& rawResponseData)
    : LoggedUserData(localUser.GetId(), localUser.GetSessionId(),
                     Engine::Require(rawResponseData.Get("config"))->AsDic(),
                     Engine::Require(rawResponseData.Get("user"))->AsDic()) {}

LoggedUserData::Document LoggedUserData::Parse(std::string json) {
  return Quarrow::Attributes::JsonAttrParser().ParseString(std::move(json))->AsDic();
}

void LoggedUserData::DisposeLoginAttrData() {
  for (Document* document : {&GameData, &UserData}) {
    if (const Document held = std::exchange(*document, nullptr)) held->Dispose();
  }
}

}  // namespace KT::Common::Services
