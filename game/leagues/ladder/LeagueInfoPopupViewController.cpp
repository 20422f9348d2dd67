#include "game/leagues/ladder/LeagueInfoPopupViewController.h"

#include "engine/ui/UIRoot.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "game/assets/AssetManager.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/ui/popups/PopupViewPresenter.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Leagues {
namespace {

using Model::Chests::ChestModel;
using Model::Game::Leagues::LeagueModel;

std::string Times(int amount) {
  return "x" + std::to_string(amount);
}

class LeagueInfoPopupViewPresenter final : public PopupViewPresenter {
 public:
  void Initialize(const Model::Game::GameData& gameData, const LeagueModel& league) {
    SetTitleText(Localize(league.ThemeNameLeagueKey));
    _popupSubTitleLabel->SetText(Localize(league.NameLeagueKey));
    _trophiesLabel->SetText(std::to_string(league.PromotionTrophies) + "+");
    AssetManager::GetInstance().DownloadThumbnail(_emblem.Get(), league.LeagueLogoBundle, {}, true);
    ShowChests(gameData.GetChests(), league);
    _scrollObtainedLabel->SetText(std::to_string(league.HammersPerWin));
    _scrollMaxObtainLabel->SetText(
        Localize("LEAGUE_POPUP_INFO_SCROLL_PER_DAY_KEY", league.MaxWinsHammersPerDay));
    if (const auto* donations = gameData.GetAllianceGameData().FindByLeagueId(league.LeagueID))
      UpdateDonations(*donations);
  }

 private:
  /// The first chest of each kind, in the order of the configuration.
  void ShowChests(const Model::Chests::ChestModelList& chests, const LeagueModel& league) {
    std::vector<std::string_view> kinds{"bronze", "wooden", "silver", "gold", "diamond", "giant", "dragon"};
    for (const ChestModel& chest : chests) {
      const int amount = chest.CommonCardsAmount(league.LeagueID);
      if (chest.ChestType == ChestModel::ChestModelType::Alliance || amount < 1) continue;
      const auto kind = std::ranges::find_if(
          kinds, [&](auto word) { return chest.NameId.find(word) != std::string::npos; });
      if (kind == kinds.end()) continue;
      kinds.erase(kind);
      const SceneObject& group = *Engine::AddChild(*_chests, *_chestTemplate);
      group.FindBelow<Label>(Engine::Search::Everything)->SetText(Times(amount));
      AssetManager::GetInstance().DownloadThumbnail(group.FindBelow<Picture>(), chest.ThumbName, {}, true);
    }
    Engine::LayOut(*_chests);
  }

  void UpdateDonations(const Model::Game::AllianceData::AllianceDonationData& donations) {
    const std::string cooldown = Utils::GameTimeUtils::FormatTimeTwoUnits(donations.CardRequestCooldown);
    _requestCardLabel->SetText(Localize("LEAGUE_POP_REQUEST_CARD_KEY", cooldown));
    _amountCommonCardsRequestLabel->SetText(Times(donations.CommonCardRequest));
    _amountRareCardsRequestLabel->SetText(Times(donations.RareCardRequest));
    _amountCommonCardsDonateLabel->SetText(Times(donations.CommonCardDonation));
    _amountRareCardsDonateLabel->SetText(Times(donations.RareDonation));
  }

  Ref<Picture> _emblem;
  Ref<Label> _popupSubTitleLabel, _trophiesLabel;
  Ref<SceneObject> _chests, _chestTemplate;
  Ref<Label> _scrollObtainedLabel, _scrollMaxObtainLabel, _requestCardLabel;
  Ref<Label> _amountCommonCardsRequestLabel, _amountRareCardsRequestLabel;
  Ref<Label> _amountCommonCardsDonateLabel, _amountRareCardsDonateLabel;

  BOOST_DESCRIBE_CLASS(LeagueInfoPopupViewPresenter, (PopupViewPresenter), (), (),
                       (_emblem, _popupSubTitleLabel, _trophiesLabel, _chests, _chestTemplate,
                        _scrollObtainedLabel, _scrollMaxObtainLabel, _requestCardLabel,
                        _amountCommonCardsRequestLabel, _amountRareCardsRequestLabel,
                        _amountCommonCardsDonateLabel, _amountRareCardsDonateLabel))
};

ENGINE_REGISTER([] {
  Engine::Register<LeagueInfoPopupViewPresenter>("KT.Common.UI.Leagues.LeagueInfoPopupViewPresenter");
});

}  // namespace

void LeagueInfoPopupViewController::ShowWithLeague(const LeagueModel& league) {
  ShowView();
  GetPresenter<LeagueInfoPopupViewPresenter>().Initialize(*_gameData, league);
  _backAction.Take({this, &LeagueInfoPopupViewController::HideView});
}

void LeagueInfoPopupViewController::HideView() {
  _backAction.Release();
  PopupViewController::HideView();
  OnClose();
}

}  // namespace KT::BuildMap::UI::Leagues
