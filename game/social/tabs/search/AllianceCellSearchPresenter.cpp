#include "game/social/tabs/search/AllianceCellSearchPresenter.h"

#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/services/ServiceLocator.h"
#include "game/social/model/KTAlliance.h"
#include "game/ui/cards/AlliancePictures.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<AllianceCellSearchPresenter>(
      "KT.BuildMap.UI.Alliance.Presenters.AllianceCellSearchPresenter");
});

}  // namespace

void AllianceCellSearchPresenter::Init(const KTAllianceBasicData& alliance,
                                       Callback<void(const std::string&)> showAlliance) {
  const int capacity = ServiceLocator::GetGameData()->GetAllianceGameData().GetMaxMembers();
  AlliancePictures::ShowBadge(*_allianceIcon, alliance.Avatar);
  AlliancePictures::ShowFlag(*_countryFlag, alliance.CountryCode);
  _allianceName->SetText(alliance.Name);
  _allianceMembers->SetText(std::to_string(alliance.Members) + "/" + std::to_string(capacity));
  _allianceTrophies->SetText(std::to_string(alliance.Score));
  _allianceLevel->SetText(std::to_string(alliance.Level));
  _allianceId = alliance.Id;
  _callbackShowAlliance = std::move(showAlliance);
  Show();
}

}  // namespace KT::BuildMap::UI::Alliance::Presenters
