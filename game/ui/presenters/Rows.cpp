#include "framework/core/text/ColorExtension.h"
#include "game/assets/AssetManager.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/presenters/IAllianceChestProgress.h"
#include "game/ui/presenters/MemberContributionPresenter.h"
#include "game/ui/presenters/ResourceCostPresenter.h"
#include "game/ui/tooltips/TooltipRequests.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Prefabs {
namespace {

using Model::Game::Resource;
using Quarrow::Render::ColorExtension::HexToColor;

ENGINE_REGISTER([] {
  Engine::Register<MemberContributionPresenter>("KT.Common.UI.Prefabs.MemberContributionPresenter");
  Engine::Register<ResourceCostPresenter>("KT.Common.UI.Prefabs.ResourceCostPresenter");
});

}  // namespace

void MemberContributionPresenter::Initialize(const MemberItem& member) {
  const Service<IAllianceChestProgress> chest;
  const int minimum = chest ? chest->GetMinContributionsPerMember() : 0;
  const bool meetsMinimum = member.ActualQuantity >= minimum;
  _nameLabel->SetReadsTags(false);
  _nameLabel->SetText(member.Name);
  _quantityLabel->SetText(std::to_string(member.ActualQuantity));
  _quantityLabel->SetColor(meetsMinimum ? Color::White() : HexToColor("#FB4242FF"));
  _baseImage->SetSprite(member.IsYou ? "gr-row-blue" : "white");
  _baseImage->SetColor(member.IsYou ? Color::White() : HexToColor("#45381A5A"));
  _backGroundPositionLabel->SetText(std::to_string(member.Position));

  const auto* board =
      ServiceLocator::GetGameData()->GetAllianceGameData().GetChestLeaderBoardByRanking(member.Position);
  _extraQuantityLabel->GetObject()->SetIsActive(board && meetsMinimum);
  _extraQuantityLabelLarge->GetObject()->SetIsActive(!board || !meetsMinimum);
  _extraQuantityLabelLarge->SetText(
      meetsMinimum ? std::string()
                   : Localize(Keys::HUD_ALLIANCE_LOBBY_DC_FLAGS_MATERIALS_NOT_MET_KEY, minimum));
  const std::optional<Color> medal = board ? Color::Parse(board->SpriteColor) : std::nullopt;
  _backGroundPositionImage->GetObject()->SetIsActive(medal.has_value());
  if (medal) _backGroundPositionImage->SetColor(*medal);
  if (!board || !meetsMinimum) return;
  _extraQuantityLabel->SetText(
      "+" + Localize(Keys::HUD_VUZAZOZUZAR_UNIT_FACTOR_KEY, std::lrint(board->QuantityExtra * 100)));
  _extraQuantityLabel->SetGradient(_extraQuantityLabel->GetGradientTop(), board->GradientColor);
}

void ResourceCostPresenter::Initialize(const Resource& resourceItem, bool forceShowTooltip,
                                       const Vector3& spikeDisplacement) {
  _resourceItem = resourceItem;
  _forceShowTooltip = forceShowTooltip;
  _spikeDisplacement = spikeDisplacement;

  const bool isCastle = resourceItem.ResourceType == Resource::Type::CASTLE;
  const std::string picture = resourceItem.GetResourceTypeSprite(ServiceLocator::GetGameData()->GetChests());
  _texture->GetObject()->SetIsActive(!isCastle);
  if (!isCastle) AssetManager::GetInstance().DownloadThumbnail(_texture.Get(), picture, {}, true);
  if (isCastle && _sprite) _sprite->SetSprite(picture);
  _quantity->SetText(resourceItem.GetAmountWeHaveAndWeNeed());
  _greenTick->SetIsActive(resourceItem.GetAmountWeHave() >= resourceItem.Amount);
}

void ResourceCostPresenter::OnshowTooltip() {
  ShowTooltipBasic request;
  request.ForceShowTooltip = std::exchange(_forceShowTooltip, false);
  if (_resourceItem.ResourceType != Resource::Type::CASTLE) return;
  const bool isMet = ServiceLocator::GetUserData()->GetLevel() >= _resourceItem.Amount;
  request.Text = Localize(isMet ? "HUD_HABITAT_CAN_UPGRADE_CASTLE_KEY" : "HUD_HABITAT_UPGRADE_CASTLE_KEY");
  request.SpikeDisplacement = _spikeDisplacement;
  request.ParentTransform = _tooltipPosition;
  Raise(request);
}

}  // namespace KT::Common::UI::Prefabs
