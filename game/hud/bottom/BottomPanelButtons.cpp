/*
 * Builds the buttons of the bottom panel and keeps them up to date. Create picks a template by the
 * kind of button, copies it under the parent, hands over the shared data and calls Fill, which
 * each kind overrides to write its own texts, pictures and costs. Kinds whose content changes with
 * time repeat part of this in OnFrame. After Create, Place sets the hidden and visible heights
 * between which the show and hide transitions slide, and a click plays the sound and calls the
 * data's callback.
 */
#include "game/hud/bottom/BottomPanelButtons.h"

#include "engine/ui/widgets/Picture.h"
#include "framework/core/TimeUtils.h"
#include "game/assets/AssetManager.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/economy/CurrencyConverter.h"
#include "game/player/UserData.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/city/City.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/buttons/SpeedUpUIFormatter.h"
#include "game/ui/cards/UnitCardViewPresenter.h"
#include "game/ui/helpers/Extensions.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/ui/helpers/UpperCase.h"
#include "game/ui/views/Views.h"
#include "game/utils/Paths.h"
#include "game/utils/texts/GameTimeUtils.h"

namespace KT::BuildMap::UI::HUD::Presenters {
namespace {

using Controllers::AddNestButtonData;
using Controllers::EggButtonData;
using Controllers::RemoveButtonData;

constexpr float kTransitionTime = 0.4f;
// The longest a button takes to leave; one that has risen only partly takes less.
constexpr float kHideTransitionTime = 0.2f;

// Several kinds share the action template and differ only in their data. A value outside the list
// gives null, which Create passes on as a missing button.
const char* GetTemplateName(ButtonType type) {
  switch (type) {
    case ButtonType::Dragon:
      return "KTBottomPanelDragonButton";
    case ButtonType::Egg:
      return "KTBottomPanelEggButton";
    case ButtonType::Speedup:
      return "KTBottomPanelSpeedupButton";
    case ButtonType::AddNest:
      return "KTBottomPanelAddNestButton";
    case ButtonType::Remove:
      return "KTBottomPanelRemoveButton";
    case ButtonType::Habitat:
      return "KTBottomPanelHabitatButton";
    case ButtonType::Action:
    case ButtonType::SpellVuzazozuzar:
    case ButtonType::DefenseVuzazozuzar:
    case ButtonType::DragonVuzazozuzar:
    case ButtonType::Inventory:
    case ButtonType::Alliance:
      return "KTBottomPanelActionButton";
  }
  return nullptr;
}

/// Without a name the sprite isn't seen.
void ShowSprite(const Ref<Sprite>& sprite, const std::string& name) {
  // Templates may leave the sprite out, so callers pass their reference on without testing it.
  if (!sprite) return;
  sprite->GetObject()->SetIsActive(!name.empty());
  if (!name.empty()) sprite->SetSprite(name);
}

// The same rule as for sprites: no picture is fine, and an empty name hides it. The image is
// requested from the asset manager by name.
void ShowThumbnail(const Ref<Picture>& picture, const std::string& name) {
  if (!picture) return;
  picture->GetObject()->SetIsActive(!name.empty());
  if (!name.empty()) AssetManager::GetInstance().DownloadThumbnail(picture.Get(), name, {}, true);
}

bool IsMainTutorialCompleted() {
  return ServiceLocator::GetUserData()->IsMainTutorialCompleted();
}

// The button for plain actions, with an optional second icon, a tag for an amount to collect and a
// numbered badge.
class BottomPanelActionButtonViewPresenter final : public BottomPanelButtonViewPresenter {
 public:
  void OnFrame() override {
    if (!HasData()) return;
    // Asked again on each frame, so the tag follows an amount that grows while the button is in
    // sight. Without a function the text is left alone.
    if (const auto& amount = GetData<ActionButtonData>().CollectAmountFunction)
      _collectText->SetText(std::to_string(amount()));
  }

 private:
  void Fill() override {
    const auto& data = GetData<ActionButtonData>();
    _actionText->SetText(ToUpper(data.ActionText));
    ShowSprite(_iconSprite, data.SpriteName);
    ShowSprite(_iconSprite2, data.Sprite2Name);
    // A zero size means that the template's own size stays. Others are rounded to the nearest
    // whole number, so 63.6 becomes 64.
    if (data.IconSize != Vector2()) {
      _iconSprite->SetSize(static_cast<int>(std::lrint(data.IconSize.X)),
                           static_cast<int>(std::lrint(data.IconSize.Y)));
    }
    Engine::Transform& icon = _iconSprite->GetTransform();
    // The offset is added to the present position, so Fill may run only once for each copy. An
    // icon at height 10 with an offset of 5 goes to 15; a second run would put it at 20.
    icon.SetLocalPosition(icon.GetLocalPosition() + Vector3(data.IconOffset.X, data.IconOffset.Y, 0));
    _collectBackground->SetIsActive(data.CollectTagVisible);
    // Zero hides the badge. The number is written either way, which does no harm while it is out
    // of sight.
    _badge->SetIsActive(data.BadgeNumber != 0);
    _badgeNumberLabel->SetText(std::to_string(data.BadgeNumber));
    // Writes the amount at once, so the button doesn't appear with the template's text. It relies
    // on Create having stored the data before calling Fill.
    OnFrame();
  }

  Ref<Sprite> _iconSprite;
  Ref<Sprite> _iconSprite2;
  Ref<Label> _actionText;
  Ref<SceneObject> _collectBackground;
  Ref<Label> _collectText;
  Ref<SceneObject> _badge;
  Ref<Label> _badgeNumberLabel;

  BOOST_DESCRIBE_CLASS(BottomPanelActionButtonViewPresenter, (BottomPanelButtonViewPresenter), (), (),
                       (_iconSprite, _iconSprite2, _actionText, _collectBackground, _collectText, _badge,
                        _badgeNumberLabel))
};

// Counts down the time left of some work and shows what finishing it now costs. Both are worked
// out anew on each frame from the end time, so nothing has to be stored or stopped.
class BottomPanelSpeedupButtonViewPresenter final : public BottomPanelButtonViewPresenter {
 public:
  void OnFrame() override {
    if (!HasData()) return;
    const auto& data = GetData<SpeedupButtonData>();
    // The tutorial's work waits for the player's press.
    const std::int64_t least = IsMainTutorialCompleted() ? 0 : 1;
    // With an end at 100 and the clock at 90 there are 10 seconds left. At 105 the difference is
    // -5 and is raised to 0, or to 1 during the tutorial, so neither the text nor the price gets a
    // negative time.
    const std::int64_t left = std::max(least, data.EndTS - Quarrow::Utils::TimeUtils::GetTimestamp());
    _remainingTimeText->SetText(Utils::GameTimeUtils::FormatTime(static_cast<float>(left), false));
    // A callback in the data sets its own price; otherwise the common conversion from time to gems
    // applies. Both receive the raised time, so the price agrees with the text beside it.
    _speedUpFormatter.SetSpeedupCost(data.ComputeTimeCallback
                                         ? data.ComputeTimeCallback(left)
                                         : Model::User::City::GetCurrencyConversion().TimeToGems(left));
  }

 private:
  void Fill() override {
    _actionText->SetText(ToUpper(GetData<SpeedupButtonData>().ActionText));
    OnFrame();
  }

  Ref<Label> _actionText;
  Ref<Label> _remainingTimeText;
  Utils::SpeedUpUIFormatter _speedUpFormatter;

  BOOST_DESCRIBE_CLASS(BottomPanelSpeedupButtonViewPresenter, (BottomPanelButtonViewPresenter), (), (),
                       (_actionText, _remainingTimeText, _speedUpFormatter))
};

// Its picture, second icon and upgrade mark are optional references, so a template may leave them
// out; the two texts are required.
class BottomPanelHabitatButtonViewPresenter final : public BottomPanelButtonViewPresenter {
  void Fill() override {
    const auto& data = GetData<HabitatButtonData>();
    _actionText->SetText(data.ActionText);
    _levelText->SetText(data.ActionTextLevel);
    ShowThumbnail(_iconTexture, data.TextureName);
    ShowSprite(_iconSprite2, data.Sprite2Name);
    // The upgrade mark is held back until the main tutorial is completed, even if the habitat
    // could be upgraded.
    SetActiveIfThere(_upgradeObject, data.CanUpgrade && IsMainTutorialCompleted());
  }

  Ref<Label> _actionText;
  Ref<Label> _levelText;
  OptionalRef<Picture> _iconTexture;
  OptionalRef<Sprite> _iconSprite2;
  OptionalRef<SceneObject> _upgradeObject;

  BOOST_DESCRIBE_CLASS(BottomPanelHabitatButtonViewPresenter, (BottomPanelButtonViewPresenter), (), (),
                       (_actionText, _levelText, _iconTexture, _iconSprite2, _upgradeObject))
};

// Shows what removing something costs, as an amount with the icon of the resource it is paid in.
class BottomPanelRemoveButtonViewPresenter final : public BottomPanelButtonViewPresenter {
  void Fill() override {
    const auto& data = GetData<RemoveButtonData>();
    _actionText->SetText(data.ActionText);
    ShowSprite(_iconSprite, data.SpriteName);
    _removeAmount->SetText(std::to_string(data.CostAmount));
    _removeType->SetSprite(Model::Game::Resource::GetResourceTypeSprite(data.CostType));
  }

  Ref<Sprite> _iconSprite;
  Ref<Label> _actionText;
  Ref<Label> _removeAmount;
  Ref<Sprite> _removeType;

  BOOST_DESCRIBE_CLASS(BottomPanelRemoveButtonViewPresenter, (BottomPanelButtonViewPresenter), (), (),
                       (_iconSprite, _actionText, _removeAmount, _removeType))
};

// The cost is written once, when the button is made. There is no update by frame, so a changed
// price needs a new button.
class BottomPanelAddNestButtonViewPresenter final : public BottomPanelButtonViewPresenter {
  void Fill() override {
    const auto& data = GetData<AddNestButtonData>();
    _titleLabel->SetText(data.TitleText);
    _costLabel->SetText(std::to_string(data.Cost));
    ShowSprite(_iconSprite, data.SpriteName);
  }

  Ref<Sprite> _iconSprite;
  Ref<Label> _titleLabel;
  Ref<Label> _costLabel;

  BOOST_DESCRIBE_CLASS(BottomPanelAddNestButtonViewPresenter, (BottomPanelButtonViewPresenter), (), (),
                       (_iconSprite, _titleLabel, _costLabel))
};

class BottomPanelEggButtonViewPresenter final : public BottomPanelButtonViewPresenter {
  void Fill() override {
    const auto& data = GetData<EggButtonData>();
    _actionLabel->SetText(data.ActionText);
    _dragonLabel->SetText(data.DragonNameText);
    ShowSprite(_iconSprite, data.SpriteName);
    // The picture comes from the dragon's model and not from the button data's sprite name, so an
    // egg button must be given a model.
    ShowThumbnail(_eggThumbTexture, Engine::Require(data.DragonModel)->GetEggThumbnailName());
  }

  Ref<Picture> _eggThumbTexture;
  Ref<Label> _actionLabel;
  Ref<Label> _dragonLabel;
  Ref<Sprite> _iconSprite;

  BOOST_DESCRIBE_CLASS(BottomPanelEggButtonViewPresenter, (BottomPanelButtonViewPresenter), (), (),
                       (_eggThumbTexture, _actionLabel, _dragonLabel, _iconSprite))
};

// Left open for inheritance: the team selection buttons reuse its card and change only the
// transitions.
class BottomPanelDragonButtonViewPresenter : public BottomPanelButtonViewPresenter {
  void Fill() override {
    // Both the instance and its base model must be set, as they are followed without a test.
    const auto& dragon = *GetData<DragonButtonData>().DragonInstance->BaseModelRef;
    // A template without a place for the card simply gets none. The card is built from the
    // player's own data about this dragon.
    if (_cardPlace)
      UnitCardViewPresenter::Create(*_cardPlace, ServiceLocator::GetUserData()->GetUnitCardData(dragon),
                                    ShowType::Normal, true);
  }

  OptionalRef<SceneObject> _cardPlace;

  BOOST_DESCRIBE_CLASS(BottomPanelDragonButtonViewPresenter, (BottomPanelButtonViewPresenter), (), (),
                       (_cardPlace))
};

/// Grows in its place, where the others slide.
class BottomPanelDragonSelectTeamButtonViewPresenter : public BottomPanelDragonButtonViewPresenter {
  // NOLINTNEXTLINE(bugprone-parent-virtual-call): the buttons' own transition slides.
  float PlayShowTransition() override { return BaseViewPresenter::PlayShowTransition(); }
  // Shrinks to nothing and fades out at the same time. The two tweens take their timing from
  // GetHideTiming, and the stored hide time is returned as the length of the transition.
  float PlayHideTransition() override {
    Tween::Scale(*GetObject(), Vector3(), GetHideTiming(Engine::Ease::OutSine));
    Tween::Fade(*GetViewRoot(), 0.f, GetHideTiming());
    return _hideTransitionTimeSecs;
  }

  BOOST_DESCRIBE_CLASS(BottomPanelDragonSelectTeamButtonViewPresenter, (BottomPanelDragonButtonViewPresenter),
                       (), (), ())
};

/// An opponent's dragon, with a wheel in its place until it is known.
class BottomPanelDragonSelectTeamEnemyButtonViewPresenter final
    : public BottomPanelDragonSelectTeamButtonViewPresenter {
 public:
  // The wheel and the dragon exclude each other here: true shows the wheel and hides the dragon,
  // false does the reverse.
  void ShowLoadingIcon(bool active) {
    ShowDragonIcon(!active);
    _loadingIcon->SetIsActive(active);
  }
  // Called on its own, it leaves the wheel as it is.
  void ShowDragonIcon(bool active) { _dragonIcon->SetIsActive(active); }
  void OnFrame() override {
    // Turned only while in sight. The minus sign reverses the direction around the forward axis.
    if (_loadingIcon->IsActive()) TurnThisFrame(*_loadingIcon, Vector3::Forward(), -kDegreesPerSecond);
  }

 private:
  // At 50 degrees a second, a full turn takes 360 / 50 = 7.2 seconds.
  static constexpr float kDegreesPerSecond = 50;

  Ref<SceneObject> _loadingIcon;
  Ref<SceneObject> _dragonIcon;

  BOOST_DESCRIBE_CLASS(BottomPanelDragonSelectTeamEnemyButtonViewPresenter,
                       (BottomPanelDragonSelectTeamButtonViewPresenter), (ShowLoadingIcon, ShowDragonIcon),
                       (), (_loadingIcon, _dragonIcon))
};

// Puts the kind into the middle of the full name: "Egg" gives
// "KT.BuildMap.UI.HUD.Presenters.BottomPanelEggButtonViewPresenter". The name is a string, so
// renaming a class doesn't change what it is registered as.
template <class Presenter>
void Register(const std::string& kind) {
  Engine::Register<Presenter>("KT.BuildMap.UI.HUD.Presenters.BottomPanel" + kind + "ButtonViewPresenter");
}

ENGINE_REGISTER([] {
  // An empty kind gives the name of the base class itself, which can thus be used on a template
  // without a presenter of its own.
  Register<BottomPanelButtonViewPresenter>("");
  Register<BottomPanelActionButtonViewPresenter>("Action");
  Register<BottomPanelSpeedupButtonViewPresenter>("Speedup");
  Register<BottomPanelHabitatButtonViewPresenter>("Habitat");
  Register<BottomPanelRemoveButtonViewPresenter>("Remove");
  Register<BottomPanelAddNestButtonViewPresenter>("AddNest");
  Register<BottomPanelEggButtonViewPresenter>("Egg");
  Register<BottomPanelDragonButtonViewPresenter>("Dragon");
  Register<BottomPanelDragonSelectTeamButtonViewPresenter>("DragonSelectTeam");
  Register<BottomPanelDragonSelectTeamEnemyButtonViewPresenter>("DragonSelectTeamEnemy");
});

}  // namespace

// Returns null for a kind without a template, so the caller must test the result. The name is
// looked up before the data is moved on.
BottomPanelButtonViewPresenter* BottomPanelButtonViewPresenter::Create(std::shared_ptr<const ButtonData> data,
                                                                       SceneObject& parent) {
  const char* name = GetTemplateName(data->ButtonType);
  return name ? &Create(name, std::move(data), parent) : nullptr;
}

// Goes past the table of kinds: the template is fixed whatever type the data carries, and there is
// always a button to return.
BottomPanelButtonViewPresenter& BottomPanelButtonViewPresenter::CreateDragonEmpty(
    std::shared_ptr<const ButtonData> data, SceneObject& parent) {
  return Create("KTBottomPanelDragonEmptyButton", std::move(data), parent);
}

BottomPanelButtonViewPresenter& BottomPanelButtonViewPresenter::Create(const char* templateName,
                                                                       std::shared_ptr<const ButtonData> data,
                                                                       SceneObject& parent) {
  const SceneObject& original = Views::LoadTemplate(std::string(Paths::BuildMap::Gui::Folder) + templateName);
  // Only the copy is filled; the loaded template stays unchanged for the next button.
  auto& button = Views::GetPresenter<BottomPanelButtonViewPresenter>(*Engine::Copy(original, &parent));
  // An empty name keeps the sound set in the template. This must come before the data is moved
  // away on the next line.
  if (!data->SoundName.empty()) button._soundName = data->SoundName;
  button._data = std::move(data);
  // Comes last because the overrides of Fill read the data through GetData.
  button.Fill();
  return button;
}

// Needed before the button is shown, since both transitions take their heights from here. The
// button starts at the hidden height, and its x stays the same through every slide.
void BottomPanelButtonViewPresenter::Place(float x, float hiddenY, float visibleY) {
  _hiddenY = hiddenY;
  _visibleY = visibleY;
  GetTransform().SetLocalPosition({x, hiddenY, 0});
}

// Does nothing for buttons without a card below them. The card itself is shown first, without a
// transition, and then asked for its copy.
void BottomPanelButtonViewPresenter::ShowChildCardCopy() {
  auto* card = GetObject()->FindBelow<UnitCardViewPresenter>();
  if (!card) return;
  card->ShowWithoutTransition();
  card->ShowChildCardCopy();
}

void BottomPanelButtonViewPresenter::OnButtonClicked() {
  // Before the callback, which may remove this button and its sound name with it.
  RaiseButtonSound(_soundName);
  // The local copy of the shared pointer keeps the data, and the callback inside it, alive until
  // the call returns, even if the click destroys the button.
  if (const auto data = _data) data->ClickCallback();
}

float BottomPanelButtonViewPresenter::PlayShowTransition() {
  // Undoes any earlier fading; the slide itself changes only the position.
  SetAlpha(1);
  return Slide(_visibleY, kTransitionTime, Engine::Ease::OutBack);
}

float BottomPanelButtonViewPresenter::PlayHideTransition() {
  const float height = _visibleY - _hiddenY;
  // How far the button has come up, from 0 to 1. Equal heights would divide by zero and count as
  // not risen.
  const float risen = height != 0 ? (GetTransform().GetLocalPosition().Y - _hiddenY) / height : 0;
  // Hidden at -100, visible at 0 and now at -50, a button has risen by half and leaves in 0.1
  // seconds. OutBack overshoots its target, so the share is held to 1; the lower bound keeps the
  // time above zero for a button already down.
  return Slide(_hiddenY, std::max(0.001f, std::min(risen, 1.f) * kHideTransitionTime), Engine::Ease::InQuad);
}

// Runs on unscaled time, so the panel still moves when the game is slowed or paused. The duration
// is handed back so that both transitions can return it as their length.
float BottomPanelButtonViewPresenter::Slide(float y, float seconds, Engine::Ease ease) {
  Tween::MoveLocal(*GetObject(), Vector3(GetTransform().GetLocalPosition().X, y, 0),
                   {.Seconds = seconds, .Ease = ease, .IgnoresTimeScale = true});
  return seconds;
}

}  // namespace KT::BuildMap::UI::HUD::Presenters
