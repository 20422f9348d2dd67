#include "game/player/saved/UserDataParser.h"

#include "framework/attributes/StreamReaderExtensions.h"
#include "framework/core/Log.h"
#include "game/model/GameData.h"
#include "game/model/levels/XPModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/player/saved/PlayerFormat.h"

namespace KT::Model::Persistence::Parsers::UserDataParsers {

using Quarrow::Utils::Format;
using User::UserData;

namespace {

/// The total experience decides the level, so that a new table of levels takes nothing from anyone.
void ReadExperience(UserData& player, const SavedRecord& saved) {
  const Game::XPCollection& levels = player.GetGameDataRef().GetXPModel().XPLevels;
  int total = saved.Get<int>("TotalExperience");
  int withinLevel = saved.Get<int>("Experience");
  const Game::XPData* level = levels.GetXPDataByLevel(saved.Get<int>("Level"));
  // The table would take a negative total for one beyond its last level.
  if (total <= 0) {
    if (!level) throw Engine::FormatError(Format("There is no player level {0}", saved.Get<int>("Level")));
    total = level->TotalXp;
    withinLevel = 0;
  }
  player.SetTotalExperience(total);
  player.SetLevel(levels.GetLevelByExperience(total));
  // Saved before a level-up that was due: what that level took mustn't count towards the next one too.
  if (level && std::int64_t{level->TotalXp} + withinLevel == total) {
    withinLevel = total - levels.GetExperienceByLevel(player.GetLevel());
  }
  player.SetExperience(
      std::max(std::min(withinLevel, levels.GetExperienceToNextLevel(player.GetLevel())), 0));
}

}  // namespace

std::shared_ptr<User::AttrDic> UserDataParser::ReadDictionary(Quarrow::Attributes::IStreamReader& reader) {
  const auto element = ParseElement(reader);
  if (reader.GetToken() == Quarrow::Attributes::StreamToken::None) {
    throw Engine::FormatError("The player's dictionary is cut off");
  }
  return element->AsDic();
}

void UserDataParser::Parse(UserData& userData, const Quarrow::Attributes::Attr& dic) {
  const SavedRecord saved(dic.AsDic());
  if (saved.GetDic()->GetCount() == 0) throw Engine::ArgumentError("UserData AttrDic is empty");

  userData.SetIsMusicActive(true);
  userData.SetIsSoundEffectsActive(true);
  // The buildings ask for the player's level.
  ReadExperience(userData, saved);
  GetPlayerFormat().Read(userData, saved);
}

}  // namespace KT::Model::Persistence::Parsers::UserDataParsers

namespace KT::Model::User {

UserData& UserData::Load(const Attr& userDataAttr) {
  _isHalfRead = true;
  _nextCardIdBeforeLoad = UnitBaseInstance::GetIdSequentialValue();
  try {
    Persistence::Parsers::UserDataParsers::UserDataParser::Parse(*this, userDataAttr);
    CompleteLoad();
  } catch (const std::exception& failure) {
    LOG_X(failure);
    RestoreNextCardId();
    throw;
  }
  _isHalfRead = false;
  return *this;
}

}  // namespace KT::Model::User
