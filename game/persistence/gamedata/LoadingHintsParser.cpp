#include "game/model/GameData.h"
#include "game/model/hints/LoadingHintModel.h"
#include "game/persistence/gamedata/RowFormat.h"
#include "game/persistence/gamedata/SheetParsers.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::LoadingHintsParser {

using Game::Hints::LoadingHintModel;

namespace {

/// Ids of arenas, where "pvp" stands for the first one. Nulls are left out.
template <auto Member>
constexpr auto Arenas = [](LoadingHintModel& hint, IStreamReader& reader) {
  if (reader.GetToken() == StreamToken::Null) return;
  (hint.*Member).clear();
  for (const auto& element : ParseElement(reader)->AsList()->GetElements()) {
    if (Quarrow::Attributes::Attr::IsNullOrEmpty(element)) continue;
    const auto arena = element->AsValue();
    (hint.*Member).push_back(arena->ToString() == "pvp" ? 1 : arena->ToInt());
  }
};

const RowFormat<LoadingHintModel> kHintFormat = {
    {"Id", Columns::Id<&LoadingHintModel::Id>},
    {"Name", Columns::Text<&LoadingHintModel::Name>},
    {"TitleTextKey", Columns::Text<&LoadingHintModel::TitleTextKey>},
    {"IntroTextKey", Columns::Text<&LoadingHintModel::IntroTextKey>},
    {"Type", Columns::Enum<&LoadingHintModel::Type>},
    {"BodyTextKey", Columns::Text<&LoadingHintModel::BodyTextKey>},
    {"Image", Columns::Text<&LoadingHintModel::ImageName>},
    {"Weight", Columns::Int<&LoadingHintModel::Weight>},
    {"MinLvl", Columns::Int<&LoadingHintModel::MinLevel>},
    {"MaxLvl", Columns::Int<&LoadingHintModel::MaxLevel>},
    {"CombatIntro", Columns::Bool<&LoadingHintModel::CombatIntro>},
    {"CombatOutro", Columns::Bool<&LoadingHintModel::CombatOutro>},
    {"CombatIntroIDs", Arenas<&LoadingHintModel::CombatIntroIDs>},
    {"CombatOutroIDs", Arenas<&LoadingHintModel::CombatOutroIDs>},
};

}  // namespace

void Parse(GameData& gameData, IStreamReader& reader, std::string_view version) {
  RequireObject(reader, "[HintsParser] couldn't be parsed");
  std::vector<std::shared_ptr<LoadingHintModel>> hints;
  ReadMembers(reader, [&](std::string_view table) {
    if (table != "hint_list") return false;
    ReadRows(reader, kHintFormat, version, [&](LoadingHintModel hint) {
      hints.push_back(std::make_shared<LoadingHintModel>(std::move(hint)));
    });
    return true;
  });
  gameData.GetLoadingHints().SetInternalData(std::move(hints));
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::LoadingHintsParser
