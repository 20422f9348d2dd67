#include "game/player/progress/FacebookIncentive.h"

#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/persistence/common/CommonParsers.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"

namespace KT::FacebookIncentive {
namespace {

namespace ResourceListParser = Model::Persistence::Parsers::CommonParsers::ResourceListParser;

constexpr char kRewards[] = "FBIncentiveRewards";

}  // namespace

Model::Game::ResourceList GetRewards() {
  return ResourceListParser::Parse(*ServiceLocator::GetGameData()->GetGlobals().GetAttr(kRewards)->AsDic());
}

void Claim() {
  Model::User::UserData& player = *ServiceLocator::GetUserData();
  if (player.IsFBIncentiveApplied()) return;
  player.SetFBIncentiveApplied(true);
  player.ClaimRewards(kRewards, "Fb_link", false);
}

}  // namespace KT::FacebookIncentive
