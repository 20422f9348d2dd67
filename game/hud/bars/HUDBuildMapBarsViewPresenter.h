#pragma once

#include "engine/ui/widgets/Picture.h"
#include "game/hud/bars/HUDPanelXPViewPresenter.h"
#include "game/model/resources/Resource.h"
#include "game/player/Forward.h"
#include "game/ui/bars/ProgressBar.h"
#include "game/ui/tooltips/TooltipViewPresenter.h"
#include "game/ui/transitions/Fades.h"

namespace KT::BuildMap::UI::HUD::Presenters {

/// The top of the HUD: who the player is, and the counters of gold, gems and hammers.
class HUDBuildMapBarsViewPresenter final : public BaseViewPresenter {
 public:
  enum class Tip : int { Experience, Trophies, Gold, Hammers };

  Event<> GemsClicked;
  Event<> GoldClicked;
  Event<Tip> TooltipRequested;

  void InitAsLocalPlayer(const Model::User::UserData& player);
  /// A visitor doesn't see the purse.
  void InitAsOtherPlayer(const Model::User::UserData& player);
  /// Name, trophies, and the league with its logo.
  void UpdateLeagueValues(const Model::User::UserData& player);
  void SetIsTrophiesGroupActive(bool isActive) { _trophiesGroup->SetIsActive(isActive); }
  void SetResourcesButtons(bool isGoldFillEnabled, bool isGemsShopEnabled);

  void SetGold(int curGold, int maxGold, bool isCollectCategory, bool animated);
  void SetGems(int gems) { _gemsLabel->SetValue(gems); }
  void SetHammers(int hammers) { _hammerLabel->SetValue(hammers); }

  /// Where the pieces of that resource fly; null for those that have no counter.
  Sprite* GetResourceIcon(Model::Game::Resource::Type type) const;
  void CollectEffect(Model::Game::Resource::Type type);
  /// In place of the one before. A tap closes it.
  void ShowTooltip(Tip tip, std::string text);

  // The counters move in front of screens that sell something. Without a value they move back.
  void SetResourceBarDepth(std::optional<int> depth);
  void SetResourceBarLayer(std::optional<int> layer);

  HUDPanelXPViewPresenter* GetXPPanelView() const { return _xpPanel.Get(); }
  Panel* GetResourcesPanelView() const { return _resourcesPanel.Get(); }
  FadeScreen* GetFadeScreenEffect() const { return _fadeScreenEffect.Get(); }
  void OnFrame() override;

 private:
  void AwakeEngineMsg() override;
  void ApplyResourceBarLayer();
  void ShowPlayer(const Model::User::UserData& player);
  void OnGemsButtonClicked() { GemsClicked(); }
  void OnGoldButtonClicked() { GoldClicked(); }
  void OnXPButtonTooltipClicked() { TooltipRequested(Tip::Experience); }
  void OnTrophiesButtonTooltipClicked() { TooltipRequested(Tip::Trophies); }
  void OnGoldButtonTooltipClicked() { TooltipRequested(Tip::Gold); }
  void OnHammerTooltipClicked() { TooltipRequested(Tip::Hammers); }

  Ref<HUDPanelXPViewPresenter> _xpPanel;
  Ref<Panel> _resourcesPanel;
  OptionalRef<FadeScreen> _fadeScreenEffect;
  Ref<Label> _userNameLbl;
  Ref<SceneObject> _trophiesGroup;
  Ref<Label> _trophiesLabel;
  Ref<Label> _leagueName;
  Ref<Picture> _leagueRankingTexture;
  Ref<Sprite> _goldIcon;
  Ref<ProgressBar> _goldProgressBar;
  Ref<SceneObject> _goldPlusButton;
  Ref<Sprite> _gemsIcon;
  Ref<UILabelValueIncreaser> _gemsLabel;
  Ref<SceneObject> _gemsPlusButton;
  Ref<Sprite> _hammerIcon;
  Ref<UILabelValueIncreaser> _hammerLabel;
  std::vector<Ref<TooltipViewPresenter>> _tooltips;  // by `Tip`

  int _originalDepthResourceBar = 0;
  int _originalLayerResourceBar = 0;
  std::optional<int> _layerResourceBar;
  Ref<TooltipViewPresenter> _openTooltip;
  float _timeShowTooltip = 0;

  BOOST_DESCRIBE_CLASS(HUDBuildMapBarsViewPresenter, (BaseViewPresenter), (), (),
                       (_xpPanel, _resourcesPanel, _fadeScreenEffect, _userNameLbl, _trophiesGroup,
                        _trophiesLabel, _leagueName, _leagueRankingTexture, _goldIcon, _goldProgressBar,
                        _goldPlusButton, _gemsIcon, _gemsLabel, _gemsPlusButton, _hammerIcon, _hammerLabel,
                        _tooltips, OnGemsButtonClicked, OnGoldButtonClicked, OnXPButtonTooltipClicked,
                        OnTrophiesButtonTooltipClicked, OnGoldButtonTooltipClicked, OnHammerTooltipClicked))
};

}  // namespace KT::BuildMap::UI::HUD::Presenters
