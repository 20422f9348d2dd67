#include "game/social/tabs/profile/PopupMemberStatsPresenter.h"

#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/cards/UnitUtils.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/levels/XPModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/UnitCardData.h"
#include "game/player/cards/Vuzazozuzar.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/model/MemberProfile.h"
#include "game/social/service/SocialService.h"
#include "game/ui/cards/AlliancePictures.h"
#include "game/ui/cards/UnitCardViewPresenter.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

using Model::User::UnitBaseModel;

ENGINE_REGISTER([] {
  Engine::Register<PopupMemberStatsPresenter>("KT.Common.UI.Popups.Presenters.PopupMemberStatsPresenter");
});

void ShowNumber(const Ref<Label>& label, int number) {
  label->SetText(std::to_string(number));
}

std::string ShareOf(int count, int total) {
  return std::to_string(count) + " / " + std::to_string(total);
}

void CreateCard(const UnitBaseModel& model, int level, const Ref<SceneObject>& place) {
  using namespace BuildMap::UI::Vuzazozuzar::Controllers;
  UnitCardViewPresenter::Create(*place, UnitCardUtils::MakeCardOfAnother(model, level), ShowType::Profile)
      .SetIgnoreInput(true);
}

}  // namespace

void PopupMemberStatsPresenter::InitMemberStats(const MemberProfile& memberProfile) {
  _playerName->SetText(memberProfile.Name);
  ShowNumber(_playerLevel, memberProfile.LevelPlayer);
  AlliancePictures::ShowFlag(*_userCountryFlag, memberProfile.UserCountry);
  ShowAlliance(memberProfile);
  ShowNumbers(memberProfile);
  ShowLeague(memberProfile.LeagueStats.League, memberProfile.LeagueStats.Trophies);
  ShowDefenses(memberProfile);
  ShowDeck(memberProfile);
}

void PopupMemberStatsPresenter::ShowAlliance(const MemberProfile& profile) {
  const bool hasAlliance = !profile.AllianceName.empty();
  _allianceNameNoAlliance->GetObject()->SetIsActive(!hasAlliance);
  _allianceName->GetObject()->SetIsActive(hasAlliance);
  _allianceMemberType->GetObject()->SetIsActive(hasAlliance);
  _allianceCountryFlag->GetObject()->SetIsActive(hasAlliance);
  _allianceButton->SetIsActive(hasAlliance);
  _allianceInvite->SetIsActive(
      ServiceLocator::GetSocialService()->CanBeInvited(profile.UserId, profile.AllianceId));
  AlliancePictures::ShowBadge(*_allianceIcon, profile.AllianceIcon);
  if (!hasAlliance) return;
  _allianceName->SetText(profile.AllianceName);
  _allianceMemberType->SetText(AllianceUtils::GetLocalizedMemberRank(profile.Rank));
  AlliancePictures::ShowFlag(*_allianceCountryFlag, profile.AllianceCountry);
}

void PopupMemberStatsPresenter::ShowNumbers(const MemberProfile& profile) {
  const auto& contributions = profile.ContributionMemberStats;
  ShowNumber(_cardsDonated, contributions.DonatedCards);
  ShowNumber(_manaDonated, contributions.DonatedMana);
  ShowNumber(_allianceFlags, contributions.AllianceFlags);
  ShowNumber(_allianceChest, contributions.AllianceChest);

  const auto& game = *ServiceLocator::GetGameData();
  const auto& stats = profile.PlayerStats;
  ShowNumber(_wins, stats.Victories);
  ShowNumber(_threeFlagsWin, stats.ThreeFlagsWins);
  ShowNumber(_highestTrophies, stats.HighestTrophies);
  const UnitBaseModel* favorite = game.FindUnitById(stats.FavoriteDragon);
  _favoriteDragon->SetText(favorite ? Model::Game::User::UnitUtils::LocalizedFriendlyName(*favorite) : "-");
  // Of new cards, the backend hears only now and then.
  const Model::User::UserData& player = *ServiceLocator::GetUserData();
  const bool isOwn = profile.UserId == AllianceUtils::GetUserId();
  const int cards = isOwn ? player.GetTotalNumerOfUnitsDiscovered() : stats.CardsFound;
  const int defenses =
      isOwn ? static_cast<int>(player.GetVuzazozuzar().OwnedTowers.size()) : stats.DefensesUnlocked;
  // The cards that a player has found include the towers.
  _cardsFound->SetText(ShareOf(cards, player.GetTotalNumerOfUnits()));
  _defensesUnlocked->SetText(ShareOf(defenses, game.GetBattleTowers().GetTotalNumber()));
}

void PopupMemberStatsPresenter::ShowLeague(const std::string& name, int trophies) {
  const auto& ladder = ServiceLocator::GetGameData()->GetLeagues();
  const auto* league =
      name.empty() ? ladder.GetLeagueForTrophies(trophies, false) : ladder.GetLeagueForName(name, trophies);
  _leagueName->SetText(Localize(league ? league->ThemeNameLeagueKey : "HUD_TRAINING_LEAGUE"));
  _leagueIDName->SetText(league ? Localize(league->NameLeagueKey) : "");
  ShowNumber(_trophies, trophies);
}

void PopupMemberStatsPresenter::ShowDefenses(const MemberProfile& profile) {
  const auto& game = *ServiceLocator::GetGameData();
  const auto& [level, defenses] = profile.DefensesMemberStats;
  const auto& levels = game.GetXPModel().XPLevels;
  int health = levels.GetHealthByLevel(std::max(level, 1));
  if (health < 1) health = levels.GetHealthByLevel(1);
  _levelDefense->SetText(Localize(Keys::HUD_TOWERDEFENSE_LEVEL_KEY, level));
  _helth->SetText(Localize(Keys::HUD_STAT_HEALTH_KEY) + " " + std::to_string(health));

  for (auto place = _tableDefenses.begin(); const auto& defense : defenses) {
    const UnitBaseModel* model = game.FindUnitByNameId(defense.DefenseId);
    if (model && place != _tableDefenses.end()) CreateCard(*model, defense.DefenseLevel, *place++);
  }
}

void PopupMemberStatsPresenter::ShowDeck(const MemberProfile& profile) {
  int count = 0;
  int cost = 0;
  for (const auto& card : profile.TeamMemberStats.Team) {
    const UnitBaseModel* model = ServiceLocator::GetGameData()->FindUnitById(card.IdCard);
    if (!model || count == std::ssize(_table)) continue;
    CreateCard(*model, card.LevelCard, Engine::At(_table, count++));
    cost += model->ManaCost;
  }
  // Cut after one decimal, which a whole number does without.
  const int tenths = count == 0 ? 0 : cost * 10 / count;
  _averageCost->SetText(std::to_string(tenths / 10) +
                        (tenths % 10 == 0 ? "" : "." + std::to_string(tenths % 10)));
}

}  // namespace KT::Common::UI::Popups::Presenters
