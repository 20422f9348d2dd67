#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/persistence/gamedata/GlobalsParser.h"
#include "game/persistence/gamedata/RowFormat.h"
#include "game/persistence/gamedata/SheetParsers.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::ChatGameParser {

using namespace Game::AllianceData;
using DragonTypes::Rarity;

namespace {

const RowFormat<AllianceDonationData> kDonationFormat = {
    {"League", Columns::Text<&AllianceDonationData::LeagueId>},
    {"Common_Donation", Columns::Int<&AllianceDonationData::CommonCardDonation>},
    {"Rare_Donation", Columns::Int<&AllianceDonationData::RareDonation>},
    {"Common_Request", Columns::Int<&AllianceDonationData::CommonCardRequest>},
    {"Rare_Request", Columns::Int<&AllianceDonationData::RareCardRequest>},
    {"Common_Reward", Columns::Int<&AllianceDonationData::CommonReward>},
    {"Rare_Reward", Columns::Int<&AllianceDonationData::RareReward>},
    {"Max_cards_donation", Columns::Int<&AllianceDonationData::MaxCardsDonation>},
    {"card_request_cooldown", Columns::Long<&AllianceDonationData::CardRequestCooldown>},
    {"mana_request_cooldown", Columns::Long<&AllianceDonationData::ManaRequestCooldown>},
    {"mana_request", Columns::Int<&AllianceDonationData::ManaRequest>},
    {"mana_donate", Columns::Int<&AllianceDonationData::ManaDonation>},
    {"mana_reward", Columns::Int<&AllianceDonationData::ManaReward>},
    {"mana_gold_spend", Columns::Int<&AllianceDonationData::ManaGoldSpend>},
    {"Common_XP", Columns::Int<&AllianceDonationData::CommonXP>},
    {"Rare_XP", Columns::Int<&AllianceDonationData::RareXP>},
    {"mana_xp", Columns::Int<&AllianceDonationData::ManaXP>},
};

struct WeightRow {
  std::string Rarity;
  int Weight = 0;
};

const RowFormat<WeightRow> kWeightFormat = {
    {"Rarity", Columns::Text<&WeightRow::Rarity>},
    {"Weight", Columns::Int<&WeightRow::Weight>},
};

}  // namespace

void Parse(GameData& gameData, IStreamReader& reader, std::string_view version) {
  RequireObject(reader, "[ChatParser] couldn't be parsed");
  AllianceGameData& alliances = gameData.GetAllianceGameData();
  ReadMembers(reader, [&](std::string_view table) {
    if (table == "donations") {
      alliances.AllianceDonationData.Clear();
      ReadRows(reader, kDonationFormat, version, [&](AllianceDonationData donations) {
        if (!donations.LeagueId.empty()) alliances.AllianceDonationData[donations.LeagueId] = donations;
      });
    } else if (table == "globals") {
      GlobalsParser::ParseSingleSheet(alliances.GlobalsChat, reader, version);
    } else if (table == "donation_weight") {
      alliances.DonationWeights.Clear();
      ReadRows(reader, kWeightFormat, version, [&](const WeightRow& row) {
        if (row.Rarity.empty()) return;
        const Rarity rarity = Engine::FindEnum<Rarity>(row.Rarity, true).value_or(Rarity::Common);
        alliances.DonationWeights[rarity] = {rarity, row.Weight};
      });
    } else {
      return false;
    }
    return true;
  });
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::ChatGameParser
