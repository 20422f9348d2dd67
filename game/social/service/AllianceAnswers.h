/*
 * Puts the player's alliance behind several narrow interfaces, so that the HUD, the rewards and
 * the tutorial needn't know SocialService. One object implements them all and is offered under
 * each by the Provided members at its end.
 */
#pragma once

#include <vector>

#include "game/hud/HudServices.h"
#include "game/player/PlayerServices.h"
#include "game/rewards/bar/IAllianceChests.h"
#include "game/social/Forward.h"
#include "game/tutorials/manager/AlliancesTutorialManager.h"
#include "game/utils/EngineNames.h"

namespace KT::Common::Services {

/// What the rest of the game asks of the player's alliance.
class AllianceAnswers final : public Model::User::IAllianceMembership,
                              public IAllianceChests,
                              public Model::Game::Tutorials::IAutoDonor,
                              public HUD::IHudSocial,
                              public Watched {
 public:
  /// The service outlives it.
  explicit AllianceAnswers(SocialService& service);

  std::string GetAllianceId() const override;
  std::string GetAllianceName() const override;
  int GetAllianceAvatar() const override;
  std::optional<int> GetLoadedAllianceLevel() const override;

  int GetTotalChestContributions() const override;
  int GetMinContributionsPerMember() const override;
  bool IsInAlliance() const override;
  bool IsChestKnown() const override;
  // 0 can also mean that the data is missing; IsChestKnown tells whether the chest's data is
  // there.
  int GetOwnChestContributions() const override;
  std::int64_t GetChestSecondsLeft() const override;
  int CountChestsToOpen() const override;
  std::optional<Gift> GetLastAllianceChestToOpen() const override;
  // `done` gets false at once if no gift has this id, otherwise the outcome of the gift's removal.
  void ClaimGift(const std::string& id, Callback<void(bool)> done) override;

  bool CanOpenAlliance() const override;
  bool IsWebSocketConnected() const override;
  int GetAllianceMessageCount() const override;
  void OnMapEntered() override;
  void OnMapLeft() override;

  void AutoDonate(Model::User::DonationsModel::TypeDonation type, Callback<void()> replied) override;

 private:
  // A gift whose removal was asked for and not yet answered.
  struct Claim {
    GiftPtr Gift;
    Callback<void(bool)> Done;
  };

  void OnGiftsRemoved(const std::vector<GiftPtr>& gifts, bool isDone);

  SocialService& _service;
  std::vector<Claim> _claims;

  // Declared after the claims, these are built last and destroyed first, so the claims exist for
  // as long as the object is offered.
  Provided<Model::User::IAllianceMembership> _membership{this};
  // Not named among the bases above; `this` converts to it through one of them.
  Provided<IAllianceChestProgress> _chestProgress{this};
  Provided<IAllianceChests> _chests{this};
  Provided<HUD::IHudSocial> _hud{this};
  Provided<Model::Game::Tutorials::IAutoDonor> _autoDonor{this};
};

}  // namespace KT::Common::Services
