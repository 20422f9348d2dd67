#include "game/social/tabs/create/AllianceViewCreatePresenter.h"

#include "engine/ui/widgets/Picture.h"
#include "framework/core/text/Utf8.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/services/ServiceLocator.h"
#include "game/social/model/KTAlliance.h"
#include "game/ui/cards/AlliancePictures.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<AllianceViewCreatePresenter>(
      "KT.BuildMap.UI.Alliance.Presenters.AllianceViewCreatePresenter");
});

}  // namespace

std::string AllianceViewCreatePresenter::Trim(const Engine::TextInput& input) {
  return std::string(Quarrow::Utils::Utf8::Trim(input.GetValue()));
}

void AllianceViewCreatePresenter::Init(const AlliancePtr& alliance) {
  const bool isEdited = alliance != nullptr;
  _nameInput->SetValue(isEdited ? alliance->Name : "");
  _descriptionInput->SetValue(isEdited ? alliance->Description : "");
  _messageInput->SetValue(isEdited ? alliance->Message : "");
  _nameInput->GetObject()->SetIsActive(!isEdited);
  _nameAlliance->GetObject()->SetIsActive(isEdited);
  _nameAlliance->SetText(_nameInput->GetValue());
  _buttonEdit->SetIsActive(isEdited);
  _buttonCreate->SetIsActive(!isEdited);
}

void AllianceViewCreatePresenter::ShowChoices(const KTAlliance& alliance) {
  const auto& settings = ServiceLocator::GetGameData()->GetAllianceGameData();
  AlliancePictures::ShowBadge(*_badge, alliance.Avatar);
  AlliancePictures::ShowFlag(*_flag, alliance.CountryCode);
  _typeAlliance->SetText(Localize(settings.GetKeyAllianceType(alliance.AccessType)));
  _requiredTrophies->SetText(std::to_string(alliance.Requirement));
  _location->SetText(Localize(settings.GetCountryNameByCode(alliance.CountryCode)));
}

}  // namespace KT::BuildMap::UI::Alliance::Presenters
