/*
 * Keeps one copy of each wanted tooltip template under the host's object, switched off, and opens
 * them on request, one at a time. While the host is enabled, each kind of request has a handler
 * that picks the tooltip and passes it to Open, which closes the current one, then fills, places
 * and shows the new one. The open and close steps share _currentItemTooltip, which is given a
 * tooltip only once that is filled and placed. OnWake has to create the tooltips first, since a
 * request whose tooltip is missing closes the old one and opens nothing.
 */
#include "game/ui/tooltips/TooltipController.h"

#include "engine/resources/Assets.h"
#include "engine/ui/UIRoot.h"
#include "framework/core/scene/GameObjectExtension.h"
#include "game/events/Dispatch.h"
#include "game/ui/helpers/Newest.h"
#include "game/ui/tooltips/DataTooltips.h"
#include "game/utils/Paths.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<TooltipController>("KT.Common.UI.Popups.Presenters.TooltipController");
});

void Fill(TooltipViewPresenter& tooltip, const ShowTooltipBasic& request) {
  tooltip.SetText(request.Text);
  tooltip.MoveSpike(request.SpikeDisplacement);
}

// Serves the tooltips that fill themselves. For a ShowTooltipBasic with a plain
// TooltipViewPresenter both overloads match equally well, and the one that isn't a template wins,
// so Init isn't looked for there.
template <class Tooltip, class Request>
void Fill(Tooltip& tooltip, const Request& request) {
  tooltip.Init(request);
}

}  // namespace

TooltipController* TooltipController::GetInstance() {
  return Newest<TooltipController>::Get();
}

void TooltipController::OnWake() {
  Newest<TooltipController>::Add(this);
  Init();
}

void TooltipController::Init() {
  Create(_onlyText, "TooltipOnlyText", _useTextOnlyTooltip);
  Create(_onlyTextInverse, "TooltipOnlyTextInverted", _useTextOnlyTooltip);
  if (_onlyTextInverse) _onlyTextInverse->GetTransform().SetLocalEuler({0, 0, 180});
  Create(_unitStats, "TooltipUnitStats", _useUnitStatsTooltip);
  Create(_twoUnitStats, "TooltipTwoUnitStats", _useUnitStatsTooltip);
  Create(_allianceChest, "TooltipAllianceChest", _useAllianceChestTooltip);
  Create(_tournamentLevelCards, "TooltipTournamentLevelCards", _useTournamentLevelCardsTooltip);
}

template <class Tooltip>
void TooltipController::Create(Ref<Tooltip>& tooltip, const char* name, bool isWanted) {
  // A second Init replaces what the first made, so the earlier object goes before a new one is
  // added.
  if (tooltip) Engine::Destroy(tooltip->GetObject());
  if (!isWanted) return;
  const std::string path = Paths::Combine(Paths::BuildMap::Gui::Tooltips, name);
  const SceneObject* original = Quarrow::Base::BreakIfNull(Engine::Assets::Get().LoadTemplate(path), path);
  if (!original) return;
  SceneObject* object = Engine::AddChild(*GetObject(), *original);
  tooltip = object->Get<Tooltip>();
  object->SetIsActive(false);
}

void TooltipController::OnEnable() {
  Listen<ShowTooltipBasic>({this, &TooltipController::OnShowTooltipOnlyText});
  Listen<ShowTooltipUnitStats>({this, &TooltipController::OnShowTooltipUnitStats});
  Listen<ShowTooltipAllianceChest>({this, &TooltipController::OnShowTooltipAllianceChest});
  Listen<ShowTooltipTournamentLevelCards>({this, &TooltipController::OnShowTooltipTournamentLevelCards});
  Listen<TouchEvent>({this, &TooltipController::OnViewTouch});
}

void TooltipController::OnDisable() {
  StopListening<ShowTooltipBasic>({this, &TooltipController::OnShowTooltipOnlyText});
  StopListening<ShowTooltipUnitStats>({this, &TooltipController::OnShowTooltipUnitStats});
  StopListening<ShowTooltipAllianceChest>({this, &TooltipController::OnShowTooltipAllianceChest});
  StopListening<ShowTooltipTournamentLevelCards>(
      {this, &TooltipController::OnShowTooltipTournamentLevelCards});
  StopListening<TouchEvent>({this, &TooltipController::OnViewTouch});
}

void TooltipController::OnShowTooltipOnlyText(const ShowTooltipBasic& request) {
  Open(request.IsInverse ? _onlyTextInverse : _onlyText, request);
}

void TooltipController::OnShowTooltipUnitStats(const ShowTooltipUnitStats& request) {
  Open(request.DragonCardData.size() == 1 ? _unitStats : _twoUnitStats, request);
}

void TooltipController::OnShowTooltipAllianceChest(const ShowTooltipAllianceChest& request) {
  Open(_allianceChest, request);
}

void TooltipController::OnShowTooltipTournamentLevelCards(const ShowTooltipTournamentLevelCards& request) {
  Open(_tournamentLevelCards, request);
}

template <class Tooltip, class Request>
void TooltipController::Open(const Ref<Tooltip>& tooltip, const Request& request) {
  // Comes before Fill because the open tooltip and the one asked for may be the same object.
  HideTooltip();
  if (!tooltip) return;
  Fill(*tooltip, request);
  tooltip->GetObject()->SetLayerBelow(request.ParentTransform->GetLayer());
  Engine::Transform& place = tooltip->GetTransform();
  place.SetPosition(request.ParentTransform->GetTransform().GetPosition());
  // The offset is added in the host's local units after the world position is copied; the other
  // way round, SetPosition would overwrite it.
  place.SetLocalPosition(place.GetLocalPosition() + request.OffsetParent);
  _currentItemTooltip = tooltip;
  ShowTooltip(request.ForceShowTooltip, request.CloseByTime);
}

void TooltipController::ShowTooltip(bool forceShowTooltip, bool closeByTime) {
  if (!_currentItemTooltip) return;
  _currentItemTooltip->GetObject()->SetIsActive(true);
  // Closing by time needs closeByTime without force: with both flags true, or both false, the
  // tooltip is blocked from closing by itself.
  closeByTime && !forceShowTooltip ? _currentItemTooltip->ShowWithNoBlock()
                                   : _currentItemTooltip->ShowWithBlock();
}

void TooltipController::HideTooltip() {
  // Raised before the reference is cleared, so TooltipIsShown still answers true to a listener if
  // a tooltip was open.
  OnEventClose();
  const Ref<TooltipViewPresenter> tooltip = std::exchange(_currentItemTooltip, nullptr);
  if (!tooltip) return;
  // Nobody would see a transition.
  tooltip->HideWithoutTransition();
  tooltip->GetObject()->SetIsActive(false);
}

void TooltipController::UpdateInfoText(bool isInverse, std::string text) {
  // The text lasts until the next ShowTooltipBasic for the same tooltip sets its own.
  if (const auto& tooltip = isInverse ? _onlyTextInverse : _onlyText) tooltip->SetText(std::move(text));
}

}  // namespace KT::Common::UI::Popups::Presenters
