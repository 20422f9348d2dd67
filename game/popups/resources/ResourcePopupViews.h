/*
 * Declares the views that show a shortage, a deal or a price in gems and report what the player
 * presses. An opener fills a view through its setters, then listens either to the view's own
 * events or to the buttons it hands out. The `Ref` fields are dereferenced without a check, so
 * they must be bound before a setter or getter is used.
 */
#pragma once

#include "game/model/resources/Resource.h"
#include "game/ui/buttons/ButtonViewPresenter.h"
#include "game/ui/buttons/SpeedUpUIFormatter.h"
#include "game/ui/popups/PopupViewPresenter.h"

/// The views of the small popups about paying for things.
namespace KT::Common::UI::Popups::Presenters {

// Has two buttons with an event each. Either setter leaves just one of them active, so the opener
// can subscribe to both events whatever is missing.
class PopupOutOfResourcesViewPresenter final : public PopupViewPresenter {
 public:
  Event<> HandleBuyResourcesButtonClicked;
  Event<> HandleGoToShopResourcesButtonClicked;

  /// Missing gems can't be bought for gems: their button leads to the shop.
  void SetResource(Model::Game::Resource::Type resource, int quantity, int gems);
  /// Turns it into the offer to finish a work. One that is free shows no amount.
  void SetSpeedUp(std::string title, std::string question, std::string button, int gems);

 private:
  void OnHandleBuyResourcesButtonClicked();
  void OnHandleGoToShopResourcesButtonClicked();

  Ref<Label> _questionLabel;
  Ref<Label> _qtyLabel;
  Ref<Sprite> _resourceSprite;
  Ref<Label> _buttonTextLabel;
  Ref<SceneObject> _gemsButton;
  Ref<SceneObject> _shopButton;
  Utils::SpeedUpUIFormatter _gemsSpeedUpFormatter;

  // Lists the two private handlers beside the fields, so Boost.Describe exposes them by name too.
  // Renaming one changes the name it is found by.
  BOOST_DESCRIBE_CLASS(PopupOutOfResourcesViewPresenter, (PopupViewPresenter), (), (),
                       (_questionLabel, _qtyLabel, _resourceSprite, _buttonTextLabel, _gemsButton,
                        _shopButton, _gemsSpeedUpFormatter, OnHandleBuyResourcesButtonClicked,
                        OnHandleGoToShopResourcesButtonClicked))
};

class PopupOutOfWorkersViewPresenter final : public PopupViewPresenter {
 public:
  void SetResource(int gems);
  // There is no event to relay here: the opener subscribes to the button itself.
  ButtonViewPresenter& GetGemsButton() const { return *_gemsButton; }

 private:
  Ref<Label> _gemsLabel;
  Ref<ButtonViewPresenter> _gemsButton;

  BOOST_DESCRIBE_CLASS(PopupOutOfWorkersViewPresenter, (PopupViewPresenter), (), (),
                       (_gemsLabel, _gemsButton))
};

/// So much of one resource for so much of another.
struct ResourceDeal {
  Model::Game::Resource::Type ToBuy = Model::Game::Resource::Type::NONE;
  Model::Game::Resource::Type ToSpend = Model::Game::Resource::Type::NONE;
  // With `Quantity` 500 and `Cost` 20 the player gets 500 of `ToBuy` for 20 of `ToSpend` in all,
  // not per unit.
  int Quantity = 0;
  int Cost = 0;
  /// The pack's thumbnail.
  std::string Texture;
};

class PopupBuyResourcesViewPresenter final : public PopupViewPresenter {
 public:
  Event<> HandleBuyResourcesButtonClicked;

  void SetResource(const ResourceDeal& deal, bool canPay);

 private:
  void OnHandleBuyResourcesButtonClicked();

  Ref<Label> _amountResourceToBuy;
  Ref<Label> _amountResourceToSpend;
  Ref<Picture> _textureResource;
  Ref<Sprite> _typeResourceToBuy;
  Ref<Sprite> _typeResourceToSpend;
  Ref<Sprite> _buttonTypeResource;

  BOOST_DESCRIBE_CLASS(PopupBuyResourcesViewPresenter, (PopupViewPresenter), (), (),
                       (_amountResourceToBuy, _amountResourceToSpend, _textureResource, _typeResourceToBuy,
                        _typeResourceToSpend, _buttonTypeResource, OnHandleBuyResourcesButtonClicked))
};

class PopupConfirmResourcesViewPresenter final : public PopupViewPresenter {
 public:
  Event<> HandleOkButton;

  // Shows plain digits, without the conversion that `PopupBuyResourcesViewPresenter` applies to
  // its amounts.
  void SetResource(int gems) { _gemsLabel->SetText(std::to_string(gems)); }

 private:
  void OnHandleOkButton();

  Ref<Label> _gemsLabel;

  BOOST_DESCRIBE_CLASS(PopupConfirmResourcesViewPresenter, (PopupViewPresenter), (), (),
                       (_gemsLabel, OnHandleOkButton))
};

/// A building has no room: two ways out, or a third for gems. Its opener shows the buttons that apply.
class PopupBuildingNoRoomViewPresenter final : public PopupViewPresenter {
 public:
  const std::string& GetDescriptionText() const { return _descriptionLabel->GetText(); }
  void SetDescriptionText(std::string text) { _descriptionLabel->SetText(std::move(text)); }
  // Returns what `SetCost` last stored, or 0 before that, so a click handler can read the same
  // price that the popup was given.
  int GetCost() const { return _cost; }
  void SetCost(int gems);
  /// Between the places of the two action buttons.
  void CenterButton(ButtonViewPresenter& button) const;

  ButtonViewPresenter& GetActionButton() const { return *_actionButton; }
  ButtonViewPresenter& GetActionButton2() const { return *_actionButton2; }
  ButtonViewPresenter& GetUpgradeGemsButton() const { return *_upgradeGemsButton; }
  // Borrowed, not handed over. A raw pointer is the form in which `DownloadThumbnail` takes its
  // target.
  Picture* GetThumbTexture() const { return _thumbTexture.Get(); }

 private:
  Ref<ButtonViewPresenter> _actionButton;
  Ref<ButtonViewPresenter> _actionButton2;
  Ref<ButtonViewPresenter> _upgradeGemsButton;
  Ref<Label> _descriptionLabel;
  Ref<Picture> _thumbTexture;
  Utils::SpeedUpUIFormatter _speedUpFormatter;
  // Kept beside the formatter, which is given the price but not asked for it. `SetCost` has to set
  // both.
  int _cost = 0;

  BOOST_DESCRIBE_CLASS(PopupBuildingNoRoomViewPresenter, (PopupViewPresenter), (), (),
                       (_actionButton, _actionButton2, _upgradeGemsButton, _descriptionLabel, _thumbTexture,
                        _speedUpFormatter))
};

}  // namespace KT::Common::UI::Popups::Presenters
