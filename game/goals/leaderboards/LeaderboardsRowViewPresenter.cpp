#include "game/goals/leaderboards/LeaderboardsRowViewPresenter.h"

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/player/PlayerServices.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/ui/cards/AlliancePictures.h"

namespace KT::BuildMap::UI {
namespace {

using Quarrow::Attributes::AttrDic;

ENGINE_REGISTER([] {
  Engine::Register<LeaderboardsRowViewPresenter>("KT.BuildMap.UI.LeaderboardsRowViewPresenter");
});

std::string GetOwnId(bool isAlliance) {
  if (!isAlliance) return AllianceUtils::GetUserId();
  const Service<Model::User::IAllianceMembership> membership;
  return membership ? membership->GetAllianceId() : "";
}

}  // namespace

void LeaderboardsRowViewPresenter::Init(TabType tabType, const AttrDic& entry) {
  const bool isAlliance = tabType == TabType::Alliances;
  InitCommonParameters(entry, isAlliance);
  isAlliance ? InitAllianceParameters(entry) : InitPlayerParameters(entry);
}

void LeaderboardsRowViewPresenter::InitCommonParameters(const AttrDic& entry, bool isAlliance) {
  const std::string ownId = GetOwnId(isAlliance);
  _rowId = entry.Get<std::string>("id");
  if (_rowId.empty()) _rowId = ownId;
  _sprite->SetSprite(!ownId.empty() && _rowId == ownId ? _playerRowSpName : _normalRowSpName);

  const int place = entry.Get<int>("position");
  const bool hasMedal = place >= 1 && place <= std::ssize(_medals);
  _top3Sp->GetObject()->SetIsActive(hasMedal);
  if (hasMedal) _top3Sp->SetSprite(Engine::At(_medals, place - 1));
  _rankingNumberLbl->SetText(std::to_string(place));
  _dragonPointsLbl->SetText(std::to_string(entry.Get<int>("score")));
  _userNameLbl->SetText(entry.Get<std::string>("name"));
  AlliancePictures::ShowFlag(*_countryTexture, entry.Get<std::string>("country_code"));

  _playerContent->SetIsActive(!isAlliance);
  _allianceContent->SetIsActive(isAlliance);
}

void LeaderboardsRowViewPresenter::InitPlayerParameters(const AttrDic& entry) {
  _levelLbl->SetText(std::to_string(entry.Get<int>("level")));
  // Of new cards, the backend hears only now and then.
  const bool isOwn = _rowId == AllianceUtils::GetUserId();
  _dragonCountLbl->SetText(
      isOwn ? std::to_string(ServiceLocator::GetUserData()->GetTotalNumerOfUnitsDiscovered())
            : entry.Get<std::string>("herd"));
}

void LeaderboardsRowViewPresenter::InitAllianceParameters(const AttrDic& entry) {
  const int gems = entry.Get("reward")->AsDic()->Get<int>("gems");
  _allianceRewardsObject->SetIsActive(gems >= 1 && ServiceLocator::GetSeasonWatcher());
  _allianceRewardsLbl->SetText(std::to_string(gems));
  AlliancePictures::ShowBadge(*_allianceIconTexture, entry.Get<int>("avatar"));
  const int capacity = ServiceLocator::GetGameData()->GetAllianceGameData().GetMaxMembers();
  _memberCountLbl->SetText(std::to_string(entry.Get<int>("member_count")) + "/" + std::to_string(capacity));
}

void LeaderboardsRowViewPresenter::TapOnRow() {
  Touched(_rowId, _userNameLbl->GetText(), GetTransform().GetPosition());
}

}  // namespace KT::BuildMap::UI
