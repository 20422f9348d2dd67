#include "game/popups/levels/LevelPopups.h"

#include "engine/ui/layout/Grid.h"
#include "engine/ui/widgets/Picture.h"
#include "game/assets/DownloadManager.h"
#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"
#include "game/hud/HUDBuildMapController.h"
#include "game/hud/HudServices.h"
#include "game/hud/MapCover.h"
#include "game/hud/MapHud.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/model/levels/XPModel.h"
#include "game/player/PlayerServices.h"
#include "game/player/UserData.h"
#include "game/player/cards/UnitCardData.h"
#include "game/popups/levels/PopupUpgradeCastleViewPresenter.h"
#include "game/services/Breadcrumbs.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/cards/AlliancePictures.h"
#include "game/ui/cards/UnitCardViewPresenter.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Controllers {
namespace {

using CardDataList = Model::User::UserData::CardDataList;

class PopupUpgradeAllianceViewPresenter final : public PopupViewPresenter {
 public:
  Event<> CloseButtonPressed;

  void Initialize(const Model::User::IAllianceMembership& alliance, int tier, CardDataList cards) {
    SetTitleText(Localize("HUD_ALLIANCE_LEVEL_UP_TITLE_KEY"));
    _levelTier->SetText(std::to_string(tier));
    _nameAlliance->SetText(alliance.GetAllianceName());
    AlliancePictures::ShowBadge(*_textureAlliance, alliance.GetAllianceAvatar());
    std::ranges::sort(cards, {}, [](const auto& card) {
      return std::tuple(card->UnitModel->Rarity, card->UnitModel->ManaCost, card->UnitModel->Id);
    });
    for (const auto& card : cards)
      UnitCardViewPresenter::Create(*_gridCards->GetObject(), card, ShowType::Unlocked).SetIgnoreInput(true);
    _gridCards->Reposition();
    _cardsTitle->SetText(
        Localize(cards.empty() ? "HUD_ALLIANCE_LEVEL_UP_NO_CARDS_KEY" : "HUD_ALLIANCE_LEVEL_UP_CARDS_KEY"));
    ParticleUtils::DownloadParticle(_fireworks, {this, [this](const std::string&) {
                                                   ParticleUtils::LoadParticleBundle(
                                                       _fireworks, *GetObject(), Vector3::One(), {},
                                                       GetObject()->GetLayer(), _timeToDestroyParticle);
                                                 }});
  }

 private:
  void OnCloseButtonTouch() { CloseButtonPressed(); }
  /// The popup opens by itself, and mustn't take the tap that was meant for what lay there.
  void DisableBlockTouches() { _blockScreen->SetIsActive(false); }

  Ref<SceneObject> _blockScreen;
  Ref<Picture> _textureAlliance;
  Ref<Label> _nameAlliance;
  Ref<Label> _levelTier;
  Ref<Label> _cardsTitle;
  Ref<Engine::Grid> _gridCards;
  std::string _fireworks = "PFX_UI_Fireworks_01";
  float _timeToDestroyParticle = 3;

  BOOST_DESCRIBE_CLASS(PopupUpgradeAllianceViewPresenter, (PopupViewPresenter), (), (),
                       (_blockScreen, _textureAlliance, _nameAlliance, _levelTier, _cardsTitle, _gridCards,
                        _fireworks, _timeToDestroyParticle, OnCloseButtonTouch, DisableBlockTouches))
};

ENGINE_REGISTER([] {
  Engine::Register<PopupUpgradeAllianceViewPresenter>(
      "KT.Common.UI.Popups.Presenters.PopupUpgradeAllianceViewPresenter");
});

}  // namespace

// ---- the castle ----

PopupUpgradeCastleController::PopupUpgradeCastleController(bool touchesAreLocked)
    : PopupViewController("Common/Popups/PopupUpgradeCastle", Localize("HUD_CASTLE_LEVEL_UP_TITLE_KEY")),
      _nameAsset(_gameData->GetGlobals().GetString("assetNameCastleUpgrade", "")),
      _touchesAreLocked(touchesAreLocked) {
  if (!_nameAsset.empty()) DownloadManager::GetInstance().StartDownload(_nameAsset);
}

Presenters::PopupUpgradeCastleViewPresenter& PopupUpgradeCastleController::GetViewPresenter() const {
  return GetPresenter<Presenters::PopupUpgradeCastleViewPresenter>();
}

void PopupUpgradeCastleController::ShowView() {
  if (IsShown()) return;
  PopupViewController::ShowView();
  // Locking it again would take back a release that waits for the other views to close.
  if (!_touchesAreLocked) _guiController->IgnoreBuildmapInput(true);
  ServiceLocator::GetMapHud()->HideBottomPanel();
  const auto& levels = _gameData->GetXPModel().XPLevels;
  const int level = levels.GetLevelByExperience(_userData->GetTotalExperience());
  GetViewPresenter().Initialize(level, levels.GetHealthByLevel(std::max(level - 1, 1)),
                                levels.GetHealthByLevel(level), _nameAsset);
  GetViewPresenter().CloseButtonPressed.Add({this, &PopupUpgradeCastleController::ClosePopup});
  LeaveBreadcrumb("Upgrade castle");
}

void PopupUpgradeCastleController::ClosePopup() {
  Raise(Events::UnlockBackButton());
  HideView();
  GUIController& gui = *_guiController;
  MapHud& hud = *ServiceLocator::GetMapHud();
  hud.UpdateXP();
  // Other screens have their own counters in its place; a card's details leave room for it.
  const bool hasRoom = !gui.IsAnyViewOpen() || gui.FindUIElement(UIElementType::LevelUpDragonButton, nullptr);
  if (hasRoom && (!hud.GetHud() || !hud.GetHud()->IsChatOpen())) {
    hud.ShowXP(TypeTransition::DIRECT_MOVE);
  } else if (hud.CanShowTutorials()) {
    // A popup over the map doesn't bring it back when it closes.
    hud.ShowXPBackPanel();
  }
  const bool isAllianceTutorialDue =
      !_userData->IsAllianceTutorialCompleted() && hud.CanShowTutorials() && HUD::AreAlliancesUnlocked();
  if (isAllianceTutorialDue || !_touchesAreLocked) {
    gui.IgnoreBuildmapInput(false);
    hud.ShowRightElements();
  }
  if (hud.CanShowTutorials()) MapCover::ShowHUD();
}

// ---- the alliance ----

void PopupUgradeAllianceController::ShowView() {
  if (IsShown()) return;
  const int tier = Model::User::GetLoadedAllianceLevel().value();
  PopupViewController::ShowView();
  MapCover::Clear();
  CardDataList cards;
  _userData->GetCardsByAllianceTier(cards, _userData->LastAllianceTier, tier, false);
  auto& view = GetPresenter<PopupUpgradeAllianceViewPresenter>();
  view.Initialize(*Service<Model::User::IAllianceMembership>(), tier, std::move(cards));
  const Callback<void()> close{this, [this, tier] { ClosePopup(tier); }};
  view.CloseButtonPressed.Add(close);
  _backAction.Take(close);
  LeaveBreadcrumb("Upgrade alliance");
}

void PopupUgradeAllianceController::ClosePopup(int tier) {
  _backAction.Release();
  Raise(Events::UnlockBackButton());
  HideView();
  _userData->LastAllianceTier = tier;
  if (_userData->IsAllianceTutorialCompleted() && ServiceLocator::GetMapHud()->CanShowTutorials())
    MapCover::Wake();
}

}  // namespace KT::Common::UI::Popups::Controllers
