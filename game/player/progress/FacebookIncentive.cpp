#include "game/player/progress/FacebookIncentive.h"

#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/persistence/common/CommonParsers.h"
#include "game/player/UserData.h"
#include "game/utils/Service.h"

namespace KT::FacebookIncentive {
namespace {

namespace ResourceListParser = Model::Persistence::Parsers::CommonParsers::ResourceListParser;

constexpr char kRewards[] = "FBIncentiveRewards";

}  // namespace

Model::Game::ResourceList GetRewards() {
  return ResourceListParser::Parse(
      *Service<Model::Game::GameData>()->GetGlobals().GetAttr(kRewards)->AsDic());
}

void Claim() {
  Model::User::UserData& player = *Service<Model::User::UserData>();
  if (player.IsFBIncentiveApplied()) return;
  player.SetFBIncentiveApplied(true);
  player.ClaimRewards(kRewards, "Fb_link", false);
}

}  // namespace KT::FacebookIncentive
