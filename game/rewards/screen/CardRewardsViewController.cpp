#include "game/rewards/screen/CardRewardsViewController.h"

#include "engine/ui/TapSeries.h"
#include "framework/attributes/AttrDic.h"
#include "game/assets/BuiltInTemplates.h"
#include "game/assets/DownloadManager.h"
#include "game/events/CardEvents.h"
#include "game/events/ChestEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/ProgressEvents.h"
#include "game/events/ScreenEvents.h"
#include "game/hud/MapCover.h"
#include "game/hud/MapHud.h"
#include "game/map/HomeMap.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/rewards/screen/CardRewardsSceneViewPresenter.h"
#include "game/rewards/screen/Cards3DSceneViewPresenter.h"
#include "game/services/GameFunctionalityConfiguration.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/helpers/Rest.h"
#include "game/ui/models/DragonUIUtils.h"
#include "game/ui/root/GUIController.h"

namespace KT::Common::UI::Cards::Controllers {
namespace {

using Model::Game::Resource;
using Model::Game::Rewards::RewardModel;
using Presenters::CardRewardsSceneViewPresenter;
using Destination = CardRewardsSceneViewPresenter::Destination;

Destination GetDestination(const RewardModel& reward) {
  const Resource* resource = reward.GetFirstResource();
  if (!resource) return Destination::Collection;
  return resource->ResourceType == Resource::Type::GEMS ? Destination::Gems : Destination::Gold;
}

/// The front and the back, one after the other.
Routine DownloadCard(RewardModel reward) {
  const auto& looks = ServiceLocator::GetGameData()->GetChests().RaritiesConfig;
  auto front = DownloadManager::GetInstance().WaitDownload(reward.GetCardFrontPrefabName(looks));
  co_yield front;
  auto back = DownloadManager::GetInstance().WaitDownload(reward.GetCardBackPrefabName(looks));
  co_yield back;
}

}  // namespace

// ---- opening and closing ----

void CardRewardsViewController::InitChest(bool hideHUD) {
  if (hideHUD) MapCover::CoverForRewards();
  BaseViewController::ShowView();
  Raise(Events::LockBackButton());
  _scene->Run(LoadChest());
}

void CardRewardsViewController::ShowView() {
  _recoversHUD = true;
  InitChest(true);
  _scene->Run(LoadCards());
}

void CardRewardsViewController::InitViewData() {
  CleanViewData();
  _background = Engine::Copy(
      *Engine::Require(ResourceManagement::BuiltInTemplates::LoadBuilding3DScene("ZovideVovedurir")));
  HomeMap::LookAtRewardStage();
  _scene = Engine::Copy(Views::LoadTemplate("Common/GUI/Cards/KTCards3DView"))
               ->Get<Presenters::Cards3DSceneViewPresenter>();
  _overlay = CreateView<CardRewardsSceneViewPresenter>("Common/GUI/Cards/KTCardsHudView");
  // The touch with which the player leaves takes the overlay away, and still reaches the scene.
  Watched* guard = _overlay.Get();
  _scene->Tapped.Add({guard, [this] { OnTapped(); }});
  _scene->ChestClicked.Add({guard, [this] { OnChestClicked(); }});
  _scene->CardClicked.Add({guard, [this](Card& card) { DoCardAnimation(card); }});
  _overlay->BackButtonClicked.Add({this, &CardRewardsViewController::Close});
  _overlay->AddGemsButtonClicked.Add({this, &CardRewardsViewController::OnAddGemsButtonClicked});
  _overlay->ShowHUD(false);
  _overlay->ShowWithoutTransition();
}

void CardRewardsViewController::CleanViewData() {
  _wasChestTapped = false;
  if (_scene) Engine::Destroy(_scene->GetObject());
  if (_overlay) Engine::Destroy(_overlay->GetObject());
  Engine::Destroy(_background);
  _cards.reset();
  _cardOnTopIndex = 0;
  _isChestMissing = false;
}

void CardRewardsViewController::HideView() {
  if (!IsShown()) return;
  BaseViewController::HideView();
  // Whoever taps through the cards taps once too often.
  Engine::TapSeries::Get().Restart();
  Raise(Events::UnlockBackButton());

  std::vector<const Model::Game::User::UnitBaseModel*> discovered;
  for (const RewardModel& reward : _rewards) {
    if (reward.IsDiscovered)
      discovered.push_back(ServiceLocator::GetGameData()->FindUnitByNameId(reward.EntityId));
  }
  if (!discovered.empty() && !HomeMap::IsAllianceTutorialRunning()) HomeMap::AnnounceDiscoveredUnits();
  Raise(Events::CloseCardRewardsEvent());
  Raise(Events::ClearTreasureChestsEvent());
  MapCover::ReturnFromRewards(_recoversHUD);
  std::exchange(_endAnimationCallback, {})(discovered);
  Rest::Repeat();
}

void CardRewardsViewController::Close() {
  _recoversHUD = true;
  RaiseButtonSound("Exit");
  HideView();
}

SceneObject* CardRewardsViewController::GetViewElement(UIElementType type,
                                                       const Quarrow::Attributes::AttrDic* data) {
  const bool isOtherCard =
      data && data->ContainsKey("Number") && data->Get<int>("Number") != static_cast<int>(_cardOnTopIndex);
  const bool isThere = type == UIElementType::ClaimedChest ||
                       (type == UIElementType::NextUnclaimedCard && GetTopCard() && !isOtherCard);
  return isThere && _overlay ? _overlay->GetColliderButton() : nullptr;
}

// ---- the chest ----

Routine CardRewardsViewController::LoadChest() {
  _overlay->ShowSpinner(true);
  auto download = DownloadManager::GetInstance().WaitDownload(
      DragonUIUtils::GetChestPrefabName(_chestModel.PrefabName, true));
  co_yield download;
  _overlay->ShowSpinner(false);
  _chest = _scene->CreateChestPresenter(_chestModel);
  _isChestMissing = !_chest;
  if (_isChestMissing) {
    GoOnWithoutChest();
    co_return;
  }
  RaiseSound(_chestModel.GetSpawnSound());
  // A restart takes the overlay away, and leaves the scene for a moment.
  _chest->PlayStartAnimation({_overlay.Get(), [this] {
                                _chest->SetIsColliderEnabled(true);
                                _overlay->ShowTapToContinue(!_showsAllianceInfo);
                              }});
}

void CardRewardsViewController::ShowAllianceChestInfo(const AllianceChestInfo& info) {
  _showsAllianceInfo = _chestModel.ChestType == Model::Chests::ChestModel::ChestModelType::Alliance;
  if (_showsAllianceInfo && _overlay) _overlay->ShowExtraInfo(info);
}

void CardRewardsViewController::GoOnWithoutChest() {
  if (_isChestMissing && _cards) FanOut();
}

void CardRewardsViewController::OnChestClicked() {
  if (!_cards) {
    _wasChestTapped = true;
    return _overlay->ShowSpinner(true);
  }
  Raise(Events::ClaimedChestClickedEvent());
  RaiseSound(_chestModel.GetOpenSound());
  _chest->SetIsColliderEnabled(false);
  _overlay->HideAlliancechestExtraInfo();
  _chest->PlayOpenAnimation({_overlay.Get(), [this] { FanOut(); }});
}

// ---- the cards ----

void CardRewardsViewController::ShowCards(Rewards rewards, EndCallback endAnimationCallback) {
  _rewards = std::move(rewards);
  _endAnimationCallback = std::move(endAnimationCallback);
  // The backend may answer after the scene has gone, while the game restarts or ends.
  if (_scene) _scene->Run(LoadCards());
}

Routine CardRewardsViewController::LoadCards() {
  for (const RewardModel& reward : _rewards) {
    auto download = DownloadCard(reward);
    co_yield download;
  }
  // Whoever brought the cards finishes with the screen before it can close.
  co_yield NextFrame{};
  _cards = _scene->CreateCardPresenters(_rewards);
  for (const Ref<Card>& card : *_cards) {
    card->LeftThePile.Add({_overlay.Get(), &CardRewardsSceneViewPresenter::RemoveOneChestRewardNumber});
  }
  if (!_cards->empty()) _cards->back()->OnCardSkipped.Add({this, &CardRewardsViewController::HideView});
  ShowResources(true);
  GoOnWithoutChest();
  if (!std::exchange(_wasChestTapped, false)) co_return;
  _overlay->ShowSpinner(false);
  OnChestClicked();
}

void CardRewardsViewController::ShowResources(bool isBeforeRewards) {
  const auto getAmount = [&](Resource::Type type) {
    int amount = ServiceLocator::GetUserData()->GetCity().GetCurrentCapacityForResource(type);
    for (const RewardModel& reward : _rewards) {
      const Resource* resource = reward.GetFirstResource();
      if (isBeforeRewards && resource && resource->ResourceType == type) amount -= resource->Amount;
    }
    return std::max(0, amount);
  };
  _overlay->Init(getAmount(Resource::Type::GEMS), getAmount(Resource::Type::GOLD));
}

Presenters::Card3DViewPresenter* CardRewardsViewController::GetTopCard() const {
  return _cards && _cardOnTopIndex < _cards->size() ? (*_cards)[_cardOnTopIndex].Get() : nullptr;
}

void CardRewardsViewController::FanOut() {
  if (!GetTopCard()) return HideView();
  _scene->ShowCardsFaceDown({_overlay.Get(), [this] {
                               _overlay->ShowChestGroup(_chestModel.ThumbName,
                                                        static_cast<int>(_cards->size()), _showsAllianceInfo);
                               _overlay->ShowTapToContinue(!_showsAllianceInfo);
                               _scene->ShowCardFaceDown(*GetTopCard(), false);
                               GetTopCard()->SetIsColliderEnabled(true);
                             }});
}

void CardRewardsViewController::OnTapped() {
  // A new card is never hurried.
  Card* card = GetTopCard();
  if (card && !card->GetReward().IsDiscovered)
    card->SkipAppearance({card, [this, card] { OnCardTurned(*card); }});
}

void CardRewardsViewController::DoCardAnimation(Card& card) {
  _overlay->HideCardName();
  card.SetIsColliderEnabled(false);
  if (card.IsFlipped()) return HideCard(card);
  _scene->FlipCard(card, {&card, [this, &card] { OnCardTurned(card); }});
  RaiseSound("CardFlip");
}

void CardRewardsViewController::OnCardTurned(Card& card) {
  card.SetIsColliderEnabled(true);
  const Destination destination = GetDestination(card.GetReward());
  for (const Destination counter : {Destination::Gems, Destination::Gold})
    _overlay->ShowDestination(counter, counter == destination);
  _overlay->ShowDestination(Destination::Collection, false);
  if (card.GetUnitModel()) _overlay->ShowCardName(*card.GetUnitModel(), card.GetReward().IsDiscovered);
}

void CardRewardsViewController::HideCard(Card& card) {
  Events::UnclaimedCardClickedEvent clicked;
  clicked.Number = static_cast<int>(_cardOnTopIndex);
  Raise(clicked);

  const Destination destination = GetDestination(card.GetReward());
  // Where the card flies to stays in sight until the next one has turned. The collection comes only now,
  // since it looks like a button.
  if (destination == Destination::Collection) {
    _overlay->ShowDestination(destination, true);
  } else {
    _overlay->Add(destination, card.GetReward().GetQuantity());
  }
  _scene->DismissCardToInbox(card, _overlay->GetViewportPosition(destination), {});
  RaiseSound("CardDissapear");
  _cardOnTopIndex++;
  if (GetTopCard()) _scene->Run(DelayedCenterNextCard());
}

Routine CardRewardsViewController::DelayedCenterNextCard() {
  Card* card = GetTopCard();
  {
    const Services::AudioManager::Silence untilItMoves;
    Raise(Events::ShowNextCard());
  }
  co_yield Seconds{_scene->GetNextCardToCenterDelaySeconds()};
  // It turns by itself; one that a tap has turned on its way flies on at once.
  _scene->ShowCardFaceDown(*card, true, {card, [this, card] { DoCardAnimation(*card); }});
  RaiseSound("ShowNextCard");
}

// ---- the retry bar ----

void CardRewardsViewController::ShowRetryButtons(bool showOnlyOneButton) {
  _scene->Run(LoadRetryCard(showOnlyOneButton));
}

Routine CardRewardsViewController::LoadRetryCard(bool showOnlyOneButton) {
  RewardModel placeholder;
  placeholder.SetCardFrontPrefabName("PRP_CardResources_01_Anim");
  placeholder.SetCardBackPrefabName("PRP_CardBronze_01_Anim");
  auto download = DownloadCard(placeholder);
  co_yield download;
  _scene->CreateCardPresenter(placeholder);
  _overlay->ShowRetryButtons(showOnlyOneButton);
  _overlay->ShowTapToContinue(false);
  ShowResources(false);
  Listen<Events::ResourceUpdateEvent>({_overlay.Get(), [this](const auto&) { ShowResources(false); }});
  Listen<Events::CloseShopEvent>({_overlay.Get(), [this](const auto&) { StepAsideForShop(false); }});
}

void CardRewardsViewController::OnAddGemsButtonClicked() {
  if (!ServiceLocator::GetGameFunctionalityConfiguration()->IsFunctionalityEnabled(
          GameFunctionalityType::GemsShopClickable)) {
    return _guiController->ShowNotEnabledNotification();
  }
  StepAsideForShop(true);
  HomeMap::OpenGemsShop(Events::ShopOpenedEvent::OpenSource::PlusGems, false);
}

void CardRewardsViewController::StepAsideForShop(bool isShopOpen) {
  // It lies below the overlay, and the scene reads all taps.
  _overlay->GetObject()->SetIsActive(!isShopOpen);
  _scene->SetIsEnabled(!isShopOpen);
  if (!isShopOpen) ServiceLocator::GetMapHud()->HideXP(TypeTransition::DIRECT_MOVE);
}

}  // namespace KT::Common::UI::Cards::Controllers
