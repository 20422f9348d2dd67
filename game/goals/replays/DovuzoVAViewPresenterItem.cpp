#include "game/goals/replays/DovuzoVAViewPresenterItem.h"

#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/ScrollView.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "framework/attributes/AttrDic.h"
#include "framework/core/TimeUtils.h"
#include "game/battle/driver/BattleCards.h"
#include "game/battle/net/NetworkUtils.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/social/tabs/members/TooltipMemberController.h"
#include "game/ui/cards/BattleLooks.h"
#include "game/ui/cards/CardNames.h"
#include "game/ui/cards/UnitCardViewPresenter.h"
#include "game/ui/popups/PopupViewPresenter.h"
#include "game/ui/views/Views.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::DovuzoVA {
namespace {

using Quarrow::Attributes::AttrDic;

constexpr char kGlobalMinRankToShow[] = "RankToShowINDovuzoVA";
constexpr int kDefaultMinRankToShow = 200;

ENGINE_REGISTER([] {
  Engine::Register<ReplayPlayerPresenter>("KT.BuildMap.UI.DovuzoVA.ReplayPlayerPresenter");
  Engine::Register<DovuzoVAViewPresenterItem>("KT.BuildMap.UI.DovuzoVA.DovuzoVAViewPresenterItem");
});

const KT::Common::Services::GlobalsModel& GetGlobals() {
  return ServiceLocator::GetGameData()->GetGlobals();
}

/// The grid keeps the widgets that it has no cards for.
void ShowCards(SceneObject& grid, const SharedCards& cards) {
  while (grid.GetChildCount() < std::ssize(cards)) UnitCardViewPresenter::Create(grid);
  auto card = cards.begin();
  for (SceneObject* slot : grid.GetChildren()) {
    slot->SetIsActive(card != cards.end());
    if (card == cards.end()) continue;
    auto& widget = Views::GetPresenter<UnitCardViewPresenter>(*slot);
    widget.Setup(*card++, ShowType::DovuzoVA, false);
    widget.SetIgnoreInput(true);
    widget.ShowWithoutTransition();
  }
  Engine::LayOut(grid);
}

}  // namespace

// ---- a player ----

void ReplayPlayerPresenter::Show(const AttrDic& player) {
  const auto info = ::Game::Network::NetworkUtils::ParsePlayerInfo(player);
  _playerId = player.Get<std::string>("id");
  _allianceId = player.Get<std::string>("alliance_id");
  _banners = player.Get<int>("flags_won");

  BattleLooks::ShowAllianceBadge(*_allianceIcon, info.AllianceIcon);
  _allianceName->SetText(BattleLooks::DescribeAlliance(info.AllianceName));
  _playerName->SetText(info.Name);
  _trophies->SetText(std::to_string(info.Trophies));
  _extraManaGrp->SetIsActive(info.ExtraMana > 0);
  _extraMana->SetText("+" + std::to_string(info.ExtraMana));
  const int rank = player.Get<int>("rank");
  _rank->GetObject()->SetIsActive(rank > 0 &&
                                  rank <= GetGlobals().GetInt(kGlobalMinRankToShow, kDefaultMinRankToShow));
  _rank->SetText(Localize("HUD_DOVUZOVA_RANK_KEY", rank));

  const auto& gameData = *ServiceLocator::GetGameData();
  SharedCards cards, defenses;
  for (const auto& card : info.Deck.Cards) {
    if (const auto* model = gameData.FindUnitById(card.ID))
      cards.push_back(UnitCardUtils::MakeCardOfAnother(*model, card.Level));
  }
  for (const auto& tower : info.Defenses) {
    if (const auto* model = BattleCards::FindTower(tower.ID))
      defenses.push_back(UnitCardUtils::MakeCardOfAnother(*model, tower.Level));
  }
  ShowCards(*_cards, cards);
  ShowCards(*_defenses, defenses);
}

void ReplayPlayerPresenter::OnPlayerClick() {
  RaiseButtonSound();
  const auto& popup = *Engine::Require(GetObject()->FindAbove<PopupViewPresenter>());
  const auto list =
      Engine::Require(GetObject()->FindAbove<Engine::ScrollView>())->GetPanel().GetWorldCorners();
  Make<TooltipMemberController>(TooltipMemberTarget{.MemberId = _playerId,
                                                    .NameMember = _playerName->GetText(),
                                                    .AllianceId = _allianceId,
                                                    .Position = _trophies->GetTransform().GetPosition(),
                                                    .MinPosition = list[0],
                                                    .MaxPosition = list[2],
                                                    .IsForViewProfile = true,
                                                    .Depth = popup.GetBaseViewDepth() + 100})
      ->ShowView();
}

// ---- the row ----

void DovuzoVAViewPresenterItem::Init(Match matchData) {
  _matchData = std::move(matchData);
  _matchID = _matchData->Get<std::string>("match_id");
  _time = _matchData->Get<std::int64_t>("time");
  _shownAge = 0;
  _player->Show(*_matchData->Get("left_player")->AsDic());
  _opponent->Show(*_matchData->Get("right_player")->AsDic());

  const bool isWatched =
      std::ranges::count(ServiceLocator::GetUserData()->DovuzoVABattlesViewed, _matchID) > 0;
  _versus->SetIsActive(!isWatched);
  _resultGrp->SetIsActive(isWatched);
  _labelResult->SetText(Quarrow::Utils::Format("{0} - {1}", _player->GetBanners(), _opponent->GetBanners()));
  _labelViews->GetObject()->SetIsActive(GetGlobals().GetBool(GetGlobals().kEnableDovuzoVAViews, false));
  _labelViews->SetText(Localize("HUD_DOVUZOVA_VIEWS_KEY", _matchData->Get<int>("views")));
  _labelTime->SetText("");
  ShowAge();
}

void DovuzoVAViewPresenterItem::ShowAge() {
  const std::int64_t age = Quarrow::Utils::TimeUtils::GetTimestamp() - _time;
  if (_time <= 0 || age <= 0 || std::exchange(_shownAge, age) == age) return;
  _labelTime->SetText(Utils::GameTimeUtils::FormatTime(static_cast<float>(age), false));
}

void DovuzoVAViewPresenterItem::SetIsLoading(bool isLoading) {
  _loading->SetIsActive(isLoading);
  _buttonWatch->SetIsActive(!isLoading);
}

void DovuzoVAViewPresenterItem::OnWatchBattleClick() {
  RaiseButtonSound();
  WatchButtonTouch(*this);
}

}  // namespace KT::BuildMap::UI::DovuzoVA
