#include "game/social/inbox/InboxAllianceGiftPresenter.h"

#include "engine/scene/Layers.h"
#include "engine/ui/TapSeries.h"
#include "engine/ui/UIRoot.h"
#include "framework/attributes/AttrDic.h"
#include "game/assets/AssetManager.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/model/cards/UnitUtils.h"
#include "game/model/shop/ShopJsonsData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/shop/InAppPurchaseManager.h"
#include "game/social/gifts/AllianceMessage.h"
#include "game/social/inbox/GiftMessageRewardPresenter.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/helpers/Extensions.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"
#include "game/utils/texts/StringExtensions.h"

namespace KT::BuildMap::UI {
namespace {

using GiftType = AllianceMessage::EInboxAllianceGiftElementType;
using Utils::Extensions::StringExtensions::WithFormat;

constexpr char kTickParticle[] = "PFX_Burst_01";
constexpr float kTickParticleSeconds = 2;

ENGINE_REGISTER([] {
  Engine::Register<InboxAllianceGiftPresenter>("KT.BuildMap.UI.InboxAllianceGiftPresenter");
});

std::string GetHabitatName(const std::string& name) {
  const auto* habitat = ServiceLocator::GetGameData()->GetBuildings().FindBuildingByName(name);
  return habitat ? habitat->GetShopName() : name;
}

std::string GetCardName(const std::string& type) {
  const auto* card = ServiceLocator::GetGameData()->FindUnitByNameId(type);
  return card ? Model::Game::User::UnitUtils::LocalizedFriendlyName(*card) : type;
}

/// The store's own text for what was bought.
std::string GetProductName(const std::string& shopId) {
  if (!ServiceLocator::GetGameData()->GetShopData().GetShopItemByShopId(shopId)) return shopId;
  const auto product = ServiceLocator::GetInAppPurchaseManager()->FindProductById(shopId);
  return product ? product->Locale : shopId;
}

}  // namespace

void InboxAllianceGiftPresenter::AwakeEngineMsg() {
  ParticleUtils::DownloadParticle(kTickParticle);
}

void InboxAllianceGiftPresenter::Init(GiftPtr message) {
  _message = std::move(message);
  _canPressButton = true;
  _updateTime = false;
  _giftModel = ServiceLocator::GetGameData()->GetAllianceGameData().FindByGiftType(_message->EType);
  if (!_giftModel) return;
  _titleLbl->SetText(WithFormat(Localize(_giftModel->TitleKey),
                                Quarrow::Utils::Isolate(_message->GetParams()->Get<std::string>("from"))));
  _descriptionLbl->SetText(GetSubject());
  AssetManager::GetInstance().DownloadThumbnail(_itemTex.Get(), _message->Icon);
  ReloadData(true);
}

std::string InboxAllianceGiftPresenter::GetSubject() const {
  const std::string format = Localize(_giftModel->SubjectKey);
  const auto read = [&](const char* key) { return _message->GetParams()->Get<std::string>(key); };
  switch (_message->EType) {
    case GiftType::habitat_upgrade:
      return WithFormat(format, GetHabitatName(read("habitat_name")), read("level"));
    case GiftType::buy_shop_gems:
      return WithFormat(format, GetProductName(read("shop_id")));
    case GiftType::dragon_evolve:
      return WithFormat(format, GetCardName(read("dragon_name")), read("level"));
    case GiftType::defense_upgrade:
      return WithFormat(format, GetCardName(read("defense_name")), read("level"));
    case GiftType::spell_upgrade:
      return WithFormat(format, GetCardName(read("spell_name")), read("level"));
    case GiftType::castle_upgrade:
      return WithFormat(format, read("level"));
    case GiftType::win_dragon_chest:
    case GiftType::first_win_of_day:
      return format;
    case GiftType::alliance_chest:
    case GiftType::alliance_tournament_milestone:
      break;
  }
  return {};
}

void InboxAllianceGiftPresenter::ReloadData(bool canPressButton) {
  _canPressButton = canPressButton;
  _loadingSpinner->SetIsActive(!canPressButton);
  if (!_giftModel) return;
  const bool isClaimed = _message->IsClaimed();
  const bool isExpired = _message->IsExpired();
  _buttonClear->SetIsActive(isExpired || isClaimed);
  _buttonClaim->SetIsActive(!isExpired && !isClaimed);
  _itemTex->GetObject()->SetIsActive(!isClaimed);
  _tick->SetIsActive(isClaimed);
  _exclamation->SetIsActive(isExpired);
  _gridRewards->GetObject()->SetIsActive(isClaimed);
  _expiredWidget->SetIsActive(isExpired && !isClaimed);
  _timeWidget->SetIsActive(!isExpired && !isClaimed);
  _updateTime = !isExpired && !isClaimed;
  _previousTime = 0;
  if (isClaimed) return ShowRewards();
  UpdateTime();
}

void InboxAllianceGiftPresenter::ShowRewards() {
  ClearChildren(*_gridRewards->GetObject());
  // A copy, which must outlive the loop.
  const auto reward = _message->GetResources();
  for (const Model::Game::Resource& resource : *reward.Resources) {
    SceneObject* row = Engine::AddChild(*_gridRewards->GetObject(), *_rewardTemplate);
    row->Get<GiftMessageRewardPresenter>()->Init(resource);
  }
  _gridRewards->Reposition();
}

void InboxAllianceGiftPresenter::UpdateTime() {
  if (!_updateTime) return;
  const std::int64_t time = _message->GetTime();
  if (time == 0 && !_message->IsClaimed()) {
    _updateTime = false;
    Claim();
  } else if (time != std::exchange(_previousTime, time)) {
    _timeLbl->SetText(Utils::GameTimeUtils::FormatTime(static_cast<float>(time), false));
  }
}

bool InboxAllianceGiftPresenter::StartWaiting() {
  if (!std::exchange(_canPressButton, false)) return false;
  _loadingSpinner->SetIsActive(true);
  return true;
}

void InboxAllianceGiftPresenter::Claim() {
  if (ClaimButtonTouch && StartWaiting()) ClaimButtonTouch({*this, _message});
}

void InboxAllianceGiftPresenter::OnButtonClaimTouch() {
  RaiseButtonSound();
  Claim();
}

void InboxAllianceGiftPresenter::OnButtonClearTouch() {
  RaiseButtonSound();
  // The next gift moves up below the finger.
  Engine::TapSeries::Get().End();
  if (ClearButtonTouch && StartWaiting()) ClearButtonTouch({_message});
}

void InboxAllianceGiftPresenter::SpawnParticle() {
  ParticleUtils::LoadParticleBundle(kTickParticle, *_tick, _tickParticleScale, {},
                                    Engine::Layers::Find("UI 2D Front"), kTickParticleSeconds);
}

void InboxAllianceGiftPresenter::MoveResourcesToHUD() {
  for (SceneObject* child : _gridRewards->GetObject()->GetChildren()) {
    if (auto* reward = child->Get<GiftMessageRewardPresenter>()) reward->MoveResourceToHUD();
  }
}

}  // namespace KT::BuildMap::UI
