#include "game/rewards/screen/Cards3DSceneViewPresenter.h"

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/tween/Tween.h"
#include "engine/ui/UIRoot.h"
#include "game/model/chests/ChestModel.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/ui/models/DragonUIUtils.h"
#include "game/ui/views/Views.h"

namespace KT::Common::UI::Cards::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<Cards3DSceneViewPresenter>("KT.Common.UI.Cards.Presenters.Cards3DSceneViewPresenter");
});

}  // namespace

// ---- making ----

Chest3DViewPresenter* Cards3DSceneViewPresenter::CreateChestPresenter(
    const Model::Chests::ChestModel& chest) {
  const SceneObject* model =
      ParticleUtils::LoadBundle(DragonUIUtils::GetChestPrefabName(chest.PrefabName, true));
  if (model) _chest = Engine::AddChild(*_chestPlace, *model)->Add<Chest3DViewPresenter>();
  return _chest.Get();
}

const std::vector<Ref<Card3DViewPresenter>>& Cards3DSceneViewPresenter::CreateCardPresenters(
    const std::vector<RewardModel>& rewards) {
  for (const auto& old : std::exchange(_cards, {})) Engine::Destroy(old->GetObject());
  for (const RewardModel& reward : rewards) {
    Card3DViewPresenter* card = Card3DViewPresenter::Create(reward, GetObject()->GetLayer());
    if (!card) continue;
    card->GetObject()->SetParent(_unflippedCards.Get(), false);
    card->GetTransform().SetLocalPosition(
        {0, 0, static_cast<float>(_cards.size()) * _zSeparationBetweenCards});
    card->ShowReward(true);
    _cards.emplace_back(card);
  }
  _unflippedCards->GetTransform().SetLocalScale({});
  return _cards;
}

Card3DViewPresenter* Cards3DSceneViewPresenter::CreateCardPresenter(const RewardModel& reward) {
  Card3DViewPresenter* card = Card3DViewPresenter::Create(reward, GetObject()->GetLayer());
  if (!card) return nullptr;
  card->GetObject()->SetParent(GetObject(), false);
  ShowCardFaceDown(*card, true);
  return card;
}

Card3DViewPresenter* Cards3DSceneViewPresenter::CreateCardPresenter(const RewardModel& reward, int layer,
                                                                    bool showProgressBar) {
  Card3DViewPresenter* card = Card3DViewPresenter::Create(reward, layer);
  if (!card) return nullptr;
  card->GetTransform().SetLocalEuler({0, -180, 0});
  if (showProgressBar) Engine::Copy(Views::LoadTemplate("Card_UIElements_Progress_Bar"), card->GetObject());
  return card;
}

// ---- moving ----

Routine Cards3DSceneViewPresenter::FanOut(Callback<void()> finished) {
  _unflippedCards->GetTransform().SetLocalScale(Vector3::One());
  for (_fanTimeLeft = _cardsFanLayoutSeconds - GetFrameTime(); _fanTimeLeft > 0;
       _fanTimeLeft -= GetFrameTime()) {
    PlaceInFan(1 - _fanTimeLeft / _cardsFanLayoutSeconds);
    co_yield NextFrame{};
  }
  PlaceInFan(1);
  finished();
}

void Cards3DSceneViewPresenter::PlaceInFan(float progress) {
  const Engine::Transform& first = _firstPoint->GetTransform();
  const Engine::Transform& last = _lastPoint->GetTransform();
  const float step = Engine::Apply(Engine::Ease::InOutCubic, progress) /
                     std::max(1.f, static_cast<float>(_cards.size()) - 1);
  float share = 0;
  for (const auto& card : _cards) {
    Engine::Transform& place = card->GetTransform();
    const Vector3 point = Engine::Lerp(first.GetPosition(), last.GetPosition(), share);
    place.SetPosition({point.X, point.Y, place.GetPosition().Z});
    place.SetRotation(Engine::Slerp(first.GetRotation(), last.GetRotation(), share));
    share += step;
  }
}

void Cards3DSceneViewPresenter::ShowCardFaceDown(Card3DViewPresenter& card, bool canBeSkipped,
                                                 Callback<void()> finished) {
  const Engine::Transform& center = _origin->GetTransform();
  card.ShowFaceDown(_moveCardToCenterSeconds, center.GetPosition(), center.GetRotation(), canBeSkipped,
                    std::move(finished));
}

void Cards3DSceneViewPresenter::DismissCardToInbox(Card3DViewPresenter& card, Vector2 viewPoint,
                                                   Callback<void()> finished) {
  card.HideToLeft(_dismissCardSeconds, std::move(finished));
  MoveToViewPoint(card, viewPoint);
}

void Cards3DSceneViewPresenter::DismissCardToGems(Card3DViewPresenter& card, Vector2 viewPoint,
                                                  Callback<void()> finished) {
  card.HideToRight(_dismissCardSeconds, std::move(finished));
  MoveToViewPoint(card, viewPoint);
}

void Cards3DSceneViewPresenter::MoveToViewPoint(Card3DViewPresenter& card, Vector2 viewPoint) {
  const float depth = _cardsCamera->WorldToView(_origin->GetTransform().GetPosition()).Z;
  Tween::Move(*card.GetObject(), _cardsCamera->ViewToWorld({viewPoint.X, viewPoint.Y, depth}),
              {.Seconds = _dismissCardSeconds, .Ease = Engine::Ease::InOutSine});
}

// ---- taps ----

void Cards3DSceneViewPresenter::OnFrame() {
  const Engine::Touch* tap = Engine::Input::Get().GetLifted();
  if (!tap) return;
  const Engine::Ray ray = _cardsCamera->GetScreenRay(tap->Position);
  _fanTimeLeft = 0;
  Tapped();
  if (_chest && _chest->HitByRay(ray)) return ChestClicked();
  const auto card = std::ranges::find_if(
      _cards, [&ray](const auto& one) { return one->TakesClicks() && one->HitByRay(ray); });
  if (card != _cards.end()) CardClicked(**card);
}

}  // namespace KT::Common::UI::Cards::Presenters
