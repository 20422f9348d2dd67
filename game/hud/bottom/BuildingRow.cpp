/*
 * Lays out a selected building's buttons in the bottom bar and fades its name and progress bar in
 * and out. Show first calls Hide, which stops the old routine and drops the old buttons and
 * progress, and then builds the new row and starts the fade. The optional progress decides the
 * rest: while it is empty, OnFrame and UpdateProgress return at once and the bar fades to nothing.
 */
#include "game/hud/bottom/BuildingRow.h"

#include "framework/core/TimeUtils.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/player/city/BuildingInstance.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::HUD::Presenters {
namespace {

constexpr float kVisitOthersPosY = 60;
constexpr float kAppearButtonDelay = 0.05f;
constexpr float kFadeSeconds = 0.4f;
constexpr float kLeaveSeconds = 0.5f;

ENGINE_REGISTER([] { Engine::Register<BuildingRow>("KT.BuildMap.UI.HUD.Presenters.BuildingRow"); });

}  // namespace

void BuildingRow::OnWake() {
  _initPos = _buildingDescriptionLabel->GetTransform().GetLocalPosition();
  _buildingDescriptionLabel->SetAlpha(0);
  _buildingProgressBar->GetWidget()->SetAlpha(0);
}

void BuildingRow::Show(const ButtonDataList& buttons, SelectedBuilding building,
                       std::optional<BuildingProgress> progress, bool isVisiting) {
  Hide();
  // Hide leaves `_building` alone, so it still holds the last one shown here. The comparison has
  // to come before the move below overwrites it.
  const bool isSame = building.Instance == _building.Instance;
  _building = std::move(building);
  _progress = isVisiting ? std::nullopt : std::move(progress);
  if (_progress) {
    const std::string sprite = _progress->SecondsToFreeSpeedUp > 0 ? "gr-bar-level" : _progress->Sprite;
    _buildingProgressBar->InitIncreasers(
        0, sprite, _progress->GetShare(Quarrow::Utils::TimeUtils::GetTimestampDouble()));
    // Sets the text, share and fill now, so that the bar doesn't show stale values until the next
    // frame.
    OnFrame();
  }

  // Centres the row on the container: three buttons of width 120 stand at -120, 0 and 120. The
  // cast comes before the subtraction, as an unsigned size of zero would wrap.
  float x = -_buttonWidth * (static_cast<float>(buttons.size()) - 1) / 2;
  for (const auto& data : buttons) {
    if (auto* button = BottomPanelButtonViewPresenter::Create(data, *_buttonContainer)) {
      button->Place(x, _buttonHiddenY, _buttonVisibleY);
      _buttons.emplace_back(button);
    }
    // Advances even when no button was created, which leaves a gap and keeps the others in place.
    x += _buttonWidth;
  }
  Run(RaiseOneByOne());

  // Without a bar, the name takes its place.
  Vector3 place = _progress ? _initPos : _buildingProgressBar->GetTransform().GetLocalPosition();
  if (isVisiting && _buttons.empty()) place = {0, kVisitOthersPosY, 0};
  Engine::Transform& caption = _buildingDescriptionLabel->GetTransform();
  // What is said of the same building changes in place.
  if (!isSame || caption.GetLocalPosition() != place) {
    // A caption that moves or changes its owner starts from transparent; otherwise it would jump
    // while still visible.
    _buildingDescriptionLabel->SetAlpha(0);
    _buildingProgressBar->GetWidget()->SetAlpha(0);
  }
  _buildingDescriptionLabel->SetText(_building.Name);
  caption.SetLocalPosition(place);
  FadeCaptions(_building.Name.empty() ? 0 : 1);
}

Routine BuildingRow::RaiseOneByOne() {
  const Seconds pause{kAppearButtonDelay};
  for (const auto& button : _buttons) {
    button->Show();
    co_yield pause;
  }
}

void BuildingRow::Hide() {
  // Has to come before the list is emptied: RaiseOneByOne keeps an iterator into `_buttons` across
  // its pauses.
  StopRoutines();
  for (const auto& button : std::exchange(_buttons, {})) {
    if (!button) continue;
    button->Hide();
    Engine::Destroy(button->GetObject(), kLeaveSeconds);
  }
  _progress.reset();
  FadeCaptions(0);
}

void BuildingRow::FadeCaptions(float alpha) {
  Widget& bar = *_buildingProgressBar->GetWidget();
  // Show fades out through Hide and in again within one call, so the earlier tween must go or the
  // two would pull the alpha both ways.
  Tween::StopAll(*_buildingDescriptionLabel);
  Tween::StopAll(bar);
  Tween::Fade(*_buildingDescriptionLabel, alpha, {kFadeSeconds});
  Tween::Fade(bar, _progress ? alpha : 0.f, {kFadeSeconds});
}

void BuildingRow::UpdateProgress(std::int64_t startTS, float startProgress, std::int64_t endTS) {
  if (!_progress) return;
  _progress->StartTS = startTS;
  _progress->StartProgress = startProgress;
  _progress->EndTS = endTS;
}

void BuildingRow::OnFrame() {
  if (!_progress) return;
  const double now = Quarrow::Utils::TimeUtils::GetTimestampDouble();
  // Subtracts as double and narrows afterwards: a float holds present Unix seconds only in steps
  // of 128.
  const auto left = static_cast<float>(std::max(0.0, static_cast<double>(_progress->EndTS) - now));
  _buildingProgressBar->SetLabelText(GetProgressText(left));
  _buildingProgressBar->SetProgress(_progress->GetShare(now), true);
  if (left <= static_cast<float>(_progress->SecondsToFreeSpeedUp))
    _buildingProgressBar->GetBarFillSprite()->SetSprite(ProgressBar::kGreenFill);
}

std::string BuildingRow::GetProgressText(float secondsLeft) const {
  if (!_building.Instance) return {};
  const std::string time = Utils::GameTimeUtils::FormatTime(secondsLeft, false);
  // An upgrade goes before the habitat's own text. A building that is neither upgrading nor a
  // habitat gets an empty label.
  if (_building.Instance->IsUpgrading()) return Localize("HUD_UPGRADE_FINISHED_1ARG_KEY", time);
  if (!_building.Instance->ModelRef->IsHabitat()) return {};
  return secondsLeft < 1 ? Localize("HUD_HABITAT_FULL_KEY")
                         : Localize("HUD_HABITAT_BURSTING_FOOD_1ARG_KEY", time);
}

SceneObject* BuildingRow::FindButton(const Quarrow::Attributes::AttrDic* data) const {
  for (const auto& button : _buttons) {
    if (button && button->MatchesWithData(data)) return button->GetObject();
  }
  return nullptr;
}

}  // namespace KT::BuildMap::UI::HUD::Presenters
