/*
 * Changes what the tabs of the alliance screen share: the titles above the list, the panel on the
 * left with its background, and the height of the frame. A change of tab takes two calls, first
 * HideDynamicPanels and then ShowDynamicPanels. That order matters, because hiding switches off
 * the titles and the background that showing switches on again. The panels are brought in by
 * ShowPanel and sent away by HidePanel, so both steps treat them alike.
 */
#include "game/social/screen/AllianceViewPresenter.h"

#include "engine/core/Errors.h"
#include "engine/render/Screen.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/text/Label.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/screen/AllianceViewContentPresenter.h"
#include "game/social/screen/AllianceViewInfoPresenter.h"
#include "game/social/screen/SwitchControllerAlliance.h"
#include "game/social/service/SocialService.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<AllianceViewPresenter>("KT.BuildMap.UI.Alliance.Presenters.AllianceViewPresenter");
});

constexpr char kTrophies[] = "HUD_ALLIANCE_TROPHIES_TITLE_KEY";

/// Without a key there is no title.
void SetTitle(Label& title, const char* key) {
  // The object itself is switched off, so a text left from another tab stays in the label but
  // isn't seen.
  title.GetObject()->SetIsActive(key != nullptr);
  if (key) title.SetText(Localize(key));
}

}  // namespace

AllianceViewInfoPresenter& AllianceViewPresenter::GetAllianceViewInfoPresenter() const {
  return *_allianceViewInfoPresenter;
}

AllianceViewContentPresenter& AllianceViewPresenter::GetContent(ScreenAlliance tab) const {
  // The tab's number is the index, so the list must follow the order of ScreenAlliance: GIFTS
  // reads entry 4.
  return *Engine::At(_contents, static_cast<int>(tab));
}

void AllianceViewPresenter::AwakeEngineMsg() {
  // A resize repeats the calculation with the last height asked for, which is 0 until somebody
  // sets one.
  Engine::Screen::Resized().Add({this, [this] { ChangeHeightTo(_height); }});
}

/// What a screen has beyond 720 goes to the frame.
void AllianceViewPresenter::ChangeHeightTo(int height) {
  _height = height;
  // A height of 500 becomes 580 on a screen 800 high and stays 500 on one of 720. A lower screen
  // takes the difference away.
  _backgroundView->SetHeight(height + static_cast<int>(Engine::UIRoot::GetScreenSize().Y) - 720);
}

void AllianceViewPresenter::DisableLoadingBackground() {
  EnableLoadingBackgroundTop(false);
  EnableLoadingBackgroundCenter(false);
  EnableLoadingBackgroundDown(false);
}

// ---- titles of the columns ----

void AllianceViewPresenter::HideColumns() {
  _backgroundColumns->SetIsActive(false);
}

void AllianceViewPresenter::ShowColumns(const char* first, const char* second, const char* third,
                                        const char* rewards) {
  // All four titles are set each time, so none remains from the tab before. Whoever leaves out the
  // rewards hides that title.
  SetTitle(*_firstColumnTitle, first);
  SetTitle(*_secondColumnTitle, second);
  SetTitle(*_thirdColumnTitle, third);
  SetTitle(*_rewardsAlliances, rewards);
  _backgroundColumns->SetIsActive(true);
}

void AllianceViewPresenter::ShowColumnsToAllianceMembers() {
  ShowColumns("HUD_ALLIANCE_CONTRIBUTION_TITLE_KEY", "HUD_ALLIANCE_DONATED_TITLE_KEY", kTrophies);
}

void AllianceViewPresenter::ShowColumnsToSearchAlliances() {
  ShowColumns(nullptr, "HUD_ALLIANCE_MEMBERS_TITLE_KEY", kTrophies);
}

void AllianceViewPresenter::ShowColumnsToSearchMembersInAlliance() {
  ShowColumns(nullptr, nullptr, kTrophies);
}

void AllianceViewPresenter::ShowColumnsToTournamentAlliances() {
  ShowColumns(nullptr, nullptr, kTrophies, "HUD_TOURNAMENT_REWARD_TITLE_KEY");
}

// False hides the label for everybody. True has an effect only for a player without an alliance;
// for others the call changes nothing.
void AllianceViewPresenter::ShowSuggestionLabel(bool enabled) {
  if (!enabled || !ServiceLocator::GetSocialService()->HaveAlliance())
    _suggestionAlliances->GetObject()->SetIsActive(enabled);
}

// ---- the panel on the left ----

void AllianceViewPresenter::ShowPanel(BaseViewPresenter& panel) {
  // The callback in HidePanel switches this object off, so it has to be on again before the panel
  // is shown.
  panel.GetObject()->SetIsActive(true);
  // The buttons of a panel that was there before would stay dark until it has come.
  if (panel.IsHidden()) panel.ActivateButtons();
  panel.Show();
  _background->SetIsActive(true);
}

void AllianceViewPresenter::HidePanels(const BaseViewPresenter* kept) {
  // The cast gives the braced list a single element type, as the other two are base pointers
  // already. Without a kept panel all three are hidden.
  for (BaseViewPresenter* panel : {static_cast<BaseViewPresenter*>(_allianceViewInfoPresenter.Get()),
                                   _allianceSearchPresenter.Get(), _allianceGiftsPresenter.Get()}) {
    if (panel != kept) HidePanel(*panel);
  }
  // The background goes even if a panel is kept; the ShowPanel that follows brings it back.
  _background->SetIsActive(false);
}

/// An unseen panel mustn't take the touches for the one in its place.
void AllianceViewPresenter::HidePanel(BaseViewPresenter& panel) {
  // The object is switched off in the callback and not here, which leaves the moment to Hide.
  panel.Hide({&panel, [&panel] { panel.GetObject()->SetIsActive(false); }});
}

void AllianceViewPresenter::ShowInfoAlliance(const AlliancePtr& alliance, bool showReduced) {
  // Tested before ShowPanel, so that an empty pointer leaves the panel and its background as they
  // were. ShowDynamicPanels relies on this, since it passes on the player's alliance unchecked.
  if (!alliance) return;
  ShowPanel(*_allianceViewInfoPresenter);
  _allianceViewInfoPresenter->ShowInfoAlliance(*alliance, AllianceUtils::GetUserId(), showReduced);
}

void AllianceViewPresenter::ShowSearchAlliance() {
  ShowColumnsToSearchAlliances();
  ShowPanel(*_allianceSearchPresenter);
}

void AllianceViewPresenter::RefreshSearchPanelAfterBackButton() {
  // Only the description has to go; the titles and the background are set by the search itself.
  HidePanel(*_allianceViewInfoPresenter);
  ShowSearchAlliance();
}

void AllianceViewPresenter::HideDynamicPanels(ScreenAlliance previous, ScreenAlliance next,
                                              bool forceReload) {
  // A second press on the same tab changes nothing. Search is the exception, because the
  // description of a found alliance may have taken the place of its panel.
  if (previous == next && next != ScreenAlliance::SEARCH_ALLIANCE && !forceReload) return;
  // Titles go even between the two tabs of the own alliance: from MEMBERS to ALLIANCE_INFO nothing
  // would hide them later.
  HideColumns();
  // Both of these describe the player's own alliance.
  const auto isOwn = [](ScreenAlliance tab) {
    return tab == ScreenAlliance::ALLIANCE_INFO || tab == ScreenAlliance::MEMBERS;
  };
  // Leaving before HidePanels keeps both the description and its background in place.
  if (!forceReload && isOwn(previous) && isOwn(next)) return;
  const BaseViewPresenter* kept = nullptr;
  // From SEARCH_ALLIANCE to itself this keeps the search panel, while the description of a found
  // alliance is hidden.
  if (!forceReload && next == ScreenAlliance::SEARCH_ALLIANCE) kept = _allianceSearchPresenter.Get();
  // Who joins an alliance has its description before them already.
  if (!forceReload && isOwn(next) && ServiceLocator::GetSocialService()->HaveAllianceLoaded())
    kept = _allianceViewInfoPresenter.Get();
  // GIFTS, TOURNAMENT and CREATE_ALLIANCE keep nothing, so all three panels are hidden before
  // them, as they are on a forced reload.
  HidePanels(kept);
}

void AllianceViewPresenter::ShowDynamicPanels(ScreenAlliance next) {
  if (next == ScreenAlliance::TOURNAMENT) return ShowColumnsToTournamentAlliances();
  if (next == ScreenAlliance::SEARCH_ALLIANCE) return ShowSearchAlliance();
  if (next == ScreenAlliance::GIFTS) return ShowPanel(*_allianceGiftsPresenter);
  // The form of an alliance needs all the room.
  if (next == ScreenAlliance::CREATE_ALLIANCE) return;
  // MEMBERS goes on to the description below, which it shares with ALLIANCE_INFO: the full form
  // for MEMBERS, the reduced one for ALLIANCE_INFO.
  if (next == ScreenAlliance::MEMBERS) ShowColumnsToAllianceMembers();
  ShowInfoAlliance(ServiceLocator::GetSocialService()->GetAllianceData(),
                   next == ScreenAlliance::ALLIANCE_INFO);
}

}  // namespace KT::BuildMap::UI::Alliance::Presenters
