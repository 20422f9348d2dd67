#pragma once

#include "engine/ui/controls/ProgressBar.h"
#include "game/social/chat/rows/KTChatNotificationPresenterBase.h"

namespace Engine {
class Grid;
}
namespace KT::BuildMap::UI::DragonCard::Presenters {
class UnitCardViewPresenter;
}

/// The rows in which members ask for something. They check every rule before the chat's controller sends a
/// donation, and leave when the request is filled or over.
namespace KT::BuildMap::UI::Chat {

/// What the requests for cards and for mana have in common.
class DonationRow : public KTChatNotificationPresenterBase {
 public:
  void Init(ChatEntry message, const Color& backgroundColor, KTChatController& chatController,
            CallbackExpiredNotification callbackExpired) override;

 protected:
  bool IsOwnRequest() const;
  int GetCardId() const;
  /// As the alliance has it now; null when it is gone.
  std::shared_ptr<RequestDonation> FindRequest() const;

  virtual void UpdateStateDonation();
  virtual void UpdateTimeStamp(std::int64_t timeStamp);
  virtual bool CanDonate() const = 0;
  /// The player has given all that it takes from one member.
  virtual bool IsRequestServed() const = 0;
  virtual void SetIsLocked(bool isLocked);
  virtual void OnCompleted() {}
  /// Asks for patience while gifts are under way.
  void Donate(int goldCost);

 private:
  void OnDonated(int idCard, const std::string& userIdRequester, TypeDonation typeDonation);
  Routine LeaveSoon();

  Ref<Label> _labelName;
  Ref<Label> _memberStateLabel;
  Ref<Label> _timeStampLabel;
  Ref<Engine::ProgressBar> _amountReceivedBar;
  Ref<Label> _amountCardReceived;
  Ref<Widget> _buttonDonate;
  Ref<Label> _donateLabel;
  /// On the button: what is given, or that it was.
  Ref<SceneObject> _giftIcon;
  Ref<SceneObject> _givenIcon;

  BOOST_DESCRIBE_CLASS(DonationRow, (KTChatNotificationPresenterBase), (), (),
                       (_labelName, _memberStateLabel, _timeStampLabel, _amountReceivedBar,
                        _amountCardReceived, _buttonDonate, _donateLabel, _giftIcon, _givenIcon))
};

/// A member asks for copies of a card.
class KTChatAllianceDonatePresenter final : public DonationRow {
 public:
  void Init(ChatEntry message, const Color& backgroundColor, KTChatController& chatController,
            CallbackExpiredNotification callbackExpired) override;
  void OnDestroy() override;
  void DonateCard();
  /// Tells how much the player has given today.
  void OnInfoButton();

 private:
  void UpdateStateDonation() override;
  void UpdateTimeStamp(std::int64_t timeStamp) override;
  bool CanDonate() const override;
  void SetIsLocked(bool isLocked) override;

  bool IsRequestServed() const override { return ChatUtils::HasGivenAllCards(GetUserId(), *_unitModel); }
  bool HasReachedDailyLimit() const { return ChatUtils::HasReachedDailyLimit(*_unitModel); }
  int CountOwned() const { return ChatUtils::CountCopies(*_unitModel); }
  /// Once the day's allowance is used up, the row counts down to the next.
  void CheckMaxCardsCooldown(std::int64_t timeStamp);
  std::string GetInfoTooltip(std::int64_t timeStamp) const;

  Ref<SceneObject> _cardPlace;
  Ref<Label> _titleDonationLabel;
  Ref<Label> _titleHaveCards;
  Ref<Label> _amountCardsUser;
  Ref<SceneObject> _clock;
  Ref<Label> _countDownLabel;
  Ref<SceneObject> _buttonInfo;
  Color _defaultColor;
  Color _cooldownColor;

  const Model::User::UnitBaseModel* _unitModel = nullptr;
  Ref<DragonCard::Presenters::UnitCardViewPresenter> _unitCard;
  std::optional<bool> _isInCooldown;
  /// Guards the wait for the end of the tooltip, while that is open.
  std::unique_ptr<Watched> _openTooltip;

  BOOST_DESCRIBE_CLASS(KTChatAllianceDonatePresenter, (DonationRow), (DonateCard, OnInfoButton), (),
                       (_cardPlace, _titleDonationLabel, _titleHaveCards, _amountCardsUser, _clock,
                        _countDownLabel, _buttonInfo, _defaultColor, _cooldownColor))
};

/// A member asks for bonus mana, which may cost the donor gold.
class KTChatAllianceDonateManaPresenter final : public DonationRow {
 public:
  void Init(ChatEntry message, const Color& backgroundColor, KTChatController& chatController,
            CallbackExpiredNotification callbackExpired) override;
  void DonateMana();

 private:
  void UpdateStateDonation() override;
  bool CanDonate() const override;
  void OnCompleted() override;

  int GetGoldCost() const;
  bool CanPay() const;
  bool IsRequestServed() const override {
    return ChatUtils::HasGivenAllMana(GetUserId(), _allianceDonationData);
  }
  void AddTickMarks();

  Ref<Label> _titleDonationLabel;
  Ref<Engine::Grid> _gridSeparations;
  Ref<SceneObject> _separationBar;
  Ref<SceneObject> _containerSpendGold;
  Ref<Label> _spendGoldLabel;
  Ref<SceneObject> _helpLabel;

  /// Those of the requester's league, or null.
  const AllianceDonationData* _allianceDonationData = nullptr;

  BOOST_DESCRIBE_CLASS(KTChatAllianceDonateManaPresenter, (DonationRow), (DonateMana), (),
                       (_titleDonationLabel, _gridSeparations, _separationBar, _containerSpendGold,
                        _spendGoldLabel, _helpLabel))
};

}  // namespace KT::BuildMap::UI::Chat
