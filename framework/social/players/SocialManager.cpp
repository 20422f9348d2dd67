#include "framework/social/players/SocialManager.h"

#include "framework/social/members/IPlayerData.h"

namespace Quarrow::Social {

void SocialManager::SetLocalPlayerData(const AttrDic& data) {
  _localPlayer = _playerFactory->CreateSocialPlayer(data);
  OnLocalPlayerLoaded(data);
}

void SocialManager::SetLocalPlayerData(const AttrDic& data, const IPlayerData& basicData) {
  _localPlayer = _playerFactory->CreateSocialPlayer(data);
  auto basic = std::make_shared<SocialPlayer::BasicData>();
  basic->Uid = basicData.GetId();
  basic->Name = basicData.GetName();
  basic->Level = basicData.GetLevel();
  _localPlayer->AddComponent(std::move(basic));
  OnLocalPlayerLoaded(data);
}

}  // namespace Quarrow::Social
