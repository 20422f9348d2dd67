#pragma once

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/model/resources/Resource.h"
#include "game/ui/buttons/ButtonViewPresenter.h"

// Rows for the items that the player's own inbox keeps. The inbox popup shows none.
namespace KT {

namespace Common::UI::Popups::Presenters {

/// Grows downwards with its description. No template uses it: the inbox has rows with an
/// `InboxMessagePresenter`.
class OldInboxRowPresenter final : public BaseViewPresenter {
 public:
  Event<> SizeChanged;
  Event<OldInboxRowPresenter&> ItemClaimedButtonClicked;

  void SetTitleText(std::string text) { _titleLabel->SetText(std::move(text)); }
  void SetDescriptionText(std::string text);
  void SetButtonText(std::string text) { _buttonClaimPresenter->SetText(std::move(text)); }
  void Show(Callback<void()> endAnimationCallback = {}) override;

 private:
  void AwakeEngineMsg() override;

  int _minHeight = 0;
  Ref<Label> _titleLabel;
  OptionalRef<Label> _descriptionLabel;
  Ref<ButtonViewPresenter> _buttonClaimPresenter;
  /// Without the description.
  int _baseHeight = 0;

  BOOST_DESCRIBE_CLASS(OldInboxRowPresenter, (BaseViewPresenter), (), (),
                       (_minHeight, _titleLabel, _descriptionLabel, _buttonClaimPresenter))
};

}  // namespace Common::UI::Popups::Presenters

namespace BuildMap::UI::Inbox::Presenters {

/// A button that shows either its caption, or a resource and how much of it there is. No template uses it.
class InboxItemButtonViewPresenter final : public ButtonViewPresenter {
 public:
  void SetText(std::string text) override;
  void SetRewardQuantity(int amount) { _rewardQuantityLabel->SetText(std::to_string(amount)); }
  /// Only gold and gems have a picture.
  void SetRewardResource(Model::Game::Resource::Type type);
  void ShowButtonResourceQuantity() { ToggleResource(true); }
  void HideButtonResourceQuantity() { ToggleResource(false); }

 private:
  void ToggleResource(bool isShown);

  Ref<SceneObject> _gemSprite;
  Ref<SceneObject> _goldSprite;
  Ref<SceneObject> _rewardsWidget;
  Ref<Label> _rewardsButtonTextLabel;
  Ref<Label> _rewardQuantityLabel;

  BOOST_DESCRIBE_CLASS(InboxItemButtonViewPresenter, (ButtonViewPresenter), (), (),
                       (_gemSprite, _goldSprite, _rewardsWidget, _rewardsButtonTextLabel,
                        _rewardQuantityLabel))
};

}  // namespace BuildMap::UI::Inbox::Presenters

using BuildMap::UI::Inbox::Presenters::InboxItemButtonViewPresenter;
using Common::UI::Popups::Presenters::OldInboxRowPresenter;

}  // namespace KT
