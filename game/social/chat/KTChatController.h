#pragma once

#include "framework/core/Error.h"
#include "game/hud/HudScreens.h"
#include "game/social/chat/KTChatLastMessage.h"
#include "game/social/chat/KTChatPresenter.h"
#include "game/social/donations/DonationsController.h"

namespace KT::BuildMap::UI::Chat {

class PopupDonateSelectorController;

/// The alliance's chat on the home map. It decides what becomes of each entry that arrives: a row of the
/// panel, a line of the bubble, a number on the button, or nothing. And it asks for cards and mana, and gives
/// them.
///
/// While the panel is open it ticks once a second.
class KTChatController final : public Watched, public HUD::IChatPanel, public Quarrow::Utils::IUpdateable {
 public:
  KTChatController(KTChatPresenter& chatView, KTChatLastMessagePresenter& chatLastMessage);

  // ---- for the HUD

  void ClickedChat() override;
  /// At once.
  void CloseChat() override;
  bool IsChatOpen() const override;
  SceneObject* GetManaDonationButton() const override;

  // ---- for the rows

  /// The time in Unix seconds, once a second.
  Event<std::int64_t> ChangeTimeStampEvent;
  /// A donation was made or seen: the card, who had asked, and the kind.
  Event<int, const std::string&, TypeDonation> EventDonateCard;
  /// What the player may give has changed.
  Event<> RefreshDonationCards;

  /// One donation is under way, or the tutorial makes some.
  bool IsDonationLocked() const { return _isDonationLocked; }
  /// `goldCost` is what the row asks for a donation of mana, and `widget` its button.
  void Donate(int idCard, TypeDonation typeDonation, const std::string& userIdRequester, const Widget& widget,
              int goldCost);
  /// The player's mana is full: there is nothing to ask for.
  void CheckMaxMana();

  void Update() override;

 private:
  using AttrDic = Quarrow::Attributes::AttrDic;
  using Error = Quarrow::Base::Error;
  using Reward = ::KT::Social::Alliances::DonationsController::Reward;

  void RegisterListeners();
  void UnRegisterListeners();

  // ---- the alliance

  void OnAllianceLoaded(const Error& error, const AlliancePtr& alliance);
  void NotifyAllianceEvent(AllianceAction action, const AttrDic& dic);
  void NotifyKickAllianceMember(const std::string& userId);
  void LeaveAlliance();
  void ChangeMembers(int number);
  void OnPressOpenAlliance();
  /// After each opening of the connection, when the alliance is up to date.
  void RefreshAfterConnection();
  void FillPanel();
  /// Counts what wasn't read, once the alliance is loaded.
  void InitNotification();

  // ---- entries

  void MessageAdded(int indexAdded);
  void ShowRow(const ChatEntry& message);
  void OnSendMessage(const std::string& text);
  /// What the bubble starts with: the latest entry that still means something.
  void InitLastMessage();
  /// Empty where there is nothing to tell.
  static std::string DescribeInOneLine(const KTAllianceChatMessage& message);

  // ---- requests and donations, in KTChatDonations.cpp

  void OnOpenRequestPopup();
  void RequestCard(int id);
  void OnPressRequestMana();
  // They bring the two buttons up to date; `forceCheck` also where nothing has changed.
  void CheckRequestCard(std::int64_t timeStamp, bool forceCheck);
  void CheckRequestMana(std::int64_t timeStamp, bool forceCheck);
  void CheckMaxDonationsPerDay(std::int64_t timeStamp);
  /// False when the alliance doesn't know who asks.
  static bool ProcessRequestDonate(const KTAllianceChatMessage& message);
  void OnRefused(int idCard, TypeDonation typeDonation, const std::string& userIdRequester);
  /// From the place in the world where the player has given it.
  void ShowReward(TypeDonation typeDonation, const Reward& reward, const Vector3& place);
  /// Somebody, perhaps the player, has given something to a request that the alliance knows.
  void ProcessDonateCard(const std::string& userIdRequester, int idCard, TypeDonation typeDonation);

  Ref<KTChatPresenter> _chatPresenter;
  std::shared_ptr<KTChatLastMessageController> _chatLastMessageController;
  /// Guards the listeners.
  std::unique_ptr<Watched> _listening = std::make_unique<Watched>();

  // What the next load of the alliance is awaited for.
  bool _isFillPending = false;
  bool _isCountPending = false;
  /// Requests of members whom the alliance didn't know yet.
  std::vector<ChatEntry> _requestsOfStrangers;

  int _currentSeconds = 0;
  int _maxSecondsToShowNotification;
  // Seconds.
  std::int64_t _timeRequestCardCooldown;
  std::int64_t _timeRequestManaCooldown;
  // How the two buttons were last shown.
  bool _lastRequestCooldownCardActived = false;
  bool _lastRequestCooldownManaActived = false;
  bool _isDonationLocked = false;
  /// In which the player chooses a card to ask for.
  Ref<PopupDonateSelectorController> _requestPopup;
};

}  // namespace KT::BuildMap::UI::Chat

namespace KT {
using BuildMap::UI::Chat::KTChatController;
}
