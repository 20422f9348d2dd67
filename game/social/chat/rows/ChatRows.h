#pragma once

#include "game/social/chat/rows/KTChatNotificationPresenterBase.h"

/// The rows that only tell something.
namespace KT::BuildMap::UI::Chat {

/// What a member has written, or the greeting of a new one.
class KTChatAllianceUserMessagePresenter final : public KTChatNotificationPresenterBase {
 public:
  void Init(ChatEntry message, const Color& backgroundColor, KTChatController& chatController,
            CallbackExpiredNotification callbackExpired) override;

 private:
  void UpdateTimeStamp(std::int64_t timeStamp);
  void ShowWelcome();

  Ref<Label> _label;
  Ref<Label> _userName;
  Ref<Label> _rankName;
  Ref<Label> _timeStampLabel;

  BOOST_DESCRIBE_CLASS(KTChatAllianceUserMessagePresenter, (KTChatNotificationPresenterBase), (), (),
                       (_label, _userName, _rankName, _timeStampLabel))
};

/// What has happened in the alliance.
class KTChatAllianceNotificationPresenter final : public KTChatNotificationPresenterBase {
 public:
  void Init(ChatEntry message, const Color& backgroundColor, KTChatController& chatController,
            CallbackExpiredNotification callbackExpired) override;

 private:
  Ref<Label> _label;
  Ref<Widget> _background;

  BOOST_DESCRIBE_CLASS(KTChatAllianceNotificationPresenter, (KTChatNotificationPresenterBase), (), (),
                       (_label, _background))
};

/// The alliance's chest, which waits among the gifts.
class KTChatAllianceChestPresenter : public KTChatNotificationPresenterBase {
 public:
  static constexpr char kDefaultChestAlliance[] = "gr-chest-alliance_thumb";

  void Init(ChatEntry message, const Color& backgroundColor, KTChatController& chatController,
            CallbackExpiredNotification callbackExpired) override;
  void OpenGiftTapAlliance();

 protected:
  virtual std::string GetIconName() const { return kDefaultChestAlliance; }
  virtual void UpdateTimeStamp(std::int64_t timeStamp);

  /// The gift in the inbox, or null.
  GiftPtr _allianceMessage;

 private:
  Ref<Label> _labelInfo;
  Ref<Picture> _iconReward;
  Ref<Label> _timeStampLabel;

  BOOST_DESCRIBE_CLASS(KTChatAllianceChestPresenter, (KTChatNotificationPresenterBase), (OpenGiftTapAlliance),
                       (), (_labelInfo, _iconReward, _timeStampLabel))
};

/// A gift, until it is claimed or decays.
class KTChatAllianceGiftPresenter final : public KTChatAllianceChestPresenter {
  std::string GetIconName() const override;
  void UpdateTimeStamp(std::int64_t timeStamp) override;

  Ref<Label> _remainingTime;

  BOOST_DESCRIBE_CLASS(KTChatAllianceGiftPresenter, (KTChatAllianceChestPresenter), (), (), (_remainingTime))
};

}  // namespace KT::BuildMap::UI::Chat
