#pragma once

#include <string>
#include <vector>

#include "framework/realtime/wamp/WAMPRequest.h"
#include "game/player/progress/DonationsModel.h"
#include "game/player/progress/UnconfirmedCards.h"
#include "game/services/Forward.h"
#include "game/social/Forward.h"
#include "game/utils/EngineNames.h"
#include "game/utils/Service.h"

namespace KT::Social::Alliances {

/// Asks the alliance for cards and mana, gives them to others, and credits what others have given: at once
/// while the player is here, and from the backend's inbox otherwise.
///
/// The backend keeps what it was given until it is told that it was credited. When that message is lost with
/// the connection or the game, the next inbox still holds donations that were credited here, and they are
/// left out. For that the saved game remembers the cards together with their credit.
///
/// Whoever gives something books it when the answer comes. When that is lost, the backend's bill comes back.
class DonationsController final : public Watched {
 public:
  using AttrDic = Quarrow::Attributes::AttrDic;
  using Error = Quarrow::Base::Error;
  using DonationsModel = Model::User::DonationsModel;
  using TypeDonation = DonationsModel::TypeDonation;
  /// What the donor gets, and is shown.
  struct Reward {
    int Gold = 0;
    int Experience = 0;
    bool HasLevelledUp = false;
  };
  /// With the card, the request's id (empty after an error), and who had made the request.
  using ResponseDonateDelegate =
      Callback<void(int, const std::string&, const std::string&, TypeDonation, const Error&, const Reward&)>;
  using AutoDonateDelegate = Callback<void(TypeDonation, const Error&)>;

  /// In notices, this donor is called the alliance's leader.
  static constexpr char kAutoDonateName[] = "Leader";

  /// All of them outlive it.
  DonationsController(const Common::Services::SocialService& socialService, Model::User::UserData& userData,
                      Quarrow::Social::ChatRoom<KTAllianceChatMessage>& chatRoom,
                      Quarrow::Connection::ConnectionManager& connection);

  /// A member has given something to a request that is known: who had asked, who gave, the card and the type.
  Event<const std::string&, const std::string&, int, TypeDonation> EventProcessDonation;
  /// The inbox was loaded, or couldn't be.
  Event<> EventProcessAfterBackground;

  DonationsModel& GetDonationsModel() { return _donationsModel; }

  // ---- requests and donations

  void RequestCard(int cardId);
  /// Only for mana: a card is asked for by its id.
  void RequestDonation(TypeDonation typeDonation);
  /// `goldCost` is the price of mana.
  void Donate(const std::string& userIdRequester, int cardId, TypeDonation typeDonation, int goldCost,
              ResponseDonateDelegate callbackDonateCard);
  /// Books a donation whose answer was lost.
  void PayBill(const AttrDic& bill);
  /// Has the backend answer the player's own request, for the tutorial.
  void AutoDonate(TypeDonation typeDonation, AutoDonateDelegate callbackDonateCard);

  // ---- the inbox

  /// What the login says: the donations that wait, and the times that limit the player.
  void ParseDonationsInfo(const AttrDic& donations);
  /// Loads the inbox and credits what is in it.
  void InitDonationsInBox();

  // ---- notices of what was received

  /// Shows those that have gathered since the last time, one for each donor.
  void ShowNotifications();
  void AddToPendingNotification(std::string message) { _pendingNotices.push_back(std::move(message)); }

  void AddDebugMana(int mana);

 private:
  /// A card or a unit of mana that somebody has given to the player.
  struct DonationInBox {
    TypeDonation Type = TypeDonation::CARD;
    std::string UserId;
    std::string UserName;
    std::string RequestId;
    int CardId = 0;
    /// Unix seconds.
    std::int64_t TimeStamp = 0;
    /// See `CreditedDonation`.
    int Number = 0;
  };
  struct DonationAmount {
    std::string UserName;
    int CardId = 0;
    int Amount = 0;
  };
  /// A donation that the backend has accepted.
  struct Given {
    std::string BillId;
    std::string RequestId;
    /// 0 for mana.
    int CardId = 0;
    int GoldCost = 0;
  };
  /// A card that was given when the connection broke. The backend may have accepted it.
  struct UnansweredCard {
    std::string UserIdRequester;
    int CardId = 0;
  };
  using Credited = std::vector<Model::User::CreditedDonation>;
  /// By donor.
  using Tally = Model::Base::OrderedMap<std::string, DonationAmount>;

  Reward Book(const Given& given);
  /// Towards what the player may give to one request, and in one day.
  void CountCard(const std::string& userIdRequester, int cardId);

  void ParseDonationsInBox(const AttrDic& donations);
  void OnInbox(const Error& error, const std::shared_ptr<AttrDic>& reply);
  void Credit(const DonationInBox& donation);
  /// Credited, and perhaps still in the backend's inbox.
  Credited& GetUnconfirmed(TypeDonation typeDonation);
  /// Has the backend take those out of its inbox, once the credit is in the saved game.
  void ConfirmCredit(TypeDonation typeDonation);
  void OnMessageAdded(int index);
  void ShowTally(Tally& tally, TypeDonation typeDonation) const;
  void Call(const std::string& procedure, const std::shared_ptr<AttrDic>& arguments,
            Quarrow::WAMP::HandlerCall onReply);

  const Common::Services::SocialService& _socialService;
  Model::User::UserData& _userData;
  Quarrow::Social::ChatRoom<KTAllianceChatMessage>& _chatRoom;
  Quarrow::Connection::ConnectionManager& _connection;

  DonationsModel _donationsModel{_userData};
  Provided<DonationsModel> _providedModel{&_donationsModel};
  std::vector<UnansweredCard> _unansweredCards;
  bool _isLoadingInbox = false;
  std::vector<DonationInBox> _inbox;
  Model::User::UnconfirmedCards _unconfirmedCards;
  Provided<Model::User::UnconfirmedCards> _savedCards{&_unconfirmedCards};
  /// The same for mana, of which the backend keeps account.
  Credited _unconfirmedMana;
  Tally _cardsReceived;
  Tally _manaReceived;
  std::vector<std::string> _pendingNotices;
};

}  // namespace KT::Social::Alliances
