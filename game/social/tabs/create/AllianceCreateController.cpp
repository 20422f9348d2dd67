#include "game/social/tabs/create/AllianceCreateController.h"

#include "game/events/AllianceEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/player/city/ResourceChecker.h"
#include "game/popups/resources/ResourcePopups.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/popups/PopupBadgeSelectorController.h"
#include "game/social/popups/PopupNationalityController.h"
#include "game/social/screen/AllianceViewController.h"
#include "game/social/service/SocialService.h"
#include "game/social/tabs/create/AllianceViewCreatePresenter.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Alliance::Controllers {
namespace {

using AllianceUtils::GetRules;

using Model::Game::Resource;

constexpr int kTypes = 3;
constexpr int kIncrementTrophies = 100;

}  // namespace

AllianceCreateController::AllianceCreateController(AllianceViewController& screen,
                                                   AllianceViewCreatePresenter& allianceViewPresenter)
    : AllianceContentController(screen, allianceViewPresenter),
      _form(allianceViewPresenter),
      _choices(std::make_shared<KTAlliance>()),
      _numberGoldToCreateAlliance(GetRules().Globals.GetInt(GetRules().kGoldToCreateAlliance, 5000)) {
  _form.EventArrowType.Add({this, &AllianceCreateController::StepType});
  _form.EventArrowMinTrophies.Add({this, &AllianceCreateController::StepMinTrophies});
  _form.EventOpenPopupLocation.Add({this, &AllianceCreateController::OnOpenNationalitiesPopUp});
  _form.EventOpenPopupBadge.Add({this, &AllianceCreateController::OnOpenBadgePopup});
  _form.EventCreateAlliance.Add({this, &AllianceCreateController::OnPressedCreateAlliance});
  _form.EventEditAlliance.Add({this, &AllianceCreateController::OnPressedEditAlliance});
  Listen<Events::ForceCloseAlliance>({this, [this](const auto&) {
                                        if (_popupOutResources && _popupOutResources->IsShown())
                                          _popupOutResources->HideView();
                                      }});
}

void AllianceCreateController::ReloadData() {
  const AlliancePtr& own = ServiceLocator::GetSocialService()->GetAllianceData();
  _edited = own ? std::make_shared<KTAlliance>(*own) : nullptr;
  _choices->AccessType = own ? own->AccessType : _choices->AccessType;
  _choices->Requirement = own ? own->Requirement : 0;
  _choices->Avatar = own ? own->Avatar : 1;
  _choices->CountryCode = own ? own->CountryCode : ServiceLocator::GetUserData()->GetCountryCode();
  AllianceContentController::ReloadData();
  _form.ShowChoices(*_choices);
  _form.ShowPrice(_numberGoldToCreateAlliance);
}

// ---- choices ----

void AllianceCreateController::StepType(int direction) {
  _choices->AccessType = (_choices->AccessType + direction + kTypes) % kTypes;
  _form.ShowChoices(*_choices);
}

void AllianceCreateController::StepMinTrophies(int direction) {
  _choices->Requirement = std::max(0, _choices->Requirement + direction * kIncrementTrophies);
  _form.ShowChoices(*_choices);
}

void AllianceCreateController::OnOpenNationalitiesPopUp() {
  const auto choose = [this](const std::string& code) {
    _choices->CountryCode = code;
    _form.ShowChoices(*_choices);
  };
  Make<PopupNationalityController>(PopupNationalityController::CallbackSetNationality{this, choose}, false)
      ->ShowView();
}

void AllianceCreateController::OnOpenBadgePopup() {
  const auto choose = [this](int icon) {
    // Alliances count their badges from 1.
    _choices->Avatar = icon + 1;
    _form.ShowChoices(*_choices);
  };
  Make<PopupBadgeSelectorController>(PopupBadgeSelectorController::CallbackSetIcon{this, choose})->ShowView();
}

// ---- sending ----

AlliancePtr AllianceCreateController::MakeAlliance() const {
  auto alliance = std::make_shared<KTAlliance>(*_choices);
  alliance->Name = _form.GetName();
  alliance->Description = _form.GetDescription();
  alliance->Message = _form.GetMessage();
  if (const AlliancePtr& own = ServiceLocator::GetSocialService()->GetAllianceData(); own && _edited) {
    // What this player left as it was, another leader may have changed meanwhile.
    const auto keep = [&](auto field) {
      if ((*alliance).*field == (*_edited).*field) (*alliance).*field = (*own).*field;
    };
    keep(&KTAlliance::Description);
    keep(&KTAlliance::Message);
    keep(&KTAlliance::AccessType);
    keep(&KTAlliance::Requirement);
    keep(&KTAlliance::Avatar);
    keep(&KTAlliance::CountryCode);
  }
  alliance->Location = GetRules().GetCountryNameByCode(alliance->CountryCode);
  return alliance;
}

void AllianceCreateController::OnPressedCreateAlliance() {
  if (_form.GetName().empty()) return Notify(Localize("HUD_ALLIANCE_POPUP_CREATE_NAME_EMPTY_KEY"));
  if (_form.GetName().starts_with('#'))
    return Notify(Localize("HUD_ALLIANCE_POPUP_CREATE_NAME_START_WRONG_KEY"));
  if (_form.GetDescription().empty())
    return Notify(Localize("HUD_ALLIANCE_POPUP_CREATE_DESCRIPTION_EMPTY_KEY"));
  auto& city = ServiceLocator::GetUserData()->GetCity();
  if (city.GetCurrentCapacityForResource(Resource::Type::GOLD) >= _numberGoldToCreateAlliance)
    return CreateAlliance(true);
  _popupOutResources = city.GetResourceChecker().NoResourcesAvailablePopup(
      Resource::Type::GOLD, _numberGoldToCreateAlliance, {this, &AllianceCreateController::CreateAlliance});
}

void AllianceCreateController::CreateAlliance(bool isOK) {
  // Somebody may have accepted the player while the shop was open.
  if (isOK && !ServiceLocator::GetSocialService()->HaveAlliance()) GetScreen().CreateAlliance(MakeAlliance());
}

void AllianceCreateController::OnPressedEditAlliance() {
  if (_form.GetDescription().empty())
    return Notify(Localize("HUD_ALLIANCE_POPUP_CREATE_DESCRIPTION_EMPTY_KEY"));
  GetScreen().EditAlliance(MakeAlliance());
}

}  // namespace KT::BuildMap::UI::Alliance::Controllers
