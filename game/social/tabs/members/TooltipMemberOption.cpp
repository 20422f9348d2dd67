#include "game/social/tabs/members/TooltipMemberOption.h"

#include "engine/core/Enums.h"
#include "engine/input/Input.h"
#include "engine/scene/SceneObject.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/service/SocialService.h"
#include "game/social/tabs/profile/PopupMemberStatsController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Alliance::Presenters {

/// What an option does. It goes with its button, so an answer that comes after the tooltip has closed does
/// nothing.
class TooltipMemberAllianceOptionBase : public Component {
 public:
  virtual void OnPressedButton() = 0;

 protected:
  TooltipMemberOptionPresenter& GetButton() const {
    return *Engine::Require(Get<TooltipMemberOptionPresenter>());
  }
  const TooltipMemberOptionPresenter::Subject& GetSubject() const { return GetButton().GetSubject(); }
  /// After a failure the tooltip stays, for another try.
  Quarrow::Base::ErrorDelegate MakeCallback() {
    return {this, &TooltipMemberAllianceOptionBase::CallbackAfterMemberAction};
  }

 private:
  void CallbackAfterMemberAction(const Quarrow::Base::Error& error) {
    if (!error.HasError()) return GetButton().ActionsAfterPressButton();
    Notify(AllianceUtils::DescribeRefusal(error.Msg));
  }
};

namespace {

/// The tooltip stays until there is a profile to open.
class TooltipMemberAllianceOptionProfile final : public TooltipMemberAllianceOptionBase {
  void OnPressedButton() override {
    if (!GetButton().StartWaiting()) return;
    const auto popup = Make<PopupMemberStatsController>(GetSubject().UserId);
    popup->Answered.Add(
        {this, [this](bool hasProfile) { hasProfile ? GetButton().Close() : GetButton().StopWaiting(); }});
    popup->ShowView();
  }
};

class TooltipMemberAllianceOptionPromote final : public TooltipMemberAllianceOptionBase {
  void OnPressedButton() override {
    ServiceLocator::GetSocialService()->PromoteMemberAlliance(GetSubject().UserId, GetSubject().Rank,
                                                              MakeCallback());
  }
};

class TooltipMemberAllianceOptionDemote final : public TooltipMemberAllianceOptionBase {
  void OnPressedButton() override {
    ServiceLocator::GetSocialService()->DemoteMemberAlliance(GetSubject().UserId, GetSubject().Rank,
                                                             MakeCallback());
  }
};

class TooltipMemberAllianceOptionKick final : public TooltipMemberAllianceOptionBase {
  void OnPressedButton() override {
    ServiceLocator::GetSocialService()->KickMemberAlliance(GetSubject().UserId, MakeCallback());
  }
};

/// It says itself how it went, and the tooltip stays.
class TooltipMemberAllianceOptionInvite final : public TooltipMemberAllianceOptionBase {
  void OnPressedButton() override {
    ServiceLocator::GetSocialService()->InviteMemberToOurAlliance(
        GetSubject().UserId, &AllianceUtils::ThrowInviteNotificationMessage);
  }
};

template <class Option>
TooltipMemberAllianceOptionBase* Add(SceneObject& button) {
  return button.Add<Option>();
}

struct OptionKind {
  TooltipButtonMemberType Type;
  const char* LabelKey;
  TooltipMemberAllianceOptionBase* (*AddTo)(SceneObject&);
};

constexpr float kPause = 0.7f;

const OptionKind& FindKind(TooltipButtonMemberType type) {
  using enum TooltipButtonMemberType;
  static constexpr std::array kKinds{
      OptionKind{PROFILE, Keys::HUD_ALLINACE_TOOLTIP_PROFILE_KEY, Add<TooltipMemberAllianceOptionProfile>},
      OptionKind{PROMOTE, Keys::HUD_ALLIANCE_TOOLTIP_PROMOTE_KEY, Add<TooltipMemberAllianceOptionPromote>},
      OptionKind{DEMOTE, Keys::HUD_ALLIANCE_TOOLTIP_DEMOTE_KEY, Add<TooltipMemberAllianceOptionDemote>},
      OptionKind{KICK, Keys::HUD_ALLIANCE_TOOLTIP_KICK_KEY, Add<TooltipMemberAllianceOptionKick>},
      OptionKind{INVITE, Keys::HUD_ALLIANCE_TOOLTIP_INVITE_KEY, Add<TooltipMemberAllianceOptionInvite>}};
  return Engine::At(kKinds, static_cast<int>(type));
}

ENGINE_REGISTER([] {
  Engine::Register<TooltipMemberOptionPresenter>(
      "KT.BuildMap.UI.Alliance.Presenters.TooltipMemberOptionPresenter");
});

}  // namespace

void TooltipMemberOptionPresenter::Init(TooltipButtonMemberType type, Subject subject,
                                        Callback<void()> closeTooltip) {
  const OptionKind& kind = FindKind(type);
  _subject = std::move(subject);
  _callbackPressButton = std::move(closeTooltip);
  _nameButton->SetText(Localize(kind.LabelKey));
  if (_rank) _rank->SetText(AllianceUtils::GetLocalizedMemberRank(_subject.Rank));
  _tooltipMemberAllianceOptionBase = kind.AddTo(*GetObject());
}

void TooltipMemberOptionPresenter::OnPressButton() {
  if (!_isDone) _tooltipMemberAllianceOptionBase->OnPressedButton();
}

void TooltipMemberOptionPresenter::ActionsAfterPressButton() {
  if (std::exchange(_isDone, true)) return;
  Notify(Localize("HUD_SUCCESSFULLY_2ARGS_KEY", _nameButton->GetText(), _subject.Name));
  Run(CloseSoon());
}

Routine TooltipMemberOptionPresenter::CloseSoon() {
  auto rest = AwaitRest();
  co_yield rest;
  Close();
}

bool TooltipMemberOptionPresenter::StartWaiting() {
  if (_spinner->IsActive()) return false;
  _spinner->SetIsActive(true);
  return true;
}

void TooltipMemberOptionPresenter::StopWaiting() {
  _spinner->SetIsActive(false);
}

Routine TooltipMemberOptionPresenter::AwaitRest() {
  for (double left = kPause; left > 0; left = kPause - Engine::Input::Get().GetSecondsSinceTap()) {
    const Engine::RealSeconds pause{static_cast<float>(left)};
    co_yield pause;
  }
}

void TooltipMemberOptionPresenter::Close() {
  std::exchange(_callbackPressButton, {})();
}

}  // namespace KT::BuildMap::UI::Alliance::Presenters
