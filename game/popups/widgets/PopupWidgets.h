#pragma once

#include "game/model/resources/Resource.h"
#include "game/ui/bars/ProgressBar.h"
#include "game/ui/buttons/ButtonViewPresenter.h"

/// The pieces that a building's popup puts into its cells. Each has a template of its name in
/// "Common/Popups/".
namespace KT::Common::UI::Popups::Presenters {

/// Comes and goes at once, since the popup around it has the transition.
class PopupWidgetViewPresenter : public BaseViewPresenter {
 protected:
  float PlayShowTransition() override;
  float PlayHideTransition() override;

  BOOST_DESCRIBE_CLASS(PopupWidgetViewPresenter, (BaseViewPresenter), (), (), ())
};

/// Bars with a title each, one below the other.
class PopupWidgetBars final : public PopupWidgetViewPresenter {
 public:
  /// Both of its fills are full.
  void AddProgressBar();
  int GetCount() const { return static_cast<int>(_rows.size()); }
  // These throw while there is no row.
  ProgressBar& GetLastProgressBar() const { return *GetLastRow().Bar; }
  const std::string& GetLastTitle() const { return GetLastRow().Title->GetText(); }
  void SetLastTitle(std::string text) { GetLastRow().Title->SetText(std::move(text)); }

  /// Counts seconds down in the last title, behind two texts, for as long as the widget is shown.
  Routine UpdateTooltip(float t, std::string text1, std::string text2);

 private:
  struct Row {
    Ref<Label> Title;
    Ref<ProgressBar> Bar;
  };

  void AwakeEngineMsg() override;
  const Row& GetLastRow() const { return Engine::At(_rows, GetCount() - 1); }

  // What each row is a copy of.
  Ref<Label> _titleLabel;
  Ref<ProgressBar> _progressBar;
  std::vector<Row> _rows;

  BOOST_DESCRIBE_CLASS(PopupWidgetBars, (PopupWidgetViewPresenter), (), (), (_titleLabel, _progressBar))
};

/// The buttons that upgrade a building in time or at once, or that lead to the castle first.
class PopupWidgetButtonsUpgrade final : public PopupWidgetViewPresenter {
 public:
  using ResourceType = Model::Game::Resource::Type;

  PopupWidgetButtonsUpgrade& ActivateUpgradeTownHallButton();
  /// A price in gems leaves only the instant button. `time` is in seconds.
  PopupWidgetButtonsUpgrade& SetUpgradeWithResourcesButtonData(ResourceType resourceType, int price,
                                                               int time);
  PopupWidgetButtonsUpgrade& SetUpgradeWithGemsButtonData(int instantGems);
  /// A text in place of the instant price.
  PopupWidgetButtonsUpgrade& SetUpgradeStoragesButtonData(std::string buttonText);
  PopupWidgetButtonsUpgrade& SetOutOfResourcesState(bool canPayTheUpgradeWithCurrentResources);
  void SetResourceSprite(ResourceType resourceType);

  ResourceType GetResourceType() const { return _resourceType; }
  ButtonViewPresenter& GetUpgradeButton() const { return *_upgradeButton; }
  ButtonViewPresenter& GetUpgradeGemsButton() const { return *_upgradeGemsButton; }
  ButtonViewPresenter& GetUpgradeTownhallButton() const { return *_upgradeTownhallButton; }

  void Hide(Callback<void()> endAnimationCallback = {}) override;

 private:
  void ShowInstantPrice(bool isShown);

  Ref<ButtonViewPresenter> _upgradeButton;
  Ref<ButtonViewPresenter> _upgradeGemsButton;
  Ref<ButtonViewPresenter> _upgradeTownhallButton;
  // On the first button.
  Ref<Label> _resourceLabel;
  Ref<Label> _timeLabel;
  Ref<Widget> _goldSprite;
  Ref<Widget> _gemsSprite;
  // On the instant one.
  Ref<Label> _gemsLabel;
  Ref<Label> _storagesLabel;
  Ref<SceneObject> _upgradeLabelGO;
  Ref<SceneObject> _instantLabelGO;
  Ref<SceneObject> _gemSpriteGO;
  Ref<SceneObject> _gemSpriteBackgroundGO;
  ResourceType _resourceType = ResourceType::NONE;

  BOOST_DESCRIBE_CLASS(PopupWidgetButtonsUpgrade, (PopupWidgetViewPresenter), (), (),
                       (_upgradeButton, _upgradeGemsButton, _upgradeTownhallButton, _resourceLabel,
                        _timeLabel, _goldSprite, _gemsSprite, _gemsLabel, _storagesLabel, _upgradeLabelGO,
                        _instantLabelGO, _gemSpriteGO, _gemSpriteBackgroundGO))
};

/// A building's picture with its description below it, or beside it in
/// "PopupWidgetThumbHorizontalDescription".
class PopupWidgetThumbDescription final : public PopupWidgetViewPresenter {
 public:
  const std::string& GetDescriptionText() const { return _descriptionLabel->GetText(); }
  void SetDescriptionText(std::string text) { _descriptionLabel->SetText(std::move(text)); }
  Picture* GetThumbTexture() const { return _thumbTexture.Get(); }

  void Show(Callback<void()> endAnimationCallback = {}) override;

 private:
  OptionalRef<Label> _descriptionLabel;
  OptionalRef<Picture> _thumbTexture;

  BOOST_DESCRIBE_CLASS(PopupWidgetThumbDescription, (PopupWidgetViewPresenter), (), (),
                       (_descriptionLabel, _thumbTexture))
};

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT {
using Common::UI::Popups::Presenters::PopupWidgetBars;
using Common::UI::Popups::Presenters::PopupWidgetButtonsUpgrade;
using Common::UI::Popups::Presenters::PopupWidgetThumbDescription;
}  // namespace KT
