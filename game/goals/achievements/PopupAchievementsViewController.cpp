/*
 * Fills a scroll list with the player's visible achievements and handles their claims. Opening the
 * popup creates the rows in sorted order and remembers them by name. A claim goes out as an event
 * that is handled before the call returns, after which the same row is refilled from the changed
 * state and shown again. Showing and hiding also take and release the back action and put the map
 * cover to rest and wake it, so the two must stay paired.
 */
#include "game/goals/achievements/PopupAchievementsViewController.h"

#include "game/events/AchievementEvents.h"
#include "game/hud/MapCover.h"
#include "game/hud/MapHud.h"
#include "game/hud/particles/ResourceParticles.h"
#include "game/player/UserData.h"
#include "game/popups/lists/PopupScrollListViewPresenter.h"
#include "game/services/Breadcrumbs.h"
#include "game/services/ServiceLocator.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Controllers {

PopupAchievementsViewController::PopupAchievementsViewController()
    : PopupViewController("Common/Popups/PopupScrollListView", Localize("HUD_ACHIEVEMENTS_TITLE_KEY")) {}

void PopupAchievementsViewController::ShowView() {
  PopupViewController::ShowView();
  _backAction.Take({this, &PopupAchievementsViewController::HideView});
  LeaveBreadcrumb("Achievements " + std::to_string(_userData->GetLevel()));
  MapCover::Rest();
}

void PopupAchievementsViewController::HideView() {
  PopupViewController::HideView();
  // Gives back what ShowView took; otherwise the back action would still lead to this closed
  // popup.
  _backAction.Release();
  MapCover::Wake();
  ServiceLocator::GetMapHud()->ShowXP(TypeTransition::CHANGE_LAYER_PANEL);
}

void PopupAchievementsViewController::InitViewData() {
  PopupViewController::InitViewData();
  CreateRows();
}

void PopupAchievementsViewController::CreateRows() {
  auto& list = GetPresenter<PopupScrollListViewPresenter>();
  auto& achievements = _userData->GetAchievementStates();
  // Sorts the player's own list in place. Claims don't sort again, so rows keep their positions
  // while the popup is open.
  achievements.Sort();
  _rows.clear();
  for (const auto& achievement : achievements) {
    // No row means no entry in _rows either.
    if (!achievement->GetTierCurrent().IsVisible) continue;
    Row& row = Views::GetPresenter<Row>(Views::Create("Common/Popups/PopupAchievementsRow"));
    SetRow(row, *achievement);
    // The first view is set at once and without a transition; DelayedShow is for rows that are
    // coming back after a claim.
    row.SetView();
    row.ShowWithoutTransition();
    row.OnHandleButtonClaimClicked.Add({this, &PopupAchievementsViewController::HandleButtonClaimClicked});
    list.AddRow(row);
    _rows[achievement->GetName()] = &row;
  }
  // Once, after the last row, as the layout depends on all of them.
  list.RepositionItems();
}

// Only stores the values. The caller chooses when they appear: immediately in CreateRows, after
// the delay following a claim.
void PopupAchievementsViewController::SetRow(Row& row, const AchievementStateModel& achievement) {
  row.SetData({.AchievementName = achievement.GetName(),
               .Stars = achievement.GetStars(),
               .Title = achievement.GetTitle(),
               .Description = achievement.GetDescription(),
               .Value = achievement.GetPendentClaimsValue(),
               .ValueMax = achievement.GetValueMaxTierCurrent(),
               .Claim = achievement.GetClaimState(),
               .Gems = achievement.GetClaimGems()});
}

void PopupAchievementsViewController::HandleButtonClaimClicked(
    ButtonViewPresenter& button, const Presenters::ButtonClaimEventArgs& claim) {
  Events::AchievementClaimEvent claimed;
  claimed.AchievementId = claim.AchievementId;
  claimed.AchievementName = claim.AchievementName;
  claimed.AchievementTier = claim.AchievementTier;
  // The state has its next tier when this returns.
  Raise(claimed);

  // Looked up after the event, so that the row gets the state as the claim left it. Reading it
  // earlier into Data would show the old tier again.
  const auto& achievement = _userData->GetAchievementStates().GetByName(claim.AchievementName);
  // The handler is attached only to rows that CreateRows also enters in the map, and the name
  // comes from the row's own data, so at() finds it.
  Row& row = *_rows.at(claim.AchievementName);
  SetRow(row, achievement);
  ResourceParticles::CollectParticlesFromUI(Model::Game::Resource::Type::GEMS,
                                            button.GetTransform().GetPosition(), achievement.GetGems(),
                                            button.GetObject()->GetLayer());
  // Comes after SetRow, and waits while the hide that the tap started runs.
  row.DelayedShow();
}

}  // namespace KT::Common::UI::Popups::Controllers
