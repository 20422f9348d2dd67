#include "game/boot/AfterLogin.h"

#include "engine/platform/Store.h"
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/core/platform/BackendEnvironment.h"
#include "framework/purchase/IGamePurchaseStore.h"
#include "framework/services/locale/ILocalizationManager.h"
#include "framework/sync/ICommandQueue.h"
#include "framework/sync/IMessageCenter.h"
#include "game/assets/DownloadManager.h"
#include "game/commands/BattleCommands.h"
#include "game/leagues/matchmaking/LostBattle.h"
#include "game/leagues/matchmaking/MissedDuel.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/shop/ShopJsonsData.h"
#include "game/player/UserData.h"
#include "game/player/shop/ShopModel.h"
#include "game/services/InterruptedBattle.h"
#include "game/services/ServiceLocator.h"
#include "game/services/preload/PreloadManager.h"

namespace KT::Common::Services::AfterLogin {
namespace {

constexpr float kMinCommandQueueSendInterval = 10;
constexpr float kMaxCommandQueueSendInterval = 86400;

/// A real store has titles and prices of its own. The one that stands in for it takes the catalogue's prices.
void StockStandInStore() {
  constexpr double kMillionths = 1e6;
  for (const auto& row : ServiceLocator::GetGameData()->GetShopData().ShopItemsData) {
    if (row.ShopId.empty()) continue;
    Engine::Store::Get().Products.insert({row.ShopId, {"", std::llround(row.ShopPrice * kMillionths)}});
  }
}

void InitAppPurchases() {
  StockStandInStore();
  std::vector<Quarrow::Purchase::Product> mockProducts;
  for (const auto& item : ServiceLocator::GetUserData()->GetShopDataModel().GetItems()) {
    if (!item->GetShopId().empty())
      mockProducts.push_back(
          {item->GetShopId(), "es", static_cast<float>(item->GetPrice()), "Dracmas", "00,00"});
  }
  ServiceLocator::GetPurchaseStore()->SetProductMockList(mockProducts);
  ServiceLocator::GetPurchaseStore()->LoadProducts(ServiceLocator::GetGameData()->GetIAPIds());
}

void InitAutomaticSaves() {
  const GlobalsModel& globals = ServiceLocator::GetGameData()->GetGlobals();
  const float interval =
      std::min(globals.GetFloat("SaveGameIntervalSeconds", 10), kMaxCommandQueueSendInterval);
  ServiceLocator::GetCommandQueue()->SetSendInterval(
      static_cast<int>(std::max(kMinCommandQueueSendInterval, interval)));
  ServiceLocator::GetCommandQueue()->SetPingEnabled(globals.GetBool("CommandQueuePingEnabled", true));
}

void InitDownloadManager() {
  using namespace Quarrow::Base;
  const auto* backend = Quarrow::Dependency::Resolve<IBackendEnvironment>(*ServiceLocator::GetContainer());
  const bool isDevelopment = Engine::Require(backend)->GetEnvironment().Type == EnvironmentType::Development;
  const auto gameData = ServiceLocator::GetGameData();
  DownloadManager::GetInstance().Initialize(
      gameData->GetGlobals().GetString(isDevelopment ? "StaticsUrlDebug" : "StaticsUrlAndroid", ""),
      gameData->GetAssetVersioning(), ServiceLocator::GetDeviceInfo());
}

}  // namespace

void CatchUp() {
  // A restart has stopped it; otherwise it is at work already.
  ServiceLocator::GetLocalizationManager()->Load();
  ServiceLocator::GetUserData()->CheckLeaguesInLogin();
  Model::Game::Leagues::ListenForLostBattle();
  Model::Game::Leagues::ListenForMissedDuels();
  ServiceLocator::GetMessageCenter()->UpdateMessages();
  InitAppPurchases();
  InitAutomaticSaves();
  InitDownloadManager();
}

void SurrenderInterruptedTrainingBattle() {
  if (!InterruptedBattle::IsInTrainingCamp()) return;
  ServiceLocator::GetCommandQueue()->Add(
      Commands::FinishTrainingCampMatchCommand(InterruptedBattle::FindId(), 0, 0, 0, true));
  InterruptedBattle::ForgetTrainingCamp();
  InterruptedBattle::Forget();
}

void StartPreloading() {
  if (ServiceLocator::GetUserData()->IsMainTutorialCompleted()) {
    ServiceLocator::GetPreloadManager()->PreLoadBattleAssets();
  } else {
    ServiceLocator::GetPreloadManager()->PreloadCardThumbs();
  }
}

}  // namespace KT::Common::Services::AfterLogin
