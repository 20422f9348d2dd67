#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/widgets/Picture.h"
#include "game/leagues/ladder/LeagueState.h"
#include "game/utils/EngineNames.h"

namespace Engine {
class TweenPlayer;
}
namespace KT::Model::Game::Leagues {
struct LeagueModel;
}

namespace KT::Leagues {

class LeagueCards;
using Model::Game::Leagues::LeagueModel;

/// One league on the ladder: its banner, its emblem, the trophies that it takes and the cards that it
/// unlocks. The page of the last league has the legendary parts besides.
class NormalLeagueController final : public Component {
 public:
  /// The league has been unlocked, and its cards are about to arrive on the map.
  Event<> Unlocked;

  void Init(const LeagueModel& league, LeagueState stateToShow, bool isTrainingLeague);
  /// The glow and the swaying of the league that the player is in.
  void ActivateAnimations(bool activate);
  /// In colour, or grey.
  void ActivateRibbon(bool activate);
  void AnimatePromoteLeague(bool showParticles, bool unlockLeague);

  LeagueCards& GetCards() const { return *_cardsGrid; }
  /// Where what was won in a battle starts its flight.
  SceneObject* GetInitialGO() const { return _emblem->GetObject(); }

 private:
  void ShowLegendaryParts();
  Routine Unlock();

  Ref<SceneObject> _containerTitleNormal;
  Ref<SceneObject> _containerTitleTraining;
  Ref<Label> _leagueName;
  Ref<Label> _leagueSubName;
  Ref<Label> _trainingLeagueName;
  Ref<Label> _trophiesRequired;
  Ref<Picture> _emblem;
  /// Where the battles of this league are fought.
  Ref<Picture> _arena;
  Ref<LeagueCards> _cardsGrid;
  Ref<Sprite> _whiteFlashSprite;
  Ref<SceneObject> _glowActualLeague;
  std::vector<Ref<Engine::TweenPlayer>> _idleAnimations;
  OptionalRef<SceneObject> _legendaryGlow;
  OptionalRef<SceneObject> _legendaryParticlesContainer;

  const LeagueModel* _league = nullptr;
  Ref<SceneObject> _legendaryParticle;

  BOOST_DESCRIBE_CLASS(NormalLeagueController, (), (), (),
                       (_containerTitleNormal, _containerTitleTraining, _leagueName, _leagueSubName,
                        _trainingLeagueName, _trophiesRequired, _emblem, _arena, _cardsGrid,
                        _whiteFlashSprite, _glowActualLeague, _idleAnimations, _legendaryGlow,
                        _legendaryParticlesContainer))
};

}  // namespace KT::Leagues
