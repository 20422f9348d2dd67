#pragma once

#include <vector>

#include "engine/core/Ref.h"
#include "framework/sync/Message.h"
#include "game/model/alliances/AllianceGifts.h"
#include "game/model/rewards/RewardModel.h"
#include "game/model/season/SeasonModel.h"

namespace Engine {
class SceneObject;
}

namespace KT::BuildMap::UI::ServerMessaging {

/// A gift in the inbox of the player's alliance. Its `Message::GetType` names what it was given for.
class AllianceMessage final : public Quarrow::ServerMessaging::Message {
 public:
  using AttrDic = Quarrow::Attributes::AttrDic;
  using EInboxAllianceGiftElementType = Model::Game::AllianceGifts::EInboxAllianceGiftElementType;
  using MilestoneReward = Model::Game::Season::MilestoneReward;

  enum class MessageGift : int {
    Chest,
    MilestoneReward,
    /// Only these decay.
    Gift
  };

  /// The parameter that names the sender.
  static constexpr char kFrom[] = "from";

  /// An entry of the backend's inbox.
  explicit AllianceMessage(const AttrDic& entry);
  /// One that has just come.
  AllianceMessage(const std::string& giftId, std::int64_t creationTime, int ttl,
                  const std::shared_ptr<AttrDic>& parameters);
  /// One that is made up here, with a new id.
  AllianceMessage(const std::string& type, const std::shared_ptr<AttrDic>& parameters, bool isClaimed,
                  bool isExpired);

  /// The seconds left to claim it, never below 0.
  std::int64_t GetTime() const;
  bool IsExpired() const { return GetTime() <= 0; }
  bool IsClaimed() const { return _isClaimed; }
  void SetIsClaimed(bool value) { _isClaimed = value; }
  bool CanBeClaimed() const;
  /// It is spent.
  bool CanBeCleaned() const;

  MessageGift GetMessageGift() const;
  /// The gold and gems in it.
  Model::Game::Rewards::RewardModel GetResources() const;

  std::string ToString() const;

  /// Chests first, then prizes, then gifts; the oldest first.
  friend bool operator<(const AllianceMessage& a, const AllianceMessage& b);

  /// The row that shows it. Rows are used again: this one may show another gift by now.
  Engine::Ref<Engine::SceneObject> GO;
  const EInboxAllianceGiftElementType EType;
  /// Unix seconds.
  const std::int64_t CreationTime;
  /// Seconds.
  const int Ttl;
  // Localisation keys.
  const std::string Title;
  const std::string Subject;
  /// Empty where it has none.
  const std::string Icon;
  /// Of a milestone.
  const int Level;
  /// Chests, gold and gems.
  const std::vector<MilestoneReward> MilestonesRewards;

 private:
  AllianceMessage(const std::string& id, const std::string& type, std::int64_t creationTime, int ttl,
                  bool isClaimed, const std::shared_ptr<AttrDic>& parameters);

  bool _isClaimed;
};

}  // namespace KT::BuildMap::UI::ServerMessaging
