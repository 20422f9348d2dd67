#pragma once

#include "game/rewards/opening/ChestOpening.h"
#include "game/utils/EngineNames.h"

namespace Quarrow::ServerSync {
class Command;
}
namespace KT::Common::UI::Cards::Controllers {
class CardRewardsViewController;
}

namespace KT::Model::Chests {

/// One opening of a chest, from the request to the closing of the reward screen. What it waits for keeps it
/// alive: the reply, the time-out, and the screen. After a time-out or a refusal the game restarts. A reply
/// that comes before that restart still counts, since the backend has taken the chest away: its rewards are
/// booked without a screen.
class ChestOpener final : public Watched, public std::enable_shared_from_this<ChestOpener> {
 public:
  static constexpr float kTimeoutSeconds = 5;

  /// `Own` are the chests in the slots, and the free ones.
  enum class Source : int { Own, Shop, Milestone, Mission, LeagueRanking, Alliance };
  struct Order {
    ChestOpener::Source Source = Source::Own;
    ChestUtils::OpenedFrom OpenedFrom = ChestUtils::OpenedFrom::NONE;
    Callback<void()> Finished = {};
    /// Paid when the backend has answered.
    Shop::Price Price = {};
    std::shared_ptr<Quarrow::Attributes::AttrDic> AllianceParameters = {};
  };

  ChestOpener(ChestUtils::Chest chest, Order order);

  /// Only the first call does anything, and none for a chest that counts down and isn't paid for.
  void Start();
  /// Has the backend open the chest of a step of the ladder, without a screen.
  void StartUnseen();
  bool IsOpening(const Model::User::Chests::ChestInstance& chest) const;
  /// Off, the caller brings the HUD back.
  void SetRecoverHUD(bool recovers);

  /// The rewards of the training battle that the chest was won in; null for any other chest.
  static const ChestUtils::Rewards* FindTrainingRewards(const Model::User::Chests::ChestInstance& chest);
  /// Whether a card that is drawn as it opens is added to those.
  static bool HoldsEggCard(const Model::User::Chests::ChestInstance& chest);

  static void Pay(Model::User::UserData& player, Shop::Price price,
                  const Model::User::Chests::ChestInstance& chest, const std::string& category);

 private:
  using AttrDic = Quarrow::Attributes::AttrDic;
  using RewardsView = Common::UI::Cards::Controllers::CardRewardsViewController;
  enum class State : int { New, Waiting, TimedOut, Showing, Over };

  void Send(const Quarrow::ServerSync::Command& command);
  void AskBackend();
  void OnReply(const AttrDic& reply);
  void OpenTrainingChest(ChestUtils::Rewards rewards);
  void OpenExpectedRankChest();
  void OpenAllianceChest();
  void ShowCollection(ChestUtils::Rewards rewards);
  void OnRewardsShown(const std::vector<const Game::User::UnitBaseModel*>& discovered);
  void ShowError(bool isLate) const;
  static Routine WatchForTimeout(std::shared_ptr<ChestOpener> opener);

  ChestUtils::Chest _chest;
  /// The reply gives the chest another one.
  std::string _firstId;
  Order _order;
  State _state = State::New;
  /// Gone after a restart.
  Ref<Model::User::UserData> _player;
  Ref<RewardsView> _rewardsView;
};

}  // namespace KT::Model::Chests
