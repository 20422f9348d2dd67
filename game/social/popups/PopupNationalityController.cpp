#include "game/social/popups/PopupNationalityController.h"

#include "engine/ui/UIRoot.h"
#include "engine/ui/widgets/Picture.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/cards/AlliancePictures.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<Presenters::AllianceCellNationalityPresenter>(
      "KT.Common.UI.Popups.Presenters.AllianceCellNationalityPresenter");
  Engine::Register<Presenters::PopupNationalityPresenter>(
      "KT.Common.UI.Popups.Presenters.PopupNationalityPresenter");
});

}  // namespace

namespace Presenters {

void AllianceCellNationalityPresenter::SetNationalityName(std::string countryCode) {
  _countryCode = std::move(countryCode);
  const auto& alliances = ServiceLocator::GetGameData()->GetAllianceGameData();
  _nameNationality->SetText(Localize(_countryCode.empty() ? "HUD_ALLIANCE_SEARCH_ALL_COUNTRIES_KEY"
                                                          : alliances.GetCountryNameByCode(_countryCode)));
  AlliancePictures::ShowFlag(*_flag, _countryCode);
}

void PopupNationalityPresenter::Init(std::vector<std::string> nationalities) {
  _nationalities = std::move(nationalities);
  const int count = _grid->CalculateVisibleElements() + _grid->GetVisibleColumnCount();
  for (int i = 0; i < count; i++) {
    SceneObject* cell = Engine::AddChild(*_grid->GetObject(), *_cellNationality);
    cell->SetIsActive(true);
    cell->Get<AllianceCellNationalityPresenter>()->EventClickNationality.Add(
        {this, [this](const std::string& code) { NationalityPressed(code); }});
  }
  _grid->OnInitializeItem = {this, &PopupNationalityPresenter::OnInitializeItem};
  _grid->Initialize(static_cast<int>(_nationalities.size()));
  _grid->ForceRefresh(true);
}

void PopupNationalityPresenter::OnInitializeItem(SceneObject& cell, int index) {
  cell.Get<AllianceCellNationalityPresenter>()->SetNationalityName(Engine::At(_nationalities, index));
}

}  // namespace Presenters

namespace Controllers {

PopupNationalityController::PopupNationalityController(CallbackSetNationality callbackSetNationality,
                                                       bool isFilter)
    : AlliancePopupController("PopupNationality", Localize("HUD_ALLIANCE_TITLE_COUNTRIES_KEY")),
      _callbackSetNationality(std::move(callbackSetNationality)),
      _isFilter(isFilter) {}

void PopupNationalityController::InitViewData() {
  AlliancePopupController::InitViewData();
  std::vector<std::string> codes;
  if (_isFilter) codes.emplace_back();
  for (const auto& country : _gameData->GetAllianceGameData().Countries) codes.push_back(country.CountryCode);
  auto& view = GetPresenter<Presenters::PopupNationalityPresenter>();
  view.NationalityPressed.Add({this, &PopupNationalityController::OnClickNationality});
  view.Init(std::move(codes));
}

void PopupNationalityController::OnClickNationality(const std::string& countryCode) {
  HideView();
  _callbackSetNationality(countryCode);
}

}  // namespace Controllers
}  // namespace KT::Common::UI::Popups
