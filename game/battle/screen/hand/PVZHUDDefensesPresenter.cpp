#include "game/battle/screen/hand/PVZHUDDefensesPresenter.h"

#include "engine/physics/Collider.h"
#include "engine/ui/Interface.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/battle/driver/BattleCamera.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/screen/notices/ZIZNotificationsViewPresenter.h"
#include "game/creatures/stage/Effect.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/cards/BattleLooks.h"
#include "game/ui/root/GUIController.h"
#include "game/ui/views/Views.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

namespace BattleViewsHelper = ::Game::DeterministicBattle::View::BattleViewsHelper;

constexpr char kDefenseTablet[] = "BuildMap/GUI/ZIZ/ActivatePlayerDefense_ipad";
constexpr char kDefenseMobile[] = "BuildMap/GUI/ZIZ/ActivatePlayerDefense_iphone";
constexpr char kSparkle[] = "PFX_DefenseCard_Battle_01";
/// From a button's place to where it hides.
const Vector3 kOffset{-305, 0, 0};
const Vector3 kInset{5, 0, 0};
constexpr float kFadeInTime = 0.5f;
constexpr float kSlideOutTime = 0.1f;
constexpr float kHighlightTime = 0.5f;

ENGINE_REGISTER([] {
  Engine::Register<ZIZDefenseSlotUIView>("Game.ZIZ.UI.ZIZDefenseSlotUIView");
  Engine::Register<PVZHUDDefensesPresenter>("KT.BuildMap.UI.ZIZ.PVZHUDDefensesPresenter");
});

}  // namespace

// ---- one button ----

void ZIZDefenseSlotUIView::OnWake() {
  if (_button) _button->Clicked.Add({this, [this] { OnButtonClicked(); }});
  _originalPos = GetTransform().GetLocalPosition() - kInset;
  _manaTimer->SetFillAmount(0);
}

SceneObject* ZIZDefenseSlotUIView::GetButtonObject() const {
  return _button ? _button->GetObject() : nullptr;
}

bool ZIZDefenseSlotUIView::Init(const DefenseSlotInfo& info) {
  if (_isShown) return true;
  if (!SetDefense(info)) return false;
  ShowWithoutAnimation();
  return true;
}

bool ZIZDefenseSlotUIView::SetDefense(const DefenseSlotInfo& info) {
  if (info.ImageName.empty()) return false;
  _info = info;
  _cost->SetText(std::to_string(info.Cost));
  GetObject()->SetIsActive(true);
  BattleLooks::ShowThumbnail(*_texture, info.ImageName);
  if (!_sparkle) {
    _sparkle = BattleViewsHelper::ShowParticleFX(kSparkle, GetObject()).Get();
    if (_sparkle) _sparkle->SetLayerBelow(GetObject()->GetLayer());
  }
  return true;
}

void ZIZDefenseSlotUIView::ShowWithoutAnimation() {
  // A slide that was waiting would take it away again.
  Tween::StopAll(*GetObject());
  ShowDefense(true);
  DisableHighlight();
  GetTransform().SetLocalPosition(_originalPos);
}

void ZIZDefenseSlotUIView::Show(float animationTime, float delay) {
  ShowWithoutAnimation();
  Tween::MoveLocal(*GetObject(), Engine::Between(kOffset, _originalPos),
                   {.Seconds = animationTime, .Delay = delay, .Ease = Engine::Ease::OutBounce});
}

void ZIZDefenseSlotUIView::Hide(float delay) {
  Tween::StopAll(*GetObject());
  if (!_isShown) return;
  const Vector3 away = _originalPos + kOffset;
  if (delay <= 0) {
    GetTransform().SetLocalPosition(away);
    return ShowDefense(false);
  }
  _widget->SetAlpha(1);
  Tween::MoveLocal(*GetObject(), away,
                   {.Seconds = kSlideOutTime,
                    .Delay = delay,
                    .Ease = Engine::Ease::OutBounce,
                    .Completed = {this, [this] { ShowDefense(false); }}});
}

void ZIZDefenseSlotUIView::ShowDefense(bool show) {
  _isShown = show;
  GetObject()->SetIsActive(show);
  if (show) Tween::Fade(*_widget, Engine::Between(0.f, 1.f), {kFadeInTime});
}

void ZIZDefenseSlotUIView::UpdateMana(float amount) {
  if (!_isShown || !_info.Active) return;
  const float share = _info.Cost > 0 ? std::min(1.f, amount / static_cast<float>(_info.Cost)) : 1;
  _manaTimer->SetFillAmount(1 - share);
  SetIsGrey(share < 1);
}

void ZIZDefenseSlotUIView::SetIsGrey(bool isGrey) {
  if (std::exchange(_isGrey, isGrey) == isGrey) return;
  _manaTimer->GetObject()->SetIsActive(isGrey);
  BattleLooks::SetIsGrey(*_texture, isGrey);
  ServiceLocator::GetGUIController()->ChangeAtlas(*_manaSprite->GetObject(), isGrey);
}

void ZIZDefenseSlotUIView::SetTakesTouches(bool takesTouches) {
  if (auto* collider = _button ? _button->Get<Engine::Collider>() : nullptr)
    collider->SetIsEnabled(takesTouches);
}

void ZIZDefenseSlotUIView::Highlight() {
  _glow->SetIsActive(true);
  ForceActivateDeployment();
}

void ZIZDefenseSlotUIView::DisableHighlight() {
  _glow->SetIsActive(false);
}

// ---- all three ----

void PVZHUDDefensesPresenter::Initialize(ZIZNotificationsViewPresenter& notificationsPresenter) {
  _notificationsPresenter = &notificationsPresenter;
  FollowBoard();
  Engine::Interface::Get().ScreenResized.Add({this, &PVZHUDDefensesPresenter::FollowBoard});
  SetupDefense();
  ShowWithoutTransition();
}

void PVZHUDDefensesPresenter::FollowBoard() {
  const float scale = ServiceLocator::GetBattleController()->GetCamera().GetBoardScale();
  SetOriginalGameObjectScale({scale, scale, 1});
  GetTransform().SetLocalScale({scale, scale, 1});
}

void PVZHUDDefensesPresenter::SetupDefense() {
  const bool isTablet = ServiceLocator::GetGUIController()->IsAspectRatioBaseTablet();
  const SceneObject& original = Views::LoadTemplate(isTablet ? kDefenseTablet : kDefenseMobile);
  for (const Ref<SceneObject>& anchor : isTablet ? _defensePositionForTablet : _defensePositionForPanoramic) {
    auto& button = *Engine::Require(
        Engine::AddChild(*anchor, original)->FindBelow<ZIZDefenseSlotUIView>(Engine::Search::Everything));
    const int idx = static_cast<int>(_defenseButtons.size());
    button.OnButtonClicked.Add(
        {this, [this, idx] { OnPlayerDefensePressed(std::string(GetButton(idx).GetNameID()), idx); }});
    button.GetObject()->SetIsActive(false);
    _defenseButtons.emplace_back(&button);
  }
}

ZIZDefenseSlotUIView& PVZHUDDefensesPresenter::GetButton(int idx) const {
  return *Engine::At(_defenseButtons, idx);
}

void PVZHUDDefensesPresenter::ShowDefenseButtons(const DefenseSlots& defenses, int bannerLostNumber,
                                                 bool destroyCastle, bool showDefensesPanel) {
  HideTakenButtons(defenses);
  bool isAnyShown = false;
  for (int idx = 0; const DefenseSlotInfo& info : defenses) {
    if (info.Active) isAnyShown |= GetButton(idx).Init(info);
    idx++;
  }
  if (showDefensesPanel && isAnyShown)
    _notificationsPresenter->ShowDefensesMessage(defenses, bannerLostNumber, destroyCastle);
}

void PVZHUDDefensesPresenter::HideDefenseButtons() {
  for (const auto& button : _defenseButtons) button->Hide(0);
}

void PVZHUDDefensesPresenter::HideTakenButtons(const DefenseSlots& defenses) {
  for (int idx = 0; const DefenseSlotInfo& info : defenses) {
    // Otherwise it would come back with the others when an order gets lost.
    if (!info.Active) ForceClearPressedAnActivatedDefense(idx);
    idx++;
  }
}

void PVZHUDDefensesPresenter::SetTakesTouches(bool takesTouches) {
  for (const auto& button : _defenseButtons) button->SetTakesTouches(takesTouches);
}

void PVZHUDDefensesPresenter::HighlightDefense(int idx, bool defensesAvailable) {
  ZIZDefenseSlotUIView& pressed = GetButton(idx);
  pressed.Highlight();
  pressed.Hide(kHighlightTime);
  if (defensesAvailable) return;
  for (const auto& other : _defenseButtons) {
    if (other.Get() != &pressed) other->Hide(0);
  }
}

void PVZHUDDefensesPresenter::DisableDefenseHighlight(int idx) {
  GetButton(idx).ForceDeactivateDeployment();
  for (const auto& button : _defenseButtons) {
    // A slot whose tower stands has nothing to offer.
    if (button->IsOffering()) button->ShowWithoutAnimation();
  }
}

bool PVZHUDDefensesPresenter::WePressedAnActivatedDefense(int idx) const {
  return GetButton(idx).IsShownAndWaitingToBeDeployed();
}

void PVZHUDDefensesPresenter::ForceClearPressedAnActivatedDefense(int idx) {
  GetButton(idx).Hide(0);
  GetButton(idx).ForceActivateDeployment();
}

void PVZHUDDefensesPresenter::SetEnergy(float energy) {
  for (const auto& button : _defenseButtons) button->UpdateMana(_maxEnergy * energy);
}

}  // namespace KT::BuildMap::UI::ZIZ
