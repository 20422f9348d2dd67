#include "game/social/tabs/lobby/AllianceChestBarPresenter.h"

#include "engine/scene/Layers.h"
#include "engine/ui/UIRoot.h"
#include "game/assets/AssetManager.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/ui/tooltips/TooltipRequests.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
namespace {

using AllianceUtils::GetRules;

constexpr float kTimeShowIncrementChestBar = 0.5f;
/// For a whole level; a part of one takes its share.
constexpr float kTimeAnimatingChestBar = 0.6f;
constexpr char kChangeLevelParticle[] = "PFX_Burst_01";
const Vector3 kTickParticleScale{0.1f, 0.1f, 0.5f};

ENGINE_REGISTER([] {
  Engine::Register<AllianceChestBarPresenter>("KT.BuildMap.UI.Alliance.Presenters.AllianceChestBarPresenter");
});

/// What the player has seen of the chest's contributions.
int& GetSeen() {
  return ServiceLocator::GetUserData()->CurrentAllianceChestContributions;
}

}  // namespace

void AllianceChestBarPresenter::OnWake() {
  ParticleUtils::DownloadParticle(kChangeLevelParticle);
}

void AllianceChestBarPresenter::Init() {
  if (_filling) _filling->Stop();
  _hasShownIncrement = false;
  const auto& chest = ServiceLocator::GetGameData()->GetChests().GetByNameId("alliance_chest");
  AssetManager::GetInstance().DownloadThumbnail(_chestTexture.Get(), chest.ThumbName, {}, true);
  EnableChest(true);
  ShowChestProgressBar();
}

void AllianceChestBarPresenter::UpdateTimeLeft() {
  _timeLabel->SetText(AllianceUtils::GetFinalChestTimeString());
}

void AllianceChestBarPresenter::CheckChestCompletionVisibility() {
  EnableChest(!GetRules().IsMaxChestLevelReached(GetSeen()));
}

void AllianceChestBarPresenter::ShowChestProgressBar() {
  int& seen = GetSeen();
  seen = std::min(seen, AllianceUtils::GetTotalChestContributionsForAlliance());
  SetChestLevel();
  SetExpiresInLabel();
  if (_progressFlags->IsActive()) _filling = Run(UpdateChestBarValues());
}

void AllianceChestBarPresenter::SetChestLevel() {
  const auto* level = GetRules().GetAllianceChestLevelByContributions(GetSeen());
  const auto* last = GetRules().GetMaxChestLevel();
  _lock->SetIsActive(!level || level->GetLevel() == 0);
  _currentchestLevel = 0;
  if (!level) return _levelLabel->SetText({});
  _currentchestLevel = GetRules().IsMaxChestLevelReached(GetSeen()) ? last->RealLevel : level->GetLevel();
  _levelLabel->SetText(Localize(Keys::HUD_CHEST2_LEVEL_KEY, _currentchestLevel, last->RealLevel));
  const int spent = GetSeen() - GetRules().GetLocalContributions(GetSeen());
  _flagsSpentLabel->SetText(spent > 0 ? Localize("HUD_ALLIANCE_CHEST_REACHED_KEY", _currentchestLevel, spent)
                                      : std::string());
}

void AllianceChestBarPresenter::SetExpiresInLabel() {
  _endsInLabel->SetText(Localize(GetRules().IsMaxChestLevelReached(GetSeen())
                                     ? Keys::HUD_ALLIANCE_CHEST_WAIT_KEY
                                     : Keys::HUD_ALLIANCE_CHEST_ENDS_KEY));
}

void AllianceChestBarPresenter::EnableChest(bool isEnabled) {
  _progressFlags->SetIsActive(isEnabled);
  _maximumFlags->SetIsActive(!isEnabled);
}

Routine AllianceChestBarPresenter::UpdateChestBarValues() {
  const auto& rules = GetRules();
  int& seen = GetSeen();
  const int total = AllianceUtils::GetTotalChestContributionsForAlliance();
  const int before = seen;
  const int span = rules.GetLocalMaxContributions(before);
  const bool isNewLevel =
      rules.GetAllianceChestLevelByContributions(before) != rules.GetAllianceChestLevelByContributions(total);
  const int start = rules.GetLocalContributions(before);
  const int end = isNewLevel ? span : rules.GetLocalContributions(total);

  if (before < total && span > 0 && !rules.IsMaxChestLevelReached(before)) {
    ShowParticleLabel(total - before);
    co_yield Seconds{kTimeShowIncrementChestBar};
    const float seconds =
        kTimeAnimatingChestBar * (isNewLevel ? 1 : static_cast<float>(end) / static_cast<float>(span));
    int shown = start;
    for (float time = 0; time <= seconds; time += GetFrameTime()) {
      const float share = time / seconds;
      const int now = start + static_cast<int>(std::ceil(static_cast<float>(end - start) * share));
      seen += now - std::exchange(shown, now);
      if (rules.IsMaxChestLevelReached(seen)) break;
      ShowChestBarInfo(now, span);
      co_yield NextFrame{};
    }
    seen += end - shown;
  }

  if (rules.IsMaxChestLevelReached(seen)) {
    EnableChest(false);
    SetExpiresInLabel();
    SetChestLevel();
    co_return;
  }
  ShowChestBarInfo(end, span);
  if (!isNewLevel || span <= 0) co_return;
  CelebrateLevel();
  ShowChestProgressBar();
}

void AllianceChestBarPresenter::ShowChestBarInfo(int contributed, int maxValue) {
  _contributedLabel->SetText(std::to_string(contributed) + "/" + std::to_string(maxValue));
  const float share = static_cast<float>(contributed) / static_cast<float>(std::max(maxValue, 1));
  _chestProgressBar->SetValue(std::clamp(share, 0.f, 1.f));
}

void AllianceChestBarPresenter::ShowParticleLabel(int number) {
  if (std::exchange(_hasShownIncrement, true)) return;
  SceneObject* label = Engine::AddChild(*_chestTexture->GetObject(), *_incrementLabel->GetObject());
  label->SetIsActive(true);
  label->Get<Label>()->SetText("+" + std::to_string(number));
  Engine::Destroy(label, kTimeShowIncrementChestBar);
}

void AllianceChestBarPresenter::CelebrateLevel() {
  constexpr float kParticleSeconds = 2;
  _chestAnimation->PlayAnimation(AnimationPlayer::AnimationType::Focus);
  ParticleUtils::LoadParticleBundle(kChangeLevelParticle, *_burst, kTickParticleScale, {},
                                    Engine::Layers::Find("UI 2D Front"), kParticleSeconds);
}

void AllianceChestBarPresenter::OnPressChestUnlockProcess() {
  ShowTooltipAllianceChest request;
  request.Level = _currentchestLevel;
  request.ParentTransform = _infoButton;
  Raise(request);
}

}  // namespace KT::BuildMap::UI::Alliance::Presenters
