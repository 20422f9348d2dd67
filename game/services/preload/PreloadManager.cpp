/*
 * Chooses bundles from the player's league, alliance tier or decks and hands them to the download
 * manager or its queue. Early fetching is optional: it does nothing before Init, and the card
 * bundles also depend on a switch in the globals. Loading for a battle is a sequence instead: list
 * the cards, download the names, rebuild the pools, then raise the event. The entries wait in a
 * BattleLoad between the download and the pooling, and that object also decides whether the
 * queue's callbacks still count.
 */
#include "game/services/preload/PreloadManager.h"

#include "framework/core/Log.h"
#include "framework/events/EventDispatcher.h"
#include "game/assets/DownloadManager.h"
#include "game/assets/DownloadsQueue.h"
#include "game/events/AppEvents.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/BattleTowerInstance.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/cards/SpellInstance.h"
#include "game/services/Breadcrumbs.h"
#include "game/services/ServiceLocator.h"
#include "game/services/preload/CardBundles.h"
#include "game/services/preload/EBLObjectPool.h"

namespace KT::Common::Services {

using Model::User::BattleTowerModel;
using Model::User::DragonModel;
using Model::User::LeagueModel;
using Model::User::SpellModel;

namespace {

void Fetch(const std::string& bundleName) {
  if (!bundleName.empty()) DownloadManager::GetInstance().StartDownload(bundleName);
}

/// Their thumbnails, and the stage that all their details share.
template <class Cards>
void FetchPictures(const Cards& cards) {
  for (const auto& card : cards) {
    if (card.ShowUnit) Fetch(card.GetThumbnailName());
  }
  // The first card's path stands for the whole kind. The check matters because an empty collection
  // has no first card to read.
  if (cards.begin() != cards.end()) Fetch((*cards.begin()).GetFeedScreenPath());
}

}  // namespace

// Watched, so that the queue's callbacks can be tied to this object's life rather than to the
// manager's.
struct PreloadManager::BattleLoad : Engine::Watched {
  std::vector<DownloadClass> Entries;
};

void PreloadManager::Init(const Model::User::GameData& gameData, const Model::User::UserData& userData) {
  _gameData = &gameData;
  _userData = &userData;
}

// ---- ahead of need ----

void PreloadManager::PreLoadBattleAssets() {
  if (!_gameData || !_gameData->GetGlobals().GetBool("PredownloadBattleUnits", false)) return;
  const std::vector<std::string> names = ListLikelyBundles();
  LeaveBreadcrumb("[Start PreDownload battle bundles]: " + std::to_string(names.size()) + " bundles");
  DownloadsQueue::GetInstance().StartDownloadQueue(
      names, [] { LeaveBreadcrumb("[PreDownload battle bundles] All assets loaded "); },
      [](const std::string& message) {
        const std::string line = "[PreDownload battle bundles] Error: " + message;
        LeaveBreadcrumb(line);
        LOG_E(line);
      });
}

// The present league and tier come first, then the neighbours. In league 5 and tier 3, with
// neighbours on both sides, the leagues are 5, 4, 6 and the tiers 3, 2, 4. Without a loaded
// alliance level the only tier is 0.
std::vector<std::string> PreloadManager::ListLikelyBundles() const {
  const LeagueModel* league = _userData->GetCurrentLeague();
  if (!league) return {};

  // A neighbouring tier counts only together with the neighbouring league.
  const std::optional<int> tier = Model::User::GetLoadedAllianceLevel();
  std::vector<int> leagues{league->LeagueIndex};
  std::vector<int> tiers{tier.value_or(0)};
  // A league may have no neighbour or name itself as one; neither may add its index a second time.
  if (league->PreviousLeague && league->PreviousLeague != league) {
    leagues.push_back(league->PreviousLeague->LeagueIndex);
    // Clamped at the lowest tier, so tier 0 is listed twice. That does no harm, since the list
    // keeps each name once.
    if (tier) tiers.push_back(std::max(0, *tier - 1));
  }
  if (league->NextLeague && league->NextLeague != league) {
    leagues.push_back(league->NextLeague->LeagueIndex);
    if (tier) tiers.push_back(std::min(_gameData->GetAllianceGameData().GetMaxTier(), *tier + 1));
  }

  PreDownloadList list(*_gameData);
  // Generic, so that the model's type picks the matching Add for dragons, spells and towers.
  const auto add = [&list](const auto& cards) {
    for (const auto* card : cards) list.Add(*card);
  };
  // With the switch on, cards that are only announced are left out.
  const bool comingSoon = !_gameData->GetGlobals().GetBool(GlobalsModel::kGlobalEnableComingSoon, false);
  for (const int index : leagues) add(_gameData->GetDragons().FindByLeague(index, comingSoon));
  for (const int index : leagues) add(_gameData->GetSpells().FindByLeague(index, comingSoon));
  for (const int level : tiers) add(_gameData->GetBattleTowers().FindByAllianceTierId(level, comingSoon));
  return list.GetNames();
}

void PreloadManager::PreloadArenas(const LeagueModel& currentLeague) {
  if (!_gameData) return;
  for (const LeagueModel* league : {&currentLeague, currentLeague.NextLeague, currentLeague.PreviousLeague}) {
    if (league) Fetch(league->BattleSceneBundle);
  }
  // The card list goes by the league in the user data, not by the argument, and still obeys its
  // own switch.
  PreLoadBattleAssets();
}

void PreloadManager::PreloadCardThumbs() {
  if (!_gameData) return;
  FetchPictures(_gameData->GetDragons());
  FetchPictures(_gameData->GetSpells());
  FetchPictures(_gameData->GetBattleTowers());
  Fetch("Rank_Legendary");
}

// ---- for a battle ----

void PreloadManager::LoadBattleAssets(const Deck& playerDragons, const Deck& iaDragons,
                                      const Towers& playerTowers, const Towers& iaTowers,
                                      DownloadManager::Callback failedToLoadAsset) {
  // Init must have run by now; the early fetches merely return without it.
  BattleDownloadList list(*Engine::Require(_gameData));
  for (const Deck* deck : {&playerDragons, &iaDragons}) {
    for (const auto& card : *deck) {
      // Empty slots are allowed in decks and towers. A null model fails both casts and adds
      // nothing.
      const Model::User::UnitBaseModel* model = card ? card->BaseModelRef : nullptr;
      if (const auto* dragon = dynamic_cast<const DragonModel*>(model)) list.Add(*dragon);
      if (const auto* spell = dynamic_cast<const SpellModel*>(model)) list.Add(*spell);
    }
  }
  for (const Towers* towers : {&playerTowers, &iaTowers}) {
    for (const auto& tower : *towers) {
      if (const BattleTowerModel* model = tower ? tower->GetModelRef() : nullptr) list.Add(*model);
    }
  }

  // The member owns the load and the callbacks get a bare pointer. If they shared ownership, an
  // earlier load would stay alive after being replaced, and its callbacks could still fill the
  // pools.
  BattleLoad* load = (_battleLoad = Engine::Make<BattleLoad>()).get();
  // Stored before the queue starts, because the queue may finish inside that call and pooling
  // reads these entries.
  load->Entries = list.GetEntries();
  DownloadsQueue::GetInstance().StartDownloadQueue(
      list.GetNames(), {load, [this, load] { FinishBattleLoad(*load); }},
      {load, [failedToLoadAsset](const std::string& message) { failedToLoadAsset(message); }});
}

void PreloadManager::FinishBattleLoad(const BattleLoad& load) {
  EBLObjectPool& pool = *ServiceLocator::GetEBLObjectPool();
  // A battle that was left before its result has left its copies too.
  pool.DestroyPooledParticles();
  // Must follow the clearing, or the fresh copies would be destroyed with the old ones. Repeated
  // names are passed on each time, so their copies add up.
  for (const DownloadClass& entry : load.Entries) {
    if (entry.UsePool) pool.AddObjectToPool(entry);
  }
  // Raised last, so that listeners find the pools filled.
  _eventDispatcher.Raise(Events::FinishedLoadingQueuedAssets());
}

}  // namespace KT::Common::Services
