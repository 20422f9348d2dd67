#include "game/player/saved/UserDataAttrConverter.h"

#include "framework/attributes/JsonAttrSerializer.h"
#include "game/player/UserData.h"
#include "game/player/saved/PlayerFormat.h"

namespace KT::Model::Persistence::AttrConverters {

std::shared_ptr<Quarrow::Attributes::AttrDic> UserDataAttrConverter::ToAttr(User::UserData& userData) {
  if (userData.IsHalfRead())
    throw Engine::InvalidOperationError("A player who failed to load can't be saved");
  userData.RefreshLastDragonSequentialId();
  return GetPlayerFormat().Write(userData);
}

}  // namespace KT::Model::Persistence::AttrConverters

namespace KT::Model::User {

std::string UserData::ToJson() {
  const auto saved = Persistence::AttrConverters::UserDataAttrConverter::ToAttr(*this);
  return Quarrow::Attributes::JsonAttrSerializer().SerializeString(*saved);
}

}  // namespace KT::Model::User
