/*
 * Draws the top of the HUD from the player's data and keeps its counters, tooltips and draw order.
 * One of the two Init calls comes first; both go through ShowPlayer for level, league and
 * trophies, but only the local player's sets up the counters. Later changes arrive through setters
 * such as SetGold, while clicks leave as events whose receiver can answer with ShowTooltip. The
 * panel's own depth and layer are noted on awakening, and the depth and layer setters fall back on
 * them. A small separate component shows the alliance's mana badge.
 */
#include "game/hud/bars/HUDBuildMapBarsViewPresenter.h"

#include "engine/input/Input.h"
#include "engine/scene/Layers.h"
#include "framework/services/appevents/IAppEvents.h"
#include "game/assets/AssetManager.h"
#include "game/hud/HudServices.h"
#include "game/hud/bars/BarEffects.h"
#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/model/levels/XPModel.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/player/progress/DonationsModel.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT::BuildMap::UI::HUD::Presenters {
namespace {

using Type = Model::Game::Resource::Type;

/// The tap that opens a tooltip mustn't close it.
constexpr float kTooltipGraceSeconds = 0.25f;
constexpr int kDepthOfPopups = 1000;
constexpr float kFullScale = 1.3f;

/// Shows the mana that the alliance has given for the next battle, once it is complete.
class BadgeExtraManaView final : public Component {
 public:
  // The callbacks are tied to _listening and not to the component, so dropping that one object in
  // OnDisable ends all three subscriptions together. Each enabling makes a new one.
  void OnEnable() override {
    _listening = std::make_unique<Watched>();
    const Callback<void()> check{_listening.get(), [this] { CheckMaxExtraMana(); }};
    if (const Service<Model::User::DonationsModel> donations; donations) donations->EventMaxMana.Add(check);
    if (const Service<IHudSocial> social; social) social->AllianceLoaded.Add(check);
    if (const auto app = ServiceLocator::GetAppEvents()) app->GetWasOnBackground().Add(0, check);
    // Asked once at the start too, since whatever happened while the badge was disabled raised no
    // callback here.
    check();
  }
  void OnDisable() override { _listening.reset(); }

 private:
  void CheckMaxExtraMana() {
    const Service<Model::User::DonationsModel> donations;
    const auto player = ServiceLocator::GetUserData();
    // The order matters: each pointer is tested before it is used. A true result also means that
    // donations is there, so the amount below needs no test of its own.
    const bool hasMana =
        donations && player && player->IsMainTutorialCompleted() && donations->HasManaCompleted();
    _containerExtraMana->SetIsActive(hasMana);
    if (hasMana) _amountMana->SetText("+" + std::to_string(donations->GetAmountBonusMana()));
  }

  Ref<SceneObject> _containerExtraMana;
  Ref<Label> _amountMana;
  std::unique_ptr<Watched> _listening;

  BOOST_DESCRIBE_CLASS(BadgeExtraManaView, (), (), (), (_containerExtraMana, _amountMana))
};

ENGINE_REGISTER([] {
  const std::string space = "KT.BuildMap.UI.HUD.Presenters.";
  Engine::Register<HUDBuildMapBarsViewPresenter>(space + "HUDBuildMapBarsViewPresenter");
  Engine::Register<BadgeExtraManaView>(space + "BadgeExtraManaView");
});

}  // namespace

// Must run before the depth or layer is changed, because these two values are what an empty
// optional brings back.
void HUDBuildMapBarsViewPresenter::AwakeEngineMsg() {
  _originalDepthResourceBar = _resourcesPanel->GetDepth();
  _originalLayerResourceBar = _resourcesPanel->GetObject()->GetLayer();
}

void HUDBuildMapBarsViewPresenter::InitAsLocalPlayer(const Model::User::UserData& player) {
  const Model::User::City& city = player.GetCity();
  _gemsLabel->Init(city.GetGems());
  _hammerLabel->Init(city.GetHammer());
  _goldProgressBar->InitIncreasers(1, 1.f, 1.f, Color::White());
  // Neither collecting nor animated: a store that is already full starts with a plain white label
  // and no warning.
  SetGold(city.GetGold(), city.GetMaxCapacityForResource(Type::GOLD), false, false);
  SetResourcesButtons(true, true);
  ShowPlayer(player);
}

// The purse is hidden as a whole, so its gold, gem and hammer counters are left without values
// here.
void HUDBuildMapBarsViewPresenter::InitAsOtherPlayer(const Model::User::UserData& player) {
  ShowPlayer(player);
  _resourcesPanel->GetObject()->SetIsActive(false);
}

void HUDBuildMapBarsViewPresenter::ShowPlayer(const Model::User::UserData& player) {
  const auto& levels = player.GetGameDataRef().GetXPModel().XPLevels;
  _xpPanel->InitializeXPPlayer(player.GetLevel(), player.GetExperience(),
                               levels.GetExperienceToNextLevel(player.GetLevel()));
  UpdateLeagueValues(player);
  SetIsTrophiesGroupActive(player.IsMainTutorialCompleted());
}

void HUDBuildMapBarsViewPresenter::UpdateLeagueValues(const Model::User::UserData& player) {
  _trophiesLabel->SetText(std::to_string(player.GetTrophies()));
  _leagueName->SetText(player.GetLastLeagueSeenName());
  _userNameLbl->SetText(player.GetName());
  // A player can be without a league; then no logo is requested and the picture stays as it was.
  if (const auto* league = player.GetCurrentLeague())
    AssetManager::GetInstance().DownloadThumbnail(_leagueRankingTexture.Get(), league->LeagueLogoBundle, {},
                                                  true);
}

void HUDBuildMapBarsViewPresenter::SetResourcesButtons(bool isGoldFillEnabled, bool isGemsShopEnabled) {
  _goldPlusButton->SetIsActive(isGoldFillEnabled);
  _gemsPlusButton->SetIsActive(isGemsShopEnabled);
}

// The warning needs both a full store and a collecting player. With 500 of 500 and
// isCollectCategory true the label runs WarnFull; with 499, or with isCollectCategory false, it is
// simply set to white.
void HUDBuildMapBarsViewPresenter::SetGold(int curGold, int maxGold, bool isCollectCategory, bool animated) {
  _goldProgressBar->SetLabelValue(curGold, animated);
  // The flag has the opposite sense here: the label is told whether to animate, the bar whether to
  // skip it.
  _goldProgressBar->SetProgress(BarEffects::GetShare(curGold, maxGold), !animated);
  Label* label = _goldProgressBar->GetLabelIncreaser()->GetLabel();
  if (curGold >= maxGold && isCollectCategory) {
    Run(BarEffects::WarnFull(label, kFullScale));
  } else {
    label->SetColor(Color::White());
  }
}

Sprite* HUDBuildMapBarsViewPresenter::GetResourceIcon(Type type) const {
  switch (type) {
    case Type::GOLD:
      return _goldIcon.Get();
    case Type::GEMS:
      return _gemsIcon.Get();
    case Type::XP:
      return _xpPanel->GetXPIcon();
    case Type::HAMMER:
      return _hammerIcon.Get();
    default:
      return nullptr;
  }
}

void HUDBuildMapBarsViewPresenter::CollectEffect(Type type) {
  // Types without a counter have no icon, so collecting them bounces nothing.
  if (const Sprite* icon = GetResourceIcon(type)) BarEffects::Bounce(*icon->GetObject());
}

// The layer is worked out again after each change of depth, because the depth can overrule it.
void HUDBuildMapBarsViewPresenter::SetResourceBarDepth(std::optional<int> depth) {
  _resourcesPanel->SetDepth(depth.value_or(_originalDepthResourceBar));
  ApplyResourceBarLayer();
}

// Remembered even while a high depth overrules it, so it takes effect as soon as the depth comes
// down again.
void HUDBuildMapBarsViewPresenter::SetResourceBarLayer(std::optional<int> layer) {
  _layerResourceBar = layer;
  ApplyResourceBarLayer();
}

void HUDBuildMapBarsViewPresenter::ApplyResourceBarLayer() {
  // Depths count within a layer only, and popups have the foremost.
  const bool isOverPopup = _resourcesPanel->GetDepth() > kDepthOfPopups;
  // Three choices in order: the front layer above the popups' depth, then the layer asked for,
  // then the original one. A depth of 1001 goes to the front, 1000 doesn't.
  _resourcesPanel->GetObject()->SetLayerBelow(isOverPopup
                                                  ? Engine::Layers::Find("UI 2D Front")
                                                  : _layerResourceBar.value_or(_originalLayerResourceBar));
}

// The old tooltip is hidden before the new one is shown, so asking for the same tip twice leaves
// it open with fresh text and a new grace period.
void HUDBuildMapBarsViewPresenter::ShowTooltip(Tip tip, std::string text) {
  _timeShowTooltip = GetGameTime();
  if (_openTooltip) _openTooltip->Hide();
  _openTooltip = Engine::At(_tooltips, tip);
  _openTooltip->Show();
  _openTooltip->SetText(std::move(text));
}

void HUDBuildMapBarsViewPresenter::OnFrame() {
  // Opened at 10.0 seconds, a tooltip ignores a finger lifted at 10.2 and closes on one lifted at
  // 10.3.
  if (!_openTooltip || GetGameTime() <= _timeShowTooltip + kTooltipGraceSeconds) return;
  if (Engine::Input::Get().GetLifted()) std::exchange(_openTooltip, nullptr)->Hide();
}

}  // namespace KT::BuildMap::UI::HUD::Presenters
