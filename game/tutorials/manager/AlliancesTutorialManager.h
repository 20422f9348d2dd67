#pragma once

#include "game/player/progress/DonationsModel.h"
#include "game/tutorials/Forward.h"

namespace KT::Model::Game::Tutorials {

/// Has the backend answer the player's open request with one donation. Without one, none is made.
struct IAutoDonor {
  virtual ~IAutoDonor() = default;
  /// The callback runs with the reply, whatever that says.
  virtual void AutoDonate(Model::User::DonationsModel::TypeDonation type, Callback<void()> replied) = 0;
};

/// Decides when one of the three tutorials about alliances starts, hands out their chest, and answers a new
/// member's first requests for cards and mana, so that they see one filled.
class AlliancesTutorialManager final : public Watched {
 public:
  // Keys of the alliances' global values.
  static constexpr char kAllianceTutorialRewards[] = "allianceTutorialRewards";
  /// For each of the first requests, the share of it that is filled.
  static constexpr char kManaDonationsFill[] = "manaDonationsFill";
  static constexpr char kCardDonationsFill[] = "cardDonationsFill";
  static constexpr char kAutoDonationsDelay[] = "autoDonationsDelay";
  static constexpr char kTimeBetweenAutoDonations[] = "timeBetweenAutoDonations";

  AlliancesTutorialManager(UserData& userData, BuildMap::Services::TutorialManager& tutorialManager,
                           EventDispatcher& dispatcher);

  /// One of the three is running.
  bool IsAllianceTutorialEnabled() const;
  bool CanStartAlliancesTutorial() const;
  /// True when one has started, or will in the next frame. One that has nothing left to teach is recorded.
  bool TryToStartSomeAllianceTutorial();

 private:
  using TypeDonation = Model::User::DonationsModel::TypeDonation;

  void StartJoinTutorial();
  void OpenRewardChest() const;
  void AnswerRequest(TypeDonation type, int cardId);

  UserData& _userData;
  BuildMap::Services::TutorialManager& _tutorialManager;
  bool _isJoinPending = false;
  // Whether a donation waits for its reply. The routines that share these outlive the manager.
  std::shared_ptr<bool> _isDonatingCards = std::make_shared<bool>();
  std::shared_ptr<bool> _isDonatingMana = std::make_shared<bool>();
};

}  // namespace KT::Model::Game::Tutorials
