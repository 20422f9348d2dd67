#include "game/goals/leaderboards/RewardWidgets.h"

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/assets/AssetManager.h"
#include "game/model/GameData.h"
#include "game/model/cards/UnitUtils.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/dragons/DragonModel.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/follow/UI3dElement.h"
#include "game/ui/models/DragonUIUtils.h"

namespace KT {
namespace {

using Model::Game::Resource;

ENGINE_REGISTER([] {
  Engine::Register<IncentiveRewardPresenter>("KT.IncentiveRewardPresenter");
  Engine::Register<ResourceWidget>("KT.BuildMap.UI.ResourceWidget");
});

template <class T>
void SetIsShown(const Ref<T>& part, bool isShown) {
  if (part) part->GetObject()->SetIsActive(isShown);
}

void ShowThumbnail(const Ref<Picture>& picture, const std::string& name) {
  if (!picture) return;
  picture->GetObject()->SetIsActive(true);
  AssetManager::GetInstance().DownloadThumbnail(picture.Get(), name, {}, true);
}

const char* FindSprite(Resource::Type type) {
  switch (type) {
    case Resource::Type::GOLD:
      return "ic-gold";
    case Resource::Type::GEMS:
      return "ic-gem";
    case Resource::Type::XP:
      return "gr-star_level";
    case Resource::Type::HAMMER:
      return "ic-build";
    default:
      return nullptr;
  }
}

}  // namespace

// ---- an offered reward ----

void IncentiveRewardPresenter::Reset() {
  SetIsShown(_resourcesTex, false);
  SetIsShown(_resourcesDragonTex, false);
  _resourcesAmountLbl->GetObject()->SetIsActive(false);
  if (_dragonAnchorTr) _dragonAnchorTr->SetIsActive(false);
  if (_rarityGrp) _rarityGrp->SetIsActive(false);
}

void IncentiveRewardPresenter::ShowAsResource(const std::string& texture, int amount) {
  Reset();
  _resourcesAmountLbl->GetObject()->SetIsActive(true);
  _resourcesAmountLbl->SetText("x" + std::to_string(amount));
  ShowThumbnail(_resourcesTex, texture);
}

void IncentiveRewardPresenter::ShowAsDragon(SceneObject& dragon,
                                            const Model::Game::Dragons::DragonModel& dragonModel) {
  Reset();
  _resourcesAmountLbl->GetObject()->SetIsActive(true);
  _resourcesAmountLbl->SetText(Model::Game::User::UnitUtils::LocalizedFriendlyName(dragonModel));
  ShowThumbnail(_resourcesDragonTex, dragonModel.GetThumbnailName());
  if (_rarityGrp) _rarityGrp->SetIsActive(true);
  if (_rarity) _rarity->ApplyRarity(dragonModel.Rarity, true, false);
  if (_dragonAnchorTr) Add3d(dragon, *_dragonAnchorTr);
}

void IncentiveRewardPresenter::Add3d(SceneObject& newGO, SceneObject& parent) {
  parent.SetIsActive(true);
  for (SceneObject* child : parent.GetChildren()) child->SetIsActive(false);
  newGO.SetParent(&parent, false);
  newGO.SetSiblingIndex(0);
  newGO.GetTransform().SetLocalRotation({});
  newGO.SetIsActive(true);
}

// ---- a resource ----

bool ResourceWidget::SetResource(const Resource& resource) {
  if (resource.ResourceType == Resource::Type::CHEST) {
    if (!ToggleResourceType(_resourceAnchor.Get())) return false;
    ShowChest(resource.ChestName);
    _amountLbl->SetText("???");
    return true;
  }
  const char* sprite = FindSprite(resource.ResourceType);
  if (!sprite || !ToggleResourceType(_resourceSp ? _resourceSp->GetObject() : nullptr)) return false;
  _resourceSp->SetSprite(sprite);
  _amountLbl->SetText("x" + std::to_string(resource.Amount));
  return true;
}

bool ResourceWidget::ToggleResourceType(const SceneObject* shown) {
  if (!_resourceSp) return false;
  _resourceSp->GetObject()->SetIsActive(_resourceSp->GetObject() == shown);
  if (!_resourceTex) return false;
  _resourceTex->GetObject()->SetIsActive(false);
  if (!_resourceAnchor) return false;
  _resourceAnchor->SetIsActive(_resourceAnchor.Get() == shown);
  return true;
}

void ResourceWidget::ShowChest(const std::string& chestName) {
  // One that was shown before.
  Engine::Destroy(_resourceAnchor->FindChild("CHEST"));
  const auto* chest = ServiceLocator::GetGameData()->GetChests().FindByNameId(chestName);
  SceneObject* holder = DragonUIUtils::GetChestPrefab(*this, chest ? chest->PrefabName : chestName, false,
                                                      *_resourceAnchor, true);
  if (!holder) return;
  holder->GetTransform().SetLocalScale(Utils::UI3dElement::GetDefaultLocalScale());
  holder->SetLayerBelow(_resourceAnchor->GetLayer());
}

}  // namespace KT
