#include "game/social/tabs/members/TooltipMemberPresenter.h"

#include "engine/input/Input.h"
#include "engine/ui/UIRoot.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/service/SocialService.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
namespace {

using AllianceUtils::GetRules;

using Model::Game::AllianceData::AllianceGameData;

ENGINE_REGISTER([] {
  Engine::Register<TooltipMemberPresenter>("KT.BuildMap.UI.Alliance.Presenters.TooltipMemberPresenter");
});

/// How far a tooltip that grows upwards hangs below its row.
constexpr float kOffsetWidget = -62;
/// The taps of a drumming finger are less far apart, in seconds.
constexpr float kLongestBeat = 0.5f;

void MoveTo(Engine::Transform& transform, float y) {
  const Vector3 place = transform.GetPosition();
  transform.SetPosition({place.X, y, place.Z});
}

}  // namespace

void TooltipMemberPresenter::InitTooltipOwnAlliance(const TooltipMemberTarget& target, int roleIdMemberSelf,
                                                    int roleIdMember, Callback<void()> close) {
  Begin(target, std::move(close));
  if (target.MemberId != AllianceUtils::GetUserId()) {
    CheckIfCreateOptionPromote(roleIdMemberSelf, roleIdMember);
    CheckIfCreateOptionDemote(roleIdMemberSelf, roleIdMember);
    CheckIfCreateOptionKick(roleIdMemberSelf, roleIdMember);
  }
  RecaulculateSizeTooltip();
}

void TooltipMemberPresenter::InitTooltipUnknownAlliance(const TooltipMemberTarget& target,
                                                        Callback<void()> close) {
  Begin(target, std::move(close));
  if (ServiceLocator::GetSocialService()->CanBeInvited(target.MemberId, target.AllianceId))
    CreateButton(TooltipButtonMemberType::INVITE);
  RecaulculateSizeTooltip();
}

void TooltipMemberPresenter::Begin(const TooltipMemberTarget& target, Callback<void()> close) {
  _target = target;
  _close = std::move(close);
  _labelNameUser->SetText(target.NameMember);
  CreateButton(TooltipButtonMemberType::PROFILE);
}

void TooltipMemberPresenter::CreateButton(TooltipButtonMemberType type, int rank) {
  using enum TooltipButtonMemberType;
  const auto& option = type == PROMOTE || type == DEMOTE ? _rankOptionButton : _tooltipMemberOptionButton;
  SceneObject* button = Engine::AddChild(*_grid->GetObject(), *option);
  button->Get<TooltipMemberOptionPresenter>()->Init(
      type, {_target.MemberId, _target.NameMember, _target.AllianceId, rank}, _close);
}

void TooltipMemberPresenter::OnFrame() {
  // Whoever drums on the row means no option that has come up below the finger.
  if (!_rest->IsEnabled() || !Engine::Input::Get().GetLanded()) return;
  _rest->Restart(kLongestBeat);
  _rest->Show(0);
}

Routine TooltipMemberPresenter::WaitAndClose() {
  auto rest = TooltipMemberOptionPresenter::AwaitRest();
  co_yield rest;
  _close();
}

// ---- who may do what. A lower number is a higher rank, and the leader's is 0.

void TooltipMemberPresenter::CheckIfCreateOptionPromote(int own, int member) {
  const int rank = member - 1;
  const bool isAllowed = (GetRules().CanMakePromoteOrDemote(own) && rank > own) || own == 0;
  if (member <= 0 || !isAllowed) return;
  const int mostColeaders = GetRules().Globals.GetInt(AllianceGameData::kMaxColeaderPerAlliance, 2);
  const KTAlliance& alliance = *ServiceLocator::GetSocialService()->GetAllianceData();
  if (AllianceUtils::IsColeader(rank) && alliance.GetColleadersNumber() >= mostColeaders) return;
  CreateButton(TooltipButtonMemberType::PROMOTE, rank);
}

void TooltipMemberPresenter::CheckIfCreateOptionDemote(int own, int member) {
  if (GetRules().CanMakePromoteOrDemote(own) && own < member && member < GetRules().MinRankToBeDemoted())
    CreateButton(TooltipButtonMemberType::DEMOTE, member + 1);
}

void TooltipMemberPresenter::CheckIfCreateOptionKick(int own, int member) {
  if (own < member && GetRules().CanMakeKickOut(own)) CreateButton(TooltipButtonMemberType::KICK);
}

// ---- its place

/// Centred on the row in the upper half of the list, and growing upwards from it in the lower one.
void TooltipMemberPresenter::RecaulculateSizeTooltip() {
  const int buttons = _grid->GetObject()->GetChildCount();
  _containerTooltip->SetHeight(_containerTooltip->GetHeight() +
                               (buttons - 1) * static_cast<int>(_grid->GetCellHeight()));
  _grid->Reposition();

  const float row = _target.Position.Y;
  const float lowest = _target.MinPosition.Y;
  const bool isInUpperHalf = row > (_target.MaxPosition.Y + lowest) / 2;
  _containerTooltip->SetPivot(isInUpperHalf ? Engine::Pivot::Center : Engine::Pivot::Bottom);

  Engine::Transform& body = _containerTooltip->GetTransform();
  const auto put = [&](float y) {
    MoveTo(body, y);
    if (!isInUpperHalf) body.SetLocalPosition(body.GetLocalPosition() + Vector3{0, kOffsetWidget, 0});
  };
  put(row);
  if (body.GetPosition().Y < lowest) put(lowest);
  MoveTo(_pickTooltip->GetTransform(), row);
  _pickTooltip->SetIsActive(lowest < row);
}

}  // namespace KT::BuildMap::UI::Alliance::Presenters
