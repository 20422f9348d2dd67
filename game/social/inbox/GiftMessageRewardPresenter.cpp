#include "game/social/inbox/GiftMessageRewardPresenter.h"

#include "game/assets/AssetManager.h"
#include "game/hud/particles/ResourceParticles.h"
#include "game/model/GameData.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"

namespace KT {
namespace {

using Model::Game::Resource;

/// What one flying piece stands for.
constexpr int kAmountOfPiece = 20;

ENGINE_REGISTER([] { Engine::Register<GiftMessageRewardPresenter>("KT.GiftMessageRewardPresenter"); });

}  // namespace

void GiftMessageRewardPresenter::Init(const Resource& resource) {
  _resource = resource;
  const std::string picture = resource.GetResourceTypeSprite(ServiceLocator::GetGameData()->GetChests());
  const bool isTexture = resource.GetImageType() == Resource::ImageType::TEXTURE;
  _textureReward->GetObject()->SetIsActive(isTexture);
  _spriteReward->GetObject()->SetIsActive(!isTexture);
  if (isTexture) {
    AssetManager::GetInstance().DownloadThumbnail(_textureReward.Get(), picture);
  } else {
    _spriteReward->SetSprite(picture);
  }
  if (_labelAmount) _labelAmount->SetText("x" + std::to_string(resource.Amount));
}

void GiftMessageRewardPresenter::MoveResourceToHUD() {
  const auto type = _resource.ResourceType;
  if (type != Resource::Type::GOLD && type != Resource::Type::GEMS && type != Resource::Type::XP) return;
  ResourceParticles::CollectParticlesFromUI(type, _spriteReward->GetTransform().GetPosition(),
                                            _resource.Amount / kAmountOfPiece, GetObject()->GetLayer());
}

}  // namespace KT
