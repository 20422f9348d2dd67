#pragma once

#include "engine/core/Watched.h"
#include "game/player/PlayerServices.h"

namespace KT::Common::Services {

/// Decides which bundles are fetched before they are needed, and fills the object pool for a battle.
class PreloadManager final : public Model::User::IArenaPreloader, public Engine::Watched {
 public:
  /// Dragons and spells; anything else is passed over.
  using Deck = std::vector<std::shared_ptr<Model::User::UnitBaseInstance>>;
  using Towers = std::vector<std::shared_ptr<Model::User::Towers::BattleTowerInstance>>;

  explicit PreloadManager(Model::User::EventDispatcher& eventDispatcher)
      : _eventDispatcher(eventDispatcher) {}
  /// Nothing is fetched before this. Both outlive the manager.
  void Init(const Model::User::GameData& gameData, const Model::User::UserData& userData);

  /// Fetches the cards that the player may meet around the present league and alliance tier, if the
  /// configuration asks for that. A failure is only logged.
  void PreLoadBattleAssets();
  /// Fetches the arenas of a league and its neighbours, then does the same.
  void PreloadArenas(const Model::User::LeagueModel& currentLeague) override;
  /// Also the stages of the cards' details.
  void PreloadCardThumbs();

  /// Fetches and pools what a battle needs, then raises `FinishedLoadingQueuedAssets`, possibly inside this
  /// call. If a bundle fails, `failedToLoadAsset` hears why instead. A later call takes the place of an
  /// unfinished one.
  void LoadBattleAssets(const Deck& playerDragons, const Deck& iaDragons, const Towers& playerTowers,
                        const Towers& iaTowers, Engine::Callback<void(const std::string&)> failedToLoadAsset);

 private:
  struct BattleLoad;

  std::vector<std::string> ListLikelyBundles() const;
  void FinishBattleLoad(const BattleLoad& load);

  Model::User::EventDispatcher& _eventDispatcher;
  const Model::User::GameData* _gameData = nullptr;
  const Model::User::UserData* _userData = nullptr;
  /// The latest. The callbacks of an earlier one fell silent with it.
  std::shared_ptr<BattleLoad> _battleLoad;
  Provided<IArenaPreloader> _provided{this};
};

}  // namespace KT::Common::Services
