#pragma once

#include <memory>

#include "engine/core/Callback.h"
#include "game/model/chests/ChestUtils.h"
#include "game/model/shop/ShopJsonsData.h"
#include "game/player/Forward.h"

/// Every screen opens its chests through these. The backend says what is inside; the rewards are given to the
/// player as soon as it has answered, and are then turned over one by one on the reward screen. The callback
/// runs when that has closed, unless a new card is shown on the map afterwards.
namespace KT::Model::Chests {

class ChestOpener;

namespace ChestUtils {

using Action = Engine::Callback<void()>;
using Chest = std::shared_ptr<Model::User::Chests::ChestInstance>;
using Rewards = std::vector<Game::Rewards::RewardModel>;

enum class OpenedFrom : int { NONE, LEAGUE_SCREEN, BUILDMAP, ALLIANCE_SCREEN, LOGIN };

/// A chest of the player's own, unless it is being opened already. One that still counts down takes gems.
void OpenChest(const Chest& chest, OpenedFrom openedFrom, int withGems, Action callback = {});
/// A chest in the shop's slot is paid for and saved as pending at once, so that it survives a lost reply.
std::shared_ptr<ChestOpener> OpenShopChest(const Chest& chest, Shop::Price cost, OpenedFrom openedFrom,
                                           Action callback = {});
/// For a chest that has just been earned and that nothing else remembers: if the game dies before the reply,
/// the map opens it at the next start, as one from the shop. Saves the player.
void KeepUntilOpened(Model::User::UserData& player, const Chest& chest);
std::shared_ptr<ChestOpener> OpenMilestoneChest(const Chest& chest, OpenedFrom openedFrom,
                                                Action callback = {});
std::shared_ptr<ChestOpener> OpenMissionChest(const Chest& chest, OpenedFrom openedFrom,
                                              Action callback = {});
/// Its rewards, level and rank are those of the gift's parameters; nothing is sent.
void OpenAllianceChest(const Chest& chest, OpenedFrom openedFrom,
                       std::shared_ptr<Quarrow::Attributes::AttrDic> attr, Action callback = {});
void OpenLeagueRankChest(const Chest& chest, OpenedFrom openedFrom, Action callback = {});
/// Without a reward screen.
void OpenLeagueRankChestFromLogin(const Chest& chest);

// These put the next free chest of its kind in a chest's place. They open nothing.
void OpenMysteryChest(const Chest& chest, Model::User::UserData& userData);
void OpenDragonChest(const Chest& chest, Model::User::UserData& userData);
Chest PrepareNewSpecialChest(const Chest& chest, Model::User::UserData& userData);
/// Asks how many points fill the dragon chest now. Without an answer the number stays.
void RequestNewDragonFlags();

/// What a chest is sure to hold: cards by their rarity, and gold.
struct Contents {
  int Commons = 0;
  int Rares = 0;
  int Epics = 0;
  int Legendaries = 0;
  int Gold = 0;
};
/// `progressId` is the league or tier that decides. The chests of training battles have contents of their
/// own.
Contents GetContents(const Model::User::Chests::ChestInstance& chest, const std::string& progressId);

/// The form that `ParseRewards` reads.
std::shared_ptr<Quarrow::Attributes::AttrDic> RewardsToAttr(const Game::GameData& gameData,
                                                            const Rewards& rewards);
/// Gives them to the player, and marks the cards that are new. The chest may be null.
void SaveRewards(User::UserData& player, Rewards& rewards, const Chest& chest, bool sync);
/// Gives the player an alliance chest's contents, which an opening may show.
Rewards BookAllianceChest(User::UserData& player, const Chest& chest,
                          const Quarrow::Attributes::AttrDic& contents);
/// Where two chests claim one slot, asks the backend where they belong.
void CheckChestStatus();

}  // namespace ChestUtils
}  // namespace KT::Model::Chests

namespace KT {
namespace ChestUtils = Model::Chests::ChestUtils;
}
