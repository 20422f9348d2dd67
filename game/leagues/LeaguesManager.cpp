#include "game/leagues/LeaguesManager.h"

#include "framework/attributes/AttrDic.h"
#include "framework/backend/login/ILogin.h"
#include "framework/events/EventDispatcher.h"
#include "game/events/AppEvents.h"
#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/services/ServiceLocator.h"

namespace KT::Leagues {

using Common::Events::GameDataLoadedEvent;

LeaguesManager::LeaguesManager(Quarrow::Login::ILogin& login,
                               Quarrow::ScriptEvents::EventDispatcher& eventDispatcher)
    : _login(&login) {
  login.NewGenericDataEvent.Add({this, &LeaguesManager::OnGenericData});
  AddListener<GameDataLoadedEvent>(eventDispatcher, {this, &LeaguesManager::OnGameDataLoaded});
}

void LeaguesManager::Reset() {
  if (_login) _login->NewGenericDataEvent.Remove({this, &LeaguesManager::OnGenericData});
  _login = nullptr;
}

void LeaguesManager::OnGenericData(const std::shared_ptr<Quarrow::Attributes::Attr>& data) {
  const auto values = data ? data->AsDic() : nullptr;
  if (values && values->Has(kLeagues)) _actualLeagueID = values->Get<std::string>(kLeagues);
}

void LeaguesManager::OnGameDataLoaded(const GameDataLoadedEvent&) {
  const auto& ladder = ServiceLocator::GetGameData()->GetLeagues();
  _actualLeagueModel = ladder.FindByNameID(_actualLeagueID);
  _listSortedLeagues.clear();
  for (const LeagueModel& league : ladder.GetLeaguesDataList()) _listSortedLeagues.push_back(&league);
}

}  // namespace KT::Leagues
