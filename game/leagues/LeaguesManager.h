#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "framework/core/IDisposable.h"
#include "game/player/Forward.h"

namespace Quarrow::Login {
class ILogin;
}
namespace KT::Common::Events {
struct GameDataLoadedEvent;
}

namespace KT::Leagues {

/// Remembers the league that the login names, which comes before the configuration that explains it.
class LeaguesManager final : public virtual Quarrow::IDisposable, public Engine::Watched {
 public:
  using LeagueModel = Model::Game::Leagues::LeagueModel;

  /// The key of the league in the login's generic data.
  static constexpr char kLeagues[] = "league";

  LeaguesManager(Quarrow::Login::ILogin& login, Quarrow::ScriptEvents::EventDispatcher& eventDispatcher);
  /// Stops listening to the login.
  void Reset();
  void Dispose() override { Reset(); }

  const std::string& GetActualLeagueID() const { return _actualLeagueID; }
  /// Null until the configuration is loaded; the training league where the login named none that it knows.
  const LeagueModel* GetActualLeagueModel() const { return _actualLeagueModel; }
  /// From the lowest league to the highest.
  const std::vector<const LeagueModel*>& GetListSortedLeagues() const { return _listSortedLeagues; }

 private:
  void OnGenericData(const std::shared_ptr<Quarrow::Attributes::Attr>& data);
  void OnGameDataLoaded(const Common::Events::GameDataLoadedEvent&);

  Engine::Ref<Quarrow::Login::ILogin> _login;
  std::string _actualLeagueID;
  const LeagueModel* _actualLeagueModel = nullptr;
  std::vector<const LeagueModel*> _listSortedLeagues;
};

}  // namespace KT::Leagues
