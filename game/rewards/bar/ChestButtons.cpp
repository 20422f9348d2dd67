#include "game/rewards/bar/ChestButtons.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/tween/Tween.h"
#include "engine/ui/TweenPlayer.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "framework/attributes/AttrDic.h"
#include "framework/core/math/RandomUtils.h"
#include "game/assets/AssetManager.h"
#include "game/events/ChestEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/ProgressEvents.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/economy/CurrencyConverter.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/City.h"
#include "game/rewards/bar/IAllianceChests.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/bars/ProgressBar.h"
#include "game/ui/helpers/Extensions.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Leagues {

/// A flag that flies into the dragon chest. Whenever one arrives, those in the air bounce.
class DragonPointBannerPresenter final : public Component {
 public:
  Routine PlayAnimation(FlagFlight flight, Vector3 target, float delay, Callback<void()> landed) {
    co_yield Seconds{delay};
    const float angle = Quarrow::Utils::RandomUtils::Range(0.f, 2 * std::numbers::pi_v<float>);
    const float distance = flight.Radius * std::sqrt(Quarrow::Utils::RandomUtils::Range(0.f, 1.f));
    GetTransform().SetPosition(flight.Origin + Vector3(std::cos(angle), std::sin(angle), 0) * distance);
    GetTransform().SetLocalScale(Vector3::One());
    GetObject()->SetIsActive(true);
    _clipPlayer->Play("In");
    Tween::Move(*GetObject(), target, {.Seconds = flight.TimeMovement, .Ease = flight.CurveMovement});
    Tween::Scale(*GetObject(), Vector3::One() * flight.FinalScale,
                 {.Seconds = flight.TimeMovement, .Ease = flight.CurveScale});
    co_yield Seconds{flight.TimeMovement};
    landed();
    Raise(Events::DragonFlagWon());
    RaiseSound("WinningFlagArrive");
    _clipPlayer->Play("Out");
    co_yield Seconds{_clipPlayer->GetLength("Out")};
    GetObject()->SetIsActive(false);
  }

 private:
  void OnWake() override {
    Listen<Events::DragonFlagWon>({this, [this](const auto&) {
                                     if (!_clipPlayer->IsPlaying("Out")) _clipPlayer->Play("Bounce");
                                   }});
  }

  Ref<Engine::ClipPlayer> _clipPlayer;
  BOOST_DESCRIBE_CLASS(DragonPointBannerPresenter, (), (), (), (_clipPlayer))
};

namespace {

using enum BaseChestButton::EButtonState;

ENGINE_REGISTER([] {
  Engine::Register<BattleChestButtonViewPresenter>("KT.BuildMap.UI.Leagues.BattleChestButtonViewPresenter");
  Engine::Register<MysteryBattleChestButtonPresenter>(
      "KT.BuildMap.UI.Leagues.MysteryBattleChestButtonPresenter");
  Engine::Register<SpecialBattleChestButtonViewPresenter>(
      "KT.BuildMap.UI.Leagues.SpecialBattleChestButtonViewPresenter");
  Engine::Register<AllianceChestButtonViewPresenter>(
      "KT.BuildMap.UI.Leagues.AllianceChestButtonViewPresenter");
  Engine::Register<DragonPointBannerPresenter>("KT.BuildMap.UI.Leagues.DragonPointBannerPresenter");
});

constexpr char kGreenSprite[] = "bt-green";
constexpr char kBrownSprite[] = "bt-brown";

std::string FormatShortTime(std::int64_t seconds) {
  return Utils::GameTimeUtils::FormatTimeForShortChests(static_cast<float>(seconds));
}

int GetLandedPoints() {
  const auto& player = *ServiceLocator::GetUserData();
  return std::max(0, player.GetDragonPoints() - player.PendingDragonPoints);
}

}  // namespace

int GetGemsToOpen(std::int64_t seconds) {
  return Model::User::City::GetCurrencyConversion().ChestOpenTimeToGems(seconds);
}

bool IsFreeToOpen(std::int64_t seconds) {
  return GetGemsToOpen(seconds) < 2;
}

void BaseChestButton::ShowState(EButtonState state) {
  _buttonState = state;
  SetActiveIfThere(_ready, state == ReadyToBeOpen);
  SetActiveIfThere(_inProgress, state == InProgress || (state == InProgressFree && !_inProgressFree));
  SetActiveIfThere(_inProgressFree, state == InProgressFree);
  SetActiveIfThere(_locked, state == Locked);
  SetActiveIfThere(_waiting, state == WaitingNextChest);
  for (const auto& tween : _chestReadyAnimation) {
    tween->SetIsEnabled(state == ReadyToBeOpen);
    if (state != ReadyToBeOpen) tween->Show(0.5f);
  }
  ShowWithoutTransition();
}

void BaseChestButton::ShowPicture(const std::string& thumbnail) {
  AssetManager::GetInstance().DownloadThumbnail(_chestTexture.Get(), thumbnail);
}

// ---- won in battle ----

void BattleChestButtonViewPresenter::SetChestState(Chest chestInstance) {
  _chestInstance = std::move(chestInstance);
  ShowPicture(_chestInstance->GetChestModelRef()->ThumbName);
  if (_chestInstance->IsLocked()) return ShowLock();
  if (!_chestInstance->IsInProgress()) return ShowState(ReadyToBeOpen);
  ShowState(IsFreeToOpen(_chestInstance->GetSecondsUntilUnlockChest()) ? InProgressFree : InProgress);
  UpdateTimeLeft();
}

void BattleChestButtonViewPresenter::ShowLock() {
  const auto& league = *Engine::Require(_chestInstance->GetObtainedLeague());
  const bool isTraining = ServiceLocator::GetGameData()->GetLeagues().WeAreVisitingTrainingLeague(league);
  _lockedTimeLeftLbl->SetText(
      isTraining ? Localize("HUD_CHESTCLAIM_KEY")
                 : Localize("HUD_TIMELOCKED_V2_KEY", FormatShortTime(_chestInstance->GetOpenTime())));
  AssetManager::GetInstance().DownloadThumbnail(_leagueIcon.Get(), league.LeagueLogoBundle);

  // A finished one comes first, though it keeps none from being unlocked.
  const auto& chests = ServiceLocator::GetUserData()->GetChests();
  const bool hasToWait = chests.AnyInProgress() || chests.AnyInReadyToBeOpen();
  _lockedButtonSprite->SetSprite(hasToWait ? kBrownSprite : kGreenSprite);
  _lockedButtonSprite->SetColor(hasToWait ? _lockedColor : Color::White());
  ShowState(Locked);
}

void BattleChestButtonViewPresenter::OnFrame() {
  if (!_chestInstance || (GetButtonState() != InProgress && GetButtonState() != InProgressFree)) return;
  _chestInstance->IsInProgress() ? UpdateTimeLeft() : SetChestState(_chestInstance);
}

void BattleChestButtonViewPresenter::UpdateTimeLeft() {
  const std::int64_t seconds = _chestInstance->GetSecondsUntilUnlockChest();
  const bool isFree = IsFreeToOpen(seconds);
  _inProgressTimeLeftLbl->SetText(FormatShortTime(seconds));
  _inProgressGemsPriceLbl->SetText(isFree ? Localize("HUD_BUTTON_FREE_KEY")
                                          : std::to_string(GetGemsToOpen(seconds)));
  _inProgressButtonGemsSprite->GetObject()->SetIsActive(!isFree);
  if (isFree) _inProgressButtonSprite->SetSprite(kGreenSprite);
}

Routine BattleChestButtonViewPresenter::Arrive(ChestArrival arrival) {
  Tween::Fade(
      *_timerContainer, Engine::Between(0.f, 1.f),
      {.Seconds = arrival.TimeAppear, .Delay = arrival.TimeAppear + 0.1f, .Ease = Engine::Ease::Linear});
  SceneObject& holder = *_chestTexture->GetObject()->GetParent();
  const Vector3 home = holder.GetTransform().GetLocalPosition();
  holder.GetTransform().SetPosition(arrival.Origin);
  RaiseSound(_chestInstance->GetChestModelRef()->GetSpawnSound());
  _clipPlayer->Play("In");
  co_yield Seconds{arrival.TimeAppear};
  Tween::MoveLocal(holder, home, {.Seconds = arrival.TimeMovement, .Ease = arrival.CurveMovement});
  Tween::ShakeScale(*GetObject(), Vector3::One() * 0.2f, {.Seconds = 0.1f, .Delay = arrival.TimeAppear});
  if (ServiceLocator::GetUserData()->IsMainTutorialCompleted()) co_return;

  // The tutorial has its say before the chest can be touched.
  SetCollidersActive(false);
  co_yield Seconds{1.5f};
  SetCollidersActive(true);
  Raise(Events::OnLeagueViewChestShown());
}

// ---- the free chest ----

void MysteryBattleChestButtonPresenter::SetChest(Chest chest) {
  _chestInstance = std::move(chest);
  const auto& names = ServiceLocator::GetGameData()->GetChests().ChestGlobals;
  const std::string& thumbnail = _chestInstance->GetChestModelRef()->ThumbName;
  ShowPicture(names.GetString(_keyChestTextureFront, thumbnail));
  AssetManager::GetInstance().DownloadThumbnail(_stackTexture.Get(),
                                                names.GetString(_keyChestTextureBack, thumbnail));
  ShowState(_chestInstance->GetSecondsUntilUnlockChest() > 0 ? WaitingNextChest : ReadyToBeOpen);
  OnFrame();
}

void MysteryBattleChestButtonPresenter::OnFrame() {
  if (!_chestInstance) return;
  const std::int64_t seconds = _chestInstance->GetSecondsUntilUnlockChest();
  if (GetButtonState() == WaitingNextChest) {
    _waitingNextChestTimeLeftLbl->SetText(FormatShortTime(seconds));
    if (seconds < 1) ShowState(ReadyToBeOpen);
  }
  _stackTexture->GetObject()->SetIsActive(GetButtonState() == ReadyToBeOpen &&
                                          _chestInstance->HasStackedChest());
}

// ---- the dragon chest ----

void SpecialBattleChestButtonViewPresenter::SetChest(Chest chest) {
  _chestInstance = std::move(chest);
  ShowPicture(_chestInstance->GetChestModelRef()->ThumbName);
  ShowState(_chestInstance->GetSecondsUntilUnlockChest() > 0           ? WaitingNextChest
            : GetLandedPoints() < _chestInstance->RequiredDragonPoints ? InProgress
                                                                       : ReadyToBeOpen);
  ShowPoints();
}

void SpecialBattleChestButtonViewPresenter::ShowPoints() {
  const int required = _chestInstance->RequiredDragonPoints;
  const int points = required > 0 ? std::min(GetLandedPoints(), required) : GetLandedPoints();
  Engine::Require(_pointsBar->Get<SimpleProgressBar>())
      ->SetBar(static_cast<float>(required > 0 ? points : 0), static_cast<float>(std::max(required, 1)),
               Quarrow::Utils::Format("{0}/{1}", points, required));
}

void SpecialBattleChestButtonViewPresenter::OnEnable() {
  for (const auto& banner : _banners) banner->GetObject()->SetIsActive(false);
}

void SpecialBattleChestButtonViewPresenter::OnFrame() {
  if (!_chestInstance || GetButtonState() != WaitingNextChest) return;
  const std::int64_t seconds = _chestInstance->GetSecondsUntilUnlockChest();
  _waitingNextChestTimeLeftLbl->SetText(FormatShortTime(seconds));
  if (seconds < 1) SetChest(_chestInstance);
}

void SpecialBattleChestButtonViewPresenter::PlayChestAnimation(const FlagFlight& flight) {
  const int flags =
      std::min(ServiceLocator::GetUserData()->PendingDragonPoints, static_cast<int>(_banners.size()));
  for (int i = 0; i < flags; i++) {
    Run(Engine::At(_banners, i)
            ->PlayAnimation(flight, _chestTexture->GetTransform().GetPosition(),
                            static_cast<float>(i) * flight.TimeSpawnWait,
                            {this, &SpecialBattleChestButtonViewPresenter::OnFlagLanded}));
  }
}

void SpecialBattleChestButtonViewPresenter::OnFlagLanded() {
  int& pending = ServiceLocator::GetUserData()->PendingDragonPoints;
  pending = std::max(0, pending - 1);
  ShowPoints();
  if (GetLandedPoints() < _chestInstance->RequiredDragonPoints) return;
  StopRoutines("fill");
  Run(Fill(), "fill");
}

Routine SpecialBattleChestButtonViewPresenter::Fill() {
  co_yield Seconds{0.5f};
  Tween::Fade(*_flashSprite, Engine::Between(0.f, 1.f), {0.09f});
  Tween::Fade(*_flashSprite, 0.f, {.Seconds = 0.1f, .Delay = 0.11f});
  ShowState(ReadyToBeOpen);
  co_yield Seconds{0.2f};
  _clipPlayer->Play("AnimFocus");
}

// ---- the alliance's chest ----

void AllianceChestButtonViewPresenter::Refresh() {
  const Service<IAllianceChests> alliance;
  const auto& chests = ServiceLocator::GetGameData()->GetChests();
  const auto model = std::ranges::find_if(chests, [](const auto& chest) {
    return chest.ChestType == Model::Chests::ChestModel::ChestModelType::Alliance;
  });
  if (model != chests.end()) ShowPicture(model->ThumbName);

  if (!alliance || !alliance->IsInAlliance()) return ShowState(Locked);
  if (!alliance->IsChestKnown()) return ShowState(GetButtonState());
  if (const auto gift = alliance->GetLastAllianceChestToOpen()) {
    return ShowReady(alliance->CountChestsToOpen(), gift->Parameters->Get<int>("level"));
  }
  if (alliance->GetChestSecondsLeft() <= 0) return ShowState(InProgressFree);
  const bool isFull = ServiceLocator::GetGameData()->GetAllianceGameData().IsMaxChestLevelReached(
      alliance->GetTotalChestContributions());
  isFull ? ShowState(WaitingNextChest) : ShowProgress();
}

void AllianceChestButtonViewPresenter::ShowReady(int chests, int level) {
  _chestBadgeReadyToOpen->SetText(std::to_string(chests));
  _chestLevelReadyToOpen->SetText(Localize(Keys::HUD_LEVEL_1ARG_KEY, level));
  ShowState(ReadyToBeOpen);
}

void AllianceChestButtonViewPresenter::ShowProgress() {
  const Service<IAllianceChests> alliance;
  const auto& levels = ServiceLocator::GetGameData()->GetAllianceGameData();
  const int total = alliance->GetTotalChestContributions();
  const auto* level = levels.GetAllianceChestLevelByContributions(total);
  if (!level) return ShowState(InProgressFree);

  const int missing = alliance->GetMinContributionsPerMember() - alliance->GetOwnChestContributions();
  _noLocalContributionsLabel->SetText(
      missing > 0 ? Localize(missing == 1 ? "HUD_CHEST_WIN_FLAG_KEY" : "HUD_CHEST_WIN_FLAGS_KEY", missing)
                  : Quarrow::Utils::Format("{0}/{1}", levels.GetLocalContributions(total),
                                           levels.GetLocalMaxContributions(total)));
  _chestLevelInProgressChest->GetObject()->SetIsActive(missing <= 0);
  _chestLevelInProgressChest->SetText(Localize(Keys::HUD_LEVEL_1ARG_KEY, level->GetLevel()));
  ShowState(InProgress);
}

void AllianceChestButtonViewPresenter::OnFrame() {
  const Service<IAllianceChests> alliance;
  if (!alliance || (GetButtonState() != InProgress && GetButtonState() != WaitingNextChest)) return;
  const std::int64_t seconds = alliance->GetChestSecondsLeft();
  if (seconds <= 0) return Refresh();
  (GetButtonState() == InProgress ? _noLocalAllianceTimeLeftLbl : _receivingAllianceTimeLeftLbl)
      ->SetText(FormatShortTime(seconds));
}

}  // namespace KT::BuildMap::UI::Leagues
