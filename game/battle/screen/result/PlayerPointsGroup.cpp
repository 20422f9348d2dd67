#include "game/battle/screen/result/PlayerPointsGroup.h"

#include "engine/tween/Tween.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/creatures/AnimationPlayer.h"
#include "game/model/GameData.h"
#include "game/model/battle/PlayerInfo.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/Sounds.h"
#include "game/ui/cards/BattleLooks.h"
#include "game/ui/cards/CardNames.h"
#include "game/ui/cards/UnitCardViewPresenter.h"
#include "game/ui/root/GUIController.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

using Clip = AnimationPlayer::AnimationType;

constexpr float kDeckFadeTime = 0.4f;
constexpr float kDarkenTime = 0.3f;

ENGINE_REGISTER([] { Engine::Register<PlayerPointsGroup>("KT.BuildMap.UI.ZIZ.PlayerPointsGroup"); });

void SetIsTaken(const AnimationPlayer& banner, bool isTaken) {
  ServiceLocator::GetGUIController()->ChangeAtlas(*banner.GetObject(), !isTaken);
  Engine::Require(banner.Get<Sprite>())->SetColor(isTaken ? Color::White() : BattleLooks::kGrey);
}

Routine PopIn(Ref<AnimationPlayer> banner, float delay) {
  co_yield Seconds{delay};
  SetIsTaken(*banner, true);
  banner->PlayAnimationWithSound(Clip::In, Sounds::BattleDragonFlagPopUp);
}

/// A card that the configuration lacks is left out: the other player may have a newer one.
void AddCard(const Engine::Grid& grid, const Model::User::UnitBaseModel* model, int level) {
  if (!model) return;
  UnitCardViewPresenter::Create(*grid.GetObject(), UnitCardUtils::MakeCardOfAnother(*model, level),
                                Vuzazozuzar::Controllers::ShowType::DovuzoVA);
}

}  // namespace

void PlayerPointsGroup::Fill(const PlayerInfo& player, const std::string& name, bool showsAlliance) {
  _playerName->SetText(name);
  _allianceName->SetText(BattleLooks::DescribeAlliance(player.AllianceName));
  _allianceName->GetObject()->SetIsActive(showsAlliance);
  if (showsAlliance) BattleLooks::ShowAllianceBadge(*_allianceIcon, player.AllianceIcon);
}

float PlayerPointsGroup::GetBannerTime() const {
  return Engine::At(_banners, 0)->GetAnimDuration(Clip::In);
}

void PlayerPointsGroup::PlayBanners(int dragonPoints, float delay, float step) {
  for (int i = 0; const Ref<AnimationPlayer>& banner : _banners) {
    SetIsTaken(*banner, false);
    if (i < dragonPoints) Run(PopIn(banner, delay + static_cast<float>(i) * step));
    i++;
  }
}

void PlayerPointsGroup::PlayEntry(float delay) {
  const float arrival = delay + _groupAnimation->PlayAnimation(Clip::In, delay);
  PlayName(arrival);
  _glowAnimation->PlayAnimation(Clip::In, arrival);
}

float PlayerPointsGroup::PlayName(float delay) {
  return _nameAnimation->PlayAnimation(Clip::In, delay);
}

void PlayerPointsGroup::PlayWinner(float delay) {
  _winnerAnimation->GetObject()->SetIsActive(true);
  _winnerAnimation->PlayAnimation(Clip::In, delay);
  _glowAnimation->PlayAnimation(Clip::Idle, delay, false);
}

void PlayerPointsGroup::PlayLoser(float delay) {
  Tween::Tint(*_plate, BattleLooks::kGrey, {.Seconds = kDarkenTime, .Delay = delay});
}

float PlayerPointsGroup::ShowDeck(const PlayerInfo& player, float delay) {
  _deck->GetObject()->SetIsActive(true);
  const auto& gameData = *ServiceLocator::GetGameData();
  for (const auto& card : player.Deck.Cards) AddCard(*_gridDeck, gameData.FindUnitById(card.ID), card.Level);
  for (const auto& tower : player.Defenses)
    AddCard(*_gridDefense, gameData.FindUnitByNameId(tower.ID), tower.Level);

  SceneObject& badge = *_extraMana->GetObject()->GetParent();
  _extraMana->SetText("+" + std::to_string(player.ExtraMana));
  badge.SetIsActive(player.ExtraMana > 0);
  badge.SetAsLastSibling();
  _gridDeck->Reposition();
  _gridDefense->Reposition();
  Tween::Fade(*_deck, Engine::Between(0.f, 1.f), {.Seconds = kDeckFadeTime, .Delay = delay});
  return kDeckFadeTime;
}

}  // namespace KT::BuildMap::UI::ZIZ
