#include "game/rewards/opening/ChestOpener.h"

#include "engine/scene/World.h"
#include "framework/attributes/AttrDic.h"
#include "game/commands/ChestCommands.h"
#include "game/commands/SendNow.h"
#include "game/events/TutorialEvents.h"
#include "game/hud/MapCover.h"
#include "game/map/HomeMap.h"
#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/City.h"
#include "game/rewards/CollectChest.h"
#include "game/rewards/screen/CardRewardsViewController.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/errors/PopupErrorViewController.h"
#include "game/ui/helpers/Extensions.h"
#include "game/ui/root/GUIController.h"

namespace KT::Model::Chests {
namespace {

using ChestUtils::OpenedFrom;
using Game::Resource;
using Game::Rewards::RewardModel;
using Model::User::Chests::ChestInstance;
using ChestType = ChestModel::ChestModelType;

/// Its chest is an egg with a card drawn on the device, and counts only once the main tutorial is over.
constexpr int kLastTrainingBattle = 3;

/// On a line that has been too slow for one chest, the next one gets as long as the queue's request.
constexpr float kSecondsOnSlowLine = 60;
/// Outlasts restarts: otherwise each would lead to the same error, at once where a chest from the shop is
/// still to be opened.
struct Line {
  static Line& Get() { return Engine::World::Get().GetPart<Line>(); }
  explicit Line(Engine::World&) {}

  bool IsSlow = false;
};

std::optional<RewardModel> DrawEggCard(const Game::GameData& gameData) {
  const std::vector<int> ids = gameData.GetTutorialGlobals().GetIntList("egg_chest_guaranteed_epic");
  const auto* unit =
      ids.empty() ? nullptr : gameData.FindUnitById(ids[Utils::MathUtils::PickIndex(ids.size())]);
  if (!unit) return std::nullopt;
  return ChestUtils::MakeCards(*unit, 1);
}

void SendAfterMainTutorial(Model::User::UserData& player, int battleId) {
  const auto isSent = std::make_shared<bool>();
  const auto send = [isSent, battleId](const Events::CompleteTutorialActionEvent& event) {
    if (Utils::Extensions::AttrExtensions::GetSafeIntValue(event.ActionData.get(), "TutorialId") !=
        Model::User::LessonIds::kMain)
      return;
    if (std::exchange(*isSent, true)) return;
    Commands::SendNow(Commands::OpenTrainingChestCommand(battleId));
    // The end of the tutorial is on its way, and without this the chest could be opened again after it.
    ServiceLocator::GetCommandQueue()->KeepUnanswered();
  };
  Listen<Events::CompleteTutorialActionEvent>({&player, send});
}

}  // namespace

ChestOpener::ChestOpener(ChestUtils::Chest chest, Order order)
    : _chest(Engine::Require(std::move(chest))),
      _firstId(_chest->Id),
      _order(std::move(order)),
      _player(ServiceLocator::GetUserData().Get()) {
  _chest->AnalyticsName = _chest->GetChestModelRef()->NameId;
}

bool ChestOpener::IsOpening(const ChestInstance& chest) const {
  return _player && (_state == State::Waiting || _state == State::Showing) &&
         (&chest == _chest.get() || chest.Id == _firstId);
}

void ChestOpener::SetRecoverHUD(bool recovers) {
  if (_rewardsView) _rewardsView->SetRecoverHUD(recovers);
}

void ChestOpener::Start() {
  if (_state != State::New) return;
  if (_chest->GetSecondsUntilUnlockChest() > 0 && _order.Price.Amount <= 0 && !_chest->IsOfferChest) return;
  _state = State::Waiting;

  const auto view = Make<RewardsView>(*_chest->GetChestModelRef());
  _rewardsView = view;
  view->InitChest(true);
  if (_order.OpenedFrom == OpenedFrom::LEAGUE_SCREEN || _order.OpenedFrom == OpenedFrom::ALLIANCE_SCREEN)
    SetRecoverHUD(false);

  if (const auto* rewards = FindTrainingRewards(*_chest)) {
    OpenTrainingChest(*rewards);
  } else if (_order.Source == Source::Alliance) {
    OpenAllianceChest();
  } else if (_order.Source == Source::LeagueRanking && !_player->ExpectedLeagueRankWinRewards.empty()) {
    OpenExpectedRankChest();
  } else {
    AskBackend();
    ServiceLocator::GetInstance()->Run(WatchForTimeout(shared_from_this()));
  }
}

void ChestOpener::StartUnseen() {
  _state = State::Waiting;
  AskBackend();
}

// ---- chests that the backend opens ----

void ChestOpener::AskBackend() {
  using namespace Commands;
  const ChestModel& model = *_chest->GetChestModelRef();
  switch (_order.Source) {
    case Source::Milestone:
      return Send(OpenMilestoneChestCommand(model.NameId, "alliance_tournament_milestone",
                                            std::to_string(_chest->Level)));
    case Source::Mission:
      return Send(OpenMissionsChestCommand(model.NameId, "starter_mission"));
    case Source::Shop:
      return Send(OpenShopChestCommand(model.NameId, _chest->IsOfferChest ? "offer" : "shop"));
    case Source::LeagueRanking:
      return Send(OpenLeagueRankingChestCommand());
    default:
      break;
  }
  using Special = OpenSpecialChestCommand::ChestType;
  if (model.ChestType == ChestType::Treasure)
    Send(OpenTreasureChestCommand(_chest->SlotId, _order.Price.Amount > 0));
  if (model.ChestType == ChestType::Dragon) Send(OpenSpecialChestCommand(Special::Dragon));
  if (model.ChestType == ChestType::Mystery) Send(OpenSpecialChestCommand(Special::Mystery));
}

void ChestOpener::Send(const Quarrow::ServerSync::Command& command) {
  const auto onReply = [self = shared_from_this()](const std::shared_ptr<Quarrow::Attributes::Attr>& reply,
                                                   const Quarrow::Base::Error& error) {
    if ((self->_state != State::Waiting && self->_state != State::TimedOut) || !self->_player) return;
    if (!error.HasError() && reply) return self->OnReply(*reply->AsDic());
    self->_state = State::Over;
    self->ShowError(/*isLate=*/false);
  };
  Commands::SendNow(command, {this, onReply});
}

Routine ChestOpener::WatchForTimeout(std::shared_ptr<ChestOpener> opener) {
  co_yield Commands::WaitForAnswer(opener->_player, kTimeoutSeconds);
  const bool isLate = opener->_state == State::Waiting;
  const bool wasSlow = std::exchange(Line::Get().IsSlow, isLate);
  if (isLate && wasSlow)
    co_yield Commands::WaitForAnswer(opener->_player, kSecondsOnSlowLine - kTimeoutSeconds);
  if (opener->_state != State::Waiting) co_return;
  opener->_state = State::TimedOut;
  opener->ShowError(/*isLate=*/true);
}

void ChestOpener::ShowError(bool isLate) const {
  if (!_player) return;
  // A command that is refused brings a popup by itself.
  const auto show = [isLate] {
    const auto gui = ServiceLocator::GetGUIController();
    // A restart answers what is still awaited, and has closed the map by now.
    if (!gui || gui->IsOpen<PopupErrorViewController>()) return;
    const auto popup =
        isLate ? MakeNoAnswerPopup("CHEST_NO_ANSWER_TEXT_KEY") : Make<PopupSyncErrorViewController>();
    popup->ShowView();
  };
  ServiceLocator::GetInstance()->CallMethodNextFrame({_player.Get(), show});
}

void ChestOpener::OnReply(const AttrDic& reply) {
  if (_order.Source != Source::Milestone && _order.Source != Source::Mission)
    _chest->Id = reply.Get<std::string>("chest_id");
  std::erase(_player->GetChestsPendingShop(), _chest);
  if (_order.Source == Source::Shop) {
    Pay(*_player, _order.Price, *_chest, "Chest");
  } else if (_order.Price.Amount >= 2) {
    // The last gem of a countdown is a gift.
    Pay(*_player, _order.Price, *_chest, "SpeedUpChest");
  }
  const auto contents = reply.Get("rewards");
  auto rewards = contents ? ChestUtils::ParseRewards(_player->GetGameDataRef(), *contents->AsDic())
                          : ChestUtils::Rewards();
  if (_order.Source == Source::LeagueRanking)
    _player->LastHighestLeagueRankingSeenId = _player->GetCurrentLeagueRankingId();
  if (_rewardsView) _player->ConsumeChest(_chest, "BuyChest");
  ChestUtils::SaveRewards(*_player, rewards, _chest, true);
  if (_state == State::TimedOut) {
    _state = State::Over;
  } else {
    ShowCollection(std::move(rewards));
  }
}

void ChestOpener::Pay(Model::User::UserData& player, Shop::Price price, const ChestInstance& chest,
                      const std::string& category) {
  if (price.Amount <= 0) return;
  const auto type =
      price.ResourceType == Shop::EShopResourceType::Gold ? Resource::Type::GOLD : Resource::Type::GEMS;
  player.GetCity().PayEconomicResource(type, price.Amount,
                                       {category, chest.GetChestModelRef()->NameId, chest.Id});
}

// ---- chests whose contents are known ----

const ChestUtils::Rewards* ChestOpener::FindTrainingRewards(const ChestInstance& chest) {
  const auto* training = ServiceLocator::GetGameData()->GetLeagues().GetTrainingLeagueModel();
  if (!training || chest.ObtainedLeagueId != training->LeagueID) return nullptr;
  const auto* battle = training->GetBattleModelForId(chest.TutorialChestId);
  return battle ? &battle->ForceRewards : nullptr;
}

bool ChestOpener::HoldsEggCard(const ChestInstance& chest) {
  // The game may have died before the backend heard that the last one was opened.
  return chest.TutorialChestId == kLastTrainingBattle &&
         !ServiceLocator::GetUserData()->IsMainTutorialCompleted();
}

void ChestOpener::OpenTrainingChest(ChestUtils::Rewards rewards) {
  const int battle = _chest->TutorialChestId;
  const bool waitsForTutorial = HoldsEggCard(*_chest);
  if (waitsForTutorial) {
    SendAfterMainTutorial(*_player, battle);
    if (auto card = DrawEggCard(_player->GetGameDataRef())) rewards.push_back(*std::move(card));
  } else {
    Commands::SendNow(Commands::OpenTrainingChestCommand(battle));
  }
  _player->ConsumeChest(_chest, "BuyChest");
  ChestUtils::SaveRewards(*_player, rewards, _chest, !waitsForTutorial);
  ShowCollection(std::move(rewards));
}

void ChestOpener::OpenExpectedRankChest() {
  // The end of the battle has given them to the player.
  const ChestUtils::Rewards& rewards = _player->ExpectedLeagueRankWinRewards;
  _player->ConsumeChest(_chest, "BuyChest");
  ShowCollection(rewards);
  _player->SaveState();

  Events::OpenFakeChest opened;
  opened.ChestID = _chest->Id;
  opened.Rewards = ChestUtils::RewardsToAttr(_player->GetGameDataRef(), rewards);
  opened.ChestType = _chest->GetChestModelRef()->NameId;
  opened.Source = "league_rank";
  opened.TrackObtain = true;
  Raise(opened);
}

void ChestOpener::OpenAllianceChest() {
  constexpr char kTutorial[] = "alliance_tutorial";
  const AttrDic& parameters = *Engine::Require(_order.AllianceParameters);
  const bool isTaught = _player->IsChatTutorialCompleted();
  if (!isTaught) _chest->AnalyticsName = kTutorial;
  ShowCollection(ChestUtils::BookAllianceChest(*_player, _chest, parameters));

  const int level = parameters.Get<int>("level");
  Events::OpenFakeChest opened;
  opened.ChestID = _chest->Id;
  opened.Rewards = _order.AllianceParameters;
  opened.ChestType = isTaught ? Quarrow::Utils::Format("level_{0:00}", level) : kTutorial;
  opened.Source = isTaught ? "alliance_chest" : kTutorial;
  opened.TrackObtain = !isTaught;
  Raise(opened);

  if (isTaught) {
    _rewardsView->ShowAllianceChestInfo({level, parameters.Get<int>("max_level"),
                                         parameters.Get<float>("extra"), parameters.Get<int>("position")});
  } else {
    SetRecoverHUD(false);
    MapCover::SetCanShowTutorials(false);
  }
}

// ---- the reward screen ----

void ChestOpener::ShowCollection(ChestUtils::Rewards rewards) {
  _state = _rewardsView ? State::Showing : State::Over;
  if (!_rewardsView) return;
  _rewardsView->ShowCards(std::move(rewards), {this, [self = shared_from_this()](const auto& discovered) {
                                                 self->OnRewardsShown(discovered);
                                               }});
}

void ChestOpener::OnRewardsShown(const std::vector<const Game::User::UnitBaseModel*>& discovered) {
  _state = State::Over;
  Raise(Events::FinishChestEvent());
  if (discovered.empty() || HomeMap::IsAllianceTutorialRunning()) {
    if (_order.OpenedFrom == OpenedFrom::BUILDMAP && _rewardsView->RecoversHUD())
      HomeMap::ShowExperienceAtOnce();
    RaiseCollectChest(ChestScreens::ComeBack);
    return _order.Finished();
  }
  RaiseCollectChest(ChestScreens::Destroy);
  Model::User::UserData::CardDataList cards;
  for (const auto* unit : discovered) cards.push_back(_player->GetUnitCardData(*unit));
  HomeMap::ShowDiscoveredUnits(cards);
}

}  // namespace KT::Model::Chests
