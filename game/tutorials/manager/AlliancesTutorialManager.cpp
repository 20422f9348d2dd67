#include "game/tutorials/manager/AlliancesTutorialManager.h"

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "framework/core/Log.h"
#include "framework/map/tilemap/MapTouchController.h"
#include "game/events/AllianceEvents.h"
#include "game/events/Dispatch.h"
#include "game/hud/HudServices.h"
#include "game/hud/MapCover.h"
#include "game/hud/MapHud.h"
#include "game/hud/bottom/BottomPanelViewController.h"
#include "game/map/scene/BuildMapController.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/rewards/opening/ChestOpening.h"
#include "game/services/ServiceLocator.h"
#include "game/tutorials/manager/TutorialManager.h"
#include "game/tutorials/model/TutorialObjectives.h"
#include "game/ui/root/GUIController.h"

namespace KT::Model::Game::Tutorials {
namespace {

using TypeDonation = Model::User::DonationsModel::TypeDonation;

int& GetRequestsDone(UserData& player, TypeDonation type) {
  return type == TypeDonation::MANA ? player.ManaRequestsDone : player.CardRequestsDone;
}

/// A request is taken back where the line failed as the player made it.
bool IsAsking(TypeDonation type) {
  const Service<Model::User::DonationsModel> donations;
  return donations && (type == TypeDonation::MANA ? donations->HasActiveCooldownByRequestMana()
                                                  : donations->HasActiveCooldownByRequestCard());
}

/// Answers the request of that number. One donation of a type is under way at a time. The chat's own
/// donations are locked until the last reply.
Routine Donate(Ref<UserData> player, TypeDonation type, int number, int amount,
               std::shared_ptr<bool> isUnderWay) {
  const GlobalsModel& globals = player->GetGameDataRef().GetAllianceGameData().Globals;
  const Seconds first{globals.GetFloat(AlliancesTutorialManager::kAutoDonationsDelay, 0)};
  const Seconds between{globals.GetFloat(AlliancesTutorialManager::kTimeBetweenAutoDonations, 0)};
  constexpr Service<IAutoDonor> donor{};

  if (amount >= 1) Raise(Events::LockDonations());
  co_yield first;
  for (int sent = 0;;) {
    co_yield between;
    if (!player || !donor) co_return;
    if (*isUnderWay) continue;
    if (!IsAsking(type)) {
      Raise(Events::UnlockDonations());
      co_return;
    }
    if (sent == amount) break;
    *isUnderWay = true;
    const bool isLast = ++sent == amount;
    donor->AutoDonate(type, {player.Get(), [isUnderWay, isLast] {
                               *isUnderWay = false;
                               if (isLast) Raise(Events::UnlockDonations());
                             }});
  }
  // A player who had to ask again may get two answers to one request, which count once.
  GetRequestsDone(*player, type) = number + 1;
}

}  // namespace

AlliancesTutorialManager::AlliancesTutorialManager(UserData& userData, KT::TutorialManager& tutorialManager,
                                                   EventDispatcher& dispatcher)
    : _userData(userData), _tutorialManager(tutorialManager) {
  using Quarrow::ScriptEvents::AddListener;
  // The alliance's screen, which hears this too, first gives the map's camera back.
  const auto openChest = [this](const auto&) {
    ServiceLocator::GetInstance()->CallMethodNextFrame({this, [this] { OpenRewardChest(); }});
  };
  AddListener<Events::GetAllianceTutorialReward>(dispatcher, {this, openChest});
  AddListener<Events::OnManaRequested>(dispatcher,
                                       {this, [this](const auto&) { AnswerRequest(TypeDonation::MANA, 0); }});
  AddListener<Events::OnCardRequested>(
      dispatcher, {this, [this](const auto& e) { AnswerRequest(TypeDonation::CARD, e.ID); }});
}

bool AlliancesTutorialManager::IsAllianceTutorialEnabled() const {
  return _tutorialManager.IsRunning(Tutorial::kTutorialJoinAllianceId) ||
         _tutorialManager.IsRunning(Tutorial::kTutorialAllianceRewardId) ||
         _tutorialManager.IsRunning(Tutorial::kTutorialAllianceChatId);
}

bool AlliancesTutorialManager::CanStartAlliancesTutorial() const {
  const Service<HUD::IHudSocial> social;
  // Whoever has left the first alliance learns the rest in the next one.
  const bool canGoOn = HUD::HasAlliance() || !_userData.IsAllianceTutorialCompleted();
  return canGoOn && !_isJoinPending && !_userData.IsChatTutorialCompleted() && HUD::AreAlliancesUnlocked() &&
         !_tutorialManager.GetCurrentTutorial() && social && social->IsWebSocketConnected();
}

bool AlliancesTutorialManager::TryToStartSomeAllianceTutorial() {
  if (!CanStartAlliancesTutorial()) return false;
  if (!_userData.IsAllianceTutorialCompleted()) {
    if (HUD::HasAlliance()) {
      // The lesson founds one for nothing. Where the answer was lost, the bill comes before the alliance.
      if (const Service<HUD::IHudSocial> social; social->CanOpenAlliance())
        Record(_userData, Tutorial::kTutorialJoinAllianceId);
      return false;
    }
    _isJoinPending = true;
    ServiceLocator::GetInstance()->CallMethodNextFrame({this, &AlliancesTutorialManager::StartJoinTutorial});
    return true;
  }
  if (!_userData.IsChestTutorialCompleted()) {
    _tutorialManager.StartTutorialWithId(Tutorial::kTutorialAllianceRewardId);
    return true;
  }
  const Service<Model::User::DonationsModel> donations;
  if (donations && (donations->HasManaCompleted() || donations->HasActiveCooldownByRequestMana())) {
    Record(_userData, Tutorial::kTutorialAllianceChatId);
    return false;
  }
  _tutorialManager.StartTutorialWithId(Tutorial::kTutorialAllianceChatId);
  return true;
}

/// The map comes to rest first. The bottom bar then asks for a tutorial again, and finds this one pending.
void AlliancesTutorialManager::StartJoinTutorial() {
  // A screen that has opened since asks again when it closes.
  auto& gui = *ServiceLocator::GetGUIController();
  if (const auto map = ServiceLocator::GetBuildMapController(); map && !gui.IsAnyViewOpen()) {
    map->GetMapTouchController().ClearSelection();
    MapCover::ReleaseInput();
    MapCover::SelectMapCamera();
    MapCover::ShowHUD();
    if (auto* bar = ServiceLocator::GetMapHud()->GetBottomPanelController()) bar->HideButtons();
    _tutorialManager.StartTutorialWithId(Tutorial::kTutorialJoinAllianceId);
  }
  _isJoinPending = false;
}

void AlliancesTutorialManager::OpenRewardChest() const {
  const GameData& gameData = _userData.GetGameDataRef();
  const auto* model = gameData.GetChests().FindByNameId("alliance_chest");
  if (!model) return LOG_E("The alliance tutorial has no chest to give");
  ChestUtils::OpenAllianceChest(
      Make<Model::User::Chests::ChestInstance>(model), ChestUtils::OpenedFrom::NONE,
      gameData.GetAllianceGameData().Globals.GetAttr(kAllianceTutorialRewards)->AsDic(),
      [] { Raise(Events::OpenAlliancesEvent()); });
}

void AlliancesTutorialManager::AnswerRequest(TypeDonation type, int cardId) {
  const bool isMana = type == TypeDonation::MANA;
  const GameData& gameData = _userData.GetGameDataRef();
  const auto& alliances = gameData.GetAllianceGameData();
  const auto shares = alliances.Globals.GetAttr(isMana ? kManaDonationsFill : kCardDonationsFill)->AsList();
  const int done = GetRequestsDone(_userData, type);
  if (done < 0 || done >= shares->GetCount()) return;

  const auto* league = _userData.GetCurrentLeague();
  const auto* sizes = league ? alliances.FindByLeagueId(league->LeagueID) : nullptr;
  const auto* card = gameData.FindUnitById(cardId);
  if (!sizes || (!isMana && !card))
    return LOG_E("The alliance tutorial doesn't know the size of the request");

  const int size = isMana ? sizes->ManaRequest : sizes->GetRequestByRarity(card->Rarity);
  const int amount = static_cast<int>(std::ceil(static_cast<float>(size) * shares->Get<float>(done)));
  ServiceLocator::GetInstance()->Run(
      Donate(&_userData, type, done, amount, isMana ? _isDonatingMana : _isDonatingCards));
}

}  // namespace KT::Model::Game::Tutorials
