/*
 * Turns documents into the two alliance components of a player and keeps the list of the player's
 * applications. Both factories look into the nested "alliance" dictionary, and the one for private
 * data sends the stored ids through `AddRequest`, so that loaded and new applications obey the
 * same limit.
 */
#include "framework/social/alliances/AlliancePlayer.h"

#include <algorithm>

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Social {

std::string AlliancePlayerBasic::ToString() const {
  return Utils::Format("AllianceBasicData:\n\tId: {0}\n\tName: {1}\n\tAvatar: {2}\n\tRank: {3}\n", Id, Name,
                       Avatar, Rank);
}

std::string AlliancePlayerPrivate::ToString() const {
  std::string text = Utils::Format(
      "AlliancePrivateData:\n\tTotalMembers: {0}\n\tJoinTimestamp: {1}\n\tMaxRequests: {2}\n\tRequests:\n",
      TotalMembers, JoinTimestamp, MaxRequests);
  for (const std::string& id : Requests) text += "\t\t" + id + "\n";
  return text;
}

bool AlliancePlayerPrivate::HasRequest(const std::string& id) const {
  return std::find(Requests.begin(), Requests.end(), id) != Requests.end();
}

void AlliancePlayerPrivate::AddRequest(std::string id) {
  // At most one id is dropped, and before the new one goes in. With MaxRequests 20, the 21st id
  // still fits; the 22nd pushes out the oldest and leaves 21.
  if (static_cast<int>(Requests.size()) > MaxRequests) Requests.pop_front();
  Requests.push_back(std::move(id));
}

std::shared_ptr<SocialPlayer::IComponent> AlliancePlayerBasicFactory::CreateElement(
    const AttrDic& dic) const {
  auto player = std::make_shared<AlliancePlayerBasic>();
  const auto alliance = dic.Get("alliance")->AsDic();
  // An empty or missing "alliance" means the flat form, in which the same four values stand under
  // other keys at the top level.
  if (alliance->GetCount() > 0) {
    player->Id = alliance->Get<std::string>("id");
    player->Name = alliance->Get<std::string>("name");
    player->Avatar = alliance->Get<int>("avatar");
    player->Rank = alliance->Get<int>("role");
  } else {
    player->Id = dic.Get<std::string>("allianceId");
    player->Name = dic.Get<std::string>("allianceName");
    player->Avatar = dic.Get<int>("allianceAvatarId");
    player->Rank = dic.Get<int>("memberType");
  }
  return player;
}

std::shared_ptr<SocialPlayer::IComponent> AlliancePlayerPrivateFactory::CreateElement(
    const AttrDic& dic) const {
  auto player = std::make_shared<AlliancePlayerPrivate>();
  const auto alliance = dic.Get("alliance")->AsDic();
  player->TotalMembers = alliance->Get<int>("total_members");
  player->JoinTimestamp = alliance->Get<std::int64_t>("join_ts");
  // MaxRequests is still its default of 20 here, so of 25 stored ids the last 21 remain.
  for (std::string& id : alliance->Get("requests")->AsList()->ToList<std::string>())
    player->AddRequest(std::move(id));
  return player;
}

}  // namespace Quarrow::Social
